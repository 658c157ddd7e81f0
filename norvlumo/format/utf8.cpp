#include "norvlumo/format/utf8.h"

namespace norvlumo {

std::optional<std::size_t> CountUtf8Characters(std::string_view text) {
  const auto at = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const auto continues = [&](std::size_t i, unsigned char from = 0x80, unsigned char to = 0xBF) {
    return i < text.size() && at(i) >= from && at(i) <= to;
  };
  std::size_t count = 0;
  for (std::size_t i = 0; i < text.size(); ++count) {
    const unsigned char lead = at(i);
    if (lead < 0x80) {
      i += 1;
    } else if (lead >= 0xC2 && lead <= 0xDF) {
      if (!continues(i + 1)) return std::nullopt;
      i += 2;
    } else if (lead >= 0xE0 && lead <= 0xEF) {
      const unsigned char from = lead == 0xE0 ? 0xA0 : 0x80;
      const unsigned char to = lead == 0xED ? 0x9F : 0xBF;
      if (!continues(i + 1, from, to) || !continues(i + 2)) return std::nullopt;
      i += 3;
    } else {
      return std::nullopt;
    }
  }
  return count;
}

std::optional<std::string> Utf16ToStrictUtf8(std::u16string_view text) {
  std::string utf8;
  utf8.reserve(text.size());
  for (const char16_t unit : text) {
    if ((unit >= 0xD800 && unit <= 0xDFFF) || unit >= 0xFFFE) return std::nullopt;
    if (unit < 0x80) {
      utf8 += static_cast<char>(unit);
    } else if (unit < 0x800) {
      utf8 += static_cast<char>(0xC0 | unit >> 6);
      utf8 += static_cast<char>(0x80 | (unit & 0x3F));
    } else {
      utf8 += static_cast<char>(0xE0 | unit >> 12);
      utf8 += static_cast<char>(0x80 | (unit >> 6 & 0x3F));
      utf8 += static_cast<char>(0x80 | (unit & 0x3F));
    }
  }
  return utf8;
}

}  // namespace norvlumo
