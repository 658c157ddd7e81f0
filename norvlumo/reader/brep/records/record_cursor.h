// The payload of one record, as its decoder reads it.
//
//   auto line = std::make_unique<LineData>();
//   bytes.Fill(line->origin, line->direction, line->scale, line->range);
//
// A payload that is too short throws a CKvException, which fails the load. Data that evaluation could not
// stand on throws an UnusableRecord: the document loads, and that record is left without data. So is a short
// one that is decoded on demand.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo {

struct UnusableRecord {};

inline void RequireUsable(bool isUsable) {
  if (!isUsable) throw UnusableRecord{};
}

class RecordDecoding;

class RecordCursor : public CheckedCursor {
public:
  RecordCursor(RecordDecoding& decoding, const V5ContainerStruct& table, const EntityRecord& record,
               Release release)
      : CheckedCursor(record.raw, table.order, "Record too short"),
        decoding_(decoding),
        table_(table),
        children_(std::span(table.children).subspan(record.children.first, record.children.count)),
        release_(release) {
    Skip(record.headerLength);
  }

  // The release whose forms the payload has, with the flags and the half width of its stream's model.
  Release GetRelease() const { return release_; }
  std::uint16_t Flags() const { return table_.formatFlags; }
  double ModelExtent() const { return table_.modelExtent; }
  // V5R21 went back to plain numbers.
  bool IsCompact() const { return release_ == kR20 || release_ >= kR22; }

  std::size_t ChildCount() const { return children_.size(); }
  // kNotFound without that child.
  std::int32_t ChildType(std::size_t position) const {
    return position < children_.size() ? table_.entities[static_cast<std::size_t>(children_[position])].type
                                       : kNotFound;
  }
  // Of the first child of a child that exists.
  std::int32_t GrandchildType(std::size_t position) const {
    const EntityRecord::Links links = table_.entities[static_cast<std::size_t>(children_[position])].children;
    return links.count == 0 ? kNotFound
                            : table_.entities[static_cast<std::size_t>(table_.children[links.first])].type;
  }
  // The data of a child whose type is known, decoded now if it is not yet. A record is as unusable as a child
  // that it needs.
  template <typename Data>
  const Data& Child(std::size_t position) {
    // The record of an axis system can claim any type.
    const auto* data = dynamic_cast<const Data*>(DecodedChild(position));
    RequireUsable(data != nullptr);
    return *data;
  }

  std::uint8_t Byte() { return Read<std::uint8_t>(); }
  double Real() { return Read<double>(); }
  std::int32_t Integer() { return IsCompact() ? ReadCompactInt() : Read<std::int32_t>(); }
  std::int16_t Short() { return IsCompact() ? ReadCompactInt16() : Read<std::int16_t>(); }
  std::uint32_t HeadCount() { return release_ < kR11 ? Read<std::uint32_t>() : ReadMaskedCompactInt(); }

  // A count of things that each take at least so many of the bytes that are left.
  std::size_t Fitting(std::int64_t count, std::size_t bytesOfEach) const {
    if (count < 0 || static_cast<std::uint64_t>(count) > Remaining() / bytesOfEach) {
      throw CKvException("Count beyond the record");
    }
    return static_cast<std::size_t>(count);
  }
  template <typename T>
  void Numbers(std::span<T> numbers) {
    const std::uint8_t* stored = Take(numbers.size_bytes()).data();
    const ByteOrder order = Order();
    for (std::size_t i = 0; i < numbers.size(); ++i)
      numbers[i] = LoadNumber<T>(stored + i * sizeof(T), order);
  }
  template <typename T = double>
  std::vector<T> List(std::int64_t count) {
    std::vector<T> numbers(Fitting(count, sizeof(T)));
    Numbers<T>(numbers);
    return numbers;
  }
  void SkipReals(std::int64_t count) { Skip(count * 8); }

  // Reals into each field in turn; integers and shorts in the form of the release.
  void Fill(auto&... fields) { (FillField(fields), ...); }
  // Each is stored unless its bit of the mask is set; the lowest bit is that of the first.
  void FillUnless(unsigned mask, std::span<double> fields) {
    for (std::size_t i = 0; i < fields.size(); ++i) {
      if ((mask >> i & 1) == 0) fields[i] = Real();
    }
  }

private:
  const EntityRecordData* DecodedChild(std::size_t position);

  void FillField(double& field) { field = Real(); }
  void FillField(float& field) { field = Read<float>(); }
  void FillField(std::int32_t& field) { field = Integer(); }
  void FillField(std::int16_t& field) { field = Short(); }
  void FillField(std::uint8_t& field) { field = Byte(); }
  void FillField(ParameterRange& field) { Fill(field.start, field.end); }
  void FillField(SpanParameter& field) { Fill(field.local, field.span); }
  void FillField(RecordFrame& field) { Fill(field.columns, field.origin); }
  template <typename T, std::size_t Count>
  void FillField(std::array<T, Count>& fields) {
    for (T& field : fields) FillField(field);
  }

  RecordDecoding& decoding_;
  const V5ContainerStruct& table_;
  std::span<const std::int32_t> children_;
  Release release_;
};

constexpr bool HasBit(unsigned bits, unsigned bit) { return (bits & bit) != 0; }

}  // namespace norvlumo
