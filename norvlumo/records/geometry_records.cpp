#include "norvlumo/records/geometry_records.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kLongForm{{kR10, 0xE5}, {kR20, 0xA8}, {kR21, 0xA9}};
// Any form but A5 to AA announces a length of one byte.
constexpr ByRelease<std::uint8_t> kShortForm{{kR20, 0xB5}, {kR21, 0xB2}};

void AppendDistance(ByteBuffer& buffer, std::uint32_t distance, bool isShort) {
  if (isShort) {
    buffer.U8(CompactByte(static_cast<std::int32_t>(distance)));
  } else {
    buffer.Raw(TaggedInt32(distance));
  }
}

}  // namespace

void AppendVarInt(ByteBuffer& buffer, std::uint32_t value) {
  if (value < 0x80) {
    buffer.U8(static_cast<std::uint8_t>(0x80 | value));
    return;
  }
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

std::array<std::uint8_t, 5> TaggedInt32(std::uint32_t value) {
  std::array<std::uint8_t, 5> bytes{0x10};
  StoreNumber(&bytes[1], value, ByteOrder::kLittle);
  return bytes;
}

ByteBuffer& GeometryRecords::Begin(const GeometryRecordType& type, std::uint32_t id,
                                   std::span<const std::uint32_t> references, std::uint8_t flags) {
  records_.push_back({type, flags, IsShort(), id, data_.Size()});
  if (!type.fixedReferences || !HasDistances()) {
    AppendVarInt(data_, static_cast<std::uint32_t>(references.size()));
  }
  for (const std::uint32_t reference : references) {
    if (HasDistances()) {
      AppendDistance(data_, id - reference, IsShort());
    } else {
      AppendVarInt(data_, reference);
    }
  }
  return data_;
}

ByteBuffer GeometryRecords::Compose(std::uint32_t& lastId) const {
  constexpr std::size_t kLongestHead = 13;
  ByteBuffer bytes;
  bytes.Reserve(data_.Size() + records_.size() * kLongestHead);
  std::vector<std::size_t> order(records_.size());
  std::iota(order.begin(), order.end(), 0);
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
  buffer.U8(record.hasShortHead ? kShortForm[release_] : kLongForm[release_]);
  if (release_ < kR20) {
    buffer.U8(0x0D).U8(record.flags).U16(record.type.code);
  } else {
    buffer.U8(record.flags).U8(record.type.number);
  }
  if (record.hasShortHead) {
    buffer.U8(static_cast<std::uint8_t>(length));
  } else {
    buffer.U32(static_cast<std::uint32_t>(length));
  }
  if (HasDistances()) {
    AppendDistance(buffer, record.id - lastId, record.hasShortHead);
  } else {
    buffer.U32(record.id);
  }
}

}  // namespace norvlumo
