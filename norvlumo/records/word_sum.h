// The check sum of geometry streams: the XOR of their words of eight bytes, least significant byte first, the
// last one filled up with zeros. Pieces can be summed up one by one, and sums put one after the other.
#pragma once

#include <bit>
#include <cstdint>
#include <span>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

class WordSum {
public:
  std::uint64_t Value() const { return value_; }
  std::uint32_t Size() const { return size_; }  // of what was summed up

  void Add(std::span<const std::uint8_t> bytes) {
    WordSum piece;
    piece.size_ = static_cast<std::uint32_t>(bytes.size());
    for (; bytes.size() >= 8; bytes = bytes.subspan(8))
      piece.value_ ^= LoadNumber<std::uint64_t>(bytes.data(), ByteOrder::kLittle);
    for (std::size_t i = 0; i < bytes.size(); ++i) piece.value_ ^= std::uint64_t{bytes[i]} << (8 * i);
    Add(piece);
  }
  void Add(const WordSum& next) {
    value_ ^= std::rotl(next.value_, static_cast<int>(8 * (size_ % 8)));
    size_ += next.size_;
  }

private:
  std::uint64_t value_ = 0;
  std::uint32_t size_ = 0;
};

}  // namespace norvlumo
