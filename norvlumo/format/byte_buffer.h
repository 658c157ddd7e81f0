// Bytes under construction. Records are built here once and take their sizes from what was written.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_order.h"

namespace norvlumo {

// Each writer appends at the end and returns the buffer, so calls can be chained. A record whose
// size is not known yet gets a number as a placeholder, which Patch replaces once the rest is
// written.
class ByteBuffer {
public:
  explicit ByteBuffer(ByteOrder order = ByteOrder::kLittle) : order_(order) {}

  std::size_t Size() const { return bytes_.size(); }
  bool Empty() const { return bytes_.empty(); }
  const std::uint8_t* Data() const { return bytes_.data(); }
  std::span<const std::uint8_t> Bytes() const { return bytes_; }
  // Moves the storage out instead of copying it, so pointers got from Data() before now belong to
  // the result.
  std::vector<std::uint8_t> Take() { return std::move(bytes_); }
  void Reserve(std::size_t size);
  void Clear() { bytes_.clear(); }

  ByteOrder Order() const { return order_; }
  // Converts nothing that is already written. Patch goes by the order set at its own call, so a
  // number has to be patched under the order it was written in.
  void SetOrder(ByteOrder order) { order_ = order; }

  template <typename T>
  ByteBuffer& Number(T value) {
    StoreNumber(Extend(sizeof(T)), value, order_);
    return *this;
  }
  ByteBuffer& U8(std::uint8_t value) {
    MakeRoom(1);
    bytes_.push_back(value);
    return *this;
  }
  ByteBuffer& U16(std::uint16_t value) { return Number(value); }
  ByteBuffer& U32(std::uint32_t value) { return Number(value); }
  ByteBuffer& I32(std::int32_t value) { return Number(value); }
  ByteBuffer& F32(float value) { return Number(value); }
  ByteBuffer& F64(double value) { return Number(value); }
  ByteBuffer& Raw(std::span<const std::uint8_t> bytes) {
    // Room is made first, so that growth goes through Grow and not through the vector's own. The
    // bytes must not lie in this buffer, as growing moves them.
    MakeRoom(bytes.size());
    bytes_.insert(bytes_.end(), bytes.begin(), bytes.end());
    return *this;
  }
  ByteBuffer& Text(std::string_view text) {
    MakeRoom(text.size());
    bytes_.insert(bytes_.end(), text.begin(), text.end());
    return *this;
  }
  ByteBuffer& Hex(std::string_view hexText);
  ByteBuffer& Zeros(std::size_t count) { return ZerosUpTo(bytes_.size() + count); }
  // Fills the last block of that size.
  ByteBuffer& PadTo(std::size_t blockSize) {
    // The outer remainder keeps a full block from getting another: with blocks of 8, 10 bytes get
    // 6 zeros and 16 get none. The block size must not be 0.
    return Zeros((blockSize - bytes_.size() % blockSize) % blockSize);
  }
  ByteBuffer& ZerosUpTo(std::size_t size) {
    // A size already reached leaves the buffer as it is; nothing is cut off.
    if (size > bytes_.size()) Extend(size - bytes_.size());
    return *this;
  }

  // Replaces a number that was written before.
  template <typename T>
  void Patch(std::size_t position, T value) {
    // Overwrites in place and does not extend, so position + sizeof(T) must not exceed Size().
    StoreNumber(bytes_.data() + position, value, order_);
  }

private:
  void MakeRoom(std::size_t count) {
    // Written as a subtraction because size plus count could overflow, while the size never
    // exceeds the capacity.
    if (count > bytes_.capacity() - bytes_.size()) Grow(count);
  }
  void Grow(std::size_t count);
  // Appends so many zeros, and gives the first.
  std::uint8_t* Extend(std::size_t count) {
    MakeRoom(count);
    bytes_.resize(bytes_.size() + count);
    // Taken after the resize. The pointer holds only until the buffer grows again.
    return bytes_.data() + bytes_.size() - count;
  }

  std::vector<std::uint8_t> bytes_;
  ByteOrder order_;
};

}  // namespace norvlumo
