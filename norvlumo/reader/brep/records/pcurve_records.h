// The records of curves in the natural (u, v) of the surface that is their first child.
#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

#include "norvlumo/reader/brep/records/curve_records.h"
#include "norvlumo/reader/brep/records/law_records.h"

namespace norvlumo {

// origin + t Direction().
struct EdgeLineData final : EntityRecordData {
  UvCoordinates origin{};
  UvCoordinates direction{};
  ParameterRange range;
  double scale = 0;

  UvCoordinates Direction() const { return {direction[0] * scale, direction[1] * scale}; }
};

// The centre of a circle or an ellipse, local to a span of the surface in each direction.
struct EdgeCenter {
  UvCoordinates center{};
  std::array<std::int32_t, 2> centerSpans{1, 1};
};

// center + radius (cos t, sin t).
struct EdgeArcData final : EntityRecordData, EdgeCenter, ConicRange {};

struct EdgeEllipseData final : EntityRecordData, EdgeCenter, ConicRange {
  double majorRadius = 0;
  double minorRadius = 0;
  double axisAngle = 0;  // of the first axis against u
};

// vertex + t² / (2 focal) axis + t secondDirection.
struct EdgeParabolaData final : EntityRecordData {
  UvCoordinates vertex{};
  UvCoordinates axis{};
  UvCoordinates secondDirection{};
  double focal = 0;
  ParameterRange natural;

  double ToNaturalParameter(double parameter) const {
    const double square = parameter / focal * (parameter / focal);
    return parameter / 2 * std::sqrt((std::sqrt(square * square + 64) + square) / 2);
  }
  double FromNaturalParameter(double value) const {
    return std::numbers::sqrt2 * value / std::sqrt(std::hypot(2.0, value / focal));
  }
  double StartParameter() const { return FromNaturalParameter(natural.start); }
  double EndParameter() const { return FromNaturalParameter(natural.end); }
};

// center + semiAxisA cosh t firstAxis + semiAxisB sinh t secondAxis.
struct EdgeHyperbolaData final : EntityRecordData {
  UvCoordinates center{};
  UvCoordinates firstAxis{};
  UvCoordinates secondAxis{};
  double semiAxisA = 0;
  double semiAxisB = 0;
  ParameterRange natural;

  double ToNaturalParameter(double parameter) const { return semiAxisB * std::sinh(parameter); }
  double FromNaturalParameter(double value) const { return std::asinh(value / semiAxisB); }
  double StartParameter() const { return FromNaturalParameter(natural.start); }
  double EndParameter() const { return FromNaturalParameter(natural.end); }
};

struct EdgeEquCurveData final : EntityRecordData {
  ParameterRange range;
  ParameterRange lawRange;  // in either order
  Law uLaw;
  Law vLaw;
};

// The quantities are u and v.
struct EdgePolynomialCurveData final : EntityRecordData, HermiteCurve {};

// A pole is u, v.
struct EdgeBSplineCurveData final : EntityRecordData, BSplineCurve {};

DecodedRecord DecodeEdgeLineRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeArcRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeEllipseRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeParabolaRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeHyperbolaRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeEquCurveRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgePolynomialCurveRecord(RecordCursor& bytes);
DecodedRecord DecodeEdgeBSplineCurveRecord(RecordCursor& bytes);

}  // namespace norvlumo
