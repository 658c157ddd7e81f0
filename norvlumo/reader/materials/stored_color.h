// Colours are stored as reals from 0 to 1. They are not clamped, only kept within the range of an integer.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/materials/material_side.h"

namespace norvlumo {

inline double ScaledComponent(const CKvSpecVal* reals, std::int32_t place) {
  const double scaled = CKvSpecVal::GetDouble(reals, place) * 255.0;
  return std::isnan(scaled) ? 0 : std::clamp(scaled, -2e9, 2e9);
}

// Of lighting and textures.
inline std::int32_t TruncatedComponent(const CKvSpecVal* reals, std::int32_t place) {
  return static_cast<std::int32_t>(ScaledComponent(reals, place));
}

// Of shaders: three components from that place on, each rounded half up. The intensity is the largest.
inline void ReadRoundedColor(const CKvSpecVal* reals, std::int32_t place, KvMaterialColor& color,
                             double& intensity) {
  for (std::int32_t& component : color) {
    const double scaled = ScaledComponent(reals, place++);
    component = static_cast<std::int32_t>(scaled);
    if (scaled - component >= 0.5) ++component;
  }
  intensity = std::ranges::max(color) / 255.0;
}

}  // namespace norvlumo
