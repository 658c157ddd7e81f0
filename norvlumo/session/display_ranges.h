// The ranges of the display properties that a host gives to bodies, components and entities.
#pragma once

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

constexpr bool IsInRange(int value, int first, int last) { return value >= first && value <= last; }

constexpr bool IsColor(const KvWColor& color) {
  return IsInRange(color.r, 0, 255) && IsInRange(color.g, 0, 255) && IsInRange(color.b, 0, 255);
}
constexpr bool IsLayer(int number) { return IsInRange(number, 0, 999); }
constexpr bool IsLineType(int lineType) { return IsInRange(lineType, 1, 7); }
constexpr bool IsLineThickness(int thickness) { return IsInRange(thickness, 1, 55); }
constexpr bool IsTransparency(int transparency) { return IsInRange(transparency, 0, 255); }

}  // namespace norvlumo
