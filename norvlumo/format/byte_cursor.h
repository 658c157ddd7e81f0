// A position in borrowed bytes. No read passes the end: what the bytes do not hold is answered with nothing
// and leaves the position. Every reader of stored data stands on this cursor and puts its own missing values
// and error texts on top.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {

class ByteCursor {
public:
  ByteCursor() = default;
  explicit ByteCursor(std::span<const std::uint8_t> bytes, ByteOrder order = ByteOrder::kLittle)
      : bytes_(bytes), order_(order) {}

  std::size_t Size() const { return bytes_.size(); }
  std::size_t Position() const { return position_; }
  std::size_t Remaining() const { return bytes_.size() - position_; }
  bool AtEnd() const { return position_ == bytes_.size(); }
  bool Has(std::uint64_t count) const { return count <= Remaining(); }
  std::span<const std::uint8_t> Bytes() const { return bytes_; }

  ByteOrder Order() const { return order_; }
  void SetOrder(ByteOrder order) { order_ = order; }

  // Both leave the position and answer false when the target lies outside the bytes.
  bool Seek(std::uint64_t position) {
    if (position > bytes_.size()) return false;
    position_ = static_cast<std::size_t>(position);
    return true;
  }
  bool Skip(std::int64_t count) {
    if (count < 0 ? position_ < std::uint64_t{0} - static_cast<std::uint64_t>(count)
                  : !Has(static_cast<std::uint64_t>(count))) {
      return false;
    }
    position_ = static_cast<std::size_t>(position_ + static_cast<std::uint64_t>(count));
    return true;
  }

  template <typename T>
  std::optional<T> Peek(std::size_t ahead = 0) const {
    if (ahead > Remaining() || sizeof(T) > Remaining() - ahead) return std::nullopt;
    return LoadNumber<T>(bytes_.data() + position_ + ahead, order_);
  }
  template <typename T>
  std::optional<T> Read() {
    const std::optional<T> value = Peek<T>();
    if (value) position_ += sizeof(T);
    return value;
  }
  // The next count bytes, borrowed.
  std::optional<std::span<const std::uint8_t>> Take(std::uint64_t count) {
    if (!Has(count)) return std::nullopt;
    const auto taken = bytes_.subspan(position_, static_cast<std::size_t>(count));
    position_ += taken.size();
    return taken;
  }
  std::optional<std::string_view> TakeText(std::uint64_t count) {
    const auto taken = Take(count);
    if (!taken) return std::nullopt;
    return TextOf(*taken);
  }

private:
  std::span<const std::uint8_t> bytes_;
  std::size_t position_ = 0;
  ByteOrder order_ = ByteOrder::kLittle;
};

}  // namespace norvlumo
