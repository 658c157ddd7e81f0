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

// The member that tells what a group looks like.
struct FirstMember {
  explicit FirstMember(const CKvGroup& group)
      : member(NewGroupMember(GetEntityChildId(group.GetId(), 0, group.Table()), group)) {
    if (const auto* solid = dynamic_cast<const CKvSolid*>(member.get())) volume = solid->GetBody(0);
    if (volume != nullptr) {
      outerSkin = volume->GetSkin(0);
      seenSkin = outerSkin.get();
    } else if (const auto* sheet = dynamic_cast<const CKvSkin*>(member.get());
               sheet && group.IsShown() == 1) {
      seenSkin = sheet;
    }
  }

  // The first to be asked what the whole looks like.
  const CKvEntity* GetWhole() const { return volume != nullptr ? volume.get() : member.get(); }

  std::unique_ptr<CKvEntity> member;
  std::unique_ptr<CKvBody> volume;  // of a solid
  std::unique_ptr<CKvSkin> outerSkin;
  const CKvSkin* seenSkin = nullptr;
};

// When no face looks like the whole, the first face tells. The question may end the search.
template <typename Look, typename LookOf>
std::optional<Look> FindLookOfFaces(const CKvSkin* skin, const Look& ofWhole, LookOf lookOf) {
  std::optional<Look> first;
  bool goesOn = true;
  for (std::int32_t i = 0; skin != nullptr && i < skin->GetFaceCount() && goesOn; ++i) {
    const auto face = skin->GetFace(i);
    const std::optional<Look> look = face == nullptr ? std::nullopt : lookOf(*face, goesOn);
    if (look == ofWhole) return std::nullopt;
    if (!first) first = look;
  }
  return first;
}

// A face that nobody has coloured is the last, for the hidden solids of a long history are slow to ask.
std::optional<KvRgb> ColorOfFace(const CKvFace& face, bool& isColored) {
  KvRgb color;
  return face.GetColor(color, isColored) == 1 && IsWholeColor(color) ? std::optional(color) : std::nullopt;
}

std::optional<std::int32_t> TransparencyOfFace(const CKvFace& face, bool& /*goesOn*/) {
  std::int32_t transparency = 0;
  return face.GetTransparency(transparency) ? std::optional(transparency) : std::nullopt;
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
  const FirstMember first(*this);
  const CKvEntity* whole = first.GetWhole();
  const bool isFound = (whole != nullptr && whole->GetColor(color, isSet) == 1 && isSet) ||
                       CKvEntity::GetColor(color, isSet) == 1;
  const auto ofFaces = FindLookOfFaces(first.seenSkin, color, ColorOfFace);
  if (!ofFaces) return isFound;
  color = *ofFaces;
  isSet = true;
  return 1;
}

bool CKvGroup::GetTransparency(std::int32_t& transparency) const {
  const FirstMember first(*this);
  const CKvEntity* whole = first.GetWhole();
  // Opaque is also what nobody has made transparent.
  const bool isFound = (whole != nullptr && whole->GetTransparency(transparency) && transparency != 0) ||
                       CKvEntity::GetTransparency(transparency);
  const auto ofFaces = FindLookOfFaces(first.seenSkin, transparency, TransparencyOfFace);
  if (ofFaces) transparency = *ofFaces;
  return isFound || ofFaces;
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
  const auto make = [&]() -> std::unique_ptr<CKvGroup> {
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
  };
  return CKvEntity::Held(make());
}
