/*
 * Checks vector and matrix helpers against values worked out by hand, including vectors too short
 * to normalize and matrices with a fourth component other than 1.
 */
#include "norvlumo/session/document_geometry.h"

#include <gtest/gtest.h>

#include <numbers>

namespace norvlumo::testing {
namespace {

void ExpectNear(const KvWVector& actual, const KvWVector& expected) {
  EXPECT_NEAR(actual.x, expected.x, 1e-6);
  EXPECT_NEAR(actual.y, expected.y, 1e-6);
  EXPECT_NEAR(actual.z, expected.z, 1e-6);
}

TEST(DocumentGeometry, NormalizesWhatHasALength) {
  ExpectNear(DocumentGeometry::NormalizeVector({3, 0, 4}), {0.6, 0, 0.8});
  // Too short to be divided by its length, so it comes back unchanged.
  EXPECT_EQ(DocumentGeometry::NormalizeVector({0, 0, 1e-12}).z, 1e-12);
  ExpectNear(DocumentGeometry::NormalizedCrossProduct({1, 0, 0}, {0, 2, 0}), {0, 0, 1});
  ExpectNear(DocumentGeometry::NormalizedCrossProduct({1, 2, 3}, {2, 4, 6}), {0, 0, 0});
}

TEST(DocumentGeometry, RotatesByTheRightHand) {
  Matrix4x4 matrix = DocumentGeometry::MakeRotationMatrix({0, 0, 1}, std::numbers::pi / 2);
  // Points are rows multiplied from the left, so row 0 is the image of the x axis.
  EXPECT_NEAR(matrix[0][1], 1.0, 1e-6);
  EXPECT_NEAR(matrix[1][0], -1.0, 1e-6);
  ExpectNear(DocumentGeometry::TransformPoint(matrix, {2, 0, 5}), {0, 2, 5});
  // The last row moves the point to {10, 2, 5} and makes its fourth component 2, by which the
  // result is divided.
  matrix[3] = {10, 0, 0, 2};
  ExpectNear(DocumentGeometry::TransformPoint(matrix, {2, 0, 5}), {5, 1, 2.5});
  const double third = 1 / std::numbers::sqrt3;
  // A third of a turn about the diagonal carries x to y, y to z and z to x.
  matrix = DocumentGeometry::MakeRotationMatrix({third, third, third}, 2 * std::numbers::pi / 3);
  ExpectNear(DocumentGeometry::TransformPoint(matrix, {1, 2, 3}), {3, 1, 2});
}

}  // namespace
}  // namespace norvlumo::testing
