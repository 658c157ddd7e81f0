// How much memory a piece of work holds at its peak. The program's operator new counts.
#pragma once

#include <cstddef>

namespace norvlumo::testing {

// One at a time. While it lives, a request far beyond all reason is counted and then refused.
class HeapMeter {
public:
  HeapMeter();
  ~HeapMeter();
  HeapMeter(const HeapMeter&) = delete;
  HeapMeter& operator=(const HeapMeter&) = delete;

  // In bytes, above what was held when the meter was made.
  std::size_t Peak() const;

private:
  std::size_t base_;
};

}  // namespace norvlumo::testing
