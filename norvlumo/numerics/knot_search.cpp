#include "norvlumo/numerics/knot_search.h"

#include <cassert>
#include <cmath>

namespace norvlumo::numerics {
namespace {

bool SameKnot(double a, double b) { return !(std::abs(a - b) > 1e-17); }

// The piece from `first` to `last` that holds t. The halving has no branch on the values, which scattered
// parameters would mispredict; it stays within its bounds also where they do not ascend.
int FindPiece(const double* values, int first, int last, double t, Side side) {
  for (int count = last - first + 1; count > 1;) {
    const int half = count / 2;
    const double start = values[first + half];
    first += (side == Side::kLeft ? start < t : start <= t) ? half : 0;
    count -= half;
  }
  return first;
}

// Ends at the first interval that holds t, on whichever side of a knot. `end` is the first of the last knots.
int FindNonEmptyKnotInterval(const double* knots, int first, int end, double t) {
  const int right = FindPiece(knots, first, end - 1, t, Side::kRight);
  if (knots[right] != t) return right;
  int middle = first;
  for (int low = first, high = end - 1, top = end; low <= high;) {
    middle = (low + top) / 2;
    if (knots[middle] > t) {
      high = top = middle - 1;
    } else if (t > knots[middle + 1]) {
      low = middle + 1;
    } else {
      break;
    }
  }
  return knots[middle] < t ? middle : right;
}

}  // namespace

SpanPosition LocateBreakpointSpan(std::span<const double> breakpoints, double t, Side side, Beyond beyond) {
  assert(breakpoints.size() >= 2);
  if (beyond != Beyond::kExtend && t > breakpoints.back()) t = breakpoints.back();
  if (beyond == Beyond::kClamp && t < breakpoints.front()) t = breakpoints.front();
  const double* values = breakpoints.data();
  const int piece = FindPiece(values, 0, static_cast<int>(breakpoints.size()) - 2, t, side);
  return {piece + 1, t - values[piece]};
}

double SpanToGlobalParameter(std::span<const double> breakpoints, double local, int span) {
  if (span < 1) return breakpoints.front();
  const auto index = static_cast<std::size_t>(span);
  return index < breakpoints.size() ? breakpoints[index - 1] + local : breakpoints.back();
}

int FindKnotInterval(std::span<const double> knots, double t, Side side) {
  assert(knots.size() >= 2);
  const double* values = knots.data();
  const int count = static_cast<int>(knots.size());
  int first = 0;
  while (first < count - 2 && SameKnot(values[first + 1], values[0])) ++first;
  int end = count - 1;
  while (end > first + 1 && SameKnot(values[end - 1], values[count - 1])) --end;
  if (side == Side::kAny) return FindNonEmptyKnotInterval(values, first, end, t);
  return FindPiece(values, first, end - 1, t, side);
}

std::vector<int> BuildKnotSpanList(std::span<const double> knots) {
  std::vector<int> intervals;
  for (std::size_t i = 1, run = 0; i < knots.size(); ++i) {
    if (SameKnot(knots[i], knots[run])) continue;
    intervals.push_back(static_cast<int>(i) - 1);
    run = i;
  }
  return intervals;
}

}  // namespace norvlumo::numerics
