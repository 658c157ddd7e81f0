// The names of the cells of a part, made once: from the nodes of its naming stream, and from the location
// objects by which its features refer to cells.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/naming/names/name_tree.h"

namespace norvlumo {

// The cells of a scope by their names, and the reverse. Several cells can have one name. They come in the
// order of their names' texts, which references change, then in that of the scope.
class ScopeNames {
public:
  ScopeNames(const CKvMfBrpScope& scope, std::vector<NameId> names, NameTree& tree);

  std::vector<std::int32_t> FindTagsOfName(NameId name) const { return TagsAt(index_.FindEqual(name)); }
  // Also those that have merged or parted.
  std::vector<std::int32_t> FindMatchingTags(NameId name, bool withReferences) const;
  // Nothing for a cell that is not of the scope.
  std::optional<NameId> FindNameOfTag(std::int32_t tag) const;

private:
  void SortByText(std::vector<std::uint32_t>& positions, bool withReferences) const;
  std::vector<std::int32_t> TagsAt(const std::vector<std::uint32_t>& positions) const;

  const CKvMfBrpScope* scope_;
  NameTree* tree_;
  std::vector<NameId> names_;  // of the scope's nodes
  NameIndex index_;
  TagIndex byTag_;
};

class CellNames {
public:
  explicit CellNames(const CKvMfBrpBlock& block) : block_(block) {}

  NameTree& Tree() { return tree_; }
  // Bad for a node that is made from itself, or from too many. Nothing for null, and for a kind without a
  // name.
  NameId NameOf(const CKvMfBrpNode* node, Spelling spelling = Spelling::kName);
  // Empty for a name that is bad or too long.
  std::string GenerateNodeText(const CKvMfBrpNode* node, bool withReferences);
  const ScopeNames& NamesOf(const CKvMfBrpScope& scope);
  // Of a "ShortBrpLocation" or a location object; nothing for any other object.
  std::optional<NameId> NameOfSupport(const CKvSpecObject* support);

private:
  using Nodes = std::vector<const CKvMfBrpNode*>;

  std::optional<Nodes> ExpandGroupNodes(const CKvMfBrpNode& group, Spelling spelling);

  const CKvMfBrpBlock& block_;
  NameTree tree_;
  std::array<std::vector<std::optional<NameId>>, 4> nodeNames_;  // by spelling and position
  std::unordered_map<const CKvSpecObject*, std::optional<NameId>> supportNames_;
  std::map<const CKvMfBrpScope*, ScopeNames> scopeNames_;
  std::uint64_t expansionSteps_ = 0;
};

}  // namespace norvlumo
