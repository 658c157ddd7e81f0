// The splines with which copy_part follows all other curves.
#include <gtest/gtest.h>

#include "examples/copy_part/cubic_spline.h"

namespace norvlumo::testing {
namespace {

TEST(CopiedCurves, StepOverJumpsBetweenPointsThatAreOneToV5) {
  const auto jumpBy = [](double jump) {
    return [=](double t) { return Motion{{t < 0.7 ? t : t + jump, 0.0}, {1.0, 0.0}}; };
  };
  const CubicSpline spline = Follow({0, 1}, jumpBy(0.0005));
  EXPECT_DOUBLE_EQ(spline.motions.back().place[0], 1.0005);
  for (std::size_t i = 1; i < spline.knots.size(); ++i)
    EXPECT_GT(spline.knots[i] - spline.knots[i - 1], 1e-4);
  EXPECT_THROW(Follow({0, 1}, jumpBy(0.01)), std::runtime_error);
}

}  // namespace
}  // namespace norvlumo::testing
