#include "norvlumo/reader/geometry/surfaces/swept_surfaces.h"

#include "norvlumo/reader/geometry/geometry_factory.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

// The profile has no owner here, since this surface has no type yet while it is made.
CKvProfileSurface::CKvProfileSurface(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : CKvSurface(id, context, owner), profile_(NewBasisCurve(*this, nullptr)) {}

std::unique_ptr<CKvCurve> CKvProfileSurface::GetProfileCurve() const { return NewBasisCurve(*this, this); }

ParameterRange CKvProfileSurface::GetUBounds() const {
  const auto* limits = GetEntityData<ProfileRange>(GetId(), Table());
  if (!limits || !profile_) return kMissingRange;
  const auto bound = [&](const SpanParameter& limit) {
    return FromNaturalU(profile_->SpanToGlobalParameter(limit.local, profile_->SpanToKnotIndex(limit.span)));
  };
  return {bound(limits->UMinSpan()), bound(limits->UMaxSpan())};
}

// The bounds of the surface can lie beyond those that the record of the profile states.
bool CKvProfileSurface::IsClosedU() const {
  const ParameterRange bounds = GetUBounds();
  if (bounds.start == bounds.end) return false;  // as without a record or a profile
  const auto start = CurvePoint(*profile_, bounds.start), end = CurvePoint(*profile_, bounds.end);
  return start && end && PointDistance(*start, *end) < 1e-4;
}

bool CKvProfileSurface::GetURange(double& minimum, double& maximum) const {
  return profile_ ? profile_->GetParameterRange(minimum, maximum) : CKvSurface::GetURange(minimum, maximum);
}

ParameterRange CKvExtrude::GetVBounds() const { return data_ ? data_->VRange() : kMissingRange; }

EvalStatus CKvExtrude::Evaluate(const Vec2& at, Quadrant side, EvalMode mode, PointDerivatives& out) const {
  if (!profile_) return kEvalNoBasis;
  if (!data_) return kEvalFailed;
  PointDerivatives profile(out.Order());
  const EvalStatus status = profile_->Evaluate(at.u, SideInU(side), mode, profile);
  const Vec3 direction = ToVec3(data_->direction);
  for (int i = 0; i <= out.Order(); ++i) out[i] = profile[i];
  out[0] += at.v * direction;
  if (out.GetOrders().v > 0) out(0, 1) = direction;
  return status;
}

ParameterRange CKvRevolve::GetVBounds() const { return data_ ? data_->VRange() : ParameterRange(); }

EvalStatus CKvRevolve::Evaluate(const Vec2& at, Quadrant side, EvalMode mode, PointDerivatives& out) const {
  if (!profile_) return kEvalNoBasis;
  if (!data_) return kEvalFailed;
  PointDerivatives profile(out.Order());
  const EvalStatus status = profile_->Evaluate(at.u, SideInU(side), mode, profile);
  const Vec3 origin = ToVec3(data_->origin);
  const Vec3 axis = (HasRightHandedFrame() ? 1 : -1) * ToVec3(data_->zAxis);
  const Turn turn(at.v);
  profile[0] = profile[0] - origin;
  out.GetOrders().ForEach([&](int i, int j) {
    const Vec3 alongAxis = DotProduct(axis, profile[i]) * axis;
    const Vec3 across = profile[i] - alongAxis;
    out(i, j) = turn.Along(across, CrossProduct(axis, across), j);
    if (j == 0) out(i, j) += alongAxis;
  });
  out[0] += origin;
  return status;
}
