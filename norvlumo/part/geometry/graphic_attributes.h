// Records of the container "CATMFBRP", which ties features to their geometry: a scope for the feature, and a
// node for each of its cells that can be coloured or named. Both lie in streams of their own until the part
// is closed.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// Types of scopes.
inline constexpr std::string_view kWireAttributes = "3FD9634160C00700";
inline constexpr std::string_view kSurfaceAttributes = "9899A54150F20D00";

// Below this release a body's cells are counted with 16 bits.
inline constexpr Release kFirstWithManyCells = kR20;
inline constexpr std::size_t kMostEarlyCells = 65535;

struct AttributeCell {
  std::uint32_t record;     // id of the face, edge or vertex in the geometry
  std::uint32_t label = 0;  // number by which names refer to the cell; 0 for none
};

struct GraphicAttributes {
  std::uint32_t id;       // the cells take the numbers that follow
  std::string_view type;  // 16 hex digits
  std::uint32_t feature;  // object number
  std::uint32_t body;     // record id of the feature's geometry
  std::vector<AttributeCell> cells;
  // A flag of V5R12 to V5R23, unless the kind of feature has its own.
  std::optional<bool> flag = {};
  // The reference planes write the last byte of their nodes from V5R17 on, everything else from V5R20.
  Release lastByteFrom = kR20;

  void AppendTo(Release release, ByteBuffer& scopes, ByteBuffer& nodes) const;
};

}  // namespace norvlumo
