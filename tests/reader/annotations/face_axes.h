// Where V5 puts the axes of an annotated face, by what the reader tells of its surface.
#pragma once

#include <algorithm>
#include <numeric>
#include <optional>

#include "norvlumo/reader/annotations/stored_data.h"
#include "tests/reader/annotations/asking.h"

namespace norvlumo::testing {

// Origin, first and second axis, as they are stored.
using StoredAxes = std::vector<double>;

// Nothing where the surface has no direction.
inline std::optional<StoredAxes> AxesByRule(const CKvFace& face) {
  const auto surface = face.CreateSurface();
  const double v = dynamic_cast<const CKvBSplineSurface*>(surface.get()) == nullptr
                       ? 0
                       : std::clamp(0.0, surface->GetVMin(), surface->GetVMax());
  numerics::Vec3 point, su, sv;
  if (surface->Eval(std::midpoint(surface->GetUMin(), surface->GetUMax()), v, &point.x, &su.x, &sv.x) !=
      kEvalDone)
    return std::nullopt;
  const numerics::Vec3 normal = CrossProduct(su, sv);
  if (Length(su) < 1e-9 || Length(normal) < 1e-9) return std::nullopt;
  StoredAxes axes;
  for (const numerics::Vec3& part : {point, su / Length(su), normal / Length(normal)})
    axes.insert(axes.end(), {part.x, part.y, part.z});
  return axes;
}

// Of a user surface; none before V5R14.
inline StoredAxes AxesOf(const CKvSpecObject* surface) {
  const drafting::Data stored(surface, "LocalAxis");
  StoredAxes axes;
  for (int i = 0; i < stored.Reals(); ++i) axes.push_back(stored.Real(i));
  return axes;
}

inline auto IsNear(const StoredAxes& axes) { return ::testing::Pointwise(::testing::DoubleNear(1e-6), axes); }

}  // namespace norvlumo::testing
