#include "norvlumo/session/document_geometry.h"

#include <cmath>

#include "norvlumo/session/vectors.h"

using norvlumo::Matrix4x4;

KvWVector DocumentGeometry::NormalizeVector(const KvWVector& vector) {
  const double length = std::sqrt(norvlumo::Dot(vector, vector));
  if (length < 1e-11) return vector;
  return {vector.x / length, vector.y / length, vector.z / length};
}

KvWVector DocumentGeometry::NormalizedCrossProduct(const KvWVector& a, const KvWVector& b) {
  return NormalizeVector(norvlumo::Cross(a, b));
}

KvWVector DocumentGeometry::TransformPoint(const Matrix4x4& matrix, const KvWVector& point) {
  const std::array<float, 4> coordinates = {static_cast<float>(point.x), static_cast<float>(point.y),
                                            static_cast<float>(point.z), 1.0F};
  std::array<float, 4> result = {};
  for (std::size_t row = 0; row < 4; ++row) {
    for (std::size_t column = 0; column < 4; ++column) {
      result[column] += coordinates[row] * matrix[row][column];
    }
  }
  return {result[0] / result[3], result[1] / result[3], result[2] / result[3]};
}

Matrix4x4 DocumentGeometry::MakeRotationMatrix(const KvWVector& axis, double angle) {
  const auto& [x, y, z] = axis;
  const double c = std::cos(angle);
  const double s = std::sin(angle);
  const double t = 1.0 - c;
  const auto row = [](double first, double second, double third) {
    return std::array<float, 4>{static_cast<float>(first), static_cast<float>(second),
                                static_cast<float>(third), 0.0F};
  };
  return {row(t * x * x + c, t * x * y + s * z, t * x * z - s * y),
          row(t * x * y - s * z, t * y * y + c, t * y * z + s * x),
          row(t * x * z + s * y, t * y * z - s * x, t * z * z + c),
          {0.0F, 0.0F, 0.0F, 1.0F}};
}
