// A scope of the naming stream: what one feature did to the B-rep. It names the feature, the bodies of the
// geometry that it made (its GUID tags), and the nodes of their cells.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/tag_index.h"

class CKvMfBrpBlock;
class CKvMfBrpNode;
class CKvMfBrpStream;
class CKvSpecObject;

class CKvMfBrpScope {
public:
  // Reads the record at the stream's position.
  CKvMfBrpScope(const CKvMfBrpBlock& block, CKvMfBrpStream& stream);

  const CKvMfBrpBlock& GetBlock() const { return *block_; }
  std::int32_t GetTag() const { return tag_; }
  std::int32_t GetFeatureIndex() const { return featureIndex_; }
  std::uint8_t GetExtraByte() const { return extraByte_; }
  // Whether the record ended where its length says. Reading does not depend on it.
  bool EndsAtItsLength() const { return endsAtItsLength_; }

  // Tags of records of the geometry. The count is the stored one, which includes entries without a tag.
  std::span<const std::int32_t> GetGuidTags() const { return guidTags_; }
  std::int32_t GetGuidCount() const { return guidCount_; }
  std::int32_t GetGuidTag() const { return GetGuidTagAt(0); }
  std::int32_t GetFirstGuidTag() const { return norvlumo::ElementOr(guidTags_, 0, -1); }
  std::int32_t GetGuidTagAt(std::int32_t index) const { return norvlumo::ElementOr(guidTags_, index, 0); }
  bool FindGuidTag(std::int32_t tag) const { return std::ranges::count(guidTags_, tag) > 0; }

  // Tags of the nodes of its cells. Further ids follow after the count; beyond these, 0.
  std::int32_t GetNodeIdCount() const { return nodeIdCount_; }
  std::int32_t GetNodeId(std::int32_t index) const { return norvlumo::ElementOr(nodeIds_, index, 0); }
  bool FindNodeId(std::int32_t id) const { return positionsById_.First(id).has_value(); }
  // The nodes of these ids; null for an id without one.
  std::span<const CKvMfBrpNode* const> GetNodes() const { return nodes_; }
  std::int32_t GetNodeCount() const { return static_cast<std::int32_t>(nodes_.size()); }
  const CKvMfBrpNode* GetNode(std::int64_t index) const {
    return norvlumo::ElementOr(nodes_, index, nullptr);
  }
  // Of these, the last and the first whose GUID tag that is, and the first that has it among its tags.
  const CKvMfBrpNode* FindNodeByGuidTag(std::int32_t tag) const;
  const CKvMfBrpNode* FindFirstNodeByGuidTag(std::int32_t tag) const;
  const CKvMfBrpNode* FindNodeOfCell(std::int32_t tag) const;

  // The nodes whose records name this scope.
  std::span<const CKvMfBrpNode* const> GetMemberNodes() const { return members_; }
  std::int32_t GetMemberNodeCount() const { return static_cast<std::int32_t>(members_.size()); }
  const CKvMfBrpNode* GetMemberNode(std::int32_t index) const {
    return norvlumo::ElementOr(members_, index, nullptr);
  }

  // The feature of the feature index, which is mostly a solid; null when there is none.
  CKvSpecObject* GetFeature() const;
  // The operation that made this solid. Null until the block's features are linked.
  CKvSpecObject* GetOperationFeature() const { return operationFeature_; }
  bool IsBooleanOperationScope() const;

private:
  friend class CKvMfBrpBlock;

  void ResolveNodeIds();
  void BuildGuidMap();

  const CKvMfBrpBlock* block_;
  CKvSpecObject* operationFeature_ = nullptr;
  std::vector<std::int32_t> nodeIds_;
  std::vector<std::int32_t> guidTags_;
  std::vector<const CKvMfBrpNode*> nodes_;
  std::vector<const CKvMfBrpNode*> members_;
  norvlumo::TagIndex positionsById_;
  norvlumo::TagIndex positionsByGuidTag_;
  std::int32_t tag_ = 0;
  std::int32_t featureIndex_ = 0;
  std::int32_t nodeIdCount_ = 0;
  std::int16_t guidCount_ = 0;
  std::uint8_t extraByte_ = 255;
  bool endsAtItsLength_ = false;
};
