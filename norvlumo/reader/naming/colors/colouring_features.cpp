/*
 * Finds the colour or transparency that a feature's list gives to a face, by matching persistent
 * names. On the first question about a feature and a list, CollectSupports turns the list into
 * supports with a name index over them. FindSupports then picks those whose name matches the node,
 * and for colours and transparencies CheckStrategy decides whether the label's strategy lets a
 * support apply to the cell asked for. The first support that has a value and passes is taken.
 * Strategies that compare cells go through CellFinder, with tokens made from the support and its
 * limits.
 */
#include "norvlumo/reader/naming/colors/colouring_features.h"

#include <set>
#include <unordered_set>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

namespace norvlumo {
namespace {

using Object = CKvSpecObject;

constexpr SpecType kBrpRsur{catalogs::kBrepAccess, "BrpRsur"};
constexpr SpecType kFeatureRsur{catalogs::kMechanicalModeler, "FeatureRSUR"};
constexpr SpecType kFeatureBorderFVertex{catalogs::kMechanicalModeler, "FeatureBORDERFVERTEX"};

std::optional<KvRgb> OwnColorOf(const Object* element) {
  KvRgb color;
  const auto* record = spec_graphics::FindRecord(element, {"VPMesh"}, &CKvSpecProperty::HasColor);
  return CKvSpecProperty::ReadColor(record, color) ? std::optional(color) : std::nullopt;
}

std::optional<std::int32_t> OwnTransparencyOf(const Object* element) {
  std::int32_t transparency = 0;
  return Object::FindMeshTransparency(element, transparency, false) ? std::optional(transparency)
                                                                    : std::nullopt;
}

const CKvMfBrpScope* LastScopeOfFeature(const CKvMfBrpBlock& block, std::int32_t id) {
  // Scopes of a feature count from 0, so of three the last is number 2. Ids below 1 stand for no
  // feature.
  return id < 1 ? nullptr : block.GetScopeOfFeature(id, block.CountScopesOfFeature(id) - 1);
}

}  // namespace

ColouringFeatures::Supports ColouringFeatures::CollectSupports(const Object* feature,
                                                               const std::string& list) {
  Supports supports;
  std::vector<NameId> names;
  std::unordered_set<const Object*> met;
  const auto elements = Object::GetReferencedObjects(feature, list.c_str());
  supports.all.reserve(elements.size());
  met.reserve(elements.size());
  // Going backwards puts the supports of later elements first, so that they win over those of
  // earlier ones.
  for (auto element = elements.rbegin(); element != elements.rend(); ++element) {
    if (!Object::IsOfType(*element, kFeatureRsur) && !Object::IsOfType(*element, kFeatureBorderFVertex))
      continue;
    // An element listed twice counts at its last place: A, B, A is read as A, B.
    if (!met.insert(*element).second) continue;
    const std::optional<KvRgb> color = OwnColorOf(*element);
    const std::optional<std::int32_t> transparency = OwnTransparencyOf(*element);
    // Labels are made unique within one element only. Another element may use the same label again
    // with a colour of its own.
    std::set<const Object*> labels;
    for (const Object* label : Object::GetReferencedObjects(*element, "Label")) {
      if (!Object::IsOfType(label, kBrpRsur) || !labels.insert(label).second) continue;
      for (const Object* support : Object::GetReferencedObjects(label, "_Support")) {
        // A support without a name still takes a place, as kBad, because a position in the index
        // must be the same position in supports.all.
        names.push_back(names_.NameOfSupport(support).value_or(NameId::kBad));
        supports.all.push_back({label, names.back(), color, transparency});
      }
    }
  }
  supports.index = NameIndex(names, names_.Tree());
  return supports;
}

std::vector<const ColouringFeatures::Support*> ColouringFeatures::FindSupports(const CKvMfBrpNode& node,
                                                                               const Object* feature,
                                                                               std::string_view list) {
  // The key holds a view of the list's name, not a copy, so callers must pass text that outlives
  // this object, such as a literal.
  auto known = supports_.find({feature, list});
  if (known == supports_.end()) {
    known = supports_.emplace(std::pair(feature, list), CollectSupports(feature, std::string(list))).first;
  }
  const Supports& supports = known->second;
  // The pointers lead into supports_. They stay valid when other lists are added, as a map does
  // not move its elements and a finished list is not changed.
  std::vector<const Support*> matching;
  if (supports.all.empty()) return matching;
  const NameId name = names_.NameOf(&node);
  // The index only narrows the choice; whether two names really match is decided for each
  // candidate below.
  for (const std::uint32_t position : supports.index.FindRelated(name, names_.Tree())) {
    const Support& support = supports.all[position];
    if (names_.Tree().MatchPersistentNames(name, support.name)) matching.push_back(&support);
  }
  return matching;
}

bool ColouringFeatures::MatchSupportList(const CKvMfBrpNode& node, const Object* feature,
                                         std::string_view list) {
  return !FindSupports(node, feature, list).empty();
}

std::optional<KvRgb> ColouringFeatures::FindColouringFeature(const CKvMfBrpNode& node, const Object* feature,
                                                             const AskedCell& cell) {
  for (const Support* support : FindSupports(node, feature, "_FtrList")) {
    // A support without a colour, or one that its strategy rejects, does not end the search, so an
    // element earlier in the feature's list may still give the colour.
    if (support->color && CheckStrategy(*support, node, cell)) return support->color;
  }
  return std::nullopt;
}

std::optional<std::int32_t> ColouringFeatures::FindTransparency(const CKvMfBrpNode& node,
                                                                const Object* feature,
                                                                const AskedCell& cell) {
  for (const Support* support : FindSupports(node, feature, "_FtrList")) {
    if (support->transparency && CheckStrategy(*support, node, cell)) return support->transparency;
  }
  return std::nullopt;
}

bool ColouringFeatures::CheckStrategy(const Support& support, const CKvMfBrpNode& node,
                                      const AskedCell& cell) {
  const std::string strategy = Object::FindString(support.label, "_Strategy").value_or("");
  // The name has matched already, which is all that this strategy asks for. A strategy that is
  // none of the four compared in this method lets nothing pass.
  if (strategy == "None") return true;

  // What a removal has left of a face is looked for in that removal, all else in the face's own scope.
  const CKvMfBrpBlock& block = node.GetBlock();
  const Object* feature = block.GetFeatureOf(node);
  // For a node that is not a cell the test for a removal is made on the father of its feature.
  if (node.GetKind() != CKvMfBrpNode::kCell) feature = Object::GetFather(feature);
  const bool isAtLeastOne = strategy == "AtLeastOneNoSharedIncluded";
  const bool isOfRemoval = isAtLeastOne && spec_graphics::HasIndexOf(feature, spec_type::kRemove);
  const CKvMfBrpScope* scope =
      LastScopeOfFeature(block, isOfRemoval ? node.GetFeatureIndex() : cell.scope->GetFeatureIndex());
  if (scope == nullptr) return false;
  if (isAtLeastOne || strategy == "AllPartiallySharedIncluded") {
    // The tag must belong to the scope chosen above, since the cells found in that scope are
    // compared by tag: the node's own for a removal, else that of the cell's node.
    return ResolvesToCell(support, *scope, (isOfRemoval ? node : *cell.node).GetGuidTag());
  }
  // This one is checked on the face itself, with its tag and body, because its neighbours are
  // compared in order. The answer depends on the cell and is therefore not kept with the support.
  return strategy == "AllOrientedIncluded" &&
         CellFinder(names_.NamesOf(*scope), topology_)
             .IsCellNamed(BuildLimitTokens(support), cell.tag, cell.body);
}

std::vector<NameToken> ColouringFeatures::BuildLimitTokens(const Support& support) {
  const auto limits = Object::GetReferencedObjects(support.label, "_Limits");
  if (limits.empty()) return {};
  // Two fixed tokens and the support's own name come first, then the limits in the order of the
  // label: limits L1 and L2 give Z, S, support, L1, L2. That order matters to IsCellNamed. A limit
  // without a name is left out.
  std::vector<NameToken> tokens{{'Z'}, {'S'}, {0, support.name}};
  for (const Object* limit : limits) {
    if (const auto name = names_.NameOfSupport(limit)) tokens.push_back({0, *name});
  }
  return tokens;
}

bool ColouringFeatures::ResolvesToCell(const Support& support, const CKvMfBrpScope& scope, std::int32_t tag) {
  // The cells depend on the support and the scope but not on the tag, so one search serves all
  // faces of the scope. They are sorted for the binary search below.
  const auto& cells = MadeOnce(support.cells, &scope, [&] {
    std::vector<std::int32_t> tags = CellFinder(names_.NamesOf(scope), topology_)
                                         .Find(BuildLimitTokens(support), scope.GetFeature(), false)
                                         .tags;
    std::ranges::sort(tags);
    return tags;
  });
  return std::ranges::binary_search(cells, tag);
}

}  // namespace norvlumo
