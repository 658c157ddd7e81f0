// Materials of a CGR and their texture images. The options are handed out by their place in the record; the
// reader gives them no meaning. Both stay with the document.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "norvlumo/reader/cgr/model/cgr_geometry.h"

namespace norvlumo {
class MaterialRegistry;
}

class NORVLUMO_API CKvTexturePixelImage : public CKvObject {
public:
  // 0 grey, 1 grey and alpha, 2 red, green and blue, 3 these and alpha.
  std::int32_t GetFormat() const { return format_; }
  // Bytes of a pixel; 0 for an unknown format.
  std::int32_t GetComponentCount() const { return format_ >= 0 && format_ <= 3 ? format_ + 1 : 0; }
  // In pixels, as stored. Answers y.
  std::uint32_t GetSize(std::uint32_t& x, std::uint32_t& y) const;
  float GetXPixelSize() const { return xPixelSize_; }
  float GetYPixelSize() const { return yPixelSize_; }
  // Rows of x pixels, the lowest first: pixel (i, j) begins at (j * x + i) * components. A damaged file may
  // hold fewer than its size says.
  std::span<const std::uint8_t> GetPixels() const { return pixels_; }
  // Grey is component 0 and alpha component 3; those that the format lacks stay. False for a pixel that the
  // image does not hold.
  bool GetPixel(std::int32_t i, std::int32_t j, std::array<std::uint32_t, 4>& components) const;
  const std::string& GetPathName() const { return pathName_; }

private:
  friend class norvlumo::MaterialRegistry;

  std::int32_t xSize_ = -1;
  std::int32_t ySize_ = -1;
  std::int32_t format_ = 4;
  float xPixelSize_ = 0;
  float yPixelSize_ = 0;
  std::span<const std::uint8_t> pixels_;  // in the document's bytes
  std::string pathName_;
};
using CKvPixelImage = CKvTexturePixelImage;

// From afar it has the diffuse colour times its coefficient, and times the mean of its image where that has
// no alpha. An image with alpha is a reflection, which leaves the colour.
class NORVLUMO_API CKvMaterialInheritance : public CKvObject {
public:
  // Red, green and blue, from 0 to 1 each.
  const float* GetColor1() const { return &lighting_[0]; }   // ambient
  const float* GetColor2() const { return &lighting_[3]; }   // diffuse
  const float* GetColor3() const { return &lighting_[6]; }   // specular
  const float* GetColor4() const { return color4_.data(); }  // blend
  // The specular exponent: in a part 1 less the cube root of the material's specularExponent.
  float GetCoefficient1() const { return lighting_[9]; }
  float GetCoefficient2() const { return lighting_[10]; }  // ambient
  float GetCoefficient3() const { return lighting_[11]; }  // diffuse
  float GetCoefficient4() const { return lighting_[12]; }  // specular
  float GetCoefficient5() const { return lighting_[13]; }  // transparency, up to 1
  float GetCoefficient6() const { return lighting_[14]; }  // reflectivity

  // False and null for a material without an image. One without alpha is laid by
  // CKvBodyTess::GetTextureCoordinates: u runs along its rows, v from the first row to the last, and both
  // repeat after 1.
  bool GetTexture(const CKvTexturePixelImage*& texture) const { return (texture = texture_) != nullptr; }
  // Planes of four floats each. They map no texture.
  const float* GetPlaneS() const { return &planes_[0]; }
  const float* GetPlaneT() const { return &planes_[4]; }
  const float* GetPlaneR() const { return &planes_[8]; }
  const float* GetPlaneQ() const { return &planes_[12]; }
  std::int32_t GetOption1() const { return options_[0]; }
  std::int32_t GetOption2() const { return options_[1]; }
  std::int32_t GetOption4() const { return options_[3]; }
  std::int32_t GetOption5() const { return options_[4]; }
  std::int32_t GetOption6() const { return options_[5]; }

  // 0: applies to nothing. 1: gives way to a material above. From 2: holds against one.
  std::int32_t GetInheritanceMode() const { return inheritanceMode_; }

private:
  friend class norvlumo::MaterialRegistry;

  std::array<float, 15> lighting_{};
  const CKvTexturePixelImage* texture_ = nullptr;
  std::array<std::int8_t, 7> options_{};
  CgrVector color4_{};
  std::array<float, 16> planes_{};
  std::int32_t inheritanceMode_ = 0;
};
