// The geometry records that bodies of all kinds are made of. Each refers to those that follow it:
//
//   body > wire                                 > edge > edge curve > curve, or pcurves > surface
//        > shell                 > face > loop         > two vertices > their points > points on edge curves
//        > lump > volume > shell
//
// A loop also names the pcurve of each of its edges, and the surface. The decoders stand in
// norvlumo/reader/brep.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/records/curve_parameter.h"
#include "norvlumo/records/geometry_records.h"

namespace norvlumo {

inline constexpr std::uint8_t kPlainFlags = 0x03;
inline constexpr std::uint8_t kBodyFlags = 0x13;       // bodies, and what stands in front of them
inline constexpr std::uint8_t kUnboundedFlags = 0x83;  // edges and faces whose bounds are the model's

// Of points and lines.
inline constexpr ByRelease<std::uint8_t> kFreeGeometryFlags{{kR10, kBodyFlags}, {kR14, kPlainFlags}};

// ---- Edge curves and the points on them ----

// How the parameters of an edge curve's curves belong together.
enum class CurveLink : std::uint16_t {
  kNone = 0,           // there is one
  kSameParameter = 1,  // two pcurves that are one curve in space
  kShifted = 3,        // the same with a scale and a shift; two lines; a curve in space, and two pcurves
  kByPairs = 5  // other pcurves: by pairs of parameters, of which the first and the last are the limits
};
// One curve, as the surfaces at its sides see it; or a stretch of a curve in space.
struct EdgeCurveRecord {
  std::vector<std::uint32_t> curves;
  CurveLink link = CurveLink::kNone;
  std::array<KvWLimit, 2> limits = {};  // on the first curve, which are its own and rise, and on the others
  std::vector<KvWLimit> between = {};   // further pairs
  double gap = 0.0;                     // the greatest distance between the curves
  // Where the first curve itself starts and ends, if it is a line, an arc or a spline of a surface. From
  // V5R23 on limits are left out that are the same.
  KvWLimit ends = {};
};
void AppendEdgeCurve(GeometryRecords& records, std::uint32_t id, const EdgeCurveRecord& curve);

struct PointOnCurve {
  std::uint32_t curve;
  CurveParameter parameter;        // lines and arcs of a surface have no span
  CurveEnd end = CurveEnd::kNone;  // on lines, arcs and splines of a surface
};
// The first parameter is that on the edge curve.
void AppendPointOnEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                            const CurveParameter& parameter, std::span<const PointOnCurve> curves);

// ---- Cells ----

void AppendPointsOfVertex(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> points);
void AppendVertex(GeometryRecords& records, std::uint32_t id, std::uint32_t pointsOfVertex);

struct EdgeRecord {
  std::uint32_t curve;  // an edge curve
  std::array<std::uint32_t, 2> vertices;
  std::array<std::uint32_t, 2> points;  // on the curve
  bool isReversed = false;              // it runs against the curve
};
void AppendEdge(GeometryRecords& records, std::uint32_t id, const EdgeRecord& edge,
                std::uint8_t flags = kPlainFlags);

struct LoopRecord {
  struct Use {
    std::uint32_t pcurve, edge;
    bool firstSense = true, secondSense = true;  // of the edge and of the pcurve in the loop
    bool runsAlong = true;                       // the pcurve rises where the edge's curve does
  };
  std::uint32_t surface = 0;
  bool orientation = true;
  bool isOuter = true;
  std::vector<Use> uses = {};
};
void AppendLoop(GeometryRecords& records, std::uint32_t id, const LoopRecord& loop);

struct FaceRecord {
  std::uint32_t surface = 0;
  std::vector<std::uint32_t> loops = {};
  bool orientation = true;
};
void AppendFace(GeometryRecords& records, std::uint32_t id, const FaceRecord& face,
                std::uint8_t flags = kPlainFlags);

// What a shell is to the matter of its body.
enum class ShellKind { kOuter, kCavity, kSheet };
struct ShellRecord {
  std::vector<std::uint32_t> faces = {};
  std::vector<bool> orientations = {};
  ShellKind kind = ShellKind::kSheet;
};
void AppendShell(GeometryRecords& records, std::uint32_t id, const ShellRecord& shell);

void AppendVolume(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> shells);
void AppendLump(GeometryRecords& records, std::uint32_t id, std::uint32_t volume);
void AppendWire(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> edges);

// ---- Bodies ----

// Of a wire, shells or lumps. The box is least and greatest x, then y, then z.
void AppendBody(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> contents,
                const std::optional<std::array<float, 6>>& box = {});

// The body of a plane: a square around its origin. The sides run counter-clockwise, each from its vertex, and
// the two ends of an edge curve have the ids that follow its own.
struct SquareSheet {
  struct Side {
    std::uint32_t line, edgeCurve, edge, vertex, pointsOfVertex;
  };
  std::uint32_t body, shell, face, loop, surface;
  std::array<Side, 4> sides = {};
};
// All but the surface. The square is as large as the model.
void AppendSquareSheet(GeometryRecords& records, const SquareSheet& sheet);

}  // namespace norvlumo
