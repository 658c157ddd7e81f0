#include "norvlumo/reader/drafting/drafting_text.h"

#include <algorithm>
#include <bit>

#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {
namespace {

constexpr int kTypesWithAnchorPos[] = {191, 192, 238};  // datum target, datum, coordinate dimension
constexpr int kUnsetParameter = 255;
constexpr int kFirstStandardWithSymbols = 90;

// "VPMesh" holds four groups, each a byte of flags and the fields that these announce. The last is the fill.
void ReadFill(std::span<const std::uint8_t> bytes, TextFrame& frame) {
  constexpr unsigned kHasColor = 1, kHasTransparency = 2, kOtherFields = 4 | 8 | 16 | 32;
  constexpr int kFillGroup = 3;
  if (bytes.size() < 2 || bytes[0] > 4 || bytes[1] < 4) return;
  std::size_t at = 2;
  for (int group = 0; group <= kFillGroup && at < bytes.size(); ++group) {
    const unsigned flags = bytes[at++];
    if ((flags & kHasColor) != 0) {
      if (group == kFillGroup && bytes.size() - at >= 3)
        frame.fillColor = {bytes[at], bytes[at + 1], bytes[at + 2]};
      at += 3;
    }
    if ((flags & kHasTransparency) != 0) {
      if (group == kFillGroup && at < bytes.size()) frame.fillTransparency = 255 - bytes[at];
      ++at;
    }
    at += static_cast<std::size_t>(std::popcount(flags & kOtherFields));
  }
}

// The lowest byte of "TextGlobalParameter" is the justification, the highest tells how the frame is shown.
void ReadDisplay(const CKvSpecObject* feature, TextFrame& frame) {
  const int box = IntOr(feature, "DisplayModeTextBox");
  frame.displayMode = box == 3 ? 1 : box == 4 ? 2 : 0;
  const auto parameter = CKvSpecObject::FindInt(feature, "TextGlobalParameter");
  if (!parameter) return;
  const int low = *parameter & 255;
  const int high = (*parameter >> 24) & 255;
  frame.justification = low == 1 ? 2 : low == 3 ? 3 : 1;
  frame.isShown = (high & 5) == 4;
  if (HasAttribute(feature, "DisplayModeTextBox")) return;
  const int mode = high & 100;
  frame.displayMode = mode == 68 ? 1 : mode == 100 ? 2 : 0;
}

std::optional<char16_t> FindSymbolCode(const CKvStdBlock& standard, std::string_view name) {
  StdValueRecord found;
  standard.FindTableValue("EngineeringSymbols", "Name", std::string("<").append(name).append(">"), "Charcode",
                          found);
  if (found.strings.size() != 1 || !found.strings.front()) return std::nullopt;
  const auto wide = Utf8ToWide(*found.strings.front());
  if (!wide || wide->empty()) return std::nullopt;
  return wide->front();
}

}  // namespace

AnchoredPosition ReadAnchoredPosition(const CKvSpecObject* feature) {
  AnchoredPosition position;
  if (feature == nullptr) return position;
  position.x = RealOr(feature, "AnnPositionX");
  position.y = RealOr(feature, "AnnPositionY");
  if (std::ranges::count(kTypesWithAnchorPos, CKvSpecObject::GetTypeIndex(feature)) == 0) {
    const int h = IntOr(feature, "HorzAnchor");
    const int v = IntOr(feature, "VertAnchor");
    if (h >= 0 && h <= 2 && v >= 0 && v <= 2) position.anchor = 3 * h + 3 - v;
  } else if (const auto stored = CKvSpecObject::FindInt(feature, "AnchorPos")) {
    const bool namesAnchor = *stored >= 21 && *stored <= 29;
    position.anchorKind = namesAnchor ? 2 : 0;
    if (namesAnchor) position.anchor = *stored % 10;
  }
  return position;
}

std::optional<RtfStyle> ReadTextStyle(const CKvSpecObject* feature, bool withScoring) {
  const CKvSpecObject* stored = FirstObject(feature, "TextStyle");
  if (stored == nullptr) return std::nullopt;
  RtfStyle style;
  style.height = RealOr(stored, "CharHeight", -1);
  style.bold = IntOr(stored, "Bold", -1);
  style.italic = IntOr(stored, "Italic", -1);
  style.font = CKvSpecObject::FindString(stored, "PoliceName");
  if (const auto color = CKvSpecObject::FindInt(stored, "Color")) {
    const KvRgb rgb = ColorOfInteger(*color);
    style.color = std::array<int, 3>{rgb.red, rgb.green, rgb.blue};
  }
  const int scoring = withScoring ? IntOr(feature, "GlobalTextScoring") : 0;
  style.underline = scoring == 1;
  style.strike = scoring == 2;
  style.overline = scoring == 3;
  return style;
}

SplitText SplitPairs(std::string_view pairs) {
  SplitText text;
  for (std::size_t i = 1; i < pairs.size(); i += 2) {
    text.characters += pairs[i - 1];
    text.symbolFlags += pairs[i];
  }
  return text;
}

std::optional<TextData> ReadTextData(const CKvSpecObject* feature) {
  if (HasAttribute(feature, "AnnAngle") && CKvSpecObject::FindValue(feature, "AnnAngle") == nullptr)
    return std::nullopt;
  TextData data;
  data.x = RealOr(feature, "AnnPositionX");
  data.y = RealOr(feature, "AnnPositionY");
  data.angle = RealOr(feature, "AnnAngle");
  data.wrappingWidth = RealOr(feature, "WrappingWidth");
  data.rtf = CKvSpecObject::FindString(feature, "RTFString");
  if (!data.rtf) return data;
  RtfText parsed = ParseRTFText(*data.rtf);
  data.text = SplitPairs(parsed.pairs);
  data.style = std::move(parsed.style);
  data.slant = RealOr(feature, "CharSlant");
  data.globalFlag = ((IntOr(feature, "TextGlobalParameter", kUnsetParameter) >> 16) & 255) == 1;
  return data;
}

TextFrame ReadTextFrame(const CKvSpecObject* feature) {
  TextFrame frame;
  const CKvSpecObject* box = FirstObject(feature, "GlobalTextFrame");
  frame.description = IntOr(box, "DescriptNo");
  frame.isFilled = IntOr(box, "Fill") == 1;
  frame.hasMargins = RealCount(box, "Margin1") > 0 || RealCount(box, "Margin2") > 0;
  frame.margin1 = RealOr(box, "Margin1");
  frame.margin2 = RealOr(box, "Margin2");
  if (HasAttribute(feature, "AnchorPos")) {
    frame.anchorUnits = IntOr(feature, "AnchorPos") % 10;
    frame.anchorTens = IntOr(feature, "AnchorPos") / 10;
  }
  if (const CKvSpecProperty* line = CKvSpecObject::FindProperty(feature, "VPLine"))
    CKvSpecProperty::DecodeLineAttributes(line, frame.lineColor, frame.lineType, frame.lineThickness);
  frame.lineSpacing = RealOr(feature, "LineSpacing");
  frame.orientationReference = IntOr(feature, "OrientationReference");
  frame.anchorDeltaRises = RealCount(feature, "AnchorLeaderDelta") == 2 &&
                           RealOr(feature, "AnchorLeaderDelta", 0, 1) > RealOr(feature, "AnchorLeaderDelta");
  frame.subscriptOffset = RealOr(feature, "SubOffset", frame.subscriptOffset);
  frame.subscriptSize = RealOr(feature, "SubSize", frame.subscriptSize);
  frame.superscriptOffset = RealOr(feature, "SupOffset", frame.superscriptOffset);
  frame.superscriptSize = RealOr(feature, "SupSize", frame.superscriptSize);
  ReadDisplay(feature, frame);
  ReadFill(CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(CKvSpecObject::FindProperty(feature, "VPMesh"))),
           frame);
  return frame;
}

SymbolLookup SymbolsOfStandard(const CKvStdBlock* standard, int version) {
  if (standard == nullptr || version < kFirstStandardWithSymbols) return {};
  return [standard](std::string_view name) {
    if (const auto code = FindSymbolCode(*standard, name)) return *code;
    return FindSymbolCode(*standard, "SUBSTITUTION").value_or(kSubstituteSymbol);
  };
}

}  // namespace norvlumo::drafting
