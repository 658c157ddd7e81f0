/*
 * Turns hex text into bytes and bytes into hex text. Decoding goes in two stages: whole blocks of
 * 64 digits are computed arithmetically, and what remains is looked up in a table. The table is
 * filled by the same function that the blocks use, so both stages agree on every character, also
 * on those that are no digits.
 */
#include "norvlumo/format/hex_text.h"

#include <array>

#include "norvlumo/platform/processor.h"

namespace norvlumo {
namespace {

// Without branch or table, so that compilers do it for many characters at once.
constexpr std::uint8_t DigitValue(char character) {
  // Characters below '0' wrap round to large values, so one comparison with 10 tests both ends of
  // the range.
  const auto digit = static_cast<std::uint8_t>(character - '0');
  // Setting bit 0x20 makes upper-case letters lower-case: 'C' becomes 'c', which gives 2 and then
  // 12.
  const auto letter = static_cast<std::uint8_t>((character | 0x20) - 'a');
  return static_cast<std::uint8_t>((digit < 10 ? digit : 0) | (letter < 6 ? letter + 10 : 0));
}

// Most texts are a few digits, for which a table is faster.
constexpr std::array<std::uint8_t, 256> kDigitValues = [] {
  std::array<std::uint8_t, 256> values{};
  for (std::size_t i = 0; i < values.size(); ++i) values[i] = DigitValue(static_cast<char>(i));
  return values;
}();

constexpr std::size_t kBlockBytes = 32;

NORVLUMO_WIDE_VECTORS void BlocksToBytes(const char* digits, std::size_t blocks, std::uint8_t* target) {
  for (; blocks > 0; --blocks, digits += 2 * kBlockBytes, target += kBlockBytes) {
    std::array<std::uint8_t, 2 * kBlockBytes> values;
    for (std::size_t i = 0; i < values.size(); ++i) values[i] = DigitValue(digits[i]);
    for (std::size_t i = 0; i < kBlockBytes; ++i) {
      target[i] = static_cast<std::uint8_t>(values[2 * i] << 4 | values[2 * i + 1]);
    }
  }
}

constexpr char kDigits[] = "0123456789ABCDEF";

}  // namespace

std::size_t HexToBytes(std::string_view hexText, std::uint8_t* target) {
  const std::size_t count = hexText.size() / 2;
  const std::size_t blocks = count / kBlockBytes;
  if (blocks > 0) BlocksToBytes(hexText.data(), blocks, target);
  const auto* digits = reinterpret_cast<const unsigned char*>(hexText.data());
  // Of 140 digits, which make 70 bytes, two blocks have done 64, and this loop does the last 6.
  for (std::size_t i = blocks * kBlockBytes; i < count; ++i) {
    target[i] = static_cast<std::uint8_t>(kDigitValues[digits[2 * i]] << 4 | kDigitValues[digits[2 * i + 1]]);
  }
  return count;
}

std::vector<std::uint8_t> HexToBytes(std::string_view hexText) {
  std::vector<std::uint8_t> bytes(hexText.size() / 2);
  HexToBytes(hexText, bytes.data());
  return bytes;
}

// The bytes must not lie in the text itself, since resizing may move its storage.
void AppendHex(std::string& text, std::span<const std::uint8_t> bytes) {
  std::size_t position = text.size();
  text.resize(position + 2 * bytes.size());
  for (const std::uint8_t byte : bytes) {
    text[position++] = kDigits[byte >> 4];
    text[position++] = kDigits[byte & 15];
  }
}

std::string BytesToHex(std::span<const std::uint8_t> bytes) {
  std::string text;
  AppendHex(text, bytes);
  return text;
}

}  // namespace norvlumo
