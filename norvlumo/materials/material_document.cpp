#include "norvlumo/materials/material_document.h"

// Material documents cannot be written yet: none is set up.
CCatV5Material::CCatV5Material(std::string_view outputPath, int release, bool /*registered*/) {
  kind = norvlumo::DocumentKind::kMaterial;
  path = outputPath;
  releaseIndex = release;
  setUpStatus = -1;
}

int CCatV5Material::AddMaterial(const KvWMaterial&) { return -1; }

int CCatV5Material::SetMaterialName(int id, std::string_view name) {
  names_.emplace(id, name);
  return 0;
}

const std::string* CCatV5Material::GetMaterialName(int id) const {
  const auto found = names_.find(id);
  return found == names_.end() ? nullptr : &found->second;
}
