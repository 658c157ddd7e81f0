// How an object looks, as its entry in a spec stream says it. Each value is a hex text of the bytes
//   8E  E8 + number of value bytes  84  flags  value bytes...     norvlumo/format/graphic_flags.h
// "VPGlobal" tells layer and visibility. "VPMesh", "VPEdge", "VPLine" and "VPPoint" tell what an object sets
// itself of colour and line style.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/graphic_flags.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

inline constexpr int kOpaque = 255;

struct GraphicStyle {
  std::optional<KvWColor> color = {};  // three bytes
  std::optional<int> opacity = {};     // 255 less the transparency
  std::optional<int> lineType = {};
  std::optional<int> lineThickness = {};

  bool IsEmpty() const { return !color && !opacity && !lineType && !lineThickness; }
};
// Takes over what the change holds.
void Merge(GraphicStyle& style, const GraphicStyle& change);
// Takes fields out of a style: see GraphicFlag.
GraphicStyle Without(std::uint8_t fields, GraphicStyle style);
inline constexpr std::uint8_t kAllFields = kWithColor | kWithOpacity | kWithLineType | kWithLineThickness;
std::string EncodeGraphicStyle(const GraphicStyle& style);
GraphicStyle DecodeGraphicStyle(std::string_view hex);

// "VPAsm", the style of an instance of a product. The style is in force. A denied field that it lacks is
// stored with a plain value: it takes away what the instance has below.
std::string EncodeInstanceStyle(const GraphicStyle& style, std::uint8_t deniedFields);

// The low bytes of red, green and blue.
std::string ColorHex(const KvWColor& color);

// Sets what the change holds in the entry's value of that name and keeps the rest; an entry without such a
// value gets one.
void ChangeGraphicStyle(SpecEntry& entry, std::string_view name, const GraphicStyle& change);

// "VPGlobal" of an object with a layer: the value bytes are its low eight bits and 00.
inline constexpr int kNoLayer = 1023;
std::string EncodeVisibility(bool shown, int layer = kNoLayer);

// Change an entry's "VPGlobal", whatever its form. An entry without one gets it.
void Hide(SpecEntry& entry);
void SetLayer(SpecEntry& entry, int layer);

}  // namespace norvlumo
