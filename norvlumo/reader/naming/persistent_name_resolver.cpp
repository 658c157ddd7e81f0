#include "norvlumo/reader/naming/persistent_name_resolver.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/part_naming.h"

using norvlumo::FoundCells;

// A product keeps a name as it was when the cell was picked. Since then the feature may have been deleted, or
// others may have followed it, with the cell still there.
CKvPersistentNameResolver::CKvPersistentNameResolver(std::string_view storedName, norvlumo::NamedPart& part,
                                                     bool isResultFeature, bool withVertices)
    : part_(&part) {
  norvlumo::PartNaming& naming = part.GetPartNaming();
  const norvlumo::StoredName name = norvlumo::ReadStoredName(storedName, naming.GetNames().Tree());
  if (name.tokens.size() < 3 || (!withVertices && name.tokens[1].letter == 'V')) return;

  const CKvSpecBlock* features = naming.GetBlock().GetSpecBlock();
  const CKvMfBrpScope* searched = nullptr;
  const auto findIn = [&](std::int32_t id) {
    const CKvMfBrpScope* scope = FindScopeOfResult(id);
    if (scope == nullptr || scope == std::exchange(searched, scope)) return false;
    const CKvSpecObject* feature = CKvSpecBlock::FindObject(features, static_cast<std::uint32_t>(id));
    found_ = norvlumo::CellFinder(naming.GetNames().NamesOf(*scope), naming.GetTopology(), name.hasReferences,
                                  scope->GetGuidTag())
                 .Find(name.tokens, feature, withVertices);
    return !found_.tags.empty();
  };
  if (isResultFeature && findIn(name.featureId)) return;
  const std::int32_t mapped = MapFeatureId(name.featureId);
  if (findIn(mapped < 1 ? name.featureId : mapped)) return;
  findIn(part.FindResultFeatureId(CKvSpecBlock::GetMainTool(features)));
}

const CKvMfBrpScope* CKvPersistentNameResolver::FindScopeOfResult(std::int32_t featureId) const {
  const CKvMfBrpBlock& block = part_->GetPartNaming().GetBlock();
  const std::int32_t body = featureId < 1 ? 0 : part_->FindBodyTagOfFeature(featureId);
  const CKvMfBrpScope* scope = block.FindScopeWithFeature(body);
  return scope != nullptr ? scope : block.GetScopeOfGuidTag(body, block.CountScopesOfGuidTag(body) - 1);
}

// Shapes, axis systems and sketches have their own cells; those of a solid feature are in the result of the
// outermost body that uses it.
std::int32_t CKvPersistentNameResolver::MapFeatureId(std::int32_t id) const {
  using namespace norvlumo::catalogs;
  const CKvSpecBlock* block = part_->GetPartNaming().GetBlock().GetSpecBlock();
  const auto find = [&](std::int32_t other) {
    return other < 1 ? nullptr : CKvSpecBlock::FindObject(block, static_cast<std::uint32_t>(other));
  };
  const auto isOf = [](const CKvSpecObject* object, std::initializer_list<std::int32_t> catalogs) {
    return std::ranges::count(catalogs, CKvSpecObject::GetCatalogIndex(object)) > 0;
  };

  const CKvSpecObject* feature = find(id);
  if (CKvSpecObject::GetFather(feature) == nullptr) return 0;
  if (isOf(feature, {kHybridShape, kAxisSystems, kSketches})) return id;
  if (isOf(feature, {kMechanicalModeler})) feature = CKvSpecObject::GetFather(feature);
  if (!isOf(feature, {kMechanicalModeler, kPartDesign, kAssemblyFeatures})) return 0;
  const std::int32_t body = CKvSpecObject::GetBodyId(feature);
  const CKvSpecObject* outermost = find(
      CKvSpecBlock::GetToolPathLength(block, body) > 0 ? CKvSpecBlock::GetToolPathId(block, body, 0) : body);
  return outermost == nullptr ? 0 : part_->FindResultFeatureId(outermost);
}

std::int32_t CKvPersistentNameResolver::GetResultTag(std::int32_t index) const {
  return norvlumo::ElementOr(found_.tags, index, 0);
}

CKvPersistentNameResolver::Result CKvPersistentNameResolver::GetResult(std::int32_t index) const {
  const std::int32_t tag = GetResultTag(index);
  if (tag < 1) return {};
  const auto canBe = [&](FoundCells::Kind kind) {
    return found_.kind == kind || found_.kind == FoundCells::kAny;
  };
  CKvEntity* cell = canBe(FoundCells::kFaces) ? part_->FindCellByFirstMap(tag) : nullptr;
  if (cell == nullptr && canBe(FoundCells::kEdges)) cell = part_->FindCellBySecondMap(tag);
  if (cell == nullptr && found_.kind == FoundCells::kAny) cell = part_->FindCompositeSegmentByTag(tag);
  if (cell != nullptr || !canBe(FoundCells::kVertices)) return {cell, nullptr};
  std::unique_ptr<CKvEntity> point = NewPointOfVertex(tag);
  cell = point.get();
  return {cell, std::move(point)};
}

// A vertex of faces is the end of one of their edges; any other is the first of its own points.
std::unique_ptr<CKvEntity> CKvPersistentNameResolver::NewPointOfVertex(std::int32_t tag) const {
  norvlumo::PartNaming& naming = part_->GetPartNaming();
  const V5ContainerStruct& record = naming.GetPart().GetRecord();
  const CKvEntity* end = found_.kind == FoundCells::kVertices ? part_->FindPointOnCurveByTag(tag) : nullptr;
  const std::int32_t points = GetEntityChildIdAt(record, naming.GetTopology().FindEntity(tag), 0);
  return part_->NewPointOfRecord(end != nullptr ? end->GetId() : GetEntityChildIdAt(record, points, 0));
}

void CKvPersistentNameResolver::NameScopeNodes(const CKvMfBrpScope* scope, bool withReferences) {
  if (scope != nullptr) namedScopes_.emplace_back(scope, withReferences);
}

std::int32_t CKvPersistentNameResolver::CollectMarkedNameTags(std::string_view text) {
  norvlumo::CellNames& names = part_->GetPartNaming().GetNames();
  const std::size_t room = kMostCollectedTags - collectedTags_.size();
  std::multimap<std::string, std::int32_t> marked;
  for (const auto& [scope, withReferences] : namedScopes_) {
    for (const CKvMfBrpNode* node : scope->GetNodes()) {
      std::string name = names.GenerateNodeText(node, withReferences);
      if (name.find('*') == name.npos || name.find(text) == name.npos) continue;
      marked.emplace(std::move(name), node->GetGuidTag());
      if (marked.size() > room) marked.erase(std::prev(marked.end()));
    }
  }
  for (const auto& [name, tag] : marked) collectedTags_.push_back(tag);
  return static_cast<std::int32_t>(collectedTags_.size());
}

CKvEntity* CKvPersistentNameResolver::GetCollectedCell(std::int32_t index) const {
  const std::int32_t tag = norvlumo::ElementOr(collectedTags_, index, 0);
  return tag == 0 ? nullptr : part_->FindCellByFirstMap(tag);
}

std::string CKvPersistentNameResolver::GetNameOfTag(const CKvMfBrpScope& scope, std::int32_t tag) const {
  norvlumo::CellNames& names = part_->GetPartNaming().GetNames();
  const CKvMfBrpNode* node = tag < 1 ? nullptr : scope.FindFirstNodeByGuidTag(tag);
  return node == nullptr ? "" : names.GenerateNodeText(node, false);
}

std::int32_t CKvPersistentNameResolver::CountNodesNamed(const CKvMfBrpScope& scope,
                                                        std::string_view name) const {
  norvlumo::CellNames& names = part_->GetPartNaming().GetNames();
  return static_cast<std::int32_t>(names.NamesOf(scope).FindTagsOfName(names.Tree().AddText(name)).size());
}
