// A place on a curve, as records and journal entries tell it.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

namespace norvlumo {

// Splines count it from the start of a span between two knots, numbered from 1.
struct CurveParameter {
  double value = 0.0;
  std::optional<std::int32_t> span = {};
};

// The start of the first span or the end of the last, among two knots or more.
inline CurveParameter GetLimitSegmentAndParam(std::span<const double> knots, bool atEnd) {
  const std::size_t last = knots.size() - 1;
  if (!atEnd) return {0.0, 1};
  return {knots[last] - knots[last - 1], static_cast<std::int32_t>(last)};
}

// The span in which a parameter falls. Beyond the knots it is the nearest end.
inline CurveParameter GetSegmentAndParam(std::span<const double> knots, double parameter) {
  for (std::size_t i = 1; i < knots.size(); ++i) {
    if (knots[i] > parameter) return {std::max(parameter - knots[i - 1], 0.0), static_cast<std::int32_t>(i)};
  }
  return GetLimitSegmentAndParam(knots, true);
}

}  // namespace norvlumo
