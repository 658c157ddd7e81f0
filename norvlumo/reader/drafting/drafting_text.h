// Place, text, style and frame of a drafting feature, in a drawing or behind a 3D annotation. A null feature
// gives the defaults. Lengths are in millimetres; codes are passed on as stored.
#pragma once

#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/drafting/rtf_text.h"

class CKvStdBlock;

namespace norvlumo::drafting {

struct AnchoredPosition {
  int anchor = 1;  // 1 to 9
  int anchorKind = -1;
  double x = 0, y = 0;
};
AnchoredPosition ReadAnchoredPosition(const CKvSpecObject* feature);

// Of the feature's "TextStyle" object; nothing without one. Unknown height, bold and italic are -1.
std::optional<RtfStyle> ReadTextStyle(const CKvSpecObject* feature, bool withScoring);

struct SplitText {
  std::string characters;
  std::string symbolFlags;  // '1' or '0' for each character
};
SplitText SplitPairs(std::string_view pairs);

struct TextData {
  double x = 0, y = 0, angle = 0, wrappingWidth = 0, slant = 0;
  bool globalFlag = false;
  std::optional<std::string> rtf;  // text and style are empty without it
  SplitText text;
  RtfStyle style;
};
// Nothing when the feature has an angle without a value.
std::optional<TextData> ReadTextData(const CKvSpecObject* feature);

struct TextFrame {
  int orientationReference = 0;
  bool anchorDeltaRises = false;
  std::int32_t lineType = -1, lineThickness = -1;
  KvRgb lineColor{-1, -1, -1};
  double lineSpacing = 0;
  int description = 0;
  int anchorUnits = 1, anchorTens = 0;
  int justification = 1;
  int displayMode = 0;
  double subscriptOffset = 0.2772, subscriptSize = 0.604, superscriptOffset = 0.725, superscriptSize = 0.604;
  bool isShown = true;
  bool isFilled = false;
  KvRgb fillColor{255, 255, 255};
  int fillTransparency = 0;
  bool hasMargins = false;
  double margin2 = 0, margin1 = 0;
};
TextFrame ReadTextFrame(const CKvSpecObject* feature);

// For ParseFormattedText. It borrows the standard, which may be null.
SymbolLookup SymbolsOfStandard(const CKvStdBlock* standard, int version);

}  // namespace norvlumo::drafting
