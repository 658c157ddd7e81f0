// What a document keeps of a host's material.
#pragma once

#include <memory>

#include "norvlumo/api/values/materials.h"

namespace norvlumo {

// Tells whether a release knows the kind of the material's analysis. For lines all kinds came a release
// earlier.
bool IsAnalysisAccepted(const KvWMaterial& material, int releaseIndex, int firstWithAllKinds = 4);

// The library's own copy of a material. Null for none, for one that the release does not know, and for a link
// that leads nowhere; the body or part then goes without.
std::unique_ptr<KvWMaterialGeneric> AcceptMaterial(const KvWMaterialGeneric* material, int releaseIndex);

}  // namespace norvlumo
