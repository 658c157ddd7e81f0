// How a material looks: lighting, and at most one texture and one shader.
#pragma once

#include "norvlumo/api/values/shaders.h"
#include "norvlumo/api/values/textures.h"

struct NORVLUMO_API KvWLighting {
  double ambientCoefficient = 1.0;
  KvWColor ambientColor = norvlumo::kWhite;
  double diffuseCoefficient = 1.0;
  KvWColor diffuseColor = norvlumo::kWhite;
  double specularCoefficient = 0.0;
  KvWColor specularColor = norvlumo::kWhite;
  double roughness = 0.0;
  double transparencyCoefficient = 0.0;
  KvWColor transparencyColor = norvlumo::kWhite;
  double refraction = 1.0;
  double reflectivity = 0.0;

  // Replaces what a material cannot hold: coefficients outside 0 to 1, refractions outside 1 to 3, and
  // colours above 255.
  void BringIntoRange();
};

namespace norvlumo {
struct RenderingFields {
  KvWTexture* texture = nullptr;  // made by SetTexture
  KvWShader* shader = nullptr;    // made by SetShader
  KvWLighting lighting;
  double previewSize = 100.0;  // how many millimetres an image of scale 1 covers on a part

  void ForEachOwned(auto own) {
    own(texture);
    own(shader);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWRendering : norvlumo::OwningValue<norvlumo::RenderingFields> {
  // Takes a copy of the texture. 0, also for a type outside 1 to 6, which is not taken; -1 for null;
  // -5002 for an image without a path.
  int SetTexture(const KvWTexture* hostTexture);

  // Makes a shader of the given kind: its defaults, with the parameters of hostShader laid over them. 0; -1
  // for null; -6103 for a parameter without index or value type.
  int SetShader(KvWShaderType type, KvWShader* hostShader);
};
