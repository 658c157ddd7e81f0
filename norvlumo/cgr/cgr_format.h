// What all streams of a CGR share. Numbers are little-endian, but for vertex indices and the lists of
// streams.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

// Before this release a CGR is flat: a header and the scene graph.
inline constexpr Release kFirstCgrWithBlocks = kR12;
// From here on: the new layout of nodes, the ids of faces and edges in a stream of their own, annotations.
inline constexpr Release kFirstNewCgrLayout = kR14;
// From here on the nodes of annotations stand inside their description, which is compressed.
inline constexpr Release kFirstPackedAnnotations = kR17;

// The format has not changed since V5R19.
inline constexpr ByRelease<std::uint32_t> kCgrReleaseCode{
    {kR10, 1101050}, {kR11, 1101110}, {kR12, 1101240}, {kR13, 1101340}, {kR14, 1101430},
    {kR15, 1101510}, {kR16, 1101610}, {kR17, 1101730}, {kR18, 1101860}, {kR19, 1101910}};

// Readers take no deeper nesting of collections.
inline constexpr int kDeepestCollection = 256;

// Three floats that every wire, and every body of the old layout, has the same.
inline constexpr std::string_view kTolerances = "CDCC4C3EDB0F493FA5D46853";
// A count is a byte below 255, else 255 and four bytes. Many records have the long form for any count.
inline ByteBuffer& AppendLongCount(ByteBuffer& bytes, std::size_t count) {
  return bytes.U8(255).U32(static_cast<std::uint32_t>(count));
}
inline ByteBuffer& AppendCount(ByteBuffer& bytes, std::size_t count) {
  return count < 255 ? bytes.U8(static_cast<std::uint8_t>(count)) : AppendLongCount(bytes, count);
}

inline ByteBuffer& AppendFloats(ByteBuffer& bytes, std::span<const float> values) {
  for (const float value : values) bytes.F32(value);
  return bytes;
}

// After the id of a face or an edge: a length, a code of two digits, and values with the most significant
// byte first.
ByteBuffer& AppendShape(ByteBuffer& bytes, const ExactShape& shape, Release release, bool isOfCurve = false);

constexpr bool HoldsItems(const void* items, int count) {
  return count == 0 || (count > 0 && items != nullptr);
}

}  // namespace norvlumo
