#include "norvlumo/format/utf8.h"

#include <cassert>

namespace norvlumo {

std::optional<char32_t> TakeUtf8Character(std::string_view& text) {
  if (text.empty()) return std::nullopt;
  const auto at = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char lead = at(0);
  if (lead < 0x80) {
    text.remove_prefix(1);
    return lead;
  }
  if (lead < 0xC2 || lead > 0xF4) return std::nullopt;
  const std::size_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
  if (text.size() < length) return std::nullopt;
  // Over-long forms, surrogates and characters past the last plane show in the second byte.
  const unsigned char lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
  const unsigned char highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
  if (at(1) < lowest || at(1) > highest) return std::nullopt;
  char32_t character = lead & (0x7Fu >> length);
  for (std::size_t i = 1; i < length; ++i) {
    if ((at(i) & 0xC0) != 0x80) return std::nullopt;
    character = character << 6 | (at(i) & 0x3F);
  }
  text.remove_prefix(length);
  return character;
}

void AppendUtf8(std::string& text, char32_t character) {
  assert(character <= 0x10FFFF);
  const auto append = [&](char32_t byte) { text += static_cast<char>(byte); };
  const auto continuation = [&](int shift) { append(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    append(character);
  } else if (character < 0x800) {
    append(0xC0 | character >> 6);
    continuation(0);
  } else if (character < 0x10000) {
    append(0xE0 | character >> 12);
    continuation(6);
    continuation(0);
  } else {
    append(0xF0 | character >> 18);
    continuation(12);
    continuation(6);
    continuation(0);
  }
}

std::optional<std::size_t> CountUtf8Characters(std::string_view text) {
  std::size_t count = 0;
  for (; !text.empty(); ++count) {
    const auto character = TakeUtf8Character(text);
    if (!character || *character > 0xFFFF) return std::nullopt;
  }
  return count;
}

std::optional<std::string> Utf16ToStrictUtf8(std::u16string_view text) {
  std::string utf8;
  utf8.reserve(text.size());
  for (const char16_t unit : text) {
    if ((unit >= 0xD800 && unit <= 0xDFFF) || unit >= 0xFFFE) return std::nullopt;
    AppendUtf8(utf8, unit);
  }
  return utf8;
}

}  // namespace norvlumo
