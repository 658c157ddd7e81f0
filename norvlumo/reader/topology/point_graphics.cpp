// The colours and names of points.
#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/report_features.h"

using namespace norvlumo;

namespace {

std::int32_t TagOfOwner(const CKvEntity& point) {
  return point.GetParent() != nullptr ? point.GetParent()->GetTag() : kNotFound;
}

}  // namespace

std::int32_t CKvPointEntity::GetColor(KvRgb& color, bool& isSet) const {
  constexpr std::int32_t kPointMode = 2;
  isSet = false;
  color = kPresetSurfaceColor;
  if (!AreGraphicsLoaded()) return 0;
  EntityContext& document = Document();
  const std::int32_t tag = TagOfOwner(*this);
  if (document.ShouldUseCgrGeometry()) {
    color = document.GetCellNaming().GetFeatureColor(tag, VisualKind::kPoint);
    isSet = IsWholeColor(color);
    return 1;
  }
  const std::int32_t feature = document.GetCellNaming().FindCreatingFeatureId(tag);
  if (CellGraphics* graphics = document.GetCellGraphics()) {
    isSet = TakeColorOfWord(graphics->FindCellColorWord(tag, feature), color) ||
            (graphics->GetCellColor(tag, color, kPointMode) && IsWholeColor(color));
    if (isSet) return 1;
  }
  if (TakeFeatureColor(document, feature, color, isSet) == 1) return 1;
  if (feature < 1 || GetType() != record_type::kPoint || Table().release < kFirstWithDefaultColors) return 0;
  color = document.GetEntityFeatures().GetDefaultColors().point;
  isSet = IsWholeColor(color);
  return 1;
}

std::int32_t CKvPointEntity::GetVisuColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = kPresetWhite;
  const std::int32_t feature =
      AreGraphicsLoaded() ? Document().GetCellNaming().FindCreatingFeatureId(TagOfOwner(*this)) : 0;
  if (feature == 0) return 0;
  const auto id = static_cast<std::uint32_t>(feature);
  KvRgb found = kMissingColor;
  CKvSpecObject::FindInheritedColor(CKvSpecBlock::FindObject(Document().GetPartBlock(), id), id, "VPPoint",
                                    found, nullptr);
  isSet = IsWholeColor(found);
  if (isSet) color = found;
  return isSet;
}

// The node is that of the nearest record above the point that has one: its vertex.
std::int32_t CKvPointOnSurface::FindReportFeatureId() const {
  constexpr int kMostReferences = 64;
  if (!HasReportFeatures(*this)) return 0;
  std::int32_t entity = GetId();
  for (int step = 0; step < kMostReferences && entity >= 0; ++step) {
    if (const auto node = Document().GetCellNaming().FindReportNode(GetEntityTag(entity, Table()))) {
      return node->flagText ? FindReportFeature(*node->flagText, *this, kSetsOfPoints)
                            : node->firstChildFeature.value_or(0);
    }
    entity = GetEntityReferenceIdAt(Table(), entity, 0);
  }
  return 0;
}

std::optional<std::string> CKvPointOnSurface::GetFeatureName() const {
  const std::int32_t feature = FindReportFeatureId();
  return feature != 0 ? Document().GetEntityFeatures().GetFeaturePathName(feature)
                      : CKvEntity::GetFeatureName();
}
