/*
 * Checks the roots of polynomials and the range of their values. Roots are tested by multiplying
 * out known factors, ranges by comparison with densely sampled values. Coefficients are given from
 * the constant term upwards.
 */
#include "norvlumo/numerics/polynomial.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

#include "norvlumo/numerics/polynomial_roots.h"
#include "tests/support/no_float_errors.h"

namespace norvlumo::numerics {
namespace {

using ::testing::DoubleNear;
using ::testing::ElementsAre;

TEST(PolynomialRoots, FindsRealRootsOfAnySize) {
  const std::vector<double> cases[] = {
      {0.5},        {0.5, 1},        {1, 2, 3},   {-2, -1, 1, 2},
      {0, 0, 0, 0}, {-1e6, 1e-3, 1}, {1e-8, 1e8}, {-3, -1, 0, 0.25, 2, 7, 9}};
  for (const auto& roots : cases) {
    Polynomial product{1};
    // Each step multiplies by x - root, so the cases list the roots in the ascending order in
    // which they must come back.
    for (const double root : roots) product = PolynomialMultiply(product, std::array{-root, 1.0});
    const auto found = SolvePolynomial(product);
    ASSERT_EQ(found.size(), roots.size());
    for (std::size_t i = 0; i < roots.size(); ++i) {
      // The tolerance is relative and becomes 0 for a root at 0, which must therefore be found
      // exactly.
      EXPECT_NEAR(found[i].real(), roots[i], 1e-12 * std::abs(roots[i]));
      EXPECT_EQ(found[i].imag(), 0);
    }
  }
}

TEST(PolynomialRoots, ComplexAndDroppedOnes) {
  const testing::NoFloatErrors check;
  const auto ofUnity = SolvePolynomial(std::array{-1.0, 0.0, 0.0, 0.0, 0.0, 1.0});
  ASSERT_EQ(ofUnity.size(), 5U);
  for (const Complex& root : ofUnity) EXPECT_LT(std::abs(std::pow(root, 5) - 1.0), 1e-13);
  // The sum of the roots is minus the coefficient of x^4, which is 0 here; a root found twice
  // would disturb it.
  EXPECT_LT(std::abs(std::accumulate(ofUnity.begin(), ofUnity.end(), Complex())), 1e-13);

  // The leading coefficient is negligible, so 1 + 2x remains with the root -0.5. The scaled
  // variant still returns two roots and repeats that one.
  EXPECT_THAT(SolvePolynomial(std::array{1.0, 2.0, 1e-16}), ElementsAre(-0.5));
  EXPECT_THAT(SolvePolynomialScaled(std::array{1.0, 2.0, 1e-16}), ElementsAre(-0.5, -0.5));
  EXPECT_TRUE(SolvePolynomial(std::array{1e-16, 1e-16}).empty());
  EXPECT_TRUE(SolvePolynomial(std::array{1.0, 0.0, 0.0}).empty());
}

TEST(PolynomialRange, IsExactOnSimpleCases) {
  EXPECT_THAT(PolynomialCriticalPoints(std::array{0.0, -3.0, 0.0, 1.0}, {-2, 2}),
              ElementsAre(DoubleNear(-1, 1e-12), DoubleNear(1, 1e-12)));
  // x / (1 + x^2) has its extremes at -1 and 1, inside the interval; the ends reach only -0.4 and
  // 0.4.
  const Range quotient =
      RationalPolynomialRange(std::array{0.0, 1.0, 0.0}, std::array{1.0, 0.0, 1.0}, {-2, 2});
  EXPECT_DOUBLE_EQ(quotient.low, -0.5);
  EXPECT_DOUBLE_EQ(quotient.high, 0.5);
  EXPECT_EQ(PolynomialRange(std::array{4.0}, {0, 1}).high, 4);
}

// On a long span the leading coefficients are tiny, and matter all the same.
TEST(PolynomialRange, HoldsThePolynomialOnSpansOfAnyLength) {
  std::mt19937 random(1);
  for (int round = 0; round < 300; ++round) {
    // Lengths run from 0.01 to 10000. Dividing the k-th coefficient by length^k lets each term
    // reach up to 10 at the far end, however small its coefficient is.
    const double length = std::pow(10.0, round % 7 - 2);
    Polynomial c;
    for (int k = 0; k <= 2 + round % 8; ++k)
      c.push_back((random() % 2001 / 100.0 - 10) / std::pow(length, k));
    const Range range = PolynomialRange(c, {-0.2 * length, length});
    Range met = Range::Between(EvalPolynomial(c, 0), EvalPolynomial(c, 0));
    for (int i = -200; i <= 1000; ++i) met.Add(EvalPolynomial(c, i * length / 1000));
    // The difference may lie between -1e-11 and 2e-4 + 1e-11: the range must enclose the sampled
    // values up to rounding, and may be wider by 2e-4 at most on each side.
    EXPECT_THAT(met.low - range.low, DoubleNear(1e-4, 1e-4 + 1e-11)) << round;
    EXPECT_THAT(range.high - met.high, DoubleNear(1e-4, 1e-4 + 1e-11)) << round;
  }
}

}  // namespace
}  // namespace norvlumo::numerics
