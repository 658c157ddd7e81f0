#include "norvlumo/reader/drawing/view_items.h"

#include <unordered_set>

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/part/features/feature_model.h"

namespace norvlumo::drawing {
namespace {

constexpr auto kTypesOfTextList =
    TypesNamed(catalogs::kDrafting, "DrwDatumTarget", "DrwDatumFeature", "DrwText", "DftGDT", "DftBalloon",
               "DftDatumTarget", "DftDatumFeature");

void GatherGenerated(const Object* generation, const CKvPartFeatureModel& model, ViewItems& items) {
  constexpr std::int32_t kKind = 0, kTag = 4;                           // among the integers of an item
  constexpr std::int32_t kSecondaryKind = 24, kSecondaryKindOfR11 = 8;  // such as the seam of a round face

  for (const Object* item : Listed(generation, "GeneratedGeometry")) {
    const Data data(item, "EarlyGenItem");
    if (data.Ints() <= kTag) continue;
    const std::int32_t entity = model.GetEntityIndexOfTag(data.Int(kTag));
    if (entity == -1) continue;
    // The old kind may mean something else later, but whatever V5 draws has a line style.
    const bool isSecondary =
        data.Int(kKind) == kSecondaryKind ||
        (data.Int(kKind) == kSecondaryKindOfR11 && Object::FindProperty(item, "VPLine") == nullptr);
    (isSecondary ? items.secondary : items.generated).push_back({item, entity});
  }
}

const Object* FirstOtherGenerated(const Object* generation) {
  const auto others = Listed(generation, "OtherGeneratedObjects");
  const auto first = std::ranges::find_if(others, [](const Object* other) { return other != nullptr; });
  return first == others.end() ? nullptr : *first;
}

std::span<const CKvSpecAttribute::SceneEntry> FindEntries(const Object* other) {
  const Data data(other, "MyHRVStab");
  for (std::int32_t i = 0; i < data.Ids(); ++i) {
    const Object* feature = FeatureIn(Object::GetBlock(other), data.Id(i));
    if (TextOrEmpty(Object::GetName(feature)) != "DrwGenRep") continue;
    const CKvSpecAttribute* scene = Object::FindAttribute(feature, "GenRep");
    if (scene == nullptr || scene->GetDetails() == nullptr) break;
    return scene->GetDetails()->sceneEntries;
  }
  return {};
}

std::vector<ViewItem> GatherSketched(const Object* view, const CKvPartFeatureModel& model) {
  std::vector<ViewItem> items;
  for (const Object* element : Members(view)) {
    if (!IsSketchElement(element) ||
        Object::IsOfAnyType(element, {spec_type::kSolveManager, spec_type::kSketchSupport}))
      continue;
    const std::int32_t tag = model.FindBodyTagOfFeature(Object::GetSignedId(element));
    items.push_back({element, tag == 0 ? -1 : model.GetEntityIndexOfTag(tag)});
  }
  return items;
}

std::vector<const Object*> GatherAnnotations(const Object* view, ListHolders& holders) {
  std::vector<const Object*> annotations;
  std::unordered_set<const Object*> met;
  const auto addDimensions = [&](const Object* owner) {
    if (!met.insert(owner).second) return;
    for (const Object* dimension : Listed(owner, "DimensionList"))
      if (Object::GetTypeIndex(dimension) == drafting_type::kDimension.index && met.insert(dimension).second)
        annotations.push_back(dimension);
  };

  const Object* dressUp = holders.Claim(Referenced(view, "DrwDressUp"), view);
  for (const Object* text : Listed(dressUp, "DrwTextList"))
    if (std::ranges::count(kTypesOfTextList, Object::GetTypeIndex(text)) != 0) annotations.push_back(text);
  addDimensions(dressUp);
  for (const Object* member : Members(view))
    if (Is(member, drafting_type::kText)) annotations.push_back(member);
  for (const Object* system : Listed(dressUp, "DimSystemList")) addDimensions(holders.Claim(system, view));
  return annotations;
}

}  // namespace

ViewItems GatherViewItems(const Object* view, const CKvPartFeatureModel& model, ListHolders& holders) {
  ViewItems items;
  const Object* generation = holders.Claim(Referenced(view, "HlrViewattr"), view);
  const SpecValueKind listed = KindOf(generation, "GeneratedGeometry");
  if (listed == SpecValueKind::kObject || listed == SpecValueKind::kNone) {
    GatherGenerated(generation, model, items);
    items.entries = FindEntries(holders.Claim(FirstOtherGenerated(generation), view));
  }
  items.sketched = GatherSketched(view, model);
  items.annotations = GatherAnnotations(view, holders);
  return items;
}

}  // namespace norvlumo::drawing
