// The reference planes "xy-plane", "yz-plane" and "zx-plane", with which every part begins. Each is a square
// sheet of 33 geometry records, numbered from its body on:
//
//   body                    in the file before all others
//   body + 4                the plane
//   body + 5 to 8           the lines around the square, in the plane's parameter space
//   body + 9 to 20          for each side its curve and that curve's two ends
//   body + 21 to 28         for each corner its point and its vertex
//   body + 29 to 32         the edges
//   body + 33, 34, 35       loop, face, shell
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

struct ReferencePlane {
  std::uint32_t feature;  // object number
  std::uint32_t body;     // record id

  constexpr std::uint32_t Edge(std::uint32_t side) const { return body + 29 + side; }
  constexpr std::uint32_t Face() const { return body + 34; }
};
inline constexpr std::array<ReferencePlane, 3> kReferencePlanes{{{3, 3}, {5, 41}, {7, 79}}};

// Half the width of the squares, and the extent of the model: what reaches so far is not written by itself in
// later releases.
inline constexpr ByRelease<double> kModelExtent{{0, 1e6}, {4, 1e7}};

std::vector<std::uint8_t> ReferencePlaneGeometry(int releaseIndex);
void AppendReferencePlaneAttributes(int releaseIndex, ByteBuffer& scopes, ByteBuffer& nodes);

}  // namespace norvlumo
