// Finds the parameters and design tables of a part. Their names and values are their own matter.
#include <unordered_set>

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"

using namespace norvlumo::features;

namespace {

// In their order, each once. A set or list gives its size, if it has one, then what it holds.
std::vector<const Feature*> CollectComponentParameters(const std::vector<FeatureList>& lists) {
  std::vector<const Feature*> parameters;
  std::vector<const Feature*> pending;
  const auto open = [&](FeatureList list) { pending.insert(pending.end(), list.rbegin(), list.rend()); };
  std::ranges::for_each(norvlumo::Backwards(lists), open);
  std::unordered_set<const Feature*> seen;
  while (!pending.empty()) {
    const Feature* listed = pending.back();
    pending.pop_back();
    if (CatalogOf(listed) != kLiterals || !seen.insert(listed).second) continue;
    if (IsParameterSet(listed)) {
      open(All(listed, "Components"));
      pending.push_back(Referenced(listed, "Size"));
    } else {
      parameters.push_back(listed);
    }
  }
  return parameters;
}

bool IsParameterCandidate(const Feature* literal) {
  return !IsAnyOf(literal, {kRelationFormula, kRelationSymmetric, norvlumo::literal_type::kRelationSet});
}

}  // namespace

ParameterOwner CKvPartInside::AsParameterOwner() {
  ParameterOwner owner = norvlumo::ParameterOwnerOfPart(*this);
  owner.nameFeature = [this](const CKvSpecObject& feature) -> std::optional<std::string> {
    if (const CKvEntity* result = cells_->GetFeatureResultEntity(IdOf(&feature)))
      return result->GetFeatureName();
    if (!IsBodyOrSet(&feature)) return std::nullopt;
    return model_->GetFeatureDisplayName(IdOf(&feature), CKvPartFeatureModel::kAnyResult, false,
                                         CKvPartFeatureModel::kStandIn);
  };
  return owner;
}

std::unique_ptr<CKvObjectCollection> CKvPartInside::CollectListParameters(
    std::span<const CKvSpecVal* const> lists) {
  std::vector<FeatureList> objects;
  for (const CKvSpecVal* list : lists) objects.push_back(CKvSpecVal::GetObjects(list));
  std::vector<std::unique_ptr<CKvObject>> parameters;
  for (const Feature* literal : CollectComponentParameters(objects)) {
    if (!IsParameterCandidate(literal) || !literal->IsParameter()) continue;
    parameters.push_back(
        std::make_unique<CKvUserParameter>(literal, AsParameterOwner(), CKvUserParameter::kOfFeature));
  }
  return parameters.empty() ? nullptr : std::make_unique<CKvObjectCollectionInside>(std::move(parameters));
}

const std::vector<const CKvSpecObject*>& CKvPartInside::Parameters() {
  return norvlumo::MadeOnce(parameters_, [this] {
    const Feature* root = model_->GetRoot();
    // Those that were made while the part was a component of an open product.
    const Feature* product = CKvSpecBlock::GetProductRoot(Block(ContainerSlot::kProduct));
    return CollectComponentParameters(
        {MembersOf(root), All(root, "UserParameters"), All(product, "_AttrForLiterals")});
  });
}

CKv_ERROR CKvPart::CollectParameters(std::int32_t& count) {
  count = 0;
  const Feature* root = Inside().Features().GetRoot();
  if (Inside().GetPartBlock() == nullptr) return CKV_OBJECT_MISSING;
  if (!Has(root, "_FtrList")) return CKV_ATTRIBUTE_MISSING;
  if (Feature::FindValue(root, "_FtrList") == nullptr) return CKV_VALUE_MISSING;
  count = norvlumo::CountOf(Inside().Parameters());
  return CKV_DONE;
}

CKv_ERROR CKvPart::GetParameterObject(std::int32_t index, std::unique_ptr<CKvUserParameter>& parameter) {
  parameter.reset();
  std::int32_t count = 0;
  if (CollectParameters(count) == CKV_OBJECT_MISSING) return CKV_OBJECT_MISSING;
  if (index < 0 || index >= count) return CKV_NOTHING;
  const Feature* literal = Inside().Parameters()[static_cast<std::size_t>(index)];
  parameter = std::make_unique<CKvUserParameter>(literal, Inside().AsParameterOwner());
  return CKV_DONE;
}

CKv_ERROR CKvPart::GetParameter(std::int32_t index, Parameter& parameter) {
  parameter = {};
  std::unique_ptr<CKvUserParameter> object;
  if (const CKv_ERROR status = GetParameterObject(index, object); !object) return status;
  object->GetAliasName(parameter.name);
  const CKvSpecVal* tolerance = Feature::FindValue(object->GetObject(), "Tolerance");
  if (CKvSpecVal::CountOfKind(tolerance, SpecValueKind::kDouble) >= 2) {
    parameter.tolerance = {CKvSpecVal::GetDouble(tolerance, 0), CKvSpecVal::GetDouble(tolerance, 1)};
  }
  if (CKvSpecVal::GetValueCount(Feature::GetLiteralValue(object->GetObject())) == 0) return CKV_NOTHING;
  if (const CKv_ERROR status = object->GetType(parameter.type); status != CKV_DONE) return status;
  std::int32_t count = 0;
  return object->GetValueAndListOfValues(count, parameter.values);
}

std::int32_t CKvPart::RegisterMeasureComponents() {
  const auto collect = [&] {
    std::vector<const Feature*> tables;
    const CKvSpecBlock* block = Inside().GetPartBlock();
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
      const Feature* relations = CKvSpecBlock::GetObject(block, i);
      if (!Is(relations, norvlumo::literal_type::kRelationSet)) continue;
      std::ranges::copy_if(All(relations, "Components"), std::back_inserter(tables),
                           [](const Feature* relation) { return Is(relation, kDesignTable); });
    }
    return tables;
  };
  return norvlumo::CountOf(norvlumo::MadeOnce(Inside().designTables_, collect));
}

std::unique_ptr<CKvDesignTable> CKvPart::GetDesignTable(std::int32_t index) {
  RegisterMeasureComponents();
  const auto* table = norvlumo::ElementAt(*Inside().designTables_, index);
  return table == nullptr ? nullptr : std::make_unique<CKvDesignTable>(*table, Inside().AsParameterOwner());
}
