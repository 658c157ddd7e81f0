// Hands each record of an entity table to the decoder of its type.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo {

// The first builds of V5R20 store their numbers as V5R19 does.
inline Release GetRecordRelease(const V5ContainerStruct& table) {
  constexpr std::uint16_t kCompactRecords = 2;
  return table.release == kR20 && (table.formatFlags & kCompactRecords) == 0 ? kR19 : table.release;
}

using EntityRecordDecoder = DecodedRecord (*)(RecordCursor& bytes);
// Null for a type that has no data.
EntityRecordDecoder FindEntityRecordDecoder(std::int32_t type);

class RecordDecoding {
public:
  explicit RecordDecoding(const V5ContainerStruct& table);

  // Null for a record without usable data, also while it is under way: it then needs itself. Throws a
  // CKvException for a payload that is too short.
  const EntityRecordData* Decode(std::int32_t entity);

private:
  bool IsWaiting(std::int32_t entity) const {
    return std::ranges::count(std::span(waiting_).first(waitingCount_), entity) > 0;
  }
  void DecodeLinkedCurves(std::int32_t link);

  const V5ContainerStruct& table_;
  Release release_;
  // Records that wait for a child. Real ones stand after their children, and wait for none.
  std::array<std::int32_t, 64> waiting_;
  std::size_t waitingCount_ = 0;
};

}  // namespace norvlumo
