// A curve that is made from another, its basis: offset across its tangent, or mapped. Parameter, bounds and
// spans are those of the basis.
#pragma once

#include <memory>
#include <optional>

#include "norvlumo/reader/brep/records/curve_records.h"
#include "norvlumo/reader/geometry/curves/kv_curve.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvProcCurve
    : public norvlumo::WithRecord<CKvCurve, norvlumo::ProcCurveData, norvlumo::record_type::kProcCurve> {
public:
  CKvProcCurve(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  // Null without one.
  std::unique_ptr<CKvCurve> CreateBasisCurve() const;
  // The offset runs along tangent x direction. A mapped curve has neither.
  double GetOffsetDistance() const { return IsOffset() ? data_->offset : norvlumo::kMissingReal; }
  bool GetOffsetDirection(double* direction) const {
    return IsOffset() && CopyField(&norvlumo::ProcCurveData::direction, direction);
  }
  bool EvalPoint(double t, double* point) const { return Eval(t, point) == kEvalDone; }
  // By differences of points.
  bool EstimateFirstDerivative(double t, double* first) const { return Estimate(t, 1, first); }
  bool EstimateSecondDerivative(double t, double* second) const { return Estimate(t, 2, second); }

  norvlumo::ParameterRange GetBounds() const override;
  bool GetParameterRange(double& minimum, double& maximum) const override;
  double ToNaturalParameter(double t, bool isIncrement = false) const override;
  double FromNaturalParameter(double natural, bool isIncrement = false) const override;
  bool NeedsParameterConversion() const override;
  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
  norvlumo::ParameterDerivatives FromNaturalDerivatives(
      const norvlumo::ParameterDerivatives& natural) const override;
  norvlumo::SpanTable Spans() const override;

private:
  bool IsOffset() const { return data_ && data_->kind != norvlumo::ProcCurveData::kTransformed; }
  bool Estimate(double t, int order, double* out) const;
  // Not of unit length. The basis has one order more.
  PointDerivatives OffsetDirection(double t, const PointDerivatives& basis) const;
  bool IsTurnedOver(double t, const norvlumo::numerics::Vec3& tangent,
                    const norvlumo::numerics::Vec3& aboutAxis) const;

  std::unique_ptr<CKvCurve> basis_;
  std::optional<norvlumo::numerics::Vec3> planeNormal_;  // of a basis that lies on a plane
};
