// The frames of texts, tolerances and roughness symbols.
#include <bit>

#include "norvlumo/reader/drafting/drafting_text.h"

namespace norvlumo::drafting {
namespace {

// "VPMesh" holds four groups, each a byte of flags and the fields that these announce. The last is the fill.
void ReadFillColor(std::span<const std::uint8_t> bytes, TextFrameStruct& frame) {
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

void ReadFill(const Object* feature, const Object* box, TextFrameStruct& frame) {
  frame.fill = IntAt(box, "Fill") == 1;
  frame.hasMargins = CountIn(box, "Margin1", SpecValueKind::kDouble) > 0 ||
                     CountIn(box, "Margin2", SpecValueKind::kDouble) > 0;
  frame.margins = {RealAt(box, "Margin2"), RealAt(box, "Margin1")};
  ReadFillColor(CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(Object::FindProperty(feature, "VPMesh"))),
                frame);
}

void ReadFrameLine(const Object* feature, TextFrameStruct& frame) {
  if (const CKvSpecProperty* line = Object::FindProperty(feature, "VPLine"))
    CKvSpecProperty::DecodeLineAttributes(line, frame.lineColor, frame.lineType, frame.lineThickness);
}

// The kinds differ in how they round the tens of a negative number.
void SetAnchor(std::int32_t stored, bool roundsDown, TextFrameStruct& frame) {
  frame.anchor = stored % 10;
  frame.anchorTens = stored / 10 - (roundsDown && frame.anchor < 0 ? 1 : 0);
}

// The highest byte of "TextGlobalParameter" tells how the frame is shown.
void ReadDisplay(const Object* feature, std::optional<std::int32_t> parameter, TextFrameStruct& frame) {
  frame.displayMode = DisplayModeOf(feature);
  if (!parameter) return;
  const std::int32_t shownBits = *parameter >> 24 & 0x05, modeBits = *parameter >> 24 & 0x64;
  frame.isShown = shownBits == 0x04;
  if (!Has(feature, "DisplayModeTextBox"))
    frame.displayMode = modeBits == 0x44 ? 1 : modeBits == 0x64 ? 2 : 0;
}

void ReadScripts(const Object* feature, TextFrameStruct& frame) {
  frame.subscriptOffset = RealAt(feature, "SubOffset", 0, 0.2772);
  frame.subscriptSize = RealAt(feature, "SubSize", 0, 0.604);
  frame.superscriptOffset = RealAt(feature, "SupOffset", 0, 0.725);
  frame.superscriptSize = RealAt(feature, "SupSize", 0, 0.604);
}

}  // namespace

CKv_ERROR ReadTextFrame(const Object* feature, TextFrameStruct& frame, TextForm form) {
  constexpr std::array kJustifications{1, 2, 1, 3};
  const bool isNote = form == TextForm::kNote;
  frame = {.isAnchorDeltaRising = true};
  if (form != TextForm::kWeld) ReadScripts(nullptr, frame);
  if (feature == nullptr) return CKV_OBJECT_MISSING;

  const Object* box = Referenced(feature, "GlobalTextFrame");
  if (isNote && LacksValue(box, "DescriptNo")) return CKV_VALUE_MISSING;
  frame.frameType = IntAt(box, "DescriptNo");
  if (isNote && LacksValue(feature, "AnchorPos")) return CKV_VALUE_MISSING;
  if (Has(feature, "AnchorPos")) SetAnchor(IntAt(feature, "AnchorPos"), isNote, frame);
  ReadFrameLine(feature, frame);
  if (isNote && LacksValue(feature, "LineSpacing")) return CKV_VALUE_MISSING;
  frame.lineSpacing = RealAt(feature, "LineSpacing");
  if (isNote && LacksValue(feature, "OrientationReference")) return CKV_VALUE_MISSING;
  frame.orientationReference = IntAt(feature, "OrientationReference");
  if (isNote && LacksValue(feature, "AnchorLeaderDelta")) return CKV_VALUE_MISSING;
  const auto [first, second] = RealsFrom<2>(feature, "AnchorLeaderDelta");
  frame.isAnchorDeltaRising =
      CountIn(feature, "AnchorLeaderDelta", SpecValueKind::kDouble) == 2 && second > first;

  frame.isShown = true;
  const auto parameter = Object::FindInt(feature, "TextGlobalParameter");
  frame.justification = ItemOr(kJustifications, parameter.value_or(0) & 255, 1);
  if (form == TextForm::kWeld) return CKV_DONE;
  ReadDisplay(feature, parameter, frame);
  if (isNote && LacksValue(feature, "TextGlobalParameter")) return CKV_VALUE_MISSING;
  ReadScripts(feature, frame);
  if (form != TextForm::kCapture) ReadFill(feature, box, frame);
  return CKV_DONE;
}

CKv_ERROR ReadSymbolFrame(const Object* feature, std::int32_t anchor, TextFrameStruct& frame) {
  constexpr std::int32_t kSymbolFrame = 81;
  frame = {.isAnchorDeltaRising = feature == nullptr};
  const bool hasAnchor = CountIn(feature, "AnchorPosition", SpecValueKind::kInt) == 1;
  SetAnchor(hasAnchor ? IntAt(feature, "AnchorPosition") : anchor, true, frame);
  if (feature == nullptr) return CKV_OBJECT_MISSING;
  ReadFrameLine(feature, frame);
  frame.frameType = kSymbolFrame;
  frame.lineSpacing = RealAt(feature, "LineSpacing");
  frame.orientationReference = IntAt(feature, "OrientationReference");
  frame.isShown = true;
  frame.displayMode = DisplayModeOf(feature);
  return CKV_DONE;
}

}  // namespace norvlumo::drafting
