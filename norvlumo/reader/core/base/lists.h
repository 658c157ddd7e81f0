// Lists as the reader's queries show them: counted in 32 bits, and asked for any index.
#pragma once

#include <cstdint>
#include <iterator>
#include <ranges>
#include <type_traits>

namespace norvlumo {

template <typename List>
std::int32_t CountOf(const List& list) {
  return static_cast<std::int32_t>(std::end(list) - std::begin(list));
}

// Null for an index outside the list.
template <typename List>
requires std::is_lvalue_reference_v<List> || std::ranges::borrowed_range<List>
auto* ElementAt(List&& list, std::int64_t index) {
  const bool isInside = index >= 0 && index < std::end(list) - std::begin(list);
  return isInside ? &std::begin(list)[index] : nullptr;
}

}  // namespace norvlumo
