// The data of a geometry container, "CGMGeom": the release that wrote it, the numbers of its records, then
// the records themselves, a model block, and the coordinates of axis systems.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/records/word_sum.h"

namespace norvlumo {

struct AxisSystemAttribute {
  std::array<std::uint32_t, 7> cells = {};  // its body, three faces and three edges
  std::uint32_t origin = 0;                 // a vertex
  std::array<double, 12> coordinates = {};
};

struct GeometryStream {
  Release release = kR10;
  std::uint32_t recordCount = 0;
  std::uint32_t lastRecordId = 0;
  std::string_view identifier = {};                 // of the model, 32 hex digits
  std::uint32_t savedAt = 0;                        // see DocumentIdentity
  std::span<const std::uint32_t> shownBodies = {};  // rising
  std::span<const AxisSystemAttribute> axisSystems = {};

  // What stands before and after the records.
  struct Frame {
    std::vector<std::uint8_t> head, end;
  };
  Frame Around(const WordSum& records) const;
};

// The whole stream of a container without records, as that among 3D annotations.
std::vector<std::uint8_t> EmptyGeometryStream(Release release, std::string_view identifier,
                                              std::uint32_t savedAt);

}  // namespace norvlumo
