// The bounds that keep a crafted CGR from taking the stack, the memory or the time. Each throws a
// CKvException.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

#include "norvlumo/reader/core/base/kv_exception.h"

namespace norvlumo {

inline constexpr int kDeepestCgrNesting = 256;

// The depth of the next level. The outermost is 1.
inline int Deeper(int depth) {
  if (depth >= kDeepestCgrNesting) throw CKvException("CGR data is nested too deeply");
  return depth + 1;
}

// References multiply: forty levels of two show 2^40 nodes.
class VisitBudget {
public:
  explicit VisitBudget(std::size_t streamSize)
      : left_(std::max<std::uint64_t>(std::uint64_t{16} * streamSize, 1'000'000)) {}

  void Spend(std::uint64_t visits = 1) {
    if (left_ < visits) throw CKvException("CGR data has too many instances");
    left_ -= visits;
  }

private:
  std::uint64_t left_;
};

}  // namespace norvlumo
