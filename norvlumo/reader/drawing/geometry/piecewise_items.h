// The free-form curves of a drawing view, which borrow a record of the geometry. Segments and spans count
// from 1, and a knot belongs to the one that starts there. Without a usable record a curve answers
// CKV_OBJECT_MISSING and writes nothing.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "norvlumo/reader/core/container/entity_record.h"
#include "norvlumo/reader/drawing/drw_entity.h"

namespace norvlumo {
struct BSplineCurve;
struct HermiteCurve;
namespace numerics {
struct BSplineCurve;
}
}  // namespace norvlumo

// It takes no transform. Before its first knot it is extended; after the last it stays at its end. A degree
// above 5 gives CKV_NOTHING for points and coefficients.
class NORVLUMO_API CKvDrw2DPolynomialCurve final : public CKvDrw2DCurve {
public:
  using Coefficients = std::array<double, 6>;  // of ascending powers of the local parameter

  CKvDrw2DPolynomialCurve(const Source& source, const EntityRecord* record);

  CKv_ERROR GetSegmentCount(std::int32_t& count) const;
  CKv_ERROR GetDegree(std::int32_t& degree) const;
  CKv_ERROR LocateSegment(double t, double& local, std::int32_t& segment) const;
  // A segment outside gives the first or the last knot.
  CKv_ERROR SegmentToGlobalParameter(std::int32_t segment, double local, double& t) const;
  CKv_ERROR GetXCoefficients(std::int32_t segment, Coefficients& x) const {
    return GetCoefficients(segment, 0, x);
  }
  CKv_ERROR GetYCoefficients(std::int32_t segment, Coefficients& y) const {
    return GetCoefficients(segment, 1, y);
  }
  CKv_ERROR GetStartParameter(double& t) const override;
  CKv_ERROR GetEndParameter(double& t) const override;

private:
  CKv_ERROR GetCoefficients(std::int32_t segment, std::size_t coordinate, Coefficients& coefficients) const;
  CKv_ERROR EvaluateJet(double t, int order, Jet& jet) const override;

  const norvlumo::HermiteCurve* curve_;
};

// Outside its knots it stays at its ends. A transform divides knots and parameters, but not those of spans.
class NORVLUMO_API CKvDrw2DBSplineCurve final : public CKvDrw2DCurve {
public:
  // Coefficients of ascending powers of the local parameter. The point of a rational curve is (x / w, y / w);
  // any other has no w.
  struct SpanPolynomial {
    std::vector<double> x, y, w;
  };

  CKvDrw2DBSplineCurve(const Source& source, const EntityRecord* record);

  CKv_ERROR GetDegree(std::int32_t& degree) const;
  CKv_ERROR IsRational(bool& isRational) const;
  // Each as often as it counts: poles + degree + 1.
  CKv_ERROR GetKnots(std::vector<double>& knots) const;
  // They are not multiplied by their weights.
  CKv_ERROR GetPoles(std::vector<DrwPoint>& poles) const;
  // None for a curve that is not rational.
  CKv_ERROR GetWeights(std::vector<double>& weights) const;
  CKv_ERROR GetSpanCount(std::int32_t& count) const;
  // Outside the knots it gives the first or the last span.
  CKv_ERROR LocateSpan(double t, double& local, std::int32_t& span) const;
  // A span outside gives the first or the last knot.
  CKv_ERROR SpanToGlobalParameter(std::int32_t span, double local, double& t) const;
  CKv_ERROR GetStartParameter(double& t) const override;
  CKv_ERROR GetEndParameter(double& t) const override;
  CKv_ERROR GetSpanPolynomial(std::int32_t span, SpanPolynomial& polynomial) const;
  // Exact, not that of the poles.
  CKv_ERROR GetBoundingBox(DrwBox& box) const;

private:
  norvlumo::numerics::BSplineCurve Stored() const;
  CKv_ERROR EvaluateJet(double t, int order, Jet& jet) const override;

  const norvlumo::BSplineCurve* curve_;
  DrwViewTransform transform_;
};
