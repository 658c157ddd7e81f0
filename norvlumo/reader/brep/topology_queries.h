// One question each about the records of cells. All take any entity index; what is not there is kNotFound.
#pragma once

#include <cstdint>
#include <optional>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo {

// Curves and surfaces that are made from others nest no deeper in real documents, by far. A cycle ends here,
// too.
inline constexpr int kDeepestGeometry = 40;

// The children of an edge.
enum EdgeChild : std::int32_t { kCurveOfEdge, kStartVertex, kEndVertex, kStartPoint, kEndPoint };

inline std::int32_t GetRecordFirstChild(std::int32_t entity, const V5ContainerStruct& table) {
  return GetEntityChildId(entity, 0, table);
}
inline std::int32_t GetFirstChildType(std::int32_t entity, const V5ContainerStruct& table) {
  return GetEntityTypeCode(GetRecordFirstChild(entity, table), table);
}
// Of a vertex, its first point.
inline std::int32_t GetRecordFirstGrandchild(std::int32_t entity, const V5ContainerStruct& table) {
  return GetRecordFirstChild(GetRecordFirstChild(entity, table), table);
}
// kPoint, kPointOnCurve, also for one on an edge curve, or kPointOnSurface. Else kNotFound.
std::int32_t GetVertexPointType(std::int32_t vertex, const V5ContainerStruct& table);

inline std::int32_t GetSurfaceTypeOfFace(std::int32_t face, const V5ContainerStruct& table) {
  return record_type::SurfaceTypeOf(GetFirstChildType(face, table));
}
// 0 for a record that is no face.
std::int32_t GetFaceSense(std::int32_t face, const V5ContainerStruct& table);
// -1 where the u of a face's surface falls along the natural one: the normal is then the opposite of that
// which the signs of skin, loops and edge uses refer to. Else 1.
std::int32_t GetUSense(std::int32_t face, const V5ContainerStruct& table);
// False for the records of unbounded cells.
bool TestRecordHeaderFlags(std::int32_t entity, const V5ContainerStruct& table);
// The first position of a face; kNotFound without one, and for a damaged shell.
std::int32_t FindFaceOfShell(std::int32_t shell, std::int32_t face, const V5ContainerStruct& table);
// Against the normal of the surface, for the face at a position.
std::optional<bool> GetShellFaceReversed(std::int32_t shell, std::int32_t position,
                                         const V5ContainerStruct& table);

inline std::int32_t GetLoopEdgeUseCount(std::int32_t loop, const V5ContainerStruct& table) {
  return GetEntityChildCount(loop, table) / 2;
}
std::int32_t GetLoopCurveId(std::int32_t loop, std::int32_t use, const V5ContainerStruct& table);
std::int32_t GetLoopEdgeId(std::int32_t loop, std::int32_t use, const V5ContainerStruct& table);

struct EdgeUseSigns {
  std::int32_t first = 0;
  std::int32_t third = 0;  // times the sign of the loop
};
// Of the use at a position or, for a position outside the loop, of the first use of the edge. Else both are
// 0.
EdgeUseSigns GetEdgeUseSigns(std::int32_t loop, std::int32_t edge, std::int32_t use,
                             const V5ContainerStruct& table);

// The first record that is no link, on the way through the first children of links.
std::int32_t ResolveCurveLink(std::int32_t entity, const V5ContainerStruct& table);
// The basic curve of an edge or a point on a curve.
inline std::int32_t GetEdgeCurveId(std::int32_t entity, const V5ContainerStruct& table) {
  return ResolveCurveLink(GetRecordFirstChild(entity, table), table);
}
// The parameter that a point on curves stores for one of them.
std::optional<SpanParameter> FindVertexCurveParameter(std::int32_t point, std::int32_t curve,
                                                      const V5ContainerStruct& table);

}  // namespace norvlumo
