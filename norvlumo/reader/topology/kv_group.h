// A group is one body record of a part, the result of one feature: its members are points, wires, skins or
// solids. A part keeps a group for many steps of its history; IsShown tells those that make up the model, and
// planes: sheets with a face whose HasBoundedDomain is false.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/members.h"

class NORVLUMO_API CKvGroup : public CKvEntity {
public:
  static constexpr std::int32_t kFeaturesNotLoaded = -1000;

  CKvGroup(std::int32_t id, EntityContext* context, const CKvEntity* owner = nullptr,
           const CKvObject* linked = nullptr)
      : CKvEntity(id, context, owner), linked_(linked) {}

  // A callback that is installed is reset first. 0 when it asks to stop.
  std::int32_t Traverse() override;
  // 1 or 0.
  std::int32_t IsShown() const override;
  // That of its first member, of a solid that of its first volume; where none is set, that of its feature. A
  // solid whose outer faces all have other colours has that of the first, and so has a shown sheet:
  // CKvFace::GetColor tells them. The transparency is found in the same way.
  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  bool GetTransparency(std::int32_t& transparency) const override;
  // Of its feature: 1 active, 0 not; -1 without the features.
  std::int32_t ComputeActivity() const;

  std::int32_t GetMemberCount() const;
  // A point or a CKvCloud, a CKvCompositeCurve, a CKvSkin or a CKvSolid. Null outside the count, and for a
  // cell of another kind.
  std::unique_ptr<CKvEntity> GetMember(std::int32_t index) const;
  Members<CKvEntity> GetMembers() const;
  // Of a group of points, the members that are neither point nor cloud.
  std::vector<UnsupportedMember> GetMemberTypes() const;

  // A shown solid has one "point", other groups mostly none: a box around the body as x min, x max, y min, y
  // max, z min, z max. On each side it leaves at least 0.1 mm, and around curved faces at times much more.
  // They stay the document's.
  std::int32_t GetPointCount() const;
  std::span<const std::array<float, 6>> GetPoints() const;
  bool HasPoints() const { return GetPointCount() >= 1; }

  // Whether its feature can stand for itself. Mode 1 leaves out what an operation has used up, mode 2 that in
  // sets that are not ordered, too. What V5 shows, IsShown alone tells. -1 for a damaged document.
  std::int32_t IsResultElementInMode(std::int32_t mode) const;
  std::int32_t IsResultElement() const { return IsResultElementInMode(0); }
  // Its feature is a sketch.
  bool IsBody() const;
  // Of a sketch 1 when another feature uses it, else 0; -1 for all others.
  std::int32_t GetCurrentFeatureIndex() const;
  std::optional<std::string> GetFeatureName() const override;
  // Of a solid it is, as a rule, that of its body. 1 with one, else 0 or kFeaturesNotLoaded.
  std::int32_t GetFeatureId(std::int32_t& id) const;
  // The parameters that its feature lists, of a solid then those of its body: 1 when there is a list, with
  // null when none is named.
  std::int32_t GetFeatureList(std::unique_ptr<CKvObjectCollection>& parameters) const;
  bool HasMaterial() const;
  std::int32_t GetMaterial(std::unique_ptr<CKvMaterialFeature>& material) const;  // 0 with one, else -1
  bool HasMassProperties() const { return GetMassPropertyCount() > 0; }
  std::int32_t GetMassPropertyCount() const;
  // Answers as IsResultElement does; 0 without the property.
  std::int32_t GetMassProperty(std::int32_t index, std::unique_ptr<CKvMassProperty>& property) const;

  // The maker's; the group only keeps it.
  const CKvObject* GetLinkedObject() const { return linked_; }
  void SetLinkedObject(const CKvObject* linked) { linked_ = linked; }

private:
  std::int32_t GetMemberActivity() const override { return ComputeActivity(); }
  std::uint32_t GetOwnFeatureId() const;
  CKvSpecObject* FindOwnFeature() const;

  const CKvObject* linked_;
};

class NORVLUMO_API CKvPointGroup final : public CKvGroup {
public:
  using CKvGroup::CKvGroup;
  std::int32_t GetType() const override { return norvlumo::entity_type::kPointGroup; }
};

class NORVLUMO_API CKvCurveGroup final : public CKvGroup {
public:
  using CKvGroup::CKvGroup;
  std::int32_t GetType() const override { return norvlumo::entity_type::kCurveGroup; }
};

class NORVLUMO_API CKvSurfaceGroup final : public CKvGroup {
public:
  using CKvGroup::CKvGroup;
  std::int32_t GetType() const override { return norvlumo::entity_type::kSurfaceGroup; }
};

class NORVLUMO_API CKvSolidGroup final : public CKvGroup {
public:
  using CKvGroup::CKvGroup;
  std::int32_t GetType() const override { return norvlumo::entity_type::kSolidGroup; }
};

// Of members of several kinds.
class NORVLUMO_API CKvCompoundGroup final : public CKvGroup {
public:
  using CKvGroup::CKvGroup;
  std::int32_t GetType() const override { return norvlumo::entity_type::kCompoundGroup; }
};

// A member of two vertices or more. No visitor hears of it.
class NORVLUMO_API CKvCloud final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;
  std::int32_t GetType() const override { return norvlumo::entity_type::kCloud; }
  std::int32_t Traverse() override { return 1; }
};

// The group of one of the record's bodies, of the class that its cells tell. Null for an empty body.
NORVLUMO_API std::unique_ptr<CKvGroup> NewGroup(std::int32_t body, EntityContext& document);
