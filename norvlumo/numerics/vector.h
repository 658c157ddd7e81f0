// Points and vectors of the plane, of space and of homogeneous space. `Vec3{}` is zero; `Vec3 v;` is unset.
#pragma once

#include <array>
#include <cmath>
#include <numbers>

namespace norvlumo::numerics {

inline constexpr double kPi = std::numbers::pi;
inline constexpr double kFullTurn = 2 * kPi;

struct Vec2 {
  double u, v;
};
struct Vec3 {
  double x, y, z;
};
// A point times its weight, and the weight.
struct Vec4 {
  double x, y, z, w;
};

inline Vec2 operator+(const Vec2& a, const Vec2& b) { return {a.u + b.u, a.v + b.v}; }
inline Vec2 operator-(const Vec2& a, const Vec2& b) { return {a.u - b.u, a.v - b.v}; }
inline Vec2 operator*(double s, const Vec2& a) { return {s * a.u, s * a.v}; }

inline Vec3 operator+(const Vec3& a, const Vec3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
inline Vec3 operator-(const Vec3& a, const Vec3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
inline Vec3 operator-(const Vec3& a) { return {-a.x, -a.y, -a.z}; }
inline Vec3 operator*(double s, const Vec3& a) { return {s * a.x, s * a.y, s * a.z}; }
inline Vec3 operator/(const Vec3& a, double s) { return {a.x / s, a.y / s, a.z / s}; }
inline Vec3& operator+=(Vec3& a, const Vec3& b) { return a = a + b; }

inline Vec4 operator+(const Vec4& a, const Vec4& b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
inline Vec4 operator*(double s, const Vec4& a) { return {s * a.x, s * a.y, s * a.z, s * a.w}; }

inline Vec2 ToVec2(const double* p) { return {p[0], p[1]}; }
inline Vec2 ToVec2(const std::array<double, 2>& p) { return ToVec2(p.data()); }
inline Vec3 ToVec3(const double* p) { return {p[0], p[1], p[2]}; }
inline Vec3 ToVec3(const std::array<double, 3>& p) { return ToVec3(p.data()); }

// Writes the components, unless `out` is null.
inline void Store(const Vec2& a, double* out) {
  if (!out) return;
  out[0] = a.u;
  out[1] = a.v;
}
inline void Store(const Vec3& a, double* out) {
  if (!out) return;
  out[0] = a.x;
  out[1] = a.y;
  out[2] = a.z;
}

inline bool IsFinite(const Vec2& a) { return std::isfinite(a.u) && std::isfinite(a.v); }
inline bool IsFinite(const Vec3& a) { return std::isfinite(a.x) && std::isfinite(a.y) && std::isfinite(a.z); }

inline double DotProduct(const Vec3& a, const Vec3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 CrossProduct(const Vec3& a, const Vec3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double Length(const Vec3& a) { return std::sqrt(DotProduct(a, a)); }
inline double PointDistance(const Vec3& a, const Vec3& b) { return Length(b - a); }
inline double SumOfMagnitudes(const Vec3& a) { return std::abs(a.x) + std::abs(a.y) + std::abs(a.z); }

// The unit vector; one that is shorter than 1e-11 comes back as it is.
inline Vec3 NormalizeVector(const Vec3& a) {
  const double length = Length(a);
  return length < 1e-11 ? a : a / length;
}
inline bool IsNullVector(const Vec3& a, double tolerance = 1e-6) { return SumOfMagnitudes(a) < tolerance; }
// Vectors of one plane count as right-handed.
inline bool IsRightHanded(const Vec3& a, const Vec3& b, const Vec3& c) {
  return DotProduct(CrossProduct(a, b), c) >= 0;
}

// The direction has any length but 0.
inline Vec3 ProjectPointOnLine(const Vec3& point, const Vec3& origin, const Vec3& direction) {
  return origin + DotProduct(point - origin, direction) / DotProduct(direction, direction) * direction;
}
// To the unbounded line through two distinct points.
inline double PointLineDistance(const Vec3& point, const Vec3& a, const Vec3& b) {
  return PointDistance(point, ProjectPointOnLine(point, a, b - a));
}
// To the stretch between two points, which may coincide.
double PointSegmentDistance(const Vec3& point, const Vec3& a, const Vec3& b);

// From 0 to pi; 0 where a vector is zero.
double VectorAngle(const Vec3& a, const Vec3& b);
// pi/2 where a vector is zero, and -pi where rounding takes the cosine below -1.
double VectorAngleRaw(const Vec3& a, const Vec3& b);

// An affine map, as the images of the three axes and of the origin.
struct Frame {
  Vec3 x, y, z, origin;

  // Twelve values in the order of the members.
  static Frame Of(const double* p) { return {ToVec3(p), ToVec3(p + 3), ToVec3(p + 6), ToVec3(p + 9)}; }
  Vec3 MapVector(const Vec3& a) const { return a.x * x + a.y * y + a.z * z; }
  Vec3 MapPoint(const Vec3& a) const { return MapVector(a) + origin; }
};

// A closed interval.
struct Range {
  double low, high;

  static Range Between(double a, double b) { return a > b ? Range{b, a} : Range{a, b}; }
  double Width() const { return high - low; }
  double Middle() const { return 0.5 * low + 0.5 * high; }
  bool Holds(double x) const { return low <= x && x <= high; }
  bool HoldsInside(double x) const { return low < x && x < high; }
  double Clamp(double x) const { return x < low ? low : x > high ? high : x; }
  void Add(double x) {
    if (x < low) low = x;
    if (x > high) high = x;
  }
  void Add(const Range& other) {
    Add(other.low);
    Add(other.high);
  }
};

// The values of the cosine on an interval of angles of any length.
Range CosineRange(const Range& angles);

}  // namespace norvlumo::numerics
