// How a material looks in the tessellation of a part: its lighting alone, since the images of its textures
// stay in their files.
#pragma once

#include <cstdint>

#include "norvlumo/api/values/materials.h"
#include "norvlumo/api/values/tessellation.h"

namespace norvlumo {

// Of materials that lie around each other the outermost counts, unless others hold: then the innermost of
// these.
enum class MaterialInheritance : std::uint8_t { kGivesWay = 1, kHolds = 2 };

struct MaterialLook {
  KvWCGRMaterial material = {};
  MaterialInheritance inheritance = MaterialInheritance::kGivesWay;
};

MaterialLook LookOf(const KvWLighting& light, KvWMaterialInheritanceMode mode);

}  // namespace norvlumo
