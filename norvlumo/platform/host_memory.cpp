#include "norvlumo/platform/host_memory.h"

#include <cstdlib>
#include <new>

namespace norvlumo::platform {

void* AllocateHostMemory(std::size_t size) {
  void* memory = std::calloc(size == 0 ? 1 : size, 1);
  if (memory == nullptr) throw std::bad_alloc();
  return memory;
}

void ReleaseHostMemory(void* memory) noexcept { std::free(memory); }

char* CopyTextToHost(std::string_view text) {
  char* copy = static_cast<char*>(AllocateHostMemory(text.size() + 1));
  text.copy(copy, text.size());
  return copy;
}

}  // namespace norvlumo::platform
