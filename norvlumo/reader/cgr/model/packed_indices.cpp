/*
 * Keeps indices as big-endian bytes, 1 to 4 for each, and checks a whole list against a limit by
 * finding its largest.
 */
#include "norvlumo/reader/cgr/model/packed_indices.h"

#include <algorithm>

#include "norvlumo/format/byte_order.h"

namespace norvlumo {
namespace {

template <std::uint32_t Width>
std::uint32_t LargestIndex(const std::uint8_t* bytes, std::size_t count) {
  std::uint32_t largest = 0;
  std::size_t i = 0;
  // One wide load is quicker than three narrow ones. The last index has no fourth byte.
  for (; Width == 3 && i + 1 < count; ++i) {
    const std::uint8_t* index = bytes + 3 * i;
    // The fourth byte is the next index's first and lands lowest, so it cannot outweigh a larger
    // index: bytes 00 00 05 07 load as 0x0507, and the shift below leaves 5.
    largest = std::max(largest, PackedIndices::Load(index, 4));
  }
  // Changes nothing for other widths, where largest is still 0.
  largest >>= 8;
  for (; i < count; ++i) largest = std::max(largest, PackedIndices::Load(bytes + i * Width, Width));
  return largest;
}

}  // namespace

// Copies the values at full width. As bytes_ is taken from owned_, the class must declare owned_
// first.
PackedIndices::PackedIndices(std::span<const std::uint32_t> values)
    : owned_(values.empty() ? nullptr : std::make_unique<std::uint8_t[]>(values.size_bytes())),
      bytes_(owned_.get()),
      size_(static_cast<std::uint32_t>(values.size())),
      width_(4) {
  for (std::size_t i = 0; i < values.size(); ++i) StoreNumber(&owned_[4 * i], values[i], ByteOrder::kBig);
}

bool PackedIndices::AreBelow(std::uint32_t limit) const {
  constexpr std::uint32_t (*kByWidth[])(const std::uint8_t*, std::size_t) = {
      LargestIndex<1>, LargestIndex<2>, LargestIndex<3>, LargestIndex<4>};
  // An empty list passes even a limit of 0, which its largest index, 0, would fail.
  return size_ == 0 || kByWidth[width_ - 1](bytes_, size_) < limit;
}

}  // namespace norvlumo
