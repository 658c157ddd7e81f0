#include "norvlumo/reader/naming/mf_brp_block.h"

#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/naming/mf_brp_stream.h"

namespace {

constexpr std::int64_t kStreamHeadSize = 7;
constexpr std::uint8_t kFirstVersionWithGraph = 10;
constexpr std::uint8_t kVersionWithItems = 16;
constexpr std::size_t kSmallestRecord = 23;
constexpr norvlumo::SpecVersion kLastVersionWithSubtrees = norvlumo::kSpecR9;

void SkipItems(CKvMfBrpStream& stream) {
  for (std::uint32_t left = stream.ReadU32(); left > 0; --left) {
    stream.Skip(6);
    stream.Skip(stream.ReadU32());
  }
}

// With room for as many of the records as the bytes can hold.
template <typename Record>
std::size_t ReadRecordCount(CKvMfBrpStream& stream, std::vector<Record>& records) {
  const auto count = static_cast<std::size_t>(std::max(stream.Read<std::int32_t>(), 0));
  records = norvlumo::platform::ReservedArray<Record>(std::min(count, stream.Remaining() / kSmallestRecord));
  return count;
}

// Two bytes and its tag begin each.
template <typename Read>
void ReadRecord(const char* kind, std::span<const std::uint8_t> bytes, const CKvMfBrpStream& stream,
                Read read) {
  const std::size_t begin = stream.Position();
  try {
    read();
  } catch (CKvException& failure) {
    ReadingPlace place{.record = kind, .byte = begin};
    const auto tag = norvlumo::ByteCursor(bytes, stream.Order()).Peek<std::int32_t>(begin + 2);
    if (tag) place.record += " " + std::to_string(*tag);
    failure.AddPlace(std::move(place));
    throw;
  }
}

// The second step also follows a first that throws.
template <typename First, typename Second>
void InAnyCase(First first, Second second) {
  try {
    first();
  } catch (const CKvException&) {
    second();
    throw;
  }
  second();
}

}  // namespace

CKvMfBrpBlock::CKvMfBrpBlock(SpecBlockSource source) : source_(std::move(source)) {}

CKvMfBrpBlock::~CKvMfBrpBlock() = default;

void CKvMfBrpBlock::Read(std::span<const std::uint8_t> bytes, bool isDrawing) {
  if (IsLoaded()) return;
  state_ = kReading;
  bytes_.assign(bytes.begin(), bytes.end());
  CKvMfBrpStream stream(bytes_);
  try {
    ReadRecords(stream, isDrawing);
  } catch (CKvException& failure) {
    failure.AddPlace({.byte = stream.Position()});
    throw;
  }
}

void CKvMfBrpBlock::ReadRecords(CKvMfBrpStream& stream, bool isDrawing) {
  streamVersion_ = stream.GetVersion();
  isLittleEndian_ = stream.IsLittleEndian();
  stream.Skip(kStreamHeadSize);
  if (streamVersion_ == kVersionWithItems) SkipItems(stream);

  InAnyCase([&] { ReadScopes(stream); }, [&] { IndexScopes(); });
  InAnyCase([&] { ReadNodes(stream); }, [&] { IndexNodes(); });
  LinkNodes();
  if (mirrorIndex_ >= 0) return;
  state_ = kRead;
  if (!isDrawing && streamVersion_ >= kFirstVersionWithGraph) graph_.emplace().Read(stream, display_);
}

void CKvMfBrpBlock::ReadScopes(CKvMfBrpStream& stream) {
  for (const std::size_t count = ReadRecordCount(stream, scopes_); scopes_.size() < count;) {
    ReadRecord("scope", bytes_, stream, [&] { scopes_.emplace_back(*this, stream); });
  }
}

void CKvMfBrpBlock::ReadNodes(CKvMfBrpStream& stream) {
  // Records may overlap, but not so far that the same bytes make lists again and again.
  std::int64_t overlap = 0;
  for (const std::size_t count = ReadRecordCount(stream, nodes_); nodes_.size() < count;) {
    ReadRecord("node", bytes_, stream, [&] {
      const auto position = static_cast<std::uint32_t>(nodes_.size());
      const CKvMfBrpNode& node = nodes_.emplace_back(*this, stream, position);
      overlap += std::max<std::int64_t>(node.GetOverrun(), 0);
      if (overlap > std::ssize(bytes_)) throw CKvException("Overlapping nodes");
    });
  }
}

void CKvMfBrpBlock::IndexScopes() {
  for (std::size_t position = 0; position < scopes_.size(); ++position) {
    const CKvMfBrpScope& scope = scopes_[position];
    scopesByTag_.Add(scope.GetTag(), position);
    if (scope.GetGuidTag() != 0) scopesByGuidTag_.Add(scope.GetGuidTag(), position);
    if (scope.GetFeatureIndex() != 0) scopesByFeature_.Add(scope.GetFeatureIndex(), position);
  }
  for (norvlumo::TagIndex* index : {&scopesByTag_, &scopesByGuidTag_, &scopesByFeature_}) index->Sort();
}

void CKvMfBrpBlock::IndexNodes() {
  const auto indexes = {&nodesByTag_, &nodesByGuidTag_, &nodesByCell_};
  for (norvlumo::TagIndex* index : indexes) index->Reserve(nodes_.size());
  for (const CKvMfBrpNode& node : nodes_) {
    nodesByTag_.Add(node.GetTag(), node.GetPosition());
    nodesByGuidTag_.Add(node.GetGuidTag(), node.GetPosition());
    for (const std::int32_t tag : node.GetGuidTags()) nodesByCell_.Add(tag, node.GetPosition());
  }
  for (norvlumo::TagIndex* index : indexes) index->Sort();
  for (CKvMfBrpNode& node : nodes_) {
    for (const std::int32_t tag : node.childTags_) node.children_.Append(FindNode(tag));
  }
}

void CKvMfBrpBlock::LinkNodes() {
  const CKvSpecBlock* features = GetSpecBlock();
  if (features != nullptr && features->GetSpecVersion() <= kLastVersionWithSubtrees) {
    ForNodesChildrenFirst(&CKvMfBrpNode::CollectSubtree);
  }
  for (const CKvMfBrpNode& node : nodes_) {
    if (const CKvMfBrpScope* scope = node.GetScope()) {
      scopes_[static_cast<std::size_t>(scope - scopes_.data())].members_.push_back(&node);
    }
  }
  for (CKvMfBrpScope& scope : scopes_) {
    scope.ResolveNodeIds();
    scope.BuildGuidMap();
  }
}

void CKvMfBrpBlock::ForNodesChildrenFirst(void (CKvMfBrpNode::*step)()) {
  std::vector<char> isMet(nodes_.size());
  for (const CKvMfBrpNode& root : nodes_) {
    norvlumo::WalkChildrenFirst(
        root, [&](const CKvMfBrpNode& node) { return !std::exchange(isMet[node.GetPosition()], true); },
        [&](const CKvMfBrpNode& node) { (nodes_[node.GetPosition()].*step)(); });
  }
}

const CKvMfBrpScope* CKvMfBrpBlock::ScopeAt(std::optional<std::uint32_t> position) const {
  return position && *position < scopes_.size() ? &scopes_[*position] : nullptr;
}

const CKvMfBrpNode* CKvMfBrpBlock::NodeAt(std::optional<std::uint32_t> position) const {
  return position ? &nodes_[*position] : nullptr;
}

std::vector<const CKvMfBrpNode*> CKvMfBrpBlock::NodesAt(
    std::span<const norvlumo::TagIndex::Entry> entries) const {
  std::vector<const CKvMfBrpNode*> nodes;
  for (const auto& entry : entries) nodes.push_back(&nodes_[entry.position]);
  return nodes;
}

const CKvMfBrpScope* CKvMfBrpBlock::GetScope(std::int32_t index) const {
  return ScopeAt(static_cast<std::uint32_t>(index));
}

const CKvMfBrpScope* CKvMfBrpBlock::GetScopeByTag(std::int32_t tag) const {
  return ScopeAt(scopesByTag_.Last(tag));
}

std::int32_t CKvMfBrpBlock::CountScopesOfGuidTag(std::int32_t guidTag) const {
  return static_cast<std::int32_t>(scopesByGuidTag_.All(guidTag).size());
}

const CKvMfBrpScope* CKvMfBrpBlock::GetScopeOfGuidTag(std::int32_t guidTag, std::int32_t index) const {
  return ScopeAt(scopesByGuidTag_.At(guidTag, index));
}

const CKvMfBrpScope* CKvMfBrpBlock::FindScopeWithFeature(std::int32_t guidTag) const {
  const CKvSpecBlock* features = GetSpecBlock();
  for (const auto& entry : scopesByGuidTag_.All(guidTag)) {
    const CKvMfBrpScope& scope = scopes_[entry.position];
    if (CKvSpecBlock::FindObject(features, static_cast<std::uint32_t>(scope.GetFeatureIndex())))
      return &scope;
  }
  return nullptr;
}

std::int32_t CKvMfBrpBlock::CountScopesOfFeature(std::int32_t featureIndex) const {
  return static_cast<std::int32_t>(scopesByFeature_.All(featureIndex).size());
}

const CKvMfBrpScope* CKvMfBrpBlock::GetScopeOfFeature(std::int32_t featureIndex, std::int32_t index,
                                                      bool isIndexed) const {
  return ScopeAt(scopesByFeature_.At(featureIndex, isIndexed ? index : 0));
}

const CKvMfBrpNode* CKvMfBrpBlock::FindNode(std::int32_t tag) const { return NodeAt(nodesByTag_.Last(tag)); }

const CKvMfBrpNode* CKvMfBrpBlock::FindNodeByKey(std::int32_t guidTag) const {
  return NodeAt(nodesByGuidTag_.First(guidTag));
}

std::vector<const CKvMfBrpNode*> CKvMfBrpBlock::GetDuplicateGuidNodes(std::int32_t guidTag) const {
  const auto all = nodesByGuidTag_.All(guidTag);
  return NodesAt(all.subspan(all.empty() ? 0 : 1));
}

std::vector<const CKvMfBrpNode*> CKvMfBrpBlock::FindNodesOfCell(std::int32_t tag) const {
  return NodesAt(nodesByCell_.All(tag));
}

CKvSpecObject* CKvMfBrpBlock::GetFeatureOf(const CKvMfBrpNode& node) const {
  return CKvSpecBlock::FindObject(GetSpecBlock(), static_cast<std::uint32_t>(node.GetFeatureIndex()));
}

std::int32_t CKvMfBrpBlock::GetFeatureIndexOfTag(std::int32_t guidTag) const {
  if (GetSpecBlock() == nullptr) return 0;
  const CKvMfBrpScope* scope = FindScopeWithFeature(guidTag);
  return scope == nullptr ? -1 : scope->GetFeatureIndex();
}

std::int32_t CKvMfBrpBlock::GetFeatureIndexOfNodeGuid(std::int32_t guidTag) const {
  const CKvMfBrpNode* node = FindNodeByKey(guidTag);
  return node == nullptr ? -1 : node->GetFeatureIndex();
}

void LoadMfBrpContainer(std::span<const std::uint8_t> bytes, V5ContainerStruct& record,
                        CKvMfBrpBlock& block) {
  if (record.error == ReaderError::kPartContainer || block.IsLoaded()) return;
  block.SetRelease(record.release);
  block.Read(bytes, record.drawing);
}
