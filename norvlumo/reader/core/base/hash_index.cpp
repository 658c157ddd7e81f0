/*
 * Fills an open-addressed table in which colliding entries move on to the next free slot, the way
 * Find walks.
 */
#include "norvlumo/reader/core/base/hash_index.h"

#include <algorithm>
#include <utility>

#include "norvlumo/platform/large_arrays.h"

namespace norvlumo {

void HashIndex::Add(std::uint64_t hash, std::size_t position) {
  MakeRoom();
  Place({Shortened(hash), static_cast<std::uint32_t>(position)});
  ++count_;
}

void HashIndex::MakeRoom() {
  constexpr std::size_t kFewestSlots = 64;
  // Free slots must remain, or the probing would not end. With 64 slots, the 49th entry doubles
  // the table first.
  if (4 * count_ < 3 * slots_.size()) return;
  const std::size_t size = std::max(kFewestSlots, 2 * slots_.size());
  for (const Slot& slot : std::exchange(slots_, platform::ZeroedArray<Slot>(size))) {
    if (slot.position != kFree) Place(slot);
  }
}

void HashIndex::Place(const Slot& slot) {
  const std::size_t mask = slots_.size() - 1;
  std::size_t place = slot.hash & mask;
  while (slots_[place].position != kFree) place = (place + 1) & mask;
  slots_[place] = slot;
}

}  // namespace norvlumo
