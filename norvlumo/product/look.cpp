#include "norvlumo/product/look.h"

#include "norvlumo/records/encoders.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

constexpr std::string_view kHiddenView = "8EE9842B00";

}  // namespace

void Complete(InstanceLook& look, const InstanceLook& other) {
  GraphicStyle style = Without(look.deniedFields, other.style);
  Merge(style, look.style);
  look.style = style;
  look.deniedFields |= other.deniedFields;
  if (!look.isShown) look.isShown = other.isShown;
}

std::string EncodeSceneStyle(const GraphicStyle& style) {
  return EncodeInstanceStyle({.color = style.color, .opacity = style.opacity}, kAllFields);
}

std::string_view EncodeSceneVisibility(bool isShown) { return isShown ? "8EE9842300" : kHiddenView; }

std::string EncodeViewVisibility(int visibility, int layer) {
  const bool isShown = visibility != KvW_HIDE;
  if (IsLayer(layer)) return EncodeVisibility(isShown, layer);
  return std::string(isShown ? "8EE9842200" : kHiddenView);
}

std::string EncodePosition(const KvWTransform& matrix) {
  std::string hex = "8D81";
  for (int element = 0; element < 16; ++element) {
    if (element % 4 != 3) hex += EncodeReal(matrix.elements[element]);
  }
  return hex + "FE";
}

}  // namespace norvlumo
