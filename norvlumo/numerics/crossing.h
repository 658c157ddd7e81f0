// Where a function crosses zero, by halving secants: it needs no derivative, and cannot leave the range.
#pragma once

#include <cmath>
#include <utility>

namespace norvlumo::numerics {

struct FunctionPoint {
  double at, value;
};

// Between a point below zero and one that is not. The place has a value within the tolerance, unless the
// function jumps there.
template <typename Function>
double FindCrossing(const Function& function, FunctionPoint below, FunctionPoint above, double tolerance) {
  constexpr int kMostSteps = 60;
  bool wasBelow = false, wasAbove = false;
  double at = above.at;
  for (int step = 0; step < kMostSteps; ++step) {
    at = below.at + (above.at - below.at) * below.value / (below.value - above.value);
    const double value = function(at);
    if (std::abs(value) <= tolerance || std::isnan(value)) break;
    // An end that stays twice counts half, or the other one would hardly move.
    if (value < 0) {
      below = {at, value};
      if (std::exchange(wasBelow, true)) above.value /= 2;
      wasAbove = false;
    } else {
      above = {at, value};
      if (std::exchange(wasAbove, true)) below.value /= 2;
      wasBelow = false;
    }
  }
  return at;
}

}  // namespace norvlumo::numerics
