/*
 * Makes names for cells and keeps them in a shared tree, from two kinds of source: nodes of the
 * naming stream and location objects. Either is turned into a recipe, which MakeName carries out
 * after the names of its sources, storing the results for later calls. NameOf keeps them per
 * spelling, NameOfSupport per object. NamesOf gathers the names of a scope's nodes in a
 * ScopeNames, which finds GUID tags by name and a name by tag. Positions in its list are those in
 * the scope's node list, so the scope's nodes have to be resolved first.
 */
#include "norvlumo/reader/naming/names/cell_names.h"

#include <set>

#include "norvlumo/reader/core/spec/spec_block.h"

namespace norvlumo {
namespace {

constexpr SpecType kShortBrpLocation{catalogs::kBrepAccess, "ShortBrpLocation"};

// What a node or a location object says of its name.
template <typename Source>
struct Recipe {
  std::optional<NameTree::Group> group;  // without one, the name is that of the only source, or nothing
  std::vector<const Source*> sources;    // of the members
  // The sources could not be listed in full. The name then stays bad, and no step is made for it.
  bool isBad = false;
};

// Makes a name after those of its members. `kept` gives the place of a source's name, which is bad while the
// name is being made, so that a circle is.
template <typename Source>
NameId MakeName(const Source* root, NameTree& tree, auto kept, auto recipeOf) {
  struct Step {
    const Source* source;
    Recipe<Source> recipe;
    std::size_t next = 0;
  };
  // The walk keeps its own path instead of calling itself, so that deep nesting does not use up
  // the call stack.
  std::vector<Step> path;
  const auto begin = [&](const Source* source) {
    // A finished name stops the walk here, and so does the bad mark of a source still on the path,
    // which is how a circle ends.
    if (source == nullptr || kept(source)) return;
    Recipe<Source> recipe = recipeOf(*source);
    if (!recipe.isBad) path.push_back({source, std::move(recipe)});
    kept(source) = NameId::kBad;
  };
  const auto nameOf = [&](const Source* source) {
    return source == nullptr ? NameId::kNothing : *kept(source);
  };

  try {
    for (begin(root); !path.empty();) {
      auto& [source, recipe, next] = path.back();
      if (next < recipe.sources.size()) {
        // This may push to the path and move its steps, so the references bound above are not used
        // after it.
        begin(recipe.sources[next++]);
        continue;
      }
      if (recipe.group)
        std::ranges::transform(recipe.sources, std::back_inserter(recipe.group->members), nameOf);
      kept(source) = recipe.group ? tree.Add(*std::move(recipe.group))
                                  : nameOf(recipe.sources.empty() ? nullptr : recipe.sources.front());
      path.pop_back();
    }
  } catch (...) {
    // Unfinished sources lose their bad mark, or a later call would take it for their name.
    // Finished names stay.
    for (const Step& step : path) kept(step.source).reset();
    throw;
  }
  return nameOf(root);
}

// Its listed ids are the feature, 0 for a set, and the members; its integers are the flag bytes.
Recipe<CKvSpecObject> RecipeOfLocation(const CKvSpecObject& location) {
  const std::int32_t idCount = CKvSpecObject::GetListedIdCount(&location);
  const auto id = [&](std::int32_t i) {
    return static_cast<std::uint32_t>(CKvSpecObject::GetListedId(&location, i));
  };
  // Ids 0, 12, 13 make a set of two; 0, 12 make a cell of feature 0 with one member.
  const bool isSet = idCount > 2 && id(0) == 0;
  Recipe<CKvSpecObject> recipe{
      NameTree::Group{.kind = isSet ? NameTree::kSet : NameTree::kCell, .feature = id(0)}, {}};
  std::vector<std::uint8_t> flags;
  for (std::int32_t i = 0; i < CKvSpecObject::GetLocationIntCount(&location) && !isSet; ++i) {
    // The cast keeps the low byte: 259 becomes 3.
    flags.push_back(static_cast<std::uint8_t>(CKvSpecObject::GetLocationInt(&location, i)));
  }
  recipe.group->flags = FlagText(flags, Spelling::kName);
  for (std::int32_t i = 1; i < idCount; ++i) {
    recipe.sources.push_back(CKvSpecBlock::FindObject(CKvSpecObject::GetBlock(&location), id(i)));
  }
  return recipe;
}

// "_Label" is the text without its features, which "_SpecList" lists.
std::optional<NameId> NameOfShortLocation(const CKvSpecObject* location, NameTree& tree) {
  const auto label = CKvSpecAttribute::GetRawBytes(CKvSpecObject::FindAttribute(location, "_Label"));
  if (!label) return std::nullopt;
  auto features = CKvSpecObject::GetReferencedObjects(location, "_SpecList");
  std::string text;
  for (const std::uint8_t byte : *label) {
    if (byte == 0) break;
    text += static_cast<char>(byte);
    if (!text.ends_with("(E")) continue;
    // Places and features must match in number. Two places take the first and second feature in
    // that order; too few features fail here, left over ones at the end.
    if (features.empty()) return std::nullopt;
    text += ',' + HexText(CKvSpecObject::GetId(features.front()));
    features = features.subspan(1);
  }
  return features.empty() ? std::optional(tree.AddText(text)) : std::nullopt;
}

// Identifiers have no code for cells of sheet metal.
bool IsNamed(const CKvMfBrpNode& node, Spelling spelling) {
  const std::int32_t kind = node.GetKind();
  const bool isForIdentifiers = spelling == Spelling::kPlain || spelling == Spelling::kCompressed;
  return kind == CKvMfBrpNode::kCell || kind == CKvMfBrpNode::kGroup ||
         (kind == CKvMfBrpNode::kSheetMetalCell && !isForIdentifiers);
}

}  // namespace

// The cells of a group and of the groups in it, level by level. A group is left out when a node before it on
// its level is of the same feature; in the compressed spelling, when that is the same node.
std::optional<CellNames::Nodes> CellNames::ExpandGroupNodes(const CKvMfBrpNode& group, Spelling spelling) {
  // For one group, and for all of a block. Real parts stay far below both.
  const std::uint64_t limit = std::min(expansionSteps_ + kLongestName,
                                       4 * kLongestName + 1024 * std::uint64_t{block_.GetNodes().size()});
  Nodes list{&group};
  for (bool holdsGroups = true; std::exchange(holdsGroups, false);) {
    Nodes expanded;
    std::set<std::int32_t> keys;
    const auto add = [&](const CKvMfBrpNode* node) {
      // Nulls and unnamed nodes count too. The counter is a member and runs on over the calls,
      // which is what the limit for the block rests on.
      ++expansionSteps_;
      if (node == nullptr || !IsNamed(*node, spelling)) return;
      const bool isGroup = node->GetKind() == CKvMfBrpNode::kGroup;
      // Cells leave their key as well. With a cell of feature 5, a group of 5 and another cell of
      // 5 on a level, both cells stay and the group goes.
      const bool isNew =
          keys.insert(spelling == Spelling::kCompressed ? node->GetTag() : node->GetFeatureIndex()).second;
      if (!isGroup || isNew) expanded.push_back(node);
      holdsGroups |= isGroup && isNew;
    };
    for (const CKvMfBrpNode* node : list) {
      if (node->GetKind() != CKvMfBrpNode::kGroup) {
        add(node);
      } else {
        std::ranges::for_each(node->GetChildren(), add);
      }
      // Groups linked in a circle would refill the list without end; the limit is what stops them.
      if (expansionSteps_ > limit) return std::nullopt;
    }
    list = std::move(expanded);
  }
  return list;
}

NameId CellNames::NameOf(const CKvMfBrpNode* root, Spelling spelling) {
  auto& names = nodeNames_[static_cast<std::size_t>(spelling)];
  // The position of a node is its index, so the root and what it reaches must be nodes of this
  // block.
  names.resize(block_.GetNodes().size());
  const auto kept = [&](const CKvMfBrpNode* node) -> auto& { return names[node->GetPosition()]; };
  return MakeName(root, tree_, kept, [&](const CKvMfBrpNode& node) -> Recipe<CKvMfBrpNode> {
    if (!IsNamed(node, spelling)) return {};
    Nodes children(node.GetChildren().begin(), node.GetChildren().end());
    // The cast relies on both enumerations having the same numbers; a group of nodes becomes a
    // set.
    NameTree::Group group{.kind = static_cast<NameTree::Kind>(node.GetKind())};
    group.isOfOneNode = spelling == Spelling::kStored || spelling == Spelling::kCompressed;
    if (group.kind != NameTree::kSet) {
      if (group.kind == NameTree::kCell) group.feature = static_cast<std::uint32_t>(node.GetFeatureIndex());
      group.flags = FlagText(node.GetFlagBytes(), spelling);
      return {std::move(group), std::move(children)};
    }
    // Children are counted before expansion, nulls included: a group of one bears that child's
    // name, an empty one has nothing.
    if (children.size() < 2) return {std::nullopt, std::move(children)};
    const std::optional<Nodes> cells = ExpandGroupNodes(node, spelling);
    return {std::move(group), cells.value_or(Nodes{}), !cells};
  });
}

std::string CellNames::GenerateNodeText(const CKvMfBrpNode* node, bool withReferences) {
  return tree_.Text(NameOf(node, withReferences ? Spelling::kStored : Spelling::kName), withReferences);
}

const ScopeNames& CellNames::NamesOf(const CKvMfBrpScope& scope) {
  if (const auto known = scopeNames_.find(&scope); known != scopeNames_.end()) return known->second;
  std::vector<NameId> names;
  names.reserve(scope.GetNodes().size());
  // Null nodes get an entry too, the name for nothing, so that positions match.
  for (const CKvMfBrpNode* node : scope.GetNodes()) names.push_back(NameOf(node));
  return scopeNames_.try_emplace(&scope, scope, std::move(names), tree_).first->second;
}

std::optional<NameId> CellNames::NameOfSupport(const CKvSpecObject* support) {
  const auto kept = [&](const CKvSpecObject* object) -> auto& { return supportNames_[object]; };
  if (CKvSpecObject::IsOfType(support, kShortBrpLocation)) {
    // A failed attempt is stored as well and not repeated.
    if (!supportNames_.contains(support)) kept(support) = NameOfShortLocation(support, tree_);
    return kept(support);
  }
  if (CKvSpecObject::GetKind(support) != CKvSpecObject::kReference) return std::nullopt;
  return MakeName(support, tree_, kept, RecipeOfLocation);
}

// The index is made from the member names_, since the parameter has been moved from by then;
// names_ therefore has to be declared before index_.
ScopeNames::ScopeNames(const CKvMfBrpScope& scope, std::vector<NameId> names, NameTree& tree)
    : scope_(&scope), tree_(&tree), names_(std::move(names)), index_(names_, tree) {
  byTag_.Reserve(names_.size());
  for (std::size_t position = 0; position < names_.size(); ++position) {
    if (const CKvMfBrpNode* node = scope.GetNodes()[position]) byTag_.Add(node->GetGuidTag(), position);
  }
  byTag_.Sort();
}

void ScopeNames::SortByText(std::vector<std::uint32_t>& positions, bool withReferences) const {
  std::map<NameId, std::string> texts;
  // Collects the distinct names first, so that a text is made once per name: positions 2, 5, 7
  // named A, A, B take two texts. A single name needs none.
  for (const std::uint32_t position : positions) texts[names_[position]];
  if (texts.size() < 2) return;
  for (auto& [name, text] : texts) text = tree_->Text(name, withReferences);
  // Positions with equal texts keep the order they came in.
  std::ranges::stable_sort(
      positions, {}, [&](std::uint32_t position) -> auto& { return texts[names_[position]]; });
}

std::vector<std::int32_t> ScopeNames::TagsAt(const std::vector<std::uint32_t>& positions) const {
  std::vector<std::int32_t> tags;
  for (const std::uint32_t position : positions) tags.push_back(scope_->GetNode(position)->GetGuidTag());
  return tags;
}

std::vector<std::int32_t> ScopeNames::FindMatchingTags(NameId name, bool withReferences) const {
  // The index proposes candidates, and MatchNameGroups decides which of them stay.
  std::vector<std::uint32_t> positions = index_.FindRelated(name, *tree_);
  std::erase_if(positions,
                [&](std::uint32_t position) { return !tree_->MatchNameGroups(names_[position], name); });
  SortByText(positions, withReferences);
  return TagsAt(positions);
}

std::optional<NameId> ScopeNames::FindNameOfTag(std::int32_t tag) const {
  std::vector<std::uint32_t> positions;
  for (const auto& entry : byTag_.All(tag)) positions.push_back(entry.position);
  // Of several nodes with this tag, the one whose text without references sorts first gives the
  // name.
  if (positions.size() > 1) SortByText(positions, false);
  return positions.empty() ? std::nullopt : std::optional(names_[positions.front()]);
}

}  // namespace norvlumo
