// The records of the 2D primitives: a type byte, the content, an attribute.
#include "norvlumo/reader/cgr/annotations/annotation_records.h"

namespace norvlumo {
namespace {

using OwnedPrimitive = std::unique_ptr<CKvCGRGraphicPrimitive>;

// Text has these bytes after its two strings, the other kinds have them first.
constexpr std::int64_t kPrimitiveHead = 6;

OwnedPrimitive ReadText(CKvCgrStream& stream, Release release) {
  auto text = std::make_unique<CKvCGR2DAnnotationText>();
  const std::string_view font = stream.TakeText(stream.ReadCount());
  // Cut at the first zero, if there is one. The test for the ending of the font name further down
  // needs the name without anything behind it.
  text->font = font.substr(0, font.find('\0'));
  for (auto count = stream.ReadCount(2); count > 0; --count)
    text->text += static_cast<char>(stream.Read<std::uint16_t>());
  // The cut comes after narrowing, so a character such as 0x0100, whose low byte is zero, ends the
  // text as well. Without a zero, find gives the largest value and min keeps the whole length.
  text->text.resize(std::min(text->text.find('\0'), text->text.size()));
  stream.Skip(kPrimitiveHead);
  text->valueA = stream.ReadFloat();
  text->valueB = stream.ReadFloat();
  stream.Skip(30);
  text->valuePair = stream.ReadFloats<2>();
  text->valueC = stream.ReadFloat();
  text->valueD = stream.ReadFloat();
  stream.Skip(14);
  if (release >= kR17) {
    stream.ReadCompactInt();
    stream.ReadCompactInt();
    stream.Skip(2);
  } else {
    // The flag byte decides how much follows: one byte if it is set, otherwise two.
    stream.Skip(stream.ReadByte() != 0 ? 1 : 2);
  }
  stream.Skip(20);
  text->valueOctet = stream.ReadFloats<8>();
  stream.Skip(52);
  text->valueE = stream.ReadFloat();
  // Stroke fonts have no more.
  if (!text->font.ends_with(".font")) stream.Skip(28);
  return text;
}

template <typename Arc>
OwnedPrimitive ReadArc(CKvCgrStream& stream) {
  auto arc = std::make_unique<Arc>();
  stream.Skip(kPrimitiveHead);
  for (double& coordinate : arc->point) coordinate = stream.Read<double>();
  for (double& value : arc->values) value = stream.Read<double>();
  arc->flags = stream.Read<std::uint16_t>();
  // One double fewer than there are values: 16 bytes for a circle with three, 24 for an ellipse
  // with four.
  stream.Take((arc->values.size() - 1) * sizeof(double));
  return arc;
}

OwnedPrimitive ReadPolyLine(CKvCgrStream& stream, Release release) {
  auto line = std::make_unique<CKvCGR2DPolyLine>();
  stream.Skip(kPrimitiveHead);
  // Held in 64 bits so that doubling it for the floats cannot overflow. Three points make six
  // floats.
  const std::uint64_t count = stream.ReadCount();
  line->code = stream.ReadByte();
  stream.AppendFloats(2 * count, line->points);
  // The attribute follows directly, so this byte has to be consumed or the attribute would be read
  // one byte too early.
  if (release >= kR18) stream.Skip(1);
  return line;
}

OwnedPrimitive ReadPolygon(CKvCgrStream& stream, Release release) {
  auto polygon = std::make_unique<CKvCGR2DPolygon>();
  stream.Skip(kPrimitiveHead);
  polygon->kind = static_cast<std::uint32_t>(stream.ReadCompactInt());
  // From V5R19 this count stands before that of the points and serves only to work out the length
  // of the triangulation. Being signed and 64 bits wide, it lets the differences below go under
  // zero.
  const std::int64_t size = release >= kR19 ? stream.ReadCount() : 0;
  stream.AppendFloats(std::uint64_t{2} * stream.ReadCount(), polygon->points);
  if (release < kR19) return polygon;
  // A triangulation, by its form.
  const std::int64_t indices[] = {0, size + 2, 2 * size - 2, 2 * size, 2 * size + 2};
  const std::uint8_t form = stream.ReadByte();
  // Four bytes for each index. For a size of 5, form 1 skips 7 indices or 28 bytes, and form 2
  // skips 8 or 32 bytes. For a size of 0, form 2 would give -2, which is raised to 0. A form above
  // 4 skips nothing.
  if (form < std::size(indices)) stream.Skip(4 * std::max<std::int64_t>(indices[form], 0));
  return polygon;
}

OwnedPrimitive ReadRectangle(CKvCgrStream& stream) {
  auto rectangle = std::make_unique<CKvCGR2DRectangle>();
  stream.Skip(kPrimitiveHead + 1);
  rectangle->firstPair = stream.ReadFloats<2>();
  rectangle->secondPair = stream.ReadFloats<2>();
  return rectangle;
}

OwnedPrimitive ReadSymbol(CKvCgrStream& stream, bool isArrow) {
  auto symbol = std::make_unique<CKvCGR2DSymbol>();
  stream.Skip(kPrimitiveHead);
  symbol->code = stream.ReadCompactInt();
  symbol->point = stream.ReadFloats<2>();
  symbol->value = stream.ReadFloat();
  const std::uint8_t type = symbol->symbolType = stream.ReadByte();
  // These arrows carry a second point and value, 12 bytes in all. A plain symbol has as many only
  // for types 14 and 17, where they are passed over. Otherwise the second point and value stay 0.
  if (isArrow && ((type >= 14 && type <= 17) || (type >= 30 && type <= 32))) {
    symbol->secondPoint = stream.ReadFloats<2>();
    symbol->secondValue = stream.ReadFloat();
  } else if (type == 14 || type == 17) {
    stream.Skip(3 * sizeof(float));
  }
  return symbol;
}

OwnedPrimitive ReadPrimitiveContent(CKvCgrStream& stream, std::uint8_t type, Release release) {
  switch (type) {
    case CKvCGRGraphicPrimitive::kText:
      return ReadText(stream, release);
    case CKvCGRGraphicPrimitive::kArcCircle:
      return ReadArc<CKvCGR2DArcCircle>(stream);
    case CKvCGRGraphicPrimitive::kArcEllipse:
      return ReadArc<CKvCGR2DArcEllipse>(stream);
    case CKvCGRGraphicPrimitive::kPolyLine:
      return ReadPolyLine(stream, release);
    case CKvCGRGraphicPrimitive::kPolygon:
      return ReadPolygon(stream, release);
    case CKvCGRGraphicPrimitive::kRectangle:
      return ReadRectangle(stream);
    case CKvCGRGraphicPrimitive::kArrowSymbol:
    case CKvCGRGraphicPrimitive::kSymbol:
      return ReadSymbol(stream, type == CKvCGRGraphicPrimitive::kArrowSymbol);
    default:
      return nullptr;
  }
}

}  // namespace

// Each content reader must stop exactly at the end of its content, because the attribute is read
// from there. For an unknown type only the type byte is consumed; its length cannot be told, so
// ReadNode stops reading primitives.
std::unique_ptr<CKvCGRGraphicPrimitive> ParseAnnotationPrimitive(CKvCgrStream& stream, Release release) {
  const std::uint8_t type = stream.ReadByte();
  OwnedPrimitive primitive = ReadPrimitiveContent(stream, type, release);
  if (primitive == nullptr) return nullptr;
  // Arrows and plain symbols share one class, so only this value tells them apart.
  primitive->type = type;
  primitive->attribute = stream.ReadAttribute();
  return primitive;
}

}  // namespace norvlumo
