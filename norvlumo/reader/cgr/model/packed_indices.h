// Vertex indices as a CGR stores them: big-endian, all of one width. They are most of a file, so they stay in
// its bytes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

#include "norvlumo/api/export.h"

namespace norvlumo {

class NORVLUMO_API PackedIndices {
public:
  PackedIndices() = default;
  // Borrows the bytes. The width is 1 to 4.
  PackedIndices(std::span<const std::uint8_t> bytes, std::uint32_t width)
      : bytes_(bytes.data()), size_(static_cast<std::uint32_t>(bytes.size() / width)), width_(width) {}
  // For indices that are stored in another way.
  explicit PackedIndices(std::span<const std::uint32_t> values);

  std::uint32_t Size() const { return size_; }
  std::uint32_t operator[](std::size_t index) const { return Load(bytes_ + index * width_, width_); }
  bool AreBelow(std::uint32_t limit) const;

  static std::uint32_t Load(const std::uint8_t* bytes, std::uint32_t width) {
    const auto at = [&](int place) { return std::uint32_t{bytes[place]}; };
    if (width == 3) return at(0) << 16 | at(1) << 8 | at(2);
    if (width == 2) return at(0) << 8 | at(1);
    return width == 1 ? at(0) : at(0) << 24 | at(1) << 16 | at(2) << 8 | at(3);
  }

private:
  std::unique_ptr<std::uint8_t[]> owned_;
  const std::uint8_t* bytes_ = nullptr;
  std::uint32_t size_ = 0;
  std::uint32_t width_ = 1;
};

}  // namespace norvlumo
