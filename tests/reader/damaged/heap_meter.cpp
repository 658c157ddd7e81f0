/*
 * Replaces the program's operator new and delete to count each block by its usable size, which
 * lets a HeapMeter tell the peak since it was made. Allocate and Release share held, peak and
 * limit with the meter as plain globals, so the metered work has to stay on one thread.
 */
#include "tests/reader/damaged/heap_meter.h"

#include <malloc.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <new>

namespace {

std::size_t held = 0;
std::size_t peak = 0;
std::size_t limit = SIZE_MAX;

// Asked of the allocator: a size kept in front of the block would hide that place from the address sanitizer.
std::size_t SizeOf(void* block) {
#ifdef _WIN32
  return _msize(block);
#else
  return malloc_usable_size(block);
#endif
}

void* Allocate(std::size_t size) noexcept {
  // Counted before any refusal, so a senseless request shows in the peak though it gets no memory.
  // The min keeps the sum from wrapping round.
  peak = std::max(peak, held + std::min(size, SIZE_MAX - held));
  if (held > limit || size > limit - held) return nullptr;
  void* block = std::malloc(std::max<std::size_t>(size, 1));
  if (block != nullptr) held += SizeOf(block);
  return block;
}

void Release(void* block) noexcept {
  if (block != nullptr) held -= SizeOf(block);
  std::free(block);
}

}  // namespace

void* operator new(std::size_t size) {
  if (void* block = Allocate(size)) return block;
  throw std::bad_alloc();
}
void* operator new[](std::size_t size) { return operator new(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return Allocate(size); }
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept { return Allocate(size); }
void operator delete(void* block) noexcept { Release(block); }
void operator delete[](void* block) noexcept { Release(block); }
void operator delete(void* block, std::size_t) noexcept { Release(block); }
void operator delete[](void* block, std::size_t) noexcept { Release(block); }

namespace norvlumo::testing {

HeapMeter::HeapMeter() : base_(held) {
  constexpr std::size_t kBeyondReason = std::size_t{512} << 20;
  // Forgets earlier peaks, so that Peak() starts from 0.
  peak = held;
  limit = held + kBeyondReason;
}

HeapMeter::~HeapMeter() { limit = SIZE_MAX; }

std::size_t HeapMeter::Peak() const { return peak - base_; }

}  // namespace norvlumo::testing
