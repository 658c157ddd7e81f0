/*
 * Checks 4x4 matrices, the factoring of linear systems, the fitting of patches and quintics to
 * samples, and the test for collinear points, on cases small enough to work out by hand.
 */
#include "norvlumo/numerics/fitting.h"
#include "norvlumo/numerics/linear_solver.h"
#include "norvlumo/numerics/matrix4.h"
#include "tests/reader/geometry/vector_matchers.h"

namespace norvlumo::numerics {
namespace {

TEST(Matrix4, InvertsWithPivotsOffTheDiagonal) {
  // The first diagonal element is 0, so elimination has to exchange rows. The determinant is -3 *
  // (2 * 5) = -30, and its sign marks a mirror.
  const double x[] = {0, 2, 0}, y[] = {3, 0, 1}, z[] = {0, 0, 5}, origin[] = {1, 2, 30};
  const auto matrix = CKvMatrix4::FromColumns(x, y, z, origin);
  EXPECT_DOUBLE_EQ(matrix.Determinant(), -30);
  EXPECT_TRUE(matrix.IsMirror());
  EXPECT_TRUE(CKvMatrix4::Product(matrix, matrix.Inverse().value()).IsEqual(CKvMatrix4()));
  EXPECT_FALSE(CKvMatrix4::FromColumns(x, x, z, origin).Inverse());

  double point[] = {1, 1, 1}, vector[] = {1, 1, 1};
  // A point gets the columns' sum (3, 2, 6) plus the origin (1, 2, 30); a vector gets the sum
  // alone.
  matrix.TransformPoint(point);
  matrix.TransformVector(vector);
  EXPECT_THAT(ToVec3(point), IsAt(4, 4, 36));
  EXPECT_THAT(ToVec3(vector), IsAt(3, 2, 6));
}

TEST(FactorLU, BandGivesWhatTheFullMatrixDoes) {
  Matrix full(4, 4), band(4, 3);
  for (std::size_t i = 0; i < 4; ++i) {
    for (std::size_t j = i == 0 ? 0 : i - 1; j < std::min<std::size_t>(i + 2, 4); ++j) {
      // Band column 1 holds the diagonal, 0 the element below it and 2 the one above, so j + 1 - i
      // is the column.
      full(i, j) = band(i, j + 1 - i) = i == j ? 4 : 1 + static_cast<double>(j);
    }
  }
  ASSERT_TRUE(FactorLU(full));
  ASSERT_TRUE(FactorLU(band, 3));
  // The factors replace the matrix: 1 / 4 is the multiplier, and 4 - 0.25 * 2 = 3.5 the new pivot.
  EXPECT_DOUBLE_EQ(full(1, 0), 0.25);
  EXPECT_DOUBLE_EQ(full(1, 1), 3.5);
  EXPECT_DOUBLE_EQ(band(3, 0), full(3, 2));
  EXPECT_DOUBLE_EQ(band(3, 1), full(3, 3));
  Matrix zero(2, 2);
  EXPECT_FALSE(FactorLU(zero));
}

TEST(Fitting, PassesThroughItsSamples) {
  const std::vector<Vec3> grid{{0, 0, 0}, {0, 1, 0}, {0, 2, 0}, {4, 0, 0}, {4, 1, 0}, {4, 2, 0}};
  const PowerPatch offset = OffsetPowerSurface(FitPowerSurfaceToGrid(2, 3, grid).value(), 1.5).value();
  Derivatives<Vec3> at(0);
  offset.Eval({0.25, 0.75}, at);
  // The grid spans 4 by 2, so (0.25, 0.75) lies at (1, 1.5), lifted by the offset of 1.5.
  EXPECT_THAT(at[0], IsAt(1, 1.5, 1.5));
  EXPECT_FALSE(FitPowerSurfaceToGrid(2, 2, grid));

  std::vector<double> samples;
  for (int i = 0; i < 6; ++i) samples.insert(samples.end(), {7, std::pow(i / 5.0, 5)});
  const auto quintics = FitQuinticToSamples(samples).value();
  EXPECT_NEAR(quintics[0][0], 7, 1e-10);
  EXPECT_NEAR(quintics[1][5], 1, 1e-10);
}

TEST(Fitting, Collinearity) {
  EXPECT_TRUE(ArePointsCollinear(std::vector<Vec3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 5e-5, 0}}));
  EXPECT_FALSE(ArePointsCollinear(std::vector<Vec3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 2e-4, 0}}));
  // The deviation that passes in space is too large in the plane, and coinciding points never
  // count as collinear.
  EXPECT_FALSE(ArePointsCollinear(std::vector<Vec2>{{0, 0}, {1, 0}, {2, 0}, {3, 5e-5}}));
  EXPECT_FALSE(ArePointsCollinear(std::vector<Vec3>(3)));
}

}  // namespace
}  // namespace norvlumo::numerics
