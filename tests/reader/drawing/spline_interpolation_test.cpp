#include "norvlumo/reader/drawing/geometry/spline_interpolation.h"

#include <gtest/gtest.h>

#include <cmath>

#include "norvlumo/numerics/bspline.h"

namespace norvlumo::drawing {
namespace {

std::array<double, 2> DerivativeAt(const InterpolatedSpline& spline, double t, int order) {
  const numerics::BSplineBasis basis{spline.knots, spline.degree + 1};
  numerics::BasisDerivatives values;
  numerics::BSplineBasisDerivatives(basis, basis.Locate(t).value(), t, order, values);
  std::array<double, 2> sum{};
  for (int i = 0; i <= spline.degree; ++i)
    for (std::size_t axis = 0; axis < 2; ++axis)
      sum[axis] +=
          values.rows[order][i] * spline.poles[2 * static_cast<std::size_t>(values.firstPole + i) + axis];
  return sum;
}

// Points on a circle of radius 10. A digit tells how many derivatives its point prescribes.
TEST(SplineInterpolation, MeetsPointsTangentsAndCurvatures) {
  for (const std::string_view orders :
       {"00", "000", "10", "01", "22", "1000", "001000", "002000", "21012", "1111"}) {
    SCOPED_TRACE(orders);
    std::vector<SplinePoint> points;
    for (const char order : orders) {
      const double angle = 0.5 * static_cast<double>(points.size());
      SplinePoint& point = points.emplace_back();
      point.position = {10 * std::cos(angle), 10 * std::sin(angle)};
      if (order >= '1') point.tangent = std::array{-std::sin(angle), std::cos(angle)};
      if (order == '2') point.curvature = 0.1;
    }
    const auto spline = InterpolateSpline(points);
    ASSERT_TRUE(spline);
    double t = 0;
    for (const SplinePoint& point : points) {
      const auto at = DerivativeAt(*spline, t, 0);
      EXPECT_NEAR(std::hypot(at[0] - point.position[0], at[1] - point.position[1]), 0, 1e-9);
      const auto [x, y] = DerivativeAt(*spline, t, 1);
      const double speed = std::hypot(x, y);
      if (point.tangent) {
        EXPECT_NEAR((x * (*point.tangent)[0] + y * (*point.tangent)[1]) / speed, 1, 1e-9);
      }
      if (point.curvature) {
        const auto second = DerivativeAt(*spline, t, 2);
        EXPECT_NEAR((x * second[1] - y * second[0]) / std::pow(speed, 3), 0.1, 1e-9);
      }
      t += 20 * std::sin(0.25);
    }
  }
}

TEST(SplineInterpolation, RefusesWhatIsNoCurve) {
  const std::vector<SplinePoint> cases[] = {
      {}, {{{1, 1}}}, {{{1, 1}}, {{1, 1}}, {{2, 2}}}, {{{0, 0}}, {{NAN, 1}}}};
  for (const auto& points : cases) EXPECT_FALSE(InterpolateSpline(points));
}

}  // namespace
}  // namespace norvlumo::drawing
