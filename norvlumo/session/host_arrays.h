// The arrays that hosts hand in, each as a pointer and a count.
#pragma once

#include <cstddef>
#include <span>

namespace norvlumo {

// Empty when the array is missing or the count is negative.
template <typename Item>
std::span<Item> HostItems(Item* items, int count, std::size_t valuesEach = 1) {
  return {items, items != nullptr && count > 0 ? static_cast<std::size_t>(count) * valuesEach : 0};
}

}  // namespace norvlumo
