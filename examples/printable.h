// Texts of documents, as the examples may print them.
#pragma once

#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>

// The bytes of the printable UTF-8 character that a text begins with; 0 for anything else.
inline std::size_t PrintableLength(std::string_view text) {
  constexpr char32_t kSmallest[] = {0, 0, 0xA0, 0x800, 0x10000};  // by length; controls stand below 0xA0
  const auto lead = static_cast<unsigned char>(text[0]);
  if (lead < 0x80) return lead >= ' ' && lead != 0x7F;
  const std::size_t length = lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
  if (length == 0 || length > text.size()) return 0;
  char32_t character = lead & (0x7F >> length);
  for (const char next : text.substr(1, length - 1)) {
    if ((next & 0xC0) != 0x80) return 0;
    character = character << 6 | (next & 0x3F);
  }
  return character >= kSmallest[length] && character <= 0x10FFFF ? length : 0;
}

// Files come from anywhere: what a terminal could take for a command is written as \x1B.
inline std::string Printable(std::string_view text) {
  std::string printable;
  while (!text.empty()) {
    const std::size_t length = PrintableLength(text);
    char escape[5];
    if (length == 0) std::snprintf(escape, sizeof escape, "\\x%02X", static_cast<unsigned char>(text[0]));
    printable += length == 0 ? escape : text.substr(0, length);
    text.remove_prefix(std::max<std::size_t>(length, 1));
  }
  return printable;
}
