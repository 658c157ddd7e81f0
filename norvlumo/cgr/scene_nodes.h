// The leaves of a scene graph. Each function adds one child to the collection at hand, unless it says
// otherwise; in a file of its own most entities get a collection around them.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "norvlumo/cgr/scene_writer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// The size on screen of planes and axis systems.
inline constexpr float kGlyphRadius = 11;

// ---- mesh_nodes.cpp ----

void WriteSurfacicRep(SceneWriter& scene, const CgrVisualRecord& record);
void WriteBodyRepNode(SceneWriter& scene, const CBodyCGR& body);
// The header of a body, after the collection that it gets in the new layout.
NodeHeader BeginEntityBody(SceneWriter& scene, const CBodyCGR& body);

// ---- wire_nodes.cpp ----

using CurveCellsById = std::map<std::uint32_t, CurveCells>;

// The position is that of the record among the document's; in a file of its own it makes the ids.
void WriteWireRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position,
                  const CurveCellsById& edges);
void WriteCurveSetRep(SceneWriter& scene, const CgrVisualRecord& record);
void WritePointRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position);
// The two children of a wire representation.
void WriteWireTessPoints(SceneWriter& scene, const KvWBoundingSphere& sphere,
                         std::span<const VisualPoint> points, const VisualColor& color);
void WriteWireTessPolylines(SceneWriter& scene, const KvWBoundingSphere& sphere,
                            std::span<const CgrPolyline> polylines, const VisualColor& color);
// Four bytes as hex text, with the line type and thickness of the record.
std::string LineAttributeOf(const CgrVisualRecord& record, std::string_view unstyled = kPlainLineAttribute);

// ---- plane_nodes.cpp ----

void WriteAxisRep(SceneWriter& scene, const CgrVisualRecord& record);
inline constexpr std::size_t kDefaultPlaneCount = 3;
// So many children.
void WriteDefaultPlanes(SceneWriter& scene);

// ---- What collections share ----

inline NodeHeader GroupHeader(std::string_view attribute, std::uint32_t id) {
  return {.attribute = attribute, .id = id, .layer = kNodeOnNoLayer, .role = NodeRole::kFeature};
}

inline constexpr std::uint32_t kRootNodeId = 2;

// Of a collection of bodies that stands for no feature.
inline NodeHeader BodyGroupHeader(Release release) {
  constexpr ByRelease<std::uint32_t> kId{{kR10, 0}, {kR11, 23}, {kR12, 15}};
  NodeHeader header = GroupHeader(release == kR10 ? kWireAttribute : kGroupAttribute, kId[release]);
  if (release < kFirstCgrWithBlocks) header.layer = kLayerOfParent;
  return header;
}

}  // namespace norvlumo
