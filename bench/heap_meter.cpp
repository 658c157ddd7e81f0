/*
 * Replaces the global operators new and delete with ones that keep running totals, which a
 * HeapMeter compares with those at its construction. Constructing one also sets the shared peak
 * back to the present use, so a second meter would spoil the peak of the first. Two helpers clear
 * free memory and caches while the timer is paused.
 */
#include "bench/heap_meter.h"

#include <malloc.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <new>
#include <vector>

namespace {

std::size_t bytesInUse = 0;
std::size_t peakBytes = 0;
std::size_t allocations = 0;

}  // namespace

// The array forms and those that don't throw end in these.
void* operator new(std::size_t size) {
  void* block = std::malloc(size);
  if (block == nullptr) throw std::bad_alloc();
  ++allocations;
  // Counts the usable size, not the one asked for, since delete can find out only the former.
  bytesInUse += malloc_usable_size(block);
  peakBytes = std::max(peakBytes, bytesInUse);
  return block;
}

void operator delete(void* block) noexcept {
  // Must come before the free. For null the size is 0, so the total stays.
  bytesInUse -= malloc_usable_size(block);
  std::free(block);
}

void operator delete(void* block, std::size_t) noexcept { operator delete(block); }

namespace norvlumo::bench {

HeapMeter::HeapMeter() : bytesAtStart_(bytesInUse), allocationsAtStart_(allocations) {
  peakBytes = bytesInUse;
}

std::size_t HeapMeter::PeakBytes() const { return peakBytes - bytesAtStart_; }
std::size_t HeapMeter::Allocations() const { return allocations - allocationsAtStart_; }

void ForgetFreeMemory(benchmark::State& state) {
  state.PauseTiming();
  malloc_trim(0);
  state.ResumeTiming();
}

void ForgetCaches(benchmark::State& state) {
  constexpr std::size_t kLine = 64;
  state.PauseTiming();
  // Made on the first call and kept, so it counts in bytesInUse from then on.
  static std::vector<std::uint8_t> ballast(128 << 20);
  for (std::size_t place = 0; place < ballast.size(); place += kLine)
    benchmark::DoNotOptimize(++ballast[place]);
  state.ResumeTiming();
}

}  // namespace norvlumo::bench
