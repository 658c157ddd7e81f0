#include "norvlumo/api/values/materials.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"

namespace {

// An empty name leaves the target's. Control bytes from bell to carriage return become blanks.
void CopyName(const char* source, char*& target) {
  if (source != nullptr && *source == '\0') return;
  char* name = norvlumo::CopyText(source != nullptr ? source : "New Material");
  std::replace_if(
      name, name + std::strlen(name), [](char c) { return c >= 7 && c <= 13; }, ' ');
  norvlumo::ReleaseText(std::exchange(target, name));
}

void CopyFullMaterial(const KvWMaterial& source, KvWMaterial& target) {
  CopyName(source.name, target.name);
  target.inheritanceMode = source.inheritanceMode;

  std::unique_ptr<KvWAnalysis> analysis(source.analysis != nullptr ? Clone(*source.analysis)
                                                                   : new KvWIsotropicMaterial);
  if (analysis != nullptr) delete std::exchange(target.analysis, analysis.release());

  target.rendering = source.rendering;
  target.rendering.lighting.BringIntoRange();
  KvWTexture*& texture = target.rendering.texture;
  if (texture != nullptr && texture->textureType == 0) delete std::exchange(texture, nullptr);
  KvWShader*& shader = target.rendering.shader;
  if (shader != nullptr && shader->shaderType == 0) delete std::exchange(shader, nullptr);
}

}  // namespace

int KvWMaterialAsLink::SetInheritanceMode(KvWMaterialInheritanceMode mode) {
  inheritanceMode = mode;
  return 0;
}

int KvWMaterialAsLink::SetReferenceMaterialID(int id) {
  if (id < 0) return codes::kBadMaterialLink;
  referenceMaterialId = id;
  return 0;
}

void CopyMaterialGeneric(const KvWMaterialGeneric* source, KvWMaterialGeneric* target) {
  if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(source)) {
    if (auto* linkTarget = dynamic_cast<KvWMaterialAsLink*>(target)) {
      linkTarget->SetReferenceMaterialID(link->GetReferenceMaterialID());
      linkTarget->SetInheritanceMode(link->GetInheritanceMode());
    }
  } else if (const auto* material = dynamic_cast<const KvWMaterial*>(source)) {
    if (auto* materialTarget = dynamic_cast<KvWMaterial*>(target))
      CopyFullMaterial(*material, *materialTarget);
  }
}
