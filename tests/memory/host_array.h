// An array for a value that owns it.
#pragma once

#include <algorithm>
#include <vector>

namespace norvlumo::memory {

template <typename Item>
Item* CopyOf(const std::vector<Item>& items) {
  return std::ranges::copy(items, new Item[items.size()]).out - items.size();
}

}  // namespace norvlumo::memory
