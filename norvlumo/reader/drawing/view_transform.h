// Points, boxes and maps of the plane of a drawing. Lengths are millimetres.
//
//   DrwMatrix matrix;
//   view.GetMatrix(matrix);
//   const DrwPoint onPaper = DrwViewTransform::Of(matrix).MapPoint(inView);
#pragma once

#include <array>
#include <cmath>

using DrwPoint = std::array<double, 2>;

// Row by row. A point is the row (x, y, z, 1) times the matrix, divided by the fourth value of the result.
using DrwMatrix = std::array<double, 16>;
inline constexpr DrwMatrix kDrwIdentity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

struct DrwBox {
  double xMin = 0, xMax = 0, yMin = 0, yMax = 0;

  static DrwBox At(const DrwPoint& point) { return {point[0], point[0], point[1], point[1]}; }
  // A coordinate that is no number changes nothing.
  void Add(const DrwPoint& point) {
    if (point[0] < xMin) xMin = point[0];
    if (point[0] > xMax) xMax = point[0];
    if (point[1] < yMin) yMin = point[1];
    if (point[1] > yMax) yMax = point[1];
  }
  void Add(const DrwBox& box) {
    Add(DrwPoint{box.xMin, box.yMin});
    Add(DrwPoint{box.xMax, box.yMax});
  }

  friend bool operator==(const DrwBox&, const DrwBox&) = default;
};

// A rotation, a translation, and then a division; as it is made, the identity.
struct DrwViewTransform {
  DrwPoint xImage{1, 0};
  DrwPoint yImage{0, 1};
  DrwPoint translation{0, 0};
  double divisor = 1;

  static DrwViewTransform Of(const DrwMatrix& m) {
    return {{m[0], m[1]}, {m[4], m[5]}, {m[12], m[13]}, m[15]};
  }
  // Turns counter-clockwise about the pivot, scales about it, and moves it to the target.
  static DrwViewTransform Placing(const DrwPoint& pivot, double radians, double scale,
                                  const DrwPoint& target) {
    const double cosine = std::cos(radians), sine = std::sin(radians);
    DrwViewTransform transform{{cosine, sine}, {-sine, cosine}, {}, 1 / scale};
    const DrwPoint turned = transform.MapDirection(pivot);
    transform.translation = {target[0] / scale - turned[0], target[1] / scale - turned[1]};
    return transform;
  }
  DrwMatrix ToMatrix() const {
    DrwMatrix m = kDrwIdentity;
    m[0] = xImage[0], m[1] = xImage[1], m[4] = yImage[0], m[5] = yImage[1];
    m[12] = translation[0], m[13] = translation[1], m[15] = divisor;
    return m;
  }

  bool IsUsable() const { return std::isnormal(divisor) && divisor > 0; }
  // It is turned, not scaled.
  DrwPoint MapDirection(const DrwPoint& d) const {
    return {d[0] * xImage[0] + d[1] * yImage[0], d[0] * xImage[1] + d[1] * yImage[1]};
  }
  DrwPoint MapPoint(const DrwPoint& point) const {
    const DrwPoint turned = MapDirection(point);
    return {MapLength(turned[0] + translation[0]), MapLength(turned[1] + translation[1])};
  }
  double MapLength(double length) const { return length / divisor; }
  // In radians, from -pi to pi.
  double Angle() const { return std::atan2(xImage[1], xImage[0]); }
};
