// Raw bytes that the spec model keeps: records whose content belongs to another reader. Queries answer on
// a null object too, since most objects carry none.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "norvlumo/api/export.h"

class NORVLUMO_API CKvByteBuffer {
public:
  CKvByteBuffer() = default;
  explicit CKvByteBuffer(std::size_t size);
  explicit CKvByteBuffer(std::span<const std::uint8_t> bytes);

  void Clear() { block_.reset(); }
  void SetByte(std::int64_t index, std::uint8_t byte);

  // The byte, -1 outside the buffer.
  static int GetByte(const CKvByteBuffer* buffer, std::int64_t index);
  static const std::uint8_t* GetData(const CKvByteBuffer* buffer);
  static std::int32_t GetSize(const CKvByteBuffer* buffer);
  static std::span<const std::uint8_t> GetBytes(const CKvByteBuffer* buffer);

private:
  std::span<std::uint8_t> Bytes() const;

  // The size, then the bytes; null when there are none. Most buffers are shorter than a vector itself.
  std::unique_ptr<std::uint8_t[]> block_;
};

// A reference record: kind byte 17, the identifier of a document's container in bytes 1 to 16, and the id of
// the referenced object in bytes 25 to 28.
class NORVLUMO_API CKvRawData {
public:
  CKvRawData() = default;
  explicit CKvRawData(std::span<const std::uint8_t> bytes) : buffer_(bytes) {}

  void Clear() { buffer_.Clear(); }

  // Null when there are no bytes.
  static const CKvByteBuffer* GetBuffer(const CKvRawData* data);
  // 0 when the record names no object.
  static std::int32_t GetReferencedId(const CKvRawData* data);
  static std::int32_t GetReferencedId(std::span<const std::uint8_t> record);

private:
  CKvByteBuffer buffer_;
};
