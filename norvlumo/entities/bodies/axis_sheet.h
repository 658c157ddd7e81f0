// The shell of an axis system: the squares XY, YZ and ZX, which meet in the axes.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/api/values/geometry.h"

class CCatV5Part;

namespace norvlumo {

// Ids of entities.
struct AxisSheet {
  struct Square {
    std::uint32_t face;
    std::array<std::uint32_t, 3> edges;  // its first axis, and its two outer sides
  };
  std::array<Square, 3> squares;
  std::uint32_t origin;  // a vertex
  std::uint32_t shell;
};

// Leaves the entities in the queue.
AxisSheet MakeAxisSheet(CCatV5Part& part, const KvWVector& origin, const std::array<KvWVector, 3>& axes);

}  // namespace norvlumo
