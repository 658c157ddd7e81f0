#include "norvlumo/reader/topology/kv_skin.h"

#include <cmath>

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/records/analytic_surface_records.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/core/spec/spec_block.h"

using namespace norvlumo;

std::int32_t CKvSkin::Traverse() {
  if (IsReferencePlanesSkin()) {
    CKvEntityVisitor* visitor = GetVisitor();
    if (visitor == nullptr) return 1;
    const std::int32_t status = visitor->Enter();
    visitor->Leave();
    return status;
  }
  const std::int32_t count = GetFaceCount();
  const auto level = count > 0 ? WalkRule::Level::kBeforeEnter : WalkRule::Level::kNever;
  return WalkMembers(*this, {level, true, WalkRule::Status::kOfLastMember}, count,
                     [&](std::int32_t index) { return GetFace(index); });
}

std::int32_t CKvSkin::GetFaceCount() const { return GetEntityChildCount(GetId(), Table()); }

std::unique_ptr<CKvFace> CKvSkin::GetFace(std::int32_t index) const {
  auto face = Adopt(NewFace(GetEntityChildId(GetId(), index, Table()), nullptr, this));
  if (face) face->position_ = index;
  return face;
}

Members<CKvFace> CKvSkin::GetFaces() const {
  return MakeAllMembers(*this, GetFaceCount(), &CKvSkin::GetFace);
}

std::vector<UnsupportedMember> CKvSkin::GetUnsupportedFaces() const {
  return ListUnsupportedMembers(*this, [&](std::int32_t face) {
    const std::int32_t type = GetFirstChildType(face, Table());
    return record_type::SurfaceTypeOf(type) != kNotFound ? std::nullopt : std::optional(std::max(type, -1));
  });
}

std::int32_t CKvSkin::IsFaceReversedAt(std::int32_t position) const {
  const std::optional<bool> isReversed = GetShellFaceReversed(GetId(), position, Table());
  return isReversed ? *isReversed : -1;
}

std::int32_t CKvSkin::IsFaceReversed(std::int32_t face) const {
  return IsFaceReversedAt(FindFaceOfShell(GetId(), face, Table()));
}

std::vector<std::int32_t> CKvSkin::GetFaceReversedFlags() const {
  std::vector<std::int32_t> flags;
  for (std::int32_t i = 0; i < GetFaceCount(); ++i) flags.push_back(IsFaceReversedAt(i));
  return flags;
}

bool CKvSkin::IsSkinCodeUnset() const {
  const auto* data = GetEntityData<ShellRecordStruct>(GetId(), Table());
  return data != nullptr && data->code == -1;
}

// Without the features, three faces that reach far enough are taken for them.
bool CKvSkin::IsReferencePlanesSkin() const {
  constexpr double kUnboundedReach = 99999.99999;
  if (!IsOfType(GetParent(), entity_type::kSurfaceGroup) || GetFaceCount() != 3) return false;
  const std::int32_t id = Document().GetCellNaming().FindCreatingFeatureId(GetParent()->GetTag());
  const CKvSpecObject* feature =
      CKvSpecBlock::FindFeature(Document().GetPartBlock(), static_cast<std::uint32_t>(id));
  if (CKvSpecObject::GetCatalogIndex(feature) == spec_type::kAxisSystem.catalog) return true;
  bool hasFace = false;
  for (const auto& face : GetFaces()) {
    if (!face) continue;
    UvBox box;
    if (face->GetUVBox(box) != 1 || std::min(std::abs(box.uMax), std::abs(box.vMax)) < kUnboundedReach)
      return false;
    hasFace = true;
  }
  return hasFace;
}

std::optional<CKvSkin::Frame> CKvSkin::GetReferenceFrame() const {
  const auto plane = [&](std::int32_t face) {
    return GetEntityData<PlaneData>(GetRecordFirstChild(GetEntityChildId(GetId(), face, Table()), Table()),
                                    Table());
  };
  const PlaneData* xy = plane(0);
  const PlaneData* yz = plane(1);
  if (xy == nullptr || yz == nullptr || !IsReferencePlanesSkin()) return std::nullopt;
  return Frame{xy->origin, {xy->uDirection, xy->vDirection, yz->vDirection}};
}
