#include "norvlumo/reader/geometry/curves/analytic_curves.h"

#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/geometry/geometry_owners.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

constexpr double kInfiniteParameter = 1e6;

template <typename Data>
EvalStatus EvaluateEllipse(const Data& data, double a, double b, double t, Derivatives<Vec3>& out) {
  Ellipse<Vec3>{ToVec3(data.center), a * ToVec3(data.firstAxis), b * ToVec3(data.secondAxis)}.Eval(t, out);
  return kEvalDone;
}

}  // namespace

bool CKvLine::GetDirection(double* direction) const {
  if (data_) std::ranges::copy(data_->Direction(), direction);
  return data_ != nullptr;
}

CKvLine::Kind CKvLine::GetLineKind() const {
  const CKvSpecObject* feature = CKvSpecBlock::FindFeature(
      Document().GetPartBlock(), static_cast<std::uint32_t>(GetCreatingFeatureId()));
  if (!feature || CKvSpecObject::GetCatalogIndex(feature) != catalogs::kHybridShape) return Kind::kOrdinary;
  if (CKvSpecObject::IsOfType(feature, spec_type::kGsmAxisLine)) return Kind::kAxisLine;
  if (CKvSpecObject::IsOfType(feature, spec_type::kGsmAxisExplicit)) return Kind::kExplicitAxis;
  const auto* segment = dynamic_cast<const CurveOwner*>(GetParent());
  if (!segment) return Kind::kOrdinary;
  const double start = segment->GetStartParameter(), end = segment->GetEndParameter();
  if (start == kMissingReal || end == kMissingReal) return Kind::kOrdinary;
  constexpr Kind kByOpenEnds[] = {Kind::kOrdinary, Kind::kHalfInfinite, Kind::kInfinite};
  return kByOpenEnds[(std::abs(start) >= kInfiniteParameter) + (std::abs(end) >= kInfiniteParameter)];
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
