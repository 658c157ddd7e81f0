/*
 * Turns a node record into fields and later settles which feature the node's geometry is credited
 * to. The constructor keeps the child tags and looks up the scope at once; children_ has to be
 * filled before the two later passes. CollectSubtree finds the first collectable node at or below
 * this one, and ResolveFeature takes the operation feature of the scope or the result of a child.
 * Both build on what the children have worked out, so they go children first, and the scopes'
 * operation features must be set by then.
 */
#include "norvlumo/reader/naming/mf_brp_node.h"

#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/naming/mf_brp_stream.h"

//   u16  tag  u32 length  scope tag  count and child tags  u8 kind
//   count and flag bytes  count and code bytes
//   from stream version 10: u8, from 15 another, then count and attribute keys
//   count and GUID entries
//   from V5R17: u8
// Earlier versions of this library left the last byte out. It is then taken from the next record, which
// begins at the length anyway.
CKvMfBrpNode::CKvMfBrpNode(const CKvMfBrpBlock& block, CKvMfBrpStream& stream, std::uint32_t position)
    : block_(&block), position_(position) {
  stream.Skip(2);
  tag_ = stream.Read<std::int32_t>();
  const std::uint64_t length = stream.ReadU32();
  const std::uint64_t end = stream.Position() + length;
  scopeTag_ = stream.Read<std::int32_t>();
  for (std::int32_t left = stream.ReadCount(); left > 0; --left)
    childTags_.Append(stream.Read<std::int32_t>());
  kind_ = stream.Read<std::int8_t>();
  flagBytes_ = stream.Take(static_cast<std::uint64_t>(stream.ReadCount()));
  codeBytes_ = stream.Take(static_cast<std::uint64_t>(stream.ReadCount()));
  if (stream.GetVersion() >= 10) {
    extraByte_ = stream.ReadU8();
    if (stream.GetVersion() >= 15) stream.Skip(1);
    for (std::int32_t left = stream.ReadCount(); left > 0; --left) attributeKeys_.Append(stream.ReadU32());
  }
  guidCount_ = stream.Read<std::int16_t>();
  // A negative count reads nothing. An entry without a tag ends the list: a stored count of 3
  // whose second entry has none gives the first tag and -1, and the third entry is not read.
  for (std::int32_t entry = 0; entry < guidCount_; ++entry) {
    const bool hasTag = stream.Read<std::int16_t>() > 0;
    guidTags_.Append(hasTag ? stream.ReadI32() : -1);
    if (!hasTag) break;
  }
  if (block.GetRelease() >= norvlumo::kR17) stream.Skip(1);
  // The difference is unsigned and wraps for unread bytes: fields ending at 98 with the end at 100
  // give -2 after the cast.
  overrun_ = static_cast<std::int64_t>(stream.Position() - end);
  stream.Seek(end);
  scope_ = block.GetScopeByTag(scopeTag_);
}

std::int32_t CKvMfBrpNode::GetFeatureIndex() const {
  return scope_ == nullptr ? -1 : scope_->GetFeatureIndex();
}

CKvSpecObject* CKvMfBrpNode::GetScopeOperationFeature() const {
  return scope_ == nullptr ? nullptr : scope_->GetOperationFeature();
}

std::uint32_t CKvMfBrpNode::GetFlagWord(std::int32_t index) const {
  // The cast below would turn a negative index into a huge offset.
  if (index < 0) return 0;
  return norvlumo::ByteCursor(flagBytes_).Peek<std::uint32_t>(static_cast<std::size_t>(index)).value_or(0);
}

bool CKvMfBrpNode::IsCollectable() const {
  return !flagBytes_.empty() ||
         (scope_ != nullptr && CKvSpecObject::IsOfType(scope_->GetFeature(), spec_type::kMirror));
}

void CKvMfBrpNode::CollectSubtree() {
  if (IsCollectable()) firstMember_ = this;
  for (const CKvMfBrpNode* child : children_) {
    // The first child in order that has a member wins. In a circle, a child not yet finished adds
    // nothing.
    if (firstMember_ == nullptr && child != nullptr) firstMember_ = child->firstMember_;
  }
}

CKvSpecObject* CKvMfBrpNode::GetMemberOperationFeature() const {
  return firstMember_ == nullptr ? nullptr : firstMember_->GetScopeOperationFeature();
}

void CKvMfBrpNode::ResolveFeature() {
  constexpr std::size_t kOwnResultCodeBytes = 7;
  if (scope_ == nullptr) return;
  resolvedFeature_ = scope_->GetOperationFeature();
  if (kind_ == kCell || (kind_ == kGroup && codeBytes_.size() == kOwnResultCodeBytes)) return;
  for (const CKvMfBrpNode* child : children_) {
    if (child == nullptr) continue;
    // The size counts null children too: a null beside one real child makes two, and a group then
    // needs the shared body to take over the child's result. A sheet metal cell takes over that of
    // an only child.
    if (children_.Size() == 1 || (kind_ == kGroup && SharesBooleanBody(*child))) {
      resolvedFeature_ = child->GetResultFeature();
      return;
    }
  }
}

// Needs a scope, which ResolveFeature has checked.
bool CKvMfBrpNode::SharesBooleanBody(const CKvMfBrpNode& child) const {
  const CKvSpecObject* result = child.GetResultFeature();
  return scope_->IsBooleanOperationScope() && result != nullptr &&
         CKvSpecObject::GetBodyId(scope_->GetOperationFeature()) == CKvSpecObject::GetBodyId(result);
}

CKvSpecObject* CKvMfBrpNode::GetResultFeature() const {
  // One step is all: a member is its own first member.
  const bool isPassedOn = firstMember_ != nullptr && CKvSpecObject::IsBooleanOperation(resolvedFeature_);
  return isPassedOn ? firstMember_->resolvedFeature_ : resolvedFeature_;
}

bool CKvMfBrpNode::GetFeatureColor(KvRgb& color) const {
  return CKvSpecObject::FindMeshColor(resolvedFeature_, color, true);
}

bool CKvMfBrpNode::GetFeatureTransparency(std::int32_t& transparency) const {
  return CKvSpecObject::FindMeshTransparency(resolvedFeature_, transparency, true);
}
