// A material document: families of materials. What it hands out is the caller's, and lives no longer than it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/materials/material_feature.h"

// Questions give CKV_NOTHING where a list is missing, and null with this code for an index outside it.
inline constexpr auto kKvIndexOutsideList = static_cast<CKv_ERROR>(3);

class NORVLUMO_API CKvMaterialFamily : public CKvObject {
public:
  CKvMaterialFamily(const DocumentContents& document, const CKvSpecObject* family)
      : document_(document), family_(family) {}

  std::string GetLabel() const;
  CKv_ERROR GetMaterialCount(std::uint32_t& count) const;
  CKv_ERROR GetMaterial(std::uint32_t index, CKvMaterialFeature*& material) const;

private:
  const DocumentContents& document_;
  const CKvSpecObject* family_;
};

class NORVLUMO_API CKvMaterialDocument : public CKvObject {
public:
  // A file that cannot be read gives a document without families.
  explicit CKvMaterialDocument(std::string_view path);

  CKv_ERROR GetFamilyCount(std::uint32_t& count) const;
  CKv_ERROR GetFamily(std::uint32_t index, CKvMaterialFamily*& family) const;
  // By the id that links name. CKV_OBJECT_MISSING for one that is no material's.
  CKv_ERROR GetMaterial(std::int32_t id, CKvMaterialFeature*& material) const;

private:
  WholeDocument contents_;
  const CKvSpecBlock* block_;
  const CKvSpecObject* library_ = nullptr;
};
