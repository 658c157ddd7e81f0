// The reference planes "xy-plane", "yz-plane" and "zx-plane", with which every part begins. Each is a square
// sheet of 33 geometry records, numbered from its body on:
//
//   body - 2                the plane
//   body + 5 to 8           the lines around the square, in the plane's parameter space
//   body + 9, 10, 11        shell, face, loop
//   body + 12 to 35         for each side: vertex, its points, edge, edge curve and the points at its ends
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/part/geometry/graphic_attributes.h"

namespace norvlumo {

struct ReferencePlane {
  std::uint32_t feature;  // object number
  std::uint32_t body;     // record id

  constexpr std::uint32_t Edge(std::uint32_t side) const { return body + 14 + 6 * side; }
  constexpr std::uint32_t Face() const { return body + 10; }
};
inline constexpr std::array<ReferencePlane, 3> kReferencePlanes{{{3, 3}, {5, 41}, {7, 79}}};

// Half the width of the squares and of lines without end, and the extent of the model: what reaches so far is
// not written by itself in later releases.
inline constexpr ByRelease<double> kModelExtent{{kR10, 1e6}, {kR14, 1e7}};

// The values of a plane that reaches as far as the model.
void AppendPlane(ByteBuffer& data, Release release, const KvWPlane& plane);

std::vector<std::uint8_t> ReferencePlaneGeometry(Release release);
std::vector<GraphicAttributes> ReferencePlaneAttributes();

}  // namespace norvlumo
