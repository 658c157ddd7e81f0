#include "norvlumo/entities/curves/wire.h"

#include <array>
#include <utility>

namespace norvlumo {
namespace {

// The ids of a wire of one edge, counted from the first that it takes.
struct OneEdgeIds {
  std::uint32_t count, curve, body, wire, edgeCurve, edge;
  std::array<std::uint32_t, 2> points, pointsOfVertices, vertices;
};
constexpr OneEdgeIds kLineIds{24, 12, 13, 15, 16, 23, {17, 18}, {19, 20}, {21, 22}};
constexpr OneEdgeIds kSplineIds{13, 1, 2, 4, 5, 12, {6, 7}, {8, 9}, {10, 11}};
constexpr OneEdgeIds kArcIds{23, 16, 12, 13, 15, 14, {19, 22}, {18, 21}, {17, 20}};

Wire OneEdgeWire(PartCounters& counters, WireCurve curve, const OneEdgeIds& ids) {
  const std::uint32_t first = counters.TakeRecordIds(ids.count);
  const std::array points{first + ids.points[0], first + ids.points[1]};
  const std::array vertices{first + ids.vertices[0], first + ids.vertices[1]};
  const std::uint32_t edgeCurve = first + ids.edgeCurve, edge = first + ids.edge;
  const CurveEnds ends = EndsOf(curve);

  Wire wire{.body = first + ids.body, .id = first + ids.wire};
  wire.segments.push_back(
      {std::move(curve), first + ids.curve, edgeCurve, {{points[0], ends.start}, {points[1], ends.end}}});
  for (std::size_t i = 0; i < 2; ++i) {
    wire.vertices.push_back({vertices[i], first + ids.pointsOfVertices[i], {points[i]}});
  }
  wire.edges = {{edge, {edgeCurve, vertices, points}}};
  wire.cells = {{edge}, {vertices[0], 2}, {vertices[1], 3}};
  return wire;
}

Wire TwoHalvesWire(PartCounters& counters, const ConicCurve& conic) {
  const std::uint32_t body = counters.TakeRecordIds(25) + 12;
  const std::uint32_t firstHalf = body + 2, edgeCurve = body + 3, seam = body + 5, start = body + 7,
                      end = body + 8, opposite = body + 9, middle = body + 11, secondHalf = body + 12;
  const auto [from, to] = conic.Parameters();
  return {
      .body = body,
      .id = body + 1,
      .segments = {{conic, body + 4, edgeCurve, {{start, {from}}, {end, {to}}, {middle, {(from + to) / 2}}}}},
      .vertices = {{seam, seam + 1, {end, start}}, {opposite, opposite + 1, {middle}}},
      .edges = {{secondHalf, {edgeCurve, {opposite, seam}, {middle, end}}},
                {firstHalf, {edgeCurve, {seam, opposite}, {start, middle}}}},
      .cells = {{firstHalf}, {secondHalf}}};
}

}  // namespace

void Wire::AppendTo(GeometryRecords& records) const {
  for (const Segment& segment : segments) {
    AppendCurve(records, segment.id, segment.curve);
    AppendEdgeCurve(records, segment.edgeCurve,
                    {.curves = {segment.id}, .limits = {EndsOf(segment.curve).limits}});
    for (const Point& point : segment.points) {
      const PointOnCurve on{segment.id, {point.parameter.value, point.parameter.span.value_or(1)}};
      AppendPointOnEdgeCurve(records, point.id, segment.edgeCurve, on.parameter, {&on, 1});
    }
  }
  for (const Vertex& vertex : vertices) {
    AppendPointsOfVertex(records, vertex.pointsOfVertex, vertex.points);
    AppendVertex(records, vertex.id, vertex.pointsOfVertex);
  }
  std::vector<std::uint32_t> edgeIds;
  for (const Edge& edge : edges) {
    AppendEdge(records, edge.id, edge.record, edge.flags);
    edgeIds.push_back(edge.id);
  }
  AppendWire(records, id, edgeIds);
  ExactExtent extent;
  for (const Segment& segment : segments) AddTo(extent, segment.curve);
  AppendBody(records, body, {&id, 1}, extent.Box(kMarginOfCurves));
}

Wire LineWire(PartCounters& counters, const LineCurve& line) { return OneEdgeWire(counters, line, kLineIds); }

Wire SplineWire(PartCounters& counters, SplineCurve spline) {
  return OneEdgeWire(counters, std::move(spline), kSplineIds);
}

Wire ConicWire(PartCounters& counters, const ConicCurve& conic) {
  return conic.IsFull() ? TwoHalvesWire(counters, conic) : OneEdgeWire(counters, conic, kArcIds);
}

Wire CompositeWire(PartCounters& counters, std::span<const WireCurve> segments, bool isClosed) {
  const auto count = static_cast<std::uint32_t>(segments.size());
  const std::uint32_t vertexCount = isClosed ? count : count + 1;
  // The only edge has no label, nor have the two of a closed curve.
  const bool isOneCell = count <= (isClosed ? 2 : 1);
  const std::uint32_t firstCurve = counters.TakeRecordIds(1 + 4 * count) + 1;
  const std::uint32_t firstVertex = counters.TakeRecordIds(2 * vertexCount);
  const std::uint32_t firstEdge = counters.TakeRecordIds(count + 2);
  const auto startOf = [&](std::uint32_t segment) { return firstCurve + 4 * segment + 2; };
  const auto vertexOf = [&](std::uint32_t corner) { return firstVertex + 2 * (corner % vertexCount); };

  Wire wire{.body = firstEdge + count + 1, .id = firstEdge + count};
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t start = startOf(i), end = start + 1, edgeCurve = start - 1;
    const CurveEnds ends = EndsOf(segments[i]);
    wire.segments.push_back({segments[i], edgeCurve - 1, edgeCurve, {{start, ends.start}, {end, ends.end}}});
    wire.edges.push_back({firstEdge + i, {edgeCurve, {vertexOf(i), vertexOf(i + 1)}, {start, end}}});
    wire.cells.push_back({firstEdge + i, isOneCell ? 0 : i + 1});
  }
  for (std::uint32_t i = 0; i < vertexCount; ++i) {
    Wire::Vertex& vertex = wire.vertices.emplace_back(Wire::Vertex{vertexOf(i), vertexOf(i) + 1, {}});
    if (i < count) vertex.points.push_back(startOf(i));
    if (i > 0 || isClosed) vertex.points.push_back(startOf((i + count - 1) % count) + 1);
  }
  if (!isClosed)
    wire.cells.insert(wire.cells.end(), {{vertexOf(0), count + 1}, {vertexOf(count), count + 2}});
  return wire;
}

}  // namespace norvlumo
