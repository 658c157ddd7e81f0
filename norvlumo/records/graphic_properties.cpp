/*
 * Translates the look of objects between GraphicStyle and the hex values in their spec entries. A
 * flags byte tells which fields are present, and their bytes follow in one fixed order, so encoder
 * and decoder have to agree on it. Changes to an entry read the stored value, alter it and write
 * it back.
 */
#include "norvlumo/records/graphic_properties.h"

#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <span>
#include <vector>

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

constexpr std::string_view kGlobal = "VPGlobal";
constexpr std::size_t kFlags = 3;  // position in the bytes of a value
constexpr std::size_t kHeader = 4;

std::string Encode(std::uint8_t flags, std::span<const std::uint8_t> values) {
  // Three value bytes, as for a colour alone, give EB as the second byte.
  const std::uint8_t header[kHeader] = {0x8E, static_cast<std::uint8_t>(0xE8 + values.size()), 0x84, flags};
  return BytesToHex(header) + BytesToHex(values);
}

// Collects flags and bytes together. The order of the calls in the constructor is the order in
// which DecodeGraphicStyle reads.
struct StyleBytes {
  explicit StyleBytes(const GraphicStyle& style) {
    if (style.color) Add(kWithColor, {style.color->r, style.color->g, style.color->b});
    if (style.opacity) Add(kWithOpacity, {*style.opacity});
    if (style.lineType) Add(kWithLineType, {*style.lineType});
    if (style.lineThickness) Add(kWithLineThickness, {*style.lineThickness});
  }
  void Add(std::uint8_t flag, std::initializer_list<int> bytes) {
    flags |= flag;
    for (const int byte : bytes) values.push_back(static_cast<std::uint8_t>(byte));
  }

  std::uint8_t flags = 0;
  std::vector<std::uint8_t> values;
};

}  // namespace

// A field that the change lacks stays as it is, so merging can't clear one; Without does that.
void Merge(GraphicStyle& style, const GraphicStyle& change) {
  if (change.color) style.color = change.color;
  if (change.opacity) style.opacity = change.opacity;
  if (change.lineType) style.lineType = change.lineType;
  if (change.lineThickness) style.lineThickness = change.lineThickness;
}

std::string EncodeGraphicStyle(const GraphicStyle& style) {
  const StyleBytes bytes(style);
  return Encode(bytes.flags, bytes.values);
}

GraphicStyle Without(std::uint8_t fields, GraphicStyle style) {
  if ((fields & kWithColor) != 0) style.color.reset();
  if ((fields & kWithOpacity) != 0) style.opacity.reset();
  if ((fields & kWithLineType) != 0) style.lineType.reset();
  if ((fields & kWithLineThickness) != 0) style.lineThickness.reset();
  return style;
}

std::string EncodeInstanceStyle(const GraphicStyle& style, std::uint8_t deniedFields) {
  constexpr GraphicStyle kPlain{.color = kWhite, .opacity = kOpaque, .lineType = 1, .lineThickness = 2};
  // Only the denied fields keep their plain values; the merge then puts the style's own over them.
  GraphicStyle stored = Without(kAllFields & ~deniedFields, kPlain);
  Merge(stored, style);
  StyleBytes bytes(stored);
  // Comes last, behind all fields. These are the flags of the style alone: with opacity set and
  // colour denied, white is stored too, but only opacity is flagged here.
  bytes.Add(kWithFlagsInForce, {StyleBytes(style).flags});
  return Encode(bytes.flags, bytes.values);
}

GraphicStyle DecodeGraphicStyle(std::string_view hex) {
  std::vector<std::uint8_t> bytes = HexToBytes(hex);
  // Six bytes are the most that the fields take: three of colour and one for each other. A shorter
  // value is filled up with zeros, so the reads below stay inside.
  bytes.resize(std::max<std::size_t>(bytes.size(), kHeader + 6));
  std::size_t position = kHeader;
  const auto holds = [&](std::uint8_t flag) { return (bytes[kFlags] & flag) != 0; };
  const auto next = [&] { return static_cast<int>(bytes[position++]); };
  GraphicStyle style;
  if (holds(kWithColor)) {
    KvWColor& color = style.color.emplace();
    color.r = next();
    color.g = next();
    color.b = next();
  }
  if (holds(kWithOpacity)) style.opacity = next();
  if (holds(kWithLineType)) style.lineType = next();
  if (holds(kWithLineThickness)) style.lineThickness = next();
  return style;
}

std::string ColorHex(const KvWColor& color) {
  std::string hex;
  for (const int component : {color.r, color.g, color.b})
    AppendHexNumber(hex, static_cast<std::uint8_t>(component));
  return hex;
}

void ChangeGraphicStyle(SpecEntry& entry, std::string_view name, const GraphicStyle& change) {
  SpecAttrValueRecord* value = entry.FindValue(name);
  GraphicStyle style = value == nullptr ? GraphicStyle{} : DecodeGraphicStyle(value->value);
  Merge(style, change);
  // Added empty; the line below fills it, as it does a value that was there.
  if (value == nullptr) value = &entry.AddValue(name, {});
  value->value = EncodeGraphicStyle(style);
}

std::string EncodeVisibility(bool shown, int layer) {
  // A layer has ten bits, and the upper two go into the top of the flags. Layer 300 is 0x12C: 2C
  // goes to the value byte and 1 << 6 to the flags.
  const int flags = (shown ? kWithLayer : kWithLayer | kHiddenFlags) | (layer >> 8 & 3) << 6;
  const std::uint8_t values[] = {static_cast<std::uint8_t>(layer), 0};
  return Encode(static_cast<std::uint8_t>(flags), values);
}

void Hide(SpecEntry& entry) {
  constexpr std::uint8_t kNothingElse[] = {0};
  SpecAttrValueRecord* value = entry.FindValue(kGlobal);
  if (value == nullptr) {
    entry.AddValue(kGlobal, Encode(kHiddenFlags, kNothingElse));
    return;
  }
  std::vector<std::uint8_t> bytes = HexToBytes(value->value);
  // Only sets bits, so a layer stored in the value is kept. A value too short to have flags makes
  // at() throw.
  bytes.at(kFlags) |= kHiddenFlags;
  value->value = BytesToHex(bytes);
}

void SetLayer(SpecEntry& entry, int layer) {
  SpecAttrValueRecord* value = entry.FindValue(kGlobal);
  // A new value starts as shown, so that the lines below can treat both cases alike.
  if (value == nullptr) value = &entry.AddValue(kGlobal, EncodeVisibility(true));
  // Hidden means that all bits of kHiddenFlags are set, not just some. The value is then written
  // anew in the form with a layer.
  const bool shown = (HexToBytes(value->value).at(kFlags) & kHiddenFlags) != kHiddenFlags;
  value->value = EncodeVisibility(shown, layer);
}

}  // namespace norvlumo
