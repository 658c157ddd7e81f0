// Materials, of bodies, features and components, and those of a material document.
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

struct SaidMaterial {
  KvWMaterial material;
  int linkId = 0;  // that of the material document, for a material that stays there

  std::string Label() const { return material.name; }
  // As the call takes it; gives its result.
  template <typename Take>
  int GiveTo(const Take& take) const {
    if (linkId == 0) {
      KvWMaterial copy = material;
      return take(&copy);
    }
    KvWMaterialAsLink link;
    link.SetReferenceMaterialID(linkId);
    link.SetInheritanceMode(material.inheritanceMode);
    return take(&link);
  }
};

// The release is 10 to 32.
KvWMaterial AnyMaterial(Choices& choices, int release);

// As it lies in a material document; null where the reader finds none.
void Compare(StoryTeller& story, const std::string& where, const KvWMaterial& said,
             const CKvMaterialFeature* read);
// As something bears it. Linked ones lead to the document.
void Compare(StoryTeller& story, const std::string& where, const SaidMaterial& said,
             const CKvMaterialFeature* read, const std::string& materialDocument);
// All that a material document holds.
void Compare(StoryTeller& story, const std::string& document, const std::vector<SaidMaterial>& said);

}  // namespace norvlumo::memory
