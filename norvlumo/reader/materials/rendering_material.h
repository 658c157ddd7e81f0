// How a material looks: its lighting, preview, texture and shader.
#pragma once

#include <memory>
#include <string>

#include "norvlumo/reader/materials/material_side.h"
#include "norvlumo/reader/materials/rma_shader.h"
#include "norvlumo/reader/materials/rma_textures.h"

// Luminosity, contrast and shininess are the coefficients of the colours that follow them: steel is white
// times a contrast of 0.4.
struct CKvRmaLighting {
  double luminosity = 0.0;
  KvMaterialColor ambientColor{};
  double contrast = 0.0;
  KvMaterialColor diffuseColor{};
  double shininess = 0.0;
  KvMaterialColor specularColor{};
  double specularExponent = 0.0;
  double transparency = 0.0;
  KvMaterialColor transparencyColor{};
  double refraction = 1.0;
  double reflectivity = 0.0;
  std::string reflectionImage;
  std::int32_t reflectionMode = 0;
  double nonLinearLength = 0.0;  // these two in reflection mode 4
  double nonLinearHeight = 0.0;
};

class NORVLUMO_API CKvRenderingMaterial : public norvlumo::MaterialSideOf<CKvMaterial::kRendering> {
public:
  enum TextureKind : std::int32_t {
    kNone,
    kImage,
    kMarble,
    kVein,
    kAlternateVein,
    kRock,
    kChess,
    kOther,
    kISL
  };

  using MaterialSideOf::MaterialSideOf;

  CKv_ERROR GetLighting(CKvRmaLighting& lighting) const;
  CKv_ERROR GetPreviewType(std::int32_t& type) const;  // 0 to 5
  CKv_ERROR GetPreviewSize(double& size) const;
  CKv_ERROR GetAdaptativCoeff(std::int32_t& coefficient) const;  // of preview type 5, else CKV_NOTHING
  CKv_ERROR GetReflectionMode(std::int32_t& mode) const;         // 0 to 4
  // A material without one answers CKV_ATTRIBUTE_MISSING or CKV_VALUE_MISSING.
  CKv_ERROR GetShader(std::unique_ptr<CKvRmaShader>& shader) const;

  // A TextureKind. A question for another kind than this gives CKV_NOTHING.
  CKv_ERROR GetTextureType(std::int32_t& kind) const;
  CKv_ERROR GetImageTexture(CKvRmaImageTexture& texture) const;
  CKv_ERROR GetMarbleTexture(CKvRmaMarbleTexture& texture) const;
  CKv_ERROR GetVeinTexture(CKvRmaVeinTexture& texture) const;
  CKv_ERROR GetAlternateVeinTexture(CKvRmaAlternateVeinTexture& texture) const;
  CKv_ERROR GetRockTexture(CKvRmaRockTexture& texture) const;
  CKv_ERROR GetChessTexture(CKvRmaChessTexture& texture) const;

  // An ISL texture is a program with named colours, reals and texts. An empty list gives CKV_VALUE_MISSING,
  // and so does the value of an index outside it; its name gives CKV_NOTHING.
  CKv_ERROR GetISLFile(std::string& file) const;
  CKv_ERROR GetISLColorCount(std::int32_t& count) const;
  CKv_ERROR GetISLColorName(std::int32_t index, std::string& name) const;
  CKv_ERROR GetISLColorValue(std::int32_t index, KvMaterialColor& color, double& intensity) const;
  CKv_ERROR GetISLFloatCount(std::int32_t& count) const;
  CKv_ERROR GetISLFloatName(std::int32_t index, std::string& name) const;
  CKv_ERROR GetISLFloatValue(std::int32_t index, double& value) const;
  CKv_ERROR GetISLStringCount(std::int32_t& count) const;
  CKv_ERROR GetISLStringName(std::int32_t index, std::string& name) const;
  CKv_ERROR GetISLStringValue(std::int32_t index, std::string& value) const;

private:
  CKv_ERROR CheckTexture(TextureKind wanted) const;
  // The object, if it has an ISL texture.
  const CKvSpecObject* ISLObject() const { return CheckTexture(kISL) == CKV_DONE ? object_ : nullptr; }
};
