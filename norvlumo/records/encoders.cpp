/*
 * Packs integers, reals, texts and times into the compact codes of streams, either as hex text or
 * straight into a ByteBuffer. Both forms of the compact integer go through CodeOf, so they cannot
 * drift apart. The functions keep no state, and those that append to a buffer return the bytes
 * added, from which callers can sum up sizes.
 */
#include "norvlumo/records/encoders.h"

#include <array>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/spec_relations.h"

namespace norvlumo {
namespace {

constexpr std::int32_t kFirstLongIndex = 254;
constexpr std::int32_t kLongIndexBase = 51;
constexpr std::uint8_t kLongIndexTag = 0x32;

// The bytes of a compact integer, most of them one or two.
struct IntegerCode {
  std::array<std::uint8_t, 5> bytes;
  std::size_t size;
};

// The first byte tells the length. 79 gives D0, 80 gives D150 and 5119 gives E4FF, so the ranges
// do not meet. Negative values take the five-byte form as well: -1 is 80 FF FF FF FF.
IntegerCode CodeOf(std::int32_t value) {
  if (value >= 0 && value < 80) return {{static_cast<std::uint8_t>(0x81 + value)}, 1};
  if (value >= 80 && value < 5120) {
    const int code = 0xD150 + (value - 80);
    return {{static_cast<std::uint8_t>(code >> 8), static_cast<std::uint8_t>(code)}, 2};
  }
  IntegerCode code{{0x80}, 5};
  StoreNumber(&code.bytes[1], value, ByteOrder::kLittle);
  return code;
}

}  // namespace

std::string EncodeInteger(std::int32_t value) {
  const IntegerCode code = CodeOf(value);
  return BytesToHex({code.bytes.data(), code.size});
}

// Compares by value, so -0.0 also becomes E8 and loses its sign. NaN equals none of the three and
// takes the full form.
std::string EncodeReal(double value) {
  if (value == 1.0) return "E7";
  if (value == 0.0) return "E8";
  if (value == -1.0) return "E9";
  return EncodeFullReal(value);
}

std::string EncodeFullReal(double value) {
  std::string text = "E6";
  AppendHexNumber(text, value);
  return text;
}

std::string EncodeNameIndex(std::int32_t index) {
  std::string text;
  if (index < kFirstLongIndex) {
    AppendHexNumber(text, static_cast<std::uint8_t>(index));
  } else {
    // The first long index, 254, is stored as 203.
    AppendHexNumber(text, kLongIndexTag);
    AppendHexNumber(text, index - kLongIndexBase);
  }
  return text;
}

// Two digits become six, hence the reserve: "0A1B" gives "3B010A3B011B".
std::string EncodeCharArray(std::string_view hexText) {
  std::string text;
  text.reserve(3 * hexText.size());
  for (std::size_t i = 0; i < hexText.size(); i += 2) text.append("3B01").append(hexText.substr(i, 2));
  return text;
}

std::string TextToHex(std::string_view text) {
  std::string hex = BytesToHex(text);
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Without the cast, FE would be -2 where char is signed, and the marks would stay in the text.
    // Byte i has its digits at 2 * i.
    if (static_cast<unsigned char>(text[i]) >= 0xFE) hex.replace(2 * i, 2, "5F");
  }
  return hex;
}

// The low four bits of first fill the upper half of byte one, the rest goes below second in byte
// two. For 18 and 3 the bytes are 24 and 0D. From 64 on, first would run into the bits of second.
std::string EncodeLineAttributes(int first, int second) {
  const std::array<std::uint8_t, 2> bytes{static_cast<std::uint8_t>(first % 16 * 16 + 4),
                                          static_cast<std::uint8_t>(second * 4 + first / 16)};
  return BytesToHex(bytes);
}

std::vector<std::uint8_t> HexTextToBytes(std::string_view hexText) {
  return hexText.size() == 1 ? HexToBytes(std::string{'0', hexText[0]}) : HexToBytes(hexText);
}

std::uint32_t SwapInt32(std::uint32_t value) {
  std::uint8_t bytes[sizeof value];
  StoreNumber(bytes, value, ByteOrder::kLittle);
  return LoadNumber<std::uint32_t>(bytes, ByteOrder::kBig);
}

std::size_t AppendInteger(ByteBuffer& buffer, std::int32_t value) {
  const IntegerCode code = CodeOf(value);
  buffer.Raw({code.bytes.data(), code.size});
  return code.size;
}

std::size_t AppendCompactInt(ByteBuffer& buffer, std::int32_t value) {
  if (value < kFirstLongIndex) {
    buffer.U8(static_cast<std::uint8_t>(value));
    return 1;
  }
  buffer.U8(kLongIndexTag).I32(value - kLongIndexBase);
  return 5;
}

std::size_t AppendCompactSize(ByteBuffer& buffer, std::int32_t value) {
  if (value <= 0xFF) {
    buffer.U8(static_cast<std::uint8_t>(value));
    return 1;
  }
  // Splits a larger value in two: the remainder goes into the first byte, and the quotient follows
  // the mark as a compact integer.
  constexpr std::int32_t kTypes = 1 << RelationBits();
  buffer.U8(static_cast<std::uint8_t>(value % kTypes)).U8(kNumberFollows);
  return 2 + AppendInteger(buffer, value / kTypes);
}

// An empty text gives 01, so a first byte of 00 is free to announce the long form.
std::size_t AppendCountedText(ByteBuffer& buffer, std::string_view text) {
  constexpr std::size_t kLongestOfOneByte = 48;
  const std::size_t start = buffer.Size();
  if (text.size() <= kLongestOfOneByte) {
    buffer.U8(static_cast<std::uint8_t>(text.size() + 1));
  } else {
    buffer.U8(0).U32(static_cast<std::uint32_t>(text.size()));
  }
  buffer.Text(text);
  return buffer.Size() - start;
}

// Takes 2 bytes for no time and 18 for any other.
std::size_t AppendTimeRecord(ByteBuffer& buffer, std::uint32_t seconds) {
  const std::size_t start = buffer.Size();
  if (seconds == 0) {
    buffer.Hex("8100");
  } else {
    std::string text = "FEF6F04075B50000052C";
    AppendHexNumber(text, seconds);
    buffer.Hex(text).Hex("0000028E");
  }
  return buffer.Size() - start;
}

std::size_t AppendTextUtf16(ByteBuffer& buffer, std::string_view text) {
  for (const char character : text) {
    // The byte E9 becomes FFE9, not 00E9.
    buffer.U16(static_cast<std::uint16_t>(static_cast<signed char>(character)));
  }
  buffer.U16(0);
  return 2 * (text.size() + 1);
}

}  // namespace norvlumo

std::string AppendHexMatrix4x4(std::string text, const float (&matrix)[16]) {
  text += "01";
  for (const float element : matrix) norvlumo::AppendHexNumber(text, element);
  return text;
}
