/*
 * Evaluates a curve made from a basis curve, which is either placed by a frame or shifted sideways
 * by an offset. Parameters, bounds and spans are those of the basis, so the same t serves for
 * both. For an offset, Evaluate takes the basis one order higher, since OffsetDirection builds the
 * direction from the tangent; the direction is then brought to unit length, scaled and added. The
 * basis and the normal of its plane are found once, in the constructor.
 */
#include "norvlumo/reader/geometry/curves/proc_curve.h"

#include "norvlumo/reader/brep/records/analytic_surface_records.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/geometry_factory.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

std::optional<Vec3> NormalOfSupportPlane(const CKvCurve* curve) {
  // The cast gives null for a null curve and for one that is not on a surface, so both end without
  // a normal. Only a plane has the one normal that is wanted here.
  const auto* edge = dynamic_cast<const CKvEdge*>(curve);
  const CKvSurface* support = edge ? edge->GetSupportSurface() : nullptr;
  const auto* plane = support ? GetEntityData<PlaneData>(support->GetId(), support->Table()) : nullptr;
  if (!plane) return std::nullopt;
  return CrossProduct(ToVec3(plane->uDirection), ToVec3(plane->vDirection));
}

Derivatives<Vec3> AcrossFixed(const Derivatives<Vec3>& tangent, const Vec3& fixed) {
  // The second factor is constant, so each derivative of the product is just that derivative of
  // the tangent crossed with it.
  return MapDerivatives(tangent, [&](const Vec3& entry) { return CrossProduct(entry, fixed); });
}

}  // namespace

// The normal is read from basis_, which therefore has to be declared before planeNormal_: members
// are initialized in the order of their declaration.
CKvProcCurve::CKvProcCurve(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : WithRecord(id, context, owner),
      basis_(CreateBasisCurve()),
      planeNormal_(NormalOfSupportPlane(basis_.get())) {}

std::unique_ptr<CKvCurve> CKvProcCurve::CreateBasisCurve() const { return NewBasisCurve(*this, GetParent()); }

ParameterRange CKvProcCurve::GetBounds() const {
  return basis_ ? basis_->GetBounds() : ParameterRange{kNotFound, kNotFound};
}

bool CKvProcCurve::GetParameterRange(double& minimum, double& maximum) const {
  return basis_ ? basis_->GetParameterRange(minimum, maximum) : CKvCurve::GetParameterRange(minimum, maximum);
}

double CKvProcCurve::ToNaturalParameter(double t, bool isIncrement) const {
  return basis_ ? basis_->ToNaturalParameter(t, isIncrement) : kMissingReal;
}

double CKvProcCurve::FromNaturalParameter(double natural, bool isIncrement) const {
  return basis_ ? basis_->FromNaturalParameter(natural, isIncrement) : kMissingReal;
}

ParameterDerivatives CKvProcCurve::FromNaturalDerivatives(const ParameterDerivatives& natural) const {
  return basis_ ? basis_->FromNaturalDerivatives(natural) : CKvCurve::FromNaturalDerivatives(natural);
}

bool CKvProcCurve::NeedsParameterConversion() const { return basis_ && basis_->NeedsParameterConversion(); }

SpanTable CKvProcCurve::Spans() const {
  return basis_ ? basis_->Spans() : SpanTable(SpanTable::Without::kNoBasisCurve);
}

bool CKvProcCurve::Estimate(double t, int order, double* out) const {
  Range range{};
  GetParameterRange(range.low, range.high);
  // Works on points of this curve, not of the basis. The step is a tenth of the range but at most
  // 0.01: a range of 0.05 gives 0.005. If nothing is found, `out` stays as it was.
  const auto found = EstimateDerivativeInRange([this](double at) { return CurvePoint(*this, at); }, t, order,
                                               std::min(0.1 * range.Width(), 0.01), range);
  if (found) Store(*found, out);
  return found.has_value();
}

// Where the fixed direction and the sense about the axis disagree.
bool CKvProcCurve::IsTurnedOver(double t, const Vec3& tangent, const Vec3& aboutAxis) const {
  const Vec3 across = NormalizeVector(CrossProduct(tangent, ToVec3(data_->direction)));
  const auto opposes = [&](const Vec3& normal) {
    // Two unit vectors add up to nothing only if they point in opposite ways.
    return IsNullVector(across + NormalizeVector(CrossProduct(tangent, normal)));
  };
  if (!opposes(aboutAxis)) return false;
  const Frame frame = ToFrame(data_->frame);
  // In a frame that is not right-handed the disagreement alone decides. In a right-handed one the
  // plane of the basis must disagree too, and t must lie inside the recorded range, not at its
  // ends.
  if (!IsRightHanded(frame.x, frame.y, frame.z)) return true;
  return planeNormal_ && opposes(*planeNormal_) && Range{data_->range.start, data_->range.end}.HoldsInside(t);
}

CKvCurve::PointDerivatives CKvProcCurve::OffsetDirection(double t, const PointDerivatives& basis) const {
  // The tangent is the first derivative of the basis, so one order is lost: entry 0 here is entry
  // 1 there.
  const auto tangent = Differentiate(basis, 1, 0, Orders::Curve(basis.Order() - 1));
  const Vec3 fixed = ToVec3(data_->direction);
  PointDerivatives direction = AcrossFixed(tangent, fixed);
  if (data_->kind == ProcCurveData::kOffsetInFrame) {
    const Frame frame = ToFrame(data_->frame);
    // The derivatives of z x (point - origin): crossing with -z from the right equals crossing
    // with z from the left. Entry 0 is set anew because the origin drops out of the derivatives
    // only.
    PointDerivatives aboutAxis = AcrossFixed(basis, -frame.z);
    aboutAxis[0] = CrossProduct(frame.z, basis[0] - frame.origin);
    if (IsNullVector(fixed)) {
      // Both factors change with t here, so the full product rule is needed.
      direction = CrossProductDerivatives(tangent, aboutAxis);
    } else if (IsTurnedOver(t, tangent[0], aboutAxis[0])) {
      // The derivatives turn with the vector, or they would belong to the offset on the other
      // side.
      direction = -1 * direction;
    }
  }
  // Reached where the tangent runs along the fixed direction, for one; the normal of the plane
  // then takes its place, if there is one.
  if (IsNullVector(direction[0]) && planeNormal_) direction = AcrossFixed(tangent, *planeNormal_);
  return direction;
}

EvalStatus CKvProcCurve::Evaluate(double t, CurveSide side, EvalMode mode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  if (!basis_) return kEvalNoBasis;
  if (!IsOffset()) {
    const EvalStatus status = basis_->Evaluate(t, side, mode, out);
    TransformPointDerivatives(ToFrame(data_->frame), out);
    return status;
  }
  // One order more is asked of the basis, so the highest order cannot be served for an offset.
  if (out.Order() >= kMaxOrder) return kEvalOrderTooHigh;
  PointDerivatives basis(out.Order() + 1);
  if (const EvalStatus status = basis_->Evaluate(t, side, mode, basis); status != kEvalDone) return status;
  const PointDerivatives direction = OffsetDirection(t, basis);
  // A zero vector cannot be brought to unit length.
  if (Length(direction[0]) == 0) return kEvalFailed;
  // With offset 2, direction (0, 0, 5) and basis point (1, 0, 0) the point is (1, 0, 2). A
  // negative offset goes to the other side.
  out = data_->offset * UnitVectorDerivatives(direction) + basis;
  return kEvalDone;
}
