// Colours, transparency and layers of the members of a cloud.
#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"
#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"

using namespace norvlumo;

namespace {

struct CloudColorRule {
  const char* property;
  const char* alternate;
  KvRgb standard;
  KvRgb ofResult;  // of a feature that is the result of another
};
constexpr CloudColorRule kOfCloudPoints{"PointVisuAttr", "VPPoint", {0, 255, 0}, {255, 255, 255}};
constexpr CloudColorRule kOfCloudLines{"EdgeVisuAttr", "VPEdge", {0, 255, 255}, {0, 0, 0}};
constexpr CloudColorRule kOfCloudMesh{"MeshVisuAttr1", "VPMesh", {190, 155, 105}, {176, 140, 185}};

const CKvSpecObject* FeatureOf(const CKvEntity& member) {
  return CKvSpecBlock::FindObject(member.Document().GetPartBlock(),
                                  static_cast<std::uint32_t>(member.GetCreatingFeatureId()));
}

// Null without a feature; else the colour has what its properties say.
const CKvSpecObject* TakeCloudFeatureColor(const CKvEntity& member, const char* property,
                                           const char* alternate, KvRgb& color) {
  const CKvSpecObject* feature = FeatureOf(member);
  if (feature != nullptr) {
    CKvSpecObject::FindInheritedColor(feature, CKvSpecObject::GetId(feature), property, color, alternate);
  }
  return feature;
}

// The tessellation knows a cloud by its feature.
std::optional<std::uint32_t> FindCloudColorWord(const CKvEntity& member) {
  CellGraphics* graphics = member.Document().GetCellGraphics();
  return graphics == nullptr ? std::nullopt : graphics->FindEntityColorWord(member.GetCreatingFeatureId());
}

std::int32_t FindCloudColor(const CKvEntity& member, bool areLoaded, const CloudColorRule& rule, KvRgb& color,
                            bool& isSet) {
  color = kMissingColor;
  isSet = false;
  if (!areLoaded) return 0;
  if (const auto own = GetCellAttributeColor(member.GetTag(), member.Table())) {
    color = {(*own)[0], (*own)[1], (*own)[2]};
    return isSet = true;
  }
  const CKvSpecObject* feature = TakeCloudFeatureColor(member, rule.property, rule.alternate, color);
  if (feature == nullptr) return 0;
  isSet = IsWholeColor(color);
  if (isSet) return 1;
  std::int32_t resultType = 0;
  if (CKvSpecObject::GetCatalogIndex(feature) == norvlumo::catalogs::kHybridShape)
    CKvSpecObject::GetIntAttribute(feature, "ResultType", resultType);
  color = resultType == 1 ? rule.ofResult : rule.standard;
  return 1;
}

std::int32_t FindCloudLayer(const CKvEntity& member) {
  if (member.GetParent() == nullptr || member.GetParent()->GetTag() < 0) return -1;
  const std::int32_t feature = member.GetCreatingFeatureId();
  return feature > 0 ? member.Document().GetEntityFeatures().GetFeatureLayer(feature) : 0;
}

}  // namespace

// Its own, or that of a set above it; else that of a face in the tessellation.
std::int32_t CKvCloudBody::GetColor(KvRgb& color, bool& isSet) const {
  isSet = AreGraphicsLoaded() && (TakeFeatureColor(Document(), GetCreatingFeatureId(), color, isSet) ||
                                  CKvSpecObject::FindMeshColor(FeatureOf(*this), color, true) ||
                                  TakeColorOfWord(FindCloudColorWord(*this), color));
  return isSet ? 1 : CKvEntity::GetColor(color, isSet);
}

std::int32_t CKvCloudEntries::GetVisuColor(KvRgb& color, bool& isSet) const {
  return FindCloudColor(*this, AreGraphicsLoaded(),
                        GetType() == record_type::kCloudOfPoints ? kOfCloudPoints : kOfCloudLines, color,
                        isSet);
}

std::int32_t CKvCloudMesh::GetVisuColor(KvRgb& color, bool& isSet) const {
  return FindCloudColor(*this, AreGraphicsLoaded(), kOfCloudMesh, color, isSet);
}

std::int32_t CKvCloudMesh::GetColor(KvRgb& color, bool& isSet) const {
  color = kOfCloudMesh.standard;
  isSet = false;
  if (!AreGraphicsLoaded()) return 0;
  const std::int32_t status = GetVisuColor(color, isSet);
  isSet = isSet || CKvSpecObject::FindMeshColor(FeatureOf(*this), color, true);
  return isSet ? 1 : status;
}

bool CKvCloudMesh::GetTransparency(std::int32_t& transparency) const {
  transparency = 0;
  if (!AreGraphicsLoaded()) return false;
  return TakeTransparencyOfWord(FindCloudColorWord(*this), transparency) ||
         CKvEntity::GetTransparency(transparency);
}

std::int32_t CKvCloudMesh::GetLayer() const { return FindCloudLayer(*this); }

std::int32_t CKvCloudPointSet::GetVisuColor(KvRgb& color, bool& isSet) const {
  color = kOfCloudPoints.standard;
  if (AreGraphicsLoaded()) TakeCloudFeatureColor(*this, "VPPoint", nullptr, color);
  return isSet = AreGraphicsLoaded() && IsWholeColor(color);
}

std::int32_t CKvCloudPointSet::GetColor(KvRgb& color, bool& isSet) const {
  color = kOfCloudMesh.standard;
  CellGraphics* graphics = AreGraphicsLoaded() ? Document().GetCellGraphics() : nullptr;
  if (graphics != nullptr) TakeColorOfWord(graphics->FindEntityColorWord(GetCreatingFeatureId()), color);
  return isSet = graphics != nullptr;
}

std::int32_t CKvCloudPointSet::GetLayer() const { return FindCloudLayer(*this); }
