// How large things are that a scene shows: boxes around points, and spheres around boxes and spheres.
#pragma once

#include <array>
#include <limits>
#include <span>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

// Tessellations are in single precision.
using VisualPoint = std::array<float, 3>;

// The box around points, and the sphere around that.
class PointBounds {
public:
  PointBounds& Add(const VisualPoint& point) { return Add(std::span(&point, 1)); }
  PointBounds& Add(std::span<const VisualPoint> points);
  // x, y and z of each.
  PointBounds& AddFloats(std::span<const float> coordinates);
  PointBounds& Add(const PointBounds& other);
  // The points of polylines.
  PointBounds& AddAll(const auto& polylines) {
    for (const auto& polyline : polylines) Add(polyline.points);
    return *this;
  }

  bool IsEmpty() const { return !(min_[0] <= max_[0]); }
  // Zeros without points.
  VisualPoint Min() const { return IsEmpty() ? VisualPoint{} : min_; }
  VisualPoint Max() const { return IsEmpty() ? VisualPoint{} : max_; }
  VisualPoint Center() const;
  VisualPoint HalfSize() const;
  KvWBoundingSphere Sphere() const;
  // Whether a sphere reaches each side of the box, as that of a body does. Hosts round.
  bool IsReachedBy(const KvWBoundingSphere& sphere) const;

private:
  static constexpr float kFar = std::numeric_limits<float>::infinity();
  VisualPoint min_{kFar, kFar, kFar};
  VisualPoint max_{-kFar, -kFar, -kFar};
};

float DistanceBetween(const float* a, const float* b);

// The smallest sphere around two. One with a negative radius is none.
KvWBoundingSphere Joined(const KvWBoundingSphere& a, const KvWBoundingSphere& b);
bool Holds(const KvWBoundingSphere& outer, const KvWBoundingSphere& inner);

}  // namespace norvlumo
