// The body of a curve. All have the same kinds of records; they differ in how many, and in their ids.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/entities/curves/curve_data.h"
#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/part/part_counters.h"

namespace norvlumo {

struct Wire {
  struct Point {
    std::uint32_t id;
    CurveParameter parameter;
  };
  struct Segment {
    WireCurve curve;
    std::uint32_t id, edgeCurve;
    std::vector<Point> points;
  };
  struct Vertex {
    std::uint32_t id, pointsOfVertex;
    std::vector<std::uint32_t> points;
  };
  struct Edge {
    std::uint32_t id;
    EdgeRecord record;
    std::uint8_t flags = kPlainFlags;
  };

  std::uint32_t body = 0, id = 0;
  std::vector<Segment> segments = {};
  std::vector<Vertex> vertices = {};
  std::vector<Edge> edges = {};  // as the wire lists them
  std::vector<AttributeCell> cells = {};

  void AppendTo(GeometryRecords& records) const;
};

// Each takes its ids from the counters; all leave some free.
Wire LineWire(PartCounters& counters, const LineCurve& line);
Wire SplineWire(PartCounters& counters, SplineCurve spline);
// A full circle or ellipse has two edges.
Wire ConicWire(PartCounters& counters, const ConicCurve& conic);
Wire CompositeWire(PartCounters& counters, std::span<const WireCurve> segments, bool isClosed);

}  // namespace norvlumo
