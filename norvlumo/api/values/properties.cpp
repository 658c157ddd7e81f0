/*
 * Sets and clears the materials of bodies and display properties, with one helper behind both
 * setters that copies the host's material and deletes the earlier copy.
 */
#include "norvlumo/api/values/properties.h"

#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"

namespace {

// Puts the library's copy of a host's material in the place of an earlier one.
int ReplaceMaterial(const KvWMaterialGeneric* source, KvWMaterialGeneric*& material) {
  if (source == nullptr) return -1;
  std::unique_ptr<KvWMaterialGeneric> copy;
  if (source->GetType() == KvWMaterialGeneric::kFull) {
    copy = std::make_unique<KvWMaterial>();
  } else if (source->GetType() == KvWMaterialGeneric::kLink) {
    const auto* link = dynamic_cast<const KvWMaterialAsLink*>(source);
    // The cast also refuses an object whose GetType says link but whose class is another.
    if (link == nullptr || link->GetReferenceMaterialID() < 0) return codes::kBadMaterialLink;
    copy = std::make_unique<KvWMaterialAsLink>();
  }
  CopyMaterialGeneric(source, copy.get());
  // The copy is finished by now, so source may be the very material that is deleted here.
  delete std::exchange(material, copy.release());
  return material != nullptr ? 0 : -1;
}

}  // namespace

int KvWBodyProp::SetMaterial(const KvWMaterialGeneric* newMaterial) {
  return ReplaceMaterial(newMaterial, material);
}

void KvWBodyProp::ClearMaterial() { delete std::exchange(material, nullptr); }

int KvWDisplayProp::SetMaterial(const KvWMaterialGeneric* newMaterial) {
  return ReplaceMaterial(newMaterial, material);
}
