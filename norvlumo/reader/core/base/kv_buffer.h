// A whole stream in memory, read in two manners. The stream-style reads never fail: past the end they store
// a missing value and still move on, so a reader runs through a record and looks at the position afterwards.
// The strict reads throw a text.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/ut_string.h"

class CKvBuffer : public CKvObject {
public:
  enum State : std::int32_t { kGood = 0, kNotOpened = -1, kEmptyFile = -2, kPastEnd = -3 };

  // Reads a whole file.
  explicit CKvBuffer(const CUtString& path);
  explicit CKvBuffer(std::vector<std::uint8_t> bytes) : bytes_(std::move(bytes)) {}

  void Clear();
  // Gives the bytes away.
  std::vector<std::uint8_t> Detach();
  void Reset();

  // Whether numbers are stored big-endian.
  void SetSwapped(bool swapped) {
    order_ = swapped ? norvlumo::ByteOrder::kBig : norvlumo::ByteOrder::kLittle;
  }

  std::span<const std::uint8_t> GetBytes() const { return bytes_; }
  std::size_t GetLength() const { return bytes_.size(); }
  std::uint64_t GetPosition() const { return position_; }
  State GetState() const { return state_; }
  bool AtEnd() const { return position_ >= bytes_.size(); }

  // Past the end these stop there and set the state.
  void Skip(std::int32_t count);
  void Seek(std::uint64_t position);
  // Before the beginning these stop there.
  void SeekFromEnd(std::uint64_t count);
  void StepBack(std::int32_t count);
  // Throws "reading failed" when the bytes do not hold the target.
  void SkipChecked(std::int32_t count);
  // The next byte, 0 past the end.
  std::uint8_t PeekByte() const;

  // Stream-style reads.
  CKvBuffer& ReadChar(char& value);
  CKvBuffer& ReadByte(std::uint8_t& value);
  CKvBuffer& ReadInt16(std::int16_t& value);    // never swapped
  CKvBuffer& ReadUInt16(std::uint16_t& value);  // never swapped
  CKvBuffer& ReadInt32(std::int32_t& value);
  CKvBuffer& ReadUInt32(std::uint32_t& value);
  CKvBuffer& ReadRawInt32(std::int32_t& value);  // never swapped
  CKvBuffer& ReadFloat(float& value);
  CKvBuffer& ReadDouble(double& value);
  // A text that the bytes do not hold leaves the target.
  CKvBuffer& ReadText(CUtString& text, std::uint32_t length);
  CKvBuffer& ReadCountedText(CUtString& text);
  std::optional<std::vector<std::uint8_t>> ReadBytes(std::int32_t count);

  // Strict reads: each throws a const char* and leaves the position when the bytes are too few.
  std::uint8_t GetChar();
  std::uint16_t GetShort();
  std::int32_t GetInt();
  double GetDouble();
  void ReadRaw(void* target, std::size_t count);
  // UTF-16 units as UTF-8; nothing for a count below 1 or a text that UTF-8 does not hold.
  std::optional<std::string> ReadWideText(std::int32_t units);

private:
  // Stops at the beginning.
  void MoveBy(std::int64_t count);
  template <typename T>
  std::optional<T> Load(norvlumo::ByteOrder order) const;
  template <typename T>
  CKvBuffer& ReadOr(T& value, T missing, norvlumo::ByteOrder order);
  template <typename T>
  T Get(const char* failure);
  // Moves on in any case.
  std::optional<std::span<const std::uint8_t>> TakeBytes(std::uint64_t count);

  std::vector<std::uint8_t> bytes_;
  std::uint64_t position_ = 0;
  State state_ = kGood;
  norvlumo::ByteOrder order_ = norvlumo::ByteOrder::kLittle;
};
