// No document holds NaN or infinity. An operation looks at the numbers that it stores after its other
// checks, so that those keep their codes.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>
#include <span>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

inline bool IsFinite(double value) { return std::isfinite(value); }
inline bool IsFinite(const KvWVector& vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}
inline bool IsFinite(const KvWLimit& limit) {
  return std::isfinite(limit.first) && std::isfinite(limit.second);
}
inline bool IsFinite(const KvWPlane& plane) {
  return IsFinite(plane.origin) && IsFinite(plane.uVector) && IsFinite(plane.vVector);
}
template <std::ranges::range Values>
bool IsFinite(const Values& values) {
  return std::ranges::all_of(values, [](const auto& value) { return IsFinite(value); });
}
inline bool IsFinite(const KvWBoundingSphere& sphere) {
  return IsFinite(sphere.radius) && IsFinite(sphere.center);
}
// The last column is not stored.
template <typename Matrix>
requires requires(const Matrix& matrix) { matrix.elements[15]; }
bool IsFinite(const Matrix& matrix) {
  for (int i = 0; i < 16; ++i) {
    if (i % 4 != 3 && !std::isfinite(matrix.elements[i])) return false;
  }
  return true;
}

template <typename... Values>
bool AreFinite(const Values&... values) {
  return (IsFinite(values) && ...);
}

// Of the 16 elements of a transform, whether each of its axes has a length. A new KvWTransform is all zeros:
// where a host sets no more than the origin, whatever it places would become a point.
template <typename Elements>
bool HasAxes(const Elements& elements) {
  return std::ranges::all_of(std::array{0, 4, 8}, [&](int axis) {
    return elements[axis] != 0 || elements[axis + 1] != 0 || elements[axis + 2] != 0;
  });
}
// Other conventions have the origin in the last column: it would be lost, and all parts lie in one heap. What
// the inversion of a matrix leaves there is smaller.
template <typename Elements>
bool HasOriginAsColumn(const Elements& elements) {
  constexpr double kRounding = 0.001;
  return std::ranges::all_of(std::array{12, 13, 14}, [&](int row) { return elements[row] == 0; }) &&
         std::ranges::any_of(std::array{3, 7, 11},
                             [&](int column) { return std::abs(elements[column]) > kRounding; });
}
template <typename Elements>
bool IsPlacement(const Elements& elements) {
  return HasAxes(elements) && !HasOriginAsColumn(elements);
}
inline bool IsPlacement(const KvWTransform& transform) {
  return IsFinite(transform) && IsPlacement(transform.elements);
}

// Farther out there are no fractions of a millimetre, and soon no numbers for pictures.
inline bool IsInReach(double distance) { return std::abs(distance) <= 1e15; }
inline bool IsInReach(const KvWVector& point) {
  return IsInReach(point.x) && IsInReach(point.y) && IsInReach(point.z);
}
inline bool IsInReach(std::span<const KvWVector> points) {
  return std::ranges::all_of(points, [](const KvWVector& point) { return IsInReach(point); });
}
template <typename... Values>
bool AreInReach(const Values&... values) {
  return (IsInReach(values) && ...);
}

}  // namespace norvlumo
