/*
 * Decides which host materials a release can take, and makes the copy that a document keeps. A
 * null material fails both casts, and so do refused ones their tests, which leaves the result
 * null.
 */
#include "norvlumo/session/accepted_material.h"

namespace norvlumo {

bool IsAnalysisAccepted(const KvWMaterial& material, Release release, Release firstWithAllKinds) {
  if (material.analysis == nullptr) return true;  // written as an isotropic one
  const int kind = material.analysis->analysisKind;
  constexpr int kIsotropic = 0, kOrthotropicInPlane = 1, kAnisotropic = 5;
  // Each limit includes the kinds below it. With the default of R14, kind 1 is refused at R10 and
  // accepted from R11 on, while kind 3 is refused at R13 and accepted from R14 on.
  const int last = release >= firstWithAllKinds ? kAnisotropic
                   : release >= kR11            ? kOrthotropicInPlane
                                                : kIsotropic;
  return kind >= 0 && kind <= last;
}

bool IsAnalysisRefused(const KvWMaterialGeneric* material, Release release) {
  const auto* full = dynamic_cast<const KvWMaterial*>(material);
  return full != nullptr && !IsAnalysisAccepted(*full, release);
}

std::unique_ptr<KvWMaterialGeneric> AcceptMaterial(const KvWMaterialGeneric* material, Release release) {
  std::unique_ptr<KvWMaterialGeneric> copy;
  if (const auto* full = dynamic_cast<const KvWMaterial*>(material)) {
    if (IsAnalysisAccepted(*full, release)) copy = std::make_unique<KvWMaterial>();
  } else if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(material)) {
    if (link->GetReferenceMaterialID() >= 0) copy = std::make_unique<KvWMaterialAsLink>();
  }
  CopyMaterialGeneric(material, copy.get());
  return copy;
}

}  // namespace norvlumo
