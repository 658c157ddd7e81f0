#include "norvlumo/part/geometry/attribute_stream.h"

#include <algorithm>
#include <string>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/part/geometry/cell_names.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kVersion{{kR10, 10}, {kR20, 12}, {kR21, 13},
                                           {kR23, 14}, {kR24, 15}, {kR29, 16}};
constexpr ByRelease<std::uint8_t> kZerosAtEnd{{kR10, 0}, {kR21, 4}, {kR23, 8}, {kR29, 12}};

// The attributes that every graph has, by what they hold. Their ids count from 1.
constexpr std::uint32_t kFixedAttributes[] = {14, 20, 21, 19};
constexpr std::uint32_t kFirstFixedAttributes[] = {14, 21};
using Payloads = std::span<const std::uint32_t>;
constexpr ByRelease<Payloads> kGraph{{kR10, {}},
                                     {kR18, Payloads(kFirstFixedAttributes).first(1)},
                                     {kR24, kFirstFixedAttributes},
                                     {kR26, kFixedAttributes}};
// Further ones hold the number of a feature, for its cells that others find by name.
constexpr std::uint32_t kHeldCells = 3;

bool HasHeldCells(const GraphicAttributes& feature) {
  return std::ranges::any_of(feature.cells, &AttributeCell::isHeld);
}

// The ids of features follow each other: that of the scope, those of its cells, that of the attribute that
// holds some of them.
std::uint32_t FirstScope(Release release) { return static_cast<std::uint32_t>(kGraph[release].size()) + 1; }
std::uint32_t ScopeAfter(std::uint32_t scope, const GraphicAttributes& feature) {
  return scope + 1 + static_cast<std::uint32_t>(feature.cells.size()) + (HasHeldCells(feature) ? 1 : 0);
}

void AppendRecord(ByteBuffer& output, std::uint16_t type, std::uint32_t id, const ByteBuffer& data) {
  output.U16(type).U32(id).U32(static_cast<std::uint32_t>(data.Size())).Raw(data.Bytes());
}

// The one list entry with which scopes and nodes end: the geometry record that they stand for.
void AppendGeometryRecord(ByteBuffer& data, std::uint32_t record) { data.U16(1).U16(4).U32(record); }

class Composer {
public:
  explicit Composer(const AttributeStream& stream) : stream_(stream), release_(stream.release) {
    for (const std::uint32_t payload : kGraph[release_])
      AppendAttribute(payload, payload == 14 && release_ == kR18 ? 0 : 1, "0");
    fixedCount_ = static_cast<std::uint16_t>(attributeCount_);
  }

  void Append(const GraphicAttributes& feature) {
    // Only from V5R12 on does this tell anything.
    const bool isShown =
        release_ < kR12 ? release_ == kR11 : std::ranges::binary_search(stream_.shownBodies, feature.body);
    const std::uint32_t scope = nextScope_;
    nextScope_ = ScopeAfter(scope, feature);
    lastId_ = scope;
    AppendScope(feature, isShown);
    lastId_ += static_cast<std::uint32_t>(feature.cells.size());

    std::uint32_t holder = 0;
    if (HasHeldCells(feature)) {
      AppendAttribute(kHeldCells, 1, std::to_string(feature.feature));
      holder = lastId_;
    }
    std::uint32_t node = scope;
    for (const AttributeCell& cell : feature.cells)
      AppendNode(++node, scope, cell, isShown, cell.isHeld ? holder : 0);
    nodeCount_ += static_cast<std::uint32_t>(feature.cells.size());
  }

  std::vector<std::uint8_t> Take() {
    ByteBuffer stream;
    stream.Reserve(scopes_.Size() + nodes_.Size() + graph_.Size() + 64);
    stream.U8(kVersion[release_]).U8(0).U8(1).U32(0);
    if (release_ >= kR29) stream.U32(0);
    stream.U32(static_cast<std::uint32_t>(stream_.features.size())).Raw(scopes_.Bytes());
    stream.U32(nodeCount_).Raw(nodes_.Bytes());
    stream.U32(0).U32(attributeCount_).Raw(graph_.Bytes()).U16(fixedCount_);
    for (std::uint32_t id = 1; id <= fixedCount_; ++id) stream.U32(id);
    return stream.ZerosUpTo(stream.Size() + kZerosAtEnd[release_]).Take();
  }

private:
  void AppendAttribute(std::uint32_t payload, std::uint32_t value, const std::string& text) {
    constexpr std::uint16_t kAttribute = 5;
    ByteBuffer data;
    data.U16(1).U16(4).U32(payload).U32(value).U16(static_cast<std::uint16_t>(text.size())).Text(text);
    AppendRecord(graph_, kAttribute, ++lastId_, data);
    ++attributeCount_;
  }

  void AppendScope(const GraphicAttributes& feature, bool isShown) {
    constexpr std::uint16_t kScope = 2;
    const auto count = static_cast<std::uint32_t>(feature.cells.size());
    ByteBuffer scope;
    // The bodies' clock has whole seconds; each has been made at a moment of its own.
    const auto microseconds = static_cast<std::uint32_t>(std::uint64_t{lastId_} * 618'033 % 1'000'000);
    scope.U8(0).U32(stream_.computedAt).U32(microseconds).U16(4).U32(feature.feature).U8(isShown);
    if (release_ < kFirstWithManyCells) {
      scope.U16(static_cast<std::uint16_t>(count));
    } else {
      scope.U32(count);
    }
    for (std::uint32_t i = 1; i <= count; ++i) scope.U32(lastId_ + i);
    AppendGeometryRecord(scope.U16(0), feature.body);
    if (release_ >= kR20) scope.U16(0);
    if (release_ >= kR21) scope.U32(0);
    AppendRecord(scopes_, kScope, lastId_, scope);
  }

  void AppendNode(std::uint32_t id, std::uint32_t scope, const AttributeCell& cell, bool isShown,
                  std::uint32_t holder) {
    constexpr std::uint16_t kNode = 3;
    ByteBuffer node;
    node.U32(scope).U16(0).U8(0);
    const std::string label = LabelBytes(cell.label);
    node.U16(static_cast<std::uint16_t>(label.size())).Text(label);
    node.U16(0).U8(isShown);
    if (release_ >= kR24) node.U8(0);
    if (holder == 0) {
      node.U16(0);
    } else {
      node.U16(1).U32(holder);
    }
    AppendGeometryRecord(node, cell.record);
    if (release_ >= kR17) node.U8(0);
    AppendRecord(nodes_, kNode, id, node);
  }

  const AttributeStream& stream_;
  const Release release_;
  ByteBuffer scopes_, nodes_, graph_;
  std::uint32_t lastId_ = 0;  // of all three
  std::uint32_t nextScope_ = FirstScope(release_);
  std::uint32_t nodeCount_ = 0, attributeCount_ = 0;
  std::uint16_t fixedCount_ = 0;
};

}  // namespace

std::vector<std::uint8_t> AttributeStream::Compose() const {
  Composer composer(*this);
  for (const GraphicAttributes& feature : features) composer.Append(feature);
  return composer.Take();
}

std::map<std::uint32_t, std::uint32_t> AttributeStream::Scopes() const {
  std::map<std::uint32_t, std::uint32_t> scopes;
  std::uint32_t scope = FirstScope(release);
  for (const GraphicAttributes& feature : features) {
    scopes.emplace(feature.feature, scope);
    scope = ScopeAfter(scope, feature);
  }
  return scopes;
}

}  // namespace norvlumo
