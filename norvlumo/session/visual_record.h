// How an entity looks in a tessellation: in a CGR document, or in the one that a part can hold of itself.
// Each point, curve, axis system and tessellated body adds one record; the CGR writer writes them when the
// document is closed.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/api/values/geometry.h"

struct KvWCGRMaterial;

namespace norvlumo {

// Tessellations are in single precision.
using VisualPoint = std::array<float, 3>;
inline VisualPoint ToFloats(const KvWVector& vector) {
  return {static_cast<float>(vector.x), static_cast<float>(vector.y), static_cast<float>(vector.z)};
}

// Opacity, blue, green, red.
using VisualColor = std::array<std::uint8_t, 4>;
inline constexpr VisualColor kVisualWhite{255, 255, 255, 255};
inline constexpr VisualColor kVisualYellow{255, 0, 255, 255};
// The opacity stays.
constexpr void Paint(VisualColor& visual, const KvWColor& color) {
  visual = {visual[0], static_cast<std::uint8_t>(color.b), static_cast<std::uint8_t>(color.g),
            static_cast<std::uint8_t>(color.r)};
}

}  // namespace norvlumo

struct CgrPolyline {
  norvlumo::VisualColor color = norvlumo::kVisualYellow;
  std::vector<norvlumo::VisualPoint> points = {};  // at least one
  std::uint32_t elementId = 0;                     // the geometry record that it shows
  bool isInfiniteLine = false;                     // has no end points
  bool isAxisLine = false;
};

namespace norvlumo {

struct WireRepresentation {
  std::vector<CgrPolyline> polylines = {};
};

// The layouts of a mesh; see cgr/mesh_encoder.h.
enum class MeshForm { kOld, kGrouped, kSingleFace };

}  // namespace norvlumo

// Of faces and edges only what may change until the document is closed is kept. The rest is encoded already.
struct CBodyCGRFace {
  std::uint32_t id = 0;
  norvlumo::VisualColor color = {};
  bool hasColor = false;  // of its own; else it takes that of its body
  bool isPlanar = false;
  bool hasTriangles = false;
  // Centre and half size of the box, centre and radius of the sphere.
  std::optional<std::array<float, 10>> bounds = {};
  std::uint32_t encodedSize = 0;
};

struct CBodyCGREdge {
  std::uint32_t id = 0;
  std::uint32_t encodedSize = 0;
};

// A mesh, or a wire, or a set of curves.
struct CBodyCGR {
  KvWBoundingSphere boundingSphere{.radius = 0.0F};
  std::uint32_t elementId = 0;
  std::shared_ptr<const KvWCGRMaterial> material;

  // Vertices, faces and edges follow each other in the document's mesh stream.
  norvlumo::MeshForm form = norvlumo::MeshForm::kGrouped;
  std::uint32_t encodedOffset = 0;
  std::uint32_t encodedVerticesSize = 0;
  bool hasVertices = false;
  std::vector<CBodyCGRFace> faces;
  std::vector<CBodyCGREdge> edges;

  std::vector<norvlumo::WireRepresentation> wires;
  std::vector<CgrPolyline> polylines;  // of full circles and ellipses, composite curves, sheets without faces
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
