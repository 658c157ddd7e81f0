// Spec streams written by hand: hex digits with blanks at will, and
//
//   <text>    the bytes of a text
//   'text'    the same after its length
//   {05 ...}  a section with that code around what follows it
#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/hex_text.h"

namespace norvlumo::testing {

// Gives plain hex text.
inline std::string SpecHex(std::string_view notation) {
  std::string hex;
  std::vector<std::size_t> sections;
  for (std::size_t i = 0; i < notation.size(); ++i) {
    const char character = notation[i];
    if (character == '<' || character == '\'') {
      const std::size_t end = notation.find(character == '<' ? '>' : '\'', i + 1);
      if (end == std::string_view::npos) throw std::invalid_argument("a text without end");
      const std::string_view text = notation.substr(i + 1, end - i - 1);
      if (character == '\'') AppendHexNumber(hex, static_cast<std::uint8_t>(text.size() + 1));
      hex += BytesToHex(text);
      i = end;
    } else if (character == '{') {
      sections.push_back(hex.size());
      hex += "7C";
    } else if (character == '}') {
      std::string length;
      AppendHexNumber(length, static_cast<std::uint32_t>((hex.size() - sections.back()) / 2 + 4));
      hex.insert(sections.back() + 4, length);
      sections.pop_back();
    } else if (character != ' ') {
      hex += character;
    }
  }
  return hex;
}

}  // namespace norvlumo::testing
