// The textures of a rendering: an image file or one of the procedural patterns. Their values are stored as
// they are given, also the zeros of a new one, such as its scales. Rotations are radians.
#pragma once

#include "norvlumo/api/values/geometry.h"

struct NORVLUMO_API KvWTexture {
  explicit KvWTexture(int type = 0) : textureType(type) {}
  KvWTexture(const KvWTexture&) = default;
  KvWTexture& operator=(const KvWTexture&) = default;
  virtual ~KvWTexture() = default;

  int textureType;  // each class below sets its own
};

struct NORVLUMO_API KvWTextureImage : KvWTexture {
  KvWTextureImage() : KvWTexture(1) {}

  char imagePath[260] = {};  // zero-terminated
  int repeatU = 0;
  int repeatV = 0;
  int flipU = 0;
  int flipV = 0;
  double scaleU = 0.0;
  double scaleV = 0.0;
  double translationU = 0.0;
  double translationV = 0.0;
  double rotation = 0.0;
  double bumpAmplitude = 0.0;
  bool linkedScale = true;
  int previewType = 3;
  int adaptiveCoefficient = 0;  // read when the preview type is 5, here and in every texture below
};

struct NORVLUMO_API KvWTextureMarble : KvWTexture {
  KvWTextureMarble() : KvWTexture(2) {}

  KvWColor colors[5] = {norvlumo::kWhite, norvlumo::kWhite, norvlumo::kWhite, norvlumo::kWhite,
                        norvlumo::kWhite};
  double colorCoefficients[5] = {};
  int useTurbulence = 0;
  int complexity = 0;
  double lacunarity = 0.0;
  double gain = 0.0;
  double filterWidth = 0.0;
  double bumpAmplitude = 0.0;
  double scaleU = 0.0;
  double scaleV = 0.0;
  double scaleW = 0.0;
  double rotation = 0.0;
  double rotationU = 0.0;
  double rotationV = 0.0;
  double translationU = 0.0;
  double translationV = 0.0;
  double translationW = 0.0;
  int previewType = 0;
  int adaptiveCoefficient = 0;
};

namespace norvlumo {
// Both kinds of vein have the same fields.
struct NORVLUMO_API VeinTexture : KvWTexture {
  using KvWTexture::KvWTexture;

  KvWColor colors[5] = {kWhite, kWhite, kWhite, kWhite, kWhite};
  double colorCoefficients[5] = {};
  int useTurbulence = 0;
  int complexity = 0;
  double amplitude = 0.0;
  double filterWidth = 0.0;
  double lacunarity = 0.0;
  double gain = 0.0;
  double bumpAmplitude = 0.0;
  double scaleU = 0.0;
  double scaleV = 0.0;
  double scaleW = 0.0;
  double translationU = 0.0;
  double translationV = 0.0;
  double translationW = 0.0;
  double rotation = 0.0;
  double rotationU = 0.0;
  double rotationV = 0.0;
  int previewType = 0;
  int adaptiveCoefficient = 0;
};
}  // namespace norvlumo

struct NORVLUMO_API KvWTextureVein : norvlumo::VeinTexture {
  KvWTextureVein() : VeinTexture(3) {}
};

struct NORVLUMO_API KvWTextureAlternateVein : norvlumo::VeinTexture {
  KvWTextureAlternateVein() : VeinTexture(4) {}
};

struct NORVLUMO_API KvWTextureRock : KvWTexture {
  KvWTextureRock() : KvWTexture(5) {}

  KvWColor colors[2] = {norvlumo::kWhite, norvlumo::kWhite};
  int useTurbulence = 0;
  int complexity = 0;
  double lacunarity = 0.0;
  double gain = 0.0;
  double filterWidth = 0.0;
  double bumpAmplitude = 0.0;
  double scaleU = 0.0;
  double scaleV = 0.0;
  double scaleW = 0.0;
  double translationU = 0.0;
  double translationV = 0.0;
  double translationW = 0.0;
  double rotation = 0.0;
  double rotationU = 0.0;
  double rotationV = 0.0;
  int previewType = 0;
  int adaptiveCoefficient = 0;
};

struct NORVLUMO_API KvWTextureChess : KvWTexture {
  KvWTextureChess() : KvWTexture(6) {}

  KvWColor colors[5] = {norvlumo::kWhite, norvlumo::kWhite, norvlumo::kWhite, norvlumo::kWhite,
                        norvlumo::kWhite};
  bool colorCoefficients[3] = {true, false, false};
  double tileU = 0.0;
  double tileV = 0.0;
  double jointU = 0.0;
  double jointV = 0.0;
  double blend = 0.0;
  double bumpAmplitude = 0.0;
  double scaleU = 0.0;
  double scaleV = 0.0;
  double scaleW = 0.0;
  double translationU = 0.0;
  double translationV = 0.0;
  double translationW = 0.0;
  double rotation = 0.0;
  double rotationU = 0.0;
  double rotationV = 0.0;
  int previewType = 0;
  int adaptiveCoefficient = 0;
};

// A copy of the same class; null when it is none of the library's, nor derived from one.
NORVLUMO_API KvWTexture* Clone(const KvWTexture& texture);
