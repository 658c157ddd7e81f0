// Tells how much of the heap a piece of work takes. A program that links heap_meter.cpp has its operators new
// and delete counted, in blocks as large as the allocator makes them.
#pragma once

#include <cstddef>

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

}  // namespace norvlumo::bench
