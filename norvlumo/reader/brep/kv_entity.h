// The base of all that a part shows of its geometry: groups, solids, faces, loops, segments, points, curves,
// surfaces, axis systems. An entity is a light handle on one record of its document. Owners make their
// members on request and keep none:
//
//   const std::unique_ptr<CKvLoop> loop = skin->GetFace(0)->GetLoop(0);
//
// A member keeps its owner, so it may outlive the object that made it; after its document it can only be
// deleted. But an entity that a host constructs itself must outlive its members.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <new>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/kv_export_entity.h"
#include "norvlumo/reader/core/base/kv_object.h"

// The features above the one that made an entity, from its father upwards.
class NORVLUMO_API CKvScopeNameTree : public CKvObject {
public:
  explicit CKvScopeNameTree(std::vector<FeatureLevel> levels) : levels_(std::move(levels)) {}

  std::int32_t GetCount() const { return static_cast<std::int32_t>(levels_.size()); }
  const char* GetName(std::int32_t level) const;     // null outside the levels
  std::int32_t GetNumber(std::int32_t level) const;  // the feature's id; -1 outside the levels

private:
  std::vector<FeatureLevel> levels_;
};

class NORVLUMO_API CKvEntity : public CKvObject {
public:
  CKvEntity() = default;
  CKvEntity(std::int32_t id, const CKvEntity* owner) : CKvEntity(id, nullptr, owner) {}
  // The owner's document comes before the one given.
  CKvEntity(std::int32_t id, EntityContext* context, const CKvEntity* owner)
      : context_(owner != nullptr && owner->context_ != nullptr ? owner->context_ : context),
        owner_(owner),
        keptOwner_(Hold(owner)),
        id_(id) {}
  CKvEntity(const CKvEntity&) = delete;
  CKvEntity& operator=(const CKvEntity&) = delete;

  // One of entity_types.h.
  virtual std::int32_t GetType() const = 0;
  // Enters the visitor, walks the members and leaves the visitor. 1 to go on.
  virtual std::int32_t Traverse();

  // The index of the record in the entity table, and the number by which the rest of the document knows it.
  // An unchanged face can have another one after the next saving. norvlumo::kNotFound without a record.
  std::int32_t GetId() const { return id_; }
  std::int32_t GetTag() const;
  std::int32_t ReadTag(std::int32_t& tag) const { return tag = GetTag(), 1; }
  const CKvEntity* GetParent() const { return owner_; }
  // Gives the owner before. It is not kept; the first one still is.
  const CKvEntity* SetParent(const CKvEntity* owner) { return std::exchange(owner_, owner); }
  const CKvEntity* GetOwnerAbove(int steps) const;  // null where the owners end before
  const CKvEntity& GetRootOwner() const;

  // 1 shown, 0 hidden, -1 undetermined. Members take this and the activity (1 or 0) from their owner. But a
  // cell that a name leads to, say of a publication or a constraint, often lies in an earlier step of a
  // solid, which is hidden: the cell is shown as the body is that shows it in the end. Of a group
  // CKvGroup::ComputeActivity tells the activity.
  virtual std::int32_t IsShown() const { return shown_; }
  void SetShown(std::int32_t shown) { shown_ = shown; }
  std::int32_t GetActivity() const { return activity_; }
  void SetActivity(std::int32_t activity) { activity_ = activity; }

  // Made by the document's factory on first use; null without one. It is the entity's.
  CKvEntityVisitor* GetVisitor();
  void SetVisitor(std::unique_ptr<CKvEntityVisitor> visitor) { visitor_ = std::move(visitor); }

  // Names need the option loadFeatures. What lies in a skin or a wire has none. The first is "" then; of most
  // sketches it is that of their body, and GetFeatureName their own.
  const char* GetName() const;
  void SetName(const char* name);                             // null leaves it
  virtual std::optional<std::string> GetFeatureName() const;  // of a solid, that of its last operation
  std::optional<std::string> GetBodyName() const;             // under which a STEP file has the solid
  std::int32_t GetBodyLayer() const;                          // -1 without one
  std::unique_ptr<CKvScopeNameTree> GetScopeNameTree() const;
  // The id of the feature that made the root owner; below 1 without one.
  std::int32_t GetCreatingFeatureId() const;

  // Colours and transparency (0 opaque to 255) need the options loadFeatures and loadCgr, lines the first
  // alone. Components are 0 to 255, or -1 where unset. The answer is 1 or true when one was produced; isSet
  // tells whether all three components are set, as they are in a preset colour, too. What nobody has coloured
  // answers 0 or a preset colour, and hiding it can change which: who compares two states takes both for
  // none. CKvFace tells which colour a user sees, and KvColorSource who set that of a face.
  virtual std::int32_t GetColor(KvRgb& color, bool& isSet) const;
  virtual std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const { return GetColor(color, isSet); }
  virtual bool GetTransparency(std::int32_t& transparency) const;
  bool GetLineType(std::int32_t& type) const { return GetLineValue(LineValue::kType, false, type); }
  bool GetEdgeLineType(std::int32_t& type) const { return GetLineValue(LineValue::kType, true, type); }
  bool GetLineThickness(std::int32_t& thickness) const {
    return GetLineValue(LineValue::kThickness, false, thickness);
  }
  bool GetEdgeLineThickness(std::int32_t& thickness) const {
    return GetLineValue(LineValue::kThickness, true, thickness);
  }
  // Negative without one. A solid can lie on a layer by its body alone, which GetBodyLayer tells.
  virtual std::int32_t GetLayer() const;

  // The name of the cell, which outlasts most changes of the part: compare identifiers to find a face again.
  // 1 with an identifier.
  virtual std::int32_t GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const;
  virtual std::int32_t GetCompressedPersistentID(
      std::unique_ptr<CKvCompressedPersistentID>& identifier) const;
  // The number of codes in that identifier, and all of them in one list.
  std::int32_t ResolvePersistentNameCell(std::int32_t& value) const;
  bool ResolvePersistentNameCells(std::vector<std::int32_t>& cells) const;

  // Null for an entity without a document; the references then lead to an empty one.
  EntityContext* GetContext() const { return context_; }
  EntityContext& Document() const { return context_ != nullptr ? *context_ : EntityContext::None(); }
  const V5ContainerStruct& Table() const { return Document().GetRecord(); }

  // For the library, before it hands out an entity that others have as their owner: from here on its members
  // keep it.
  template <typename Entity>
  static std::unique_ptr<Entity> Held(std::unique_ptr<Entity> made) {
    if (made) made->holders_ = 1;
    return made;
  }
  // For a document that keeps it, before it has members: these needn't.
  void StayWithDocument() { holders_ = 0; }

#ifndef __clang_analyzer__  // which takes the memory for freed before it calls them
  // An entity that the library has made goes with its last member. Its visitor goes at once.
  [[gnu::always_inline]] static void operator delete(CKvEntity* entity, std::destroying_delete_t) {
    if (entity->holders_ == 0) return Destroy(entity);
    delete entity->visitor_.get();  // which may ask for itself
    entity->visitor_.release();
    LetGo(entity);
  }
  // Only a host's own class has an alignment of its own.
  [[gnu::always_inline]] static void operator delete(CKvEntity* entity, std::destroying_delete_t,
                                                     std::align_val_t alignment) {
    Destroy(entity, alignment);
  }
  // Of one whose constructor has thrown.
  [[gnu::always_inline]] static void operator delete(void* memory) { ::operator delete(memory); }
  [[gnu::always_inline]] static void operator delete(void* memory, std::align_val_t alignment) {
    ::operator delete(memory, alignment);
  }
  [[gnu::always_inline]] static void operator delete(void* memory, const std::nothrow_t&) {
    ::operator delete(memory);
  }
#endif

protected:
  virtual bool GetLineValue(LineValue which, bool isEdge, std::int32_t& value) const;
  // What an owner hands down to a member.
  virtual std::int32_t GetMemberActivity() const { return activity_; }
  template <typename Member>
  std::unique_ptr<Member> Adopt(std::unique_ptr<Member> member) const {
    if (member) {
      member->SetShown(IsShown());
      member->SetActivity(GetMemberActivity());
    }
    return Held(std::move(member));
  }

  void SetContext(EntityContext* context) { context_ = context; }
  bool AreFeaturesLoaded() const { return Table().options.loadFeatures != 0; }
  bool AreGraphicsLoaded() const { return AreFeaturesLoaded() && Table().options.loadCgr != 0; }
  // The feature that names the root owner, which for an axis system is that of its body.
  std::int32_t GetNamingFeatureId() const;
  std::optional<std::string> GetDisplayName(bool isBodyName, std::int32_t kind) const;

private:
  struct Holding {
    void operator()(const CKvEntity* entity) const { LetGo(entity); }
  };

  // Null for an entity that its host has made.
  static const CKvEntity* Hold(const CKvEntity* entity) {
    if (entity == nullptr || entity->holders_ == 0) return nullptr;
    ++entity->holders_;
    return entity;
  }
  static void LetGo(const CKvEntity* entity);
  template <typename... Alignment>
  [[gnu::always_inline]] static void Destroy(const CKvEntity* entity, Alignment... alignment) {
    void* const memory = const_cast<void*>(dynamic_cast<const void*>(entity));
    entity->~CKvEntity();
    ::operator delete(memory, alignment...);
  }

  EntityContext* context_ = nullptr;
  const CKvEntity* owner_ = nullptr;
  std::unique_ptr<const CKvEntity, Holding> keptOwner_;
  mutable std::atomic<std::uint32_t> holders_ = 0;  // the host and the members; 0 where the host has made it
  std::int32_t id_ = norvlumo::kNotFound;
  std::int32_t shown_ = -1;
  std::int32_t activity_ = 1;
  std::unique_ptr<CKvEntityVisitor> visitor_;
  norvlumo::SharedValue<const std::string> name_;
};

// The table of an entity that is made with these.
inline const V5ContainerStruct& TableOf(EntityContext* context, const CKvEntity* owner) {
  if (owner != nullptr && owner->GetContext() != nullptr) return owner->Table();
  return (context != nullptr ? *context : EntityContext::None()).GetRecord();
}

// Which of a feature and a candidate above it gives the feature its display name; null for neither.
const CKvSpecObject* SelectDisplayObject(const CKvSpecBlock* block, const CKvSpecObject* candidate,
                                         const CKvSpecObject* feature);
