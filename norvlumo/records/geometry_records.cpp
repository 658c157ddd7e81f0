/*
 * Collects the geometry records of an entity in one buffer and writes them out by rising id. Begin
 * notes where a record's data starts and puts the references there; the caller appends its values
 * behind them, and the next Begin or the buffer's end closes the record. Compose then sets a head
 * before each stretch of data.
 */
#include "norvlumo/records/geometry_records.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

// From one record to another.
CompactInteger Distance(std::uint32_t from, std::uint32_t to) {
  // The unsigned difference wraps, so a step back comes out negative: from 10 to 7 gives -3.
  return CompactInteger(static_cast<std::int32_t>(to - from));
}

}  // namespace

void AppendVarInt(ByteBuffer& buffer, std::uint32_t value) {
  if (value < 0x80) {
    buffer.U8(static_cast<std::uint8_t>(0x80 | value));
    return;
  }
  // The first byte gets bit 8 << i for each byte i that follows. 0x1200 has a zero low byte, which
  // is skipped, and becomes 10 12. The high bit stays clear, which tells this form from the short
  // one.
  std::array<std::uint8_t, 5> bytes{};
  std::size_t size = 1;
  for (int i = 0; i < 4; ++i) {
    const auto byte = static_cast<std::uint8_t>(value >> (8 * i));
    if (byte == 0) continue;
    bytes[0] |= static_cast<std::uint8_t>(8 << i);
    bytes[size++] = byte;
  }
  buffer.Raw({bytes.data(), size});
}

ByteBuffer& GeometryRecords::Begin(record_type::Code type, std::uint32_t id,
                                   std::span<const std::uint32_t> references, std::uint8_t flags) {
  const record_type::Form& form = record_type::FormOfCode(type);
  records_.push_back({form, flags, id, data_.Size()});
  if (!form.HasFixedChildren() || !HasDistances()) {
    AppendVarInt(data_, static_cast<std::uint32_t>(references.size()));
  }
  for (const std::uint32_t reference : references) {
    if (HasDistances()) {
      // Record 12 that refers to 9 stores 3, a positive distance.
      data_.Raw(Distance(reference, id).Bytes());
    } else {
      AppendVarInt(data_, reference);
    }
  }
  return data_;
}

ByteBuffer GeometryRecords::Compose(std::uint32_t& lastId) const {
  // Reached before V5R20: three single bytes, two of type code, four each of length and id.
  constexpr std::size_t kLongestHead = 13;
  ByteBuffer bytes;
  bytes.Reserve(data_.Size() + records_.size() * kLongestHead);
  std::vector<std::size_t> order(records_.size());
  std::iota(order.begin(), order.end(), 0);
  // Indexes are sorted, not the records: a record's data ends where that of the next one begun
  // starts, which needs the old order.
  std::ranges::sort(order, {}, [&](std::size_t i) { return records_[i].id; });
  for (const std::size_t i : order) {
    const Record& record = records_[i];
    const std::size_t end = i + 1 < records_.size() ? records_[i + 1].start : data_.Size();
    AppendHead(bytes, record, end - record.start, lastId);
    bytes.Raw(data_.Bytes().subspan(record.start, end - record.start));
    lastId = record.id;
  }
  return bytes;
}

void GeometryRecords::AppendHead(ByteBuffer& buffer, const Record& record, std::size_t length,
                                 std::uint32_t lastId) const {
  const auto size = static_cast<std::uint32_t>(length);
  if (release_ < kR20) {
    buffer.U8(0xE5)
        .U8(0x0D)
        .U8(record.flags)
        .U16(static_cast<std::uint16_t>(record.form.code))
        .U32(size)
        .U32(record.id);
    return;
  }
  // The form tells how many bytes the length and the id have.
  const CompactInteger distance = Distance(lastId, record.id);
  const bool isLong = size > 255;
  // With distances, a short record whose distance takes one byte has form B2; a long one with a
  // plain id of four bytes has A8.
  const int form = (isLong ? 0xA4 : 0xB1) + (HasDistances() ? distance.size : 4);
  buffer.U8(static_cast<std::uint8_t>(form)).U8(record.flags).U8(record.form.number);
  if (isLong) {
    buffer.U32(size);
  } else {
    buffer.U8(static_cast<std::uint8_t>(size));
  }
  if (HasDistances()) {
    buffer.Raw(distance.Bytes());
  } else {
    buffer.U32(record.id);
  }
}

}  // namespace norvlumo
