// A node of the naming stream: a cell (face, edge or vertex) as one feature left it, with the nodes that it
// was made from as its children. Nodes are shared among parents, and a damaged stream can link them in a
// circle: WalkChildrenFirst is the way through them.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/compact_list.h"
#include "norvlumo/reader/core/base/tag_index.h"

class CKvMfBrpBlock;
class CKvMfBrpScope;
class CKvMfBrpStream;
class CKvSpecObject;
struct KvRgb;

class CKvMfBrpNode {
public:
  // Any other kind has no name.
  enum Kind : std::int32_t { kCell = 0, kGroup = 1, kSheetMetalCell = 2 };

  // Reads the record at the stream's position, and keeps views of the stream's bytes.
  CKvMfBrpNode(const CKvMfBrpBlock& block, CKvMfBrpStream& stream, std::uint32_t position);

  const CKvMfBrpBlock& GetBlock() const { return *block_; }
  // Among the nodes of the block.
  std::uint32_t GetPosition() const { return position_; }
  std::int32_t GetTag() const { return tag_; }
  std::int32_t GetKind() const { return kind_; }
  std::uint8_t GetExtraByte() const { return extraByte_; }
  // By how many bytes the fields passed the record's length; negative when they left some.
  std::int64_t GetOverrun() const { return overrun_; }

  std::int32_t GetScopeTag() const { return scopeTag_; }
  const CKvMfBrpScope* GetScope() const { return scope_; }
  // Of the scope; -1 and null without one.
  std::int32_t GetFeatureIndex() const;
  CKvSpecObject* GetScopeOperationFeature() const;

  // Null for a tag that names no node.
  std::span<const CKvMfBrpNode* const> GetChildren() const { return {children_.begin(), children_.end()}; }
  std::int32_t GetChildCount() const { return childTags_.Size(); }
  const CKvMfBrpNode* GetChild(std::int32_t index) const {
    return children_.Has(index) ? children_.Data()[index] : nullptr;
  }

  // What tells the cell from the others of its feature. An index outside gives 0, here and below.
  std::span<const std::uint8_t> GetFlagBytes() const { return flagBytes_; }
  std::int32_t GetFlagByteCount() const { return static_cast<std::int32_t>(flagBytes_.size()); }
  std::uint8_t GetFlagByte(std::int32_t index) const { return norvlumo::ElementOr(flagBytes_, index, 0); }
  // The four bytes from that one on, little-endian.
  std::uint32_t GetFlagWord(std::int32_t index) const;
  std::string_view GetFlagBytesText() const { return norvlumo::TextOf(flagBytes_); }
  std::int32_t GetCodeByteCount() const { return static_cast<std::int32_t>(codeBytes_.size()); }
  std::uint8_t GetCodeByte(std::int32_t index) const { return norvlumo::ElementOr(codeBytes_, index, 0); }

  // Keys of the block's graph.
  std::int32_t GetAttributeKeyCount() const { return attributeKeys_.Size(); }
  std::uint32_t GetAttributeKey(std::int32_t index) const {
    return norvlumo::ElementOr(attributeKeys_, index, 0);
  }
  std::uint32_t GetFirstAttributeKey() const { return GetAttributeKey(0); }

  // Tags of the cells that it stands for. An entry that ends the list early has the tag -1; the count is the
  // stored one.
  std::span<const std::int32_t> GetGuidTags() const { return {guidTags_.begin(), guidTags_.end()}; }
  std::int32_t GetGuidCount() const { return guidCount_; }
  std::int32_t GetGuidTag() const { return norvlumo::ElementOr(guidTags_, 0, 0); }
  bool FindGuidTag(std::int32_t tag) const { return std::ranges::count(guidTags_, tag) > 0; }

  // It has flag bytes, or a mirror made it.
  bool IsCollectable() const;
  CKvSpecObject* GetMemberOperationFeature() const;

  // These answer once the block's features are linked.
  CKvSpecObject* GetResolvedFeature() const { return resolvedFeature_; }  // whose result the node stands for
  CKvSpecObject* GetResultFeature() const;  // the same, but for a boolean operation that of its first member
  // Those of the resolved feature's mesh.
  bool GetFeatureColor(KvRgb& color) const;
  bool GetFeatureTransparency(std::int32_t& transparency) const;

private:
  friend class CKvMfBrpBlock;

  // Each after the same for its children.
  void CollectSubtree();
  void ResolveFeature();
  bool SharesBooleanBody(const CKvMfBrpNode& child) const;

  const CKvMfBrpBlock* block_;
  const CKvMfBrpScope* scope_ = nullptr;
  const CKvMfBrpNode* firstMember_ = nullptr;
  CKvSpecObject* resolvedFeature_ = nullptr;
  std::span<const std::uint8_t> flagBytes_;
  std::span<const std::uint8_t> codeBytes_;
  norvlumo::CompactList<std::int32_t> childTags_;
  norvlumo::CompactList<const CKvMfBrpNode*> children_;
  norvlumo::CompactList<std::uint32_t> attributeKeys_;
  norvlumo::CompactList<std::int32_t> guidTags_;
  std::int64_t overrun_ = 0;
  std::uint32_t position_;
  std::int32_t tag_ = 0;
  std::int32_t scopeTag_ = 0;
  std::int16_t guidCount_ = 0;
  std::int8_t kind_ = 0;
  std::uint8_t extraByte_ = 0;
};

namespace norvlumo {

// Finishes the root and the nodes below it, each after its children. `enter` is asked for a node whenever it
// is met, and must answer true once at most. In a circle, one node is finished before a child.
template <typename Enter, typename Finish>
void WalkChildrenFirst(const CKvMfBrpNode& root, Enter enter, Finish finish) {
  if (!enter(root)) return;
  // The step in work stands apart, so that most walks need no list.
  std::pair<const CKvMfBrpNode*, std::int32_t> step{&root, 0};
  std::vector<decltype(step)> above;
  for (auto& [node, next] = step;;) {
    if (next < node->GetChildCount()) {
      const CKvMfBrpNode* child = node->GetChild(next++);
      if (child != nullptr && enter(*child)) above.push_back(std::exchange(step, {child, 0}));
      continue;
    }
    finish(*node);
    if (above.empty()) return;
    step = above.back();
    above.pop_back();
  }
}

}  // namespace norvlumo
