// The records of curves in space. A curve has the parameter that evaluation takes, and a natural one, in
// which points and links refer to it.
#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "norvlumo/reader/brep/records/knot_head.h"
#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// origin + t Direction().
struct LineData final : EntityRecordData {
  Coordinates origin{};
  Coordinates direction{};
  double scale = 0;
  ParameterRange range;

  Coordinates Direction() const { return {direction[0] * scale, direction[1] * scale, direction[2] * scale}; }
};

// The parameter of a circle or an ellipse is its angle, the natural one a length along the curve.
struct ConicRange {
  ParameterRange natural;
  double scale = 0;
  double radius = 0;  // of an ellipse, the root of the sum of both squares

  double ToNaturalParameter(double angle) const { return angle * radius / scale; }
  double FromNaturalParameter(double length) const { return length / radius * scale; }
  double StartParameter() const { return FromNaturalParameter(natural.start); }
  double EndParameter() const { return FromNaturalParameter(natural.end); }
};

// center + radius (cos t firstAxis + sin t secondAxis).
struct ArcData final : EntityRecordData, ConicRange {
  Coordinates center{};
  Coordinates firstAxis{};
  Coordinates secondAxis{};
};

// center + majorRadius cos t firstAxis + minorRadius sin t secondAxis.
struct EllipseData final : EntityRecordData, ConicRange {
  Coordinates center{};
  Coordinates firstAxis{};
  Coordinates secondAxis{};
  double majorRadius = 0;
  double minorRadius = 0;
};

// Of a helix, too.
struct SpiralData final : EntityRecordData {
  std::int32_t header = 0;
  Coordinates origin{};
  Coordinates axis{};
  Coordinates reference{};  // a direction; for a helix without children a point of the curve
  // With children the scales along x, y and z. Without: pitch, start parameter, end parameter, taper.
  std::array<double, 4> values{};
  std::int32_t sense = 0;  // of the rotation, 1 or -1
  ParameterRange range;    // with children only
};

// The child, offset or transformed.
struct ProcCurveData final : EntityRecordData {
  enum Kind : std::int32_t { kOffset = 1, kOffsetInFrame = 2, kTransformed = 3 };  // others are offsets, too

  ParameterRange range;
  std::int32_t kind = 0;
  double offset = 0;        // all but kTransformed
  Coordinates direction{};  // likewise
  RecordFrame frame;        // kOffsetInFrame: its axes and origin; kTransformed: the map
  std::array<double, 2> further{};
};

// A Hermite curve of degree 3 or more; only 3 and 5 can be evaluated. The table has a row for each
// breakpoint.
struct HermiteCurve {
  KnotHead knots;
  HermiteTable table;
  ParameterRange range;
};

// The quantities are x, y and z.
struct PolynomialCurveData final : EntityRecordData, HermiteCurve {};

// A B-spline curve with more poles than its degree. Its range is that of its breakpoints.
struct BSplineCurve {
  KnotHead knots;
  std::vector<double> fullKnots;
  std::vector<double> poles;    // one after the other, not multiplied by their weights
  std::vector<double> weights;  // empty for a curve that is not rational
  std::array<std::int16_t, 2> closingNumbers{1, 1};
  std::array<double, 4> closingValues{0, 0, 1, 0};

  bool IsRational() const { return !weights.empty(); }
  std::size_t PoleCount() const { return fullKnots.size() - static_cast<std::size_t>(knots.degree) - 1; }
};

// A pole is x, y, z.
struct BSplineCurveData final : EntityRecordData, BSplineCurve {
  std::uint8_t closingByte = 0;
};

// What curves in space and on surfaces store alike, from the knot head on.
void ReadHermiteCurve(RecordCursor& bytes, std::size_t dimension, HermiteCurve& curve);
void ReadPoles(RecordCursor& bytes, std::size_t dimension, bool isRational, BSplineCurve& curve);
void ReadClosingValues(RecordCursor& bytes, BSplineCurve& curve);

DecodedRecord DecodeLineRecord(RecordCursor& bytes);
DecodedRecord DecodeArcRecord(RecordCursor& bytes);
DecodedRecord DecodeEllipseRecord(RecordCursor& bytes);
DecodedRecord DecodeSpiralHelixRecord(RecordCursor& bytes);
DecodedRecord DecodeProcCurveRecord(RecordCursor& bytes);
DecodedRecord DecodePolynomialCurveRecord(RecordCursor& bytes);
DecodedRecord DecodeBSplineCurveRecord(RecordCursor& bytes);

}  // namespace norvlumo
