// A cursor over stored bytes for readers that give up as a whole: where the bytes do not hold what is asked,
// it throws a CKvException and leaves the position.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/stream_decoding.h"

namespace norvlumo {

class CheckedCursor {
public:
  // The message must outlive the cursor.
  explicit CheckedCursor(std::span<const std::uint8_t> bytes = {}, ByteOrder order = ByteOrder::kLittle,
                         const char* message = "Out of buffer range")
      : bytes_(bytes, order), message_(message) {}

  std::size_t Size() const { return bytes_.Size(); }
  std::size_t Position() const { return bytes_.Position(); }
  std::size_t Remaining() const { return bytes_.Remaining(); }
  bool AtEnd() const { return bytes_.AtEnd(); }
  std::span<const std::uint8_t> Rest() const { return bytes_.Bytes().subspan(bytes_.Position()); }
  void SetOrder(ByteOrder order) { bytes_.SetOrder(order); }
  ByteOrder Order() const { return bytes_.Order(); }

  void Seek(std::uint64_t position) { Check(bytes_.Seek(position)); }
  void Skip(std::int64_t count) { Check(bytes_.Skip(count)); }

  template <typename T>
  T Peek(std::size_t ahead = 0) const {
    return Value(bytes_.Peek<T>(ahead));
  }
  template <typename T>
  T Read() {
    return Value(bytes_.Read<T>());
  }
  std::span<const std::uint8_t> Take(std::uint64_t count) { return Value(bytes_.Take(count)); }
  std::string_view TakeText(std::uint64_t count) { return Value(bytes_.TakeText(count)); }
  // The same order and message over the next count bytes.
  CheckedCursor Part(std::uint64_t count) { return CheckedCursor(Take(count), Order(), message_); }

  std::int32_t ReadCompactInt() { return Value(::ReadCompactInt(bytes_)); }
  std::int16_t ReadCompactInt16() { return Value(::ReadCompactInt16(bytes_)); }
  std::uint32_t ReadMaskedCompactInt() { return Value(::ReadMaskedCompactInt(bytes_)); }

private:
  void Check(bool held) const {
    if (!held) throw CKvException(message_);
  }
  template <typename T>
  T Value(const std::optional<T>& value) const {
    Check(value.has_value());
    return *value;
  }

  ByteCursor bytes_;
  const char* message_;
};

}  // namespace norvlumo
