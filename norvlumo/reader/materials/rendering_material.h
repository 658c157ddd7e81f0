// How a material looks: its lighting, preview and texture.
#pragma once

#include <string>

#include "norvlumo/reader/materials/material_side.h"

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

struct CKvRmaImageTexture {
  std::string fileName;
  std::int32_t repeatU = 0, repeatV = 0, flipU = 0, flipV = 0;
  double scaleU = 0.0, scaleV = 0.0;
  double translationU = 0.0, translationV = 0.0;  // times the preview size and the scale
  double rotation = 0.0;                          // degrees
  double bumpAmplitude = 0.0;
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
  CKv_ERROR GetTextureType(std::int32_t& kind) const;
  CKv_ERROR GetImageTexture(CKvRmaImageTexture& texture) const;  // CKV_NOTHING for another kind
};
