/*
 * Gives a material a random texture, either an image or one of several patterns, and compares it
 * with what the reader returns. A table pairs the function that sets each kind with the one that
 * compares it. Setting picks any row, while comparing finds the row by the texture type. The
 * pattern functions are templates that look at compile time for the members a texture has, so one
 * pair serves all patterns. The comparisons also convert the writer's units into the reader's.
 */
#include "tests/memory/textures.h"

#include <array>
#include <cstring>
#include <filesystem>
#include <numbers>
#include <span>

namespace norvlumo::memory {
namespace {

// Turns the writer's radians into the degrees that the reader gives.
constexpr double kDegrees = 180 / std::numbers::pi;

void SetImage(Choices& choices, KvWRendering& rendering) {
  static constexpr const char* kImages[] = {"Eiche.png", "Bäume ü.jpg", "a b.bmp", "noext", "x.y.z.tif"};
  KvWTextureImage image;
  std::strcpy(image.imagePath, choices.Of(kImages));
  for (int* flag : {&image.repeatU, &image.repeatV, &image.flipU, &image.flipV}) *flag = choices.Number(0, 1);
  for (double* value : {&image.scaleU, &image.scaleV, &image.translationU, &image.translationV,
                        &image.rotation, &image.bumpAmplitude}) {
    *value = choices.Real(1, 9);
  }
  image.previewType = choices.Number(0, 5);
  image.adaptiveCoefficient = choices.Number(1, 9);
  rendering.SetTexture(&image);
}

// Shared by images and patterns, whose textures both have these two members.
void ComparePreview(StoryTeller& story, const std::string& where, const auto& said,
                    const CKvRenderingMaterial& material) {
  constexpr int kAdaptive = 5;
  std::int32_t preview = -1, coefficient = 0;
  material.GetPreviewType(preview);
  material.GetAdaptativCoeff(coefficient);
  // The coefficient is expected only with the adaptive preview: type 5 with coefficient 7 reads as
  // 5 and 7, but type 3 with the same coefficient as 3 and 0.
  story.Compare("material: preview", where,
                std::array{said.previewType, said.previewType == kAdaptive ? said.adaptiveCoefficient : 0},
                std::array{preview, coefficient});
}

void CompareImage(StoryTeller& story, const std::string& where, const KvWRendering& rendering,
                  const CKvRenderingMaterial& material) {
  // The cast relies on CompareTexture, which chooses this function by the type of the texture.
  const auto& said = static_cast<const KvWTextureImage&>(*rendering.texture);
  CKvRmaImageTexture read;
  material.GetImageTexture(read);
  // The reader's path may have a folder in front, so only its last part is compared with the said
  // name.
  story.Compare("material: image", where, said.imagePath,
                std::filesystem::path(read.fileName).filename().string());
  story.Compare("material: how the image repeats", where,
                std::array{said.repeatU, said.repeatV, said.flipU, said.flipV},
                std::array{read.repeatU, read.repeatV, read.flipU, read.flipV});
  // The reader's translation includes scale and preview size: a said translation of 2 with scale 3
  // and preview size 10 is expected as 60. A rotation of 2 is expected as about 114.59 degrees.
  // Patterns do not scale their translation in this way.
  story.Compare("material: how the image lies", where,
                std::array{said.scaleU, said.scaleV, said.translationU * said.scaleU * rendering.previewSize,
                           said.translationV * said.scaleV * rendering.previewSize, said.rotation * kDegrees,
                           said.bumpAmplitude},
                std::array{read.scaleU, read.scaleV, read.translationU, read.translationV, read.rotation,
                           read.bumpAmplitude});
  ComparePreview(story, where, said, material);
}

template <typename Texture>
void SetPattern(Choices& choices, KvWRendering& rendering) {
  Texture pattern;
  // Draws one value for each argument, from left to right. The order of the arguments is thus the
  // order of the draws, and changing it gives another texture for the same seed.
  const auto fill = [&](auto&... values) { ((values = choices.Real(1, 9)), ...); };
  for (KvWColor& color : pattern.colors) color = choices.Color();
  fill(pattern.scaleU, pattern.scaleV, pattern.scaleW, pattern.translationU, pattern.translationV,
       pattern.translationW, pattern.rotation, pattern.rotationU, pattern.rotationV, pattern.bumpAmplitude);
  // Having a gain marks the patterns with noise. For the others this block is dropped at compile
  // time, so the members it names need not exist.
  if constexpr (requires { pattern.gain; }) {
    pattern.useTurbulence = choices.Number(0, 1);
    pattern.complexity = choices.Number(0, 9);
    fill(pattern.lacunarity, pattern.gain, pattern.filterWidth);
  }
  if constexpr (requires { pattern.amplitude; }) fill(pattern.amplitude);
  // A pattern with tiles takes this branch alone; colour coefficients are filled only for patterns
  // without tiles.
  if constexpr (requires { pattern.tileU; }) {
    fill(pattern.tileU, pattern.tileV, pattern.jointU, pattern.jointV, pattern.blend);
  } else if constexpr (requires { pattern.colorCoefficients; }) {
    for (double& coefficient : pattern.colorCoefficients) fill(coefficient);
  }
  pattern.previewType = choices.Number(0, 5);
  pattern.adaptiveCoefficient = choices.Number(1, 9);
  rendering.SetTexture(&pattern);
}

// The getter is a template argument, so that one function serves every pattern although each has
// its own reader type and its own method.
template <typename Texture, typename Read, CKv_ERROR (CKvRenderingMaterial::*get)(Read&) const>
void ComparePattern(StoryTeller& story, const std::string& where, const KvWRendering& rendering,
                    const CKvRenderingMaterial& material) {
  // Valid only for the type that this instance was made for, which the order of kTextures ensures.
  const auto& said = static_cast<const Texture&>(*rendering.texture);
  Read read;
  (material.*get)(read);
  story.Compare("material: colours of a pattern", where, said.colors, read.colors);
  story.Compare("material: scale of a pattern", where, std::array{said.scaleU, said.scaleV, said.scaleW},
                read.scale);
  story.Compare("material: place of a pattern", where,
                std::array{said.translationU, said.translationV, said.translationW}, read.translation);
  // The turn around the third axis is the plain rotation, so it goes last, behind U and V.
  story.Compare("material: turn of a pattern", where,
                std::array{said.rotationU * kDegrees, said.rotationV * kDegrees, said.rotation * kDegrees},
                read.rotation);
  story.Compare("material: bumps of a pattern", where, said.bumpAmplitude, read.bumpAmplitude);
  // Tests the same member as SetPattern does, so noise is compared exactly where it was filled.
  if constexpr (requires { said.gain; }) {
    // Flag and complexity become doubles to fit into one array with the rest. The reader's filter
    // width is (said - 2) / 2, so a said 6 is expected as 2.
    story.Compare("material: noise of a pattern", where,
                  std::array<double, 5>{double(said.useTurbulence), double(said.complexity), said.lacunarity,
                                        said.gain, (said.filterWidth - 2) / 2},
                  std::array<double, 5>{double(read.turbulence), double(read.complexity), read.lacunarity,
                                        read.gain, read.filterWidth});
  }
  if constexpr (requires { said.amplitude; })
    story.Compare("material: amplitude of a pattern", where, said.amplitude, read.amplitude);
  // Here the reader's type decides, since not every texture it returns has coefficients.
  if constexpr (requires { read.coefficients; }) {
    // The reader may hold fewer coefficients than were said, and they match the last ones. With
    // four said and three read, the first said one is left out.
    story.Compare("material: coefficients of a pattern", where,
                  std::span(said.colorCoefficients).last(read.coefficients.size()), read.coefficients);
  }
  if constexpr (requires { said.tileU; }) {
    story.Compare("material: tiles of a pattern", where,
                  std::array{said.tileU, said.tileV, said.jointU, said.jointV, said.blend},
                  std::array{read.tileU, read.tileV, read.jointU, read.jointV, read.blend});
  }
  ComparePreview(story, where, said, material);
}

// Keeps setting and comparing of one kind together, behind signatures that are the same for all
// kinds.
struct TextureKind {
  void (*set)(Choices&, KvWRendering&);
  void (*compare)(StoryTeller&, const std::string&, const KvWRendering&, const CKvRenderingMaterial&);
};
template <typename Texture, typename Read, CKv_ERROR (CKvRenderingMaterial::*get)(Read&) const>
constexpr TextureKind kPattern{SetPattern<Texture>, ComparePattern<Texture, Read, get>};
// The place in the table is the texture type minus one, so marble at index 1 has to be type 2. A
// row in the wrong place would make the comparison cast the texture to a type that it does not
// have.
constexpr TextureKind kTextures[] = {
    // from type 1 on
    {SetImage, CompareImage},
    kPattern<KvWTextureMarble, CKvRmaMarbleTexture, &CKvRenderingMaterial::GetMarbleTexture>,
    kPattern<KvWTextureVein, CKvRmaVeinTexture, &CKvRenderingMaterial::GetVeinTexture>,
    kPattern<KvWTextureAlternateVein, CKvRmaAlternateVeinTexture,
             &CKvRenderingMaterial::GetAlternateVeinTexture>,
    kPattern<KvWTextureRock, CKvRmaRockTexture, &CKvRenderingMaterial::GetRockTexture>,
    kPattern<KvWTextureChess, CKvRmaChessTexture, &CKvRenderingMaterial::GetChessTexture>,
};

}  // namespace

void SetAnyTexture(Choices& choices, KvWRendering& rendering) {
  // Any row may be drawn; the type need not be noted, as CompareTexture takes it from the texture
  // itself.
  choices.Of(kTextures).set(choices, rendering);
  rendering.previewSize = choices.Real(1, 300);
}

void CompareTexture(StoryTeller& story, const std::string& where, const KvWRendering& said,
                    const CKvRenderingMaterial& read) {
  // No texture counts as type 0, for which the table has no row.
  const int type = said.texture != nullptr ? said.texture->textureType : 0;
  std::int32_t seenType = -1;
  read.GetTextureType(seenType);
  story.Compare("material: kind of texture", where, type, seenType);
  // If the kinds differ, the reader's getter for the said kind would not fit what was read, so the
  // kind is the only difference told.
  if (type == 0 || type != seenType) return;
  kTextures[static_cast<std::size_t>(type) - 1].compare(story, where, said, read);
  double previewSize = 0;
  read.GetPreviewSize(previewSize);
  // Reached only with a texture of the right kind, as SetAnyTexture says the preview size together
  // with the texture.
  story.Compare("material: size of the preview", where, said.previewSize, previewSize);
}

}  // namespace norvlumo::memory
