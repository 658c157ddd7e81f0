// What the container "CATMFBRP" tells of a feature: its body in the geometry, and the cells of that body that
// can be coloured or named. It is written when the part is closed; see attribute_stream.h.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/format/release.h"

namespace norvlumo {

// Below this release a body's cells are counted with 16 bits.
inline constexpr Release kFirstWithManyCells = kR20;
inline constexpr std::size_t kMostEarlyCells = 65535;

struct AttributeCell {
  std::uint32_t record;     // id of the face, edge or vertex in the geometry
  std::uint32_t label = 0;  // number by which names refer to the cell; 0 for none
  bool isHeld = false;      // a feature finds the cell by its name, to colour it
};

struct GraphicAttributes {
  std::uint32_t feature;  // object number
  std::uint32_t body;     // record id
  std::vector<AttributeCell> cells;
};

}  // namespace norvlumo
