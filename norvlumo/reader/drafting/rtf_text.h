// The simple parse of an annotation's "RTFString": its characters, and one style for all of them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace norvlumo {

// Later groups overwrite earlier ones.
struct RtfStyle {
  std::optional<std::string> font;
  std::optional<std::array<int, 3>> color;  // red, green, blue
  double height = 0;                        // millimetres
  double spacing = 0;
  double scale = 100;     // percent
  int justification = 0;  // left, right, centre, justified
  int bold = 0, italic = 0, underline = 0, strike = 0, overline = 0, subscript = 0, superscript = 0;
};

struct RtfText {
  // Each byte of the text, followed by '1' if it is a position in the symbol font, else by '0'.
  std::string pairs;
  RtfStyle style;
};

// A syntax error ends the text; what stands before it is kept. A string that does not begin with '{' is plain
// text. symbolMode: whether symbol characters are recognised before the first paragraph decides it.
RtfText ParseRTFText(std::string_view rtf, bool symbolMode = true);

}  // namespace norvlumo
