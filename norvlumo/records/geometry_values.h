// The values in geometry records. V5R20, and all from V5R22 on, write integers in a compact form, whose first
// byte tells its length; the others write them plainly.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

constexpr bool HasCompactIntegers(Release release) { return release == kR20 || release >= kR22; }

// The compact form of -64 to 63.
constexpr std::uint8_t CompactByte(std::int32_t value) {
  return static_cast<std::uint8_t>(value >= 0 ? value << 2 | 1 : ~value << 2 | 3);
}

inline void AppendLong(ByteBuffer& data, Release release, std::int32_t value) {
  if (HasCompactIntegers(release)) data.U8(0x10);
  data.I32(value);
}

inline void AppendShort(ByteBuffer& data, Release release, int value) {
  if (HasCompactIntegers(release)) data.U8(0x08);
  data.U16(static_cast<std::uint16_t>(value));
}

// Signs and codes: one byte in the compact form, else two.
inline void AppendSmall(ByteBuffer& data, Release release, int value) {
  if (HasCompactIntegers(release)) {
    data.U8(CompactByte(value));
  } else {
    data.U16(static_cast<std::uint16_t>(value));
  }
}

inline void AppendReals(ByteBuffer& data, std::span<const double> values) {
  for (const double value : values) data.F64(value);
}
inline void AppendReals(ByteBuffer& data, std::initializer_list<double> values) {
  AppendReals(data, std::span(values.begin(), values.size()));
}

inline void AppendVectors(ByteBuffer& data, std::span<const KvWVector> vectors) {
  for (const KvWVector& vector : vectors) data.F64(vector.x).F64(vector.y).F64(vector.z);
}
inline void AppendVectors(ByteBuffer& data, std::initializer_list<KvWVector> vectors) {
  AppendVectors(data, std::span(vectors.begin(), vectors.size()));
}

inline void AppendPairs(ByteBuffer& data, std::span<const KvWLimit> pairs) {
  for (const KvWLimit& pair : pairs) data.F64(pair.first).F64(pair.second);
}
inline void AppendPairs(ByteBuffer& data, std::initializer_list<KvWLimit> pairs) {
  AppendPairs(data, std::span(pairs.begin(), pairs.size()));
}

}  // namespace norvlumo
