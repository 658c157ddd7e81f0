// The geometry records that bodies of all kinds are made of. A wire is
//
//   body > wire > edge > edge curve > curve
//                      > two vertices > vertex point > point on the curve > edge curve, curve
//
// where each record refers to those that follow it. Points have no wire, sheets and solids have shells, faces
// and loops in its place.
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/records/geometry_records.h"

namespace norvlumo {

// Flags of records that hosts see: bodies, and what stands in front of them.
inline constexpr std::uint8_t kBodyFlags = 0x13;

void AppendBody(GeometryRecords& records, std::uint32_t id, std::uint32_t content);
void AppendWire(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> edges);

// Limits that are those of the curve itself are left out from release index 13 on.
enum class EdgeLimits { kOwn, kStartOfCurve, kOfCurve };
void AppendEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t curve, double start,
                     double end, EdgeLimits limits);

// An end of an edge curve, which can also stand for the end of its curve.
enum class CurveEnd { kOwn, kStartOfCurve, kEndOfCurve };
void AppendPointOnCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                        std::uint32_t curve, double parameter, CurveEnd end = CurveEnd::kOwn);

void AppendVertexPoint(GeometryRecords& records, std::uint32_t id,
                       std::initializer_list<std::uint32_t> points);
void AppendVertex(GeometryRecords& records, std::uint32_t id, std::uint32_t vertexPoint);

struct Edge {
  std::uint32_t curve;  // an edge curve
  std::array<std::uint32_t, 2> vertices;
  std::array<std::uint32_t, 2> points;  // on the curve
};
void AppendEdge(GeometryRecords& records, std::uint32_t id, const Edge& edge, std::uint8_t flags = 0x03);

}  // namespace norvlumo
