// The texts of annotations and drawings are RTF, with conventions of their own for engineering symbols. A
// string that does not begin with "{" is plain text. A damaged one gives what stands before the damage.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/spec/spec_property.h"

class CKvStdBlock;

struct TextStyleStruct {
  std::int32_t bold = 0;  // -1 unknown, as for italic and height
  std::int32_t underline = 0;
  std::int32_t italic = 0;
  std::string fontName;
  double height = 0;  // in millimetres
  std::optional<KvRgb> color;
  double scale = 100;  // in percent
  double spacing = 0;
  std::int32_t justification = 0;  // 0 left, 1 right, 2 centre, 3 justified
  double slant = 0;
  std::int32_t globalFlag = 0;
  std::int32_t strikeThrough = 0, overline = 0, subscript = 0, superscript = 0;

  friend bool operator==(const TextStyleStruct&, const TextStyleStruct&) = default;
};

// One style, in which later groups overwrite earlier ones. A symbol is one byte, its place in the symbol
// font.
struct KvSimpleText {
  std::string text;
  std::string symbolFlags;  // for each byte "1" if it is a symbol, else "0"
  TextStyleStruct style;
};

// UTF-8; ranges are its first and last byte.
struct CKvTPSFormattedText {
  struct Symbol {
    std::int32_t first, last;
    char16_t code;
    std::string name;
  };
  struct Run {
    std::int32_t first, last;
    TextStyleStruct style;
  };
  struct Frame {
    std::int32_t first, last, kind;
  };

  std::string text;
  std::vector<Symbol> symbols = {};
  std::vector<Run> runs = {};
  std::vector<Frame> innerFrames = {};
};

NORVLUMO_API KvSimpleText ParseRTF(std::string_view rtf);
// From its version 90 on, the drafting standard tells the characters of named symbols.
NORVLUMO_API CKvTPSFormattedText ParseFormattedRTF(std::string_view rtf,
                                                   const CKvStdBlock* standard = nullptr,
                                                   std::int32_t version = 0);
