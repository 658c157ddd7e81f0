/*
 * Fills the frame description of an annotation in stages, and each kind leaves at the point where
 * its data end. Tolerances and roughness symbols stop after the common part, welds after the
 * justification and captures after the script sizes. The remaining kinds go on to the box's
 * margins and the fill.
 */
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/kinds/annotation.h"

using namespace norvlumo::tps;

namespace {

// Four groups, each a flag byte and the fields that it announces; the fourth is the fill.
void ReadFill(const Object* feature, TextFrameStruct& frame) {
  const auto bytes =
      CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(Object::FindProperty(feature, "VPMesh")));
  if (bytes.size() < 2 || bytes[0] > 4 || bytes[1] < 4) return;
  // The first three groups are only stepped over to find the fourth. Flags of 3 announce 3 + 1
  // bytes, so a group at 2 puts the next one at 7.
  for (std::size_t group = 0, at = 2; group < 4 && at < bytes.size(); ++group) {
    const unsigned flags = bytes[at++];
    if ((flags & 1) != 0 && group == 3 && at + 3 <= bytes.size())
      frame.fillColor = {bytes[at], bytes[at + 1], bytes[at + 2]};
    at += 3 * (flags & 1);
    // Stored inverted: 55 gives 200. The loop below steps over this byte.
    if ((flags & 2) != 0 && group == 3 && at < bytes.size()) frame.fillTransparency = 255 - bytes[at];
    for (unsigned bit = 2; bit <= 32; bit *= 2) at += (flags & bit) != 0 ? 1 : 0;
  }
}

}  // namespace

CKv_ERROR CKvTPSAnnotation::GetFrame(TextFrameStruct& frame) const {
  constexpr std::int32_t kSymbolFrame = 81;
  // Early returns rely on this: what a kind doesn't reach keeps its default.
  frame = {};
  if (const CKvSpecProperty* line = Object::FindProperty(feature_, "VPLine")) {
    CKvSpecProperty::DecodeLineAttributes(line, frame.lineColor, frame.lineType, frame.lineThickness);
  }
  const bool isSymbol = IsOneOf(kind_, KvTPSKind::kTolerance, KvTPSKind::kRoughness);
  // Two decimal digits in one number: the default 36 splits into anchor 6 and tens 3.
  const std::int32_t anchor =
      isSymbol ? IntAt(feature_, "AnchorPosition", 0, kind_ == KvTPSKind::kTolerance ? 2 : 36)
               : IntAt(feature_, "AnchorPos", 0, Has(feature_, "AnchorPos") ? 0 : 1);
  const Object* box = Referenced(feature_, "GlobalTextFrame");
  frame.anchor = anchor % 10;
  frame.anchorTens = anchor / 10;
  frame.frameType = isSymbol ? kSymbolFrame : IntAt(box, "DescriptNo");
  frame.lineSpacing = RealAt(feature_, "LineSpacing");
  frame.orientationReference = IntAt(feature_, "OrientationReference");
  if (kind_ != KvTPSKind::kWeld) GetDisplayMode(frame.displayMode);
  if (isSymbol) return Shown();

  const auto deltas = RealsFrom<2>(feature_, "AnchorLeaderDelta");
  frame.isAnchorDeltaRising =
      CountIn(feature_, "AnchorLeaderDelta", SpecValueKind::kDouble) == 2 && deltas[1] > deltas[0];
  const auto parameter = Object::FindInt(feature_, "TextGlobalParameter");
  // Low bytes 0 to 3 give 1, 2, 1, 3; others give 1.
  frame.justification = ItemOr(std::array{1, 2, 1, 3}, parameter.value_or(0) & 0xFF, 1);
  if (kind_ == KvTPSKind::kWeld) return Shown();

  // The shift may carry the sign down, but the masks below use only the low seven bits. A top byte
  // of 68 is shown, as 68 & 5 is 4, and has display mode 1.
  const std::int32_t display = parameter.value_or(0) >> 24;
  if (parameter) frame.isShown = (display & 5) == 4;
  // Replaces what GetDisplayMode gave, unless the mode is stored by itself.
  if (!Has(feature_, "DisplayModeTextBox"))
    frame.displayMode = (display & 100) == 68 ? 1 : (display & 100) == 100 ? 2 : 0;
  frame.subscriptOffset = RealAt(feature_, "SubOffset", 0, 0.2772);
  frame.subscriptSize = RealAt(feature_, "SubSize", 0, 0.604);
  frame.superscriptOffset = RealAt(feature_, "SupOffset", 0, 0.725);
  frame.superscriptSize = RealAt(feature_, "SupSize", 0, 0.604);
  if (kind_ == KvTPSKind::kCapture) return Shown();

  frame.fill = IntAt(box, "Fill") == 1;
  frame.hasMargins = Has(box, "Margin1") || Has(box, "Margin2");
  frame.margins = {RealAt(box, "Margin2"), RealAt(box, "Margin1")};
  ReadFill(feature_, frame);
  return Shown();
}
