/*
 * Checks the rules that combine tables of partial derivatives, the offset of a surface and the
 * estimates by differences. Exponentials serve as test functions, since their products, quotients
 * and powers are again exponentials with known derivatives.
 */
#include "norvlumo/numerics/derivatives.h"

#include "norvlumo/numerics/differences.h"
#include "norvlumo/numerics/offset.h"
#include "tests/reader/geometry/vector_matchers.h"

namespace norvlumo::numerics {
namespace {

// Every derivative of exp(2u + 3v) at the origin is a product of powers.
Derivatives<double> Exponential(double a, double b, const Orders& orders) {
  return Tabulate(orders, [&](int i, int j) { return std::pow(a, i) * std::pow(b, j); });
}

TEST(Derivatives, RulesHoldInEveryLayoutAndBeyondTheInlineRoom) {
  for (const Orders orders : {Orders::Curve(12), Orders::Triangle(4), Orders::Rectangle(7, 6)}) {
    // Exponents add in the product, (2,3) + (1,-1) = (3,2), and subtract in the quotient, (2,3) -
    // (1,1) = (1,2).
    const auto product = ProductDerivatives(Exponential(2, 3, orders), Exponential(1, -1, orders));
    const auto quotient = RationalDerivatives(Exponential(2, 3, orders), Exponential(1, 1, orders));
    Derivatives<double> square(orders.total);
    // The derivatives of x^2 are taken at 1, the value of the inner exponential at the origin.
    // Squaring exp(u + 2v) doubles its exponents to (2,4).
    EvalPolynomialDerivatives<double>(std::array{0.0, 0.0, 1.0}, 1, square);
    const auto composed = CompositeDerivatives(square, Exponential(1, 2, orders));
    orders.ForEach([&](int i, int j) {
      // Ratios are compared, because the derivatives grow by powers and one absolute tolerance
      // would not suit them all.
      EXPECT_NEAR(product(i, j) / Exponential(3, 2, orders)(i, j), 1, 1e-9);
      EXPECT_NEAR(quotient(i, j) / Exponential(1, 2, orders)(i, j), 1, 1e-9);
      EXPECT_NEAR(composed(i, j) / Exponential(2, 4, orders)(i, j), 1, 1e-9);
    });
  }
}

TEST(Derivatives, FactorsOfHighPowersDoNotOverflow) {
  std::vector<double> power(21);
  power.back() = 1;
  Derivatives<double> out(20);
  EvalPolynomialDerivatives<double>(power, 0.5, out);
  // The 20th derivative of x^20 is 20! wherever it is taken. That number fits into 64 bits but not
  // into 32.
  EXPECT_DOUBLE_EQ(out[20], 2432902008176640000.0);
}

TEST(Derivatives, UnitVectorOfZeroStaysFinite) {
  const auto unit = UnitVectorDerivatives(Derivatives<Vec3>(Orders::Rectangle(3, 3)));
  EXPECT_THAT(unit(3, 3), IsAt(0, 0, 0));
}

TEST(Derivatives, OffsetNeedsANormal) {
  // The partials go one order beyond the result, since the normal is itself built from first
  // partials.
  Derivatives<Vec3> plane(Orders::Triangle(2));
  plane(1, 0) = {2, 0, 0};
  plane(0, 1) = {0, 3, 0};
  EXPECT_THAT((*OffsetSurfacePartials(plane, 2, Orders::Triangle(1), 1e-6))[0], IsAt(0, 0, 2));
  // Both tangents now point along x, their cross product is zero and there is no normal to offset
  // along.
  plane(0, 1) = {3, 0, 0};
  EXPECT_FALSE(OffsetSurfacePartials(plane, 2, Orders::Triangle(1), 1e-6));
}

TEST(Differences, StayInsideTheRange) {
  const Range range{0, 1};
  const auto cubic = [&](double t) {
    // Gives nothing outside the range, so a single sample beyond an end would spoil the estimate.
    // At 0 and 1 the samples must therefore all lie on one side.
    return range.Holds(t) ? std::optional(Vec3{t * t * t, t, 0}) : std::nullopt;
  };
  for (const double t : {0.0, 0.5, 1.0}) {
    EXPECT_THAT(EstimateDerivativeInRange(cubic, t, 1, 0.01, range).value(),
                LiesWithin(1e-5, Vec3{3 * t * t, 1, 0}));
    EXPECT_THAT(EstimateDerivativeInRange(cubic, t, 2, 0.1, range).value(),
                LiesWithin(1e-3, Vec3{6 * t, 0, 0}));
  }
  // From 0.5 a step of 0.6 leaves the range in both directions.
  EXPECT_FALSE(EstimateDerivativeInRange(cubic, 0.5, 1, 0.6, range));
  // The values are cubes at -1, 0, 2 and 3 around 1: (-1 - 8*0 + 8*8 - 27) / 12 = 3.
  EXPECT_DOUBLE_EQ(FivePointDerivative(1, -1.0, 0.0, 8.0, 27.0), 3);
}

}  // namespace
}  // namespace norvlumo::numerics
