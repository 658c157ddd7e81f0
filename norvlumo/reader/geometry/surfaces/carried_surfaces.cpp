/*
 * Forwards geometric questions to a support surface that is built once, in the constructor, and
 * kept in support_. Without one, the answers are zeros, default ranges, those of the base class or
 * kEvalNoBasis. Traverse works differently: it makes a support of its own for the visit. The
 * derived classes mainly supply their type numbers.
 */
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/geometry/geometry_factory.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

// The support is made while a derived object is still under construction, so virtual calls on this
// object reach CKvDummySurface or its bases, not the derived class.
CKvDummySurface::CKvDummySurface(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : CKvSurface(id, context, owner), support_(GetSupportSurface()) {}

std::unique_ptr<CKvSurface> CKvDummySurface::GetSupportSurface() const {
  return NewSupportSurface(*this, GetParent());
}

std::int32_t CKvDummySurface::Traverse() {
  CKvEntityVisitor* visitor = GetVisitor();
  if (!visitor) return 0;
  std::int32_t status = visitor->Enter();
  // Only a status of 1 leads on to the support; any other is returned as it is.
  if (status == 1) {
    const auto support = GetSupportSurface();
    status = support ? support->Traverse() : 0;
  }
  // Pairs with Enter, whether or not the support was visited.
  visitor->Leave();
  return status;
}

ParameterRange CKvDummySurface::GetUBounds() const {
  return support_ ? support_->GetUBounds() : ParameterRange();
}

ParameterRange CKvDummySurface::GetVBounds() const {
  return support_ ? support_->GetVBounds() : ParameterRange();
}

// Forwards the call itself instead of using the bounds, because a support such as
// CKvBSplineSurface has its own GetURange.
bool CKvDummySurface::GetURange(double& minimum, double& maximum) const {
  return support_ ? support_->GetURange(minimum, maximum) : CKvSurface::GetURange(minimum, maximum);
}

bool CKvDummySurface::GetVRange(double& minimum, double& maximum) const {
  return support_ ? support_->GetVRange(minimum, maximum) : CKvSurface::GetVRange(minimum, maximum);
}

double CKvDummySurface::ToNaturalU(double u, bool isIncrement) const {
  return support_ ? support_->ToNaturalU(u, isIncrement) : 0;
}

double CKvDummySurface::ToNaturalV(double v, bool isIncrement) const {
  return support_ ? support_->ToNaturalV(v, isIncrement) : 0;
}

double CKvDummySurface::FromNaturalU(double u, bool isIncrement) const {
  return support_ ? support_->FromNaturalU(u, isIncrement) : 0;
}

double CKvDummySurface::FromNaturalV(double v, bool isIncrement) const {
  return support_ ? support_->FromNaturalV(v, isIncrement) : 0;
}

ParameterDerivatives CKvDummySurface::FromNaturalUDerivatives(const ParameterDerivatives& natural) const {
  return support_ ? support_->FromNaturalUDerivatives(natural) : CKvSurface::FromNaturalUDerivatives(natural);
}

EvalStatus CKvDummySurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                     PointDerivatives& out) const {
  // kEvalNoBasis tells a missing support apart from kEvalFailed, which a support without a record
  // may return.
  return support_ ? support_->Evaluate(at, side, mode, out) : kEvalNoBasis;
}

SpanTable CKvDummySurface::SpansU() const {
  // This table counts 0 spans, yet its KnotIndex returns the span it is given.
  return support_ ? support_->SpansU() : SpanTable(SpanTable::Without::kNoSupport);
}

SpanTable CKvDummySurface::SpansV() const {
  return support_ ? support_->SpansV() : SpanTable(SpanTable::Without::kNoSupport);
}

// Bypasses CKvDummySurface::Traverse, so the support, whose points are not those of this surface,
// is not visited.
std::int32_t CKvImageSurface::Traverse() { return CKvEntity::Traverse(); }

std::int32_t CKvSweep::GetType() const { return record_type::kSweep; }
std::int32_t CKvOffsetSurface::GetType() const { return record_type::kOffsetSurface; }
std::int32_t CKvFillet::GetType() const { return record_type::kFillet; }
std::int32_t CKvDraftSurface::GetType() const { return record_type::kDraftSurface; }
std::int32_t CKvChamferSurface::GetType() const { return record_type::kChamferSurface; }
std::int32_t CKvSpecSurface::GetType() const { return record_type::kSpecSurface; }

// Reads the record anew at each call and does not need support_. A missing record and an empty
// parameter both give kMissingReal, so the result does not tell them apart.
double CKvFillet::GetConstantValue() const {
  const auto* data = GetEntityData<FilletRecordStruct>(GetId(), Table());
  return data ? data->parameter.value_or(kMissingReal) : kMissingReal;
}
