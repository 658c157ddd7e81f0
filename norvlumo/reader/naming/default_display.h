// How a part shows what has no graphic properties of its own. The graph of the naming stream can overwrite
// the values given here.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/reader/core/spec/graphics/preset_colors.h"

namespace norvlumo {

struct DefaultDisplay {
  using Color = std::array<std::uint8_t, 3>;  // red, green, blue

  struct Surfaces {
    Color color;
    Color secondColor{0, 0, 0};
    std::array<std::uint8_t, 3> flags{255, 2, 1};
  };

  // Of surface features, of geometrical sets and of bodies.
  std::array<Surfaces, 3> surfaces{
      {{BytesOf(kPresetSurfaceColor)}, {{176, 140, 185}}, {BytesOf(kPresetSolidColor)}}};
  Color lineColor{255, 255, 255};
  std::array<std::uint8_t, 2> lineFlags{1, 1};
  Color pointColor{255, 255, 255};
  std::uint8_t pointFlag = 1;

  const Color& GeometricalSetColor() const { return surfaces[1].color; }
  const Color& BodyColor() const { return surfaces[2].color; }

private:
  static constexpr Color BytesOf(const KvRgb& color) {
    return {static_cast<std::uint8_t>(color.red), static_cast<std::uint8_t>(color.green),
            static_cast<std::uint8_t>(color.blue)};
  }
};

}  // namespace norvlumo
