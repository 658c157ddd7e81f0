// A right-handed frame in space.
#pragma once

#include <cmath>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo::memory {

struct Frame {
  KvWVector origin, x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

  // Turned about the z axis, then tilted about the new y axis.
  static Frame Turned(const KvWVector& origin, double turn, double tilt) {
    const double c = std::cos(turn), s = std::sin(turn), ct = std::cos(tilt), st = std::sin(tilt);
    return {origin, {c * ct, s * ct, -st}, {-s, c, 0}, {c * st, s * st, ct}};
  }

  // As hosts say its axes that round them.
  Frame Rounded(int decimals) const {
    const double scale = std::pow(10, decimals);
    const auto round = [&](double value) { return std::round(value * scale) / scale; };
    const auto rounded = [&](const KvWVector& axis) {
      return KvWVector{round(axis.x), round(axis.y), round(axis.z)};
    };
    return {origin, rounded(x), rounded(y), rounded(z)};
  }

  KvWVector At(double a, double b, double c = 0) const {
    return {origin.x + a * x.x + b * y.x + c * z.x, origin.y + a * x.y + b * y.y + c * z.y,
            origin.z + a * x.z + b * y.z + c * z.z};
  }
  // A frame that is told in another one.
  static Frame Within(const Frame& outer, const Frame& inner) {
    const auto turn = [&](const KvWVector& axis) {
      const KvWVector end = outer.At(axis.x, axis.y, axis.z);
      return KvWVector{end.x - outer.origin.x, end.y - outer.origin.y, end.z - outer.origin.z};
    };
    return {outer.At(inner.origin.x, inner.origin.y, inner.origin.z), turn(inner.x), turn(inner.y),
            turn(inner.z)};
  }
  // Its axes and origin, row by row.
  KvWTransform Matrix() const {
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, origin.x, origin.y, origin.z, 1}};
  }
  // The coordinates of a point in this frame.
  KvWVector Of(const KvWVector& point) const {
    const KvWVector from{point.x - origin.x, point.y - origin.y, point.z - origin.z};
    const auto along = [&](const KvWVector& axis) {
      return from.x * axis.x + from.y * axis.y + from.z * axis.z;
    };
    return {along(x), along(y), along(z)};
  }
};

// What a host says that sets the origin of a new transform, and forgets the axes.
inline KvWTransform WithoutAxes(const KvWVector& origin) {
  KvWTransform matrix;
  matrix.elements[12] = origin.x;
  matrix.elements[13] = origin.y;
  matrix.elements[14] = origin.z;
  return matrix;
}

}  // namespace norvlumo::memory
