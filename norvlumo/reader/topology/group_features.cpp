// What a group answers from the feature that made it.
#include <algorithm>
#include <initializer_list>
#include <vector>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/shown_elements.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"
#include "norvlumo/reader/topology/kv_group.h"

using namespace norvlumo;

namespace {

using Feature = CKvSpecObject;

// Of features that make solids.
constexpr Catalog kSolidCatalogs[] = {
    catalogs::kHybridShape,     catalogs::kPartDesign,         catalogs::kBores,
    catalogs::kSheetMetalParts, catalogs::kSheetMetalFeatures, catalogs::kAssemblyFeatures,
    catalogs::kSheetMetalDesign};

bool IsAmong(std::int32_t value, std::initializer_list<std::int32_t> values) {
  return std::ranges::find(values, value) != values.end();
}

// One service pack left the results of ordered sets, in parts without solid features, out of its lists.
bool IsUnlistedResult(const Feature* feature, EntityContext& document) {
  const Feature* set = Feature::GetFather(feature);
  return !document.GetPartBlock()->HasPartDesign() &&
         IsAmong(Feature::GetTypeIndex(feature), {spec_type::kGsmMonoDim.index, spec_type::kGsmBiDim.index,
                                                  spec_type::kGsmPoint.index, spec_type::kGsmLine.index}) &&
         Feature::IsOfType(set, spec_type::kOpenBody) &&
         Feature::IsOfType(Feature::GetFather(set), spec_type::kMechanicalPart) &&
         document.GetEntityFeatures().GetLastSaveVersion() == "5.28.4";
}

// Neither after the feature in work nor used up.
std::int32_t IsShownInOrderedSet(Feature* feature, EntityContext& document) {
  EntityFeatures& features = document.GetEntityFeatures();
  Feature* set = Feature::GetFather(feature);
  std::int32_t current = -1;
  std::int32_t currentSet = -1;
  CKvSpecBlock::GetCurrentFeature(document.GetPartBlock(), current, currentSet);
  if (current >= 0 && currentSet == Feature::GetSignedId(set) &&
      features.GetFeatureListIndex(set, feature) > current) {
    return 0;
  }
  return features.IsFeatureUsedUp(feature) ? 0 : features.IsFeatureVisible(feature);
}

// The feature that stands for a solid: its body, unless the solid's own feature stands apart.
const Feature* FeatureOfSolid(const Feature* feature) {
  const Feature* father = Feature::GetFather(feature);
  if (father != nullptr &&
      !IsAmong(Feature::GetCatalogIndex(feature),
               {catalogs::kMechanicalModeler, catalogs::kSheetMetalParts}) &&
      !spec_graphics::HasBodyIndex(father)) {
    return feature;
  }
  const std::int32_t catalog = Feature::GetCatalogIndex(father);
  if (std::ranges::count(kSolidCatalogs, catalog) == 0 ||
      (catalog == catalogs::kPartDesign && spec_graphics::IsOpenBody(Feature::GetFather(father)))) {
    return father;
  }
  const Feature* body = FindUpwards(father, Feature::IsBody);
  return body != nullptr ? body : father;
}

}  // namespace

std::uint32_t CKvGroup::GetOwnFeatureId() const {
  return static_cast<std::uint32_t>(Document().GetCellNaming().FindCreatingFeatureId(GetTag()));
}

CKvSpecObject* CKvGroup::FindOwnFeature() const {
  return CKvSpecBlock::FindFeature(Document().GetPartBlock(), GetOwnFeatureId());
}

std::int32_t CKvGroup::IsShown() const {
  constexpr SpecVersion kVersionWithHiddenSolids = kSpecR10;
  EntityContext& document = Document();
  EntityFeatures& features = document.GetEntityFeatures();
  const bool isListed = GetEntityVisibility(GetId(), document);
  Feature* feature = FindOwnFeature();
  if (feature == nullptr) return isListed;
  if (isListed) {
    const bool mayBeHidden = GetType() == entity_type::kSolidGroup &&
                             document.GetPartBlock()->GetSpecVersion() == kVersionWithHiddenSolids;
    return mayBeHidden ? features.IsFeatureVisible(feature) : 1;
  }
  const bool isNeverListed =
      Feature::IsOfAnyType(feature, {spec_type::kGsmAxisLine, spec_type::kGsmAxisExplicit});
  const std::int32_t shown =
      isNeverListed ? features.IsFeatureVisible(feature) : IsTagInNumberList(GetTag(), Table());
  return shown != 1 && IsUnlistedResult(feature, document) ? IsShownInOrderedSet(feature, document) : shown;
}

std::int32_t CKvGroup::ComputeActivity() const {
  if (Document().GetPartBlock() == nullptr) return -1;
  Feature* feature = FindOwnFeature();
  return feature == nullptr ? 1 : Document().GetEntityFeatures().IsFeatureActive(feature);
}

std::int32_t CKvGroup::IsResultElementInMode(std::int32_t mode) const {
  return Document().GetEntityFeatures().IsStandaloneResult(GetTag(), mode);
}

bool CKvGroup::IsBody() const { return Document().GetEntityFeatures().IsSketchCell(GetTag()); }

std::int32_t CKvGroup::GetCurrentFeatureIndex() const {
  return Document().GetEntityFeatures().IsUsedSketchCell(GetTag());
}

std::optional<std::string> CKvGroup::GetFeatureName() const {
  return GetRootOwner().GetType() == entity_type::kSolidGroup ? GetDisplayName(false, 1)
                                                              : GetDisplayName(true, 0);
}

std::int32_t CKvGroup::GetFeatureId(std::int32_t& id) const {
  id = 0;
  if (Document().GetPartBlock() == nullptr) return AreFeaturesLoaded() ? 0 : kFeaturesNotLoaded;
  const Feature* feature = FindOwnFeature();
  if (feature == nullptr) return 0;
  id = Feature::GetSignedId(GetType() == entity_type::kSolidGroup ? FeatureOfSolid(feature) : feature);
  return 1;
}

std::int32_t CKvGroup::GetFeatureList(std::unique_ptr<CKvObjectCollection>& parameters) const {
  parameters = nullptr;
  EntityFeatures& features = Document().GetEntityFeatures();
  const CKvSpecBlock* block = Document().GetPartBlock();
  std::vector<const CKvSpecVal*> lists;
  const auto addListOf = [&](const Feature* holder) {
    if (!Feature::GetReferencedObjects(holder, "_FtrList").empty())
      lists.push_back(Feature::FindValue(holder, "_FtrList"));
  };

  const Feature* feature = CKvSpecBlock::FindObject(block, GetOwnFeatureId());
  if (GetType() != entity_type::kSolidGroup) {
    addListOf(feature);
  } else if (IsResultElement() == 0) {
    return 0;
  } else if (Feature::IsOfType(feature, spec_type::kSolid)) {
    addListOf(feature);
    const auto holder = static_cast<std::uint32_t>(features.FindFeatureIdOfTag(GetTag()));
    if (const Feature* body = CKvSpecBlock::FindObject(block, holder); Feature::IsBody(body)) addListOf(body);
  } else if (Feature::IsOfType(feature, spec_type::kGsmTriDim)) {
    addListOf(feature);
  }
  return !lists.empty() && features.CollectListParameters(lists, parameters);
}

bool CKvGroup::HasMaterial() const {
  return GetType() != entity_type::kPointGroup &&
         Document().GetEntityFeatures().GetMaterialOfBody(GetTag()) != 0;
}

std::int32_t CKvGroup::GetMaterial(std::unique_ptr<CKvMaterialFeature>& material) const {
  EntityFeatures& features = Document().GetEntityFeatures();
  features.MakeMaterial(HasMaterial() ? features.GetMaterialOfBody(GetTag()) : 0, material);
  return material != nullptr ? 0 : -1;
}

std::int32_t CKvGroup::GetMassPropertyCount() const {
  return Document().GetEntityFeatures().CountMeasuresOfTag(GetTag());
}

std::int32_t CKvGroup::GetMassProperty(std::int32_t index, std::unique_ptr<CKvMassProperty>& property) const {
  Document().GetEntityFeatures().MakeMassProperty(index, GetTag(), property);
  return property != nullptr ? IsResultElement() : 0;
}
