/*
 * Checks that a cursor reads numbers in either byte order and that a refused move or read leaves
 * its position as it was.
 */
#include "norvlumo/format/byte_cursor.h"

#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <limits>

namespace norvlumo {
namespace {

constexpr std::array<std::uint8_t, 6> kBytes{0x01, 0x02, 0x03, 0x04, 'a', 'b'};

TEST(ByteCursor, ReadsInTheOrderItIsTold) {
  ByteCursor cursor(kBytes);
  // Little-endian until told otherwise, and Peek does not advance: the Read below starts at the
  // same byte.
  EXPECT_EQ(cursor.Peek<std::uint32_t>(), 0x04030201u);
  cursor.SetOrder(ByteOrder::kBig);
  EXPECT_EQ(cursor.Read<std::uint32_t>(), 0x01020304u);
  EXPECT_EQ(cursor.TakeText(2), "ab");
  EXPECT_TRUE(cursor.AtEnd());
}

TEST(ByteCursor, RefusesWhatTheBytesDoNotHoldAndStays) {
  ByteCursor cursor(kBytes);
  ASSERT_TRUE(cursor.Seek(4));
  EXPECT_FALSE(cursor.Read<std::uint32_t>());
  // Added to position 4, this offset would wrap around to 3 and seem to lie inside.
  EXPECT_FALSE(cursor.Peek<std::uint8_t>(std::numeric_limits<std::size_t>::max()));
  EXPECT_FALSE(cursor.Take(std::numeric_limits<std::uint64_t>::max()));
  EXPECT_FALSE(cursor.Skip(3));
  EXPECT_FALSE(cursor.Skip(-5));
  // This value has no positive counterpart, so negating it would overflow.
  EXPECT_FALSE(cursor.Skip(std::numeric_limits<std::int64_t>::min()));
  EXPECT_FALSE(cursor.Seek(7));
  EXPECT_EQ(cursor.Position(), 4u);
  EXPECT_TRUE(cursor.Skip(-4));
  EXPECT_EQ(cursor.Position(), 0u);
}

}  // namespace
}  // namespace norvlumo
