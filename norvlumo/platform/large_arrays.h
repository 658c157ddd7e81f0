// The first touch of fresh memory costs more than filling it, once for every page. Where the system has large
// pages, arrays of megabytes ask for them; what is filled at once asks for all its pages in one call.
#pragma once

#include <cstddef>
#include <vector>

namespace norvlumo::platform {

// Only advice: these change no byte, and do nothing for a block that is small.
void PreferLargePages(void* block, std::size_t size) noexcept;
void PreparePages(void* block, std::size_t size) noexcept;

// An empty array with room for so many values.
template <typename T>
std::vector<T> ReservedArray(std::size_t count) {
  std::vector<T> values;
  values.reserve(count);
  PreferLargePages(values.data(), count * sizeof(T));
  return values;
}

template <typename T>
std::vector<T> ZeroedArray(std::size_t count) {
  std::vector<T> values = ReservedArray<T>(count);
  PreparePages(values.data(), count * sizeof(T));
  values.resize(count);
  return values;
}

}  // namespace norvlumo::platform
