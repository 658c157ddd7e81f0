#include "norvlumo/reader/core/base/reader_memory.h"

#include <cstddef>
#include <limits>
#include <new>

#include "norvlumo/platform/host_memory.h"

namespace {

template <typename T>
T* AllocateArray(std::int64_t count) {
  if (count < 0) return nullptr;
  const auto elements = static_cast<std::uint64_t>(count);
  if (elements > std::numeric_limits<std::size_t>::max() / sizeof(T)) throw std::bad_array_new_length();
  return static_cast<T*>(
      norvlumo::platform::AllocateHostMemory(static_cast<std::size_t>(elements) * sizeof(T)));
}

}  // namespace

std::uint8_t* AllocByteArray(std::int64_t count) { return AllocateArray<std::uint8_t>(count); }
std::int32_t* AllocIntArray(std::int64_t count) { return AllocateArray<std::int32_t>(count); }
void** AllocPointerArray(std::int64_t count) { return AllocateArray<void*>(count); }
double* NewDoubleArray(std::int64_t count) { return AllocateArray<double>(count); }
