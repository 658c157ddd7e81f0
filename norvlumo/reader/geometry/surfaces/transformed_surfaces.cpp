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

// A swept surface has no spans in u; the limits name those of its profile.
ParameterRange UBoundsOnSupport(const SupportLimits* limits, const CKvSurface* support) {
  if (!limits || !support) return kMissingRange;
  const auto* swept = dynamic_cast<const CKvProfileSurface*>(support);
  const auto profile = swept ? swept->GetProfileCurve() : nullptr;
  const SpanTable spans = profile ? profile->Spans() : support->SpansU();
  const auto bound = [&](const SpanParameter& limit) {
    return support->FromNaturalU(spans.ToGlobal(limit.local, spans.KnotIndex(limit.span)));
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

ParameterRange CKvNonLinTrfSurface::GetUBounds() const { return UBoundsOnSupport(data_, support_.get()); }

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
