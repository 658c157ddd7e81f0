// The scene graph of a document in representation mode.
#include "norvlumo/cgr/cgr_document.h"
#include "norvlumo/cgr/representations.h"
#include "norvlumo/cgr/scene_nodes.h"

using norvlumo::NodeHeader;
using norvlumo::SceneWriter;

void CRep::Write(SceneWriter& scene) {
  if (nodeId_) return scene.Reference(*nodeId_);
  if (isInstanced_) nodeId_ = scene.Share();
  WriteNode(scene);
}

NodeHeader CRepCollectionInside::WithLooks(NodeHeader header, bool isOldLayout) const {
  constexpr std::uint32_t kGivesColor = 0x404, kGivesTransparency = 0x1000;
  header.material = material_.get();
  header.sphere = sphere_.value_or(KvWBoundingSphere());
  if (hasColor_ || hasTransparency_) {
    header.properties = (hasColor_ ? kGivesColor : 0) | (hasTransparency_ ? kGivesTransparency : 0);
    header.attribute = hasTransparency_ ? "800504FF" : "000504FF";
    header.color = color_;
    header.flags[1] = isOldLayout ? 0 : 1;
  }
  return header;
}

void CRepCollectionInside::WriteNode(SceneWriter& scene) {
  NodeHeader header = norvlumo::BodyGroupHeader(scene.release);
  header.attribute = scene.IsOldLayout() ? norvlumo::kGroupAttribute : norvlumo::kRootAttribute;
  scene.Collection(WithLooks(header, scene.IsOldLayout()), children_.size(), matrix_);
  for (CRep* child : children_) child->Write(scene);
}

void CRepCollectionInside::WriteAsRoot(SceneWriter& scene) {
  NodeHeader header = norvlumo::GroupHeader(
      scene.IsOldLayout() && sphere_ ? norvlumo::kRootAttribute : norvlumo::kGroupAttribute,
      norvlumo::kRootNodeId);
  header.layer = norvlumo::kLayerOfParent;
  const std::size_t planes = document_.defaultPlanesOff ? 0 : norvlumo::kDefaultPlaneCount;
  scene.Collection(WithLooks(header, scene.IsOldLayout()), planes + children_.size(), matrix_);
  if (planes != 0) WriteDefaultPlanes(scene);
  for (CRep* child : children_) child->Write(scene);
}

void norvlumo::BodyRepresentation::WriteNode(SceneWriter& scene) { WriteBodyRepNode(scene, body_); }

void KvWWireTessInside::WriteNode(SceneWriter& scene) {
  scene.Collection(norvlumo::BodyGroupHeader(scene.release),
                   (points_.empty() ? 0U : 1U) + (polylines_.empty() ? 0U : 1U));
  if (!points_.empty()) WriteWireTessPoints(scene, sphere_, points_, color_);
  if (!polylines_.empty()) WriteWireTessPolylines(scene, sphere_, polylines_, color_);
}
