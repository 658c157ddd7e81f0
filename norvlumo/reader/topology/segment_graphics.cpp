// The colours, names and identifiers of segments.
#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/topology/kv_curve_segment.h"
#include "norvlumo/reader/topology/report_features.h"

using namespace norvlumo;

namespace {

// False for an edge outside a group of surfaces or solids.
bool TakeDefaultEdgeColor(const CKvEntity& segment, KvRgb& color) {
  const DefaultColors defaults = segment.Document().GetEntityFeatures().GetDefaultColors();
  bool isTaken = false;
  color = {};
  for (const CKvEntity* owner = &segment; owner != nullptr; owner = owner->GetParent()) {
    const bool isSolid = IsOfType(owner, entity_type::kSolidGroup);
    if (!isSolid && !IsOfType(owner, entity_type::kSurfaceGroup)) continue;
    color = isSolid ? defaults.solidEdge : defaults.surfaceEdge;
    isTaken = true;
  }
  return isTaken;
}

}  // namespace

std::int32_t CKvCurveSegment::GetColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = kPresetSurfaceColor;
  if (!AreGraphicsLoaded()) return 0;
  const bool hasDefaults = Table().release >= kFirstWithDefaultColors;
  if (IsInLoop()) {
    isSet = hasDefaults && TakeDefaultEdgeColor(*this, color);
    return 0;
  }
  EntityContext& document = Document();
  const std::int32_t rootTag = GetRootOwner().GetTag();
  if (document.ShouldUseCgrGeometry()) {
    color = document.GetCellNaming().GetFeatureColor(rootTag, VisualKind::kLine);
    isSet = IsWholeColor(color);
    return 1;
  }
  if (CellGraphics* graphics = document.GetCellGraphics()) {
    isSet = TakeColorOfWord(graphics->FindCellColorWord(GetTag(), rootTag), color) ||
            (graphics->GetCellColor(GetTag(), color, 1) && IsWholeColor(color));
    if (isSet) return 1;
  }
  const std::int32_t feature = GetCreatingFeatureId();
  const std::int32_t status = TakeFeatureColor(document, feature, color, isSet);
  if (feature < 1 || color != kMissingColor || !hasDefaults) return status;
  color = document.GetEntityFeatures().GetDefaultColors().curve;
  return 1;
}

std::int32_t CKvCurveSegment::GetVisuColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = kPresetWhite;
  const std::int32_t feature = AreGraphicsLoaded() && !IsInLoop() ? GetCreatingFeatureId() : 0;
  if (feature == 0) return 0;
  if (CKvSpecBlock::FindObject(Document().GetPartBlock(), static_cast<std::uint32_t>(feature)) != nullptr) {
    const char* property = IsOfType(GetParent(), entity_type::kCompositeCurve) ? "VPLine" : nullptr;
    Document().GetEntityFeatures().FindColorOfFeature(feature, property, color);
  }
  isSet = IsWholeColor(color);
  return isSet;
}

std::int32_t CKvCurveSegment::GetLayer() const { return IsInLoop() ? -1 : CKvEntity::GetLayer(); }

std::int32_t CKvCurveSegment::GetReportFeatureId() const {
  CellNaming& naming = Document().GetCellNaming();
  const auto node = HasReportFeatures(*this) ? naming.FindReportNode(GetTag()) : std::nullopt;
  if (!node) return 0;
  if (node->flagText) return FindReportFeature(*node->flagText, *this, kSetsOfEdges);
  if (node->firstChildFeature) return *node->firstChildFeature;
  for (const auto& other : naming.FindDuplicateReportNodes(GetTag(), GetRootOwner().GetTag())) {
    const std::int32_t feature = other.flagText ? FindReportFeature(*other.flagText, *this, kSetsOfEdges) : 0;
    if (feature != 0) return feature;
  }
  return 0;
}

std::optional<std::string> CKvCurveSegment::GetName() const {
  const std::int32_t feature = GetReportFeatureId();
  return feature != 0 ? Document().GetEntityFeatures().GetFeaturePathName(feature) : GetFeatureName();
}

std::optional<std::int32_t> CKvCurveSegment::RefuseIdentifier() const {
  if (!IsFreeEdge()) return 1;
  return Document().GetCellNaming().HasNode(*this) ? std::nullopt : std::optional(kWithoutNode);
}

std::int32_t CKvCurveSegment::GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const {
  identifier = nullptr;
  const auto refusal = RefuseIdentifier();
  return refusal ? *refusal : CKvEntity::GetPersistentID(identifier);
}

std::int32_t CKvCurveSegment::GetCompressedPersistentID(
    std::unique_ptr<CKvCompressedPersistentID>& identifier) const {
  identifier = nullptr;
  const auto refusal = RefuseIdentifier();
  return refusal ? *refusal : CKvEntity::GetCompressedPersistentID(identifier);
}

std::int32_t CKvCurveSegment::GetPersistentNameSize(std::int32_t& size) const {
  size = 0;
  const auto refusal = RefuseIdentifier();
  return refusal ? *refusal : ResolvePersistentNameCell(size);
}
