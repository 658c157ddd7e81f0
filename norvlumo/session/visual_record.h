// How an entity looks in a tessellation: in a CGR document, or in the one that a part can hold of itself.
// Each point, curve, axis system and tessellated body adds one record; the CGR writer writes them when the
// document is closed.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/session/bounds.h"

struct KvWCGRMaterial;

namespace norvlumo {

inline VisualPoint ToFloats(const KvWVector& vector) {
  return {static_cast<float>(vector.x), static_cast<float>(vector.y), static_cast<float>(vector.z)};
}

// Opacity, blue, green, red.
using VisualColor = std::array<std::uint8_t, 4>;
inline constexpr VisualColor kVisualWhite{255, 255, 255, 255};
inline constexpr VisualColor kVisualBlack{255, 0, 0, 0};
inline constexpr VisualColor kVisualYellow{255, 0, 255, 255};
// The opacity stays.
constexpr void Paint(VisualColor& visual, const KvWColor& color) {
  visual = {visual[0], static_cast<std::uint8_t>(color.b), static_cast<std::uint8_t>(color.g),
            static_cast<std::uint8_t>(color.r)};
}

// What a face or an edge is exactly, for who measures it. The values are in the order of their record.
struct ExactShape {
  enum Kind : char {
    kUnknown = 0,
    kPlane = '2',
    // Of a direction they are x and y. Its z has the sign of the size that follows.
    kCylinder,  // a point on the axis, its direction, the radius
    kCone,      // the apex, the direction in which it opens, half the angle
    kSphere,    // the centre and the radius
    kLine,
    kCircle,  // the centre and the radius
    kTorus    // the centre, the direction of the axis, both radii
  };

  Kind kind = kUnknown;
  std::array<float, 7> values = {};
};

}  // namespace norvlumo

struct CgrPolyline {
  norvlumo::VisualColor color = norvlumo::kVisualYellow;
  std::vector<norvlumo::VisualPoint> points = {};  // at least one
  norvlumo::ExactShape shape = {};                 // two points are a line, if nothing else
  std::uint32_t elementId = 0;                     // the geometry record that it shows
  bool isInfiniteLine = false;                     // has no end points
  bool isAxisLine = false;
  bool hasColor = false;  // of its host's
};

namespace norvlumo {

struct WireRepresentation {
  std::vector<CgrPolyline> polylines = {};
};

// The edge of a curve, and the vertices at its start and end.
struct CurveCells {
  std::uint32_t edge = 0;
  std::array<std::uint32_t, 2> vertices = {};
};

// The layouts of a mesh; see cgr/mesh_encoder.h.
enum class MeshForm { kOld, kGrouped, kSingleFace };

// How the faces at an edge meet. These are the numbers of the groups in which bodies list their edges.
enum class EdgeKind : std::uint8_t { kBorder = 0, kSharp = 1, kSmooth = 2, kFree = 8 };

}  // namespace norvlumo

// Of faces and edges only what may change until the document is closed is kept. The rest is encoded already.
struct CBodyCGRFace {
  std::uint32_t id = 0;
  norvlumo::VisualColor color = {};
  bool hasColor = false;    // of its own; else it takes that of its body
  bool isReversed = false;  // in its shell
  norvlumo::ExactShape shape = {};
  // Centre and half size of the box, centre and radius of the sphere.
  std::array<float, 10> bounds = {};
  std::uint32_t encodedSize = 0;
};

struct CBodyCGREdge {
  std::uint32_t id = 0;
  norvlumo::EdgeKind kind = norvlumo::EdgeKind::kFree;
  std::array<std::uint32_t, 2> faces = {};  // their places; a border has one, a free edge none
  norvlumo::ExactShape shape = {};
  std::uint32_t encodedSize = 0;
};

struct CBodyCGRVertex {
  std::uint32_t id = 0;
  norvlumo::VisualPoint point = {};
};

// A mesh, or a wire, or a set of curves.
struct CBodyCGR {
  KvWBoundingSphere boundingSphere = {};
  norvlumo::PointBounds extent = {};
  std::uint32_t elementId = 0;
  bool isSolid = true;
  std::shared_ptr<const KvWCGRMaterial> material = {};

  // Vertices, faces and edges follow each other in the document's mesh stream.
  norvlumo::MeshForm form = norvlumo::MeshForm::kGrouped;
  std::uint32_t encodedOffset = 0;
  std::uint32_t encodedVerticesSize = 0;
  bool hasVertices = false;
  std::vector<CBodyCGRFace> faces = {};
  std::vector<CBodyCGREdge> edges = {};  // by their kind
  std::vector<CBodyCGRVertex> vertices = {};

  std::vector<norvlumo::WireRepresentation> wires = {};
  std::vector<CgrPolyline> polylines =
      {};  // of full circles and ellipses, composite curves, sheets without faces
};

struct CgrAxisSystem {
  std::array<double, 12> frame{};  // origin and three directions
  std::uint32_t geometryId = 0;    // of its first face; the other ids count from it
  bool isPlane = false;            // a datum plane: two directions, and the id of its surface
  norvlumo::VisualColor color = norvlumo::kVisualWhite;
};

struct CgrVisualRecord {
  static constexpr std::uint8_t kPoints = 0, kOther = 1;
  static constexpr int kCompositeCurve = 47;

  std::uint8_t kind = kOther;
  CBodyCGR body = {};
  norvlumo::VisualColor color = norvlumo::kVisualYellow;  // of points
  bool hasColor = false;                                  // of their host's
  norvlumo::VisualPoint point{};
  std::uint32_t pointId = 0;                            // geometry id of the point, or of the cloud
  std::vector<norvlumo::VisualPoint> cloudPoints = {};  // in place of the single one
  std::optional<CgrAxisSystem> axisSystem = {};
  int feature = -1;  // object number of the entity's feature
  bool isOfCloud = false;
  std::optional<int> lineType = {};
  std::optional<int> lineThickness = {};
  int representationType = 268;
};
