/*
 * Checks the search for knot intervals and the evaluation of B-spline curves and surfaces. Curves
 * and surfaces are evaluated twice, directly from knots and poles and through their conversion to
 * piecewise powers, and all derivatives have to agree. Further cases pin the choice of side at a
 * knot, the rules beyond the ends and the input that must be refused.
 */
#include "norvlumo/numerics/bspline.h"

#include "norvlumo/numerics/power_basis.h"
#include "tests/reader/geometry/vector_matchers.h"

namespace norvlumo::numerics {
namespace {

using ::testing::ElementsAre;

TEST(KnotSearch, FindsTheIntervalOfEachSide) {
  // The intervals that are not empty start at the indices 2, 3 and 5. Index 4 is skipped because
  // the knots 4 and 5 are both 2.
  const std::vector<double> knots{0, 0, 0, 1, 2, 2, 3, 3, 3};
  const struct {
    double t;
    int any, left, right;
  } cases[] = {{-5, 2, 2, 2}, {0, 2, 2, 2}, {1, 2, 2, 3}, {1.5, 3, 3, 3},
               {2, 5, 3, 5},  {3, 5, 5, 5}, {7, 5, 5, 5}};
  // At a knot the sides differ: t = 2 gives 3 on the left and 5 on the right. kAny may take either
  // neighbour, the left one at t = 1 but the right one at t = 2. Beyond the ends every side gives
  // the first or last interval.
  for (const auto& c : cases) {
    EXPECT_EQ(FindKnotInterval(knots, c.t, Side::kAny), c.any) << c.t;
    EXPECT_EQ(FindKnotInterval(knots, c.t, Side::kLeft), c.left) << c.t;
    EXPECT_EQ(FindKnotInterval(knots, c.t, Side::kRight), c.right) << c.t;
  }
  EXPECT_EQ(FindKnotInterval(std::vector<double>{0, 0, 0, 1, 2, 2, 2}, 1), 3);
  EXPECT_THAT(BuildKnotSpanList(knots), ElementsAre(2, 3, 5));
}

TEST(KnotSearch, BreakpointsKeepTheirRuleBeyondTheEnds) {
  const std::vector<double> breakpoints{0, 1, 3};
  const struct {
    double t;
    Side side;
    Beyond beyond;
    int span;
    double local;
  } cases[] = {{1, Side::kAny, Beyond::kExtend, 2, 0},        {1, Side::kLeft, Beyond::kExtend, 1, 1},
               {5, Side::kAny, Beyond::kExtend, 2, 4},        {5, Side::kLeft, Beyond::kClampFarEnd, 2, 2},
               {-1, Side::kAny, Beyond::kClampFarEnd, 1, -1}, {-1, Side::kAny, Beyond::kClamp, 1, 0}};
  for (const auto& c : cases) {
    // Spans count from 1, and local is measured from the start of the span. For t = 5 the last
    // span starts at 1, so extending gives 4, while clamping to its end at 3 gives 2. kClampFarEnd
    // leaves the near end open, so t = -1 keeps local -1; kClamp makes it 0.
    const SpanPosition found = LocateBreakpointSpan(breakpoints, c.t, c.side, c.beyond);
    EXPECT_EQ(std::pair(found.span, found.local), std::pair(c.span, c.local)) << c.t;
  }
}

TEST(BSpline, RationalHalfCircleAndItsPowersAgree) {
  const double w = std::sqrt(0.5);
  // Order 3 with 8 knots needs 5 poles. Starting at 1000 makes an error in the shift to local
  // parameters show.
  const std::vector<double> knots{1000, 1000, 1000, 1001, 1001, 1002, 1002, 1002};
  const std::vector<double> poles{1, 0, 1, 1, 0, 1, -1, 1, -1, 0}, weights{1, w, 1, w, 1};
  const BSplineCurve curve{{knots, 3}, poles, weights, 2};
  PiecewisePowerBasis pieces(curve);
  // The first and last values lie outside the knots. The end pieces continue there as the same
  // circle, so radius and tangent must still hold.
  for (const double t : {999.9, 1000.0, 1000.3, 1001.0, 1001.8, 1002.1}) {
    Derivatives<Vec3> direct(4), byPowers(4);
    // At 1001 two pieces meet, and kRight selects the one that starts there.
    ASSERT_TRUE(EvalBSplineCurve(curve, t, Side::kRight, direct));
    ASSERT_TRUE(pieces.Eval({t, 0}, byPowers));
    EXPECT_NEAR(Length(direct[0]), 1, 1e-12);
    EXPECT_NEAR(DotProduct(direct[0], direct[1]), 0, 1e-12);
    for (int k = 0; k <= 4; ++k) EXPECT_THAT(byPowers[k], LiesWithin(1e-10, direct[k])) << t << ' ' << k;
  }
}

TEST(BSpline, SurfaceAndItsPowersAgree) {
  const std::vector<double> knotsU{0, 0, 0, 1, 3, 3, 3}, knotsV{5, 5, 6, 8, 8};
  std::vector<double> poles, weights;
  // Four poles along u and three along v make 12 poles with 36 coordinates. The sines give
  // irregular but repeatable values, and the weights stay between 1 and 3, so the denominator
  // cannot vanish.
  for (int i = 0; i < 36; ++i) poles.push_back(std::sin(i * i));
  for (int i = 0; i < 12; ++i) weights.push_back(2 + std::cos(i));
  const BSplineSurface surface{{knotsU, 3}, {knotsV, 2}, poles, weights};
  PiecewisePowerBasis pieces(surface);
  // The last point lies on an inner knot in both directions, where the side matters.
  for (const Vec2 at : {Vec2{0.5, 5.5}, Vec2{2, 7}, Vec2{1, 6}}) {
    Derivatives<Vec3> direct(Orders::Rectangle(3, 2)), byPowers(Orders::Rectangle(3, 2));
    ASSERT_TRUE(EvalBSplineSurface(surface, at, Side::kRight, Side::kRight, direct));
    ASSERT_TRUE(pieces.Eval(at, byPowers));
    direct.GetOrders().ForEach(
        [&](int i, int j) { EXPECT_THAT(byPowers(i, j), LiesWithin(1e-9, direct(i, j))); });
  }
}

TEST(BSpline, BasisOfOneSpanIsThatOfBernstein) {
  const std::vector<double> knots{0, 0, 0, 0, 1, 1, 1, 1};
  // Coefficients rise with the power: the first row is (1 - t)^3 = 1 - 3t + 3t^2 - t^3.
  EXPECT_THAT(SpanBasisPolynomials({knots, 4}, 3),
              ElementsAre(ElementsAre(1, -3, 3, -1), ElementsAre(0, 3, -6, 3), ElementsAre(0, 0, 3, -3),
                          ElementsAre(0, 0, 0, 1)));
}

TEST(BSpline, RefusesWhatItWouldReadOutside) {
  const std::vector<double> poles(3 * 30), unclamped{0, 1, 2, 3, 4, 5};
  // Thirty zeros and thirty ones are proper knots for order 30, and the 30 poles suffice, so the
  // order itself is what gets refused.
  std::vector<double> ofOrder30(30, 0);
  ofOrder30.resize(60, 1);
  Derivatives<Vec3> out(1);
  EXPECT_FALSE(EvalBSplineCurve({{ofOrder30, 30}, poles, {}}, 0.5, Side::kAny, out));
  // Six knots of order 3 carry three poles and are valid only from 2 to 3. Hence 0.5 and 4.5 fail
  // and 2.5 succeeds.
  EXPECT_FALSE(EvalBSplineCurve({{unclamped, 3}, poles, {}}, 0.5, Side::kAny, out));
  EXPECT_FALSE(EvalBSplineCurve({{unclamped, 3}, poles, {}}, 4.5, Side::kLeft, out));
  EXPECT_TRUE(EvalBSplineCurve({{unclamped, 3}, poles, {}}, 2.5, Side::kAny, out));
  // Three poles need 9 coordinates, one more than the 8 given.
  EXPECT_FALSE(EvalBSplineCurve({{unclamped, 3}, std::span(poles).first(8), {}}, 2.5, Side::kAny, out));
}

}  // namespace
}  // namespace norvlumo::numerics
