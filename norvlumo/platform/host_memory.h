// Memory that the library hands to its host. Writer and reader use this one pair, since hosts release what
// one gave through the other.
#pragma once

#include <cstddef>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace norvlumo::platform {

// Zeroed bytes; throws std::bad_alloc when there are none.
void* AllocateHostMemory(std::size_t size);
void ReleaseHostMemory(void* memory) noexcept;

// A zero-terminated copy of a text.
char* CopyTextToHost(std::string_view text);

// A copy of count values, null for none.
template <typename T>
T* CopyArrayToHost(const T* values, std::size_t count) {
  static_assert(std::is_trivially_copyable_v<T>);
  if (count == 0) return nullptr;
  T* copy = static_cast<T*>(AllocateHostMemory(count * sizeof(T)));
  std::memcpy(copy, values, count * sizeof(T));
  return copy;
}

}  // namespace norvlumo::platform
