/*
 * Finds a body's material and transparency by following its chain of nodes from repChain to the
 * null next.
 */
#include "norvlumo/reader/cgr/model/plain_body.h"

#include "norvlumo/reader/cgr/model/material.h"

namespace norvlumo {

const CKvMaterialInheritance* CKvCgrBodyInside::GetMaterial() const {
  if (bodyKind == kOpenBody || !repChain) return nullptr;
  const CKvMaterialInheritance* found = nullptr;
  for (const CKvCgrRep* rep = &*repChain; rep != nullptr; rep = rep->next) {
    // A node without a material counts as mode 0 and leaves the candidate alone: modes 1, 0, 1
    // give the third node's material.
    const std::int32_t mode = rep->material == nullptr ? 0 : rep->material->GetInheritanceMode();
    if (mode == 2) return rep->material;
    if (mode == 1) found = rep->material;
  }
  return found;
}

bool CKvCgrBodyInside::GetTransparency(std::uint32_t& transparency) const {
  const CKvCgrRep* giver = nullptr;
  for (const CKvCgrRep* rep = repChain ? &*repChain : nullptr; rep != nullptr; rep = rep->next) {
    if ((rep->flags & kGivesTransparency) != 0) giver = rep;
  }
  // The output is written in both cases, 0 with a false answer.
  transparency = giver == nullptr ? 0 : giver->attribute.GetTransparency();
  return giver != nullptr;
}

}  // namespace norvlumo
