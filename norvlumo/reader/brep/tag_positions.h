// Where the record of a tag stands, answered at once: there is a bit for each tag from the least to the
// greatest, and for each word of bits the place of its first record.
#pragma once

#include <algorithm>
#include <bit>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/container/entity_record.h"

namespace norvlumo {

class TagPositions {
public:
  explicit TagPositions(std::span<const EntityRecord> records) {
    assert(std::ranges::is_sorted(records, {}, &EntityRecord::tag));
    if (records.empty()) return;
    least_ = records.front().tag;
    const std::size_t wordCount = (records.back().tag - least_) / kBits + 1;
    constexpr std::size_t kMostForEachRecord = 8;
    if (wordCount / kMostForEachRecord > records.size()) return;
    words_.resize(wordCount);
    for (std::size_t i = 0; i < records.size(); ++i) {
      const std::uint32_t place = records[i].tag - least_;
      Word& word = words_[place / kBits];
      const std::uint64_t bit = std::uint64_t{1} << place % kBits;
      if ((word.tags & bit) != 0) {
        words_.clear();
        return;
      }
      if (word.tags == 0) word.first = static_cast<std::int32_t>(i);
      word.tags |= bit;
    }
  }

  // Else tags repeat or lie far apart, and the records must be searched.
  bool IsUsable() const { return !words_.empty(); }

  // kNotFound without a record of that tag.
  std::int32_t Find(std::uint32_t tag) const {
    const std::uint32_t place = tag - least_;
    if (tag < least_ || place / kBits >= words_.size()) return kNotFound;
    const Word& word = words_[place / kBits];
    const std::uint64_t bit = std::uint64_t{1} << place % kBits;
    return (word.tags & bit) == 0 ? kNotFound : word.first + std::popcount(word.tags & (bit - 1));
  }

private:
  static constexpr std::uint32_t kBits = 64;
  struct Word {
    std::uint64_t tags = 0;
    std::int32_t first = 0;
  };

  std::uint32_t least_ = 0;
  std::vector<Word> words_;
};

}  // namespace norvlumo
