// How an entity looks in a tessellation: in a CGR document, or in the one that a part can hold of itself.
// Each point, curve and axis system adds one record; the CGR writer writes them when the document is closed.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {
// Tessellations are in single precision.
inline std::array<float, 3> ToFloats(const KvWVector& vector) {
  return {static_cast<float>(vector.x), static_cast<float>(vector.y), static_cast<float>(vector.z)};
}
}  // namespace norvlumo

struct CgrPolyline {
  std::array<std::uint8_t, 4> color{255, 0, 255, 255};
  std::vector<std::array<float, 3>> points = {};
  std::uint32_t elementId = 0;  // the geometry record that it shows
  bool isInfiniteLine = false;
  bool isAxisLine = false;
};

namespace norvlumo {

struct WireRepresentation {
  std::uint8_t firstByte = 0;
  std::uint8_t secondByte = 1;
  std::array<std::uint8_t, 4> color{255, 0, 255, 255};
  float scale = 1.0F;
  KvWBoundingSphere boundingSphere = {};
  std::vector<CgrPolyline> polylines = {};
};

}  // namespace norvlumo

struct CBodyCGR {
  KvWBoundingSphere boundingSphere{.radius = 0.0F};
  std::uint32_t elementId = 0;
  std::vector<norvlumo::WireRepresentation> wires;
  std::vector<CgrPolyline> polylines;  // of full circles and ellipses, which are no wires
};

struct CgrAxisSystem {
  std::array<double, 12> frame{};  // origin and three directions
  std::uint32_t geometryId = 0;    // of the first of its cells
  bool isPlane = false;            // a datum plane: two directions, and the id of its surface
};

struct CgrVisualRecord {
  std::uint8_t kind = 1;  // 0 for a single point
  CBodyCGR body = {};
  std::array<std::uint8_t, 4> color{255, 0, 255, 255};
  std::uint8_t colorFlag = 1;
  std::array<float, 3> point{};
  std::uint32_t pointId = 0;  // geometry id of a single point
  std::optional<CgrAxisSystem> axisSystem = {};
  int feature = -1;      // object number of the entity's feature
  int bodyFeature = -1;  // and that of the body that holds it
  std::array<int, 2> lineAttributes{1, 1};
  int representationType = 268;
};
