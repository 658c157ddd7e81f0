/*
 * Compares each encoder with the exact bytes it has to give, mostly through tables of values
 * around the points where a code changes its length. The integer codes differ from one another, so
 * a value has another form as a compact integer, a name reference, a size or a geometry number.
 * Some encoders return hex text and others append to a buffer; where both exist for a code, the
 * two must agree.
 */
#include "norvlumo/records/encoders.h"

#include <gtest/gtest.h>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/geometry_records.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

// What an encoder appends, as hex text.
template <typename Encoder, typename... Arguments>
std::string Appended(Encoder encoder, Arguments... arguments) {
  ByteBuffer buffer;
  const std::size_t size = encoder(buffer, arguments...);
  // The returned size has to match what was really appended, since the buffer starts empty.
  EXPECT_EQ(size, buffer.Size());
  return BytesToHex(buffer.Bytes());
}

TEST(Encoders, CompactIntegers) {
  // Up to 79 the code is 81 plus the value. Up to 5119 it is D1 plus the high byte, then the low
  // byte: 335 is 0x14F, so D2 4F. Larger and negative values take 80 and four bytes, the low one
  // first.
  const std::pair<std::int32_t, const char*> cases[] = {
      {0, "81"},     {1, "82"},      {79, "D0"},           {80, "D150"},           {81, "D151"},
      {335, "D24F"}, {5119, "E4FF"}, {5120, "8000140000"}, {100000, "80A0860100"}, {-1, "80FFFFFFFF"},
  };
  for (const auto& [value, code] : cases) {
    EXPECT_EQ(EncodeInteger(value), code);
    EXPECT_EQ(Appended(AppendInteger, value), code);
  }
}

TEST(Encoders, TaggedReals) {
  // Zero and plus or minus one have codes of a single byte, and negative zero loses its sign.
  // Other values take E6 and the eight bytes of the double.
  const std::pair<double, const char*> cases[] = {
      {1.0, "E7"},
      {0.0, "E8"},
      {-0.0, "E8"},
      {-1.0, "E9"},
      {0.5, "E6000000000000E03F"},
      {10.0, "E60000000000002440"},
  };
  for (const auto& [value, code] : cases) EXPECT_EQ(EncodeReal(value), code);
}

TEST(Encoders, NameReferences) {
  // Up to 253 the byte is the index itself. From 254 on, 32 is followed by the index less 51 in
  // four bytes: 1000 - 51 = 949 = 0x3B5.
  const std::pair<std::int32_t, const char*> cases[] = {
      {52, "34"}, {130, "82"}, {253, "FD"}, {254, "32CB000000"}, {1000, "32B5030000"}};
  for (const auto& [index, code] : cases) {
    EXPECT_EQ(EncodeNameIndex(index), code);
    EXPECT_EQ(Appended(AppendCompactInt, index), code);
  }
}

TEST(Encoders, Sizes) {
  // A size that does not fit one byte is split into its low four bits, FD, and the rest as a
  // compact integer: 0x104 is 4 + 16 * 16, so 04 FD 91.
  const std::pair<std::int32_t, const char*> cases[] = {
      {0, "00"}, {0xF5, "F5"}, {0x104, "04FD91"}, {0x105, "05FD91"}, {0x4F6, "06FDD0"}, {0x504, "04FDD150"}};
  for (const auto& [size, code] : cases) EXPECT_EQ(Appended(AppendCompactSize, size), code);
}

TEST(Encoders, Texts) {
  EXPECT_EQ(EncodeCharArray("414243"), "3B01413B01423B0143");
  // An odd last digit is kept here, while HexTextToBytes below drops it unless it is the only one.
  EXPECT_EQ(EncodeCharArray("41424"), "3B01413B01423B014");
  EXPECT_EQ(TextToHex("Ab\xE9\xFE\xFF"), "4162E95F5F");
  EXPECT_EQ(HexTextToBytes("7"), std::vector<std::uint8_t>{0x07});
  EXPECT_EQ(HexTextToBytes("12a"), std::vector<std::uint8_t>{0x12});
}

TEST(Encoders, LineAttributes) {
  // The two bytes hold second * 1024 + first * 16 + 4, low byte first: 17 and 3 give 3072 + 272 +
  // 4 = 0x0D14, written 140D.
  EXPECT_EQ(EncodeLineAttributes(1, 1), "1404");
  EXPECT_EQ(EncodeLineAttributes(0, 0), "0400");
  EXPECT_EQ(EncodeLineAttributes(17, 3), "140D");
  EXPECT_EQ(EncodeLineAttributes(2, 5), "2414");
}

TEST(Encoders, NumbersAsDigits) {
  std::string text;
  // The type of the argument sets the number of digits, so the casts and suffixes matter.
  AppendHexNumber(text, std::uint16_t{0x1234});
  AppendHexNumber(text, std::int8_t{-2});
  AppendHexNumber(text, 0x12345678U);
  AppendHexNumber(text, 1.5F);
  EXPECT_EQ(text, "3412FE785634120000C03F");
}

TEST(Encoders, WideTextsAndTimes) {
  ByteBuffer buffer(ByteOrder::kBig);
  EXPECT_EQ(AppendTextUtf16(buffer, "A\xE9"), 6U);
  // The byte E9 is widened with its sign and becomes FFE9; the closing zero counts towards the
  // size of 6.
  EXPECT_EQ(BytesToHex(buffer.Bytes()), "0041FFE90000");
  EXPECT_EQ(Appended(AppendTimeRecord, 0U), "8100");
  EXPECT_EQ(Appended(AppendTimeRecord, 0x01020304U), "FEF6F04075B50000052C040302010000028E");
}

TEST(Encoders, GeometryIntegers) {
  // Up to 127 the value is stored with the top bit set. Otherwise the first byte marks which bytes
  // are not zero, from bit 3 on, and only those follow: 300 is 0x12C, so 18 2C 01, but 65536 is
  // just 20 01.
  const std::pair<std::uint32_t, const char*> cases[] = {
      {0, "80"},     {5, "85"},       {127, "FF"},     {128, "0880"},      {255, "08FF"},
      {256, "1001"}, {300, "182C01"}, {65536, "2001"}, {16777216, "4001"}, {0x12345678, "7878563412"},
  };
  for (const auto& [value, code] : cases) {
    ByteBuffer buffer;
    AppendVarInt(buffer, value);
    EXPECT_EQ(BytesToHex(buffer.Bytes()), code);
  }
}

TEST(Encoders, CompactIntegersAreTheShortest) {
  // Small values are value * 4 + 1, and small negative ones (-value - 1) * 4 + 3, so -2 gives 07.
  // The short form can put four more bits into its first byte: 0xDEB becomes D4 EB, while 0x1000
  // needs the longer code again.
  const std::tuple<int, const char*, const char*> cases[] = {
      {0, "01", "01"},         {63, "FD", "FD"},          {64, "0440", "0440"},         {255, "04FF", "04FF"},
      {256, "080001", "1400"}, {0xDEB, "08EB0D", "D4EB"}, {0x1000, "080010", "080010"}, {-1, "03", "03"},
      {-2, "07", "07"},        {-65, "0640", "0640"},     {-300, "0A2B01", "162B"}};
  for (const auto& [value, asLong, asShort] : cases) {
    ByteBuffer longs, shorts;
    AppendLong(longs, kR20, value);
    AppendShort(shorts, kR20, value);
    EXPECT_EQ(BytesToHex(longs.Bytes()), asLong) << value;
    EXPECT_EQ(BytesToHex(shorts.Bytes()), asShort) << value;
  }
  ByteBuffer longest;
  // Negative values are stored as -value - 1, which lets even the smallest integer fit:
  // 0x7FFFFFFF.
  AppendLong(longest, kR22, INT32_MIN);
  AppendLong(longest, kR22, 0x10000);
  EXPECT_EQ(BytesToHex(longest.Bytes()), "12FFFFFF7F0C000001");
}

}  // namespace
}  // namespace norvlumo
