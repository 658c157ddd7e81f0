// The records of 2D primitives: a type, six zeros, the values, an attribute.
#include <cmath>
#include <initializer_list>
#include <string>

#include "norvlumo/cgr/annotations.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/format/utf8.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

// The type bytes in the file, not the values of CgrPrimitiveType. One arrow value of that enum
// leads to either kArrow or kSymbol here.
enum class PrimitiveRecord : std::uint8_t {
  kText = 0x69,
  kArcCircle = 0x79,
  kArcEllipse = 0x80,
  kPolyLine = 0x81,
  kPolygon = 0x83,
  kRectangle = 0x84,
  kArrow = 0x87,
  kSymbol = 0x88,
};

constexpr std::string_view kDefaultFont = "Monos.pfb";
// Written after the points from V5R18, but not counted in the size that AppendPolyLine returns.
constexpr ByRelease<std::string_view> kAfterPolyLine{{kR10, ""}, {kR18, "00"}};
constexpr ByRelease<std::string_view> kNoTriangulation{{kR10, ""}, {kR19, "00"}};
constexpr ByRelease<std::string_view> kLaterTextOptions{{kR10, ""}, {kR16, "00"}, {kR17, "0000"}};

// These are 7 bytes. A text doesn't start with this, since its font and characters come between
// the type and the zeros.
ByteBuffer& BeginPrimitive(ByteBuffer& bytes, PrimitiveRecord type) {
  return bytes.U8(static_cast<std::uint8_t>(type)).Hex("000000000000");
}

ByteBuffer& AppendDoubles(ByteBuffer& bytes, std::initializer_list<double> values) {
  for (const double value : values) bytes.F64(value);
  return bytes;
}

// Two zero bytes and the unit vector of the start angle, which is in radians: an angle of 0 gives
// (1, 0). An ellipse gets the same vector, not scaled by its radii.
void AppendArcEnd(ByteBuffer& bytes, double startAngle) {
  AppendDoubles(bytes.U16(0), {std::cos(startAngle), std::sin(startAngle)});
}

std::size_t AppendArcCircle(ByteBuffer& bytes, const KvWCGR2DArcCircle& arc) {
  AppendDoubles(BeginPrimitive(bytes, PrimitiveRecord::kArcCircle),
                {arc.center[0], arc.center[1], arc.radius, arc.startAngle, arc.endAngle});
  AppendArcEnd(bytes, arc.startAngle);
  // 7 bytes of opening, 5 doubles, 18 bytes of arc end and the 8 of the color that the caller
  // appends: 7 + 40 + 18 + 8. The two further doubles of an ellipse make it 89.
  return 73;
}

std::size_t AppendArcEllipse(ByteBuffer& bytes, const KvWCGR2DArcEllipse& arc) {
  AppendDoubles(
      BeginPrimitive(bytes, PrimitiveRecord::kArcEllipse),
      {arc.center[0], arc.center[1], arc.firstRadius, arc.secondRadius, arc.startAngle, arc.endAngle, 0});
  AppendArcEnd(bytes, arc.startAngle);
  return 89;
}

// The span holds two floats for each point, so the count written is half its size. The returned
// size is the same in all releases, as the triangulation bytes are not counted: a triangle gives
// 20 + 24 = 44.
std::size_t AppendPolygon(ByteBuffer& bytes, const KvWCGR2DPolygon& polygon, Release release) {
  const std::span<const float> points = HostItems(polygon.points, polygon.pointCount, 2);
  BeginPrimitive(bytes, PrimitiveRecord::kPolygon).U8(0).Hex(kNoTriangulation[release]);
  AppendFloats(AppendLongCount(bytes, points.size() / 2), points).Hex(kNoTriangulation[release]);
  return 20 + points.size_bytes();
}

// A font is a file with an extension of three letters or more.
std::string_view FontOf(const KvWCGR2DGeometricText& text) {
  // The length compared includes the point: "a.pfb" gives 4 and is kept, "a.ps" gives 3 and falls
  // back to the default, as does a name without a point. The result may view the caller's string,
  // so it must not outlive the text.
  const std::string_view name = TextOrEmpty(text.fontFile);
  const std::size_t point = name.rfind('.');
  return point != std::string_view::npos && name.size() - point > 3 ? name : kDefaultFont;
}

std::size_t AppendText(ByteBuffer& bytes, const KvWCGR2DGeometricText& text, Release release) {
  const std::string_view font = FontOf(text);
  // A null text becomes one space. TakeUtf8Character shortens the rest, which ends the loop. Its
  // value is taken without a test, because CheckAs has refused malformed text before.
  std::u16string units;
  for (std::string_view rest = text.text == nullptr ? " " : text.text; !rest.empty();)
    units += static_cast<char16_t>(TakeUtf8Character(rest).value());

  AppendLongCount(bytes.U8(static_cast<std::uint8_t>(PrimitiveRecord::kText)), font.size()).Text(font);
  AppendLongCount(bytes, units.size());
  for (const char16_t unit : units) bytes.U16(unit);
  bytes.Hex("000000000000").F32(text.values[2]).F32(text.values[0]);
  bytes.Hex("A941A53B0000A941A53B0000000000000000A941A53B").Hex("0000000000000000");
  AppendFloats(bytes, text.position).F32(text.values[1]).F32(text.values[3]);
  bytes.Hex("DB0FC93FA941A53BA941A53B0300").Hex(kLaterTextOptions[release]);
  bytes.Hex("0100").Hex("D6F329B4A7BA914118A085BF14BF674000000000");
  AppendFloats(bytes, text.geometry).F32(text.geometry[0]).F32(text.geometry[1]);
  bytes.Hex("18A085BF08EFA43F0000604014BF674090479540");
  AppendFloats(AppendFloats(bytes, text.position), text.position);
  bytes.Hex("00000000DB0FC93F").F32(static_cast<float>(text.finalValue));
  // Stroke fonts have no more.
  if (!font.ends_with(".font")) bytes.Hex("8C253F3D8C253F3D8C253F3D").Hex("8C253F3D00000000000000008C253F3D");
  // The 231 is fixed: neither the later options nor the 28 bytes that a stroke font lacks change
  // it. The default font, of 9 letters, with "AB" gives 231 + 9 + 4 = 244.
  return 231 + font.size() + 2 * units.size();
}

// The casts are unchecked and rely on CheckAs having matched the type with the class. Any value
// without a case is written as an arrow, so a new kind needs its own case here.
std::size_t AppendShape(ByteBuffer& bytes, const KvWCGRGraphicPrimitive& primitive, Release release) {
  switch (primitive.primitiveType) {
    case kCgrPolyLine:
      return AppendPolyLine(bytes, static_cast<const KvWCGR2DPolyLine&>(primitive), release);
    case kCgrArcCircle:
      return AppendArcCircle(bytes, static_cast<const KvWCGR2DArcCircle&>(primitive));
    case kCgrArcEllipse:
      return AppendArcEllipse(bytes, static_cast<const KvWCGR2DArcEllipse&>(primitive));
    case kCgrPolygon:
      return AppendPolygon(bytes, static_cast<const KvWCGR2DPolygon&>(primitive), release);
    case kCgrRectangle:
      return AppendRectangle(bytes, static_cast<const KvWCGR2DRectangle&>(primitive));
    case kCgrText:
      return AppendText(bytes, static_cast<const KvWCGR2DGeometricText&>(primitive), release);
    default:
      return AppendArrow(bytes, static_cast<const KvWCGRArrowSymbol&>(primitive));
  }
}

}  // namespace

// The returned size doesn't depend on the count writer passed in: two points give 21 + 16 = 37
// with either. LeaderGroup passes the short one and corrects only its frame size.
std::size_t AppendPolyLine(ByteBuffer& bytes, const KvWCGR2DPolyLine& line, Release release,
                           ByteBuffer& (*appendCount)(ByteBuffer&, std::size_t)) {
  const std::span<const float> points = HostItems(line.points, line.pointCount, 2);
  appendCount(BeginPrimitive(bytes, PrimitiveRecord::kPolyLine), points.size() / 2);
  AppendFloats(bytes.U8(static_cast<std::uint8_t>(line.lineType)), points).Hex(kAfterPolyLine[release]);
  return 21 + points.size_bytes();
}

// Readers expect it of type 32 in an arrow, but in no symbol.
bool HasDirection(const KvWCGRArrowSymbol& arrow, bool isOfAxis) {
  // Tests the low byte, the same value that AppendArrow writes to the file.
  const auto type = static_cast<std::uint8_t>(arrow.symbolType);
  return IsInRange(type, 14, 17) || IsInRange(type, 30, isOfAxis ? 32 : 31);
}

std::size_t AppendArrow(ByteBuffer& bytes, const KvWCGRArrowSymbol& arrow, bool isOfAxis) {
  const bool hasDirection = HasDirection(arrow, isOfAxis);
  // An axis arrow without a direction keeps the arrow type, though its size is the 29 of a symbol.
  BeginPrimitive(bytes, hasDirection || isOfAxis ? PrimitiveRecord::kArrow : PrimitiveRecord::kSymbol).U8(1);
  AppendFloats(bytes, arrow.point).F32(arrow.size).U8(static_cast<std::uint8_t>(arrow.symbolType));
  if (hasDirection) AppendFloats(bytes, arrow.direction).F32(arrow.angle);
  return hasDirection ? 41 : 29;
}

std::size_t AppendRectangle(ByteBuffer& bytes, const KvWCGR2DRectangle& rectangle) {
  BeginPrimitive(bytes, PrimitiveRecord::kRectangle).U8(0);
  AppendFloats(AppendFloats(bytes, rectangle.topRight), rectangle.bottomLeft);
  // 8 bytes of opening, four floats and an attribute of 8, which the caller must append.
  return 32;
}

void AppendPrimitiveColor(ByteBuffer& bytes, const KvWColor& color) {
  bytes.Hex("001C04FF");
  // Each component is cut to its low byte: -1 is written as 255, 256 as 0.
  for (const int component : {255, color.b, color.g, color.r}) bytes.U8(static_cast<std::uint8_t>(component));
}

std::size_t WriteGraphicPrimitive(ByteBuffer& bytes, const KvWCGRGraphicPrimitive& primitive,
                                  Release release) {
  const std::size_t size = AppendShape(bytes, primitive, release);
  AppendPrimitiveColor(bytes, primitive.color);
  return size;
}

}  // namespace norvlumo
