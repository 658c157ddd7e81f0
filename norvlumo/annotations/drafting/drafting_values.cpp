#include "norvlumo/annotations/drafting/drafting_values.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "norvlumo/annotations/annotation_fonts.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {
namespace {

std::string DimensionText(double given) {
  char digits[32];
  constexpr int kPrecision = 7;
  return {digits, std::to_chars(digits, std::end(digits), TargetDimension(given), std::chars_format::general,
                                kPrecision)
                      .ptr};
}

}  // namespace

std::string PlainField(const KvWDrwRoughness& roughness, std::size_t field) {
  std::string text;
  for (const KvWText& item : HostItems(roughness.fieldTexts[field], roughness.fieldCounts[field])) {
    if (!item.isSymbol && item.text != nullptr) text += item.text;
  }
  return text;
}

const char* FontName(const KvWTextProperties& properties) {
  return HasText(properties.fontName) ? properties.fontName : kDefaultAnnotationFont;
}

void MendFrameColor(KvWTextProperties& properties) {
  KvWColor& color = properties.frameColor;
  if (std::min({color.r, color.g, color.b}) < 0) color = kWhite;
}

std::string FrameLine(const KvWTextProperties& properties) {
  return "8EEE8439" + ColorHex(properties.frameColor) + "010100";
}

double TargetDimension(double given) { return given < 1e-6 ? 0.0 : std::min(given, 1e12); }

std::optional<std::string> UpperText(const KvWDrwDatumTarget& target) {
  if (target.targetType != kSemanticTarget) {
    if (target.nonSemantic.upperText == nullptr) return std::nullopt;
    return target.nonSemantic.upperText;
  }
  const auto& [first, second] = target.semantic.dimensions;
  if (target.semantic.targetForm == kCircularTarget) return DimensionText(first);
  if (target.semantic.targetForm != kRectangularTarget) return std::nullopt;
  return DimensionText(first) + "x" + DimensionText(second);
}

}  // namespace norvlumo
