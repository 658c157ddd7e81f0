// Curves that wind about an axis. Numbers that cannot be had are -1e38.
#pragma once

#include <array>
#include <optional>

#include "norvlumo/reader/brep/records/curve_records.h"
#include "norvlumo/reader/brep/records/law_records.h"
#include "norvlumo/reader/geometry/curves/kv_curve.h"
#include "norvlumo/reader/geometry/with_record.h"

// A plane spiral. Its parameter is the angle from the first axis, and its radius is linear in that.
class NORVLUMO_API CKvSpiral
    : public norvlumo::WithRecord<CKvCurve, norvlumo::SpiralData, norvlumo::record_type::kSpiral> {
public:
  CKvSpiral(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  bool GetCenter(double* center) const { return CopyField(&norvlumo::SpiralData::origin, center); }
  bool GetAxis(double* axis) const { return CopyField(&norvlumo::SpiralData::axis, axis); }
  bool GetFirstAxis(double* axis) const { return CopyField(&norvlumo::SpiralData::reference, axis); }
  double GetStartRadius() const { return radii_ ? radii_->startValue : norvlumo::kMissingReal; }
  double GetEndRadius() const { return radii_ ? radii_->endValue : norvlumo::kMissingReal; }

  norvlumo::ParameterRange GetBounds() const override;
  double ToNaturalParameter(double t, bool isIncrement = false) const override;
  double FromNaturalParameter(double natural, bool isIncrement = false) const override;
  EvalStatus Evaluate(double t, CurveSide, norvlumo::EvalMode, PointDerivatives& out) const override;

private:
  const norvlumo::LinearLawData* radii_;
  const norvlumo::LinearLawData* angles_;
};

// Radius, height and angle are laws of the parameter. A helix that is given by its pitch has linear ones,
// and its parameter is the length along the circle through its start point.
class NORVLUMO_API CKvHelix
    : public norvlumo::WithRecord<CKvCurve, norvlumo::SpiralData, norvlumo::record_type::kHelix> {
public:
  CKvHelix(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  bool GetCenterAndAxis(double* center, double* axis) const;
  // 1 counterclockwise about the axis, -1 clockwise; kNotFound without a record.
  std::int32_t GetOrientation() const { return data_ ? data_->sense : norvlumo::kNotFound; }
  bool GetStartPoint(double* point) const;
  double GetStartAngle() const { return Value(kAngle, GetStartParameter()); }
  double GetEndAngle() const { return Value(kAngle, GetEndParameter()); }
  // The height per turn, from the angle 0 on.
  double GetStartPitch() const { return Pitch(GetStartParameter()); }
  double GetEndPitch() const { return Pitch(GetEndParameter()); }
  // These two at the end.
  double GetHeight() const { return Value(kHeight, GetEndParameter()); }
  double GetTurnCount() const;
  double GetTaperAngle() const;

  bool GetRadiusLaw(double t, double* value, double* first, double* second) const {
    return GetLaw(kRadius, t, {value, first, second});
  }
  bool GetHeightLaw(double t, double* value, double* first, double* second) const {
    return GetLaw(kHeight, t, {value, first, second});
  }
  bool GetAngleLaw(double t, double* value, double* first, double* second) const {
    return GetLaw(kAngle, t, {value, first, second});
  }

  norvlumo::ParameterRange GetBounds() const override;
  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;

private:
  enum Quantity : std::size_t { kRadius, kHeight, kAngle };

  void SetUpByPitch();
  bool GetLaw(Quantity quantity, double t, const std::array<double*, 3>& outputs) const;
  double Value(Quantity quantity, double t) const;
  double Pitch(double t) const;

  bool isByPitch_ = false;
  std::array<norvlumo::Law, 3> lawsOfPitch_;
  std::array<const norvlumo::Law*, 3> laws_{};
  norvlumo::numerics::Frame frame_{};
};

namespace norvlumo {

// Any other record of the spiral's type is a helix.
bool IsSpiralRecord(std::int32_t entity, const V5ContainerStruct& table);

}  // namespace norvlumo
