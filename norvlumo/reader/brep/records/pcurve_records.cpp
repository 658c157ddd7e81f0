/*
 * Decodes the curves that lie in the (u, v) of a surface, which is child 0 of the record. Lines
 * vary most: the release, the flags and a form byte decide which fields are stored, and omitted
 * ones are filled from the limits of the surface or the extent of the model. Presets therefore
 * have to be set before the stored fields overwrite them. Conics keep their limits in the natural
 * parameter, which their types convert on request. Hermite and B-spline curves share their readers
 * with curves in space, at dimension 2.
 */
#include "norvlumo/reader/brep/records/pcurve_records.h"

#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/reader/brep/records/analytic_surface_records.h"
#include "norvlumo/reader/brep/records/record_cursor.h"
#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo {
namespace {

// Streams without flags know no kinds.
void ReadEarlyEdgeLine(RecordCursor& bytes, EdgeLineData& line) {
  // Origin, direction and range are six doubles, 48 bytes. Any other length means that a real to
  // skip follows the origin and that the scale comes last. The length must be taken before
  // anything is read.
  const bool hasScale = bytes.Remaining() != 48;
  bytes.Fill(line.origin);
  if (hasScale) bytes.SkipReals(1);
  bytes.Fill(line.direction, line.range);
  line.scale = hasScale ? bytes.Real() : 1;
}

// The limits of a plane or a cylinder in u and in v; on other surfaces 0.
std::array<ParameterRange, 2> SupportLimitsOf(RecordCursor& bytes) {
  const auto limits = [](const auto& surface) { return std::array{surface.uLimits, surface.vLimits}; };
  if (bytes.ChildType(0) == record_type::kPlane) return limits(bytes.Child<PlaneData>(0));
  if (bytes.ChildType(0) == record_type::kCylinder) return limits(bytes.Child<CylinderData>(0));
  // Both ranges are then 0 to 0.
  return {};
}

void ReadIsoLine(RecordCursor& bytes, std::size_t constant, unsigned omitted, EdgeLineData& line) {
  const std::size_t running = 1 - constant;
  // With constant = 0 the direction is (0, 1): origin[0] holds the fixed u and the range runs in
  // v. The other origin coordinate stays 0, so at scale 1 the line's parameter is v itself.
  line.direction[running] = 1;
  // The limits are looked up only if something is omitted. A fixed coordinate left out is the
  // lower limit: with u limits from -5 to 5 it is u = -5.
  if (omitted != 0) {
    const auto limits = SupportLimitsOf(bytes);
    line.origin[constant] = limits[constant].start;
    line.range = limits[running];
  }
  if (!HasBit(omitted, kNoFirstCoordinate)) bytes.Fill(line.origin[constant]);
  if (!HasBit(omitted, kNoLineStart)) bytes.Fill(line.range.start);
  if (!HasBit(omitted, kNoLineEnd)) bytes.Fill(line.range.end);
}

// Real records end before their fields do; these keep their presets.
void ReadMaskedGeneralLine(RecordCursor& bytes, unsigned omitted, EdgeLineData& line) {
  // Six doubles are a complete record, whatever the form says, and here the range comes first.
  if (bytes.Remaining() == 48) return bytes.Fill(line.range, line.origin, line.direction);
  const double extent = bytes.ModelExtent();
  // These presets remain for fields that are neither omitted nor stored because the record ends
  // early. A direction marked as omitted becomes 0 instead, not -1.
  line.direction = {-1, -1};
  line.range = {-extent, extent};
  const auto read = [&](unsigned bits, double& field, double ifOmitted) {
    if (HasBit(omitted, bits)) {
      field = ifOmitted;
    } else if (bytes.Remaining() >= sizeof field) {
      field = bytes.Real();
    }
  };
  read(kNoLineStart, line.range.start, -extent);
  // The fallback is the negated start, so the start has to be settled first: a start of -20 gives
  // an end of 20.
  read(kNoLineStart | kNoLineEnd, line.range.end, -line.range.start);
  read(kNoFirstCoordinate, line.origin[0], -extent);
  read(kNoSecondCoordinate, line.origin[1], extent);
  read(kNoDirectionU, line.direction[0], 0);
  read(kNoDirectionV, line.direction[1], 0);
}

// From V5R23 on the closing values stand first, unless they are the usual ones. Gives the rational flag.
bool ReadEdgeBSplineOptions(RecordCursor& bytes, BSplineCurve& curve) {
  // A set bit leaves its value out, and the field keeps the preset from BSplineCurve: 1 and 1 for
  // the numbers, 0, 0, 1, 0 for the values. The last two values share one bit.
  const std::uint8_t form = bytes.Byte();
  if (!HasBit(form, kNurbsFromFirstSpan)) bytes.Fill(curve.closingNumbers[0]);
  if (!HasBit(form, kNurbsToFirstSpan)) bytes.Fill(curve.closingNumbers[1]);
  if (!HasBit(form, kNurbsFromZero)) bytes.Fill(curve.closingValues[0]);
  if (!HasBit(form, kNoNurbsEnd)) bytes.Fill(curve.closingValues[1]);
  if (!HasBit(form, kUnscaledNurbs)) bytes.Fill(curve.closingValues[2], curve.closingValues[3]);
  return HasBit(form, kRationalNurbs);
}

}  // namespace

DecodedRecord DecodeEdgeLineRecord(RecordCursor& bytes) {
  constexpr unsigned kKindInByte = 0x2;
  auto line = std::make_unique<EdgeLineData>();
  const Release release = bytes.GetRelease();
  if (release < kR20 && bytes.Flags() == 0) {
    ReadEarlyEdgeLine(bytes, *line);
    return line;
  }
  const unsigned form = release >= kR23 ? bytes.Byte() : 0;
  // The kind is in the low two bits of the form byte, or above the low two bits of a signed byte,
  // so that 4 gives 1, or a 16-bit number of its own.
  const int kind = release >= kR23                                         ? static_cast<int>(form & 3)
                   : release >= kR20 && HasBit(bytes.Flags(), kKindInByte) ? bytes.Read<std::int8_t>() >> 2
                                                                           : bytes.Read<std::int16_t>();
  if (kind == kLineOfConstantU || kind == kLineOfConstantV) {
    // Without the two bits of the kind, only the omission bits are left. Before kR23 the form is
    // 0, so all three fields are read.
    ReadIsoLine(bytes, kind == kLineOfConstantU ? 0 : 1, form & ~3u, *line);
  } else if (kind != kGeneralLine) {  // nothing more is stored
    return line;
  } else if (release >= kR23) {
    ReadMaskedGeneralLine(bytes, form, *line);
  } else {
    bytes.Fill(line->origin, line->direction, line->range);
  }
  // Direction() multiplies by the scale, whose preset is 0; without this the line would shrink to
  // its origin.
  line->scale = 1;
  return line;
}

DecodedRecord DecodeEdgeArcRecord(RecordCursor& bytes) {
  auto arc = std::make_unique<EdgeArcData>();
  const bool mayOmit = bytes.GetRelease() >= kR21;
  const std::int32_t support = bytes.ChildType(0);
  const bool isInFirstSpans =
      support == record_type::kPlane || support == record_type::kExtrude || support == record_type::kRevolve;
  bytes.Fill(arc->center);
  // From kR21 on, the spans are left out on these three surfaces, and the centre keeps spans 1 and
  // 1.
  if (!mayOmit || !isInFirstSpans) bytes.Fill(arc->centerSpans);
  bytes.Fill(arc->radius, arc->natural);
  // From kR21 on, a byte other than 0 stands for a scale of 1. If it is 0, and in earlier
  // releases, the scale follows as a real.
  arc->scale = mayOmit && bytes.Byte() != 0 ? 1 : bytes.Real();
  return arc;
}

DecodedRecord DecodeEdgeEllipseRecord(RecordCursor& bytes) {
  auto ellipse = std::make_unique<EdgeEllipseData>();
  bytes.Fill(ellipse->center, ellipse->centerSpans, ellipse->majorRadius, ellipse->minorRadius,
             ellipse->axisAngle, ellipse->natural, ellipse->scale);
  // The radius is not stored but needed by the conversions of ConicRange. Radii 3 and 4 give 5, so
  // at scale 1 a natural length of 10 is the angle 2.
  ellipse->radius = std::hypot(ellipse->majorRadius, ellipse->minorRadius);
  return ellipse;
}

DecodedRecord DecodeEdgeParabolaRecord(RecordCursor& bytes) {
  auto parabola = std::make_unique<EdgeParabolaData>();
  bytes.Fill(parabola->vertex, parabola->axis, parabola->secondDirection, parabola->focal, parabola->natural);
  return parabola;
}

DecodedRecord DecodeEdgeHyperbolaRecord(RecordCursor& bytes) {
  auto hyperbola = std::make_unique<EdgeHyperbolaData>();
  // The natural limits are kept as stored; StartParameter() and EndParameter() turn them into t
  // through semiAxisB.
  bytes.Fill(hyperbola->center, hyperbola->firstAxis, hyperbola->secondAxis, hyperbola->semiAxisA,
             hyperbola->semiAxisB, hyperbola->natural);
  return hyperbola;
}

DecodedRecord DecodeEdgeEquCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<EdgeEquCurveData>();
  bytes.Fill(curve->range, curve->lawRange);
  // The laws follow each other without a length, so the second begins where reading the first
  // ends.
  curve->uLaw = ReadLaw(bytes);
  curve->vLaw = ReadLaw(bytes);
  return curve;
}

DecodedRecord DecodeEdgePolynomialCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<EdgePolynomialCurveData>();
  ReadHermiteCurve(bytes, 2, *curve);
  return curve;
}

DecodedRecord DecodeEdgeBSplineCurveRecord(RecordCursor& bytes) {
  auto curve = std::make_unique<EdgeBSplineCurveData>();
  const bool hasOptions = bytes.GetRelease() >= kR23;
  // From kR23 on, the option byte and the closing values stand before the knots. Earlier, a short
  // holds the rational flag and the closing values come after the poles.
  const bool isRational = hasOptions ? ReadEdgeBSplineOptions(bytes, *curve) : bytes.Short() != 0;
  curve->knots = ReadKnotHead(bytes).head;
  // The curve is passed with its knot head filled, so the head must be read before the poles.
  ReadPoles(bytes, 2, isRational, *curve);
  if (!hasOptions) ReadClosingValues(bytes, *curve);
  return curve;
}

}  // namespace norvlumo
