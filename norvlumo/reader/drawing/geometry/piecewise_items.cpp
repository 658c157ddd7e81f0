#include "norvlumo/reader/drawing/geometry/piecewise_items.h"

#include "norvlumo/numerics/power_basis.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/geometry/hermite_spans.h"

namespace numerics = norvlumo::numerics;

namespace {

constexpr std::int32_t kHighestHermiteDegree = 5;

template <typename Data>
const Data* CurveWithSpans(const EntityRecord* record) {
  const auto* data = record == nullptr ? nullptr : dynamic_cast<const Data*>(record->data.get());
  return data != nullptr && data->knots.SpanCount() > 0 ? data : nullptr;
}

// Runs what writes the answer, if there is a curve to ask.
template <typename Write>
CKv_ERROR AnswerOfCurve(const void* curve, Write write) {
  if (curve == nullptr) return CKV_OBJECT_MISSING;
  return norvlumo::drafting::Guarded([&] { return write(), CKV_DONE; });
}

numerics::SpanPosition LocateInHermiteCurve(const norvlumo::HermiteCurve& curve, double t) {
  return numerics::LocateBreakpointSpan(curve.knots.breakpoints, std::isnan(t) ? curve.knots.Last() : t,
                                        numerics::Side::kRight, numerics::Beyond::kClampFarEnd);
}

}  // namespace

CKvDrw2DPolynomialCurve::CKvDrw2DPolynomialCurve(const Source& source, const EntityRecord* record)
    : CKvDrw2DCurve(source, kPolynomialCurve),
      curve_(CurveWithSpans<norvlumo::EdgePolynomialCurveData>(record)) {}

CKv_ERROR CKvDrw2DPolynomialCurve::GetSegmentCount(std::int32_t& count) const {
  return AnswerOfCurve(curve_, [&] { count = curve_->knots.SpanCount(); });
}

CKv_ERROR CKvDrw2DPolynomialCurve::GetDegree(std::int32_t& degree) const {
  return AnswerOfCurve(curve_, [&] { degree = curve_->knots.degree; });
}

CKv_ERROR CKvDrw2DPolynomialCurve::LocateSegment(double t, double& local, std::int32_t& segment) const {
  return AnswerOfCurve(curve_, [&] {
    const numerics::SpanPosition at = LocateInHermiteCurve(*curve_, t);
    local = at.local;
    segment = at.span;
  });
}

CKv_ERROR CKvDrw2DPolynomialCurve::SegmentToGlobalParameter(std::int32_t segment, double local,
                                                            double& t) const {
  return AnswerOfCurve(curve_, [&] { t = curve_->knots.SpanToGlobalParameter(local, segment); });
}

CKv_ERROR CKvDrw2DPolynomialCurve::GetStartParameter(double& t) const {
  return AnswerOfCurve(curve_, [&] { t = curve_->range.start; });
}

CKv_ERROR CKvDrw2DPolynomialCurve::GetEndParameter(double& t) const {
  return AnswerOfCurve(curve_, [&] { t = curve_->range.end; });
}

CKv_ERROR CKvDrw2DPolynomialCurve::GetCoefficients(std::int32_t segment, std::size_t coordinate,
                                                   Coefficients& coefficients) const {
  if (curve_ == nullptr) return CKV_OBJECT_MISSING;
  if (curve_->knots.degree > kHighestHermiteDegree) return CKV_NOTHING;
  const bool exists =
      norvlumo::HermiteSpans(*curve_).CopyCoefficients(segment, coordinate, coefficients.data());
  return exists ? CKV_DONE : CKV_OUT_OF_RANGE;
}

CKv_ERROR CKvDrw2DPolynomialCurve::EvaluateJet(double t, int order, Jet& jet) const {
  if (curve_ == nullptr) return CKV_OBJECT_MISSING;
  if (curve_->knots.degree > kHighestHermiteDegree) return CKV_NOTHING;
  numerics::Derivatives<numerics::Vec2> values(order);
  norvlumo::HermiteSpans(*curve_).Eval(LocateInHermiteCurve(*curve_, t), 0, values);
  for (int i = 0; i <= order; ++i) numerics::Store(values(i, 0), jet[static_cast<std::size_t>(i)].data());
  return CKV_DONE;
}

CKvDrw2DBSplineCurve::CKvDrw2DBSplineCurve(const Source& source, const EntityRecord* record)
    : CKvDrw2DCurve(source, kBSplineCurve),
      curve_(source.transform.IsUsable() ? CurveWithSpans<norvlumo::EdgeBSplineCurveData>(record) : nullptr),
      transform_(source.transform) {}

numerics::BSplineCurve CKvDrw2DBSplineCurve::Stored() const {
  return {{curve_->fullKnots, curve_->knots.degree + 1}, curve_->poles, curve_->weights, 2};
}

CKv_ERROR CKvDrw2DBSplineCurve::GetDegree(std::int32_t& degree) const {
  return AnswerOfCurve(curve_, [&] { degree = curve_->knots.degree; });
}

CKv_ERROR CKvDrw2DBSplineCurve::IsRational(bool& isRational) const {
  return AnswerOfCurve(curve_, [&] { isRational = curve_->IsRational(); });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetKnots(std::vector<double>& knots) const {
  return AnswerOfCurve(curve_, [&] {
    knots = curve_->fullKnots;
    for (double& knot : knots) knot = transform_.MapLength(knot);
  });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetPoles(std::vector<DrwPoint>& poles) const {
  return AnswerOfCurve(curve_, [&] {
    poles.resize(curve_->poles.size() / 2);
    for (std::size_t i = 0; i < poles.size(); ++i)
      poles[i] = transform_.MapPoint({curve_->poles[2 * i], curve_->poles[2 * i + 1]});
  });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetWeights(std::vector<double>& weights) const {
  return AnswerOfCurve(curve_, [&] { weights = curve_->weights; });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetSpanCount(std::int32_t& count) const {
  return AnswerOfCurve(curve_, [&] { count = curve_->knots.SpanCount(); });
}

CKv_ERROR CKvDrw2DBSplineCurve::LocateSpan(double t, double& local, std::int32_t& span) const {
  return AnswerOfCurve(curve_, [&] {
    const auto at = numerics::LocateBreakpointSpan(curve_->knots.breakpoints, t, numerics::Side::kRight);
    local = at.local;
    span = at.span;
  });
}

CKv_ERROR CKvDrw2DBSplineCurve::SpanToGlobalParameter(std::int32_t span, double local, double& t) const {
  return AnswerOfCurve(curve_, [&] { t = curve_->knots.SpanToGlobalParameter(local, span); });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetStartParameter(double& t) const {
  return AnswerOfCurve(curve_, [&] { t = transform_.MapLength(curve_->knots.First()); });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetEndParameter(double& t) const {
  return AnswerOfCurve(curve_, [&] { t = transform_.MapLength(curve_->knots.Last()); });
}

CKv_ERROR CKvDrw2DBSplineCurve::EvaluateJet(double t, int order, Jet& jet) const {
  if (curve_ == nullptr) return CKV_OBJECT_MISSING;
  const double stored =
      numerics::Range{curve_->knots.First(), curve_->knots.Last()}.Clamp(t * transform_.divisor);
  numerics::Derivatives<numerics::Vec3> values(order);
  if (!numerics::EvalBSplineCurve(Stored(), stored, numerics::Side::kRight, values)) return CKV_NOTHING;
  jet[0] = transform_.MapPoint({values(0, 0).x, values(0, 0).y});
  // Lengths and parameter are divided alike, which leaves the first derivative its size.
  if (order >= 1) jet[1] = transform_.MapDirection({values(1, 0).x, values(1, 0).y});
  if (order >= 2)
    jet[2] =
        transform_.MapDirection({values(2, 0).x * transform_.divisor, values(2, 0).y * transform_.divisor});
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DBSplineCurve::GetSpanPolynomial(std::int32_t span, SpanPolynomial& polynomial) const {
  if (curve_ == nullptr) return CKV_OBJECT_MISSING;
  if (span < 1 || span > curve_->knots.SpanCount()) return CKV_OUT_OF_RANGE;
  const double* ends = curve_->knots.breakpoints.data() + span - 1;
  return norvlumo::drafting::Guarded([&] {
    const auto piece =
        numerics::BSplineSpanToPowerBasis(Stored(), numerics::Range{ends[0], ends[1]}.Middle());
    if (!piece) return CKV_NOTHING;
    polynomial = {};
    for (const numerics::Vec4& coefficient : piece->coefficients) {
      const auto [x, y] = transform_.MapDirection({coefficient.x, coefficient.y});
      polynomial.x.push_back(transform_.MapLength(x + coefficient.w * transform_.translation[0]));
      polynomial.y.push_back(transform_.MapLength(y + coefficient.w * transform_.translation[1]));
      if (curve_->IsRational()) polynomial.w.push_back(coefficient.w);
    }
    return CKV_DONE;
  });
}

CKv_ERROR CKvDrw2DBSplineCurve::GetBoundingBox(DrwBox& box) const {
  if (curve_ == nullptr) return CKV_OBJECT_MISSING;
  return norvlumo::drafting::Guarded([&] {
    DrwBox whole;
    SpanPolynomial piece;
    for (std::int32_t span = 1; span <= curve_->knots.SpanCount(); ++span) {
      if (const CKv_ERROR status = GetSpanPolynomial(span, piece); status != CKV_DONE) return status;
      const double* ends = curve_->knots.breakpoints.data() + span - 1;
      const numerics::Range local{0, ends[1] - ends[0]};
      const auto rangeOf = [&](const std::vector<double>& coefficients) {
        return piece.w.empty() ? numerics::PolynomialRange(coefficients, local)
                               : numerics::RationalPolynomialRange(coefficients, piece.w, local);
      };
      const numerics::Range x = rangeOf(piece.x), y = rangeOf(piece.y);
      const DrwBox ofSpan{x.low, x.high, y.low, y.high};
      if (span == 1) whole = ofSpan;
      whole.Add(ofSpan);
    }
    box = whole;
    return CKV_DONE;
  });
}
