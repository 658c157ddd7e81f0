// A list from its last element to its first:
//
//   for (const Feature* member : Backwards(members)) ...
//
// The standard's views would serve, but clang 14 cannot compile those of GCC's library.
#pragma once

#include <iterator>
#include <span>

namespace norvlumo {

template <typename Element>
struct ReversedSpan {
  std::span<Element> elements;

  auto begin() const { return elements.rbegin(); }
  auto end() const { return elements.rend(); }
};

// It borrows the elements, so it takes no temporary that owns them.
template <typename List>
requires std::ranges::borrowed_range<List>
auto Backwards(List&& list) {
  return ReversedSpan<std::remove_reference_t<decltype(*std::data(list))>>{
      {std::data(list), std::size(list)}};
}

}  // namespace norvlumo
