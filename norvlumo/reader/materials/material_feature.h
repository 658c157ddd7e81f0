// A material as it is applied to a part, a body or a product, or as a material document lists it.
//
// An applied one is reached from the feature that stands for its bearer in the material container:
//   bearer -"ListOfExtensions"-> extension -"PositionedMaterialLink"-> link -"MaterialLink"-> material
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/materials/kv_material.h"

class CKvAnalysisMaterial;
class CKvCompositeMaterial;
class CKvDrawingMaterial;
class CKvRenderingMaterial;
class CKvSpecObject;
class DocumentContents;

class NORVLUMO_API CKvMaterialFeature : public CKvMaterial {
public:
  CKvMaterialFeature() = default;
  // Of a product. The id of a material that is applied as a link names the material itself.
  CKvMaterialFeature(std::int32_t featureId, const CKvSpecBlock* block, CKvDocProp* properties);
  // A direct id names the material, any other its bearer. The owner may be null.
  CKvMaterialFeature(const DocumentContents* owner, std::int32_t featureId, const CKvSpecBlock* block,
                     bool isDirect);

  CKv_ERROR GetKind(std::int32_t& kind) const override;
  CKv_ERROR GetLabel(std::string& label) const;

  // Of an applied material; one of a material document answers CKV_OBJECT_MISSING.
  // 0 passes to what its bearer holds, 1 passes to nothing, 2 also holds against a material from above.
  CKv_ERROR GetInheritance(std::int32_t& mode) const;
  // Above 0 for a material that stays in its material document, which alone answers for label and sides.
  CKv_ERROR GetAsLink(std::int32_t& asLink) const;
  // That document, by its stored name where no file is found, and the material's id in it; else -1.
  // CKV_FILE_MISSING without a path where another material document has taken its place.
  CKv_ERROR GetMaterialLink(std::string& path, std::int32_t& materialId) const;

  // CKV_DONE comes with null for a side that the material lacks.
  CKv_ERROR GetAnalysisMaterial(std::unique_ptr<CKvAnalysisMaterial>& material) const;
  CKv_ERROR GetCompositeMaterial(std::unique_ptr<CKvCompositeMaterial>& material) const;
  CKv_ERROR GetDrawingMaterial(std::unique_ptr<CKvDrawingMaterial>& material) const;
  CKv_ERROR GetRenderingMaterial(std::unique_ptr<CKvRenderingMaterial>& material) const;
  // The spec object of a side, or null.
  CKv_ERROR FindSide(Kind kind, const CKvSpecObject*& side) const;

private:
  CKv_ERROR FindLink(const CKvSpecObject*& link) const;
  // CKV_DONE can come with null.
  CKv_ERROR FindMaterial(const CKvSpecObject*& material) const;
  template <typename Side>
  CKv_ERROR MakeSide(Kind kind, std::unique_ptr<Side>& material) const;

  std::int32_t featureId_ = 0;
  bool isDirect_ = false;
  const DocumentContents* owner_ = nullptr;
};

namespace norvlumo {

// The link of a bearer's first extension, of whatever type; null without one.
const CKvSpecObject* FindPositionedMaterial(const CKvSpecObject* bearer);

}  // namespace norvlumo
