// Surfaces that a profile curve sweeps. Their u is the parameter of the profile; without a profile, its
// bounds and conversions are -1e38.
#pragma once

#include <memory>

#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/geometry/curves/kv_curve.h"
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"

class NORVLUMO_API CKvProfileSurface : public CKvSurface {
public:
  CKvProfileSurface(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  // Null without one.
  std::unique_ptr<CKvCurve> GetProfileCurve() const;

  norvlumo::ParameterRange GetUBounds() const override;
  bool GetURange(double& minimum, double& maximum) const override;
  bool IsClosedU() const override;
  bool NeedsParameterConversion() const override { return profile_ && profile_->NeedsParameterConversion(); }
  bool HasLinearConversion() const override { return !NeedsParameterConversion(); }

protected:
  const std::unique_ptr<CKvCurve> profile_;
};

namespace norvlumo {

// Its natural u is that of the profile, scaled and shifted by the record.
template <typename Data, std::int32_t kType>
class SweptSurface : public WithRecord<CKvProfileSurface, Data, kType> {
public:
  using WithRecord<CKvProfileSurface, Data, kType>::WithRecord;

  double ToNaturalU(double u, bool isIncrement = false) const override {
    if (!this->data_ || !this->profile_) return kMissingReal;
    return this->data_->ToNaturalU(this->profile_->ToNaturalParameter(u, isIncrement), isIncrement);
  }
  double FromNaturalU(double u, bool isIncrement = false) const override {
    if (!this->data_ || !this->profile_) return kMissingReal;
    return this->profile_->FromNaturalParameter(this->data_->FromNaturalU(u, isIncrement), isIncrement);
  }
  ParameterDerivatives FromNaturalUDerivatives(const ParameterDerivatives& natural) const override {
    if (!this->data_ || !this->profile_) return CKvSurface::FromNaturalUDerivatives(natural);
    return this->profile_->FromNaturalDerivatives(ConvertLinearly(
        natural, [&](double u, bool isIncrement) { return this->data_->FromNaturalU(u, isIncrement); }));
  }
};

}  // namespace norvlumo

// profile(u) + v direction
class NORVLUMO_API CKvExtrude
    : public norvlumo::SweptSurface<norvlumo::ExtrudeData, norvlumo::record_type::kExtrude> {
public:
  using SweptSurface::SweptSurface;

  bool GetDirection(double* direction) const {
    return CopyField(&norvlumo::ExtrudeData::direction, direction);
  }

  norvlumo::ParameterRange GetVBounds() const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};

// profile(u), turned by the angle v about the z axis; in a left-handed frame the other way round.
class NORVLUMO_API CKvRevolve
    : public norvlumo::SweptSurface<norvlumo::RevolveData, norvlumo::record_type::kRevolve> {
  using Data = norvlumo::RevolveData;

public:
  using SweptSurface::SweptSurface;

  bool GetOrigin(double* origin) const { return CopyField(&Data::origin, origin); }
  bool GetXAxis(double* axis) const { return CopyField(&Data::xAxis, axis); }
  bool GetYAxis(double* axis) const { return CopyField(&Data::yAxis, axis); }
  bool GetZAxis(double* axis) const { return CopyField(&Data::zAxis, axis); }
  // The radius at which the natural v is a length; -1 without a record.
  double GetVFactor() const { return data_ ? data_->vReference : -1; }
  bool HasRightHandedFrame() const { return norvlumo::HasRightHandedAxes(data_); }

  norvlumo::ParameterRange GetVBounds() const override;
  bool IsClosedV() const override { return IsFullTurn(GetVBounds(), 1e-6); }
  double ToNaturalV(double v, bool = false) const override { return data_ ? data_->ToNaturalV(v) : 0; }
  double FromNaturalV(double v, bool = false) const override { return data_ ? data_->FromNaturalV(v) : 0; }
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};
