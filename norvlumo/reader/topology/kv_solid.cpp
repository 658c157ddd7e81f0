#include "norvlumo/reader/topology/kv_solid.h"

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/naming/mf_brp_block.h"

using namespace norvlumo;

std::int32_t CKvBody::Traverse() {
  if (AreFeaturesLoaded() && GetParent() != nullptr) SetName(GetParent()->GetName());
  return WalkMembers(*this, {WalkRule::Level::kBeforeEnter, true, WalkRule::Status::kOfLastMember},
                     GetSkinCount(), [&](std::int32_t index) { return GetSkin(index); });
}

std::int32_t CKvBody::GetSkinCount() const { return GetEntityChildCount(GetId(), Table()); }

std::unique_ptr<CKvSkin> CKvBody::GetSkin(std::int32_t index) const {
  return Adopt(NewMemberOfChild<CKvSkin>(*this, index));
}

Members<CKvSkin> CKvBody::GetSkins() const {
  return MakeAllMembers(*this, GetSkinCount(), &CKvBody::GetSkin);
}

std::int32_t CKvBody::GetGraphicFeatureId() const {
  if (!AreGraphicsLoaded()) return -1;
  return Document().GetCellNaming().FindCreatingFeatureId(GetGrandParentTag(GetId(), Table()));
}

std::int32_t CKvBody::GetColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = kPresetSolidColor;
  const std::int32_t feature = GetGraphicFeatureId();
  if (feature < 1) return 0;
  const std::int32_t status = Document().GetEntityFeatures().GetColor(GraphicOwner::kBody, feature, color);
  isSet = IsWholeColor(color);
  return status != -1;
}

bool CKvBody::GetTransparency(std::int32_t& transparency) const {
  transparency = 0;
  const std::int32_t feature = GetGraphicFeatureId();
  return feature >= 1 &&
         Document().GetEntityFeatures().GetTransparency(GraphicOwner::kBody, feature, transparency) != -1;
}

std::int32_t CKvSolid::Traverse() {
  return WalkMembers(*this, {.level = WalkRule::Level::kAfterEnter}, GetBodyCount(),
                     [&](std::int32_t index) { return GetBody(index); });
}

std::int32_t CKvSolid::GetBodyCount() const { return GetEntityChildCount(GetId(), Table()); }

std::unique_ptr<CKvBody> CKvSolid::GetBody(std::int32_t index) const {
  return Adopt(NewMemberOfChild<CKvBody>(*this, index));
}

Members<CKvBody> CKvSolid::GetBodies() const {
  return MakeAllMembers(*this, GetBodyCount(), &CKvSolid::GetBody);
}

std::int32_t CKvSolid::GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const {
  identifier = Document().GetEntityFeatures().BuildPersistentId(GetTag());
  return identifier != nullptr;
}
