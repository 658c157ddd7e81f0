// Numbers from and to bytes in a stated order, for any alignment.
#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace norvlumo {

enum class ByteOrder : bool { kLittle, kBig };

namespace detail {
template <typename T>
constexpr bool MustSwap(ByteOrder order) {
  // A single byte has no order. Otherwise the bytes are turned round just when the wanted order is
  // not the machine's.
  return sizeof(T) > 1 && (order == ByteOrder::kBig) != (std::endian::native == std::endian::big);
}
}  // namespace detail

// The bytes 01 02 give 0x0201 as kLittle and 0x0102 as kBig. The caller must make sure that
// sizeof(T) bytes can be read.
template <typename T>
T LoadNumber(const void* bytes, ByteOrder order) {
  unsigned char raw[sizeof(T)];
  std::memcpy(raw, bytes, sizeof(T));
  if (detail::MustSwap<T>(order)) std::reverse(raw, raw + sizeof(T));
  T value;
  std::memcpy(&value, raw, sizeof(T));
  return value;
}

template <typename T>
void StoreNumber(void* bytes, T value, ByteOrder order) {
  // Swapping happens in this copy, so that reals are reversed as bytes and never held as a number
  // with its bytes turned round.
  unsigned char raw[sizeof(T)];
  std::memcpy(raw, &value, sizeof(T));
  if (detail::MustSwap<T>(order)) std::reverse(raw, raw + sizeof(T));
  std::memcpy(bytes, raw, sizeof(T));
}

}  // namespace norvlumo
