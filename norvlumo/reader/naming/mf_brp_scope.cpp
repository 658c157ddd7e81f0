/*
 * Reads a scope record and later builds the lookups from ids and GUID tags to its nodes. The
 * constructor stores ids alone; ResolveNodeIds turns them into pointers once the block can find
 * its nodes, and BuildGuidMap works on that list, so it comes after. Both indexes hold positions
 * in nodes_, through which the finders reach a node.
 */
#include "norvlumo/reader/naming/mf_brp_scope.h"

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/naming/mf_brp_stream.h"

//   u16  tag  u32 length  11 bytes  i32 feature  [u8]
//   count and node ids  [u16 count and further ids]  u16 count and GUID entries
//   from V5R20: u16 count and words; from V5R21: a word
// Fields in brackets exist from stream version 10 on.
CKvMfBrpScope::CKvMfBrpScope(const CKvMfBrpBlock& block, CKvMfBrpStream& stream) : block_(&block) {
  const bool hasFurtherIds = stream.GetVersion() >= 10;
  const auto readIds = [&](std::int32_t count) {
    // The bytes are claimed before the reserve, so that a damaged count throws before memory is
    // asked for. The product is made in 64 bits: 0x40000000 ids would wrap to 0 bytes in 32.
    norvlumo::CheckedCursor ids = stream.Part(std::uint64_t{4} * static_cast<std::uint32_t>(count));
    nodeIds_.reserve(nodeIds_.size() + static_cast<std::size_t>(count));
    while (!ids.AtEnd()) nodeIds_.push_back(ids.Read<std::int32_t>());
  };

  stream.Skip(2);
  tag_ = stream.Read<std::int32_t>();
  const std::uint32_t length = stream.ReadU32();
  const std::size_t begin = stream.Position();
  stream.Skip(11);
  featureIndex_ = stream.ReadI32();
  if (hasFurtherIds) extraByte_ = stream.ReadU8();

  nodeIdCount_ =
      block.GetRelease() < norvlumo::kR20 ? stream.ReadU16() : std::max(stream.Read<std::int32_t>(), 0);
  readIds(nodeIdCount_);
  // These join the same list but not nodeIdCount_: 3 ids and 2 further ones give 5 ids and 3
  // nodes.
  if (hasFurtherIds) readIds(stream.ReadCount());
  guidCount_ = stream.Read<std::int16_t>();
  for (std::int32_t entry = 0; entry < guidCount_; ++entry) {
    // Unlike in a node's record, an entry without a tag is passed over and the next one is read.
    if (stream.ReadU16() != 0) guidTags_.push_back(stream.ReadI32());
  }
  if (block.GetRelease() >= norvlumo::kR20) stream.Skip(4 * stream.ReadCount());
  if (block.GetRelease() >= norvlumo::kR21) stream.Skip(4);
  endsAtItsLength_ = stream.Position() - begin == length;
}

void CKvMfBrpScope::ResolveNodeIds() {
  nodes_.reserve(static_cast<std::size_t>(nodeIdCount_));
  positionsById_.Reserve(static_cast<std::size_t>(nodeIdCount_));
  for (const std::int32_t id : std::span(nodeIds_).first(static_cast<std::size_t>(nodeIdCount_))) {
    positionsById_.Add(id, nodes_.size());
    // Null is kept for an id without a node, so that positions here and in nodeIds_ agree.
    nodes_.push_back(block_->FindNode(id));
  }
  positionsById_.Sort();
}

void CKvMfBrpScope::BuildGuidMap() {
  positionsByGuidTag_.Reserve(nodes_.size());
  for (std::size_t position = 0; position < nodes_.size(); ++position) {
    // A node without GUID entries is filed under 0.
    if (nodes_[position] != nullptr) positionsByGuidTag_.Add(nodes_[position]->GetGuidTag(), position);
  }
  positionsByGuidTag_.Sort();
}

const CKvMfBrpNode* CKvMfBrpScope::FindNodeByGuidTag(std::int32_t tag) const {
  const auto position = positionsByGuidTag_.Last(tag);
  return position ? nodes_[*position] : nullptr;
}

const CKvMfBrpNode* CKvMfBrpScope::FindFirstNodeByGuidTag(std::int32_t tag) const {
  const auto position = positionsByGuidTag_.First(tag);
  return position ? nodes_[*position] : nullptr;
}

const CKvMfBrpNode* CKvMfBrpScope::FindNodeOfCell(std::int32_t tag) const {
  // Starts one past the last position, where GetNode gives null. Hits at 3 and 1 give 1.
  std::int64_t first = GetNodeCount();
  for (const CKvMfBrpNode* node : block_->FindNodesOfCell(tag)) {
    const auto position = positionsById_.First(node->GetTag());
    // Another node may bear the same tag, so the pointer decides.
    if (position && nodes_[*position] == node) first = std::min<std::int64_t>(first, *position);
  }
  return GetNode(first);
}

CKvSpecObject* CKvMfBrpScope::GetFeature() const {
  return CKvSpecBlock::FindFeature(block_->GetSpecBlock(), static_cast<std::uint32_t>(featureIndex_));
}

bool CKvMfBrpScope::IsBooleanOperationScope() const {
  return CKvSpecObject::IsBooleanOperation(operationFeature_);
}
