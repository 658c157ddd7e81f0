// Tells how much of the heap a piece of work takes. A program that links heap_meter.cpp has its operators new
// and delete counted, in blocks as large as the allocator makes them.
#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>
#include <ctime>

namespace norvlumo::bench {

// Measures from its construction on. One at a time.
class HeapMeter {
public:
  HeapMeter();

  // The most that was in use at once, beyond what was in use at the start.
  std::size_t PeakBytes() const;
  std::size_t Allocations() const;

private:
  std::size_t bytesAtStart_;
  std::size_t allocationsAtStart_;
};

// Gives free memory back to the system, untimed. Else small cases would run in the pages that their last
// round left, while large ones, which run once, pay for theirs.
void ForgetFreeMemory(benchmark::State& state);
// Empties the processor's caches, untimed. Else a small document that is asked again and again would answer
// from them, which a large one never can. It takes milliseconds, so set the number of rounds.
void ForgetCaches(benchmark::State& state);

double ProcessorSecondsOf(auto work) {
  const std::clock_t start = std::clock();
  work();
  return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

}  // namespace norvlumo::bench
