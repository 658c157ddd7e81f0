// The textures of a rendering material. Angles are in degrees, by factors that are rounded: a right angle
// comes as 89.99996.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

struct CKvRmaImageTexture {
  std::string fileName;
  std::int32_t repeatU = 0, repeatV = 0, flipU = 0, flipV = 0;
  double scaleU = 0.0, scaleV = 0.0;
  double translationU = 0.0, translationV = 0.0;  // times the preview size and the scale
  double rotation = 0.0;                          // degrees
  double bumpAmplitude = 0.0;
};

namespace norvlumo {

// What all procedural textures have.
template <std::size_t kColorCount>
struct ProceduralTexture {
  std::array<std::int32_t, 3 * kColorCount> colors{};  // red, green and blue of each, normally 0 to 255
  double bumpAmplitude = 0.0;
  std::array<double, 3> scale{}, rotation{}, translation{};  // U, V and W
};

struct TextureNoise {
  std::int32_t turbulence = 0;
  std::int32_t complexity = 0;
  double lacunarity = 0.0;
  double gain = 0.0;
  double filterWidth = 0.0;  // half of what the writer's exceeds 2
};

}  // namespace norvlumo

struct CKvRmaMarbleTexture : norvlumo::ProceduralTexture<5>, norvlumo::TextureNoise {
  std::array<double, 5> coefficients{};
};

struct CKvRmaVeinTexture : norvlumo::ProceduralTexture<5>, norvlumo::TextureNoise {
  std::array<double, 5> coefficients{};
  double amplitude = 0.0;
};

struct CKvRmaAlternateVeinTexture : norvlumo::ProceduralTexture<5>, norvlumo::TextureNoise {
  std::array<double, 4> coefficients{};  // without the first
  double amplitude = 0.0;
};

struct CKvRmaRockTexture : norvlumo::ProceduralTexture<2>, norvlumo::TextureNoise {};

struct CKvRmaChessTexture : norvlumo::ProceduralTexture<5> {
  // Of the second to fourth coefficient: -1 where that is -1, else 1. They are not the writer's flags.
  std::array<std::int32_t, 3> coefficientFlags{};
  double tileU = 0.0, tileV = 0.0;
  double jointU = 0.0, jointV = 0.0;
  double blend = 0.0;
};
