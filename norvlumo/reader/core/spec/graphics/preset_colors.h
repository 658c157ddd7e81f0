// The colours of what nobody has coloured.
#pragma once

#include "norvlumo/reader/core/spec/spec_property.h"

namespace norvlumo {

// What a query leaves when it finds nothing.
inline constexpr KvRgb kMissingColor{-1, -1, -1};
inline constexpr KvRgb kPresetWhite{255, 255, 255};  // of points, lines and instances
inline constexpr KvRgb kPresetSurfaceColor{243, 254, 177};
inline constexpr KvRgb kPresetSolidColor{210, 210, 255};

}  // namespace norvlumo
