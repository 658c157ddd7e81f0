#include "norvlumo/reader/geometry/surfaces/transformed_surfaces.h"

#include "norvlumo/reader/geometry/surfaces/swept_surfaces.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

bool CopyTransform(const RecordFrame& frame, double* out) {
  for (const Coordinates& column : frame.columns) out = std::ranges::copy(column, out).out;
  std::ranges::copy(frame.origin, out);
  return true;
}

ParameterRange UBoundsOnSupport(const SupportLimits* limits, const CKvSurface* support) {
  if (!limits || !support) return kMissingRange;
  const auto bound = [&](const SpanParameter& limit) {
    return support->FromNaturalU(support->SpanToGlobalU(limit.local, support->SpanToKnotIndexU(limit.span)));
  };
  return {bound(limits->uMin), bound(limits->uMax)};
}

ParameterRange VBoundsOnSupport(const SupportLimits* limits, const CKvSurface* support) {
  if (!limits || !support) return kMissingRange;
  const auto bound = [&](const SpanParameter& limit) {
    return support->FromNaturalV(support->SpanToGlobalV(limit.local, support->SpanToKnotIndexV(limit.span)));
  };
  return {bound(limits->vMin), bound(limits->vMax)};
}

}  // namespace

bool CKvLinTrfSurface::GetTransform(double* transform) const {
  return data_ && CopyTransform(data_->transform, transform);
}

ParameterRange CKvLinTrfSurface::GetUBounds() const { return UBoundsOnSupport(data_, support_.get()); }

ParameterRange CKvLinTrfSurface::GetVBounds() const { return VBoundsOnSupport(data_, support_.get()); }

EvalStatus CKvLinTrfSurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                      PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const EvalStatus status = CKvDummySurface::Evaluate(at, side, mode, out);
  TransformPointDerivatives(ToFrame(data_->transform), out);
  return status;
}

bool CKvNonLinTrfSurface::GetWrapFactor(double& factor) const {
  if (data_) factor = data_->BendRate();
  return data_ != nullptr;
}

bool CKvNonLinTrfSurface::GetFirstTransform(double* transform) const {
  return data_ && CopyTransform(data_->localFrame, transform);
}

bool CKvNonLinTrfSurface::GetSecondTransform(double* transform) const {
  return data_ && CopyTransform(data_->outputFrame, transform);
}

// An extrusion has no spans; over an edge polynomial the limits name those of the profile.
ParameterRange CKvNonLinTrfSurface::GetUBounds() const {
  const ParameterRange bounds = UBoundsOnSupport(data_, support_.get());
  const auto* extrusion = dynamic_cast<const CKvExtrude*>(support_.get());
  const auto profile = data_ && extrusion ? extrusion->GetProfileCurve() : nullptr;
  if (!profile || profile->GetType() != record_type::kEdgePolynomialCurve) return bounds;
  return {profile->SpanToGlobalParameter(bounds.start, data_->uMin.span),
          profile->SpanToGlobalParameter(bounds.end, data_->uMax.span)};
}

ParameterRange CKvNonLinTrfSurface::GetVBounds() const { return VBoundsOnSupport(data_, support_.get()); }

EvalStatus CKvNonLinTrfSurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                         PointDerivatives& out) const {
  if (const EvalStatus status = CKvDummySurface::Evaluate(at, side, mode, out); status != kEvalDone)
    return status;
  if (!data_) return kEvalFailed;
  TransformPointDerivatives(ToFrame(data_->localFrame), out);
  const auto coordinate = [&](double Vec3::*which) {
    return MapDerivatives(out, [which](const Vec3& entry) { return entry.*which; });
  };
  out = CylindricalDerivatives(coordinate(&Vec3::x), data_->BendRate() * coordinate(&Vec3::y),
                               coordinate(&Vec3::z));
  TransformPointDerivatives(ToFrame(data_->outputFrame), out);
  return kEvalDone;
}
