// Lines, circles and ellipses in space.
#pragma once

#include "norvlumo/reader/brep/records/curve_records.h"
#include "norvlumo/reader/geometry/curves/conic.h"
#include "norvlumo/reader/geometry/curves/kv_curve.h"

// origin + t direction
class NORVLUMO_API CKvLine
    : public norvlumo::WithRecord<CKvCurve, norvlumo::LineData, norvlumo::record_type::kLine> {
public:
  enum class Kind : std::int32_t { kOrdinary, kAxisLine, kExplicitAxis, kHalfInfinite, kInfinite };

  using WithRecord::WithRecord;

  bool GetOrigin(double* origin) const { return CopyField(&norvlumo::LineData::origin, origin); }
  // The derivative; it need not have the length 1.
  bool GetDirection(double* direction) const;
  // By the feature that made the line, and else by the ends of the segment that owns it.
  Kind GetLineKind() const;

  norvlumo::ParameterRange GetBounds() const override;
  bool ProjectPoint(const double* point, double& t, double tolerance) const override;
  EvalStatus Evaluate(double t, CurveSide, norvlumo::EvalMode, PointDerivatives& out) const override;
};

// center + radius (cos t firstAxis + sin t secondAxis)
class NORVLUMO_API CKvArc : public norvlumo::Conic<CKvCurve, norvlumo::ArcData, norvlumo::record_type::kArc> {
public:
  using Conic::Conic;

  bool GetCenter(double* center) const { return CopyField(&norvlumo::ArcData::center, center); }
  bool GetFirstAxis(double* axis) const { return CopyField(&norvlumo::ArcData::firstAxis, axis); }
  bool GetSecondAxis(double* axis) const { return CopyField(&norvlumo::ArcData::secondAxis, axis); }
  double GetRadius() const { return Field(&norvlumo::ArcData::radius); }

  EvalStatus Evaluate(double t, CurveSide, norvlumo::EvalMode, PointDerivatives& out) const override;
};

// center + majorRadius cos t firstAxis + minorRadius sin t secondAxis
class NORVLUMO_API CKvEllipse
    : public norvlumo::Conic<CKvCurve, norvlumo::EllipseData, norvlumo::record_type::kEllipse> {
public:
  using Conic::Conic;

  bool GetCenter(double* center) const { return CopyField(&norvlumo::EllipseData::center, center); }
  bool GetFirstAxis(double* axis) const { return CopyField(&norvlumo::EllipseData::firstAxis, axis); }
  bool GetSecondAxis(double* axis) const { return CopyField(&norvlumo::EllipseData::secondAxis, axis); }
  double GetMajorRadius() const { return Field(&norvlumo::EllipseData::majorRadius); }
  double GetMinorRadius() const { return Field(&norvlumo::EllipseData::minorRadius); }

  EvalStatus Evaluate(double t, CurveSide, norvlumo::EvalMode, PointDerivatives& out) const override;
};
