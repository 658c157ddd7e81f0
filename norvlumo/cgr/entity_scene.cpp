#include "norvlumo/cgr/entity_scene.h"

#include <algorithm>

#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// The children of a collection stand in this order.
enum class RecordClass { kMeshOrPoints, kWireOrAxes, kCurveSet, kEmpty };

RecordClass ClassOf(const CgrVisualRecord& record) {
  if (record.kind == CgrVisualRecord::kPoints || !record.body.faces.empty())
    return RecordClass::kMeshOrPoints;
  if (record.axisSystem || !record.body.wires.empty()) return RecordClass::kWireOrAxes;
  return record.body.polylines.empty() ? RecordClass::kEmpty : RecordClass::kCurveSet;
}

using VisualRecords = std::span<const CgrVisualRecord* const>;

std::size_t ShownCount(VisualRecords records) {
  return static_cast<std::size_t>(std::ranges::count_if(
      records, [](const auto* record) { return ClassOf(*record) != RecordClass::kEmpty; }));
}

void WriteRecord(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position,
                 const CurveCellsById& edges) {
  if (record.kind == CgrVisualRecord::kPoints) return WritePointRep(scene, record, position);
  if (!record.body.faces.empty()) return WriteSurfacicRep(scene, record);
  if (record.axisSystem) return WriteAxisRep(scene, record);
  if (!record.body.wires.empty()) return WriteWireRep(scene, record, position, edges);
  WriteCurveSetRep(scene, record);
}

void WriteRecords(SceneWriter& scene, VisualRecords records, const CurveCellsById& edges) {
  for (const RecordClass pass :
       {RecordClass::kMeshOrPoints, RecordClass::kWireOrAxes, RecordClass::kCurveSet}) {
    for (std::uint32_t i = 0; i < records.size(); ++i) {
      if (ClassOf(*records[i]) == pass) WriteRecord(scene, *records[i], i, edges);
    }
  }
}

void TakeMaterial(NodeHeader& header, const MaterialLook* look) {
  if (look == nullptr) return;
  header.material = &look->material;
  header.inheritance = look->inheritance;
}

// The root with the default planes; so many children are to follow.
void BeginScene(SceneWriter& scene, const CCatiaV5File& document, std::size_t childCount,
                const MaterialLook* material = nullptr) {
  NodeHeader header =
      GroupHeader(scene.release < kFirstCgrWithBlocks ? kGroupAttribute : kRootAttribute, kRootNodeId);
  header.sphere = document.boundingSphere;
  TakeMaterial(header, material);
  scene.Collection(header, childCount + (document.defaultPlanesOff ? 0 : kDefaultPlaneCount));
  if (!document.defaultPlanesOff) WriteDefaultPlanes(scene);
}

}  // namespace

void WriteBodyListRecords(SceneWriter& scene, const CCatiaV5File& document) {
  constexpr std::uint32_t kEmptyBodyId = 9;
  std::vector<const CgrVisualRecord*> records;
  for (const CgrVisualRecord& record : document.visualRecords) records.push_back(&record);
  const std::size_t count = ShownCount(records);
  const bool hasEmptyBody = scene.release > kR10;

  BeginScene(scene, document, (hasEmptyBody ? 1U : 0U) + (count > 0 ? 1U : 0U));
  if (hasEmptyBody) scene.Collection(GroupHeader(kGroupAttribute, kEmptyBodyId), 0);
  if (count > 0) scene.Collection(BodyGroupHeader(scene.release), count);
  WriteRecords(scene, records, {});
}

void WriteNodeTreeRecords(SceneWriter& scene, const CCatiaV5File& part, std::span<const FeatureNode> nodes,
                          const CurveCellsById& edges) {
  BeginScene(scene, part, nodes.front().childCount, nodes.front().material);
  for (const FeatureNode& node : nodes.subspan(1)) {
    NodeHeader header = BodyGroupHeader(scene.release);
    header.id = static_cast<std::uint32_t>(node.feature);
    TakeMaterial(header, node.material);
    if (scene.release > kR10)
      header.layer = node.layer ? static_cast<std::uint16_t>(*node.layer) : kNodeOnNoLayer;
    if (node.isInner) {
      header.layer = kLayerOfParent;
      header.role = NodeRole::kNone;
    }
    scene.Collection(header, ShownCount(node.records) + node.childCount);
    WriteRecords(scene, node.records, edges);
  }
}

}  // namespace norvlumo
