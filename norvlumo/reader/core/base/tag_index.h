// Finds positions in an array by a number that several of them may have. It is filled, then sorted.
// A search looks only into the bucket of its tag, one of equal parts of the range of all tags: at a few
// entries where tags are spread evenly, and by halving where they crowd.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/lists.h"

namespace norvlumo {

class TagIndex {
public:
  struct Entry {
    std::int32_t tag;
    std::uint32_t position;

    friend auto operator<=>(const Entry&, const Entry&) = default;
  };

  void Reserve(std::size_t count) { entries_.reserve(count); }
  void Add(std::int32_t tag, std::size_t position) {
    entries_.push_back({tag, static_cast<std::uint32_t>(position)});
  }
  void Sort();

  // In ascending order of their positions.
  std::span<const Entry> All(std::int32_t tag) const {
    const auto entries = Candidates(tag);
    return {std::ranges::lower_bound(entries, tag, {}, &Entry::tag),
            std::ranges::upper_bound(entries, tag, {}, &Entry::tag)};
  }
  std::optional<std::uint32_t> At(std::int32_t tag, std::int64_t index) const {
    const auto all = All(tag);
    if (index < 0 || index >= std::ssize(all)) return std::nullopt;
    return all[static_cast<std::size_t>(index)].position;
  }
  std::optional<std::uint32_t> First(std::int32_t tag) const {
    const auto entries = Candidates(tag);
    const auto found = std::ranges::lower_bound(entries, tag, {}, &Entry::tag);
    return found == entries.end() || found->tag != tag ? std::nullopt : std::optional(found->position);
  }
  std::optional<std::uint32_t> Last(std::int32_t tag) const {
    const auto all = All(tag);
    return all.empty() ? std::nullopt : std::optional(all.back().position);
  }

private:
  // A tag below the least one wraps around, to a bucket beyond the last or one that lacks it.
  std::size_t BucketOf(std::int32_t tag) const {
    return (static_cast<std::uint32_t>(tag) - static_cast<std::uint32_t>(leastTag_)) >> bucketBits_;
  }
  std::span<const Entry> Candidates(std::int32_t tag) const {
    if (buckets_.empty()) return entries_;
    const std::size_t bucket = BucketOf(tag);
    if (bucket >= buckets_.size() - 1) return {};
    return {entries_.data() + buckets_[bucket], entries_.data() + buckets_[bucket + 1]};
  }

  std::vector<Entry> entries_;
  std::vector<std::uint32_t> buckets_;  // where each begins, and where the last ends; none for few entries
  std::int32_t leastTag_ = 0;
  std::int32_t bucketBits_ = 0;
};

// Element of a list by an index that a caller gives.
template <typename List>
auto ElementOr(const List& list, std::int64_t index, std::ranges::range_value_t<const List> missing) {
  const auto* element = ElementAt(list, index);
  return element == nullptr ? missing : *element;
}

}  // namespace norvlumo
