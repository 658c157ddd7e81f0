#include "norvlumo/reader/core/base/kv_raw_data.h"

#include <algorithm>
#include <cstring>

#include "norvlumo/format/byte_order.h"

CKvByteBuffer::CKvByteBuffer(std::size_t size) {
  if (size == 0) return;
  block_ = std::make_unique<std::uint8_t[]>(sizeof size + size);
  std::memcpy(block_.get(), &size, sizeof size);
}

CKvByteBuffer::CKvByteBuffer(std::span<const std::uint8_t> bytes) : CKvByteBuffer(bytes.size()) {
  std::ranges::copy(bytes, Bytes().begin());
}

std::span<std::uint8_t> CKvByteBuffer::Bytes() const {
  if (!block_) return {};
  std::size_t size;
  std::memcpy(&size, block_.get(), sizeof size);
  return {block_.get() + sizeof size, size};
}

void CKvByteBuffer::SetByte(std::int64_t index, std::uint8_t byte) {
  if (index >= 0 && index < GetSize(this)) Bytes()[static_cast<std::size_t>(index)] = byte;
}

int CKvByteBuffer::GetByte(const CKvByteBuffer* buffer, std::int64_t index) {
  if (index < 0 || index >= GetSize(buffer)) return -1;
  return GetBytes(buffer)[static_cast<std::size_t>(index)];
}

const std::uint8_t* CKvByteBuffer::GetData(const CKvByteBuffer* buffer) { return GetBytes(buffer).data(); }

std::int32_t CKvByteBuffer::GetSize(const CKvByteBuffer* buffer) {
  return static_cast<std::int32_t>(GetBytes(buffer).size());
}

std::span<const std::uint8_t> CKvByteBuffer::GetBytes(const CKvByteBuffer* buffer) {
  if (buffer == nullptr) return {};
  return buffer->Bytes();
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
