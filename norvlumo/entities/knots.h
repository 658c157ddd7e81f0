// The knots of B-splines: of curves, of the two kinds of pcurves, and of a surface in one direction.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"
#include "norvlumo/part/geometry/brep_records.h"

namespace norvlumo {

// Each value once, with its multiplicity. The arrays stay the host's.
struct HostKnots {
  int degree;
  int count;
  const double* values;
  const int* multiplicities;

  // The rest holds for knots that have passed CheckKnots and have their arrays.
  bool HasArrays() const { return values != nullptr && multiplicities != nullptr; }
  std::span<const double> Values() const { return {values, static_cast<std::size_t>(count)}; }
  std::int64_t ControlPointCount() const;
  bool HaveSoundMultiplicities() const;  // from 1 to degree + 1
  // A spline starts at the knot after as many as its degree, and ends at the one before as many.
  bool LeaveRoomForSpline() const;
  bool NeverFall() const { return std::ranges::is_sorted(Values()); }
  // The end of the last span.
  CurveParameter End() const { return GetLimitSegmentAndParam(Values(), true); }
};

// A host's knots with equal neighbours joined: many kernels list a value as often as it counts.
class JoinedKnots {
public:
  explicit JoinedKnots(const HostKnots& given);
  JoinedKnots(const JoinedKnots&) = delete;
  JoinedKnots& operator=(const JoinedKnots&) = delete;
  operator const HostKnots&() const { return knots_; }

private:
  HostKnots knots_;  // the host's arrays, unless there was something to join
  std::vector<double> values_;
  std::vector<int> multiplicities_;
};

// Whether a host gave weights, but no point has any: those of one whose splines are not rational.
inline bool AreAllZero(std::span<const double> weights) {
  return !weights.empty() && std::ranges::count(weights, 0.0) == std::ssize(weights);
}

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
