// Hermite curves and B-splines, in space and on surfaces. Those on surfaces tell their poles and
// coefficients in the natural parameters of the surface. Without a record, counts and degrees are 0.
#pragma once

#include <span>

#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/with_record.h"

namespace norvlumo {

// Its bounds may lie inside its breakpoints. Only the degrees 3 and 5 can be evaluated.
template <typename Base, typename Data, std::int32_t kType>
class HermiteCurveOf : public WithRecord<Base, Data, kType> {
public:
  using WithRecord<Base, Data, kType>::WithRecord;

  std::int32_t GetDegree() const { return this->data_ ? this->data_->knots.degree : 0; }
  ParameterRange GetBounds() const override { return this->data_ ? this->data_->range : kMissingRange; }
};

// The arrays are the document's.
template <typename Base, typename Data, std::int32_t kType>
class BSplineCurveOf : public WithRecord<Base, Data, kType> {
public:
  using WithRecord<Base, Data, kType>::WithRecord;

  std::int32_t GetDegree() const { return this->data_ ? this->data_->knots.degree : 0; }
  bool IsRational() const { return !GetWeights().empty(); }
  std::int32_t GetKnotCount() const { return static_cast<std::int32_t>(GetKnots().size()); }
  // Each as often as it counts: poles + degree + 1 values.
  std::span<const double> GetKnots() const { return Array(&Data::fullKnots); }
  // Three values each, on a surface two; not multiplied by the weights.
  std::span<const double> GetPoles() const { return Array(&Data::poles); }
  std::span<const double> GetWeights() const { return Array(&Data::weights); }

  ParameterRange GetBounds() const override {
    const Data* data = this->data_;
    return data ? ParameterRange{data->knots.First(), data->knots.Last()} : kMissingRange;
  }
  SpanTable Spans() const override { return SpanTable(this->data_ ? &this->data_->knots : nullptr); }

private:
  template <typename Member>
  std::span<const double> Array(Member member) const {
    return this->data_ ? std::span(this->data_->*member) : std::span<const double>();
  }
};

}  // namespace norvlumo

class NORVLUMO_API CKvPolynomialCurve
    : public norvlumo::HermiteCurveOf<CKvCurve, norvlumo::PolynomialCurveData,
                                      norvlumo::record_type::kPolynomialCurve> {
public:
  using HermiteCurveOf::HermiteCurveOf;

  // Six values, of ascending powers of the local parameter.
  bool GetSpanCoefficientsX(std::int32_t span, double* out) const { return Coefficients(span, 0, out); }
  bool GetSpanCoefficientsY(std::int32_t span, double* out) const { return Coefficients(span, 1, out); }
  bool GetSpanCoefficientsZ(std::int32_t span, double* out) const { return Coefficients(span, 2, out); }

  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
  norvlumo::SpanTable Spans() const override;

private:
  bool Coefficients(std::int32_t span, std::size_t coordinate, double* out) const;
};

class NORVLUMO_API CKvEdgePolynomialCurve
    : public norvlumo::HermiteCurveOf<CKvEdge, norvlumo::EdgePolynomialCurveData,
                                      norvlumo::record_type::kEdgePolynomialCurve> {
public:
  using HermiteCurveOf::HermiteCurveOf;

  // Six values, of ascending powers of the local parameter.
  bool GetSpanCoefficientsU(std::int32_t span, double* out) const { return Coefficients(span, 0, out); }
  bool GetSpanCoefficientsV(std::int32_t span, double* out) const { return Coefficients(span, 1, out); }

  norvlumo::SpanTable Spans() const override;

private:
  bool Coefficients(std::int32_t span, std::size_t coordinate, double* out) const;
  bool EvaluateNatural(double t, CurveSide side, norvlumo::EvalMode mode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;
};

class NORVLUMO_API CKvBSplineCurve : public norvlumo::BSplineCurveOf<CKvCurve, norvlumo::BSplineCurveData,
                                                                     norvlumo::record_type::kBSplineCurve> {
public:
  using BSplineCurveOf::BSplineCurveOf;

  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};

class NORVLUMO_API CKvEdgeBSplineCurve
    : public norvlumo::BSplineCurveOf<CKvEdge, norvlumo::EdgeBSplineCurveData,
                                      norvlumo::record_type::kEdgeBSplineCurve> {
public:
  using BSplineCurveOf::BSplineCurveOf;

private:
  bool EvaluateNatural(double t, CurveSide side, norvlumo::EvalMode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;
};
