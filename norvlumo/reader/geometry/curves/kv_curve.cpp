#include "norvlumo/reader/geometry/curves/kv_curve.h"

#include <functional>

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

constexpr double kClosingGap = 1e-4;

}  // namespace

EvalStatus CKvCurve::EvalDerivatives(double t, std::int32_t order, double* out, CurveSide side,
                                     EvalKey key) const {
  if (const EvalStatus status = CheckOrder(order, key); status != kEvalDone) return status;
  PointDerivatives derivatives(order);
  EvalStatus status = Evaluate(t, side, ModeOfDerivatives(key), derivatives);
  if (status == kEvalDone && !IsFinite(derivatives[0])) status = kEvalFailed;
  for (int k = 0; out && k <= order; ++k) Store(status == kEvalDone ? derivatives[k] : Vec3{}, out + 3 * k);
  return status;
}

EvalStatus CKvCurve::Eval(double t, double* point, double* first, double* second, CurveSide side,
                          EvalKey key) const {
  const int order = OrderOfOutputs(first, second, key);
  PointDerivatives derivatives(order);
  if (Evaluate(t, side, ModeOfEval(key), derivatives) != kEvalDone || !IsFinite(derivatives[0])) {
    return kEvalFailed;
  }
  Store(derivatives[0], point);
  if (order >= 1) Store(derivatives[1], first);
  for (int k = 2; k <= order; ++k) Store(derivatives[k], second + 3 * (k - 2));
  return kEvalDone;
}

std::optional<Coordinates> CKvCurve::PointAt(double t) const {
  Coordinates point;
  return Eval(t, point.data()) == kEvalDone ? std::optional(point) : std::nullopt;
}

std::optional<CKvCurve::Sample> CKvCurve::SampleAt(double t, CurveSide side) const {
  double point[3], tangent[3];
  if (Eval(t, point, tangent, nullptr, side) != kEvalDone) return std::nullopt;
  return Sample{t, ToVec3(point), ToVec3(tangent)};
}

bool CKvCurve::GetParameterRange(double& minimum, double& maximum) const {
  const auto breakpoints = Spans().Breakpoints();
  const Range range = breakpoints.empty() ? Range{-kUnboundedParameter, kUnboundedParameter}
                                          : Range::Between(breakpoints.front(), breakpoints.back());
  minimum = range.low;
  maximum = range.high;
  return !breakpoints.empty();
}

ParameterDerivatives CKvCurve::FromNaturalDerivatives(const ParameterDerivatives& natural) const {
  return ConvertLinearly(natural, std::bind_front(&CKvCurve::FromNaturalParameter, this));
}

std::int32_t CKvCurve::GetSpanCount() const { return Spans().Count(); }

std::int32_t CKvCurve::LocateSpan(double t, double& local) const { return Spans().Locate(t, local); }

double CKvCurve::SpanToGlobalParameter(double local, std::int32_t span) const {
  return Spans().ToGlobal(local, span);
}

std::int32_t CKvCurve::SpanToKnotIndex(std::int32_t span) const { return Spans().KnotIndex(span); }

bool CKvCurve::IsClosed() const {
  const auto start = CurvePoint(*this, GetStartParameter());
  const auto end = CurvePoint(*this, GetEndParameter());
  return start && end && PointDistance(*start, *end) < kClosingGap;
}

bool CKvCurve::IsPeriodic() const {
  const auto start = SampleAt(GetStartParameter());
  const auto end = SampleAt(GetEndParameter());
  return start && end && PointDistance(start->point, end->point) < kClosingGap &&
         PointDistance(start->tangent, end->tangent) < kClosingGap;
}
