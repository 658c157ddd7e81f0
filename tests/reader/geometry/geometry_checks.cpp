/*
 * Measures how far a curve or surface misses rules that need no reference values: derivatives
 * against differences of the order below, conversions against their inverses, boxes, polylines and
 * projections against points of the curve itself. The functions assert nothing but return an
 * error, so the caller sets the limit. The derivative checks need an InsideSpan from
 * PlaceInsideSpan first, because their sample points must not cross a breakpoint.
 */
#include "tests/reader/geometry/geometry_checks.h"

#include <limits>

namespace norvlumo::testing {
namespace {

using numerics::Range;
using numerics::ToVec3;
using numerics::Vec3;

// Infinity exceeds any limit a test may set, so a failed evaluation cannot pass as a small error.
constexpr double kFailed = std::numeric_limits<double>::infinity();

// Steps too long miss the shape, steps too short the digits: the best of several counts. What rounding of
// `below` explains at a step does not.
template <typename Below>
double DifferenceError(Below below, const Vec3& exact, const InsideSpan& at, double rounding) {
  // Starts at infinity and stays the first argument of std::min, which then keeps it when a step
  // yields NaN. If no step gives a number, the result is a failure.
  double least = kFailed;
  // For a room of 1 or more the steps are 1/64, 1/1024 and so on down to about 2.4e-7, five in
  // all. The outermost samples lie 2/64 of the room from at.t, well within the span.
  for (double step = std::min(at.room, 1.0) / 64; step > 1e-7 * std::min(at.room, 1.0); step /= 16) {
    const Vec3 estimate = numerics::FivePointDerivative(step, below(at.t - 2 * step), below(at.t - step),
                                                        below(at.t + step), below(at.t + 2 * step));
    // Taken at the largest step on purpose: smaller steps amplify rounding more, but get no larger
    // allowance for it.
    const double noise = rounding / (std::min(at.room, 1.0) / 64);
    // The tiny addend avoids 0/0 where the exact derivative is zero, as for the second derivative
    // of a line. A miss beyond the noise then gives a huge error.
    least = std::min(least, std::max(PointDistance(estimate, exact) - noise, 0.0) / (Length(exact) + 1e-300));
    if (least < 1e-7) break;
  }
  return least;
}

// Derivatives are differences of coordinates, whose digits they cannot exceed.
double Rounding(const Vec3& point, const Vec3& below, int orderU, double roomU, int orderV = 0,
                double roomV = 1) {
  // With a point of length 99, a room of 0.1 and order 2, the second term is 1e-13 * 100 / 0.01 =
  // 1e-9. Rooms above 1 count as 1, so they do not shrink the allowance.
  return 1e-13 * (Length(below) + (1 + Length(point)) / std::pow(std::min(roomU, 1.0), orderU) /
                                      std::pow(std::min(roomV, 1.0), orderV));
}

}  // namespace

InsideSpan PlaceInsideSpan(const ParameterRange& bounds, const SpanTable& spans) {
  Range room = Range::Between(bounds.start, bounds.end);
  if (const auto breakpoints = spans.Breakpoints(); !breakpoints.empty()) {
    // The located index is that of the span's upper breakpoint, hence end - 1 for the lower one.
    // For breakpoints 0, 1, 2, 3 the middle 1.5 gives the span from 1 to 2, and t becomes 1.4321.
    const auto end =
        static_cast<std::size_t>(numerics::LocateBreakpointSpan(breakpoints, room.Middle()).span);
    room = {breakpoints[end - 1], breakpoints[end]};
  }
  // Bounds of -1e6 to 1e6 become -100 to 100, so that t stays near the middle instead of where
  // large coordinates eat up the digits.
  if (room.Width() > 1e4) room = {room.Middle() - 100, room.Middle() + 100};
  return {room.low + 0.4321 * room.Width(), room.Width()};
}

double DerivativeError(const CKvCurve& curve, const InsideSpan& at) {
  const auto derivative = [&](double t, int order) {
    // Four vectors of three numbers, for the orders 0 to 3; order k starts at 3 * k.
    double out[12];
    return curve.EvalDerivatives(t, order, out) == kEvalDone ? ToVec3(out + 3 * order) : Vec3{kFailed, 0, 0};
  };
  double worst = 0;
  for (int k = 0; k < 3; ++k) {
    worst =
        std::max(worst, DifferenceError([&](double t) { return derivative(t, k); }, derivative(at.t, k + 1),
                                        at, Rounding(derivative(at.t, 0), derivative(at.t, k), k, at.room)));
  }
  return IsFinite(derivative(at.t, 3)) ? worst : kFailed;
}

double DerivativeError(const CKvSurface& surface, const InsideSpan& u, const InsideSpan& v) {
  const auto partial = [&](double atU, double atV, int i, int j) {
    double out[48];
    if (surface.EvalDerivatives(atU, atV, i, j, out) != kEvalDone) return Vec3{kFailed, 0, 0};
    // The wanted partial is the last of a block of (i + 1) * (j + 1) vectors, whichever index runs
    // faster. For i = 2 and j = 1 that is vector 5, at offset 15.
    return ToVec3(out + 3 * ((i + 1) * (j + 1) - 1));
  };
  double worst = 0;
  // Takes the six pairs with i + j up to 2 and differences each along both parameters. The mixed
  // partial (1, 1) is thus checked twice: from (0, 1) along u and from (1, 0) along v.
  numerics::Orders::Triangle(2).ForEach([&](int i, int j) {
    const double rounding = Rounding(partial(u.t, v.t, 0, 0), partial(u.t, v.t, i, j), i, u.room, j, v.room);
    worst = std::max({worst,
                      DifferenceError([&](double t) { return partial(t, v.t, i, j); },
                                      partial(u.t, v.t, i + 1, j), u, rounding),
                      DifferenceError([&](double t) { return partial(u.t, t, i, j); },
                                      partial(u.t, v.t, i, j + 1), v, rounding)});
  });
  // The loop reaches a total order of three; the full block up to (3, 3) must at least evaluate to
  // finite numbers.
  return IsFinite(partial(u.t, v.t, 3, 3)) ? worst : kFailed;
}

double ConversionError(const CKvCurve& curve, double t) {
  double local = 0;
  const std::int32_t span = curve.LocateSpan(t, local);
  return std::abs(curve.FromNaturalParameter(curve.ToNaturalParameter(t)) - t) +
         std::abs(curve.SpanToGlobalParameter(local, span) - t);
}

double ConversionError(const CKvSurface& surface, double u, double v) {
  double error = 0;
  for (const bool isIncrement : {false, true}) {
    error += std::abs(surface.FromNaturalU(surface.ToNaturalU(u, isIncrement), isIncrement) - u) +
             std::abs(surface.FromNaturalV(surface.ToNaturalV(v, isIncrement), isIncrement) - v);
  }
  return error;
}

BoxError UVBoxError(const CKvEdge& edge, const ParameterRange& piece) {
  // The ranges start inverted, so the first point added sets both ends.
  Range box[2], met[2] = {{kFailed, -kFailed}, {kFailed, -kFailed}};
  if (!edge.GetUVBox(piece.start, piece.end, box[0].low, box[0].high, box[1].low, box[1].high)) {
    return {kFailed, kFailed};
  }
  for (int i = 0; i < 100; ++i) {
    double uv[2];
    if (edge.Eval2D(std::lerp(piece.start, piece.end, i / 99.0), uv) != kEvalDone) return {kFailed, kFailed};
    met[0].Add(uv[0]);
    met[1].Add(uv[1]);
  }
  const double size = met[0].Width() + met[1].Width() + 1e-6;
  // The overshoot at the worst of the four sides, or 0 if the box holds all points. The looseness
  // compares summed widths: a box of 1 by 2.2 around points spanning 1 by 2 gives 3.2 / 3 - 1,
  // about 0.07. The 1e-6 keeps a piece that shrinks to a point from dividing by zero.
  return {std::max({box[0].low - met[0].low, met[0].high - box[0].high, box[1].low - met[1].low,
                    met[1].high - box[1].high, 0.0}),
          (box[0].Width() + box[1].Width() + 1e-6) / size - 1};
}

double Sag(const CKvCurve& curve, const ParameterRange& piece, double wanted) {
  KvPolyline polyline;
  // The end parameters must come back exactly, without tolerance.
  if (curve.Discretize(piece.start, piece.end, polyline, 1e6, wanted) != 0 ||
      polyline.parameters.front() != piece.start || polyline.parameters.back() != piece.end) {
    return kFailed;
  }
  double sag = 0;
  for (std::size_t i = 1; i < polyline.points.size(); ++i) {
    for (int k = 1; k < 11; ++k) {
      const auto point =
          curve.PointAt(std::lerp(polyline.parameters[i - 1], polyline.parameters[i], k / 11.0));
      if (!point) return kFailed;
      // Measured to the nearest place on the segment, not to the place of equal parameter, so
      // uneven speed along the curve does not count as sag.
      sag = std::max(sag, PointSegmentDistance(ToVec3(*point), ToVec3(polyline.points[i - 1]),
                                               ToVec3(polyline.points[i])));
    }
  }
  return sag;
}

double ProjectionError(const CKvCurve& curve, const ParameterRange& piece, double share, double tolerance) {
  const auto point = curve.PointAt(std::lerp(piece.start, piece.end, share));
  double t = 0;
  if (!point || !curve.ProjectPointInRange(point->data(), piece.start, piece.end, t, tolerance))
    return kFailed;
  // Compares points, not parameters: where a curve closes or meets itself, another t is just as
  // right.
  return PointDistance(ToVec3(*point), ToVec3(curve.PointAt(t).value()));
}

}  // namespace norvlumo::testing
