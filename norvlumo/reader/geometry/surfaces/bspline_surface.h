// A B-spline surface. The arrays are the document's; without a record they are empty, and numbers are 0.
#pragma once

#include <span>

#include "norvlumo/reader/brep/records/bspline_surface_record.h"
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvBSplineSurface
    : public norvlumo::WithRecord<CKvSurface, norvlumo::BSplineSurfaceRecordStruct,
                                  norvlumo::record_type::kBSplineSurface> {
  using Values = std::span<const double>;

public:
  using WithRecord::WithRecord;

  std::int32_t GetDegreeU() const { return data_ ? data_->u.knots.degree : 0; }
  std::int32_t GetDegreeV() const { return data_ ? data_->v.knots.degree : 0; }
  // Each as often as it counts: poles + degree + 1 values.
  Values GetKnotsU() const { return data_ ? data_->u.fullKnots : Values(); }
  Values GetKnotsV() const { return data_ ? data_->v.fullKnots : Values(); }
  std::int32_t GetKnotCountU() const { return static_cast<std::int32_t>(GetKnotsU().size()); }
  std::int32_t GetKnotCountV() const { return static_cast<std::int32_t>(GetKnotsV().size()); }
  // Three values each, not multiplied by the weights; the v index runs fastest.
  Values GetPoles() const { return data_ ? data_->controlPoints : Values(); }
  Values GetWeights() const { return data_ ? data_->weights : Values(); }
  // 0 without weights, 100 if they are all 1.
  std::int16_t GetRationalFlag() const { return data_ ? data_->rationalFlag : std::int16_t{0}; }
  // The limits that the record states; the bounds are those of the knots.
  bool GetParameterBox(double& uStart, double& uEnd, double& vStart, double& vEnd) const;
  // Without the spans that were added to extend the surface.
  bool GetActiveRanges(std::int32_t& uMarker, std::int32_t& vMarker, double& uStart, double& uEnd,
                       double& vStart, double& vEnd) const;

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  bool GetURange(double& minimum, double& maximum) const override;
  bool GetVRange(double& minimum, double& maximum) const override;
  // The two borders meet within 1e-4 at their ends and in their middle.
  bool IsClosedU() const override;
  bool IsClosedV() const override;
  std::int32_t GetSpanCountU() const override;
  std::int32_t GetSpanCountV() const override;

  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
  norvlumo::SpanTable SpansU() const override;
  norvlumo::SpanTable SpansV() const override;
};
