#include "tests/memory/part/looks.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

#include "norvlumo/reader.h"

namespace norvlumo::memory {
namespace {

std::optional<KvWColor> ColorOf(const SaidPart& part, const Feature& feature) {
  if (feature.looks.color) return feature.looks.color;
  return part.AskAbove(feature.body, [](const SaidBody& body) { return body.looks.color; });
}

std::optional<KvWColor> ColorOf(const SaidPart& part, const Feature& feature, const Cell& face) {
  if (face.color) return face.color;
  if (face.meshColor && part.IsShown(feature)) return face.meshColor;
  return ColorOf(part, feature);
}

int TransparencyOf(const Feature& feature, const Cell& face) {
  return face.transparency.value_or(feature.looks.transparency.value_or(0));
}

// The face of a box that was found at these points; else one about which nothing was said.
const Cell& CellOf(const Feature& feature, const std::vector<KvWVector>& points) {
  static const Cell kPlain;
  const int at = FindCell(feature.faces, points);
  return at < 0 ? kPlain : feature.faces[static_cast<std::size_t>(at)];
}

// Which of several materials wins is for V5 to say: only a feature that forces its own is asked about below
// bodies that have one. A material of mode 1 passes to nothing, and no geometry tells it.
void CompareMaterial(StoryTeller& story, const SaidPart& part, const Feature& feature, const SeenNode& node) {
  const auto* group = dynamic_cast<const CKvGroup*>(node.result);
  if (group == nullptr) return;
  const SaidBody* body = part.Find(feature.body);
  const std::optional<SaidMaterial>& own =
      feature.givesToBody ? body->looks.material : feature.looks.material;
  const int mode = own ? own->material.inheritanceMode : 0;
  const int above = feature.givesToBody ? body->parent : feature.body;
  const bool hasOther =
      part.AskAbove(above, [](const SaidBody& other) { return other.looks.material.has_value(); });
  if (mode == 1 || (hasOther && mode != 2)) return;

  std::unique_ptr<CKvMaterialFeature> material;
  group->GetMaterial(material);
  const std::string where = feature.Label();
  if (own) return Compare(story, where, *own, material.get(), part.materialDocument);
  std::string name = "none";
  if (material) material->GetLabel(name);
  story.Compare(feature.kind + ": a material that nobody gave it", where, "none", name);
}

// The tree knows the colour of the body outside the picture, too. A solid and a shown sheet look like one of
// their faces.
void CompareLooksInTree(StoryTeller& story, const SaidPart& part, const Feature& feature,
                        const SeenNode& node) {
  const std::string where = feature.Label(), kind = feature.kind + ": ", what = kind + "colour in the tree";
  const auto color = ColorOf(part, feature);
  if (color && node.faces.empty()) story.Compare(what, where, color, node.colorInTree);
  const auto isUncolored = [](const SeenFace& face) { return !face.color; };
  if (node.faces.empty() || (!feature.IsSolid() && !part.IsShown(feature))) return;
  story.Compare(kind + "transparency in the tree, which a face has", where, true,
                std::ranges::count(node.faces, node.transparencyInTree.value_or(0),
                                   [](const SeenFace& face) { return face.transparency.value_or(0); }) > 0);
  // A sheet that nobody has coloured may answer none.
  if (std::ranges::any_of(node.faces, isUncolored) || (!feature.IsSolid() && !node.colorInTree)) return;
  story.Compare(what + ", which a face has", where, true,
                std::ranges::count(node.faces, node.colorInTree, &SeenFace::color) > 0);
}

// A colour and a transparency are those of its meshes: points and lines have others.
void CompareCloud(StoryTeller& story, const Feature& feature, const CKvCloudBody& cloud) {
  const Looks& looks = feature.looks;
  const std::string where = feature.Label();
  for (int i = 0; i < cloud.GetMemberCount(); ++i) {
    const std::unique_ptr<CKvEntity> member = cloud.GetMember(i);
    if (member == nullptr) continue;
    story.Compare("member of a cloud: shown", where, cloud.IsShown(), member->IsShown());
    if (dynamic_cast<const CKvCloudMesh*>(member.get()) == nullptr) continue;
    KvRgb color;
    bool isSet = false;
    std::int32_t transparency = -1;
    member->GetColor(color, isSet);
    member->GetTransparency(transparency);
    if (looks.color) story.Compare("mesh of a cloud: colour", where, *looks.color, color);
    if (looks.transparency)
      story.Compare("mesh of a cloud: transparency", where, *looks.transparency, transparency);
    if (looks.layer) story.Compare("mesh of a cloud: layer", where, *looks.layer, member->GetLayer());
  }
}

// A mesh of one face has none in the picture: its first vertex tells whose it is.
std::uint32_t TagOf(const CKvBodyTess& body, const FoundFeatures& features) {
  const float* vertex = body.GetVertex(0);
  if (body.GetId() != 0 || vertex == nullptr) return body.GetId();
  const auto found = std::ranges::find_if(features, [&](const auto& entry) {
    const auto& [feature, node] = entry;
    if (!feature->IsCloud() || node->points.empty()) return false;
    const KvWVector& first = node->points.front();
    return std::hypot(first.x - vertex[0], first.y - vertex[1], first.z - vertex[2]) < 0.01;
  });
  return found == features.end() ? 0 : static_cast<std::uint32_t>(found->second->result->GetTag());
}

}  // namespace

void CompareLooks(StoryTeller& story, const SaidPart& part, const Feature& feature, const SeenNode& node) {
  const std::string where = feature.Label(), kind = feature.kind + ": ";
  const Looks& looks = feature.looks;
  if (looks.layer && !feature.givesToBody) story.Compare(kind + "layer", where, *looks.layer, node.layer);
  if (feature.IsAxisSystem()) return;
  CompareLooksInTree(story, part, feature, node);
  // Outside the picture curves and planes do not know the colour of their body.
  const bool isInPicture = feature.isInPicture && part.IsShown(feature);
  const auto ownColor = looks.color || isInPicture ? ColorOf(part, feature) : std::nullopt;
  if (const auto& color = ownColor; color && node.faces.empty()) {
    story.Compare(kind + (looks.color ? "colour" : "colour of its body"), where, color, node.color);
  }
  const char* const source = isInPicture ? "" : " without a picture";
  for (const SeenFace& face : node.faces) {
    const Cell& said = CellOf(feature, face.points);
    const auto color = feature.kind == "plane" ? ownColor : ColorOf(part, feature, said);
    if (color) {
      const char* whose = said.color       ? "colour of a face"
                          : said.meshColor ? "colour of a face in its mesh"
                          : looks.color    ? "colour"
                                           : "colour of its body";
      story.Compare(kind + whose + source, where, color, face.color);
    }
    if (said.transparency || looks.transparency || isInPicture) {
      story.Compare(kind + (said.transparency ? "transparency of a face" : "transparency") + source, where,
                    TransparencyOf(feature, said), face.transparency);
    }
  }
  if (const auto* cloud = dynamic_cast<const CKvCloudBody*>(node.result))
    CompareCloud(story, feature, *cloud);
  if (const auto* group = dynamic_cast<const CKvGroup*>(node.result)) {
    LineStyle lines{}, edges{};
    group->GetLineType(lines[0]);
    group->GetLineThickness(lines[1]);
    group->GetEdgeLineType(edges[0]);
    group->GetEdgeLineThickness(edges[1]);
    if (looks.lines) story.Compare(kind + "lines", where, *looks.lines, lines);
    if (looks.edges) story.Compare(kind + "edges", where, *looks.edges, edges);
  }
  CompareMaterial(story, part, feature, node);
}

void CompareAxisSystems(StoryTeller& story, CKvPart& read, const FoundFeatures& features) {
  for (const auto& axis : read.GetAxes()) {
    Coordinates origin{};
    axis->GetOrigin(origin);
    const auto isIt = [&](const auto& found) { return found.first->id == PlaceOf(origin[0]); };
    const auto found = std::ranges::find_if(features, isIt);
    if (found == features.end()) continue;
    const std::string where = found->first->Label();
    const Looks& looks = found->first->looks;
    KvRgb color;
    bool isSet = false;
    LineStyle lines{};
    axis->GetColor(color, isSet);
    axis->GetLineType(lines[0]);
    axis->GetLineThickness(lines[1]);
    if (looks.color) story.Compare("axis system: colour", where, *looks.color, color);
    if (looks.lines) story.Compare("axis system: lines", where, *looks.lines, lines);
  }
}

void ComparePicture(StoryTeller& story, const SaidPart& part, CKvPart& read, const FoundFeatures& features) {
  CKvCgr* picture = nullptr;
  const bool hasPicture = read.GetCgr(picture) == 1 && picture != nullptr;
  if (!part.isVisualised) return;
  story.Compare("picture: one", "part", true, hasPicture);
  if (!hasPicture) return;
  std::multimap<std::uint32_t, const CKvBodyTess*> bodies;
  for (int i = 0; i < picture->GetBodyCount(); ++i)
    bodies.emplace(TagOf(*picture->GetBody(i), features), picture->GetBody(i));
  for (const auto& [feature, node] : features) {
    if (node->result == nullptr) continue;
    const std::string where = feature->Label(), kind = "picture: " + feature->kind + ": ";
    const auto [first, last] = bodies.equal_range(static_cast<std::uint32_t>(node->result->GetTag()));
    const auto count = std::distance(first, last);
    story.Compare(kind + "shown", where, feature->isInPicture && part.IsShown(*feature) ? 1 : 0, count);
    if (count != 1) continue;
    const CKvBodyTess& body = *first->second;
    if (feature->IsCloud()) {
      std::vector<KvWVector> points;
      for (int i = 0; i < body.GetPointCount(); ++i) {
        const float* at = body.GetPoint(i)->GetCoordinates();
        points.push_back({at[0], at[1], at[2]});
        story.Compare(kind + "colour of a point", where, ColorOf(part, *feature).value_or(kWhite),
                      body.GetPoint(i)->GetColor());
      }
      story.Compare(kind + "points", where, feature->cloud.shown, points);
    }
    if (feature->faces.empty()) continue;

    story.Compare(kind + "number of faces", where, feature->faces.size(), body.GetFaceCount());
    if (feature->looks.layer && !feature->givesToBody && part.release > 10) {
      std::vector<int> layers;
      body.GetLayers(layers);
      layers.resize(1, -1);
      story.Compare(kind + "layer", where, *feature->looks.layer, layers.front());
    }
    for (int i = 0; i < body.GetFaceCount(); ++i) {
      const CKvFaceTess& face = *body.GetFace(i);
      const auto seen = std::ranges::find(node->faces, face.GetId(), &SeenFace::tag);
      const bool isMesh = node->faces.empty();  // it has a picture, and no geometry
      if (seen == node->faces.end() && !isMesh) {
        story.Compare(kind + "id of a face", where, "one of its faces", face.GetId());
        continue;
      }
      const Cell& said =
          isMesh ? feature->faces[static_cast<std::size_t>(i)] : CellOf(*feature, seen->points);
      constexpr KvWColor kSolidColor{210, 210, 255}, kSheetColor{243, 254, 177}, kMeshColor{190, 155, 105};
      const auto color = ColorOf(part, *feature, said);
      story.Compare(kind + (color ? "colour" : "colour that nobody gave it"), where,
                    color.value_or(isMesh                     ? kMeshColor
                                   : feature->kind == "sheet" ? kSheetColor
                                                              : kSolidColor),
                    face.GetColor());
      story.Compare(kind + "transparency", where, TransparencyOf(*feature, said), face.GetTransparency());
    }
  }
}

}  // namespace norvlumo::memory
