/*
 * Runs tables of byte sequences through the decoders of compact integers and checks both the value
 * and how far the cursor moved. A read that runs out of bytes gives no value and leaves the cursor
 * where it was, so a caller can tell that nothing was consumed.
 */
#include "norvlumo/reader/core/base/stream_decoding.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>
#include <vector>

namespace {

using norvlumo::ByteCursor;
using norvlumo::ByteOrder;
using Bytes = std::vector<std::uint8_t>;

template <typename T>
struct Case {
  Bytes bytes;
  std::optional<T> value;
  std::size_t used;
  ByteOrder order = ByteOrder::kLittle;
};

template <typename T, typename Read>
void Check(const std::vector<Case<T>>& cases, Read read) {
  for (const Case<T>& c : cases) {
    ByteCursor cursor(c.bytes, c.order);
    EXPECT_EQ(read(cursor), c.value) << int{c.bytes.empty() ? 0 : c.bytes[0]};
    EXPECT_EQ(cursor.Position(), c.used);
  }
}

TEST(StreamDecoding, CompactIntegers) {
  // The first byte selects the form. After 6 and 18 the result is the complement of the payload:
  // ~5 is -6, and ~0x80000000 is 0x7FFFFFFF. The two bytes after 8 follow the cursor's order, the
  // three after 12 do not.
  Check<std::int32_t>({{{6, 5}, -6, 2},
                       {{12, 1, 2, 3}, 0x030201, 4},
                       {{12, 1, 2, 3}, 0x030201, 4, ByteOrder::kBig},
                       {{9}, 2, 1},
                       {{3}, -1, 1},
                       {{8, 0, 5}, 1280, 3},
                       {{8, 0, 5}, 5, 3, ByteOrder::kBig},
                       {{18, 0, 0, 0, 0x80}, 0x7FFFFFFF, 5},
                       {{8, 1}, std::nullopt, 0},
                       {{}, std::nullopt, 0}},
                      ReadCompactInt);
  // 519 is 0x0207, so the high byte comes from the lead byte itself.
  Check<std::int16_t>({{{0x24, 7}, 519, 2}, {{0x18, 1, 0}, 257, 3}, {{3}, -1, 1}, {{0x24}, std::nullopt, 0}},
                      ReadCompactInt16);
  Check<std::uint32_t>({{{0x85}, 5, 1},
                        {{0x18, 0x34, 0x12}, 0x1234, 3},
                        {{0x50, 1, 2}, 0x02000100, 3},
                        {{11, 0x7F}, 0x7F, 2},
                        {{0}, 0, 1},
                        {{0x18, 0x34}, std::nullopt, 0}},
                       ReadMaskedCompactInt);
}

TEST(StreamDecoding, ArraysAreReadWholeOrNotAtAll) {
  const Bytes bytes{0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0};
  std::array<std::int32_t, 3> numbers{7, 7, 7};
  ByteCursor cursor(bytes, ByteOrder::kBig);
  // Three integers need 12 bytes and only 11 are there, so neither the array nor the position may
  // change.
  EXPECT_FALSE(ReadInt32s(cursor, numbers));
  EXPECT_EQ(numbers[0], 7);
  EXPECT_TRUE(ReadInt32s(cursor, std::span(numbers).first(2)));
  EXPECT_EQ(numbers, (std::array<std::int32_t, 3>{1, 2, 7}));
  EXPECT_EQ(cursor.Position(), 8u);
}

TEST(StreamDecoding, TruncatesToTheRange) {
  EXPECT_EQ(TruncateToInt(-2.75), -2);
  EXPECT_EQ(TruncateToInt(1e20), 2147483647);
  EXPECT_EQ(TruncateToInt(std::numeric_limits<double>::quiet_NaN()), 0);
}

}  // namespace
