// Ties a block of the naming stream to the features of its part.
#include <set>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/mf_brp_block.h"

namespace {

// The body tags of all volumes of solids.
std::vector<std::int32_t> CollectBodies(const V5ContainerStruct& record) {
  std::vector<std::int32_t> tags;
  std::set<std::int32_t> solids;
  for (const std::int32_t group : record.bodies) {
    if (ClassifyEntityChildren(group, record) != norvlumo::entity_type::kSolidGroup) continue;
    for (const std::int32_t solid : GetEntityChildren(group, record)) {
      if (!solids.insert(solid).second) continue;
      for (const std::int32_t volume : GetEntityChildren(solid, record)) {
        tags.push_back(GetGrandParentTag(volume, record));
      }
    }
  }
  return tags;
}

CKvSpecMechanicalTool* FindToolOf(const CKvSpecObject* feature, const CKvSpecBlock* features) {
  if (feature == nullptr) return nullptr;
  return CKvSpecBlock::FindMechanicalTool(features, CKvSpecObject::GetBodyId(feature));
}

}  // namespace

std::int32_t GetGrandParentTag(std::int32_t entity, const V5ContainerStruct& record) {
  const std::int32_t above = GetEntityReferenceIdAt(record, GetEntityReferenceIdAt(record, entity, 0), 0);
  return above < 0 ? 0 : GetEntityTag(above, record);
}

void CKvMfBrpBlock::LinkFeatures(const V5ContainerStruct& record) {
  if (GetSpecBlock() == nullptr) return;
  AttachFeaturesToTools();
  AssignScopeFeatures();
  BuildBodyMaps(CollectBodies(record));
  LinkMechanicalTools();
}

// A feature that has an entry already gets no second one.
void CKvMfBrpBlock::AttachFeaturesToTools() const {
  for (const CKvMfBrpScope& scope : scopes_) {
    CKvSpecObject* feature = scope.GetFeature();
    if (CKvSpecMechanicalTool* tool = FindToolOf(feature, GetSpecBlock())) tool->AddFeature(feature);
  }
}

void CKvMfBrpBlock::AssignScopeFeatures() {
  for (CKvMfBrpScope& scope : scopes_) {
    scope.operationFeature_ =
        CKvSpecFtrList::GetFeature(CKvSpecBlock::FindFtrList(GetSpecBlock(), scope.GetFeatureIndex()));
  }
  ForNodesChildrenFirst(&CKvMfBrpNode::ResolveFeature);
}

void CKvMfBrpBlock::BuildBodyMaps(std::span<const std::int32_t> bodyTags) {
  for (const std::int32_t tag : bodyTags) {
    const CKvMfBrpScope* scope = FindScope(tag);
    if (scope != nullptr && scope->GetFeature() != nullptr) bodyMaps_.emplace(tag, scope);
  }
}

void CKvMfBrpBlock::LinkMechanicalTools() const {
  for (std::int32_t index = 0; index < CKvSpecBlock::GetMechanicalToolCount(GetSpecBlock()); ++index) {
    LinkToolOperands(CKvSpecBlock::GetMechanicalTool(GetSpecBlock(), index));
  }
}

// What a tool gains does not depend on its operands being linked, and these get their own turn.
void CKvMfBrpBlock::LinkToolOperands(CKvSpecMechanicalTool* tool) const {
  if (tool == nullptr || tool->GetFlag()) return;
  tool->SetFlag();
  for (std::int32_t index = 0; index < tool->GetFtrListCount(); ++index) {
    const CKvSpecFtrList* entry = tool->GetFtrListAt(index);
    if (entry == nullptr || !entry->IsBooleanOperation()) continue;
    CKvSpecMechanicalTool* operand = FindToolOf(CKvSpecFtrList::GetSecondOperand(entry), GetSpecBlock());
    if (operand != tool) tool->AddSubTool(operand);
  }
}

const CKvMfBrpScope* CKvMfBrpBlock::FindMap(std::int32_t bodyTag) const {
  const auto found = bodyMaps_.find(bodyTag);
  return found == bodyMaps_.end() ? nullptr : found->second;
}

const CKvMfBrpNode* CKvMfBrpBlock::FindCellNode(std::int32_t cellTag, std::int32_t bodyTag) const {
  const CKvMfBrpScope* scope = FindMap(bodyTag);
  return scope == nullptr ? nullptr : scope->FindNodeOfCell(cellTag);
}

bool CKvMfBrpBlock::GetCellFeatureColor(std::int32_t cellTag, std::int32_t bodyTag, KvRgb& color) const {
  const CKvMfBrpNode* node = FindCellNode(cellTag, bodyTag);
  return node != nullptr && node->GetFeatureColor(color);
}

bool CKvMfBrpBlock::GetCellFeatureTransparency(std::int32_t cellTag, std::int32_t bodyTag,
                                               std::int32_t& transparency) const {
  const CKvMfBrpNode* node = FindCellNode(cellTag, bodyTag);
  return node != nullptr && node->GetFeatureTransparency(transparency);
}

bool CKvMfBrpBlock::CollectInputFeatures(std::int32_t guidTag) {
  const CKvMfBrpScope* scope = FindScope(guidTag);
  if (scope == nullptr || scope->GetMemberNodes().empty()) return false;
  std::vector<std::int32_t> inputs;
  std::set<std::int32_t> known;
  for (const CKvMfBrpNode* node : scope->GetMemberNodes()) {
    const CKvMfBrpNode* source = node->GetKind() == CKvMfBrpNode::kGroup ? node->GetChild(0) : nullptr;
    if (source != nullptr && known.insert(source->GetFeatureIndex()).second) {
      inputs.push_back(source->GetFeatureIndex());
    }
  }
  if (!inputs.empty()) inputFeatures_[scope->GetFeatureIndex()] = std::move(inputs);
  return true;
}

std::int32_t CKvMfBrpBlock::GetInputFeatureCount(std::int32_t featureIndex) const {
  const auto found = inputFeatures_.find(featureIndex);
  return found == inputFeatures_.end() ? 0 : static_cast<std::int32_t>(found->second.size());
}

std::int32_t CKvMfBrpBlock::GetInputFeature(std::int32_t featureIndex, std::int32_t index) const {
  const auto found = inputFeatures_.find(featureIndex);
  return found == inputFeatures_.end() ? 0 : norvlumo::ElementOr(found->second, index, 0);
}
