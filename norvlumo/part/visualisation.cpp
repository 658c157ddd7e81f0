// The tessellation that a part holds of itself: a CGR with a collection for each body and entity that is
// shown.
#include <algorithm>
#include <map>
#include <vector>

#include "norvlumo/cgr/cgr_file.h"
#include "norvlumo/cgr/entity_scene.h"
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/geometry/shell_build.h"
#include "norvlumo/part/part_document.h"

namespace norvlumo {
namespace {

// Hosts name faces by their numbers; the file names them by their records.
void ApplyFaceStyles(CBodyCGR& body, const ShellBuild& build) {
  for (CBodyCGRFace& face : body.faces) {
    const auto found = build.visual.faceStyles.find(face.id);
    if (found == build.visual.faceStyles.end()) continue;
    const GraphicStyle& style = found->second;
    if (style.color) Paint(face.color, *style.color);
    if (style.opacity) face.color[0] = static_cast<std::uint8_t>(*style.opacity);
  }
}

// What a host calls the faces and edges of a cloud may be the id of a face elsewhere.
void ForgetIds(CBodyCGR& body) {
  for (CBodyCGRFace& face : body.faces) face.id = 0;
  for (CBodyCGREdge& edge : body.edges) edge.id = 0;
}

// A colour of the feature's own replaces those of its host's polylines, too.
void PaintRecord(CgrVisualRecord& record, const KvWColor& color, bool isOwn) {
  const auto paint = [&](auto& shown) {
    if (isOwn || !shown.hasColor) Paint(shown.color, color);
  };
  paint(record);
  if (record.axisSystem) Paint(record.axisSystem->color, color);
  std::ranges::for_each(record.body.polylines, paint);
  for (WireRepresentation& wire : record.body.wires) std::ranges::for_each(wire.polylines, paint);
  for (CBodyCGRFace& face : record.body.faces) {
    if (!face.hasColor) Paint(face.color, color);
  }
}

// What the triangles of a face say of it stays.
void ApplyStyle(CgrVisualRecord& record, const GraphicStyle& style, bool hasOwnColor) {
  if (style.color) PaintRecord(record, *style.color, hasOwnColor);
  for (CBodyCGRFace& face : record.body.faces) {
    if (face.color[0] == 255) face.color[0] = static_cast<std::uint8_t>(style.opacity.value_or(255));
  }
  record.lineType = style.lineType;
  record.lineThickness = style.lineThickness;
}

class RepresentationTree {
public:
  explicit RepresentationTree(CCatV5Part& part) : part_(part) {
    for (CgrVisualRecord& record : part.visualRecords) records_[record.feature].push_back(&record);
    for (const auto& [feature, graphic] : part.graphicRecords) {
      if (graphic.shown) children_[ShownUnder(graphic.parent)].push_back(&graphic);
    }
  }

  // Depth first. Colours pass down to what has none; what is hidden takes all below it along.
  std::vector<FeatureNode> Build() {
    nodes_.push_back({.material = MaterialOf(kPartRoot)});
    AddChildren(kPartRoot, {nullptr, 0, 1, {}});
    while (!waiting_.empty()) {
      const Waiting next = waiting_.back();
      waiting_.pop_back();
      AddNode(next);
    }
    return std::move(nodes_);
  }

private:
  struct Waiting {
    const BodyGraphicRecord* graphic;
    std::size_t parent;  // among the nodes
    int parentDepth;
    std::optional<KvWColor> color;
  };

  // Bodies have a collection always, entities only if the part was to be tessellated when they were made. A
  // hidden circle has none, and leaves its axis line to what holds both.
  int ShownUnder(int parent) const {
    const auto found = part_.graphicRecords.find(parent);
    if (found == part_.graphicRecords.end()) return kPartRoot;
    const bool isHiddenCircle = !found->second.shown && part_.FindBodyByRecordId(parent) < 0;
    return isHiddenCircle ? ShownUnder(found->second.parent) : parent;
  }

  // Before V5R20 a solid lies on the layer of what holds it, unless it stands in a set and has its own.
  std::optional<int> LayerOf(const BodyGraphicRecord& graphic) {
    const bool isSolid = std::ranges::any_of(records_[graphic.featureId], [](const CgrVisualRecord* record) {
      return record->body.isSolid && !record->body.faces.empty();
    });
    const Body* body = part_.bodies.Find(part_.FindBodyByRecordId(graphic.parent));
    const bool bearsLayer = graphic.layer && body != nullptr && !body->TakesSolids();
    return isSolid && !bearsLayer && part_.release < kR20 ? kLayerOfParent : graphic.layer;
  }

  const MaterialLook* MaterialOf(int feature) const {
    const auto found = part_.materialLooks.find(feature);
    return found == part_.materialLooks.end() ? nullptr : &found->second;
  }

  void AddChildren(int feature, Waiting place) {
    const auto found = children_.find(feature);
    if (found == children_.end()) return;
    for (auto child = found->second.rbegin(); child != found->second.rend(); ++child) {
      place.graphic = *child;
      waiting_.push_back(place);
    }
  }

  void AddNode(const Waiting& place) {
    const BodyGraphicRecord& graphic = *place.graphic;
    GraphicStyle style = graphic.style;
    const bool hasOwnColor = style.color.has_value();
    if (!hasOwnColor) style.color = place.color;

    const std::size_t node = nodes_.size();
    ++nodes_[place.parent].childCount;
    nodes_.push_back(
        {.feature = graphic.featureId, .layer = LayerOf(graphic), .material = MaterialOf(graphic.featureId)});
    for (CgrVisualRecord* record : records_[graphic.featureId]) {
      ApplyStyle(*record, style, hasOwnColor);
      record->isOfCloud ? ForgetIds(record->body) : ApplyFaceStyles(record->body, *part_.shellBuild);
      if (record->isOfCloud && !nodes_.back().isInner) {
        ++nodes_[node].childCount;
        nodes_.push_back({.isInner = true});
      }
      nodes_.back().records.push_back(record);
    }

    // What lies deeper than readers go stands beside its parent. One level is kept for the inside of clouds.
    const bool isDeepest = place.parentDepth + 2 >= kDeepestCollection;
    AddChildren(graphic.featureId, {nullptr, isDeepest ? place.parent : node,
                                    place.parentDepth + (isDeepest ? 0 : 1), style.color});
  }

  CCatV5Part& part_;
  std::map<int, std::vector<CgrVisualRecord*>> records_;           // by feature
  std::map<int, std::vector<const BodyGraphicRecord*>> children_;  // by parent
  std::vector<Waiting> waiting_;
  std::vector<FeatureNode> nodes_;
};

}  // namespace
}  // namespace norvlumo

// Without a tessellation the stream is empty.
void CCatV5Part::WriteVisualisationGroup() {
  const std::uint32_t start = output.Size();
  if (visualization || boundingSphere.radius >= 1e-12F) {
    const std::vector<norvlumo::FeatureNode> nodes = norvlumo::RepresentationTree(*this).Build();
    norvlumo::AppendCgr(
        *this, [&](norvlumo::SceneWriter& scene) { WriteNodeTreeRecords(scene, *this, nodes, curveCells); });
  }
  output.NoteStream("Cont_" + identity.Of(norvlumo::part_containers::kVisualisation).text, start);
  norvlumo::AppendFrame(*this, norvlumo::part_containers::kVisualisation);
}
