// Reads and owns the materials and images of a scene graph. Shared ones are stored once, under an id.
#pragma once

#include <cstdint>
#include <deque>
#include <map>

#include "norvlumo/reader/cgr/cgr_stream.h"
#include "norvlumo/reader/cgr/model/material.h"

namespace norvlumo {

class MaterialRegistry {
public:
  // Null for an id that is an image's.
  const CKvMaterialInheritance* ReadMaterialReference(CKvCgrStream& stream, Release release);
  // Registers its image.
  CKvMaterialInheritance ReadMaterial(CKvCgrStream& stream, Release release);

private:
  struct Shared {
    const CKvMaterialInheritance* material = nullptr;
    const CKvTexturePixelImage* image = nullptr;
  };

  const CKvTexturePixelImage* ReadTexture(CKvCgrStream& stream, Release release);
  static CKvTexturePixelImage ReadImage(CKvCgrStream& stream, Release release);

  std::deque<CKvMaterialInheritance> materials_;
  std::deque<CKvTexturePixelImage> images_;
  std::map<std::int32_t, Shared> shared_;
};

}  // namespace norvlumo
