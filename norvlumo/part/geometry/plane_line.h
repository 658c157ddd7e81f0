// Lines in the parameters of a surface. The decoder stands in
// norvlumo/reader/brep/records/pcurve_records.cpp.
//
//   V5R10 to 17   origin, 8 fixed bytes, direction, start, end, scale
//   V5R18, 19     origin, direction, start, end
//   V5R20 to 22   kind, then the same; where u or v is constant, that value, start, end
//   V5R23 on      kind with flags for what is left out, then start, end, origin, direction; where u or v is
//                 constant, that value, start, end
#pragma once

#include <array>
#include <limits>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// origin + t * scale * direction, for t within the limits.
struct PlaneLine {
  KvWLimit origin, direction, limits;
  double scale = 1.0;
};

// Of u and of v, as the record of a surface has them. Lines leave out what they tell.
using SurfaceLimits = std::array<KvWLimit, 2>;
inline constexpr double kNoLimit = std::numeric_limits<double>::quiet_NaN();
inline constexpr SurfaceLimits kNoLimits{{{kNoLimit, kNoLimit}, {kNoLimit, kNoLimit}}};

void AppendPlaneLine(ByteBuffer& data, Release release, const PlaneLine& line, const SurfaceLimits& surface);

}  // namespace norvlumo
