// What the sides of a material share: each stands for one object of the material container.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/reader/materials/kv_material.h"

class CKvSpecObject;

using KvMaterialColor = std::array<std::int32_t, 3>;  // red, green and blue, normally 0 to 255

namespace norvlumo {

template <CKvMaterial::Kind kKind>
class MaterialSideOf : public CKvMaterial {
public:
  // Without an object every question is answered with CKV_OBJECT_MISSING.
  explicit MaterialSideOf(const CKvSpecObject* object = nullptr, CKvDocProp* properties = nullptr)
      : CKvMaterial(nullptr, properties), object_(object) {}

  CKv_ERROR GetKind(std::int32_t& kind) const override {
    kind = kKind;
    return CKV_DONE;
  }

protected:
  const CKvSpecObject* object_;
};

}  // namespace norvlumo
