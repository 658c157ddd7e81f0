/*
 * Grows boxes around points and derives centers and spheres from them, then compares and joins
 * spheres. A box starts inside out, with infinite limits, so the first point sets both corners.
 */
#include "norvlumo/session/bounds.h"

#include <algorithm>
#include <cmath>

namespace norvlumo {

PointBounds& PointBounds::Add(std::span<const VisualPoint> points) {
  for (const VisualPoint& point : points) AddFloats(point);
  return *this;
}

PointBounds& PointBounds::AddFloats(std::span<const float> coordinates) {
  // Copies, which the compiler can keep in registers.
  VisualPoint min = min_, max = max_;
  // One or two numbers left over at the end are ignored.
  for (std::size_t i = 0; i + 3 <= coordinates.size(); i += 3) {
    for (std::size_t axis = 0; axis < 3; ++axis) {
      // The old limit has to be the first argument: with a NaN coordinate the comparison fails and
      // the limit stays.
      min[axis] = std::min(min[axis], coordinates[i + axis]);
      max[axis] = std::max(max[axis], coordinates[i + axis]);
    }
  }
  min_ = min;
  max_ = max;
  return *this;
}

PointBounds& PointBounds::Add(const PointBounds& other) {
  // The corners of an empty box are infinite and, added as points, would stretch this one without
  // end.
  return other.IsEmpty() ? *this : Add(std::array{other.min_, other.max_});
}

VisualPoint PointBounds::Center() const {
  const VisualPoint min = Min(), max = Max();
  return {(min[0] + max[0]) / 2, (min[1] + max[1]) / 2, (min[2] + max[2]) / 2};
}

VisualPoint PointBounds::HalfSize() const {
  const VisualPoint min = Min(), max = Max();
  return {(max[0] - min[0]) / 2, (max[1] - min[1]) / 2, (max[2] - min[2]) / 2};
}

KvWBoundingSphere PointBounds::Sphere() const {
  const auto [x, y, z] = HalfSize();
  const VisualPoint center = Center();
  return {static_cast<float>(std::sqrt(double{x} * x + double{y} * y + double{z} * z)),
          {center[0], center[1], center[2]}};
}

bool PointBounds::IsReachedBy(const KvWBoundingSphere& sphere) const {
  constexpr float kRounding = 1.01F;
  const float reach = sphere.radius * kRounding;
  for (std::size_t axis = 0; axis < 3; ++axis) {
    const float center = sphere.center[axis];
    // Negated so that a NaN counts as not reached. An empty box passes for each axis with a finite
    // sphere.
    if (!(center - reach <= min_[axis] && center + reach >= max_[axis])) return false;
  }
  return reach >= 0 && std::isfinite(reach);
}

float DistanceBetween(const float* a, const float* b) {
  const double x = double{a[0]} - b[0], y = double{a[1]} - b[1], z = double{a[2]} - b[2];
  return static_cast<float>(std::sqrt(x * x + y * y + z * z));
}

KvWBoundingSphere Joined(const KvWBoundingSphere& a, const KvWBoundingSphere& b) {
  const float distance = DistanceBetween(a.center, b.center);
  if (b.radius < 0 || distance + b.radius <= a.radius) return a;
  if (a.radius < 0 || distance + a.radius <= b.radius) return b;
  KvWBoundingSphere joined{.radius = (distance + a.radius + b.radius) / 2};
  // The distance is not zero here, as one of two concentric spheres holds the other and was
  // returned above. Radii 1 and 2 at distance 5 give radius 4 and part 0.6, so the center lies 3
  // from a.
  const float part = (joined.radius - a.radius) / distance;
  for (int axis = 0; axis < 3; ++axis)
    joined.center[axis] = a.center[axis] + part * (b.center[axis] - a.center[axis]);
  return joined;
}

bool Holds(const KvWBoundingSphere& outer, const KvWBoundingSphere& inner) {
  constexpr float kRounding = 1.00001F;
  return DistanceBetween(outer.center, inner.center) + inner.radius <= outer.radius * kRounding;
}

}  // namespace norvlumo
