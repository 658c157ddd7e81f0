#include "norvlumo/reader/topology/kv_group.h"

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/core/base/kv_callback.h"
#include "norvlumo/reader/topology/kv_composite_curve.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/kv_solid.h"

using namespace norvlumo;

namespace {

std::unique_ptr<CKvEntity> NewGroupMember(std::int32_t cell, const CKvGroup& group) {
  const V5ContainerStruct& table = group.Table();
  switch (GetEntityTypeCode(cell, table)) {
    case record_type::kWire:
      return std::make_unique<CKvCompositeCurve>(cell, &group);
    case record_type::kShell:
      return std::make_unique<CKvSkin>(cell, &group);
    case record_type::kLump:
      return std::make_unique<CKvSolid>(cell, &group);
    case record_type::kVertexSet:
      if (GetEntityChildCount(cell, table) > 1) return std::make_unique<CKvCloud>(cell, &group);
      return NewPoint(GetRecordFirstGrandchild(GetRecordFirstChild(cell, table), table), nullptr, &group);
    default:
      return nullptr;
  }
}

// What a solid looks like when no face of its outer skin has the colour of the volume: the first face tells.
// One that nobody has coloured ends the search, for the hidden solids of a long history are slow to ask.
std::optional<KvRgb> FindColorOfFaces(const CKvBody& volume, const KvRgb& ofVolume) {
  const auto skin = volume.GetSkin(0);
  std::optional<KvRgb> first;
  bool isColored = true;
  for (std::int32_t i = 0; skin != nullptr && i < skin->GetFaceCount() && isColored; ++i) {
    const auto face = skin->GetFace(i);
    KvRgb color;
    if (face == nullptr || face->GetColor(color, isColored) != 1 || !IsWholeColor(color)) continue;
    if (color == ofVolume) return std::nullopt;
    if (!first) first = color;
  }
  return first;
}

// For as long as a walk takes, a document without a callback has one.
class WalkCallback {
public:
  explicit WalkCallback(EntityContext* document) : document_(document) {
    if (document == nullptr) return;
    if (CKvCallback* installed = document->GetCallback()) {
      installed->Reset();
    } else {
      document->SetCallback(&own_.emplace());
    }
  }
  ~WalkCallback() {
    if (own_) document_->SetCallback(nullptr);
  }
  WalkCallback(const WalkCallback&) = delete;
  WalkCallback& operator=(const WalkCallback&) = delete;

private:
  EntityContext* document_;
  std::optional<CKvCallback> own_;
};

}  // namespace

std::int32_t CKvGroup::Traverse() {
  const WalkCallback callback(GetContext());
  const std::optional<std::string> name = GetDisplayName(false, 0);
  return WalkMembers(*this, {.level = WalkRule::Level::kAfterEnter, .countsVisits = true}, GetMemberCount(),
                     [&](std::int32_t index) {
                       auto member = GetMember(index);
                       if (member && name) member->SetName(name->c_str());
                       return member;
                     });
}

std::int32_t CKvGroup::GetMemberCount() const { return GetEntityChildCount(GetId(), Table()); }

std::unique_ptr<CKvEntity> CKvGroup::GetMember(std::int32_t index) const {
  return Adopt(NewGroupMember(GetEntityChildId(GetId(), index, Table()), *this));
}

std::int32_t CKvGroup::GetColor(KvRgb& color, bool& isSet) const {
  const auto member = NewGroupMember(GetEntityChildId(GetId(), 0, Table()), *this);
  const auto* solid = dynamic_cast<const CKvSolid*>(member.get());
  const auto volume = solid == nullptr ? nullptr : solid->GetBody(0);
  const CKvEntity* colored = volume != nullptr ? volume.get() : member.get();
  const bool isFound = (colored != nullptr && colored->GetColor(color, isSet) == 1 && isSet) ||
                       CKvEntity::GetColor(color, isSet) == 1;
  const auto ofFaces = volume == nullptr ? std::nullopt : FindColorOfFaces(*volume, color);
  if (!ofFaces) return isFound;
  color = *ofFaces;
  isSet = true;
  return 1;
}

Members<CKvEntity> CKvGroup::GetMembers() const {
  return MakeAllMembers(*this, GetMemberCount(), &CKvGroup::GetMember);
}

std::vector<UnsupportedMember> CKvGroup::GetMemberTypes() const {
  if (GetType() != entity_type::kPointGroup) return {};
  return ListUnsupportedMembers(*this, [&](std::int32_t set) -> std::optional<std::int32_t> {
    const std::int32_t vertex = GetRecordFirstChild(set, Table());
    if (GetEntityChildCount(set, Table()) != 1 || GetVertexPointType(vertex, Table()) != kNotFound) return {};
    return GetEntityTypeCode(GetRecordFirstGrandchild(vertex, Table()), Table());
  });
}

std::int32_t CKvGroup::GetPointCount() const { return GetBodyPointCount(GetId(), Table()); }

std::span<const std::array<float, 6>> CKvGroup::GetPoints() const { return GetBodyPoints(GetId(), Table()); }

std::unique_ptr<CKvGroup> NewGroup(std::int32_t body, EntityContext& document) {
  switch (ClassifyEntityChildren(body, document.GetRecord())) {
    case entity_type::kPointGroup:
      return std::make_unique<CKvPointGroup>(body, &document);
    case entity_type::kCurveGroup:
      return std::make_unique<CKvCurveGroup>(body, &document);
    case entity_type::kSurfaceGroup:
      return std::make_unique<CKvSurfaceGroup>(body, &document);
    case entity_type::kSolidGroup:
      return std::make_unique<CKvSolidGroup>(body, &document);
    case entity_type::kCompoundGroup:
      return std::make_unique<CKvCompoundGroup>(body, &document);
    default:
      return nullptr;
  }
}
