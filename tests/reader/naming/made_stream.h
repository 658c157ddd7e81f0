// A naming stream made by hand.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/naming/mf_brp_block.h"

namespace norvlumo::testing {

// Turns lists of scopes, nodes and attributes into the bytes of a naming stream, so that a test
// can fill in the fields and have the real reader parse them. The three lists are written in that
// order, each as a count followed by records that carry a tag and their own length. Scopes and
// nodes refer to each other by tag, and nothing here checks that a tag exists. The version and the
// release decide which fields a record has, so both must be set before the bytes are made.
struct MadeStream {
  struct Scope {
    std::int32_t tag = 0;
    std::int32_t feature = 0;
    std::vector<std::int32_t> nodes = {};
    std::vector<std::int32_t> bodies = {};  // 0 for an entry without a tag
  };
  struct Node {
    std::int32_t tag = 0;
    std::int32_t scope = 0;
    std::uint8_t kind = CKvMfBrpNode::kCell;
    std::vector<std::int32_t> children = {};
    std::string flags = {};
    std::vector<std::int32_t> cells = {};
    std::vector<std::uint32_t> keys = {};
    std::string codes = {};
  };
  struct Attribute {
    std::uint32_t key = 0;
    std::vector<std::string> runs = {};  // in hex, as is the next
    std::string second = {};
  };

  std::uint8_t version = 15;
  Release release = kR22;
  ByteOrder order = ByteOrder::kLittle;
  std::vector<Scope> scopes = {};
  std::vector<Node> nodes = {};
  std::vector<Attribute> attributes = {};

  std::vector<std::uint8_t> Bytes() const {
    ByteBuffer out(order);
    out.U8(version).U8(0).U8(order == ByteOrder::kLittle).U32(0);
    if (version == 16) out.U32(1).Hex("010203040506").U32(3).Hex("AABBCC");
    out.U32(Size(scopes));
    for (const Scope& scope : scopes) Record(out, scope.tag, [&] { Append(out, scope); });
    out.U32(Size(nodes));
    for (const Node& node : nodes) Record(out, node.tag, [&] { Append(out, node); });
    // This version ends after the nodes, so attributes that were set are not written.
    if (version == 9) return out.Take();
    out.U32(2).U16(0).U32(Size(attributes));
    for (const Attribute& attribute : attributes) {
      Record(out, static_cast<std::int32_t>(attribute.key), [&] { Append(out, attribute); });
    }
    return out.U16(0).Take();
  }

  void ReadInto(CKvMfBrpBlock& block) const {
    // The stream holds its version but not its release, so the block is told the release before it
    // reads.
    block.SetRelease(release);
    block.Read(Bytes(), false);
  }

private:
  template <typename T = std::uint32_t>
  static T Size(const auto& list) {
    return static_cast<T>(list.size());
  }
  static ByteBuffer& Count(ByteBuffer& out, const auto& list) { return out.U16(Size<std::uint16_t>(list)); }
  static void Words(ByteBuffer& out, const auto& words) {
    for (const auto word : words) out.Number(word);
  }
  // Writes a tag and a zero length, then the fields, then puts the true length in. The length is
  // the last 4 of the 10 header bytes and does not count the header: a record at offset 0 with 12
  // bytes of fields has begin 10, and 12 is patched in at offset 6.
  static void Record(ByteBuffer& out, std::int32_t tag, auto appendFields) {
    const std::size_t begin = out.U16(0).I32(tag).U32(0).Size();
    appendFields();
    out.Patch(begin - 4, static_cast<std::uint32_t>(out.Size() - begin));
  }
  // The value goes through a buffer of its own, so its bytes do not follow the order chosen for
  // the stream.
  static void Little(ByteBuffer& out, std::int32_t value) { out.Raw(ByteBuffer().I32(value).Bytes()); }
  static void Guids(ByteBuffer& out, const std::vector<std::int32_t>& tags) {
    Count(out, tags);
    for (const std::int32_t tag : tags) {
      // Tag 0 becomes an entry of length 0 without bytes, so it still counts: {5, 0} takes 2 + (2
      // + 4) + 2 = 10 bytes.
      out.U16(tag != 0 ? 4 : 0);
      if (tag != 0) Little(out, tag);
    }
  }
  static void Run(ByteBuffer& out, const std::string& hex) {
    // Two hex digits make a byte, so "AABBCC" has the length 3.
    out.U16(static_cast<std::uint16_t>(hex.size() / 2)).Hex(hex);
  }

  void Append(ByteBuffer& out, const Scope& scope) const {
    Little(out.U8(0).U32(0).U32(0).U16(4), scope.feature);
    if (version >= 10) out.U8(7);
    // The count of nodes has 16 bits before kR20 and 32 from then on. It is written while the
    // argument is evaluated, hence ahead of the words.
    Words(release < kR20 ? Count(out, scope.nodes) : out.U32(Size(scope.nodes)), scope.nodes);
    if (version >= 10) out.U16(1).U32(99999999);
    Guids(out, scope.bodies);
    if (release >= kR20) out.U16(1).U32(0);
    if (release >= kR21) out.U32(0);
  }
  void Append(ByteBuffer& out, const Node& node) const {
    Words(Count(out.I32(node.scope), node.children), node.children);
    Count(out.U8(node.kind), node.flags).Text(node.flags);
    Count(out, node.codes).Text(node.codes);
    if (version >= 10) out.U8(0);
    if (version >= 15) out.U8(0);
    // Keys exist from version 10 on, after one byte, or after two from version 15; before that
    // they are left out.
    if (version >= 10) Words(Count(out, node.keys), node.keys);
    Guids(out, node.cells);
    if (release >= kR17) out.U8(0);
  }
  static void Append(ByteBuffer& out, const Attribute& attribute) {
    Count(out, attribute.runs);
    for (const std::string& run : attribute.runs) Run(out, run);
    Run(out.U32(5), attribute.second);
  }
};

}  // namespace norvlumo::testing
