// The knots of B-splines: of curves, of the two kinds of pcurves, and of a surface in one direction.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"
#include "norvlumo/part/geometry/brep_records.h"

namespace norvlumo {

// As a host gives them: each value once, with its multiplicity. The arrays stay the host's.
struct HostKnots {
  int degree;
  int count;
  const double* values;
  const int* multiplicities;

  // The rest holds for knots that have passed CheckKnots and have their arrays.
  bool HasArrays() const { return values != nullptr && multiplicities != nullptr; }
  std::span<const double> Values() const { return {values, static_cast<std::size_t>(count)}; }
  std::int64_t ControlPointCount() const;
  // No end has more than degree + 1 knots, which takes two values.
  bool HasProperEnds() const;
  bool NeverFall() const { return std::ranges::is_sorted(Values()); }
  // The end of the last span.
  CurveParameter End() const { return GetLimitSegmentAndParam(Values(), true); }
};

// 0, or the first of these codes for any of the knots. Records number spans with 16 bits.
int CheckKnots(std::initializer_list<HostKnots> directions, int leastCount = 1);

// Degree, values and multiplicities.
void AppendKnots(ByteBuffer& data, Release release, const HostKnots& knots);
// The stretch of a spline that is used, and its parameter's scale and shift.
void AppendSplineLimits(ByteBuffer& data, Release release, const CurveParameter& start,
                        const CurveParameter& end);
// What splines end with from V5R20 on.
void AppendSplineEnd(ByteBuffer& data, Release release);

}  // namespace norvlumo
