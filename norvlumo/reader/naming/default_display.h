// How a part shows what has no graphic properties of its own. The graph of the naming stream can overwrite
// the values given here.
#pragma once

#include <array>
#include <cstdint>

namespace norvlumo {

struct DefaultDisplay {
  using Color = std::array<std::uint8_t, 3>;  // red, green, blue

  struct Surfaces {
    Color color;
    Color secondColor{0, 0, 0};
    std::array<std::uint8_t, 3> flags{255, 2, 1};
  };

  // Of surface features, of geometrical sets and of bodies.
  std::array<Surfaces, 3> surfaces{{{{243, 254, 177}}, {{176, 140, 185}}, {{210, 210, 255}}}};
  Color lineColor{255, 255, 255};
  std::array<std::uint8_t, 2> lineFlags{1, 1};
  Color pointColor{255, 255, 255};
  std::uint8_t pointFlag = 1;

  const Color& GeometricalSetColor() const { return surfaces[1].color; }
  const Color& BodyColor() const { return surfaces[2].color; }
};

}  // namespace norvlumo
