// The answers of every entity that has none of its own: first the tessellation's, then the feature's.
#include "norvlumo/reader/brep/entity_graphics.h"

#include "norvlumo/reader/brep/entity_table.h"

namespace norvlumo {
namespace {

// The tessellation knows a skin by its group, and a wire perhaps by its first edge.
std::optional<std::uint32_t> FindOwnColorWord(const CKvEntity& entity, CellGraphics& graphics) {
  std::int32_t key = entity.GetTag();
  std::int32_t ownerKey = entity.GetRootOwner().GetTag();
  if (entity.GetType() == entity_type::kSkin) key = std::exchange(ownerKey, entity.GetCreatingFeatureId());
  if (const auto word = graphics.FindCellColorWord(key, ownerKey)) return word;
  const auto edges = GetEntityChildren(entity.GetId(), entity.Table());
  if (entity.GetType() != entity_type::kCompositeCurve || edges.empty()) return std::nullopt;
  return graphics.FindCellColorWord(GetEntityTag(edges.front(), entity.Table()), ownerKey);
}

GraphicOwner GraphicOwnerOf(const CKvEntity& entity) {
  if (entity.GetParent() == nullptr && entity.Document().ShouldUseCgrGeometry()) {
    if (entity.GetType() == entity_type::kSolidGroup) return GraphicOwner::kSolidGroup;
    if (entity.GetType() == entity_type::kSurfaceGroup) return GraphicOwner::kSurfaceGroup;
  }
  return GraphicOwner::kFeature;
}

void TakeDefaultColor(const DefaultColors& defaults, std::int32_t groupType, KvRgb& color) {
  if (groupType < entity_type::kPointGroup || groupType > entity_type::kSolidGroup) return;
  const KvRgb byGroup[] = {defaults.point, defaults.curve, defaults.surface, defaults.solid};
  color = byGroup[groupType - entity_type::kPointGroup];
}

std::int32_t LineKindOf(std::int32_t groupType) {
  constexpr std::int32_t kByGroup[] = {3, 2, 1, 0, 4};
  return entity_type::IsGroup(groupType) ? kByGroup[groupType - entity_type::kPointGroup] : 0;
}

}  // namespace
}  // namespace norvlumo

std::int32_t CKvEntity::GetColor(KvRgb& color, bool& isSet) const {
  using namespace norvlumo;
  isSet = false;
  color = kPresetSurfaceColor;
  if (!AreGraphicsLoaded()) return 0;
  if (CellGraphics* graphics = Document().GetCellGraphics()) {
    isSet = TakeColorOfWord(FindOwnColorWord(*this, *graphics), color) ||
            (graphics->GetCellColor(GetTag(), color, 1) && IsWholeColor(color));
    if (isSet) return 1;
  }
  const std::int32_t feature = GetCreatingFeatureId();
  if (feature < 1) return 0;
  EntityFeatures& features = Document().GetEntityFeatures();
  bool isFound = features.GetColor(GraphicOwnerOf(*this), feature, color) == 1;
  if (!isFound && Table().release >= kFirstWithDefaultColors) {
    TakeDefaultColor(features.GetDefaultColors(), GetRootOwner().GetType(), color);
    isFound = true;
  }
  isSet = IsWholeColor(color);
  return isFound;
}

bool CKvEntity::GetTransparency(std::int32_t& transparency) const {
  using namespace norvlumo;
  transparency = 0;
  if (!AreGraphicsLoaded()) return false;
  if (CellGraphics* graphics = Document().GetCellGraphics()) {
    if (TakeTransparencyOfWord(FindOwnColorWord(*this, *graphics), transparency)) return true;
  }
  const std::int32_t feature = GetCreatingFeatureId();
  return feature >= 1 &&
         Document().GetEntityFeatures().GetTransparency(GraphicOwnerOf(*this), feature, transparency) == 1;
}

// An error that the document keeps counts as an answer, with the value unset.
bool CKvEntity::GetLineValue(LineValue which, bool isEdge, std::int32_t& value) const {
  value = -1;
  const std::int32_t feature = AreFeaturesLoaded() ? GetCreatingFeatureId() : -1;
  if (feature < 1) return false;
  EntityFeatures& features = Document().GetEntityFeatures();
  const std::int32_t root = GetRootOwner().GetType();
  return (root == norvlumo::entity_type::kSolidGroup
              ? features.GetSolidGroupLineValue(which, isEdge, feature, value)
              : features.GetFeatureLineValue(which, isEdge, norvlumo::LineKindOf(root), feature, value)) != 0;
}

std::int32_t CKvEntity::GetLayer() const {
  const std::int32_t feature = GetCreatingFeatureId();
  if (feature < 1) return -1;
  EntityFeatures& features = Document().GetEntityFeatures();
  return GetRootOwner().GetType() == norvlumo::entity_type::kSolidGroup
             ? features.GetSolidGroupLayer(feature)
             : features.GetFeatureGlobalLayer(feature);
}
