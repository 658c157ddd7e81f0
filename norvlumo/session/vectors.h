// Arithmetic of points and directions.
#pragma once

#include <cmath>
#include <numbers>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

constexpr double ToRadians(double degrees) { return degrees * std::numbers::pi / 180; }
constexpr double ToDegrees(double radians) { return radians * 180 / std::numbers::pi; }

constexpr KvWVector Sum(const KvWVector& a, const KvWVector& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr KvWVector Scaled(const KvWVector& a, double factor) {
  return {factor * a.x, factor * a.y, factor * a.z};
}
constexpr double Dot(const KvWVector& a, const KvWVector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr KvWVector Cross(const KvWVector& a, const KvWVector& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr bool IsZero(const KvWVector& a) { return a.x == 0.0 && a.y == 0.0 && a.z == 0.0; }
// Whether none of these axes is zero, as those of a new KvWPlane are.
constexpr bool HaveLengths(const auto&... axes) { return !(IsZero(axes) || ...); }

// hypot rounds more often and misses whole lengths; it is kept for squares that no double holds.
inline double LengthOf(const KvWVector& a) {
  const double square = Dot(a, a);
  return std::isnormal(square) ? std::sqrt(square) : std::hypot(a.x, a.y, a.z);
}
inline double DistanceOf(const KvWVector& a, const KvWVector& b) { return LengthOf(Sum(a, Scaled(b, -1))); }
// Of a vector that is not zero.
inline KvWVector DirectionOf(const KvWVector& a) {
  const double length = LengthOf(a);
  return {a.x / length, a.y / length, a.z / length};
}

// Few points of a solid are level in this direction, as it has hardly any faces or edges across it.
constexpr KvWVector kSlantedDirection{0.5437, 0.6113, 0.575};

// The tolerance is that of directions of unit length, whatever their length is.
inline bool AreOrthogonal(const KvWVector& a, const KvWVector& b) { return std::abs(Dot(a, b)) <= 1e-5; }

// Whether these are two axes of a view. Hosts round: with three decimals a length is off by up to 1e-3, and
// the right angle by twice as much.
inline bool AreViewAxes(const KvWVector& a, const KvWVector& b) {
  constexpr double kRounding = 1e-3 + 1e-9;
  return std::abs(LengthOf(a) - 1) <= kRounding && std::abs(LengthOf(b) - 1) <= kRounding &&
         std::abs(Dot(a, b)) <= 2 * kRounding;
}
// The same view as V5 has it, without the rounding.
inline KvWPlane WithExactAxes(const KvWPlane& view) {
  const KvWVector u = DirectionOf(view.uVector);
  return {view.origin, u, DirectionOf(Sum(view.vVector, Scaled(u, -Dot(u, view.vVector))))};
}

}  // namespace norvlumo
