// A curve on a surface whose u and v are laws of the parameter.
#pragma once

#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvEdgeEquCurve
    : public norvlumo::WithRecord<CKvEdge, norvlumo::EdgeEquCurveData, norvlumo::record_type::kEdgeEquCurve> {
public:
  using WithRecord::WithRecord;

  // 0 and 0 without a record.
  norvlumo::ParameterRange GetBounds() const override;
  // That of the laws.
  bool GetParameterRange(double& minimum, double& maximum) const override;

private:
  bool EvaluateNatural(double t, CurveSide side, norvlumo::EvalMode mode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;
};
