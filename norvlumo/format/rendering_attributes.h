// The attributes of a material's rendering side, in the order in which they are stored.
#pragma once

#include <string_view>

namespace norvlumo::rendering {

struct Attribute {
  const char* name;
  std::string_view typeCode;            // none where it changes from release to release
  double absent = 0;                    // the stored value that the reader assumes without one
  std::string_view olderPartCode = {};  // where parts below V5R17 have another
};

inline constexpr Attribute kShininess{"Shininess", "81E8D407"};
inline constexpr Attribute kScaleU{"ScaleU", "806B1C0000E8D407", 1, "80711C0000E8D407"};
inline constexpr Attribute kTranslationU{"TranslationU", "81E8D407"};
inline constexpr Attribute kScaleV{"ScaleV", "806C1C0000E8D407", 1, "80721C0000E8D407"};
inline constexpr Attribute kLuminosity{"Luminosity", "81E8D407", 1};
inline constexpr Attribute kTexture{"Texture", "80DD670000E8D412", 0, "81E8D412"};
inline constexpr Attribute kRepeatU{"RepeatU", "81E8D41C", 1};
inline constexpr Attribute kReflectivity{"Reflectivity", "81E8D407"};
inline constexpr Attribute kTransparency{"Transparency", "81E8D407"};
inline constexpr Attribute kColor{"Color", "81E8F407"};
inline constexpr Attribute kContrast{"Contrast", "81E8D407", 1};
inline constexpr Attribute kRepeatV{"RepeatV", "81E8D41C", 1};
inline constexpr Attribute kTranslationV{"TranslationV", "81E8D407"};
inline constexpr Attribute kRotation{"Rotation", "81E8D407"};
inline constexpr Attribute kVersion{"Version", ""};
inline constexpr Attribute kAmbientColor{"AmbientColor", "81E8F407"};
inline constexpr Attribute kDiffuseColor{"DiffuseColor", "81E8F407"};
inline constexpr Attribute kSpecularColor{"SpecularColor", "81E8F407"};
inline constexpr Attribute kTransparencyColor{"TransparencyColor", "81E8F407"};
inline constexpr Attribute kSpecularExponent{"SpecularExponent", "81E8D407"};
inline constexpr Attribute kRefraction{"Refraction", "81E8D407", 1};
inline constexpr Attribute kLinkedFilter{"LinkedFilter", "81E8D41C"};
inline constexpr Attribute kLinkedScale{"LinkedScale", "81E8D41C"};
inline constexpr Attribute kReflectionImage{"ReflectionImage", "80C8680000E8D418", 0, "81E8D418"};
inline constexpr Attribute kTransparentMode{"TransparentMode", "81E8D41C"};
inline constexpr Attribute kTransparentColor{"TransparentColor", "81E8F407"};
inline constexpr Attribute kFlipU{"FlipU", "81E8D408"};
inline constexpr Attribute kFlipV{"FlipV", "81E8D408"};
inline constexpr Attribute kTextureImage{"TextureImage", "8017510000E8D418", 0, "80D51C0000E8D418"};
inline constexpr Attribute kReflectionMode{"ReflectionMode", "81E8D41C"};
inline constexpr Attribute kNonLinearHeight{"NonLinearHeight", "81E8D407"};
inline constexpr Attribute kNonLinearLength{"NonLinearLength", "81E8D407"};
inline constexpr Attribute kScaleW{"ScaleW", "D16CE8D407", 1};
inline constexpr Attribute kTranslationW{"TranslationW", "D16FE8D407"};
inline constexpr Attribute kRotationU{"RotationU", "D172E8D407"};
inline constexpr Attribute kRotationV{"RotationV", "D175E8D407"};
inline constexpr Attribute kTextureType{"TextureType", ""};
inline constexpr Attribute kAmplitude{"3DTextureAmplitude", "D18CE8D407"};
inline constexpr Attribute kComplexity{"3DTextureComplexity", "D18DE8D41C", 5};
inline constexpr Attribute kColorsNumber{"3DTextureColorsNumber", "D18EE8D41C"};
inline constexpr Attribute kColors{"3DTextureColors", "D1A2E8F407"};
inline constexpr Attribute kColorsCoef{"3DTextureColorsCoef", "D1A7E8F407"};
inline constexpr Attribute kFilterWidth{"3DTextureFilterWidth", "D1A8E8D407", 4};
inline constexpr Attribute kLacunarity{"3DTextureLacunarity", "D1A9E8D407", 2.5};
inline constexpr Attribute kFilamentSize{"3DTextureFilamentSize", "D1AAE8D407"};
inline constexpr Attribute kRayNumber{"3DTextureRayNumber", "D1AAE8D41C"};
inline constexpr Attribute kSharpness{"3DTextureSharpness", "D1ABE8D407"};
inline constexpr Attribute kChessboardBlend{"3DTextureChessboardBlend", "D1ADE8F407", 0.5};
inline constexpr Attribute kChessboardJoint{"3DTextureChessboardJoint", "D1B0E8F407"};
inline constexpr Attribute kUseTurbulence{"3DTextureUseTurbulence", "D17DE8D408"};
inline constexpr Attribute kAlternateColor{"3DTextureAlternateColor", "D180E8D408"};
inline constexpr Attribute kBumpAmplitude{"3DTextureBumpAmplitude", "D183E8D407"};
inline constexpr Attribute kGain{"3DTextureGain", "", 0.5};
inline constexpr Attribute kChessboardTile{"3DTextureChessboardTile", "D18BE8F407"};
inline constexpr Attribute kCarPaintIntensity{"CarPaintIntensity", "D186E8D407"};
inline constexpr Attribute kCarPaintParticleColor{"CarPaintParticleColor", "D18BE8F407"};
inline constexpr Attribute kCarPaintReflectivity{"CarPaintReflectivity", "D18EE8D407"};
inline constexpr Attribute kCarPaintShininess{"CarPaintShininess", "D191E8D407"};
inline constexpr Attribute kCarPaintDensity{"CarPaintDensity", "D194E8D41C"};
inline constexpr Attribute kShaderISLFile{"ShaderISLFile", "D197E8D412"};
inline constexpr Attribute kISLShaderStringName{"ISLShaderStringName", "D199E8F412"};
inline constexpr Attribute kISLShaderStringValue{"ISLShaderStringValue", "D19BE8F412"};
inline constexpr Attribute kISLShaderFloatName{"ISLShaderFloatName", "D19DE8F412"};
inline constexpr Attribute kISLShaderFloatValue{"ISLShaderFloatValue", "D19FE8F407"};
inline constexpr Attribute kISLShaderColorName{"ISLShaderColorName", "D1A1E8F412"};
inline constexpr Attribute kISLShaderColorValue{"ISLShaderColorValue", "D1A3E8F407"};
inline constexpr Attribute kPreviewSize{"PreviewSize", "81E8D407", 1};
inline constexpr Attribute kPreviewType{"PreviewType", "81E8D41C", 3};
inline constexpr Attribute kAdaptativCoeff{"AdaptativCoeff", "81E8D41C"};

// The types of preview and reflection that have values of their own.
inline constexpr int kAdaptivePreview = 5;
inline constexpr int kNonLinearReflection = 4;

}  // namespace norvlumo::rendering
