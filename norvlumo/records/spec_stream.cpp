/*
 * Swaps finished records of a stream for their bytes, estimates the size of the composed stream
 * and empties it.
 */
#include "norvlumo/records/spec_stream.h"

#include <algorithm>

namespace norvlumo {

void SpecStream::Pack(Run run, std::span<const std::uint8_t> objects, std::span<const std::uint8_t> data) {
  if (run.empty()) return;
  const auto first = static_cast<std::size_t>(run.data() - entries.data());
  PackedEntries bytes{first, {objects.begin(), objects.end()}, {data.begin(), data.end()}, {}};
  bytes.values.reserve(run.size());
  // Equal lists are stored once. The pointers to them hold because a set does not move its
  // elements. No entry of the run may be null.
  for (const auto& entry : run) bytes.values.push_back(&*packedValues.insert(entry->attributeValues).first);
  packed.push_back(std::move(bytes));
  // The empty slots stay, so that object numbers still match places.
  for (auto& entry : run) entry.reset();
}

std::uint32_t SpecStream::FirstAfterPacked() const {
  // The place counts from 0: a run at 10 with 5 entries holds numbers 11 to 15, so the result is
  // 16.
  return packed.empty() ? 1
                        : static_cast<std::uint32_t>(packed.back().first + packed.back().values.size()) + 1;
}

std::size_t SpecStream::LikelySize() const {
  constexpr std::size_t kPerRecord = 256;
  const auto records =
      entries.size() - static_cast<std::size_t>(std::count(entries.begin(), entries.end(), nullptr));
  std::size_t packedSize = 0;
  for (const PackedEntries& run : packed) packedSize += run.objects.size() + run.data.size();
  return kPerRecord * records + 2 * packedSize;  // their named values and names take less than as much again
}

void SpecStream::ClearEntries() {
  entries.clear();
  packed.clear();
  packedValues.clear();
}

}  // namespace norvlumo
