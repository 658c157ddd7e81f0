// The attributes of a material's rendering side, in the order in which they are stored.
#pragma once

#include "norvlumo/format/attribute_head.h"

namespace norvlumo::rendering {

struct Attribute {
  const char* name;
  AttributeHead head;
  double absent = 0;  // the stored value that the reader assumes without one
};

inline constexpr Attribute kShininess{"Shininess", {0, "D407"}};
inline constexpr Attribute kScaleU{"ScaleU", {1, "D407"}, 1};
inline constexpr Attribute kTranslationU{"TranslationU", {0, "D407"}};
inline constexpr Attribute kScaleV{"ScaleV", {1, "D407"}, 1};
inline constexpr Attribute kLuminosity{"Luminosity", {0, "D407"}, 1};
inline constexpr Attribute kTexture{"Texture", {1, "D412"}};
inline constexpr Attribute kRepeatU{"RepeatU", {0, "D41C"}, 1};
inline constexpr Attribute kReflectivity{"Reflectivity", {0, "D407"}};
inline constexpr Attribute kTransparency{"Transparency", {0, "D407"}};
inline constexpr Attribute kColor{"Color", {0, "F407"}};
inline constexpr Attribute kContrast{"Contrast", {0, "D407"}, 1};
inline constexpr Attribute kRepeatV{"RepeatV", {0, "D41C"}, 1};
inline constexpr Attribute kTranslationV{"TranslationV", {0, "D407"}};
inline constexpr Attribute kRotation{"Rotation", {0, "D407"}};
inline constexpr Attribute kVersion{"Version", {1, "D41C"}};
inline constexpr Attribute kAmbientColor{"AmbientColor", {0, "F407"}};
inline constexpr Attribute kDiffuseColor{"DiffuseColor", {0, "F407"}};
inline constexpr Attribute kSpecularColor{"SpecularColor", {0, "F407"}};
inline constexpr Attribute kTransparencyColor{"TransparencyColor", {0, "F407"}};
inline constexpr Attribute kSpecularExponent{"SpecularExponent", {0, "D407"}};
inline constexpr Attribute kRefraction{"Refraction", {0, "D407"}, 1};
inline constexpr Attribute kLinkedFilter{"LinkedFilter", {0, "D41C"}};
inline constexpr Attribute kLinkedScale{"LinkedScale", {0, "D41C"}};
inline constexpr Attribute kReflectionImage{"ReflectionImage", {1, "D418"}};
inline constexpr Attribute kTransparentMode{"TransparentMode", {0, "D41C"}};
inline constexpr Attribute kTransparentColor{"TransparentColor", {0, "F407"}};
inline constexpr Attribute kFlipU{"FlipU", {0, "D408"}};
inline constexpr Attribute kFlipV{"FlipV", {0, "D408"}};
inline constexpr Attribute kTextureImage{"TextureImage", {1, "D418"}};
inline constexpr Attribute kReflectionMode{"ReflectionMode", {0, "D41C"}};
inline constexpr Attribute kNonLinearHeight{"NonLinearHeight", {0, "D407"}};
inline constexpr Attribute kNonLinearLength{"NonLinearLength", {0, "D407"}};
inline constexpr Attribute kScaleW{"ScaleW", {108, "D407"}, 1};
inline constexpr Attribute kTranslationW{"TranslationW", {111, "D407"}};
inline constexpr Attribute kRotationU{"RotationU", {114, "D407"}};
inline constexpr Attribute kRotationV{"RotationV", {117, "D407"}};
inline constexpr Attribute kTextureType{"TextureType", {120, "D41C"}};
inline constexpr Attribute kAmplitude{"3DTextureAmplitude", {140, "D407"}};
inline constexpr Attribute kComplexity{"3DTextureComplexity", {141, "D41C"}, 5};
inline constexpr Attribute kColorsNumber{"3DTextureColorsNumber", {142, "D41C"}};
inline constexpr Attribute kColors{"3DTextureColors", {162, "F407"}};
inline constexpr Attribute kColorsCoef{"3DTextureColorsCoef", {167, "F407"}};
inline constexpr Attribute kFilterWidth{"3DTextureFilterWidth", {168, "D407"}, 4};
inline constexpr Attribute kLacunarity{"3DTextureLacunarity", {169, "D407"}, 2.5};
inline constexpr Attribute kFilamentSize{"3DTextureFilamentSize", {170, "D407"}};
inline constexpr Attribute kRayNumber{"3DTextureRayNumber", {170, "D41C"}};
inline constexpr Attribute kSharpness{"3DTextureSharpness", {171, "D407"}};
inline constexpr Attribute kChessboardBlend{"3DTextureChessboardBlend", {173, "F407"}, 0.5};
inline constexpr Attribute kChessboardJoint{"3DTextureChessboardJoint", {176, "F407"}};
inline constexpr Attribute kUseTurbulence{"3DTextureUseTurbulence", {125, "D408"}};
inline constexpr Attribute kAlternateColor{"3DTextureAlternateColor", {128, "D408"}};
inline constexpr Attribute kBumpAmplitude{"3DTextureBumpAmplitude", {131, "D407"}};
inline constexpr Attribute kGain{"3DTextureGain", {134, "D407"}, 0.5};
inline constexpr Attribute kChessboardTile{"3DTextureChessboardTile", {139, "F407"}};
inline constexpr Attribute kCarPaintIntensity{"CarPaintIntensity", {134, "D407"}};
inline constexpr Attribute kCarPaintParticleColor{"CarPaintParticleColor", {139, "F407"}};
inline constexpr Attribute kCarPaintReflectivity{"CarPaintReflectivity", {142, "D407"}};
inline constexpr Attribute kCarPaintShininess{"CarPaintShininess", {145, "D407"}};
inline constexpr Attribute kCarPaintDensity{"CarPaintDensity", {148, "D41C"}};
inline constexpr Attribute kShaderISLFile{"ShaderISLFile", {151, "D412"}};
inline constexpr Attribute kISLShaderStringName{"ISLShaderStringName", {153, "F412"}};
inline constexpr Attribute kISLShaderStringValue{"ISLShaderStringValue", {155, "F412"}};
inline constexpr Attribute kISLShaderFloatName{"ISLShaderFloatName", {157, "F412"}};
inline constexpr Attribute kISLShaderFloatValue{"ISLShaderFloatValue", {159, "F407"}};
inline constexpr Attribute kISLShaderColorName{"ISLShaderColorName", {161, "F412"}};
inline constexpr Attribute kISLShaderColorValue{"ISLShaderColorValue", {163, "F407"}};
inline constexpr Attribute kPreviewSize{"PreviewSize", {0, "D407"}, 1};
inline constexpr Attribute kPreviewType{"PreviewType", {0, "D41C"}, 3};
inline constexpr Attribute kAdaptativCoeff{"AdaptativCoeff", {0, "D41C"}};

// The types of preview and reflection that have values of their own.
inline constexpr int kAdaptivePreview = 5;
inline constexpr int kNonLinearReflection = 4;

}  // namespace norvlumo::rendering
