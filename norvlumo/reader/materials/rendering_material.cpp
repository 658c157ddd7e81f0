#include "norvlumo/reader/materials/rendering_material.h"

#include <algorithm>
#include <cmath>

#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/materials/attribute_reader.h"

namespace {

using norvlumo::AttributeReader;

constexpr bool kLenient = true;
constexpr std::int32_t kAdaptivePreview = 5;
constexpr std::int32_t kNonLinearReflection = 4;

// Truncated, and only kept from leaving the range of an integer.
std::int32_t ColorComponent(double stored) {
  return std::isnan(stored) ? 0 : static_cast<std::int32_t>(std::clamp(stored * 255.0, -2e9, 2e9));
}

void ReadLightColor(AttributeReader& reader, const char* name, KvMaterialColor& color) {
  if (reader.IsGood() && !reader.Has(name)) color.fill(178);
  if (const CKvSpecVal* value = reader.Find(name, SpecValueKind::kDouble)) {
    std::int32_t place = 0;
    for (std::int32_t& component : color) component = ColorComponent(CKvSpecVal::GetDouble(value, place++));
  }
}

std::string ReadImageName(AttributeReader& reader, const char* name, const CKvDocProp* properties) {
  const CKvSpecVal* link = reader.Find(name, SpecValueKind::kInt);
  const char* file =
      link == nullptr ? nullptr : CKvDocProp::GetLinkName(properties, CKvSpecVal::GetInt(link, 0));
  return file == nullptr ? "" : file;
}

// A code from 0 to the last one.
CKv_ERROR ReadRenderingCode(const CKvSpecObject* object, const char* name, std::int32_t last,
                            std::int32_t otherwise, std::int32_t& code) {
  AttributeReader reader(object, kLenient);
  const std::int32_t stored = CKvSpecVal::GetInt(reader.Require(name, SpecValueKind::kInt), 0);
  code = stored >= 0 && stored <= last ? stored : otherwise;
  return reader.Status();
}

}  // namespace

CKv_ERROR CKvRenderingMaterial::GetLighting(CKvRmaLighting& lighting) const {
  lighting = {};
  AttributeReader reader(object_, kLenient);
  reader.Read("Luminosity", lighting.luminosity, 1.0);
  ReadLightColor(reader, "AmbientColor", lighting.ambientColor);
  reader.Read("Contrast", lighting.contrast, reader.Has("Contrast") ? 0.0 : 1.0);
  ReadLightColor(reader, "DiffuseColor", lighting.diffuseColor);
  reader.Read("Shininess", lighting.shininess);
  ReadLightColor(reader, "SpecularColor", lighting.specularColor);
  reader.Read("SpecularExponent", lighting.specularExponent);
  reader.Read("Transparency", lighting.transparency);
  ReadLightColor(reader, "TransparencyColor", lighting.transparencyColor);
  reader.Read("Refraction", lighting.refraction, 1.0);
  reader.Read("Reflectivity", lighting.reflectivity);
  lighting.reflectionImage = ReadImageName(reader, "ReflectionImage", properties_);
  if (reader.IsGood()) GetReflectionMode(lighting.reflectionMode);
  if (lighting.reflectionMode == kNonLinearReflection) {
    reader.Read("NonLinearLength", lighting.nonLinearLength);
    reader.Read("NonLinearHeight", lighting.nonLinearHeight);
  }
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetPreviewType(std::int32_t& type) const {
  return ReadRenderingCode(object_, "PreviewType", kAdaptivePreview, 3, type);
}

CKv_ERROR CKvRenderingMaterial::GetPreviewSize(double& size) const {
  AttributeReader reader(object_, kLenient);
  reader.Read("PreviewSize", size = 1.0, 1.0);
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetAdaptativCoeff(std::int32_t& coefficient) const {
  coefficient = 0;
  std::int32_t preview = 0;
  if (GetPreviewType(preview) == CKV_OBJECT_MISSING) return CKV_OBJECT_MISSING;
  if (preview != kAdaptivePreview) return CKV_NOTHING;
  AttributeReader reader(object_, kLenient);
  if (const CKvSpecVal* value = reader.Require("AdaptativCoeff", SpecValueKind::kInt))
    coefficient = CKvSpecVal::GetInt(value, 0);
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetReflectionMode(std::int32_t& mode) const {
  std::int32_t code = 0;
  const CKv_ERROR status = ReadRenderingCode(object_, "ReflectionMode", kNonLinearReflection, 0, code);
  if (status == CKV_DONE || status == CKV_ATTRIBUTE_MISSING) mode = code;
  return status;
}

CKv_ERROR CKvRenderingMaterial::GetTextureType(std::int32_t& kind) const {
  constexpr std::int32_t kStoredISL = 9;
  AttributeReader reader(object_);
  std::int32_t stored = 0;
  reader.Read("TextureType", stored);
  kind = stored >= kNone && stored <= kOther ? stored : kNone;
  if (stored == kStoredISL) kind = kISL;
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetImageTexture(CKvRmaImageTexture& texture) const {
  constexpr double kDegreesPerRadian = 57.2957549575152;  // the inverse of 0.0174533, and meant so
  texture = {};
  std::int32_t kind = kNone;
  if (GetTextureType(kind) == CKV_OBJECT_MISSING) return CKV_OBJECT_MISSING;
  if (kind != kImage) return CKV_NOTHING;
  AttributeReader reader(object_);
  texture.fileName = ReadImageName(reader, "TextureImage", properties_);
  reader.Read("RepeatU", texture.repeatU, 1);
  reader.Read("RepeatV", texture.repeatV, 1);
  reader.Read("FlipU", texture.flipU);
  reader.Read("FlipV", texture.flipV);
  reader.Read("ScaleU", texture.scaleU, 1.0);
  reader.Read("ScaleV", texture.scaleV, 1.0);
  reader.Read("TranslationU", texture.translationU);
  reader.Read("TranslationV", texture.translationV);
  reader.Read("Rotation", texture.rotation);
  reader.Read("3DTextureBumpAmplitude", texture.bumpAmplitude);
  double size = 1.0;
  GetPreviewSize(size);
  texture.translationU *= size * texture.scaleU;
  texture.translationV *= size * texture.scaleV;
  texture.rotation *= kDegreesPerRadian;
  return reader.Status();
}
