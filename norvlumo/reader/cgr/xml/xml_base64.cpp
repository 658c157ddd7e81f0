#include "norvlumo/reader/cgr/xml/xml_base64.h"

#include <algorithm>
#include <array>

#include "norvlumo/format/base64.h"

namespace norvlumo {
namespace {

constexpr std::size_t kBytesPerLine = 54;

constexpr auto kDigits = [] {
  std::array<std::uint8_t, 256> digits{};
  digits.fill(CKvXmlBase64::kNoDigit);
  for (std::uint8_t digit = 0; const char character : kBase64Digits)
    digits[static_cast<std::uint8_t>(character)] = digit++;
  return digits;
}();

}  // namespace

std::uint32_t CKvXmlBase64::DecodeBase64Char(char character) {
  return kDigits[static_cast<std::uint8_t>(character)];
}

std::size_t CKvXmlBase64::GetEncodedLength(std::size_t bytes, bool isFormatted) {
  return (std::max<std::size_t>(bytes, 1) - 1) / 3 * 4 + 5 + (isFormatted ? bytes / kBytesPerLine : 0);
}

std::string CKvXmlBase64::Encode(std::span<const std::uint8_t> bytes, bool isFormatted) {
  std::string text;
  for (std::size_t start = 0; start < bytes.size(); start += kBytesPerLine) {
    const std::size_t count = std::min(kBytesPerLine, bytes.size() - start);
    text += EncodeBase64(bytes.subspan(start, count));
    if (isFormatted && count == kBytesPerLine) text += '\n';
  }
  return text;
}

std::size_t CKvXmlBase64::GetDecodedSize(std::string_view text, XmlError* error) {
  std::size_t digits = 0;
  std::size_t fillers = 0;
  bool isLegal = true;
  for (const char character : text) {
    if (kXmlWhiteSpace.find(character) != std::string_view::npos) continue;
    ++(character == '=' ? fillers : digits);
    isLegal &= character == '=' || (fillers == 0 && DecodeBase64Char(character) != kNoDigit);
  }
  if (error != nullptr) {
    *error = !isLegal                      ? XmlError::kBase64Character
             : digits % 4 == 1             ? XmlError::kBase64Truncated
             : (digits + fillers) % 4 != 0 ? XmlError::kBase64Length
                                           : XmlError::kNone;
  }
  return isLegal ? digits * 3 / 4 : 0;
}

XmlError CKvXmlBase64::Decode(std::string_view text, std::span<std::uint8_t> target) {
  XmlError error = XmlError::kNone;
  const std::size_t size = GetDecodedSize(text, &error);
  if (size > target.size()) return XmlError::kBase64BufferTooSmall;
  std::uint32_t bits = 0;
  int held = 0;
  std::size_t written = 0;
  for (const char character : text) {
    if (written == size || DecodeBase64Char(character) == kNoDigit) continue;
    bits = bits << 6 | DecodeBase64Char(character);
    held += 6;
    if (held >= 8) target[written++] = static_cast<std::uint8_t>(bits >> (held -= 8));
  }
  return error;
}

}  // namespace norvlumo
