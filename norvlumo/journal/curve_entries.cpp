// Journal entries of points, axis systems, curves, and of the curves that bound faces.
#include <cstdint>
#include <string>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/segment_entries.h"
#include "norvlumo/journal/shape_blocks.h"
#include "norvlumo/records/curve_parameter.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/vectors.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::NameElement;

namespace {

// Shared by Line3D and the line segments of composite curves, so a change of tags here alters both
// kinds of entry.
EntryText LineText(const KvWVector& start, const KvWVector& end) {
  EntryText text;
  text.Element("StPt", start).Element("EdPt", end);
  return text;
}

// Circles keep their limits as arc lengths.
EntryText CircleText(const KvWVector& center, const KvWVector& uVector, const KvWVector& vVector,
                     double radius, const KvWLimit& limits) {
  // The limits are written as they come. Turning angles into arc lengths is left to the caller:
  // Circle3D does it, while JournalCircleSegment passes its limits straight on.
  EntryText text;
  text.Element("Cent", center)
      .Element("u", uVector)
      .Element("v", vVector)
      .Element("Rad", radius)
      .Element("StAn", limits.first)
      .Element("EdAn", limits.second);
  return text;
}

// Serves whole B-splines and segments alike. The degree and knots come ahead of the control
// points, and edges follow the same order in EdgeNURBS.
EntryText BSplineText(int degree, int knotCount, const double* knots, const int* multiplicities,
                      int controlPointCount, const KvWVector* controlPoints, const double* weights) {
  EntryText text;
  AddKnots(text, degree, knotCount, knots, multiplicities);
  AddControlPoints(text, controlPointCount, controlPoints, weights);
  return text;
}

// Refused calls are journalled, too: without two knots there is no span.
norvlumo::CurveParameter FindKnotPlace(double parameter, int knotCount, const double* knots) {
  // The test must come before the cast below, which would turn a negative count into a huge size.
  // The span is set to 0 and not left empty because the callers read it without asking whether it
  // holds a value.
  if (knots == nullptr || knotCount < 2) return {.span = 0};
  return norvlumo::GetSegmentAndParam({knots, static_cast<std::size_t>(knotCount)}, parameter);
}

}  // namespace

void CLogFile::Point3D(const KvWVector& point, const char* name, int id, Document document) {
  document.WriteJournalEntity("CKvWPoint3D", id, NameElement(name), EntryText().Element("Coord", point));
}

void CLogFile::AxisSystem(const KvWVector& origin, const KvWVector& xDirection, const KvWVector& yDirection,
                          const KvWVector& zDirection, const char* name, int id, Document document) {
  document.WriteJournalEntity("CKvWAxisSystem", id, NameElement(name),
                              EntryText()
                                  .Element("Or", origin)
                                  .Element("XDir", xDirection)
                                  .Element("YDir", yDirection)
                                  .Element("ZDir", zDirection));
}

// The second vector has two meanings: the end point of a finite line, or the direction of an
// infinite one. The type matters only for infinite lines, and every value other than
// KvW_INFINITELINE_BOTHDIRECTION is journalled as one direction.
void CLogFile::Line3D(const KvWVector& start, const KvWVector& endOrDirection, const char* name, int id,
                      Document document, bool infinite, KvW_InfiniteLineType type) {
  EntryText text;
  if (infinite) {
    text.Element("StPt", start)
        .Element("Dir", endOrDirection)
        .Element("KvW_InfiniteLineType", type == KvW_INFINITELINE_BOTHDIRECTION
                                             ? "KvW_INFINITELINE_BOTHDIRECTION"
                                             : "KvW_INFINITELINE_ONEDIRECTION");
  } else {
    text = LineText(start, endOrDirection);
  }
  document.WriteJournalEntity("CKvWLine3D", id, NameElement(name), text);
}

void CLogFile::Circle3D(const KvWVector& center, const KvWPlane& plane, double radius, double startAngle,
                        double endAngle, const char* name, int id, Document document) {
  // The angles come in degrees and are journalled as lengths along the circle. With a radius of 2,
  // an end angle of 180 degrees becomes pi times 2, about 6.283. A radius of zero makes both
  // limits zero.
  const auto arcLength = [radius](double degrees) { return norvlumo::ToRadians(degrees) * radius; };
  document.WriteJournalEntity(
      "CKvWCircle3D", id, NameElement(name),
      CircleText(center, plane.uVector, plane.vVector, radius, {arcLength(startAngle), arcLength(endAngle)}));
}

void CLogFile::Ellipse3D(const KvWVector& center, const KvWVector& uVector, const KvWVector& vVector,
                         double majorRadius, double minorRadius, double startAngle, double endAngle,
                         const char* name, int id, Document document) {
  // The angles are written as given, without the conversion that Circle3D makes. The radius tags
  // are MajorRad and MinorRad here, but MajRad and MinRad for ellipse segments.
  document.WriteJournalEntity("CKvWEllipse3D", id, NameElement(name),
                              EntryText()
                                  .Element("Cent", center)
                                  .Element("u", uVector)
                                  .Element("v", vVector)
                                  .Element("MajorRad", majorRadius)
                                  .Element("MinorRad", minorRadius)
                                  .Element("StAn", startAngle)
                                  .Element("EdAn", endAngle));
}

void CLogFile::BSpline(int degree, int knotCount, const double* knots, const int* multiplicities,
                       int controlPointCount, const KvWVector* controlPoints, const double* weights,
                       const char* name, int id, Document document) {
  document.WriteJournalEntity(
      "CKvWBSpline3D", id, NameElement(name),
      BSplineText(degree, knotCount, knots, multiplicities, controlPointCount, controlPoints, weights));
}

// The entry holds only whether the curve is closed. Its segments have entries of their own,
// written by the four functions that follow, and nothing in those names the curve they belong to.
void CLogFile::CompositeCurve3D(const char* name, bool closed, int id, Document document) {
  document.WriteJournalEntity("CKvWCompositeCurve", id, NameElement(name),
                              EntryText().Element("IsClosed", closed));
}

// Segments have no id and no name of their own, so all four kinds pass -1 and null. The null makes
// NameElement write "Default". The type carries the composite curve's name in front to set these
// entries apart from those of free curves.
void norvlumo::JournalLineSegment(CCatiaV5File& document, const KvWVector& start, const KvWVector& end) {
  document.WriteJournalEntity("CKvWCompositeCurve::CKvWLine3D", -1, NameElement(nullptr),
                              LineText(start, end));
}

// The limits must already be arc lengths, since CircleText does not convert them. Handing over
// degrees here would give an entry that cannot be compared with those of Circle3D.
void norvlumo::JournalCircleSegment(CCatiaV5File& document, const KvWVector& center, const KvWVector& uVector,
                                    const KvWVector& vVector, double radius, const KvWLimit& limits) {
  document.WriteJournalEntity("CKvWCompositeCurve::CKvWCircle3D", -1, NameElement(nullptr),
                              CircleText(center, uVector, vVector, radius, limits));
}

// The limits go out unchanged under the same StAn and EdAn tags that Ellipse3D uses for its
// angles.
void norvlumo::JournalEllipseSegment(CCatiaV5File& document, const KvWVector& center,
                                     const KvWVector& uVector, const KvWVector& vVector, double majorRadius,
                                     double minorRadius, const KvWLimit& limits) {
  document.WriteJournalEntity("CKvWCompositeCurve::CKvWEllipse3D", -1, NameElement(nullptr),
                              EntryText()
                                  .Element("Cent", center)
                                  .Element("u", uVector)
                                  .Element("v", vVector)
                                  .Element("MajRad", majorRadius)
                                  .Element("MinRad", minorRadius)
                                  .Element("StAn", limits.first)
                                  .Element("EdAn", limits.second));
}

// Goes through the same BSplineText as BSpline, so the two entries differ only in type, id and
// name.
void norvlumo::JournalBSplineSegment(CCatiaV5File& document, int degree, int knotCount, const double* knots,
                                     const int* multiplicities, int controlPointCount,
                                     const KvWVector* controlPoints, const double* weights) {
  document.WriteJournalEntity(
      "CKvWCompositeCurve::CKvWBSpline3D", -1, NameElement(nullptr),
      BSplineText(degree, knotCount, knots, multiplicities, controlPointCount, controlPoints, weights));
}

// Origin and direction are pairs of numbers held in a KvWLimit, not vectors in space as for
// Line3D. The same type holds the two ends of the line in limits.
void CLogFile::EdgeLine(int surface, const KvWLimit& origin, const KvWLimit& direction,
                        const KvWLimit& limits, double scale, int id, Document document) {
  document.WriteJournalEntity("CKvWEdgeLine", id, {},
                              EntryText()
                                  .Element("Surf", surface)
                                  .Element("Org", origin)
                                  .Element("Dir", direction)
                                  .Element("Dist", limits)
                                  .Element("Scl", scale));
}

// The angles are multiplied by the radius but not converted from degrees as in Circle3D, so they
// must be in radians for the products to be arc lengths. A radius of 2 with angles 0 and 1.5 gives
// 0 and 3.
void CLogFile::EdgeArc(int surface, const KvWLimit& center, const KvWLimit& patches, double radius,
                       const KvWLimit& angles, double scale, int id, Document document) {
  document.WriteJournalEntity("CKvWEdgeArc", id, {},
                              EntryText()
                                  .Element("Surf", surface)
                                  .Element("Cent", center)
                                  .Element("UV", patches)
                                  .Element("Rad", radius)
                                  .Element("Ang", radius * angles.first, radius * angles.second)
                                  .Element("Scl", scale));
}

// All four arrays are read with pointCount, so values and tangents at the same place belong to the
// same point. The count is tagged nCtPt although the points come with tangents and not with
// weights.
void CLogFile::EdgeSpline(int surface, int degree, int knotCount, const double* knots,
                          const int* multiplicities, int pointCount, const double* uValues,
                          const double* vValues, const double* uTangents, const double* vTangents, int id,
                          Document document) {
  EntryText text;
  text.Element("Surf", surface);
  // The last argument replaces the tag of the multiplicities. EdgeNURBS passes the same word,
  // while BSplineText leaves the default.
  AddKnots(text, degree, knotCount, knots, multiplicities, "Mults");
  text.Element("nCtPt", pointCount)
      .Element("Pt_U", List(pointCount, uValues))
      .Element("Pt_V", List(pointCount, vValues))
      .Element("Tan_U", List(pointCount, uTangents))
      .Element("Tan_V", List(pointCount, vTangents));
  document.WriteJournalEntity("CKvWEdgeSpline", id, {}, text);
}

void CLogFile::EdgeNURBS(int surface, int degree, int knotCount, const double* knots,
                         const int* multiplicities, int controlPointCount, const KvWLimit* controlPoints,
                         const double* weights, const KvWLimit& limits, int id, Document document) {
  // The limits are not journalled as given. Each is first looked up in the knots, which yields a
  // span and a value, and these two are what the entry shows. A refused call with fewer than two
  // knots still gets an entry, with span 0 for both ends.
  const auto start = FindKnotPlace(limits.first, knotCount, knots);
  const auto end = FindKnotPlace(limits.second, knotCount, knots);
  EntryText text;
  text.Element("Surf", surface);
  AddKnots(text, degree, knotCount, knots, multiplicities, "Mults");
  AddControlPoints(text, controlPointCount, controlPoints, weights);
  // The spans are whole numbers, cast so that they are written as a pair of doubles like the
  // values in lmts. In both elements the start comes first, so the first span belongs with the
  // first value.
  text.Element("limSeg", static_cast<double>(*start.span), static_cast<double>(*end.span))
      .Element("lmts", start.value, end.value);
  document.WriteJournalEntity("CKvWEdgeNURBS", id, {}, text);
}

void CLogFile::EdgeCurve(int curveCount, const int* curves, const KvWLimit& firstLimit,
                         const KvWLimit& secondLimit, double gap, double tolerance, int id, Document document,
                         int leadingCurve) {
  // Zero or a negative number, as well as a curve left out, means that there is no leading curve.
  const bool led = leadingCurve > 0;
  const auto others = List(curveCount, curves);
  EntryText text;
  // The leading curve counts as one of the curves: 9 leading 4 and 5 gives nP 3 and the list
  // 9,4,5. The sum is formed in 64 bits, since adding 1 to the largest int would overflow.
  text.Element("nP", std::to_string(std::int64_t{curveCount} + (led ? 1 : 0))).Open("PC");
  // The comma depends on the list itself and not on curveCount, so it is written only if another
  // number really follows. A leading 9 with no others gives just 9.
  if (led) text.Joined(leadingCurve).Text(others.begin() == others.end() ? "" : ",");
  text.Joined(others)
      .Close("PC")
      .Element("CL1", firstLimit)
      .Element("CL2", secondLimit)
      .Element("Gap", gap)
      .Element("Tol", tolerance);
  document.WriteJournalEntity("CKvWEdgeCurve", id, {}, text);
}

// The entry only points to an edge curve by its id; the curve's own data stands in the entry
// written by EdgeCurve.
void CLogFile::POEC(int edgeCurve, int id, Document document) {
  document.WriteJournalEntity("CKvWPOEC", id, {}, EntryText().Element("EC", edgeCurve));
}

// Writes nothing to the journal. It finds the place as EdgeNURBS does, so its results agree with
// limSeg and lmts for the same knots. The result is the span, and localParameter may be null if
// only that is wanted. Missing knots, or fewer than two, give 0.
int CLogFile::tmpGetSegmentAndParamFromGlobalParam(double parameter, double* localParameter, int knotCount,
                                                   const double* knots) {
  const auto place = FindKnotPlace(parameter, knotCount, knots);
  if (localParameter != nullptr) *localParameter = place.value;
  return *place.span;
}
