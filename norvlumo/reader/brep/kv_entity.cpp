#include "norvlumo/reader/brep/kv_entity.h"

#include <string_view>

#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/spec/spec_block.h"

namespace entity_type = norvlumo::entity_type;

const char* CKvScopeNameTree::GetName(std::int32_t level) const {
  const FeatureLevel* found = norvlumo::ElementAt(levels_, level);
  return found == nullptr ? nullptr : found->name.c_str();
}

std::int32_t CKvScopeNameTree::GetNumber(std::int32_t level) const {
  const FeatureLevel* found = norvlumo::ElementAt(levels_, level);
  return found == nullptr ? -1 : found->id;
}

void CKvEntity::LetGo(const CKvEntity* entity) {
  if (--entity->holders_ == 0) Destroy(entity);
}

std::int32_t CKvEntity::Traverse() {
  CKvEntityVisitor* visitor = GetVisitor();
  if (visitor == nullptr) return 1;
  const std::int32_t entered = visitor->Enter();
  const std::int32_t left = visitor->Leave();
  return entered != 1 ? entered : left;
}

std::int32_t CKvEntity::GetTag() const { return GetEntityTag(id_, Table()); }

const CKvEntity* CKvEntity::GetOwnerAbove(int steps) const {
  const CKvEntity* owner = this;
  for (; owner != nullptr && steps > 0; --steps) owner = owner->owner_;
  return owner;
}

const CKvEntity& CKvEntity::GetRootOwner() const {
  const CKvEntity* root = this;
  while (root->owner_ != nullptr) root = root->owner_;
  return *root;
}

CKvEntityVisitor* CKvEntity::GetVisitor() {
  CKvVisitorFactory* factory = Document().GetVisitorFactory();
  if (!visitor_ && factory != nullptr) {
    visitor_ = factory->CreateVisitor(GetType());
    if (visitor_) visitor_->SetEntity(this);
  }
  return visitor_.get();
}

std::int32_t CKvEntity::GetCreatingFeatureId() const {
  return Document().GetCellNaming().FindCreatingFeatureId(GetRootOwner().GetTag());
}

std::int32_t CKvEntity::GetNamingFeatureId() const {
  if (!AreFeaturesLoaded()) return -1;
  const CKvEntity& root = GetRootOwner();
  if (root.GetType() != entity_type::kAxis) return GetCreatingFeatureId();
  return Document().GetCellNaming().FindCreatingFeatureId(GetEntityChildTagOfType500(root.id_, Table()));
}

std::optional<std::string> CKvEntity::GetDisplayName(bool isBodyName, std::int32_t kind) const {
  for (const CKvEntity* entity = this; entity != nullptr; entity = entity->owner_) {
    const std::int32_t type = entity->GetType();
    if (type == entity_type::kSkin || type == entity_type::kCompositeCurve) return std::nullopt;
  }
  const std::int32_t feature = GetNamingFeatureId();
  if (feature < 1) return std::nullopt;
  const std::int32_t type = GetType();
  const std::int32_t mode = type == entity_type::kSolidGroup ? 1 : type == entity_type::kSurfaceGroup ? 2 : 0;
  return Document().GetEntityFeatures().GetFeatureDisplayName(feature, mode, isBodyName, kind);
}

const char* CKvEntity::GetName() const {
  const std::string* name = name_.get();
  if (name == nullptr) {
    if (auto found = GetDisplayName(false, 0))
      name = name_.Keep(std::make_unique<const std::string>(*std::move(found)));
  }
  return name ? name->c_str() : "";
}

void CKvEntity::SetName(const char* name) {
  if (name != nullptr) name_ = std::make_unique<const std::string>(name);
}

std::optional<std::string> CKvEntity::GetFeatureName() const { return GetDisplayName(true, 0); }

std::optional<std::string> CKvEntity::GetBodyName() const {
  const std::int32_t feature = GetNamingFeatureId();
  return feature < 1 ? std::nullopt : Document().GetEntityFeatures().GetOwningBodyName(feature);
}

std::int32_t CKvEntity::GetBodyLayer() const {
  const std::int32_t feature = GetCreatingFeatureId();
  std::int32_t layer = -1;
  bool isFound = false;
  if (feature < 1) return layer;
  CKvSpecObject::GetInheritedLayer(
      CKvSpecBlock::FindFeature(Document().GetPartBlock(), static_cast<std::uint32_t>(feature)), layer,
      isFound);
  return layer;
}

std::unique_ptr<CKvScopeNameTree> CKvEntity::GetScopeNameTree() const {
  const std::int32_t feature = AreFeaturesLoaded() ? GetCreatingFeatureId() : -1;
  if (feature < 1) return nullptr;
  return std::make_unique<CKvScopeNameTree>(Document().GetEntityFeatures().GetFeatureAncestors(feature));
}

std::int32_t CKvEntity::GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const {
  identifier = Document().GetCellNaming().NewPersistentID(*this);
  return identifier != nullptr;
}

std::int32_t CKvEntity::GetCompressedPersistentID(
    std::unique_ptr<CKvCompressedPersistentID>& identifier) const {
  identifier = Document().GetCellNaming().NewCompressedPersistentID(*this);
  return identifier != nullptr;
}

std::int32_t CKvEntity::ResolvePersistentNameCell(std::int32_t& value) const {
  value = Document().GetCellNaming().ResolveToCell(*this);
  return 1;
}

bool CKvEntity::ResolvePersistentNameCells(std::vector<std::int32_t>& cells) const {
  cells = Document().GetCellNaming().ResolveToCells(*this);
  return !cells.empty();
}

const CKvSpecObject* SelectDisplayObject(const CKvSpecBlock* block, const CKvSpecObject* candidate,
                                         const CKvSpecObject* feature) {
  using Object = CKvSpecObject;
  if (block == nullptr || feature == nullptr) return nullptr;
  const char* lateType = Object::GetLateTypeName(candidate);
  if (lateType == nullptr) {
    const Object* father = Object::GetFather(candidate);
    if (father == nullptr) return candidate;
    return Object::GetLateTypeName(father) == nullptr ? father : nullptr;
  }
  const std::string_view type = lateType;
  const std::int32_t catalog = Object::GetCatalogIndex(feature);
  const bool isSketched = catalog == norvlumo::catalogs::kSketchElements;
  if (type == "MechanicalTool") return isSketched ? feature : candidate;
  if (type == "HybridBody") {
    const bool isShape =
        catalog == norvlumo::catalogs::kHybridShape || catalog == norvlumo::catalogs::kStyling;
    return isShape || isSketched ? feature : candidate;
  }
  if (type != "Open_body") return nullptr;
  const char* name = Object::GetName(feature);
  return name != nullptr && std::string_view(name) == "Solid" ? Object::GetFather(feature) : feature;
}
