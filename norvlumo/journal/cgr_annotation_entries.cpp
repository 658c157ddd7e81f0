// Journal entries of the annotations of CGR documents. A refused one has no text, and its id says why.
#include "norvlumo/api/codes.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/shape_blocks.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::YesOrNo;
using namespace norvlumo::releases;

namespace {

// The release test is a strict less-than, so a document of this very release already gets its
// annotations written.
constexpr Release kFirstReleaseWithAnnotations = kR14;

// The tags of size and type are passed in because view planes and leaders name them differently.
// The arrow's colour is not written here; AddLeader adds it afterwards, and view planes go
// without.
void AddArrow(EntryText& text, const KvWCGRArrowSymbol& arrow, const char* sizeTag, const char* typeTag) {
  text.Element("Angle", arrow.angle)
      .Element("Direction1", arrow.direction[0])
      .Element("Direction2", arrow.direction[1])
      .Element("Point1", arrow.point[0])
      .Element("Point2", arrow.point[1])
      .Element(sizeTag, arrow.size)
      .Element(typeTag, arrow.symbolType);
}

// Gives whether the line has points.
bool AddLine(EntryText& text, const KvWCGR2DPolyLine& line, const char* countTag) {
  // Type and count are written even for a line without points, so the journal still shows the
  // count that was given.
  text.Element("LineType", line.lineType).Element(countTag, line.pointCount);
  if (line.pointCount < 1) return false;
  // The count is of points, but the list is of single numbers, two to a point, so 3 points give 6
  // numbers. Widening to ptrdiff_t before multiplying keeps a large count from overflowing int.
  text.Element("Points", List(std::ptrdiff_t{2} * line.pointCount, line.points));
  return true;
}

void AddViewPlane(EntryText& text, const KvWCGRViewPlane& plane) {
  text.Open("AnnotViewPlaneData")
      .Element("IsAxisLines", YesOrNo(plane.isAxisLines))
      .Element("IsViewFrame", YesOrNo(plane.isViewFrame))
      .Element("TransMatrix1", plane.firstTransformation)
      .Element("TransMatrix2", plane.secondTransformation);
  // The three arrows are written for every plane. Each axis line follows the arrow of the same
  // index, and only when isAxisLines is set.
  for (int i = 0; i < 3; ++i) {
    text.Open("ArrowSymbolDetails");
    AddArrow(text, plane.arrowSymbols[i], "Size", "Symbol");
    text.Close("ArrowSymbolDetails");
    if (!plane.isAxisLines) continue;
    text.Open("AxisLineData");
    AddLine(text, plane.axisLines[i], "nPoints");
    text.Close("AxisLineData");
  }
  text.Open("RectFrame")
      .Element("BottomLeft", List(plane.frame.bottomLeft))
      .Element("TopRight", List(plane.frame.topRight))
      .Element("Color", plane.frame.color)
      .Close("RectFrame");
  AddSphere(text, "BodyBoundingSphereData", plane.boundingSphere);
  text.Close("AnnotViewPlaneData");
}

void AddLeader(EntryText& text, const KvWCGRLeader& leader) {
  text.Open("LineData");
  // The colour depends on the result of AddLine, so a leader line without points shows its type
  // and count but no colour.
  if (AddLine(text, leader.line, "numNBPoints")) text.Element("Color", leader.line.color);
  text.Close("LineData").Open("ArrowSymbolData");
  AddArrow(text, leader.arrow, "Size_in_mm", "SymbolType");
  text.Element("Color", leader.arrow.color).Close("ArrowSymbolData");
}

// Of primitives and shapes only the colours are written.
void AddAnnotation(EntryText& text, const KvWCGRAnnotation& annotation) {
  // This is the count as given. Null primitives are skipped below, so there can be fewer
  // GraphicPrimiData blocks than numGPS says.
  text.Open("AnnotationData").Element("numGPS", annotation.primitiveCount);
  for (const KvWCGRGraphicPrimitive* primitive : List(annotation.primitiveCount, annotation.primitives)) {
    if (primitive == nullptr) continue;
    text.Open("GraphicPrimiData").Element("Color", primitive->color).Close("GraphicPrimiData");
  }
  text.Element("Annottype", annotation.annotationType);
  AddSphere(text, "BodyBoundingSphereData", annotation.boundingSphere);
  text.Element("Transform", annotation.transformation);
  if (annotation.frame.shapeCount > 0) {
    text.Open("FrameData").Element("numShape", annotation.frame.shapeCount);
    for (const KvWCGRGraphicPrimitive* shape : List(annotation.frame.shapeCount, annotation.frame.shapes)) {
      if (shape != nullptr) text.Element("Color", shape->color);
    }
    text.Close("FrameData");
  }
  if (annotation.leaderCount > 0) {
    text.Open("LeaderData").Element("numLeader", annotation.leaderCount);
    // Leaders lie in the array themselves, not behind pointers as primitives and shapes do, so
    // there is no null entry to skip.
    for (const KvWCGRLeader& leader : List(annotation.leaderCount, annotation.leaders)) {
      AddLeader(text, leader);
    }
    text.Close("LeaderData");
  }
  text.Element("ViewPlaneID", annotation.viewPlaneId).Close("AnnotationData");
}

}  // namespace

// The id passed in is replaced by a code when the plane is refused, while the text stays empty.
// Without a file nothing is journalled, as the release is read from it. A null plane is reported
// ahead of an unfit release.
void CLogFile::CGRAnnotViewPlane(const KvWCGRViewPlane* plane, int id, Document document) {
  const CCatiaV5File* file = document.File();
  if (file == nullptr) return;
  EntryText text;
  if (plane == nullptr) {
    id = codes::kBadViewPlane;
  } else if (file->cgrRelease < kFirstReleaseWithAnnotations) {
    id = codes::kNotInRelease;
  } else {
    AddViewPlane(text, *plane);
  }
  document.WriteJournalEntity("KvWCGRViewPlane", id, {}, text);
}

void CLogFile::CGRAnnotation(const KvWCGRAnnotation* annotation, int id, Document document) {
  const CCatiaV5File* file = document.File();
  if (file == nullptr) return;
  EntryText text;
  // The release comes first here, so a null annotation in an older document is journalled as
  // kNotInRelease. The null test must stay ahead of the branch that reads viewPlaneId.
  if (file->cgrRelease < kFirstReleaseWithAnnotations) {
    id = codes::kNotInRelease;
  } else if (annotation == nullptr) {
    id = codes::kBadCgrAnnotation;
  } else if (annotation->viewPlaneId < 1 ||
             annotation->viewPlaneId > static_cast<int>(file->cgrViewPlanes.size())) {
    // View planes are numbered from 1. With two planes in the file, ids 1 and 2 pass while 0 and 3
    // end here; with no planes, no annotation passes.
    id = codes::kNoSuchViewPlane;
  } else {
    AddAnnotation(text, *annotation);
  }
  document.WriteJournalEntity("KvWCGRAnnotation", id, {}, text);
}
