// Wires that consist of one straight edge: lines and the axes of circles.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/part/brep_records.h"
#include "norvlumo/part/graphic_attributes.h"
#include "norvlumo/part/part_counters.h"

namespace norvlumo {

// origin + t * direction, for t from start to end.
struct LineCurve {
  KvWVector origin;
  KvWVector direction;
  double start = 0.0;
  double end = 0.0;
};

// The wire's records. Gives the id of its body.
std::uint32_t AppendLineWire(PartCounters& counters, GeometryRecords& records, const LineCurve& line,
                             EdgeLimits limits, std::uint8_t edgeFlags = 0x03);
constexpr std::uint32_t LineWireEdge(std::uint32_t body) { return body + 10; }
// The edge and the vertices at its ends.
std::vector<AttributeCell> LineWireCells(std::uint32_t body);

}  // namespace norvlumo
