#include "norvlumo/session/accepted_material.h"

#include "norvlumo/format/by_release.h"

namespace norvlumo {
namespace {

// Isotropic is kind 0, orthotropic in a plane 1, anisotropic the last.
constexpr ByRelease<int> kLastAnalysisKind{{0, 0}, {1, 1}, {4, 5}};

}  // namespace

bool IsAnalysisAccepted(const KvWMaterial& material, int releaseIndex) {
  if (material.analysis == nullptr) return true;  // written as an isotropic one
  const int kind = material.analysis->analysisKind;
  return kind >= 0 && kind <= kLastAnalysisKind[releaseIndex];
}

std::unique_ptr<KvWMaterialGeneric> AcceptMaterial(const KvWMaterialGeneric* material, int releaseIndex) {
  std::unique_ptr<KvWMaterialGeneric> copy;
  if (const auto* full = dynamic_cast<const KvWMaterial*>(material)) {
    if (IsAnalysisAccepted(*full, releaseIndex)) copy = std::make_unique<KvWMaterial>();
  } else if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(material)) {
    if (link->GetReferenceMaterialID() >= 0) copy = std::make_unique<KvWMaterialAsLink>();
  }
  CopyMaterialGeneric(material, copy.get());
  return copy;
}

}  // namespace norvlumo
