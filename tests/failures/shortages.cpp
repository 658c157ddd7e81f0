/*
 * Replaces the global allocation functions so that a test can make a chosen allocation fail;
 * memory comes from malloc and goes back with free.
 */
#include "tests/failures/shortages.h"

#include <cstdlib>
#include <new>

// Neither this nor its operator delete is inlined: the compiler would take the pair for a mismatch.
[[gnu::noinline]] void* operator new(std::size_t size) {
  using namespace norvlumo::testing;
  // With allocationsLeft at 2, two allocations succeed and the third throws; -1 then lets later
  // ones through, unless staysShort keeps the count at 0.
  if (allocationsLeft == 0) {
    if (!staysShort) allocationsLeft = -1;
    hasFailed = true;
    throw std::bad_alloc();
  }
  if (allocationsLeft > 0) --allocationsLeft;
  // malloc(0) may give null, which would look like a failure.
  if (void* memory = std::malloc(size == 0 ? 1 : size)) return memory;
  throw std::bad_alloc();
}
void* operator new[](std::size_t size) { return operator new(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  return std::malloc(size == 0 ? 1 : size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { operator delete(memory); }
void operator delete[](void* memory) noexcept { operator delete(memory); }
void operator delete[](void* memory, std::size_t) noexcept { operator delete(memory); }
