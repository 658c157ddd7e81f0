// The cursor over the stream of "CATStdCont", the document's layers, filters and drafting standard. A read
// past the end throws a CKvException and leaves the position.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "norvlumo/format/byte_cursor.h"

// A stored text. One of length 0 is absent, which differs from empty.
using StdString = std::optional<std::string>;

class StdStream {
public:
  // Folds two-byte UTF-8 of the Latin-1 range on request.
  explicit StdStream(bool foldLatin1 = false) : foldLatin1_(foldLatin1) {}

  void SetBuffer(std::span<const std::uint8_t> bytes) { bytes_ = norvlumo::ByteCursor(bytes); }

  std::uint8_t ReadU8() { return Read<std::uint8_t>(); }
  std::uint32_t ReadU32() { return Read<std::uint32_t>(); }
  float ReadFloat() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  StdString ReadString();
  void Skip(std::int64_t count);
  void SetPosition(std::uint64_t position);

  std::size_t GetLength() const { return bytes_.Size(); }
  std::size_t GetPosition() const { return bytes_.Position(); }
  // The bytes from the position on.
  std::span<const std::uint8_t> GetRest() const { return bytes_.Bytes().subspan(bytes_.Position()); }

private:
  template <typename T>
  T Read() {
    if (const auto value = bytes_.Read<T>()) return *value;
    ThrowPastEnd();
  }
  [[noreturn]] static void ThrowPastEnd();

  norvlumo::ByteCursor bytes_;
  bool foldLatin1_;
};
