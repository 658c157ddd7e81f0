// The values in geometry records. V5R20, and all from V5R22 on, write integers in a compact form, whose first
// byte tells its length; the others write them plainly.
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

constexpr bool HasCompactIntegers(Release release) { return release == kR20 || release >= kR22; }

// A number in its compact form, which is always the shortest. The lowest two bits of the first byte are 01
// for a number below 64 in its other bits; else they are 00, and the byte tells how many bytes follow: 04,
// 08, 0C,
// 10. A negative number is inverted first, and has 2 added to that byte.
struct CompactInteger {
  std::array<std::uint8_t, 5> bytes{};
  std::uint8_t size = 1;

  explicit constexpr CompactInteger(std::int32_t value) {
    const std::uint8_t sign = value < 0 ? 2 : 0;
    std::uint32_t rest = static_cast<std::uint32_t>(value < 0 ? ~value : value);
    if (rest < 64) {
      bytes[0] = static_cast<std::uint8_t>(rest << 2 | sign | 1);
      return;
    }
    for (; rest > 0; rest >>= 8) bytes[size++] = static_cast<std::uint8_t>(rest);
    bytes[0] = static_cast<std::uint8_t>((size - 1) << 2 | sign);
  }

  constexpr std::span<const std::uint8_t> Bytes() const { return {bytes.data(), size}; }
};

inline void AppendLong(ByteBuffer& data, Release release, std::int32_t value) {
  if (HasCompactIntegers(release)) {
    data.Raw(CompactInteger(value).Bytes());
  } else {
    data.I32(value);
  }
}

// Of numbers with 16 bits, one byte after the first is enough up to 4095: the first one's upper half holds
// what is above 255.
inline void AppendShort(ByteBuffer& data, Release release, int value) {
  const auto number = static_cast<std::int16_t>(value);
  const int rest = number < 0 ? ~number : number;
  if (!HasCompactIntegers(release)) {
    data.U16(static_cast<std::uint16_t>(number));
  } else if (rest < 64 || rest > 0xFFF) {
    data.Raw(CompactInteger(number).Bytes());
  } else {
    data.U8(static_cast<std::uint8_t>(rest >> 8 << 4 | 4 | (number < 0 ? 2 : 0)));
    data.U8(static_cast<std::uint8_t>(rest));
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
