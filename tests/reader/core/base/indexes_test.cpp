/*
 * Checks two lookup structures that map a key to positions in a list kept elsewhere. TagIndex is
 * filled, then sorted, then asked, and must agree with a std::map. HashIndex is asked and filled
 * in turns, and leaves it to the caller's predicate to tell entries of equal hash apart.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "norvlumo/reader/core/base/hash_index.h"
#include "norvlumo/reader/core/base/tag_index.h"

namespace norvlumo {
namespace {

// Dense, sparse, crowded with outliers, and all alike; each in order and shuffled.
TEST(TagIndex, FindsWhatAMapFinds) {
  std::mt19937 random(1);
  for (const std::uint32_t range : {1u, 50u, 3000u, UINT32_MAX}) {
    for (const std::size_t count : {0u, 1u, 16u, 17u, 1000u}) {
      for (const int form : {0, 1, 2}) {
        std::vector<std::int32_t> tags(count);
        // The subtraction is unsigned and wraps, and the cast brings it back: a remainder of 0
        // becomes -20. Range 1 therefore makes all tags -20.
        for (std::int32_t& tag : tags) tag = static_cast<std::int32_t>(random() % range - 20);
        if (form == 1) std::ranges::sort(tags);
        if (form == 2) tags.insert(tags.end(), {INT32_MAX, INT32_MIN});
        TagIndex index;
        // These tags are looked up even if none was added, so that misses are tested below,
        // between and above the stored ones.
        std::map<std::int32_t, std::vector<std::uint32_t>> expected{
            {INT32_MIN, {}}, {-21, {}}, {7, {}}, {3000, {}}, {INT32_MAX, {}}};
        for (std::uint32_t position = 0; position < tags.size(); ++position) {
          index.Add(tags[position], position);
          expected[tags[position]].push_back(position);
        }
        index.Sort();
        for (const auto& [tag, positions] : expected) {
          ASSERT_TRUE(std::ranges::equal(index.All(tag), positions, {}, &TagIndex::Entry::position)) << tag;
          ASSERT_EQ(index.First(tag), positions.empty() ? std::nullopt : std::optional(positions.front()));
        }
      }
    }
  }
}

TEST(HashIndex, TellsEqualHashesApartWhileItGrows) {
  // Three neighbours share a hash: positions 3, 4 and 5 all hash the value 1.
  const auto hashOf = [](std::uint32_t position) { return MixHash(HashIndex::Seed(), position / 3); };
  HashIndex index;
  const auto find = [&](std::uint32_t wanted) {
    return index.Find(hashOf(wanted), [&](std::uint32_t position) { return position == wanted; });
  };
  for (std::uint32_t position = 0; position < 1000; ++position) {
    ASSERT_EQ(find(position), std::nullopt);
    index.Add(hashOf(position), position);
  }
  for (std::uint32_t position = 0; position < 1000; ++position) ASSERT_EQ(find(position), position);
}

}  // namespace
}  // namespace norvlumo
