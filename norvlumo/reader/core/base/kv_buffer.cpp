/*
 * Reads numbers, texts and raw bytes from an array in memory at a position that may run past its
 * end. The Read methods for numbers give a missing value there and move on all the same, so a run
 * of them needs no checks between. The Get methods, ReadRaw and SkipChecked throw a C string
 * instead and leave the position. Seek brings the position back into the bytes and notes in the
 * state that it was beyond them.
 */
#include "norvlumo/reader/core/base/kv_buffer.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/base/text_helpers.h"

using norvlumo::ByteOrder;

CKvBuffer::CKvBuffer(const CUtString& path) {
  auto content = norvlumo::platform::ReadFile(path.GetText());
  if (!content) {
    state_ = kNotOpened;
  } else if (content->empty()) {
    state_ = kEmptyFile;
  } else {
    bytes_ = *std::move(content);
  }
}

void CKvBuffer::Clear() { Detach(); }

std::vector<std::uint8_t> CKvBuffer::Detach() {
  Reset();
  return std::exchange(bytes_, {});
}

void CKvBuffer::Reset() {
  position_ = 0;
  state_ = kGood;
}

void CKvBuffer::MoveBy(std::int64_t count) {
  const auto distance = static_cast<std::uint64_t>(count);
  // Going back relies on unsigned wrapping. For -5, 0 - distance is 5: from position 3 the result
  // is 0, from 8 the sum wraps round to 3.
  position_ = count < 0 && position_ < 0 - distance ? 0 : position_ + distance;
}

void CKvBuffer::Skip(std::int32_t count) {
  // This stops at the start by itself; the Seek after it stops at the end.
  MoveBy(count);
  Seek(position_);
}

void CKvBuffer::Seek(std::uint64_t position) {
  if (position > bytes_.size()) state_ = kPastEnd;
  position_ = std::min<std::uint64_t>(position, bytes_.size());
}

void CKvBuffer::SeekFromEnd(std::uint64_t count) {
  position_ = bytes_.size() - std::min<std::uint64_t>(count, bytes_.size());
}

// Widened before the sign changes, as the lowest 32-bit value has no positive counterpart.
void CKvBuffer::StepBack(std::int32_t count) { MoveBy(-std::int64_t{count}); }

void CKvBuffer::SkipChecked(std::int32_t count) {
  norvlumo::ByteCursor cursor(bytes_);
  // The steps are tried on a cursor of its own, so a failure leaves the position here untouched.
  if (!cursor.Seek(position_) || !cursor.Skip(count)) throw "reading failed";
  position_ = cursor.Position();
}

std::uint8_t CKvBuffer::PeekByte() const { return Load<std::uint8_t>(order_).value_or(0); }

template <typename T>
std::optional<T> CKvBuffer::Load(ByteOrder order) const {
  return norvlumo::ByteCursor(bytes_, order).Peek<T>(position_);
}

template <typename T>
CKvBuffer& CKvBuffer::ReadOr(T& value, T missing, ByteOrder order) {
  value = Load<T>(order).value_or(missing);
  // Moves even when nothing was there: with two bytes left, ReadInt32 gives kNotFound and ends two
  // past the end.
  position_ += sizeof(T);
  return *this;
}

CKvBuffer& CKvBuffer::ReadChar(char& value) { return ReadOr(value, '\0', order_); }
CKvBuffer& CKvBuffer::ReadByte(std::uint8_t& value) { return ReadOr<std::uint8_t>(value, 0, order_); }
CKvBuffer& CKvBuffer::ReadInt16(std::int16_t& value) {
  // Little-endian whatever the order of the buffer, as are ReadUInt16 and ReadRawInt32.
  return ReadOr(value, static_cast<std::int16_t>(0x8001), ByteOrder::kLittle);
}
CKvBuffer& CKvBuffer::ReadUInt16(std::uint16_t& value) {
  return ReadOr<std::uint16_t>(value, 0, ByteOrder::kLittle);
}
CKvBuffer& CKvBuffer::ReadInt32(std::int32_t& value) { return ReadOr(value, norvlumo::kNotFound, order_); }
CKvBuffer& CKvBuffer::ReadUInt32(std::uint32_t& value) {
  return ReadOr(value, static_cast<std::uint32_t>(norvlumo::kNotFound), order_);
}
CKvBuffer& CKvBuffer::ReadRawInt32(std::int32_t& value) {
  return ReadOr(value, norvlumo::kNotFound, ByteOrder::kLittle);
}
CKvBuffer& CKvBuffer::ReadFloat(float& value) {
  return ReadOr(value, static_cast<float>(norvlumo::kMissingReal), order_);
}
CKvBuffer& CKvBuffer::ReadDouble(double& value) { return ReadOr(value, norvlumo::kMissingReal, order_); }

std::optional<std::span<const std::uint8_t>> CKvBuffer::TakeBytes(std::uint64_t count) {
  norvlumo::ByteCursor cursor(bytes_);
  const auto bytes = cursor.Seek(position_) ? cursor.Take(count) : std::nullopt;
  // Moves on after a failure too. The bytes given are a view into the buffer and must be used
  // before it changes.
  position_ += count;
  return bytes;
}

CKvBuffer& CKvBuffer::ReadText(CUtString& text, std::uint32_t length) {
  // When the bytes are not there, the text keeps its former value.
  if (const auto bytes = TakeBytes(length)) {
    text = CUtString(norvlumo::TextOf(*bytes));
  }
  return *this;
}

CKvBuffer& CKvBuffer::ReadCountedText(CUtString& text) {
  std::uint8_t length = 0;
  return ReadByte(length).ReadText(text, length);
}

std::optional<std::vector<std::uint8_t>> CKvBuffer::ReadBytes(std::int32_t count) {
  // A negative count would turn into a huge one in the cast below. Here the position does not
  // move.
  if (count <= 0) return std::nullopt;
  const auto bytes = TakeBytes(static_cast<std::uint64_t>(count));
  if (!bytes) return std::nullopt;
  return std::vector<std::uint8_t>(bytes->begin(), bytes->end());
}

template <typename T>
T CKvBuffer::Get(const char* failure) {
  const auto value = Load<T>(order_);
  if (!value) throw failure;
  position_ += sizeof(T);
  return *value;
}

std::uint8_t CKvBuffer::GetChar() { return Get<std::uint8_t>("reading char failed"); }
std::uint16_t CKvBuffer::GetShort() { return Get<std::uint16_t>("reading short failed"); }
std::int32_t CKvBuffer::GetInt() { return Get<std::int32_t>("reading int failed"); }
double CKvBuffer::GetDouble() { return Get<double>("reading double failed"); }

void CKvBuffer::ReadRaw(void* target, std::size_t count) {
  // The first test keeps the subtraction from wrapping when earlier reads have run past the end.
  if (position_ > bytes_.size() || count > bytes_.size() - position_) throw "reading failed";
  // With nothing to copy at the very end, the index would already be out of range.
  if (count > 0) std::memcpy(target, &bytes_[position_], count);
  position_ += count;
}

std::optional<std::string> CKvBuffer::ReadWideText(std::int32_t units) {
  if (units < 1) return std::nullopt;
  std::u16string text;
  while (units-- > 0) text += static_cast<char16_t>(GetShort());
  // All units are consumed, but the text ends at the first null: A, B, null, C gives "AB" and
  // moves the position by 8 bytes.
  return Utf16ToUtf8(std::u16string_view(text).substr(0, text.find(u'\0')));
}
