#include "norvlumo/format/hex_text.h"

#include <array>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr std::array<std::uint8_t, 256> kDigitValues = [] {
  std::array<std::uint8_t, 256> values{};
  for (int digit = 0; digit < 10; ++digit) values['0' + digit] = static_cast<std::uint8_t>(digit);
  for (int digit = 0; digit < 6; ++digit) {
    values['A' + digit] = values['a' + digit] = static_cast<std::uint8_t>(10 + digit);
  }
  return values;
}();

constexpr char kDigits[] = "0123456789ABCDEF";

}  // namespace

std::size_t HexToBytes(std::string_view hexText, std::uint8_t* target) {
  const std::size_t count = hexText.size() / 2;
  const auto* digits = reinterpret_cast<const unsigned char*>(hexText.data());
  for (std::size_t i = 0; i < count; ++i) {
    target[i] = static_cast<std::uint8_t>(kDigitValues[digits[2 * i]] << 4 | kDigitValues[digits[2 * i + 1]]);
  }
  return count;
}

std::vector<std::uint8_t> HexToBytes(std::string_view hexText) {
  std::vector<std::uint8_t> bytes(hexText.size() / 2);
  HexToBytes(hexText, bytes.data());
  return bytes;
}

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

ByteBuffer& ByteBuffer::Hex(std::string_view hexText) {
  const std::size_t size = bytes_.size();
  bytes_.resize(size + hexText.size() / 2);
  HexToBytes(hexText, bytes_.data() + size);
  return *this;
}

}  // namespace norvlumo
