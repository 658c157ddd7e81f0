/*
 * Reads the lighting, preview, reflection mode and shader of a rendering material from the
 * attributes of its one object. Each getter but the one for the shader works through a lenient
 * reader of its own, which gathers the status that it returns. What a missing attribute stands for
 * comes from the attribute's own absent value or, for colours, from a fixed grey.
 */
#include "norvlumo/reader/materials/rendering_material.h"

#include "norvlumo/reader/materials/attribute_reader.h"
#include "norvlumo/reader/materials/stored_color.h"

namespace rendering = norvlumo::rendering;
using norvlumo::AttributeReader;

namespace {

constexpr bool kLenient = true;

void ReadLightColor(AttributeReader& reader, const rendering::Attribute& attribute, KvMaterialColor& color) {
  constexpr std::int32_t kGrey = 178;
  // Only a missing attribute gives the grey 178, 178, 178. One that is there without reals keeps
  // the caller's colour, in GetLighting zeros.
  if (reader.IsGood() && !reader.Has(attribute.name)) color.fill(kGrey);
  if (const CKvSpecVal* value = reader.Find(attribute.name, SpecValueKind::kDouble)) {
    std::int32_t place = 0;
    for (std::int32_t& component : color) component = norvlumo::TruncatedComponent(value, place++);
  }
}

// A code from 0 to the last one.
CKv_ERROR ReadRenderingCode(const CKvSpecObject* object, const rendering::Attribute& attribute,
                            std::int32_t last, std::int32_t& code) {
  AttributeReader reader(object, kLenient);
  const std::int32_t stored = CKvSpecVal::GetInt(reader.Require(attribute.name, SpecValueKind::kInt), 0);
  // Last is itself a valid code. With a last of 5, a stored 6 or -1 gives the absent value, and
  // the status does not show it.
  code = stored >= 0 && stored <= last ? stored : static_cast<std::int32_t>(attribute.absent);
  return reader.Status();
}

}  // namespace

CKv_ERROR CKvRenderingMaterial::GetLighting(CKvRmaLighting& lighting) const {
  using namespace rendering;
  lighting = {};
  AttributeReader reader(object_, kLenient);
  reader.Read(kLuminosity, lighting.luminosity);
  ReadLightColor(reader, kAmbientColor, lighting.ambientColor);
  // A contrast that is there but unreadable is taken for 0, and only a missing one for the absent
  // value.
  reader.Read(kContrast.name, lighting.contrast, reader.Has(kContrast.name) ? 0.0 : kContrast.absent);
  ReadLightColor(reader, kDiffuseColor, lighting.diffuseColor);
  reader.Read(kShininess, lighting.shininess);
  ReadLightColor(reader, kSpecularColor, lighting.specularColor);
  reader.Read(kSpecularExponent, lighting.specularExponent);
  reader.Read(kTransparency, lighting.transparency);
  ReadLightColor(reader, kTransparencyColor, lighting.transparencyColor);
  reader.Read(kRefraction, lighting.refraction);
  reader.Read(kReflectivity, lighting.reflectivity);
  reader.ReadFileName(kReflectionImage.name, properties_, lighting.reflectionImage);
  // This uses a reader of its own, so a failure there leaves the status here alone and the mode at
  // 0. It must come before the test below.
  if (reader.IsGood()) GetReflectionMode(lighting.reflectionMode);
  if (lighting.reflectionMode == kNonLinearReflection) {
    reader.Read(kNonLinearLength, lighting.nonLinearLength);
    reader.Read(kNonLinearHeight, lighting.nonLinearHeight);
  }
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetPreviewType(std::int32_t& type) const {
  return ReadRenderingCode(object_, rendering::kPreviewType, rendering::kAdaptivePreview, type);
}

CKv_ERROR CKvRenderingMaterial::GetPreviewSize(double& size) const {
  AttributeReader reader(object_, kLenient);
  // Set before the read, so that GetImageTexture can use the size without looking at the status.
  size = rendering::kPreviewSize.absent;
  reader.Read(rendering::kPreviewSize, size);
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetAdaptativCoeff(std::int32_t& coefficient) const {
  coefficient = 0;
  std::int32_t preview = 0;
  // Other failures still leave a usable preview type, so only a missing object ends the question
  // here.
  if (GetPreviewType(preview) == CKV_OBJECT_MISSING) return CKV_OBJECT_MISSING;
  if (preview != rendering::kAdaptivePreview) return CKV_NOTHING;
  AttributeReader reader(object_, kLenient);
  if (const CKvSpecVal* value = reader.Require(rendering::kAdaptativCoeff.name, SpecValueKind::kInt)) {
    coefficient = CKvSpecVal::GetInt(value, 0);
  }
  return reader.Status();
}

CKv_ERROR CKvRenderingMaterial::GetReflectionMode(std::int32_t& mode) const {
  std::int32_t code = 0;
  const CKv_ERROR status =
      ReadRenderingCode(object_, rendering::kReflectionMode, rendering::kNonLinearReflection, code);
  // On another failure the caller's value stays, which GetLighting relies on.
  if (status == CKV_DONE || status == CKV_ATTRIBUTE_MISSING) mode = code;
  return status;
}

CKv_ERROR CKvRenderingMaterial::GetShader(std::unique_ptr<CKvRmaShader>& shader) const {
  return norvlumo::NewListedShader(object_, "Shader", properties_, shader);
}
