/*
 * Shows how stream numbers shift with the product's contents: 7 gives 5 in a bare product, 6 with
 * parameters, 19 once materials with three links join them, while 8 has none (-1).
 */
#include "norvlumo/product/stream_numbers.h"

#include <gtest/gtest.h>

namespace norvlumo::testing {
namespace {

TEST(ProductStreams, ShiftWithWhatTheProductHolds) {
  ProductStreams streams;
  EXPECT_EQ(streams.Number(7), 5);
  EXPECT_EQ(streams.Number(0), 7);
  EXPECT_EQ(streams.Number(3), 6);
  EXPECT_EQ(streams.Number(8), -1);
  streams.parameters = true;
  EXPECT_EQ(streams.Number(7), 6);
  streams.materials = true;
  streams.materialLinks = 3;
  EXPECT_EQ(streams.Number(7), 19);
  EXPECT_EQ(streams.Number(5), 23);
  EXPECT_EQ(streams.Number(3), 13);
}

}  // namespace
}  // namespace norvlumo::testing
