#include "norvlumo/entities/line_wire.h"

#include <array>

namespace norvlumo {
namespace {

constexpr GeometryRecordType kLine{100, 14, true};
constexpr double kScale = 1.0;  // of the parameter

}  // namespace

std::uint32_t AppendLineWire(PartCounters& counters, GeometryRecords& records, const LineCurve& line,
                             EdgeLimits limits, std::uint8_t edgeFlags) {
  counters.recordCount += 11;
  counters.TakeRecordIds(12);  // stay free
  const std::uint32_t curve = counters.TakeRecordIds(12);
  const std::uint32_t body = curve + 1;  // the next id stays free
  const std::uint32_t wire = curve + 3;
  const std::uint32_t edgeCurve = curve + 4;
  const std::array points{curve + 5, curve + 6};
  const std::array vertexPoints{curve + 7, curve + 8};
  const std::array vertices{curve + 9, curve + 10};
  const std::uint32_t edge = LineWireEdge(body);

  const auto& [origin, direction, start, end] = line;
  ByteBuffer& data = records.Begin(kLine, curve, {}, kBodyFlags);
  for (const KvWVector& vector : {origin, direction}) data.F64(vector.x).F64(vector.y).F64(vector.z);
  data.F64(kScale).F64(start).F64(end);
  AppendBody(records, body, wire);
  AppendWire(records, wire, {&edge, 1});
  AppendEdgeCurve(records, edgeCurve, curve, start, end, limits);
  AppendPointOnCurve(records, points[0], edgeCurve, curve, start);
  AppendPointOnCurve(records, points[1], edgeCurve, curve, end);
  for (std::size_t i = 0; i < 2; ++i) AppendVertexPoint(records, vertexPoints[i], {points[i]});
  for (std::size_t i = 0; i < 2; ++i) AppendVertex(records, vertices[i], vertexPoints[i]);
  AppendEdge(records, edge, {edgeCurve, vertices, points}, edgeFlags);
  return body;
}

std::vector<AttributeCell> LineWireCells(std::uint32_t body) {
  return {{LineWireEdge(body)}, {body + 8, 2}, {body + 9, 3}};
}

}  // namespace norvlumo
