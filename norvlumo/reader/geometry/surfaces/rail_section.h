// The rails of a fillet or ruled surface at one u, as functions of (u, v) that do not depend on v.
#pragma once

#include "norvlumo/reader/brep/records/rail_surface_records.h"
#include "norvlumo/reader/geometry/evaluation.h"
#include "norvlumo/reader/geometry/hermite_spans.h"

namespace norvlumo {

class RailSection {
public:
  RailSection(const RailSurface& rails, double u, Quadrant side, EvalMode mode,
              const numerics::Orders& orders)
      : spans_(rails.knots, rails.table, true),
        position_(
            LocateBreakpointSpan(rails.knots.breakpoints, u, SideInU(side),
                                 mode.extends ? numerics::Beyond::kExtend : numerics::Beyond::kClampFarEnd)),
        orders_(orders) {}

  auto FirstRail() const { return Quantity<numerics::Vec3>(RailSurface::kFirstRail); }
  auto SecondRail() const { return Quantity<numerics::Vec3>(RailSurface::kSecondRail); }
  // Of a fillet.
  auto Center() const { return Quantity<numerics::Vec3>(FilletCRRecordStruct::kCenter); }
  auto Angle() const { return Quantity<double>(FilletCRRecordStruct::kAngle); }

  // The function that is 0 at v = 0 and `whole` at v = length.
  template <typename T>
  numerics::Derivatives<T> Spread(const numerics::Derivatives<T>& whole, double v, double length) const {
    return Tabulate(orders_,
                    [&](int i, int j) { return j > 1 ? T{} : (j == 0 ? v : 1) / length * whole[i]; });
  }

  // From the first rail at v = 0 to the second at v = length.
  numerics::Derivatives<numerics::Vec3> Straight(double v, double length) const {
    const auto first = FirstRail();
    return first + Spread(SecondRail() - first, v, length);
  }

private:
  template <typename T>
  numerics::Derivatives<T> Quantity(std::size_t first) const {
    numerics::Derivatives<T> quantity(orders_);
    spans_.Eval(position_, first, quantity);
    return quantity;
  }

  HermiteSpans spans_;
  numerics::SpanPosition position_;
  numerics::Orders orders_;
};

}  // namespace norvlumo
