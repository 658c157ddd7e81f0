// The rendering side of a material: its lighting, and the values of every kind of texture, used or not.
#include <algorithm>
#include <iterator>

#include "norvlumo/materials/material_records.h"

namespace norvlumo {
namespace {

constexpr int kFirstWithCarPaint = 2;
constexpr ByRelease<std::string_view> kRenderingVersionInPart{
    {0, "80442A0000E9D41C04"}, {1, "8032DB0000E9D41C04"}, {3, "80AE280300E8C41C"},  {4, "8032DB0000E9D41C04"},
    {5, "802DDB0000E9D41C04"}, {6, "8064510000E8D41C"},   {8, "8032DB0000E9D41C04"}};
constexpr ByRelease<std::string_view> kRenderingVersionElsewhere{
    {0, "8032DB0000E9D41C04"}, {3, "80AE280300E8C41C"}, {4, "8032DB0000E9D41C04"}, {6, "8064510000E8D41C"}};
constexpr ByRelease<int> kRenderingVersionNumberElsewhere{{0, 100}, {3, 130}, {4, 100}, {6, 130}};
constexpr ByRelease<std::string_view> kTextureGainElsewhere{
    {0, "80862D0000E8D407"}, {2, "80862D0000E8C407"}, {3, "80AB1D0000E8C407"}, {4, "80862D0000E8D407"}};
constexpr ByRelease<std::string_view> kTextureGainInPart{{0, "D186E8D407"},
                                                         {2, "80862D0000E8C407"},
                                                         {3, "80AB1D0000E8C407"},
                                                         {4, "D186E8D407"},
                                                         {7, "80862D0000E8D407"}};

// What is stored where the texture has no value of its own.
struct TextureValues {
  int type = 0, previewType = 3, adaptiveCoefficient = 1;
  int repeatU = 1, repeatV = 1, flipU = 0, flipV = 0, linkedScale = 1, useTurbulence = 0, complexity = 5;
  double previewSize = 200.0, scaleU = 0.6065306597126334, scaleV = scaleU, scaleW = 1.0;
  double translationU = 0.0, translationV = 0.0, translationW = 0.0;
  double rotation = 0.0, rotationU = 0.0, rotationV = 0.0;
  double bumpAmplitude = 0.0, lacunarity = 2.5, gain = 1.0, amplitude = 0.0, filterWidth = 4.0;
  double tileU = 5.0, tileV = 3.0, jointU = 1.0, jointV = 1.0, blend = 0.5;
  std::vector<double> colors{0.99, 0.95, 0.9, 1, 0.37, 0.11, 0, 1, 0.5, 0, 0, 1, 0.7, 0, 0, 1, 0.2, 0, 0, 1};
  std::vector<double> coefficients{0.0, 0.25, 0.5, 0.75, 1.0};
  std::string imagePath;

  explicit TextureValues(const KvWRendering& rendering) {
    const KvWTexture* texture = rendering.texture;
    if (texture == nullptr) return;
    type = texture->textureType;
    previewSize = rendering.previewSize;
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
      constexpr int kAdaptivePreview = 5;
      previewType = given->previewType;
      if (previewType == kAdaptivePreview) adaptiveCoefficient = given->adaptiveCoefficient;
    }
  }
};

}  // namespace

void MaterialRecords::WriteRendering(const KvWRendering& rendering) {
  FeatureRecord record(target_, {.name = "RenderingMaterial",
                                 .typeCode = "802ACCE739",
                                 .className = "PlasticMaterial",
                                 .classFlags = 8,
                                 .objectClass = 1});
  Identify(record);
  GiveType(record, {"RenderingMaterial", material_catalogs::kMaterial, links_.material, 9, "2521843E"});
  if (Release() == 2 || Release() == 3) record.entry.object.objectClass = 37;
  record.entry.object.rootMark = 1;

  const KvWLighting& light = rendering.lighting;
  const TextureValues t(rendering);
  const auto add = [&](std::string_view name, std::string_view typeCode, std::string_view value) {
    record.entry.object.AddAttribute(name, typeCode, value);
  };
  add("Shininess", "81E8D407", Stored(light.specularCoefficient));
  add("ScaleU", OlderPartOr("80711C0000E8D407", "806B1C0000E8D407"), Stored(t.scaleU));
  add("TranslationU", "81E8D407", Stored(t.translationU));
  add("ScaleV", OlderPartOr("80721C0000E8D407", "806C1C0000E8D407"), Stored(t.scaleV));
  add("Luminosity", "81E8D407", Stored(light.ambientCoefficient));
  AddText(record, "Texture", OlderPartOr("81E8D412", "80DD670000E8D412"), "");
  add("RepeatU", "81E8D41C", Stored(t.repeatU));
  add("Reflectivity", "81E8D407", Stored(light.reflectivity));
  add("Transparency", "81E8D407", Stored(light.transparencyCoefficient));
  add("Color", "81E8F407", Stored(Reals{1.0, 1.0, 1.0}));
  add("Contrast", "81E8D407", Stored(light.diffuseCoefficient));
  add("RepeatV", "81E8D41C", Stored(t.repeatV));
  add("TranslationV", "81E8D407", Stored(t.translationV));
  add("Rotation", "81E8D407", Stored(t.rotation));
  add("Version", (IsPart() ? kRenderingVersionInPart : kRenderingVersionElsewhere)[Release()],
      Stored(IsPart() ? 100 : kRenderingVersionNumberElsewhere[Release()]));
  add("AmbientColor", "81E8F407", Stored(light.ambientColor));
  add("DiffuseColor", "81E8F407", Stored(light.diffuseColor));
  add("SpecularColor", "81E8F407", Stored(light.specularColor));
  add("TransparencyColor", "81E8F407", Stored(light.transparencyColor));
  add("SpecularExponent", "81E8D407", Stored(light.roughness));
  add("Refraction", "81E8D407", Stored(light.refraction));
  add("LinkedFilter", "81E8D41C", Stored(0));
  add("LinkedScale", "81E8D41C", Stored(t.linkedScale));
  add("ReflectionImage", OlderPartOr("81E8D418", "80C8680000E8D418"), FileReference(links_.unloadable));
  add("TransparentMode", "81E8D41C", Stored(0));
  add("TransparentColor", "81E8F407", Stored(Reals{0.7, 0.7, 0.7}));
  add("FlipU", "81E8D408", Stored(t.flipU));
  add("FlipV", "81E8D408", Stored(t.flipV));
  add("TextureImage", OlderPartOr("80D51C0000E8D418", "8017510000E8D418"),
      FileReference(t.imagePath.empty() ? links_.unloadable : links_.Image(t.imagePath)));
  add("ReflectionMode", "81E8D41C", Stored(0));
  add("NonLinearHeight", "81E8D407", Stored(0.0));
  add("NonLinearLength", "81E8D407", Stored(0.0));
  add("ScaleW", "D16CE8D407", Stored(t.scaleW));
  add("TranslationW", "D16FE8D407", Stored(t.translationW));
  add("RotationU", "D172E8D407", Stored(t.rotationU));
  add("RotationV", "D175E8D407", Stored(t.rotationV));
  add("TextureType", ByForm("D178E8D41C", "D179E8C41C"), Stored(t.type));
  add("3DTextureAmplitude", "D18CE8D407", Stored(t.amplitude));
  add("3DTextureComplexity", "D18DE8D41C", Stored(t.complexity));
  add("3DTextureColorsNumber", "D18EE8D41C", Stored(5));
  add("3DTextureColors", "D1A2E8F407", Stored(t.colors));
  add("3DTextureColorsCoef", "D1A7E8F407", Stored(t.coefficients));
  add("3DTextureFilterWidth", "D1A8E8D407", Stored(t.filterWidth));
  add("3DTextureLacunarity", "D1A9E8D407", Stored(t.lacunarity));
  add("3DTextureFilamentSize", "D1AAE8D407", Stored(0.0));
  add("3DTextureRayNumber", "D1AAE8D41C", Stored(1));
  add("3DTextureSharpness", "D1ABE8D407", Stored(1.0));
  add("3DTextureChessboardBlend", "D1ADE8F407", Stored(Reals{t.blend, 0.5}));
  add("3DTextureChessboardJoint", "D1B0E8F407", Stored(Reals{t.jointU, t.jointV, 1.0}));
  add("3DTextureUseTurbulence", "D17DE8D408", Stored(t.useTurbulence));
  add("3DTextureAlternateColor", "D180E8D408", Stored(0));
  add("3DTextureBumpAmplitude", "D183E8D407", Stored(t.bumpAmplitude));
  add("3DTextureGain", (IsPart() ? kTextureGainInPart : kTextureGainElsewhere)[Release()], Stored(t.gain));
  add("3DTextureChessboardTile", "D18BE8F407", Stored(Reals{t.tileU, t.tileV, 3.0}));
  if (Release() >= kFirstWithCarPaint) {
    add("CarPaintIntensity", "D186E8D407", Stored(0.7));
    add("CarPaintParticleColor", "D18BE8F407", Stored(Reals{0.0, 0.17, 0.33}));
    add("CarPaintReflectivity", "D18EE8D407", Stored(0.25));
    add("CarPaintShininess", "D191E8D407", Stored(0.438));
    add("CarPaintDensity", "D194E8D41C", Stored(1));
    AddText(record, "ShaderISLFile", "D197E8D412", "");
    add("ISLShaderStringName", "D199E8F412", "FEFE");
    add("ISLShaderStringValue", "D19BE8F412", "FEFE");
    add("ISLShaderFloatName", "D19DE8F412", "FEFE");
    add("ISLShaderFloatValue", "D19FE8F407", "FEFE");
    add("ISLShaderColorName", "D1A1E8F412", "FEFE");
    add("ISLShaderColorValue", "D1A3E8F407", "FEFE");
  }
  add("PreviewSize", "81E8D407", Stored(t.previewSize));
  add("PreviewType", "81E8D41C", Stored(t.previewType));
  add("AdaptativCoeff", "81E8D41C", Stored(t.adaptiveCoefficient));
  record.EndAttributes();
  Finish(record, EncodeInteger(record.number - 1));
}

}  // namespace norvlumo
