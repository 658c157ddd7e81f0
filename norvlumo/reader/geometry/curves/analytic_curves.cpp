#include "norvlumo/reader/geometry/curves/analytic_curves.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

template <typename Data>
EvalStatus EvaluateEllipse(const Data& data, double a, double b, double t, Derivatives<Vec3>& out) {
  const Turn turn(t);
  const Vec3 first = a * ToVec3(data.firstAxis), second = b * ToVec3(data.secondAxis);
  for (int k = 0; k <= out.Order(); ++k) out[k] = turn.Along(first, second, k);
  out[0] += ToVec3(data.center);
  return kEvalDone;
}

}  // namespace

bool CKvLine::GetDirection(double* direction) const {
  if (data_) std::ranges::copy(data_->Direction(), direction);
  return data_ != nullptr;
}

ParameterRange CKvLine::GetBounds() const { return data_ ? data_->range : kMissingRange; }

bool CKvLine::ProjectPoint(const double* point, double& t, double tolerance) const {
  const auto atZero = SampleAt(0);
  return atZero && ProjectOnLine(point, *atZero, t, tolerance);
}

EvalStatus CKvLine::Evaluate(double t, CurveSide, EvalMode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const Vec3 direction = ToVec3(data_->Direction());
  out[0] = ToVec3(data_->origin) + t * direction;
  if (out.Order() > 0) out[1] = direction;
  return kEvalDone;
}

EvalStatus CKvArc::Evaluate(double t, CurveSide, EvalMode, PointDerivatives& out) const {
  return data_ ? EvaluateEllipse(*data_, data_->radius, data_->radius, t, out) : kEvalFailed;
}

EvalStatus CKvEllipse::Evaluate(double t, CurveSide, EvalMode, PointDerivatives& out) const {
  return data_ ? EvaluateEllipse(*data_, data_->majorRadius, data_->minorRadius, t, out) : kEvalFailed;
}
