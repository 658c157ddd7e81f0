// What a document keeps of a host's material.
#pragma once

#include <memory>

#include "norvlumo/api/values/materials.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// That of a body or a display: hosts may set it by hand instead of through SetMaterial.
template <typename Properties>
const KvWMaterialGeneric* MaterialOf(const Properties& properties) {
  return properties.GetMaterial() != nullptr ? properties.GetMaterial() : properties.hostMaterial;
}

// What KvWMaterialGeneric::GetType gives.
inline constexpr int kFullMaterial = 1, kMaterialLink = 2;

inline constexpr Release kFirstShaderRelease = kR19;
inline constexpr Release kFirstMaterialLinkRelease = kR19;

// Older releases take such a material without its shader.
inline bool LosesShader(const KvWMaterial& material, Release release) {
  const KvWShader* shader = material.rendering.shader;
  return shader != nullptr && shader->shaderType != 0 && release < kFirstShaderRelease;
}

// Tells whether a release knows the kind of the material's analysis. For lines all kinds came a release
// earlier.
bool IsAnalysisAccepted(const KvWMaterial& material, Release release, Release firstWithAllKinds = kR14);

// Tells whether it is a full material whose analysis the release does not know.
bool IsAnalysisRefused(const KvWMaterialGeneric* material, Release release);

// The library's own copy of a material. Null for none, for one that the release does not know, and for a link
// without an id; the body or part then goes without. The shader stays; records of older releases omit it.
std::unique_ptr<KvWMaterialGeneric> AcceptMaterial(const KvWMaterialGeneric* material, Release release);

}  // namespace norvlumo
