// How an instance of a product looks, and the values of its views.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/records/graphic_properties.h"

namespace norvlumo {

// What nobody has said is empty.
struct InstanceLook {
  GraphicStyle style = {};
  std::uint8_t deniedFields = 0;  // flags of those that no look below gives it: see GraphicFlag
  std::optional<bool> isShown = {};

  bool IsHidden() const { return isShown == false; }
};
// Takes over what the look does not say itself.
void Complete(InstanceLook& look, const InstanceLook& other);

// Scenes have no lines of their own.
std::string EncodeSceneStyle(const GraphicStyle& style);
std::string_view EncodeSceneVisibility(bool isShown);

// "VPGlobal" of a named view or a section. A number that is no layer's stands for none.
std::string EncodeViewVisibility(int visibility, int layer);

// The value of "_Position": the three axes, then the origin. The matrix's fourth column is not written.
std::string EncodePosition(const KvWTransform& matrix);
inline constexpr KvWTransform kIdentity{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

}  // namespace norvlumo
