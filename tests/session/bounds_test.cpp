/*
 * Checks that two bounding spheres are joined into the smallest one around both, in either order.
 */
#include "norvlumo/session/bounds.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace norvlumo::testing {
namespace {

TEST(Bounds, JoinedSpheresLieWithinTheSmallestOne) {
  // Spheres of radius 2 at 0 and 1 at 9 span -2 to 10, hence radius 6 around 4. A sphere inside
  // the other changes nothing, and a negative radius counts as empty.
  const struct {
    KvWBoundingSphere one, other;
    float radius, x;
  } cases[] = {{{1, {0, 0, 0}}, {1, {4, 0, 0}}, 3, 2},
               {{2, {0, 0, 0}}, {1, {9, 0, 0}}, 6, 4},
               {{5, {1, 0, 0}}, {1, {4, 0, 0}}, 5, 1},
               {{-1, {7, 0, 0}}, {1, {4, 0, 0}}, 1, 4}};
  for (const auto& [one, other, radius, x] : cases) {
    for (const KvWBoundingSphere& joined : {Joined(one, other), Joined(other, one)}) {
      EXPECT_FLOAT_EQ(joined.radius, radius);
      EXPECT_THAT(joined.center, ::testing::ElementsAre(::testing::FloatEq(x), 0, 0));
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
