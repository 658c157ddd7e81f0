// What the graphic properties, the layer filter and the lists of shown bodies say of a feature.
#include <charconv>
#include <ranges>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

// CheckTagLists takes this many lists from the front of shownElements, which must hold at least
// that many.
constexpr std::size_t kListsOfShownBodies = 3;

// A filter reads "Layer=5 Layer=7". A word without a value stands for no layer.
bool FilterNamesLayer(std::string_view filter, std::int32_t layer) {
  // For layer 7, "Layer=5 Layer=7" gives 5 from the first word, drops it with its space, then
  // gives 7 and returns true.
  while (!filter.empty()) {
    const std::string_view word = filter.substr(0, filter.find(' '));
    // The last word has no space after it, so the length is capped to keep remove_prefix within
    // the text.
    filter.remove_prefix(std::min(word.size() + 1, filter.size()));
    // Without a '=' find gives npos, and adding 1 wraps it to 0; that is why 0 means no value.
    const std::size_t value = word.find('=') + 1;
    std::int32_t named = -1;
    // from_chars leaves its target alone when it reads no number, so "Layer=x" names layer 0,
    // while "Layer=" keeps -1.
    if (value != 0 && value < word.size())
      std::from_chars(&word[value], word.data() + word.size(), named = 0);
    // Two spaces in a row give an empty word, which would otherwise match a feature without a
    // layer through its -1.
    if (!word.empty() && named == layer) return true;
  }
  return false;
}

}  // namespace

// A body at the top, and each of its solids.
bool CKvPartFeatureModel::IsToolShown(std::int32_t bodyId) {
  // Worked out once per body id. A body with a path is not at the top, so its own object is not
  // asked here; ComputeFeatureShown goes through the path. An id without a tool counts as shown.
  return norvlumo::MadeOnce(shownTools_, bodyId, [&] {
    const CKvSpecMechanicalTool* tool = CKvSpecBlock::FindMechanicalTool(block_, bodyId);
    bool shown = tool == nullptr || CKvSpecBlock::FindPath(block_, bodyId) != nullptr ||
                 Feature::IsShown(CKvSpecMechanicalTool::GetBodyObject(tool));
    for (std::int32_t i = 0; tool != nullptr && shown && i < tool->GetFtrListCount(); ++i) {
      const CKvSpecFtrList* entry = tool->GetFtrListAt(i);
      const Feature* member = CKvSpecFtrList::GetFeature(entry);
      if (member == nullptr) member = FindObject(CKvSpecFtrList::GetObjectId(entry));
      // Members that are not solid features cannot hide the body; the first hidden solid ends the
      // loop.
      shown = !IsSolidFeature(member) || Feature::IsShown(member);
    }
    return shown;
  });
}

bool CKvPartFeatureModel::ComputeFeatureShown(const Feature* feature) {
  // Kept across all bodies of the walk, so a stretch of path that two of them share is tested once
  // and a circle of outer steps ends.
  std::unordered_set<const SpecToolTree::PathStep*> seen;
  // From each body on to the operation that uses it up.
  for (SpecWalk at(feature); at;) {
    const Feature* father = FatherOf(at);
    if (!Feature::IsShown(at) || (father != nullptr && !Feature::IsShown(father))) return false;
    // Inside a wireframe or surface feature the answer is settled here, before bodies, root and
    // paths are asked.
    if (CatalogOf(father) == kHybridShape) return true;
    const std::int32_t bodyId = IdOf(father);
    if (!IsToolShown(bodyId) || !Feature::IsShown(GetRoot())) return false;
    for (const auto* step = CKvSpecBlock::FindPath(block_, bodyId);
         step != nullptr && seen.insert(step).second; step = step->outer) {
      if (!Feature::IsShown(FindFeature(step->id))) return false;
    }
    // Without a consuming operation the id is -1, and FindFeature must find nothing for it, or the
    // walk would not end here.
    at.MoveTo(FindFeature(FindConsumingOperation(bodyId).value_or(-1)));
  }
  return true;
}

// Gives -1 after a stored error, -2 for an unknown id, otherwise 1 or 0, so callers must not read
// the result as a plain bool.
std::int32_t CKvPartFeatureModel::IsFeatureShown(std::int32_t id) {
  if (HasStoredError()) return -1;
  return FindFeature(id) == nullptr ? -2 : ComputeFeatureShown(FindFeature(id));
}

std::int32_t CKvPartFeatureModel::GetVisuOnOff(std::int32_t id) const {
  if (HasStoredError()) return -1;
  return FindFeature(id) == nullptr ? -2 : Feature::IsVisuOn(FindFeature(id));
}

// Of the show and pick code just the hidden bit counts. A null feature is not shown.
bool CKvPartFeatureModel::IsShownByVPGlobal(const Feature* feature) {
  const CKvSpecProperty* global = Feature::FindProperty(feature, "VPGlobal");
  return feature != nullptr && (CKvSpecProperty::GetShowPickCode(global) & CKvSpecProperty::kHiddenCode) == 0;
}

// A missing standard, a missing filter and "*" all let everything through. The layer asked is that
// of the body, or of the father when no body is found, and not the feature's own. It stays -1 if
// none is set, which a filter word without a value matches.
bool CKvPartFeatureModel::IsShownByLayerFilter(const Feature* feature) const {
  const CKvStdBlock* standard = GetLoadedStdBlock(document_.GetStdBlock());
  const char* filter =
      standard == nullptr ? nullptr : standard->GetFilterDefinition(standard->GetCurrentFilterIndex());
  if (filter == nullptr || std::string_view(filter) == "*") return true;
  const Feature* body = FindFeature(Feature::GetBodyId(feature));
  std::int32_t layer = -1;
  Feature::GetLayer(body != nullptr ? body : FatherOf(feature), layer);
  return FilterNamesLayer(filter, layer);
}

// True when none of the lists names a tag whose feature has a solid result. The answer is kept
// after the first full check; the early false is not.
bool CKvPartFeatureModel::CheckTagLists() {
  if (block_ == nullptr || !record_.shownElements) return false;
  if (!cellCheckCache_) {
    const auto hasSolid = [&](std::uint32_t tag) {
      return HasSolidResult(FindFeatureOfTag(static_cast<std::int32_t>(tag)));
    };
    cellCheckCache_ =
        std::ranges::none_of(std::span(*record_.shownElements).first(kListsOfShownBodies),
                             [&](const auto& tags) { return std::ranges::any_of(tags, hasSolid); });
  }
  return *cellCheckCache_;
}

bool CKvPartFeatureModel::GetTagShownState(std::int32_t tag) {
  const Feature* feature = FindFeatureOfTag(tag);
  return feature != nullptr && IsShownByLayerFilter(feature) && States().IsShown(feature);
}

// Asks the nearest body or set alone, not those around it. The search starts at the father, so a
// body is not taken for its own holder.
bool CKvPartFeatureModel::IsFeatureVisible(const Feature* feature) {
  if (feature == nullptr || !Feature::IsShown(feature)) return false;
  const Feature* body = FindUpwards(FatherOf(feature), IsBodyOrSet);
  return (body == nullptr || Feature::IsShown(body)) && States().IsShown(feature);
}

// In an ordered set an operation has the colour of what it replaces.
void CKvPartFeatureModel::FindColorOfFeature(std::int32_t id, const char* property, KvRgb& color) const {
  // The first id on the tool path of the member's body. Operand and operation must agree in it for
  // the walk to go on.
  const auto outermost = [&](const Feature* member) {
    return CKvSpecBlock::GetToolPathId(block_, IdOf(FatherOf(member)), 0);
  };
  const Feature* colored = nullptr;
  for (SpecWalk at(FindObject(id)); at;) {
    colored = at;
    // Outside an ordered set name stays null, and the walk ends with the feature itself. Inside
    // one, a split leads through ToCut to the surface it cuts, and so on to the last operand under
    // the same outermost tool.
    const bool replaces =
        CatalogOf(at) == kHybridShape && IsSet(FatherOf(at)) && IsMarkedOrdered(FatherOf(at));
    const char* name = replaces ? GetOperandAttributeName(at) : nullptr;
    const Feature* operand = name == nullptr ? nullptr : Referenced(at, name);
    at.MoveTo(FatherOf(operand) != nullptr && outermost(operand) == outermost(at) ? operand : nullptr);
  }
  // An id without an object leaves color as the caller set it.
  if (colored != nullptr)
    Feature::FindInheritedColor(colored, Feature::GetId(colored), property, color, nullptr);
}
