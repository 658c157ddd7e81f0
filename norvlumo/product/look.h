// How an instance of a product looks, and the values "VPAsm" and "VPGlobal" that say it.
#pragma once

#include <string>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

struct InstanceLook {
  static constexpr int kUnset = -1;

  KvWColor color = kUnsetColor;
  int transparency = kUnset;
  int lineType = kUnset;
  int lineThickness = kUnset;
  bool isShown = true;

  bool HasColor() const { return color.r != kUnset; }
  bool HasStyle() const {
    return HasColor() || transparency != kUnset || lineType != kUnset || lineThickness != kUnset;
  }

  // "VPAsm": every field, then flags for those that are set.
  std::string EncodeStyle() const;
  // Scenes have no lines of their own, and are opaque by default.
  std::string EncodeSceneStyle() const;
  const char* EncodeVisibility() const { return isShown ? "8EEA84E7FF00" : "8EEA84EFFF00"; }
  const char* EncodeSceneVisibility() const { return isShown ? "8EE9842300" : "8EE9842B00"; }
};

// "VPGlobal" of a named view or a section. A number that is no layer's stands for none.
std::string EncodeViewVisibility(int visibility, int layer);

// The value of "_Position": the three axes, then the origin. The matrix's fourth column is not written.
std::string EncodePosition(const KvWTransform& matrix);
inline constexpr KvWTransform kIdentity{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

}  // namespace norvlumo
