#include "norvlumo/part/geometry/attribute_stream.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kVersion{{kR10, 10}, {kR20, 12}, {kR21, 13}, {kR24, 15}};
// The payloads of the graph's attributes, how many of them a release has, and the zeros behind the graph.
constexpr std::uint32_t kGraphPayloads[] = {14, 21};
constexpr ByRelease<std::uint16_t> kGraphAttributeCount{{kR10, 0}, {kR20, 1}, {kR24, 2}};
constexpr ByRelease<std::uint8_t> kZerosBehindGraph{{kR10, 0}, {kR21, 4}, {kR23, 8}};

// Empty streams keep up with versions that those of parts never reach.
struct EmptyStream {
  std::uint8_t version;
  std::uint8_t size;
};
constexpr ByRelease<EmptyStream> kEmptyStream{{kR10, {10, 25}}, {kR20, {12, 25}}, {kR21, {13, 29}},
                                              {kR23, {14, 33}}, {kR24, {15, 33}}, {kR29, {16, 41}}};

}  // namespace

std::vector<std::uint8_t> AttributeStreamHead(Release release, std::uint32_t scopeCount) {
  return ByteBuffer().U8(kVersion[release]).U8(0).U8(1).U32(0).U32(scopeCount).Take();
}

std::vector<std::uint8_t> AttributeStreamEnd(Release release, std::uint32_t freeId) {
  constexpr std::uint16_t kAttribute = 5;
  const std::uint16_t count = kGraphAttributeCount[release];
  ByteBuffer graph;
  graph.U32(0).U32(count);
  for (std::uint32_t i = 0; i < count; ++i) {
    ByteBuffer data;
    data.U16(1).U16(4).U32(kGraphPayloads[i]).U32(1).U16(1).Text("0");
    graph.U16(kAttribute).U32(freeId + i).U32(static_cast<std::uint32_t>(data.Size())).Raw(data.Bytes());
  }
  graph.U16(count);
  for (std::uint32_t i = 0; i < count; ++i) graph.U32(freeId + i);
  return graph.ZerosUpTo(graph.Size() + kZerosBehindGraph[release]).Take();
}

std::vector<std::uint8_t> EmptyAttributeStream(Release release) {
  const EmptyStream& empty = kEmptyStream[release];
  std::vector<std::uint8_t> bytes(empty.size);
  bytes[0] = empty.version;
  bytes[2] = 1;
  return bytes;
}

}  // namespace norvlumo
