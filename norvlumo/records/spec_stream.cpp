#include "norvlumo/records/spec_stream.h"

namespace norvlumo {

void SpecStream::Pack(std::uint32_t first, std::span<const std::uint8_t> objects,
                      std::span<const std::uint8_t> data) {
  const std::span tail = std::span(entries).subspan(first - 1);
  if (tail.empty()) return;
  PackedEntries run{{objects.begin(), objects.end()}, {data.begin(), data.end()}, {}};
  run.values.reserve(tail.size());
  for (const auto& entry : tail) run.values.push_back(&*packedValues.insert(entry->attributeValues).first);
  packed.push_back(std::move(run));
  for (auto& entry : tail) entry.reset();
}

std::size_t SpecStream::PackedSize() const {
  std::size_t size = 0;
  for (const PackedEntries& run : packed) size += run.objects.size() + run.data.size();
  return size;
}

void SpecStream::ClearEntries() {
  entries.clear();
  packed.clear();
  packedValues.clear();
}

}  // namespace norvlumo
