// The counters from which the records of a part take their numbers.
#pragma once

#include <cstdint>

namespace norvlumo {

struct PartCounters {
  // Geometry records.
  std::uint32_t nextRecordId = 115;
  std::uint32_t recordCount = 99;
  // Entities of each kind; they number the default names.
  std::uint32_t points = 0;
  std::uint32_t lines = 0;
  std::uint32_t circles = 0;
  std::uint32_t ellipses = 0;
  std::uint32_t curves = 0;  // B-splines and composite curves
  std::uint32_t axisLines = 0;
  std::uint32_t axisSystems = 0;
  std::uint32_t datumPlanes = 0;
  std::uint32_t sheets = 0;
  std::uint32_t solids = 0;  // and volumes
  // The default names of these kinds count only the entities that have one.
  std::uint32_t unnamedPlanes = 0;
  std::uint32_t unnamedSheets = 0;
  std::uint32_t unnamedSolids = 0;

  // The first of as many new record ids. Entities also skip ids.
  std::uint32_t TakeRecordIds(std::uint32_t count) {
    const std::uint32_t first = nextRecordId;
    nextRecordId += count;
    return first;
  }
};

}  // namespace norvlumo
