#include "norvlumo/reader/core/kv_raw_data.h"

#include "norvlumo/format/byte_order.h"

void CKvByteBuffer::SetByte(std::int64_t index, std::uint8_t byte) {
  if (index >= 0 && static_cast<std::size_t>(index) < bytes_.size())
    bytes_[static_cast<std::size_t>(index)] = byte;
}

int CKvByteBuffer::GetByte(const CKvByteBuffer* buffer, std::int64_t index) {
  if (index < 0 || index >= GetSize(buffer)) return -1;
  return buffer->bytes_[static_cast<std::size_t>(index)];
}

const std::uint8_t* CKvByteBuffer::GetData(const CKvByteBuffer* buffer) {
  return buffer == nullptr || buffer->bytes_.empty() ? nullptr : buffer->bytes_.data();
}

std::int32_t CKvByteBuffer::GetSize(const CKvByteBuffer* buffer) {
  return buffer == nullptr ? 0 : static_cast<std::int32_t>(buffer->bytes_.size());
}

std::span<const std::uint8_t> CKvByteBuffer::GetBytes(const CKvByteBuffer* buffer) {
  if (buffer == nullptr) return {};
  return buffer->bytes_;
}

const CKvByteBuffer* CKvRawData::GetBuffer(const CKvRawData* data) {
  return data == nullptr || CKvByteBuffer::GetSize(&data->buffer_) == 0 ? nullptr : &data->buffer_;
}

std::int32_t CKvRawData::GetReferencedId(const CKvRawData* data) {
  return GetReferencedId(CKvByteBuffer::GetBytes(GetBuffer(data)));
}

std::int32_t CKvRawData::GetReferencedId(std::span<const std::uint8_t> record) {
  constexpr std::uint8_t kReference = 17;
  constexpr std::size_t kIdOffset = 25;
  if (record.size() < kIdOffset + sizeof(std::int32_t) || record[0] != kReference) return 0;
  return norvlumo::LoadNumber<std::int32_t>(&record[kIdOffset], norvlumo::ByteOrder::kLittle);
}
