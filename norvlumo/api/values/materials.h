// Materials: a full one, or a link to one in the linked material document.
#pragma once

#include "norvlumo/api/values/analysis.h"
#include "norvlumo/api/values/rendering.h"

// 0 gives way to the material of the part, set or body that holds the bearer, 2 holds against it.
enum KvWMaterialInheritanceMode : int {};

struct NORVLUMO_API KvWMaterialGeneric {
  KvWMaterialGeneric() = default;
  KvWMaterialGeneric(const KvWMaterialGeneric&) = default;
  KvWMaterialGeneric& operator=(const KvWMaterialGeneric&) = default;
  virtual ~KvWMaterialGeneric() = default;

  enum Type { kFull = 1, kLink = 2 };
  virtual int GetType() const = 0;
};

// A copy of the same class; null when it is none of the library's, nor derived from one.
NORVLUMO_API KvWMaterialGeneric* Clone(const KvWMaterialGeneric& material);

namespace norvlumo {
struct MaterialFields : KvWMaterialGeneric {
  KvWMaterialInheritanceMode inheritanceMode{};
  KvWAnalysis* analysis = nullptr;  // null: isotropic, all zero
  KvWRendering rendering;
  char* name = nullptr;  // null: "New Material"

  int GetType() const override { return kFull; }
  void ForEachOwned(auto own) {
    own(analysis);
    own(name);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWMaterial : norvlumo::OwningValue<norvlumo::MaterialFields> {};

struct NORVLUMO_API KvWMaterialAsLink : KvWMaterialGeneric {
  KvWMaterialInheritanceMode inheritanceMode{};
  int referenceMaterialId = -1;  // what AddMaterialToLinkedFile returned

  int GetType() const override { return kLink; }
  int SetInheritanceMode(KvWMaterialInheritanceMode mode);
  int SetReferenceMaterialID(int id);  // -6106 for a negative id
  KvWMaterialInheritanceMode GetInheritanceMode() const { return inheritanceMode; }
  int GetReferenceMaterialID() const { return referenceMaterialId; }
};

// What the library keeps of a host's material: its values within their ranges, and a name and an analysis
// where these are null. The target is of the same class as the source; anything else is left alone.
NORVLUMO_API void CopyMaterialGeneric(const KvWMaterialGeneric* source, KvWMaterialGeneric* target);
