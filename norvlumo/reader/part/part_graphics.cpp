// The graphic properties of a part's features. How they are inherited is the spec objects' matter.
#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"

using namespace norvlumo::features;

namespace {

constexpr KvRgb kNoColor{-1, -1, -1};

// What a query answers without the part's features, and without the one asked for.
struct Absent {
  std::int32_t block;
  std::int32_t feature;
};
constexpr Absent kFailsAlways{-1, -1};
constexpr Absent kFailsWithBlock{0, -1};
constexpr Absent kNeverFails{0, 0};

template <typename Query>
std::int32_t AskFeature(CKvPartInside& part, std::int32_t id, Absent absent, Query query) {
  if (part.Features().HasStoredError()) return -static_cast<std::int32_t>(part.GetError());
  if (part.GetPartBlock() == nullptr) return absent.block;
  const Feature* feature = part.Features().FindFeature(id);
  return feature == nullptr ? absent.feature : query(feature);
}

std::int32_t LayerOf(const Feature* feature, void (*query)(const Feature*, std::int32_t&)) {
  std::int32_t layer = -1;
  query(feature, layer);
  return layer;
}

}  // namespace

bool CKvPart::GetTransparency(std::int32_t& transparency) const {
  transparency = 0;
  const Feature* root = Inside().Features().GetRoot();
  return root != nullptr && Feature::GetTransparency(root, transparency) == 1;
}

std::int32_t CKvPart::GetFeatureColor(std::int32_t id, KvRgb& color) const {
  color = kNoColor;
  return AskFeature(Inside(), id, kFailsAlways, [&](const Feature* feature) {
    return CatalogOf(feature) == kAxisSystems ? Feature::GetLineColorRecord(feature, color)
                                              : Feature::GetColor(feature, color);
  });
}

std::int32_t CKvPart::GetFeaturePropertyColor(std::int32_t id, KvRgb& color) const {
  color = Inside().ShouldUseCgrGeometry() ? kNoColor : DefaultColors().surface;
  return AskFeature(Inside(), id, kFailsAlways,
                    [&](const Feature* feature) { return Feature::GetPointLineMeshColor(feature, color); });
}

std::int32_t CKvPart::GetEntityColor(std::int32_t id, KvRgb& color) const {
  color = DefaultColors().solid;
  return AskFeature(Inside(), id, kFailsWithBlock, [&](const Feature* feature) {
    bool isFound = false;
    Feature::GetInheritedMeshColor(feature, color, isFound);
    return 1;
  });
}

std::int32_t CKvPart::GetBodyColor(std::int32_t id, KvRgb& color) const {
  color = DefaultColors().solid;
  return AskFeature(Inside(), id, kFailsWithBlock, [&](const Feature* feature) {
    bool isFound = false;
    Feature::GetBodyMeshColor(feature, color, isFound);
    if (!isFound && Table().release >= norvlumo::kFirstWithDefaultColors)
      color = Inside().GetEntityFeatures().GetDefaultColors().solid;
    return 1;
  });
}

std::int32_t CKvPart::GetFeatureLayer(std::int32_t id) const {
  return AskFeature(Inside(), id, kFailsWithBlock, [](const Feature* feature) {
    if (CatalogOf(feature) == kAxisSystems) return LayerOf(feature, Feature::GetFirstGlobalLayer);
    const bool hasOwn =
        CatalogOf(feature) == kCloudEditor || EqualTexts(Feature::GetLateTypeName(feature), "GSMAxisToAxis");
    return LayerOf(feature, hasOwn ? Feature::GetLayerChecked : Feature::GetBodyLayer);
  });
}

std::int32_t CKvPart::GetFeatureGlobalLayer(std::int32_t id) const {
  return AskFeature(Inside(), id, kFailsAlways,
                    [](const Feature* feature) { return LayerOf(feature, Feature::GetLayer); });
}

std::int32_t CKvPart::GetBodyLayer(std::int32_t id) const {
  return AskFeature(Inside(), id, kFailsWithBlock,
                    [](const Feature* feature) { return LayerOf(feature, Feature::GetBodyLayer); });
}

std::int32_t CKvPart::GetFeatureLineThickness(bool isEdge, std::int32_t kind, std::int32_t id,
                                              std::int32_t& thickness) const {
  thickness = -1;
  return AskFeature(Inside(), id, kNeverFails, [&](const Feature* feature) {
    return Feature::ResolveLineThickness(feature, isEdge, kind, thickness);
  });
}

std::int32_t CKvPart::GetFeatureLineType(bool isEdge, std::int32_t kind, std::int32_t id,
                                         std::int32_t& type) const {
  type = -1;
  return AskFeature(Inside(), id, kNeverFails, [&](const Feature* feature) {
    return Feature::ResolveLineType(feature, isEdge, kind, type);
  });
}

std::int32_t CKvPart::GetEntityLineThickness(bool isEdge, std::int32_t id, std::int32_t& thickness) const {
  thickness = -1;
  return AskFeature(Inside(), id, kNeverFails, [&](const Feature* feature) {
    return Feature::GetInheritedLineThickness(feature, isEdge, thickness);
  });
}

std::int32_t CKvPart::GetEntityLineType(bool isEdge, std::int32_t id, std::int32_t& type) const {
  type = -1;
  return AskFeature(Inside(), id, kNeverFails, [&](const Feature* feature) {
    return Feature::GetInheritedLineType(feature, isEdge, type);
  });
}

std::int32_t CKvPart::GetFeaturePropertyTransparency(std::int32_t id, std::int32_t& transparency) const {
  transparency = Inside().ShouldUseCgrGeometry() ? -1 : 0;
  return AskFeature(Inside(), id, kFailsAlways, [&](const Feature* feature) {
    return Feature::GetMeshOrGlobalTransparency(feature, transparency);
  });
}

std::int32_t CKvPart::GetFeatureListTransparency(std::int32_t id, std::int32_t& transparency) const {
  transparency = 0;
  return AskFeature(Inside(), id, kFailsAlways, [&](const Feature* feature) {
    return Feature::GetFeatureTransparency(feature, transparency);
  });
}

std::int32_t CKvPart::GetEntityTransparency(std::int32_t id, std::int32_t& transparency) const {
  transparency = 0;
  return AskFeature(Inside(), id, kFailsWithBlock, [&](const Feature* feature) {
    Feature::GetBodyTransparency(feature, transparency);
    return 1;
  });
}

std::int32_t CKvPart::GetBodyTransparency(std::int32_t id, std::int32_t& transparency) const {
  transparency = 0;
  return AskFeature(Inside(), id, kFailsWithBlock, [&](const Feature* feature) {
    Feature::GetInheritedTransparency(feature, transparency);
    return 1;
  });
}

std::array<std::uint8_t, 9> CKvPart::GetSurfaceDisplay(std::size_t record) const {
  const auto& [color, second, flags] = Inside().GetMfBrpBlock().GetDefaultDisplay().surfaces[record];
  return {color[0], color[1], color[2], second[0], second[1], second[2], flags[0], flags[1], flags[2]};
}

std::array<std::uint8_t, 5> CKvPart::GetDefaultDisplay4() const {
  const norvlumo::DefaultDisplay& display = Inside().GetMfBrpBlock().GetDefaultDisplay();
  const auto& color = display.lineColor;
  return {color[0], color[1], color[2], display.lineFlags[0], display.lineFlags[1]};
}

std::array<std::uint8_t, 4> CKvPart::GetDefaultDisplay5() const {
  const norvlumo::DefaultDisplay& display = Inside().GetMfBrpBlock().GetDefaultDisplay();
  const auto& color = display.pointColor;
  return {color[0], color[1], color[2], display.pointFlag};
}
