// Finds positions in an array by a number that several of them may have. It is filled, then sorted once.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/format/lists.h"

namespace norvlumo {

class TagIndex {
public:
  struct Entry {
    std::int32_t tag;
    std::uint32_t position;

    friend auto operator<=>(const Entry&, const Entry&) = default;
  };

  void Add(std::int32_t tag, std::size_t position) {
    entries_.push_back({tag, static_cast<std::uint32_t>(position)});
  }
  void Sort() {
    if (!std::ranges::is_sorted(entries_)) std::ranges::sort(entries_);
  }

  // In ascending order of their positions.
  std::span<const Entry> All(std::int32_t tag) const {
    return {std::ranges::lower_bound(entries_, tag, {}, &Entry::tag),
            std::ranges::upper_bound(entries_, tag, {}, &Entry::tag)};
  }
  std::optional<std::uint32_t> At(std::int32_t tag, std::int64_t index) const {
    const auto all = All(tag);
    if (index < 0 || index >= std::ssize(all)) return std::nullopt;
    return all[static_cast<std::size_t>(index)].position;
  }
  std::optional<std::uint32_t> First(std::int32_t tag) const { return At(tag, 0); }
  std::optional<std::uint32_t> Last(std::int32_t tag) const {
    const auto all = All(tag);
    return all.empty() ? std::nullopt : std::optional(all.back().position);
  }

private:
  std::vector<Entry> entries_;
};

// Element of a list by an index that a caller gives.
template <typename List>
auto ElementOr(const List& list, std::int64_t index, std::ranges::range_value_t<const List> missing) {
  const auto* element = ElementAt(list, index);
  return element == nullptr ? missing : *element;
}

}  // namespace norvlumo
