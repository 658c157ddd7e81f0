/*
 * Derives normals of a surface as cross products of its partials, and moves the surface along
 * their unit vectors. The surface must come with the orders that OrdersForNormal gives for the
 * wanted ones, since each factor is itself a derivative: for a total of 1 that is 2, or 3 where
 * Suv is a factor.
 */
#include "norvlumo/numerics/offset.h"

namespace norvlumo::numerics {

Orders OrdersForNormal(const Orders& orders, NormalForm form) {
  return {orders.u + 1, orders.v + 1, orders.total + (form == NormalForm::kRegular ? 1 : 2)};
}

Derivatives<Vec3> SurfaceNormalDerivatives(const Derivatives<Vec3>& surface, const Orders& orders,
                                           NormalForm form) {
  return CrossProductDerivatives(Differentiate(surface, 1, form == NormalForm::kWithoutU ? 1 : 0, orders),
                                 Differentiate(surface, form == NormalForm::kWithoutV ? 1 : 0, 1, orders));
}

Derivatives<Vec3> OffsetAlong(const Derivatives<Vec3>& normal, double distance,
                              const Derivatives<Vec3>& surface) {
  return distance * UnitVectorDerivatives(normal) + surface;
}

std::optional<Derivatives<Vec3>> OffsetSurfacePartials(const Derivatives<Vec3>& surface, double distance,
                                                       const Orders& orders, double tolerance,
                                                       NormalForm form) {
  const auto normal = SurfaceNormalDerivatives(surface, orders, form);
  const double longer = std::max(Length(surface(1, 0)), Length(surface(0, 1)));
  // The normal is as long as both partials and the sine of their angle multiplied. Divided by the
  // longer partial, that leaves the shorter one times the sine: lengths 2 and 0.001 at a right
  // angle give 0.001. Two zero partials fail as well.
  if (form == NormalForm::kRegular && !(Length(normal[0]) > tolerance * longer)) return std::nullopt;
  return OffsetAlong(normal, distance, surface);
}

}  // namespace norvlumo::numerics
