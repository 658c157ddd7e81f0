/*
 * Reads curves field by field in the order in which they are stored. The readers for Hermite
 * curves and poles take the dimension, so they serve the plane as well as space. A B-spline needs
 * its knots first, since the number of poles follows from them, and its closing values come last.
 */
#include "norvlumo/reader/brep/records/curve_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {

void ReadHermiteCurve(RecordCursor& bytes, std::size_t dimension, HermiteCurve& curve) {
  constexpr std::int32_t kCubic = 3;
  curve.knots = ReadKnotHead(bytes, kCubic).head;
  // Each entry has two vectors, so it takes 32 bytes in the plane and 48 in space.
  const std::size_t count = bytes.Fitting(bytes.Short(), 2 * dimension * sizeof(double));
  if (dimension == 2) bytes.Short();
  curve.table = ReadCurveTable(bytes, dimension, count);
  bytes.Fill(curve.range);
  // The table needs one entry for each breakpoint. The full knots, where multiple knots are
  // repeated, are bounded by the size of the record.
  RequireUsable(count == curve.knots.breakpoints.size() &&
                curve.knots.FullKnotCount() <= static_cast<std::int64_t>(bytes.Size()));
}

// The knots of the curve must be set before the call. All weights follow after all poles, and the
// list stays empty for a curve that is not rational.
void ReadPoles(RecordCursor& bytes, std::size_t dimension, bool isRational, BSplineCurve& curve) {
  const std::size_t count = CheckedPoleCount(curve.knots, bytes, dimension * sizeof(double));
  curve.poles = bytes.List(static_cast<std::int64_t>(count * dimension));
  if (isRational) curve.weights = bytes.List(static_cast<std::int64_t>(count));
  curve.fullKnots = curve.knots.FullKnots();
}

void ReadClosingValues(RecordCursor& bytes, BSplineCurve& curve) {
  bytes.Fill(curve.closingNumbers, curve.closingValues);
}

DecodedRecord DecodeLineRecord(RecordCursor& bytes) {
  auto line = std::make_unique<LineData>();
  bytes.Fill(line->origin, line->direction, line->scale, line->range);
  return line;
}

DecodedRecord DecodeArcRecord(RecordCursor& bytes) {
  auto arc = std::make_unique<ArcData>();
  bytes.Fill(arc->center, arc->firstAxis, arc->secondAxis, arc->radius, arc->natural, arc->scale);
  return arc;
}

DecodedRecord DecodeEllipseRecord(RecordCursor& bytes) {
  auto ellipse = std::make_unique<EllipseData>();
  bytes.Fill(ellipse->center, ellipse->firstAxis, ellipse->secondAxis, ellipse->majorRadius,
             ellipse->minorRadius, ellipse->natural, ellipse->scale);
  // The radius is derived, not stored: radii of 3 and 4 give 5.
  ellipse->radius = std::hypot(ellipse->majorRadius, ellipse->minorRadius);
  return ellipse;
}

DecodedRecord DecodeSpiralHelixRecord(RecordCursor& bytes) {
  auto spiral = std::make_unique<SpiralData>();
  bytes.Fill(spiral->header, spiral->origin, spiral->axis, spiral->reference, spiral->values, spiral->sense);
  // The range is read only for a record with children; otherwise it keeps its default.
  if (bytes.ChildCount() > 0) bytes.Fill(spiral->range);
  return spiral;
}

DecodedRecord DecodeProcCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<ProcCurveData>();
  bytes.Fill(curve->range, curve->kind);
  // A transformed curve has a frame and nothing after it; the other kinds go on with an offset and
  // a direction.
  if (curve->kind == ProcCurveData::kTransformed) {
    bytes.Fill(curve->frame);
    return curve;
  }
  bytes.Fill(curve->offset, curve->direction);
  const bool hasFrame = curve->kind == ProcCurveData::kOffsetInFrame;
  if (hasFrame) bytes.Fill(curve->frame.origin, curve->frame.columns);
  // The further values can be missing, and then keep their defaults.
  if ((hasFrame || curve->kind == ProcCurveData::kOffset) && bytes.Remaining() >= sizeof curve->further) {
    bytes.Fill(curve->further);
  }
  return curve;
}

DecodedRecord DecodePolynomialCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<PolynomialCurveData>();
  ReadHermiteCurve(bytes, 3, *curve);
  return curve;
}

DecodedRecord DecodeBSplineCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<BSplineCurveData>();
  curve->knots = ReadKnotHead(bytes).head;
  // The flag for weights is read before the call begins, so it stands between the knots and the
  // poles.
  ReadPoles(bytes, 3, bytes.Short() != 0, *curve);
  ReadClosingValues(bytes, *curve);
  if (!bytes.AtEnd()) bytes.Fill(curve->closingByte);
  return curve;
}

}  // namespace norvlumo
