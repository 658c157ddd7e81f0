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

constexpr std::uint8_t kColor = 0x01;
constexpr std::uint8_t kOpacity = 0x02;
constexpr std::uint8_t kLineType = 0x08;
constexpr std::uint8_t kLineThickness = 0x10;
constexpr std::uint8_t kSetFlagsFollow = 0x20;

constexpr std::uint8_t kShown = 0x04;
constexpr std::uint8_t kHidden = 0x09;  // set in the flags of every form

std::string Encode(std::uint8_t flags, std::span<const std::uint8_t> values) {
  const std::uint8_t header[kHeader] = {0x8E, static_cast<std::uint8_t>(0xE8 + values.size()), 0x84, flags};
  return BytesToHex(header) + BytesToHex(values);
}

struct StyleBytes {
  explicit StyleBytes(const GraphicStyle& style) {
    if (style.color) Add(kColor, {style.color->r, style.color->g, style.color->b});
    if (style.opacity) Add(kOpacity, {*style.opacity});
    if (style.lineType) Add(kLineType, {*style.lineType});
    if (style.lineThickness) Add(kLineThickness, {*style.lineThickness});
  }
  void Add(std::uint8_t flag, std::initializer_list<int> bytes) {
    flags |= flag;
    for (const int byte : bytes) values.push_back(static_cast<std::uint8_t>(byte));
  }

  std::uint8_t flags = 0;
  std::vector<std::uint8_t> values;
};

}  // namespace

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

std::string EncodeInstanceStyle(const GraphicStyle& style, GraphicStyle stored) {
  Merge(stored, style);
  StyleBytes bytes(stored);
  bytes.Add(kSetFlagsFollow, {StyleBytes(style).flags});
  return Encode(bytes.flags, bytes.values);
}

GraphicStyle DecodeGraphicStyle(std::string_view hex) {
  std::vector<std::uint8_t> bytes = HexToBytes(hex);
  bytes.resize(std::max<std::size_t>(bytes.size(), kHeader + 6));
  std::size_t position = kHeader;
  const auto holds = [&](std::uint8_t flag) { return (bytes[kFlags] & flag) != 0; };
  const auto next = [&] { return static_cast<int>(bytes[position++]); };
  GraphicStyle style;
  if (holds(kColor)) {
    KvWColor& color = style.color.emplace();
    color.r = next();
    color.g = next();
    color.b = next();
  }
  if (holds(kOpacity)) style.opacity = next();
  if (holds(kLineType)) style.lineType = next();
  if (holds(kLineThickness)) style.lineThickness = next();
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
  if (value == nullptr) value = &entry.AddValue(name, {});
  value->value = EncodeGraphicStyle(style);
}

std::string EncodeVisibility(bool shown, int layer) {
  const int flags = (shown ? kShown : kShown | kHidden) | (layer >> 8 & 3) << 6;
  const std::uint8_t values[] = {static_cast<std::uint8_t>(layer), 0};
  return Encode(static_cast<std::uint8_t>(flags), values);
}

void Hide(SpecEntry& entry) {
  SpecAttrValueRecord* value = entry.FindValue(kGlobal);
  if (value == nullptr) return;
  std::vector<std::uint8_t> bytes = HexToBytes(value->value);
  bytes.at(kFlags) |= kHidden;
  value->value = BytesToHex(bytes);
}

void SetLayer(SpecEntry& entry, int layer) {
  SpecAttrValueRecord* value = entry.FindValue(kGlobal);
  if (value == nullptr) return;
  const bool shown = (HexToBytes(value->value).at(kFlags) & kHidden) != kHidden;
  value->value = EncodeVisibility(shown, layer);
}

}  // namespace norvlumo
