#include "norvlumo/product/look.h"

#include <cstdint>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

std::string AssemblyStyle(const InstanceLook& look, int opacity, int lineType, int lineThickness,
                          int lineFlags) {
  const int flags =
      (look.HasColor() ? 1 : 0) | (look.transparency != InstanceLook::kUnset ? 2 : 0) | lineFlags;
  std::string hex = "8EEF843B";
  for (const int value :
       {look.color.r, look.color.g, look.color.b, opacity, lineType, lineThickness, flags}) {
    AppendHexNumber(hex, static_cast<std::uint8_t>(value));
  }
  return hex;
}

}  // namespace

std::string InstanceLook::EncodeStyle() const {
  return AssemblyStyle(*this, 255 - transparency, lineType, lineThickness,
                       (lineType != kUnset ? 8 : 0) | (lineThickness != kUnset ? 16 : 0));
}

std::string InstanceLook::EncodeSceneStyle() const {
  return AssemblyStyle(*this, transparency == kUnset ? 255 : 255 - transparency, 1, 2, 0);
}

std::string EncodeViewVisibility(int visibility, int layer) {
  const bool isShown = visibility != KvW_HIDE;
  if (IsLayer(layer)) return EncodeVisibility(isShown, layer);
  return isShown ? "8EE9842200" : "8EE9842B00";
}

std::string EncodePosition(const KvWTransform& matrix) {
  std::string hex = "8D81";
  for (int element = 0; element < 16; ++element) {
    if (element % 4 != 3) hex += EncodeReal(matrix.elements[element]);
  }
  return hex + "FE";
}

}  // namespace norvlumo
