// What the answers of entities for colours and transparencies share.
#pragma once

#include <cstdint>
#include <optional>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/core/spec/graphics/preset_colors.h"

namespace norvlumo {

// From this release on a part has default colours of its own.
inline constexpr Release kFirstWithDefaultColors = kR30;

constexpr bool IsWholeColor(const KvRgb& color) {
  return color.red != -1 && color.green != -1 && color.blue != -1;
}

// Each leaves its target and answers false without a colour word.
inline bool TakeColorOfWord(std::optional<std::uint32_t> word, KvRgb& color) {
  const auto byte = [&](int shift) { return static_cast<std::int32_t>(*word >> shift & 0xFF); };
  if (word) color = {byte(24), byte(16), byte(8)};
  return word.has_value();
}
inline bool TakeTransparencyOfWord(std::optional<std::uint32_t> word, std::int32_t& transparency) {
  if (word) transparency = 255 - static_cast<std::int32_t>(*word & 0xFF);
  return word.has_value();
}

inline bool IsOfType(const CKvEntity* entity, std::int32_t type) {
  return entity != nullptr && entity->GetType() == type;
}

// The colour of a feature; 1 when it has one.
inline std::int32_t TakeFeatureColor(EntityContext& document, std::int32_t feature, KvRgb& color,
                                     bool& isSet) {
  if (feature < 1) return 0;
  const std::int32_t status = document.GetEntityFeatures().GetColor(GraphicOwner::kFeature, feature, color);
  isSet = IsWholeColor(color);
  return status == 1;
}

}  // namespace norvlumo
