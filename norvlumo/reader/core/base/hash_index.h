// Finds positions in an array by the hash of what stands there, in one flat table. Unlike a TagIndex, it can
// be asked while it is filled.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

namespace norvlumo {

// Folds one more number into a hash. The last step of the hashes that a HashIndex is given.
constexpr std::uint64_t MixHash(std::uint64_t hash, std::uint64_t number) {
  constexpr std::uint64_t kOdd = 0x9E3779B97F4A7C15;
  hash = (hash ^ number) * kOdd;
  return (hash ^ hash >> 32) * kOdd;
}

class HashIndex {
public:
  // What hashes begin with. A file cannot know it, and so cannot crowd the table with keys chosen to collide.
  static std::uint64_t Seed() { return reinterpret_cast<std::uintptr_t>(&Seed); }

  // One that was added with this hash, and for which `isWanted` holds.
  template <typename IsWanted>
  std::optional<std::uint32_t> Find(std::uint64_t hash, IsWanted isWanted) const {
    if (slots_.empty()) return std::nullopt;
    for (std::size_t place = Shortened(hash);; ++place) {
      const Slot& slot = slots_[place & (slots_.size() - 1)];
      if (slot.position == kFree) return std::nullopt;
      if (slot.hash == Shortened(hash) && isWanted(slot.position)) return slot.position;
    }
  }
  void Add(std::uint64_t hash, std::size_t position);
  // For one more: adding it then takes no memory.
  void MakeRoom();

private:
  static constexpr std::uint32_t kFree = UINT32_MAX;
  struct Slot {
    std::uint32_t hash = 0;
    std::uint32_t position = kFree;
  };

  static std::uint32_t Shortened(std::uint64_t hash) { return static_cast<std::uint32_t>(hash >> 32); }
  void Place(const Slot& slot);

  std::vector<Slot> slots_;  // none or a power of two, a quarter of them free at least
  std::size_t count_ = 0;
};

}  // namespace norvlumo
