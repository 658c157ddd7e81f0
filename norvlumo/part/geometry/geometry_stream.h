// The data of a geometry container, "CGMGeom": the release that wrote it, the numbers of its records, then
// the records themselves, a model block, and the coordinates of axis systems.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/release.h"

namespace norvlumo {

struct GeometryStream {
  Release release = kR10;
  std::uint32_t recordCount = 0;
  std::uint32_t lastRecordId = 0;
  std::string_view identifier = {};            // of the container, 32 hex digits
  std::uint32_t savedAt = 0;                   // see DocumentIdentity
  std::span<const std::uint32_t> planes = {};  // the bodies of the reference planes
  // Hex text for each: references to its cells, and its coordinates.
  std::span<const std::string> axisSystems = {};

  // What stands before and behind the records.
  struct Frame {
    std::vector<std::uint8_t> head, end;
  };
  Frame Around(std::uint32_t recordBytes) const;
};

// The whole stream of a container without records, as that among 3D annotations.
std::vector<std::uint8_t> EmptyGeometryStream(Release release, std::string_view identifier,
                                              std::uint32_t savedAt);

}  // namespace norvlumo
