/*
 * Draws random CGR annotations and view planes as hosts say them, and compares them with what is
 * read back. Draw fills a shape of one kind, and a pair of TextOf turns the said and the read
 * shape into texts that are the same if the shapes agree; kPrimitive ties the three together
 * behind base classes. Where the two sides order or name fields differently, the TextOf pair evens
 * it out. Compare goes by position, so annotations, planes and shapes must be read in the order in
 * which they were said.
 */
#include "tests/memory/cgr/annotations.h"

#include <algorithm>
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/format/utf8.h"
#include "tests/memory/frame.h"
#include "tests/memory/host_array.h"

namespace norvlumo::memory {
namespace {

// Values are narrowed to float as they are drawn, so the said side already holds what is compared
// later. A single value can be filled too, as a span {value, 1}.
void Fill(Choices& choices, std::span<float> values, int from = -99) {
  for (float& value : values) value = static_cast<float>(choices.Real(from, 99));
}

template <typename Shape>
void SetPoints(Choices& choices, Shape& shape) {
  shape.pointCount = choices.Number(2, 6);
  // Two floats a point: a pointCount of 3 makes 6 of them. The vector goes at the end of the
  // function, so the shape gets a copy.
  std::vector<float> points(2 * static_cast<std::size_t>(shape.pointCount));
  Fill(choices, points);
  shape.points = CopyOf(points);
}

template <typename Shape>
std::span<const float> PointsOf(const Shape& shape) {
  // pointCount counts points, while the span counts floats. It only views the shape's array and
  // must not outlive it.
  return {shape.points, 2 * static_cast<std::size_t>(shape.pointCount)};
}

// What a host says of each kind of shape. The texts of both sides are the same.

void Draw(Choices& choices, KvWCGR2DPolyLine& line) {
  line.lineType = choices.Number(0, 7);
  SetPoints(choices, line);
}
std::string TextOf(const KvWCGR2DPolyLine& line) {
  return Text("polyline of type ", line.lineType, ": ", PointsOf(line));
}
std::string TextOf(const CKvCGR2DPolyLine& line) {
  return Text("polyline of type ", line.code, ": ", line.points);
}

void Draw(Choices& choices, KvWCGR2DPolygon& polygon) { SetPoints(choices, polygon); }
std::string TextOf(const KvWCGR2DPolygon& polygon) { return Text("polygon: ", PointsOf(polygon)); }
std::string TextOf(const CKvCGR2DPolygon& polygon) { return Text("polygon: ", polygon.points); }

void Draw(Choices& choices, KvWCGR2DArcCircle& arc) {
  Fill(choices, arc.center);
  for (float* value : {&arc.radius, &arc.startAngle, &arc.endAngle}) Fill(choices, {value, 1}, 0);
}
std::string TextOf(const KvWCGR2DArcCircle& arc) {
  return Text("circle at ", arc.center, ": ", std::array{arc.radius, arc.startAngle, arc.endAngle});
}
std::string TextOf(const CKvCGR2DArcCircle& arc) { return Text("circle at ", arc.point, ": ", arc.values); }

void Draw(Choices& choices, KvWCGR2DArcEllipse& arc) {
  Fill(choices, arc.center);
  for (float* value : {&arc.firstRadius, &arc.secondRadius, &arc.startAngle, &arc.endAngle})
    Fill(choices, {value, 1}, 0);
}
std::string TextOf(const KvWCGR2DArcEllipse& arc) {
  return Text("ellipse at ", arc.center, ": ",
              std::array{arc.firstRadius, arc.secondRadius, arc.startAngle, arc.endAngle});
}
std::string TextOf(const CKvCGR2DArcEllipse& arc) { return Text("ellipse at ", arc.point, ": ", arc.values); }

void Draw(Choices& choices, KvWCGR2DRectangle& rectangle) {
  Fill(choices, rectangle.bottomLeft);
  Fill(choices, rectangle.topRight);
}
std::string TextOf(const KvWCGR2DRectangle& rectangle) {
  return Text("rectangle from ", rectangle.bottomLeft, " to ", rectangle.topRight);
}
// The read side has the corners the other way round: its second pair is the bottom left. The text
// puts that one first to match.
std::string TextOf(const CKvCGR2DRectangle& rectangle) {
  return Text("rectangle from ", rectangle.secondPair, " to ", rectangle.firstPair);
}

void Draw(Choices& choices, KvWCGR2DGeometricText& text) {
  static constexpr const char* kTexts[] = {"Ra 3.2", "Größe ß", "Кран", "<&>\"'", " a ", ""};
  static constexpr const char* kFonts[] = {"Monos.pfb", "SYM1.font"};
  text.text = CopyText(choices.Of(kTexts));
  text.fontFile = CopyText(choices.Of(kFonts));
  Fill(choices, text.position);
  Fill(choices, text.geometry);
  Fill(choices, text.values);
  text.finalValue = choices.Number(0, 99);
}
std::string TextOf(const KvWCGR2DGeometricText& text) {
  std::string bytes;  // the low ones
  // Only the low byte of a character's code is expected back: К, U+041A, becomes 0x1A, while ß,
  // U+00DF, stays 0xDF. The call takes the character off rest, which ends the loop, and its result
  // can be dereferenced because the texts drawn are valid UTF-8.
  for (std::string_view rest = text.text; !rest.empty();)
    bytes += static_cast<char>(*TakeUtf8Character(rest));
  // The four values are read back in another order, so 1, 2, 3, 4 are put as 3, 1, 2, 4 to match
  // valueA to valueD.
  return Text("text ", bytes, " in ", text.fontFile, " at ", text.position, ": ", text.geometry, " and ",
              std::array{text.values[2], text.values[0], text.values[1], text.values[3]}, " and ",
              text.finalValue);
}
std::string TextOf(const CKvCGR2DAnnotationText& text) {
  return Text("text ", text.text, " in ", text.font, " at ", text.valuePair, ": ", text.valueOctet, " and ",
              std::array{text.valueA, text.valueB, text.valueC, text.valueD}, " and ", text.valueE);
}

constexpr int kFirstWithDirection = 14;
void Draw(Choices& choices, KvWCGRArrowSymbol& arrow) {
  // 13 and 14 lie on the two sides of the border at which direction and angle begin.
  static constexpr int kTypes[] = {1, 2, 13, kFirstWithDirection, 15, 16, 17, 30, 31};
  arrow.symbolType = choices.Of(kTypes);
  Fill(choices, arrow.point);
  arrow.size = static_cast<float>(choices.Real(1, 9));
  if (arrow.symbolType < kFirstWithDirection) return;
  Fill(choices, arrow.direction);
  arrow.angle = static_cast<float>(choices.Real(1, 90));
}
// An angle below type 14 counts as 0 whatever the struct holds; the direction is printed as it
// stands.
std::string TextOf(const KvWCGRArrowSymbol& arrow) {
  return Text("arrow of type ", arrow.symbolType, " at ", arrow.point, ", size ", arrow.size, ", towards ",
              arrow.direction, ", angle ", arrow.symbolType < kFirstWithDirection ? 0 : arrow.angle);
}
std::string TextOf(const CKvCGR2DSymbol& arrow) {
  return Text("arrow of type ", arrow.symbolType, " at ", arrow.point, ", size ", arrow.value, ", towards ",
              arrow.secondPoint, ", angle ", arrow.secondValue);
}

// Works on base classes, so that shapes of all kinds fit one table; the row must be the one of the
// shape's type.
struct PrimitiveKind {
  KvWCGRGraphicPrimitive* (*draw)(Choices& choices);
  std::string (*said)(const KvWCGRGraphicPrimitive& shape);
  std::string (*read)(const CKvCGRGraphicPrimitive& shape);
};
template <typename Said, typename Read>
constexpr PrimitiveKind kPrimitive{
    [](Choices& choices) -> KvWCGRGraphicPrimitive* {
      auto* shape = new Said;
      Draw(choices, *shape);
      // The colour is common to all kinds and not part of the texts; it is compared by itself.
      shape->color = choices.Color();
      return shape;
    },
    [](const KvWCGRGraphicPrimitive& shape) { return TextOf(dynamic_cast<const Said&>(shape)); },
    [](const CKvCGRGraphicPrimitive& shape) {
      // A shape read as the wrong kind gives a text that names its type, and so a failed
      // comparison. The said side casts by reference instead: with the right row that cannot fail,
      // and with a wrong one it throws.
      const auto* read = dynamic_cast<const Read*>(&shape);
      return read != nullptr ? TextOf(*read) : Text("another shape, ", shape.type);
    }};
// By their types.
constexpr PrimitiveKind kPrimitives[] = {
    kPrimitive<KvWCGR2DPolyLine, CKvCGR2DPolyLine>,
    kPrimitive<KvWCGR2DArcCircle, CKvCGR2DArcCircle>,
    kPrimitive<KvWCGR2DArcEllipse, CKvCGR2DArcEllipse>,
    kPrimitive<KvWCGR2DPolygon, CKvCGR2DPolygon>,
    kPrimitive<KvWCGR2DRectangle, CKvCGR2DRectangle>,
    kPrimitive<KvWCGR2DGeometricText, CKvCGR2DAnnotationText>,
    kPrimitive<KvWCGRArrowSymbol, CKvCGR2DSymbol>,
};

void SetShapes(Choices& choices, int& count, KvWCGRGraphicPrimitive**& shapes) {
  count = choices.Number(0, 4);
  shapes = new KvWCGRGraphicPrimitive*[static_cast<std::size_t>(count)];
  for (int i = 0; i < count; ++i) shapes[i] = choices.Of(kPrimitives).draw(choices);
}

CgrMatrix AnyPlace(Choices& choices) {
  CgrMatrix matrix;
  const Frame frame = Frame::Turned({choices.Real(-99, 99), choices.Real(-99, 99), choices.Real(-99, 99)},
                                    choices.Real(0, 6), choices.Real(0, 6));
  std::ranges::transform(frame.Matrix().elements, matrix.elements,
                         [](double element) { return static_cast<float>(element); });
  return matrix;
}

void CompareShape(StoryTeller& story, const std::string& where, const KvWCGRGraphicPrimitive& said,
                  const CKvCGRGraphicPrimitive* read) {
  // The said type picks the row, whatever was read; a shape that is not there reads as "none" and
  // fails to match.
  const PrimitiveKind& kind = kPrimitives[said.primitiveType];
  story.Compare("CGR annotation: shape", where, kind.said(said), read != nullptr ? kind.read(*read) : "none");
}

void CompareAnnotation(StoryTeller& story, const std::string& where, const KvWCGRAnnotation& said,
                       const CKvCGRAnnotation& read) {
  // Types count from 1, names from 0, so type 6 is "Roughness".
  static constexpr const char* kNames[] = {"Text",         "Flag Note",    "Geometrical Tolerance",
                                           "Simple Datum", "Datum Target", "Roughness"};
  const std::string name = read.name.value_or("");
  // Cuts the name at its first dot: "Roughness.3" gives "Roughness". Without a dot find returns
  // npos and the name stays whole.
  story.Compare("CGR annotation: kind", where, kNames[said.annotationType - 1],
                name.substr(0, name.find('.')));
  const CgrPlacement* place = nullptr;
  const CKvBoundingSphere* sphere = nullptr;
  read.GetMatrix(place);
  read.GetBoundingSphere(sphere);
  story.Compare("CGR annotation: place", where, said.transformation.elements,
                place != nullptr ? Value(*place) : "none");
  Compare(story, where, said.boundingSphere, sphere);

  // The read side numbers all shapes through, so the said ones are laid out the same way: own
  // primitives, frame, then a line and an arrow for each leader. With 2 primitives, 3 frame shapes
  // and 2 leaders that makes 2 + 3 + 4 = 9.
  std::vector<std::pair<const KvWCGRGraphicPrimitive*, KvWColor>> shapes;
  const auto add = [&](KvWCGRGraphicPrimitive** first, int count) {
    for (int i = 0; i < count; ++i) shapes.emplace_back(first[i], first[i]->color);
  };
  add(said.primitives, said.primitiveCount);
  add(said.frame.shapes, said.frame.shapeCount);
  for (int i = 0; i < said.leaderCount; ++i) {
    const auto& [line, arrow] = said.leaders[i];
    shapes.emplace_back(&line, line.color);
    // The arrow is expected in its line's colour, as AnyAnnotation draws none for it.
    shapes.emplace_back(&arrow, line.color);
  }
  story.Compare("CGR annotation: number of leaders", where, said.leaderCount, read.GetLeaderCount());
  story.Compare("CGR annotation: number of shapes", where, shapes.size(), read.GetPrimitiveCount());
  for (int i = 0; const auto& [shape, color] : shapes) {
    // Null again for each shape, so that the one before cannot pass for one that is not found.
    const CKvCGRGraphicPrimitive* seen = nullptr;
    read.GetPrimitive(i++, seen);
    CompareShape(story, where, *shape, seen);
    if (seen != nullptr)
      story.Compare("CGR annotation: colour of a shape", where, color, seen->attribute.GetColor());
  }
}

void CompareViewPlane(StoryTeller& story, const std::string& where, const KvWCGRViewPlane& said,
                      const CKvCGRViewPlane& read) {
  const CgrPlacement *first = nullptr, *second = nullptr;
  const CKvBoundingSphere* sphere = nullptr;
  read.GetBoundingSphere(sphere);
  Compare(story, where, said.boundingSphere, sphere);
  story.Compare("view plane: places", where, true, read.GetMatrices(first, second));
  if (first != nullptr) {
    story.Compare("view plane: place", where, said.firstTransformation.elements, *first);
    story.Compare("view plane: second place", where, said.secondTransformation.elements, *second);
  }
  const CKvCGRGraphicPrimitive* shape = nullptr;
  story.Compare("view plane: a frame", where, said.isViewFrame, read.GetViewFrame(shape));
  if (said.isViewFrame) CompareShape(story, where, said.frame, shape);
  for (const std::uint32_t axis : {0U, 1U, 2U}) {
    // Without a frame only axis 2 is looked at; with one all three.
    if (axis < 2 && !said.isViewFrame) continue;  // it finds them behind a frame
    story.Compare("view plane: an axis", where, said.isAxisLines, read.GetLine(shape, axis));
    // Without axis lines GetLine has to say no, and there is nothing more to compare.
    if (!said.isAxisLines) continue;
    CompareShape(story, where, said.axisLines[axis], shape);
    read.GetArrow(shape, axis);
    CompareShape(story, where, said.arrowSymbols[axis], shape);
  }
}

}  // namespace

KvWBoundingSphere AnySphere(Choices& choices) {
  KvWBoundingSphere sphere;
  // Large against the coordinates drawn here, which stay within 99 either way.
  sphere.radius = static_cast<float>(choices.Real(5000, 9000));
  Fill(choices, sphere.center);
  return sphere;
}

KvWCGRViewPlane AnyViewPlane(Choices& choices) {
  KvWCGRViewPlane plane;
  plane.firstTransformation = AnyPlace(choices);
  plane.secondTransformation = AnyPlace(choices);
  plane.boundingSphere = AnySphere(choices);
  plane.isViewFrame = !choices.Once(3);
  // Drawn even if isViewFrame is false, as are the axes below without isAxisLines: the flags alone
  // decide, and CompareViewPlane then expects such shapes not to be found.
  Draw(choices, plane.frame);
  plane.isAxisLines = !choices.Once(3);
  for (KvWCGR2DPolyLine& line : plane.axisLines) Draw(choices, line);
  for (KvWCGRArrowSymbol& arrow : plane.arrowSymbols) Draw(choices, arrow);
  return plane;
}

KvWCGRAnnotation AnyAnnotation(Choices& choices, int planes) {
  KvWCGRAnnotation annotation;
  annotation.annotationType = choices.Number(1, 6);
  // Counts from 1, so planes must be at least 1.
  annotation.viewPlaneId = choices.Number(1, planes);
  annotation.transformation = AnyPlace(choices);
  annotation.boundingSphere = AnySphere(choices);
  SetShapes(choices, annotation.primitiveCount, annotation.primitives);
  choices.Perhaps("frame", 2, [&](Choices& part) {
    SetShapes(part, annotation.frame.shapeCount, annotation.frame.shapes);
  });
  choices.Perhaps("leaders", 2, [&](Choices& part) {
    annotation.leaderCount = part.Number(1, 3);
    annotation.leaders = new KvWCGRLeader[static_cast<std::size_t>(annotation.leaderCount)];
    for (int i = 0; i < annotation.leaderCount; ++i) {
      auto& [line, arrow] = annotation.leaders[i];
      Draw(part, line);
      Draw(part, arrow);
      line.color = part.Color();
    }
  });
  return annotation;
}

void Compare(StoryTeller& story, const SaidAnnotations& said, const CKvCGRAnnotationSet* read) {
  const std::vector<KvWCGRAnnotation>& annotations = said.annotations;
  // With no annotations no set at all is expected, even if planes were said.
  story.Compare("CGR annotations: any", "CGR file", !annotations.empty(), read != nullptr);
  if (annotations.empty() || read == nullptr) return;
  story.Compare("CGR annotations: their number", "CGR file", annotations.size(), read->annotations.size());
  story.Compare("view planes: their number", "CGR file", said.planes.size(), read->viewPlanes.size());
  for (std::size_t i = 0; i < std::min(annotations.size(), read->annotations.size()); ++i)
    CompareAnnotation(story, Text("CGR annotation ", i), annotations[i], read->annotations[i]);
  for (std::size_t i = 0; i < std::min(said.planes.size(), read->viewPlanes.size()); ++i) {
    const std::string where = Text("view plane ", i + 1);
    CompareViewPlane(story, where, said.planes[i], read->viewPlanes[i]);
    std::vector<std::size_t> members;
    for (std::size_t k = 0; k < annotations.size(); ++k) {
      // Plane ids count from 1 and i from 0. If annotations 0, 1 and 2 name planes 2, 1 and 2,
      // plane 2 has members 0 and 2, in ascending order. A plane that none names is expected with
      // an empty list.
      if (annotations[k].viewPlaneId == static_cast<int>(i) + 1) members.push_back(k);
    }
    story.Compare("view plane: its annotations", where, members, read->viewPlanes[i].annotationIndices);
  }
}

void Compare(StoryTeller& story, const std::string& where, const KvWBoundingSphere& said,
             const CKvBoundingSphere* read) {
  story.Compare("sphere: one", where, true, read != nullptr);
  if (read == nullptr) return;
  story.Compare("sphere: radius", where, said.radius, read->GetFirstValue());
  // GetCenter gives a bare pointer, so the span has to state the three coordinates.
  story.Compare("sphere: centre", where, said.center, std::span(read->GetCenter(), 3));
}

}  // namespace norvlumo::memory
