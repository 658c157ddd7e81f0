// Finds the piece that holds a parameter, by halving. Breakpoints and knots ascend.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace norvlumo::numerics {

// Which piece a parameter on a breakpoint belongs to.
enum class Side : std::int32_t {
  kAny = 0,    // of breakpoints the right one, of knots the one that the halving meets
  kLeft = 1,   // the piece that ends there
  kRight = 2,  // the piece that starts there
};

// What becomes of a parameter outside the breakpoints.
enum class Beyond { kExtend, kClampFarEnd, kClamp };

struct SpanPosition {
  int span;      // from 1; span i runs from breakpoint i - 1 to breakpoint i
  double local;  // from the start of the span
};

SpanPosition LocateBreakpointSpan(std::span<const double> breakpoints, double t, Side side = Side::kAny,
                                  Beyond beyond = Beyond::kExtend);

// The reverse. A span before the first gives the first breakpoint, one after the last the last.
double SpanToGlobalParameter(std::span<const double> breakpoints, double local, int span);

// The i for which t lies between knots[i] and knots[i + 1]; outside the knots that of the nearer end. The
// interval is empty only if all are.
int FindKnotInterval(std::span<const double> knots, double t, Side side = Side::kAny);

// The intervals that are not empty.
std::vector<int> BuildKnotSpanList(std::span<const double> knots);

}  // namespace norvlumo::numerics
