// The base of a material and of its sides for rendering, drawing, analysis and composites. Each lives no
// longer than the document that handed it out.
#pragma once

#include <cstdint>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"

class CKvDocProp;
class CKvSpecBlock;

class NORVLUMO_API CKvMaterial : public CKvObject {
public:
  enum Kind : std::int32_t { kFeature = 0, kRendering = 1, kDrawing = 2, kAnalysis = 3, kComposite = 4 };

  virtual CKv_ERROR GetKind(std::int32_t& kind) const = 0;

protected:
  explicit CKvMaterial(const CKvSpecBlock* block = nullptr, CKvDocProp* properties = nullptr)
      : block_(block), properties_(properties) {}

  const CKvSpecBlock* block_;  // of "CATMaterialCont"
  CKvDocProp* properties_;     // may be null
};
