#include "norvlumo/part/attribute_stream.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kVersion{{0, 10}, {10, 12}, {11, 13}, {14, 15}};
constexpr ByRelease<std::uint32_t> kGraphHeadSize{{0, 0}, {10, 29}, {11, 33}, {13, 37}, {14, 66}};

// Empty streams keep up with versions that those of parts never reach.
struct EmptyStream {
  std::uint8_t version;
  std::uint8_t size;
};
constexpr ByRelease<EmptyStream> kEmptyStream{{0, {10, 25}},  {10, {12, 25}}, {11, {13, 29}},
                                              {13, {14, 33}}, {14, {15, 33}}, {19, {16, 41}}};

}  // namespace

std::vector<std::uint8_t> AttributeStreamHead(int releaseIndex, std::uint32_t scopeCount) {
  return ByteBuffer().U8(kVersion[releaseIndex]).U8(0).U8(1).U32(0).U32(scopeCount).Take();
}

std::vector<std::uint8_t> AttributeStreamEnd(int releaseIndex) {
  const std::uint32_t headSize = kGraphHeadSize[releaseIndex];
  return ByteBuffer().U32(headSize).Raw(std::vector<std::uint8_t>(headSize)).U32(0).U16(0).Take();
}

std::vector<std::uint8_t> EmptyAttributeStream(int releaseIndex) {
  const EmptyStream& empty = kEmptyStream[releaseIndex];
  std::vector<std::uint8_t> bytes(empty.size);
  bytes[0] = empty.version;
  bytes[2] = 1;
  return bytes;
}

}  // namespace norvlumo
