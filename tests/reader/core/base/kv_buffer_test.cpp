/*
 * Pins down how the buffer behaves at the limits of its bytes. The chained Read calls for numbers
 * never fail but give substitute values past the end, while the Get calls and checked skips throw
 * a text. Skip, StepBack and the seeks clamp the position instead.
 */
#include "norvlumo/reader/core/base/kv_buffer.h"

#include <gtest/gtest.h>

#include "norvlumo/reader/core/base/missing_values.h"
#include "tests/support/scratch_directory.h"

namespace {

using norvlumo::testing::ScratchDirectory;
using norvlumo::testing::WriteWholeFile;
using Bytes = std::vector<std::uint8_t>;

TEST(KvBuffer, StreamReadsRunPastTheEnd) {
  CKvBuffer buffer(Bytes{1, 2, 3});
  std::int32_t number = 0;
  std::uint8_t byte = 9;
  double real = 0;
  CUtString text("kept");
  buffer.ReadInt32(number).ReadByte(byte).ReadDouble(real).ReadText(text, 0xFFFFFFFF);
  EXPECT_EQ(number, norvlumo::kNotFound);
  EXPECT_EQ(byte, 0);
  EXPECT_EQ(real, -1e38);
  EXPECT_EQ(text, "kept");
  EXPECT_TRUE(buffer.AtEnd());
  // Failed reads still advance by their full size: 4 for the integer, 1 for the byte and 8 for the
  // double make 13, and the text adds its length.
  EXPECT_EQ(buffer.GetPosition(), 13 + std::uint64_t{0xFFFFFFFF});
  EXPECT_EQ(buffer.PeekByte(), 0);
  EXPECT_THROW(buffer.GetChar(), const char*);
}

TEST(KvBuffer, SwapsNumbersExceptRawAndShortOnes) {
  for (const bool swapped : {false, true}) {
    CKvBuffer buffer(Bytes{1, 0, 0, 0, 1, 0, 0, 0, 1, 2, 1, 2});
    buffer.SetSwapped(swapped);
    std::int32_t number = 0, raw = 0;
    std::int16_t half = 0;
    buffer.ReadInt32(number).ReadRawInt32(raw).ReadInt16(half);
    // Bytes 1, 0, 0, 0 read in the other order are 0x01000000, which is 16777216.
    EXPECT_EQ(number, swapped ? 16777216 : 1);
    EXPECT_EQ(raw, 1);
    EXPECT_EQ(half, 0x0201);
    EXPECT_EQ(buffer.GetShort(), swapped ? 0x0102 : 0x0201);
  }
}

TEST(KvBuffer, StrictReadsThrowAndStay) {
  CKvBuffer buffer(Bytes{3, 'a', 'b', 'c'});
  CUtString text;
  buffer.ReadCountedText(text);
  EXPECT_EQ(text, "abc");
  // Back to position 1, where three bytes are left: too few for an integer, and -2 would lead
  // before the start.
  buffer.StepBack(3);
  try {
    buffer.GetInt();
    ADD_FAILURE();
  } catch (const char* message) {
    EXPECT_STREQ(message, "reading int failed");
  }
  EXPECT_THROW(buffer.SkipChecked(4), const char*);
  EXPECT_THROW(buffer.SkipChecked(-2), const char*);
  char target[4];
  EXPECT_THROW(buffer.ReadRaw(target, 4), const char*);
  EXPECT_EQ(buffer.GetPosition(), 1u);
}

TEST(KvBuffer, PositionsStayInsideTheBytes) {
  CKvBuffer buffer(Bytes(4));
  buffer.Skip(10);
  EXPECT_EQ(buffer.GetState(), CKvBuffer::kPastEnd);
  EXPECT_EQ(buffer.GetPosition(), 4u);
  buffer.StepBack(5);
  EXPECT_EQ(buffer.GetPosition(), 0u);
  buffer.Seek(2);
  buffer.Skip(-1);
  EXPECT_EQ(buffer.GetPosition(), 1u);
  buffer.SeekFromEnd(9);
  EXPECT_EQ(buffer.GetPosition(), 0u);
  EXPECT_EQ(buffer.Detach().size(), 4u);
  EXPECT_EQ(buffer.GetLength(), 0u);
}

TEST(KvBuffer, ReadsWideTextAsUtf8) {
  CKvBuffer buffer(Bytes{'a', 0, 0xE9, 0, 0, 0, 'x', 0, 0, 0xD8});
  EXPECT_FALSE(buffer.ReadWideText(0));
  // The zero unit ends the text, yet all four units are consumed, so the next read meets the lone
  // surrogate 0xD800 and gives nothing.
  EXPECT_EQ(buffer.ReadWideText(4), "a\xC3\xA9");
  EXPECT_FALSE(buffer.ReadWideText(1));
  EXPECT_THROW(buffer.ReadWideText(0x7FFFFFFF), const char*);
}

TEST(KvBuffer, ReadsWholeFiles) {
  ScratchDirectory scratch;
  WriteWholeFile(scratch.File("full"), "xyz");
  WriteWholeFile(scratch.File("empty"), "");
  EXPECT_EQ(CKvBuffer(CUtString(scratch.File("full").c_str())).GetLength(), 3u);
  EXPECT_EQ(CKvBuffer(CUtString(scratch.File("empty").c_str())).GetState(), CKvBuffer::kEmptyFile);
  EXPECT_EQ(CKvBuffer(CUtString(scratch.File("none").c_str())).GetState(), CKvBuffer::kNotOpened);
}

}  // namespace
