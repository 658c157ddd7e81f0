// The cursor over a container "CATMFBRP". Byte 0 is the version of the stream; byte 2 is 1 when numbers are
// little-endian. The writer's side is part/geometry/attribute_stream.h.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/reader/core/base/checked_cursor.h"

class CKvMfBrpStream : public norvlumo::CheckedCursor {
public:
  // Throws a CKvException for fewer than three bytes, as every read does that passes the end.
  explicit CKvMfBrpStream(std::span<const std::uint8_t> bytes)
      : CheckedCursor(bytes, norvlumo::ByteOrder::kLittle, "Buffer Overflow @ CKvMfBrpStream"),
        version_(Peek<std::uint8_t>()) {
    if (Peek<std::uint8_t>(2) != 1) SetOrder(norvlumo::ByteOrder::kBig);
  }

  std::uint8_t GetVersion() const { return version_; }
  bool IsLittleEndian() const { return Order() == norvlumo::ByteOrder::kLittle; }

  std::uint8_t ReadU8() { return Read<std::uint8_t>(); }
  std::uint16_t ReadU16() { return Read<std::uint16_t>(); }
  std::uint32_t ReadU32() { return Read<std::uint32_t>(); }
  // Little-endian in every stream: ids of features and tags of the geometry are stored so.
  std::int32_t ReadI32() {
    return norvlumo::LoadNumber<std::int32_t>(Take(4).data(), norvlumo::ByteOrder::kLittle);
  }
  // A count of 16 bits. A negative one announces nothing.
  std::int32_t ReadCount() { return std::max<std::int32_t>(Read<std::int16_t>(), 0); }

private:
  std::uint8_t version_;
};
