// The rendering side of a material: its lighting, and the values of every kind of texture, used or not.
#include <algorithm>
#include <iterator>

#include "norvlumo/format/rendering_attributes.h"
#include "norvlumo/materials/material_records.h"

namespace norvlumo {
namespace {

constexpr Release kFirstWithCarPaint = kR12;
constexpr ByRelease<int> kRenderingVersion{{kR10, 100}, {kR11, 111}, {kR13, 130}};

// What is stored where the texture has no value of its own.
struct TextureValues {
  int type = 0, previewType = 3, adaptiveCoefficient = 0;
  int repeatU = 1, repeatV = 1, flipU = 0, flipV = 0, linkedScale = 1, useTurbulence = 0, complexity = 5;
  double previewSize = 200.0, scaleU = 0.6065306597126334, scaleV = scaleU, scaleW = 1.0;
  double translationU = 0.0, translationV = 0.0, translationW = 0.0;
  double rotation = 0.0, rotationU = 0.0, rotationV = 0.0;
  double bumpAmplitude = 0.0, lacunarity = 2.5, gain = 1.0, amplitude = 0.0, filterWidth = 4.0;
  double tileU = 5.0, tileV = 3.0, jointU = 1.0, jointV = 1.0, blend = 0.5;
  std::vector<double> colors{0.99, 0.95, 0.9, 1, 0.37, 0.11, 0, 1, 0.5, 0, 0, 1, 0.7, 0, 0, 1, 0.2, 0, 0, 1};
  std::vector<double> coefficients{0.0, 0.25, 0.5, 0.75, 1.0};
  std::string imagePath;

  explicit TextureValues(const KvWRendering& given) {
    const KvWTexture* texture = given.texture;
    if (texture == nullptr) return;
    type = texture->textureType;
    previewSize = given.previewSize;
    Take(dynamic_cast<const KvWTextureImage*>(texture));
    Take(dynamic_cast<const KvWTextureMarble*>(texture));
    Take(dynamic_cast<const VeinTexture*>(texture));
    Take(dynamic_cast<const KvWTextureRock*>(texture));
    Take(dynamic_cast<const KvWTextureChess*>(texture));
  }

  template <typename Texture>
  void Take(const Texture* given) {
    if (given == nullptr) return;
    scaleU = given->scaleU;
    scaleV = given->scaleV;
    translationU = given->translationU;
    translationV = given->translationV;
    rotation = given->rotation;
    bumpAmplitude = given->bumpAmplitude;
    previewType = given->previewType;
    if (previewType == rendering::kAdaptivePreview) adaptiveCoefficient = given->adaptiveCoefficient;
    if constexpr (requires { given->repeatU; }) repeatU = given->repeatU;
    if constexpr (requires { given->repeatV; }) repeatV = given->repeatV;
    if constexpr (requires { given->flipU; }) flipU = given->flipU;
    if constexpr (requires { given->flipV; }) flipV = given->flipV;
    if constexpr (requires { given->linkedScale; }) linkedScale = given->linkedScale;
    if constexpr (requires { given->scaleW; }) scaleW = given->scaleW;
    if constexpr (requires { given->translationW; }) translationW = given->translationW;
    if constexpr (requires { given->rotationU; }) rotationU = given->rotationU;
    if constexpr (requires { given->rotationV; }) rotationV = given->rotationV;
    if constexpr (requires { given->useTurbulence; }) useTurbulence = given->useTurbulence;
    if constexpr (requires { given->complexity; }) complexity = given->complexity;
    if constexpr (requires { given->lacunarity; }) lacunarity = given->lacunarity;
    if constexpr (requires { given->gain; }) gain = given->gain;
    if constexpr (requires { given->filterWidth; }) filterWidth = given->filterWidth;
    if constexpr (requires { given->amplitude; }) amplitude = given->amplitude;
    if constexpr (requires { given->tileU; }) tileU = given->tileU;
    if constexpr (requires { given->tileV; }) tileV = given->tileV;
    if constexpr (requires { given->jointU; }) jointU = given->jointU;
    if constexpr (requires { given->jointV; }) jointV = given->jointV;
    if constexpr (requires { given->blend; }) blend = given->blend;
    if constexpr (requires { given->colorCoefficients; })
      std::ranges::copy(given->colorCoefficients, coefficients.begin());
    if constexpr (requires { given->imagePath; }) {
      imagePath.assign(given->imagePath, std::ranges::find(given->imagePath, '\0'));
    } else {
      for (std::size_t i = 0; i < std::size(given->colors); ++i) {
        colors[4 * i] = given->colors[i].r / 255.0;
        colors[4 * i + 1] = given->colors[i].g / 255.0;
        colors[4 * i + 2] = given->colors[i].b / 255.0;
      }
    }
  }
};

}  // namespace

void MaterialRecords::WriteRendering(const KvWRendering& given) {
  FeatureRecord record(target_, {.name = "RenderingMaterial",
                                 .className = "PlasticMaterial",
                                 .classFlags = ClassFlags(),
                                 .objectClass = 5,
                                 .type = {catalogs::kMaterial, "PlasticMaterial"}});
  record.entry.object.instanceNumber = 1;

  constexpr std::size_t kMostAttributes = 70;  // with that of a shader
  record.entry.object.attributes.reserve(kMostAttributes);
  const KvWLighting& light = given.lighting;
  const TextureValues t(given);
  using namespace rendering;
  const auto add = [&](const Attribute& attribute, std::string_view value) {
    record.entry.object.AddAttribute(attribute.name, attribute.head, value);
  };
  add(kShininess, Stored(light.specularCoefficient));
  add(kScaleU, Stored(t.scaleU));
  add(kTranslationU, Stored(t.translationU));
  add(kScaleV, Stored(t.scaleV));
  add(kLuminosity, Stored(light.ambientCoefficient));
  AddText(record, kTexture.name, kTexture.head, "");
  add(kRepeatU, Stored(t.repeatU));
  add(kReflectivity, Stored(light.reflectivity));
  add(kTransparency, Stored(light.transparencyCoefficient));
  add(kColor, Stored(Reals{1.0, 1.0, 1.0}));
  add(kContrast, Stored(light.diffuseCoefficient));
  add(kRepeatV, Stored(t.repeatV));
  add(kTranslationV, Stored(t.translationV));
  add(kRotation, Stored(t.rotation));
  add(kVersion, Stored(kRenderingVersion[GetRelease()]));
  add(kAmbientColor, Stored(light.ambientColor));
  add(kDiffuseColor, Stored(light.diffuseColor));
  add(kSpecularColor, Stored(light.specularColor));
  add(kTransparencyColor, Stored(light.transparencyColor));
  add(kSpecularExponent, Stored(light.roughness));
  add(kRefraction, Stored(light.refraction));
  add(kLinkedFilter, Stored(0));
  add(kLinkedScale, Stored(t.linkedScale));
  add(kReflectionImage, StoredImage({}));
  add(kTransparentMode, Stored(0));
  add(kTransparentColor, Stored(Reals{0.7, 0.7, 0.7}));
  add(kFlipU, Stored(t.flipU));
  add(kFlipV, Stored(t.flipV));
  add(kTextureImage, StoredImage(t.imagePath));
  add(kReflectionMode, Stored(0));
  add(kNonLinearHeight, Stored(0.0));
  add(kNonLinearLength, Stored(0.0));
  add(kScaleW, Stored(t.scaleW));
  add(kTranslationW, Stored(t.translationW));
  add(kRotationU, Stored(t.rotationU));
  add(kRotationV, Stored(t.rotationV));
  add(kTextureType, Stored(t.type));
  add(kAmplitude, Stored(t.amplitude));
  add(kComplexity, Stored(t.complexity));
  add(kColorsNumber, Stored(5));
  add(kColors, Stored(t.colors));
  add(kColorsCoef, Stored(t.coefficients));
  add(kFilterWidth, Stored(t.filterWidth));
  add(kLacunarity, Stored(t.lacunarity));
  add(kFilamentSize, Stored(0.0));
  add(kRayNumber, Stored(1));
  add(kSharpness, Stored(1.0));
  add(kChessboardBlend, Stored(Reals{t.blend, 0.5}));
  add(kChessboardJoint, Stored(Reals{t.jointU, t.jointV, 1.0}));
  add(kUseTurbulence, Stored(t.useTurbulence));
  add(kAlternateColor, Stored(0));
  add(kBumpAmplitude, Stored(t.bumpAmplitude));
  add(kGain, Stored(t.gain));
  add(kChessboardTile, Stored(Reals{t.tileU, t.tileV, 3.0}));
  if (GetRelease() >= kFirstWithCarPaint) {
    add(kCarPaintIntensity, Stored(0.7));
    add(kCarPaintParticleColor, Stored(Reals{0.0, 0.17, 0.33}));
    add(kCarPaintReflectivity, Stored(0.25));
    add(kCarPaintShininess, Stored(0.438));
    add(kCarPaintDensity, Stored(1));
    AddText(record, kShaderISLFile.name, kShaderISLFile.head, "");
    add(kISLShaderStringName, kNoValue);
    add(kISLShaderStringValue, kNoValue);
    add(kISLShaderFloatName, kNoValue);
    add(kISLShaderFloatValue, kNoValue);
    add(kISLShaderColorName, kNoValue);
    add(kISLShaderColorValue, kNoValue);
  }
  add(kPreviewSize, Stored(t.previewSize));
  add(kPreviewType, Stored(t.previewType));
  add(kAdaptativCoeff, Stored(t.adaptiveCoefficient));
  Finish(record, EncodeInteger(record.number - 1));
}

}  // namespace norvlumo
