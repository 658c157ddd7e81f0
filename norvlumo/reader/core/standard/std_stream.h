// The cursor over the stream of "CATStdCont", the document's layers, filters and drafting standard. A read
// past the end throws a CKvException and leaves the position.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "norvlumo/reader/core/base/checked_cursor.h"

// A stored text. One of length 0 is absent, which differs from empty.
using StdString = std::optional<std::string>;

class StdStream {
public:
  // Folds two-byte UTF-8 of the Latin-1 range on request.
  explicit StdStream(bool foldLatin1 = false) : foldLatin1_(foldLatin1) {}

  void SetBuffer(std::span<const std::uint8_t> bytes) {
    bytes_ = norvlumo::CheckedCursor(bytes, norvlumo::ByteOrder::kLittle, "Out of buffer range @ Std Stream");
  }

  std::uint8_t ReadU8() { return bytes_.Read<std::uint8_t>(); }
  std::uint32_t ReadU32() { return bytes_.Read<std::uint32_t>(); }
  float ReadFloat() { return bytes_.Read<float>(); }
  double ReadDouble() { return bytes_.Read<double>(); }
  std::uint8_t PeekU8() const { return bytes_.Peek<std::uint8_t>(); }
  StdString ReadString();
  void Skip(std::int64_t count) { bytes_.Skip(count); }
  void SetPosition(std::uint64_t position) { bytes_.Seek(position); }

  std::size_t GetLength() const { return bytes_.Size(); }
  std::size_t GetPosition() const { return bytes_.Position(); }
  // The bytes from the position on.
  std::span<const std::uint8_t> GetRest() const { return bytes_.Rest(); }

private:
  norvlumo::CheckedCursor bytes_;
  bool foldLatin1_;
};
