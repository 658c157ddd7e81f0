// The data of a container "CATMFBRP", which ties features to their geometry. Least significant byte first:
//
//   u8 version  00  01 for the byte order  u32 0, from V5R29 on twice
//   u32 count and scopes: one for each feature
//   u32 count and nodes: one for each of its cells
//   graph of attributes: u32 0, u32 count and attributes, u16 count and the ids of those that are fixed
//
// All records are u16 type, u32 id, u32 length and data.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/part/geometry/graphic_attributes.h"

namespace norvlumo {

struct AttributeStream {
  Release release = kR10;
  std::uint32_t computedAt = 0;  // the time of the bodies
  std::span<const GraphicAttributes> features = {};
  std::span<const std::uint32_t> shownBodies = {};  // rising

  std::vector<std::uint8_t> Compose() const;
  // The ids of the scopes, by the features'.
  std::map<std::uint32_t, std::uint32_t> Scopes() const;
};

}  // namespace norvlumo
