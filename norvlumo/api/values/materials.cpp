#include "norvlumo/api/values/materials.h"

int KvWMaterialAsLink::SetInheritanceMode(KvWMaterialInheritanceMode mode) {
  inheritanceMode = mode;
  return 0;
}

int KvWMaterialAsLink::SetReferenceMaterialID(int id) {
  if (id < 0) return -6106;
  referenceMaterialId = id;
  return 0;
}
