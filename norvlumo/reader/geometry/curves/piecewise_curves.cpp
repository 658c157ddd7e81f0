/*
 * Evaluates Hermite curves and B-splines from their records, and bounds those that lie on
 * surfaces. A Hermite curve first finds the span of t and then evaluates its polynomial there; a
 * B-spline is handed over whole, as a spline built from its record. The curves on surfaces work in
 * natural parameters and leave the conversion to CKvEdge. Their boxes are the union of boxes of
 * single spans, as each span has its own polynomials. Without a record evaluation fails and there
 * is no box.
 */
#include "norvlumo/reader/geometry/curves/piecewise_curves.h"

#include "norvlumo/numerics/power_basis.h"
#include "norvlumo/reader/geometry/hermite_spans.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

numerics::BSplineCurve SplineOfRecord(const norvlumo::BSplineCurve& data, int dimension) {
  // The spline wants the order, which is the degree plus 1: a cubic has 4. Degrees above
  // kMaxSplineOrder are cut to it.
  return {{data.fullKnots, std::min(data.knots.degree, kMaxSplineOrder) + 1},
          data.poles,
          data.weights,
          dimension};
}

double ClampToKnots(const KnotHead& knots, double t) { return Range{knots.First(), knots.Last()}.Clamp(t); }

// The union of boxOfSpan(span, its local parameters) over a piece.
template <typename Box, typename BoxOfSpan>
std::optional<Box> BoxOfSpans(const KnotHead& knots, const Range& piece, Beyond beyond, BoxOfSpan boxOfSpan) {
  const SpanPosition first = LocateBreakpointSpan(knots.breakpoints, piece.low, Side::kAny, beyond);
  const SpanPosition last = LocateBreakpointSpan(knots.breakpoints, piece.high, Side::kAny, beyond);
  std::optional<Box> box;
  for (int span = first.span; span <= last.span; ++span) {
    const auto end = static_cast<std::size_t>(span);
    const Range local{span == first.span ? first.local : 0,
                      span == last.span ? last.local : knots.breakpoints[end] - knots.breakpoints[end - 1]};
    const std::optional<Box> part = boxOfSpan(span, local);
    // The sum is not finite if either width is not, so one test covers both. One unbounded span
    // leaves the whole piece without a box.
    if (!part || !std::isfinite(part->u.Width() + part->v.Width())) return std::nullopt;
    if (!box) box = part;
    box->u.Add(part->u);
    box->v.Add(part->v);
  }
  return box;
}

}  // namespace

bool CKvPolynomialCurve::Coefficients(std::int32_t span, std::size_t coordinate, double* out) const {
  // CanEvaluate has to come first, since the record is dereferenced after it.
  return HermiteSpans::CanEvaluate(data_) && HermiteSpans(*data_).CopyCoefficients(span, coordinate, out);
}

SpanTable CKvPolynomialCurve::Spans() const { return SpanTable(data_ ? &data_->knots : nullptr); }

EvalStatus CKvPolynomialCurve::Evaluate(double t, CurveSide side, EvalMode mode,
                                        PointDerivatives& out) const {
  if (!HermiteSpans::CanEvaluate(data_)) return kEvalFailed;
  const Beyond beyond = mode.extends ? Beyond::kExtend : Beyond::kClampFarEnd;
  HermiteSpans(*data_).Eval(LocateBreakpointSpan(data_->knots.breakpoints, t, side, beyond), 0, out);
  return kEvalDone;
}

bool CKvEdgePolynomialCurve::Coefficients(std::int32_t span, std::size_t coordinate, double* out) const {
  return HermiteSpans::CanEvaluate(data_) && HermiteSpans(*data_).CopyCoefficients(span, coordinate, out);
}

SpanTable CKvEdgePolynomialCurve::Spans() const {
  return SpanTable(data_ ? &data_->knots : nullptr, Beyond::kClampFarEnd);
}

bool CKvEdgePolynomialCurve::EvaluateNatural(double t, CurveSide side, EvalMode mode,
                                             UVDerivatives& out) const {
  if (!HermiteSpans::CanEvaluate(data_)) return false;
  // On a surface the last span goes on past its end only if a side is asked for as well; with kAny
  // the far end is clamped even in a mode that extends.
  const Beyond beyond = mode.extends && side != CurveSide::kAny ? Beyond::kExtend : Beyond::kClampFarEnd;
  HermiteSpans(*data_).Eval(LocateBreakpointSpan(data_->knots.breakpoints, t, side, beyond), 0, out);
  return true;
}

std::optional<CKvEdge::UVBox> CKvEdgePolynomialCurve::NaturalBox(const Range& piece) const {
  if (!HermiteSpans::CanEvaluate(data_)) return std::nullopt;
  const HermiteSpans spans(*data_);
  // Clamps the far end as an evaluation with kAny does, so the box fits the points that it gives.
  return BoxOfSpans<UVBox>(data_->knots, piece, Beyond::kClampFarEnd, [&](int span, const Range& local) {
    return UVBox{PolynomialRange(spans.Coefficients<double>(span, 0), local),
                 PolynomialRange(spans.Coefficients<double>(span, 1), local)};
  });
}

EvalStatus CKvBSplineCurve::Evaluate(double t, CurveSide side, EvalMode mode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  // Outside the knots the end point is held, unless the mode lets the end spans go on.
  if (!mode.extends) t = ClampToKnots(data_->knots, t);
  return EvalBSplineCurve(SplineOfRecord(*data_, 3), t, side, out) ? kEvalDone : kEvalFailed;
}

// The mode has no say here: t is held within the knots in every case. Poles have two values each.
bool CKvEdgeBSplineCurve::EvaluateNatural(double t, CurveSide side, EvalMode, UVDerivatives& out) const {
  return data_ && EvalBSplineCurve(SplineOfRecord(*data_, 2), ClampToKnots(data_->knots, t), side, out);
}

std::optional<CKvEdge::UVBox> CKvEdgeBSplineCurve::NaturalBox(const Range& piece) const {
  if (!data_) return std::nullopt;
  const auto boxOfSpan = [&](int span, const Range& local) -> std::optional<UVBox> {
    // Powers are taken about the start of the span, so that they fit the local parameters that
    // BoxOfSpans hands in.
    const double start = data_->knots.breakpoints[static_cast<std::size_t>(span - 1)];
    const auto powers = BSplineSpanToPowerBasis(SplineOfRecord(*data_, 2), start);
    if (!powers) return std::nullopt;
    const auto rangeOf = [&](double Vec4::*coordinate) {
      const Polynomial values = powers->Component(coordinate);
      // With weights, x and y are only numerators over w. Numerator and denominator must be
      // bounded together as a quotient, not each by itself.
      return IsRational() ? RationalPolynomialRange(values, powers->Component(&Vec4::w), local)
                          : PolynomialRange(values, local);
    };
    return UVBox{rangeOf(&Vec4::x), rangeOf(&Vec4::y)};
  };
  // Clamps at both ends, to match the clamping in EvaluateNatural.
  return BoxOfSpans<UVBox>(data_->knots, piece, Beyond::kClamp, boxOfSpan);
}
