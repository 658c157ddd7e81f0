// The boxes that clouds have in their records.
#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>

#include "norvlumo/records/finite_values.h"

namespace norvlumo {

// What bodies and sets of clouds can hold.
struct CloudMember {
  KvWBoundingBox box = {};
};

// The host's box. One of zeros counts as none: then it is that around so many points.
template <typename PointAt>
KvWBoundingBox BoxOf(const KvWBoundingBox& ofHost, std::size_t count, PointAt pointAt) {
  const auto isZero = [](double bound) { return bound == 0; };
  if (!std::ranges::all_of(ofHost.min, isZero) || !std::ranges::all_of(ofHost.max, isZero)) return ofHost;
  constexpr double kFar = std::numeric_limits<double>::infinity();
  KvWBoundingBox box{{kFar, kFar, kFar}, {-kFar, -kFar, -kFar}};
  for (std::size_t i = 0; i < count; ++i) {
    const KvWVector point = pointAt(i);
    if (!IsFinite(point)) continue;
    const double place[] = {point.x, point.y, point.z};
    std::ranges::transform(box.min, place, box.min, std::ranges::min);
    std::ranges::transform(box.max, place, box.max, std::ranges::max);
  }
  return box.min[0] <= box.max[0] ? box : ofHost;
}

}  // namespace norvlumo
