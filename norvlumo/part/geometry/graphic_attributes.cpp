/*
 * Turns the attributes of one feature into a scope record and a node record for each cell, in two
 * separate buffers. The scope lists its nodes before they are written and each node refers back to
 * the scope, so both loops must number alike: with id 10 and three cells the nodes are 11 to 13,
 * and those ids must be free.
 */
#include "norvlumo/part/geometry/graphic_attributes.h"

#include <string>

namespace norvlumo {
namespace {

// A record is its type, its id, its length and its data.
void AppendRecord(ByteBuffer& output, std::uint16_t type, std::uint32_t id, const ByteBuffer& data) {
  output.U16(type).U32(id).U32(static_cast<std::uint32_t>(data.Size())).Raw(data.Bytes());
}

// The one list entry with which scopes and nodes end: the geometry record that they stand for.
void AppendGeometryRecord(ByteBuffer& data, std::uint32_t record) { data.U16(1).U16(4).U32(record); }

}  // namespace

void GraphicAttributes::AppendTo(Release release, ByteBuffer& scopes, ByteBuffer& nodes) const {
  constexpr std::uint16_t kScope = 2, kNode = 3;
  // Without a flag of its own a feature gets 1 from kR12 up to, but not including, kR24.
  const std::uint8_t flagByte = flag.value_or(release >= kR12 && release < kR24) ? 1 : 0;
  const auto count = static_cast<std::uint32_t>(cells.size());

  ByteBuffer scope;
  scope.U8(0).Hex(type).U16(4).U32(feature).U8(flagByte);
  if (release < kFirstWithManyCells) {
    // The caller must keep to kMostEarlyCells here, or the count would wrap.
    scope.U16(static_cast<std::uint16_t>(count));
  } else {
    scope.U32(count);
  }
  for (std::uint32_t i = 1; i <= count; ++i) scope.U32(id + i);
  scope.U16(0);
  AppendGeometryRecord(scope, body);
  if (release >= kR20) scope.U16(0);
  if (release >= kR21) scope.U32(0);
  AppendRecord(scopes, kScope, id, scope);

  std::uint32_t nodeId = id;
  for (const AttributeCell& cell : cells) {
    ByteBuffer node;
    node.U32(id).U16(0).U8(0);
    if (cell.label == 0) {
      node.U16(0);
    } else {
      const std::string label = std::to_string(cell.label);
      // The length covers the 4 bytes of the count and the digits: label 45 gives 6, then 2, then
      // "45".
      node.U16(static_cast<std::uint16_t>(4 + label.size()));
      node.U32(static_cast<std::uint32_t>(label.size())).Text(label);
    }
    node.U16(0).U8(flagByte);
    if (release >= kR24) node.U8(0);
    node.U16(0);
    AppendGeometryRecord(node, cell.record);
    if (release >= lastByteFrom) node.U8(0);
    AppendRecord(nodes, kNode, ++nodeId, node);
  }
}

}  // namespace norvlumo
