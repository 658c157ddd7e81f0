// Normals and offsets of a surface, from its partial derivatives.
#pragma once

#include <optional>

#include "norvlumo/numerics/derivatives.h"

namespace norvlumo::numerics {

// How far from a point without a normal one is looked for, in this order.
inline constexpr double kProbeSteps[] = {1e-11, 1e-10, 1e-9, 1e-8, 1e-7, 1e-6, 1e-5, 1e-4, 1e-3, 1e-2, 1e-1};

// Where one partial vanishes along an edge of the surface, Suv takes its place.
enum class NormalForm {
  kRegular,   // Su x Sv
  kWithoutU,  // Suv x Sv
  kWithoutV,  // Su x Suv
};

// The orders of the surface that a normal of `orders` needs.
Orders OrdersForNormal(const Orders& orders, NormalForm form = NormalForm::kRegular);
// Not of unit length.
Derivatives<Vec3> SurfaceNormalDerivatives(const Derivatives<Vec3>& surface, const Orders& orders,
                                           NormalForm form = NormalForm::kRegular);

// The surface moved along the unit vector of a normal, in the orders of the normal.
Derivatives<Vec3> OffsetAlong(const Derivatives<Vec3>& normal, double distance,
                              const Derivatives<Vec3>& surface);
// None in the regular form where Su or Sv lies within `tolerance` of zero or of the other's direction.
std::optional<Derivatives<Vec3>> OffsetSurfacePartials(const Derivatives<Vec3>& surface, double distance,
                                                       const Orders& orders, double tolerance,
                                                       NormalForm form = NormalForm::kRegular);

}  // namespace norvlumo::numerics
