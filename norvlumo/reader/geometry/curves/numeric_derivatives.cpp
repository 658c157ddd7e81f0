// Derivatives of curves from their points alone, as a check on the exact ones.
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/curves/piecewise_curves.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// Of a B-spline the knot interval of t, which is moved into the knots; of other curves nothing changes.
void NarrowToKnotInterval(const CKvCurve& curve, double& t, Range& range) {
  const auto* spline = GetEntityData<norvlumo::BSplineCurve>(curve.GetId(), curve.Table());
  if (!spline) return;
  const std::vector<double>& knots = spline->fullKnots;
  // A parameter outside the knots lies in no interval, so it is moved before the search. The
  // caller's t changes with it.
  t = Range{knots.front(), knots.back()}.Clamp(t);
  const auto interval = static_cast<std::size_t>(FindKnotInterval(knots, t));
  range = {knots[interval], knots[interval + 1]};
}

Range RangeOrOwn(const CKvCurve& curve, const double* given) {
  Range range{};
  if (given) return {given[0], given[1]};
  curve.GetParameterRange(range.low, range.high);
  return range;
}

}  // namespace

// Estimates are made in rising order from points around t. One that is not found leaves its output
// untouched, and the result is still kEvalDone.
std::int32_t CKvCurve::EvalNumericDerivatives(double t, const double* range, double* first, double* second,
                                              double* third, double step, Scheme scheme,
                                              bool withinSpan) const {
  constexpr std::int32_t kNoRoom = 2;
  Range room = RangeOrOwn(*this, range);
  if (withinSpan) NarrowToKnotInterval(*this, t, room);
  if (!PointAt(t)) return kEvalFailed;
  const auto estimate = [&](int order, const Refinement& refinement, double* out) {
    // Order times step is the reach the scheme needs inside the room. Without a fitting scheme the
    // last one stays, which may be the choice made for a lower order.
    scheme = ChooseScheme(t, order * refinement.step, room).value_or(scheme);
    const auto point = [this](double at) { return CurvePoint(*this, at); };
    if (const auto found = EstimateDerivative(point, t, order, scheme, refinement)) Store(*found, out);
  };
  if (first) estimate(1, {FitStep(step, 1, room), 0.1, 1e-8, withinSpan}, first);
  // Differences of higher order divide by higher powers of the step and so magnify rounding; hence
  // the step is ten times that of the first derivative.
  if (second) estimate(2, {FitStep(10 * step, 2, room), std::sqrt(0.1), 1e-5, withinSpan}, second);
  if (!third) return kEvalDone;
  // The third derivative of a cubic spline can jump at a knot, so this estimate keeps to one knot
  // interval in any case.
  if (!withinSpan) NarrowToKnotInterval(*this, t, room);
  // With a step of 0.001 the interval must be wider than 0.03. The first and second derivatives
  // are already written when this returns.
  if (3 * 10 * step >= room.Width()) return kNoRoom;
  estimate(3, {10 * step, std::sqrt(0.1), 1e-5, true}, third);
  return kEvalDone;
}

EvalStatus CKvEdge::EvalNumericDerivatives2D(double t, const double* range, double* first,
                                             double* second) const {
  // Writes the exact derivatives first; an estimate that is found replaces them below.
  if (Eval2D(t, nullptr, first, second) != kEvalDone) return kEvalFailed;
  const Range room = RangeOrOwn(*this, range);
  const auto point = [this](double at) -> std::optional<Vec3> {
    double uv[2];
    if (Eval2D(at, uv) != kEvalDone) return std::nullopt;
    // The zero third coordinate lets the estimator for points in space serve for (u, v).
    return Vec3{uv[0], uv[1], 0};
  };
  const auto estimate = [&](int order, double step, double* out) {
    const auto found = EstimateDerivativeInRange(point, t, order, FitStep(step, order, room), room);
    if (found) Store(Vec2{found->x, found->y}, out);
  };
  if (first) estimate(1, 0.001, first);
  if (second) estimate(2, 0.01, second);
  return kEvalDone;
}
