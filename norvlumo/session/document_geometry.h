// Small geometry that several writers share.
#pragma once

#include <array>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

// Rows for vectors that stand on the left: a point p becomes p.x * [0] + p.y * [1] + p.z * [2] + [3].
using Matrix4x4 = std::array<std::array<float, 4>, 4>;

}  // namespace norvlumo

class DocumentGeometry {
public:
  // A vector shorter than 1e-11 stays as it is.
  static KvWVector NormalizeVector(const KvWVector& vector);
  static KvWVector NormalizedCrossProduct(const KvWVector& a, const KvWVector& b);

  // In single precision, as viewers compute it.
  static KvWVector TransformPoint(const norvlumo::Matrix4x4& matrix, const KvWVector& point);
  // The rotation about an axis of unit length.
  static norvlumo::Matrix4x4 MakeRotationMatrix(const KvWVector& axis, double angle);
};
