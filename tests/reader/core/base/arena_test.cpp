/*
 * Stores texts and objects of many sizes in one arena and checks that none overlaps another, and
 * that the owners it hands out run destructors when they are cleared, not only when the arena
 * ends.
 */
#include "norvlumo/reader/core/base/arena.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

namespace norvlumo {
namespace {

TEST(Arena, KeepsThingsOfAnySizeAlignedAndApart) {
  Arena arena;
  std::vector<std::pair<std::span<char>, ArenaPtr<double>>> made;
  // Odd text sizes between the doubles would leave them misaligned if the arena merely packed its
  // contents.
  for (std::size_t size = 0; size < 20'000; size += 777)
    made.emplace_back(arena.Keep(std::string(size, 'x')), arena.Make<double>(static_cast<double>(size)));
  for (const auto& [text, size] : made) {
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(size.get()) % alignof(double), 0u);
    EXPECT_EQ(static_cast<double>(std::ranges::count(text, 'x')), *size);
  }
}

TEST(Arena, OwnersEndTheLifeOfWhatTheyHold) {
  Arena arena;
  const auto counted = std::make_shared<int>();
  std::vector list(3, counted);
  ArenaArray<std::shared_ptr<int>> array = arena.Take(list);
  auto one = arena.Make<std::shared_ptr<int>>(counted);
  EXPECT_TRUE(list.empty());
  // One for counted itself, three in the array and one in the single owner.
  EXPECT_EQ(counted.use_count(), 5);
  array = {};
  one.reset();
  EXPECT_EQ(counted.use_count(), 1);
}

}  // namespace
}  // namespace norvlumo
