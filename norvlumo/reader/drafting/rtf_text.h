// An annotation's "RTFString": as character pairs with one style, or as UTF-8 with runs, symbols and frames.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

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

// Positions count bytes of the text from 0, and the last one belongs to the range.
struct FormattedText {
  struct Symbol {
    int first;
    int last;
    char16_t code;
    std::string name;
  };
  struct Run {
    int first = 0;
    int last = -1;
    RtfStyle style;
  };
  struct Frame {
    int first;
    int last;
    int kind;
  };

  std::string text;  // UTF-8
  std::vector<Symbol> symbols;
  std::vector<Run> runs;
  std::vector<Frame> frames;
};

inline constexpr char16_t kSubstituteSymbol = 8727;
// The character of a symbol's name in a document's standard. Without one a fixed table serves.
using SymbolLookup = std::function<char16_t(std::string_view name)>;

// Empty for RTF in which no run is found.
FormattedText ParseFormattedText(std::string_view rtf, const SymbolLookup& lookup = {});

}  // namespace norvlumo
