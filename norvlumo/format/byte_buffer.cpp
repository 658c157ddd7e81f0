/*
 * Holds the parts of the buffer that allocate, and the entry from hex text. The inline writers get
 * here only when the capacity is used up, so most of their calls stay cheap.
 */
#include "norvlumo/format/byte_buffer.h"

#include <algorithm>
#include <utility>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/platform/large_arrays.h"

namespace norvlumo {

void ByteBuffer::Reserve(std::size_t size) {
  // A smaller size changes nothing: the capacity never shrinks here.
  if (size <= bytes_.capacity()) return;
  std::vector<std::uint8_t> larger = platform::ReservedArray<std::uint8_t>(size);
  larger.assign(bytes_.begin(), bytes_.end());
  bytes_ = std::move(larger);
}

void ByteBuffer::Grow(std::size_t count) {
  constexpr std::size_t kSmallestStep = 24;  // allocators hand out no less
  // At least doubles what is held, so many small writes cost few copies: with 100 bytes held and
  // 10 to add, it reserves 200.
  Reserve(bytes_.size() + std::max({count, bytes_.size(), kSmallestStep}));
}

ByteBuffer& ByteBuffer::Hex(std::string_view hexText) {
  if (!hexText.empty()) HexToBytes(hexText, Extend(hexText.size() / 2));
  return *this;
}

}  // namespace norvlumo
