#include "norvlumo/reader/manager/kv_material_document.h"

#include "norvlumo/reader/core/spec/spec_block.h"

namespace {

constexpr SpecType kMaterialFeatureType{6, 5};

CKv_ERROR CountListed(const CKvSpecObject* owner, const char* list, std::uint32_t& count) {
  const CKvSpecVal* value = CKvSpecObject::FindValue(owner, list);
  if (CKvSpecVal::GetValueKind(value) != SpecValueKind::kObject) return CKV_NOTHING;
  count = static_cast<std::uint32_t>(CKvSpecVal::GetValueCount(value));
  return CKV_DONE;
}

CKv_ERROR FindListed(const CKvSpecObject* owner, const char* list, std::uint32_t index,
                     const CKvSpecObject*& listed) {
  std::uint32_t count = 0;
  if (CountListed(owner, list, count) != CKV_DONE) return CKV_NOTHING;
  if (index >= count) return kKvIndexOutsideList;
  listed = CKvSpecObject::GetReferencedObjects(owner, list)[index];
  return CKV_DONE;
}

}  // namespace

std::string CKvMaterialFamily::GetLabel() const {
  return CKvSpecObject::FindString(family_, "Label").value_or("");
}

CKv_ERROR CKvMaterialFamily::GetMaterialCount(std::uint32_t& count) const {
  return CountListed(family_, "MaterialList", count);
}

CKv_ERROR CKvMaterialFamily::GetMaterial(std::uint32_t index, CKvMaterialFeature*& material) const {
  const CKvSpecObject* listed = nullptr;
  const CKv_ERROR status = FindListed(family_, "MaterialList", index, listed);
  material = status != CKV_DONE ? nullptr
                                : new CKvMaterialFeature(&document_, CKvSpecObject::GetSignedId(listed),
                                                         CKvSpecObject::GetBlock(family_), true);
  return status;
}

CKvMaterialDocument::CKvMaterialDocument(std::string_view path)
    : contents_(path), block_(contents_.FindBlock("CATMaterialCont")) {
  // Not by its type, whose number is not known for the latest releases.
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block_) && library_ == nullptr; ++i) {
    const CKvSpecObject* object = CKvSpecBlock::GetObject(block_, i);
    if (CKvSpecObject::FindAttribute(object, "FamilyList") != nullptr) library_ = object;
  }
}

CKv_ERROR CKvMaterialDocument::GetFamilyCount(std::uint32_t& count) const {
  return CountListed(library_, "FamilyList", count);
}

CKv_ERROR CKvMaterialDocument::GetFamily(std::uint32_t index, CKvMaterialFamily*& family) const {
  const CKvSpecObject* listed = nullptr;
  const CKv_ERROR status = FindListed(library_, "FamilyList", index, listed);
  family = status != CKV_DONE ? nullptr : new CKvMaterialFamily(contents_, listed);
  return status;
}

CKv_ERROR CKvMaterialDocument::GetMaterial(std::int32_t id, CKvMaterialFeature*& material) const {
  material = nullptr;
  if (!CKvSpecObject::IsOfType(CKvSpecBlock::FindFeature(block_, static_cast<std::uint32_t>(id)),
                               kMaterialFeatureType))
    return CKV_OBJECT_MISSING;
  material = new CKvMaterialFeature(&contents_, id, block_, true);
  return CKV_DONE;
}
