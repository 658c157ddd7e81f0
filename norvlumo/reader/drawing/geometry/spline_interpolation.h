// The B-spline through the points of a sketched spline, with their tangents and curvatures.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace norvlumo::drawing {

struct SplinePoint {
  std::array<double, 2> position{};
  std::optional<std::array<double, 2>> tangent = {};  // a unit direction
  std::optional<double> curvature = {};               // positive to the left; counts only with a tangent
};

// Its parameter is the length of the polygon through the points.
struct InterpolatedSpline {
  int degree = 0;  // 3, or less for fewer than four conditions
  std::vector<double> knots;
  std::vector<double> poles;  // x and y of each
};

// Nothing for fewer than two points, for neighbours that coincide, and for conditions that cannot be solved.
std::optional<InterpolatedSpline> InterpolateSpline(std::span<const SplinePoint> points);

}  // namespace norvlumo::drawing
