// Base64 with the standard alphabet and '=' as filling.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/reader/cgr/xml/xml_text.h"

namespace norvlumo {

class CKvXmlBase64 {
public:
  static constexpr std::uint32_t kNoDigit = 255;

  // Formatted, a line has 72 characters.
  static std::string Encode(std::span<const std::uint8_t> bytes, bool isFormatted = false);
  // A buffer that holds the text of so many bytes, with a terminator.
  static std::size_t GetEncodedLength(std::size_t bytes, bool isFormatted = false);

  // Both pass over white space. The size is 0 for a text with an illegal character.
  static std::size_t GetDecodedSize(std::string_view text, XmlError* error = nullptr);
  static XmlError Decode(std::string_view text, std::span<std::uint8_t> target);
  // 0 to 63, or kNoDigit.
  static std::uint32_t DecodeBase64Char(char character);
};

}  // namespace norvlumo
