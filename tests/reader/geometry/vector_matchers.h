#pragma once

#include <gmock/gmock.h>

#include <ostream>

#include "norvlumo/numerics/vector.h"

namespace norvlumo::numerics {

inline void PrintTo(const Vec3& a, std::ostream* out) {
  *out << '(' << a.x << ", " << a.y << ", " << a.z << ')';
}

MATCHER_P2(LiesWithin, tolerance, expected, "") { return PointDistance(arg, expected) <= tolerance; }
inline auto IsAt(double x, double y, double z) { return LiesWithin(1e-10, Vec3{x, y, z}); }

}  // namespace norvlumo::numerics
