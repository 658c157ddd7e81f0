// The attributes of a material's rendering side, in the order in which they are stored.
#pragma once

#include "norvlumo/format/attribute_head.h"

namespace norvlumo::rendering {

// Describes attributes as constants that join the stored name, the head and the number assumed
// when nothing is stored, so that code which stores them and code which reads them can share one
// description. The constants are separate objects and form no table: they cannot be looped over or
// searched here, and code that needs the stored order has to name them in that order itself.
// Nothing here changes at run time, so no call has to come first. An attribute is known by its
// name alone, since the number in the head occurs more than once.
struct Attribute {
  const char* name;
  // Every head below sets kSource and exactly one of kReal, kInteger, kBoolean, kString and kLink;
  // kList is added where the value is a list.
  AttributeHead head;
  // A double whatever the attribute's type: kRepeatU keeps the integer 1 as 1.0, and a list has
  // one number here, as the 0.5 of kChessboardBlend. Left out, it is 0, for strings and links too.
  double absent = 0;  // the stored value that the reader assumes without one
};

inline constexpr Attribute kShininess{"Shininess", {0, kSource | kReal}};
// Scales and repeats assume 1, translations and rotations 0: the neutral value of a factor and of
// an offset. A scale left at the default 0 would lose its neutral value.
inline constexpr Attribute kScaleU{"ScaleU", {1, kSource | kReal}, 1};
inline constexpr Attribute kTranslationU{"TranslationU", {0, kSource | kReal}};
inline constexpr Attribute kScaleV{"ScaleV", {1, kSource | kReal}, 1};
inline constexpr Attribute kLuminosity{"Luminosity", {0, kSource | kReal}, 1};
inline constexpr Attribute kTexture{"Texture", {1, kSource | kString}};
inline constexpr Attribute kRepeatU{"RepeatU", {0, kSource | kInteger}, 1};
inline constexpr Attribute kReflectivity{"Reflectivity", {0, kSource | kReal}};
inline constexpr Attribute kTransparency{"Transparency", {0, kSource | kReal}};
inline constexpr Attribute kColor{"Color", {0, kList | kSource | kReal}};
inline constexpr Attribute kContrast{"Contrast", {0, kSource | kReal}, 1};
inline constexpr Attribute kRepeatV{"RepeatV", {0, kSource | kInteger}, 1};
inline constexpr Attribute kTranslationV{"TranslationV", {0, kSource | kReal}};
inline constexpr Attribute kRotation{"Rotation", {0, kSource | kReal}};
inline constexpr Attribute kVersion{"Version", {1, kSource | kInteger}};
inline constexpr Attribute kAmbientColor{"AmbientColor", {0, kList | kSource | kReal}};
inline constexpr Attribute kDiffuseColor{"DiffuseColor", {0, kList | kSource | kReal}};
inline constexpr Attribute kSpecularColor{"SpecularColor", {0, kList | kSource | kReal}};
inline constexpr Attribute kTransparencyColor{"TransparencyColor", {0, kList | kSource | kReal}};
inline constexpr Attribute kSpecularExponent{"SpecularExponent", {0, kSource | kReal}};
inline constexpr Attribute kRefraction{"Refraction", {0, kSource | kReal}, 1};
inline constexpr Attribute kLinkedFilter{"LinkedFilter", {0, kSource | kInteger}};
inline constexpr Attribute kLinkedScale{"LinkedScale", {0, kSource | kInteger}};
inline constexpr Attribute kReflectionImage{"ReflectionImage", {1, kSource | kLink}};
inline constexpr Attribute kTransparentMode{"TransparentMode", {0, kSource | kInteger}};
// Not to be confused with kTransparencyColor above: the stored names differ in a few letters,
// while the heads and assumed values are equal, so a mix-up shows only in the name.
inline constexpr Attribute kTransparentColor{"TransparentColor", {0, kList | kSource | kReal}};
inline constexpr Attribute kFlipU{"FlipU", {0, kSource | kBoolean}};
inline constexpr Attribute kFlipV{"FlipV", {0, kSource | kBoolean}};
inline constexpr Attribute kTextureImage{"TextureImage", {1, kSource | kLink}};
inline constexpr Attribute kReflectionMode{"ReflectionMode", {0, kSource | kInteger}};
inline constexpr Attribute kNonLinearHeight{"NonLinearHeight", {0, kSource | kReal}};
inline constexpr Attribute kNonLinearLength{"NonLinearLength", {0, kSource | kReal}};
// From here to kISLShaderColorValue the number in the head is above 100, no longer 0 or 1. It
// rises by 3 for each line up to kTextureType: 108, 111, 114, 117, 120.
inline constexpr Attribute kScaleW{"ScaleW", {108, kSource | kReal}, 1};
inline constexpr Attribute kTranslationW{"TranslationW", {111, kSource | kReal}};
inline constexpr Attribute kRotationU{"RotationU", {114, kSource | kReal}};
inline constexpr Attribute kRotationV{"RotationV", {117, kSource | kReal}};
inline constexpr Attribute kTextureType{"TextureType", {120, kSource | kInteger}};
// From here to kChessboardTile the constants leave out the prefix 3DTexture of the stored names.
// kColors is thus "3DTextureColors" and has nothing to do with kColor.
inline constexpr Attribute kAmplitude{"3DTextureAmplitude", {140, kSource | kReal}};
inline constexpr Attribute kComplexity{"3DTextureComplexity", {141, kSource | kInteger}, 5};
inline constexpr Attribute kColorsNumber{"3DTextureColorsNumber", {142, kSource | kInteger}};
inline constexpr Attribute kColors{"3DTextureColors", {162, kList | kSource | kReal}};
inline constexpr Attribute kColorsCoef{"3DTextureColorsCoef", {167, kList | kSource | kReal}};
inline constexpr Attribute kFilterWidth{"3DTextureFilterWidth", {168, kSource | kReal}, 4};
inline constexpr Attribute kLacunarity{"3DTextureLacunarity", {169, kSource | kReal}, 2.5};
inline constexpr Attribute kFilamentSize{"3DTextureFilamentSize", {170, kSource | kReal}};
// Has the number 170 like kFilamentSize, but is an integer where that one is real.
inline constexpr Attribute kRayNumber{"3DTextureRayNumber", {170, kSource | kInteger}};
inline constexpr Attribute kSharpness{"3DTextureSharpness", {171, kSource | kReal}};
inline constexpr Attribute kChessboardBlend{"3DTextureChessboardBlend", {173, kList | kSource | kReal}, 0.5};
inline constexpr Attribute kChessboardJoint{"3DTextureChessboardJoint", {176, kList | kSource | kReal}};
// The numbers fall back from 176 to 125 here, so they cannot serve to sort the attributes.
inline constexpr Attribute kUseTurbulence{"3DTextureUseTurbulence", {125, kSource | kBoolean}};
inline constexpr Attribute kAlternateColor{"3DTextureAlternateColor", {128, kSource | kBoolean}};
inline constexpr Attribute kBumpAmplitude{"3DTextureBumpAmplitude", {131, kSource | kReal}};
inline constexpr Attribute kGain{"3DTextureGain", {134, kSource | kReal}, 0.5};
inline constexpr Attribute kChessboardTile{"3DTextureChessboardTile", {139, kList | kSource | kReal}};
// The numbers start again at 134, which kGain has too; 139 and 142 below also occur a second time.
inline constexpr Attribute kCarPaintIntensity{"CarPaintIntensity", {134, kSource | kReal}};
inline constexpr Attribute kCarPaintParticleColor{"CarPaintParticleColor", {139, kList | kSource | kReal}};
inline constexpr Attribute kCarPaintReflectivity{"CarPaintReflectivity", {142, kSource | kReal}};
inline constexpr Attribute kCarPaintShininess{"CarPaintShininess", {145, kSource | kReal}};
inline constexpr Attribute kCarPaintDensity{"CarPaintDensity", {148, kSource | kInteger}};
inline constexpr Attribute kShaderISLFile{"ShaderISLFile", {151, kSource | kString}};
// Names and values are separate lists, for strings, floats and colors. Float and color values are
// both lists of reals, so only the attribute's name tells them apart.
inline constexpr Attribute kISLShaderStringName{"ISLShaderStringName", {153, kList | kSource | kString}};
inline constexpr Attribute kISLShaderStringValue{"ISLShaderStringValue", {155, kList | kSource | kString}};
inline constexpr Attribute kISLShaderFloatName{"ISLShaderFloatName", {157, kList | kSource | kString}};
inline constexpr Attribute kISLShaderFloatValue{"ISLShaderFloatValue", {159, kList | kSource | kReal}};
inline constexpr Attribute kISLShaderColorName{"ISLShaderColorName", {161, kList | kSource | kString}};
inline constexpr Attribute kISLShaderColorValue{"ISLShaderColorValue", {163, kList | kSource | kReal}};
inline constexpr Attribute kPreviewSize{"PreviewSize", {0, kSource | kReal}, 1};
inline constexpr Attribute kPreviewType{"PreviewType", {0, kSource | kInteger}, 3};
// The spelling belongs to the stored name; correcting it here would make it a different attribute.
inline constexpr Attribute kAdaptativCoeff{"AdaptativCoeff", {0, kSource | kInteger}};

// The types of preview and reflection that have values of their own.
inline constexpr int kAdaptivePreview = 5;
// Without a stored value kReflectionMode counts as 0 and kPreviewType as 3, so neither of these
// two special types arises from an assumed value.
inline constexpr int kNonLinearReflection = 4;

}  // namespace norvlumo::rendering
