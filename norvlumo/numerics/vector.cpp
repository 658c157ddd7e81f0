#include "norvlumo/numerics/vector.h"

#include <algorithm>

namespace norvlumo::numerics {

double PointSegmentDistance(const Vec3& point, const Vec3& a, const Vec3& b) {
  const Vec3 chord = b - a;
  const double square = DotProduct(chord, chord);
  const double share = square > 0 ? std::clamp(DotProduct(point - a, chord) / square, 0.0, 1.0) : 0.0;
  return PointDistance(point, a + share * chord);
}

double VectorAngle(const Vec3& a, const Vec3& b) {
  const double lengthA = Length(a);
  const double lengthB = Length(b);
  if (lengthA == 0 || lengthB == 0) return 0;
  return std::acos(std::clamp(DotProduct(a / lengthA, b / lengthB), -1.0, 1.0));
}

double VectorAngleRaw(const Vec3& a, const Vec3& b) {
  const double product = DotProduct(a, b);
  const double lengths = Length(a) * Length(b) + 1e-100;
  if (std::abs(product) > lengths) return product >= 0 ? 0 : -kPi;
  return std::acos(product / lengths);
}

Range CosineRange(const Range& angles) {
  Range values = Range::Between(std::cos(angles.low), std::cos(angles.high));
  const auto passes = [&](double angle) {
    return std::ceil((angles.low - angle) / kFullTurn) * kFullTurn + angle <= angles.high;
  };
  if (passes(0)) values.high = 1;
  if (passes(kPi)) values.low = -1;
  return values;
}

}  // namespace norvlumo::numerics
