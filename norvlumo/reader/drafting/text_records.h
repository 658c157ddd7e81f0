// The texts of 3D annotations and of drawings, as hosts get them. Lengths are millimetres; codes are handed
// out as they are stored.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/format/annotation_codes.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/spec_property.h"

class CKvStdBlock;

struct TextStyleStruct {
  std::int32_t bold = 0;  // -1 unknown, as for italic and height
  std::int32_t underline = 0;
  std::int32_t italic = 0;
  std::string fontName;
  // Of the capitals. The size of the font is 1.44 times as much, a line 1.73 times; the baseline lies 1.39
  // times as much below the line's top.
  double height = 0;
  std::optional<KvRgb> color;
  double scale = 100;  // of the characters' width, in percent
  double spacing = 0;
  std::int32_t justification = 0;  // 0 left, 1 right, 2 centre, 3 justified
  double slant = 0;
  std::int32_t globalFlag = 0;
  std::int32_t strikeThrough = 0, overline = 0, subscript = 0, superscript = 0;

  friend bool operator==(const TextStyleStruct&, const TextStyleStruct&) = default;
};

// The simple form of a text. A symbol is one byte, its place in the symbol font. There is one style, in which
// later groups of the text overwrite earlier ones.
struct KvSimpleText {
  std::string text;
  std::string symbolFlags;  // for each byte '1' if it is a symbol, else '0'
  TextStyleStruct style;
};

// Ranges of a formatted text: their first and last byte, counted from 0.
struct TPSTextRun {
  std::int32_t first = 0, last = -1;
  TextStyleStruct style;
};
struct TPSTextSymbol {
  std::int32_t first = 0, last = -1;
  char16_t code = 0;
  std::string name;  // "DIAMETER"
};
struct TPSInnerFrame {
  std::int32_t first = 0, last = -1;
  std::int32_t kind = 0;  // one of KvTextFrame
};

namespace norvlumo {
struct FormattedText {
  std::string text;
  std::string symbolFlags;  // empty for UTF-8
  std::vector<TPSTextSymbol> symbols;
  std::vector<TPSTextRun> runs;
  std::vector<TPSInnerFrame> frames;
};
}  // namespace norvlumo

// A text in UTF-8 with its runs, symbols and framed ranges; a plain one has none of these. It is parsed at
// the first question, and must not outlive its document.
class NORVLUMO_API CKvTPSFormattedText final : public CKvObject {
public:
  struct Source {
    std::string text;
    bool isPlain = false;  // else RTF, if it begins with "{"
    const CKvStdBlock* standard = nullptr;
    std::int32_t standardVersion = 0;
    double slant = 0;  // these two are of every run
    std::int32_t globalFlag = 0;
    std::shared_ptr<const void> document = {};  // of the standard, where no host holds that
  };
  explicit CKvTPSFormattedText(Source source) : source_(std::move(source)) {}

  CKv_ERROR GetText(std::string& text) const;
  CKv_ERROR GetRuns(std::vector<TPSTextRun>& runs) const;
  CKv_ERROR GetSymbols(std::vector<TPSTextSymbol>& symbols) const;
  CKv_ERROR GetInnerFrames(std::vector<TPSInnerFrame>& frames) const;

private:
  template <typename List>
  CKv_ERROR Get(List norvlumo::FormattedText::*member, List& copy) const;

  Source source_;
  mutable std::optional<norvlumo::FormattedText> parsed_;
};

struct TextDataStruct {
  std::int32_t parallelToScreen = 0;  // 1: it always faces the user, and keeps its size whatever the zoom
  std::string text;
  double x = 0, y = 0;      // in the plane of its view
  double shift = 0;         // out of that plane
  double angle = 0;         // in degrees
  std::string symbolFlags;  // as in KvSimpleText
  // Where it isn't 0, it is the text's width for its anchor, even if all lines are shorter.
  double wrappingWidth = 0;
  std::unique_ptr<CKvTPSFormattedText> formatted;  // null without a text
};

struct TextFrameStruct {
  std::int32_t orientationReference = 0;  // it is turned with 0 the sheet, 1 the view
  bool isAnchorDeltaRising = false;
  std::int32_t lineType = -1, lineThickness = -1;
  KvRgb lineColor{-1, -1, -1};
  double lineSpacing = 0;
  std::int32_t frameType = 0;  // one of KvTextFrame; 81 for tolerances and roughness, which bring their own
  std::int32_t anchor = 1;     // 1 to 9: down the left, the middle and the right
  // What the anchor is on: 0 the edge of a line, 1 its capitals or baseline, 2 the whole text, 3 the symbol.
  std::int32_t anchorTens = 0;
  // The line spacing is added 1 between a line's foot and the next one's head, 2 between baseline and
  // capitals, 3 between the baselines.
  std::int32_t justification = 1;
  std::int32_t displayMode = 0;  // 0 the text is shown, 1 a box in its place, 2 nothing
  double subscriptOffset = 0, subscriptSize = 0, superscriptOffset = 0, superscriptSize = 0;
  bool isShown = false;
  std::int32_t fill = -1;  // 1 filled, 0 not, -1 for the kinds that have no fill
  KvRgb fillColor{255, 255, 255};
  std::int32_t fillTransparency = 0;  // 0 to 255
  bool hasMargins = false;
  std::array<double, 2> margins{};  // the stored second, then the first
};

// The first point of a leader, at the geometry, and what its owner says of the anchor. -10000 stands for
// none.
struct LeaderStartStruct {
  double x = 0, y = 0;
  double anchorDelta = -10000, wrappingWidth = -10000;
  double secondAnchorValue = 0, thirdAnchorValue = 0;
};
