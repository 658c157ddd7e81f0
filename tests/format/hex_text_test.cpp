/*
 * Checks the conversion between bytes and hexadecimal text in both directions, and the buffer that
 * gathers numbers and texts into bytes.
 */
#include "norvlumo/format/hex_text.h"

#include <gtest/gtest.h>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

TEST(HexText, RoundTripsEveryByte) {
  std::vector<std::uint8_t> bytes(256);
  for (int i = 0; i < 256; ++i) bytes[i] = static_cast<std::uint8_t>(i);
  EXPECT_EQ(HexToBytes(BytesToHex(bytes)), bytes);
}

TEST(HexText, ReadsEveryCharacterAlikeInLongAndShortTexts) {
  constexpr std::string_view kDigits = "0123456789ABCDEFabcdef";
  for (int code = 0; code < 256; ++code) {
    const std::size_t place = kDigits.find(static_cast<char>(code));
    // The capitals end at place 15, so 'a' at 16 becomes 10 and its pair 0xAA; a character that is
    // no digit counts as 0.
    const std::size_t value = place == kDigits.npos ? 0 : place < 16 ? place : place - 6;
    EXPECT_EQ(HexToBytes(std::string(2 * 70, static_cast<char>(code))),
              std::vector<std::uint8_t>(70, static_cast<std::uint8_t>(0x11 * value)))
        << code;
  }
}

TEST(HexText, LeavesOutAnOddLastDigit) {
  EXPECT_EQ(HexToBytes("ab1"), std::vector<std::uint8_t>{0xAB});
  EXPECT_TRUE(HexToBytes("F").empty());
}

TEST(HexText, AppendsNumbersInEitherOrder) {
  std::string text = "00";
  // The low byte goes first by default, after the text already there.
  AppendHexNumber(text, std::uint32_t{0x01020304});
  AppendHexNumber(text, std::uint16_t{0x0506}, ByteOrder::kBig);
  EXPECT_EQ(text, "00040302010506");
}

TEST(ByteBuffer, KeepsNumbersTextsAndPatches) {
  ByteBuffer buffer(ByteOrder::kBig);
  buffer.U32(0).Hex("CAFE").Text("x");
  // Four bytes of the number, two of CAFE and one of x make 7, written over the placeholder at 0.
  buffer.Patch(0, static_cast<std::uint32_t>(buffer.Size()));
  EXPECT_EQ(BytesToHex(buffer.Bytes()), "00000007CAFE78");
}

}  // namespace
}  // namespace norvlumo
