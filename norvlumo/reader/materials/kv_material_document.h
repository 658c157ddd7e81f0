// A material document: families of materials. What it hands out lives no longer than it.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/materials/material_feature.h"

// Questions give CKV_NOTHING where a list is missing, and null with this code for an index outside it.
inline constexpr CKv_ERROR kKvIndexOutsideList = CKV_OUT_OF_RANGE;

class NORVLUMO_API CKvMaterialFamily : public CKvObject {
public:
  CKvMaterialFamily(const DocumentContents& document, const CKvSpecObject* family)
      : document_(document), family_(family) {}

  std::string GetLabel() const;
  CKv_ERROR GetMaterialCount(std::uint32_t& count) const;
  CKv_ERROR GetMaterial(std::uint32_t index, std::unique_ptr<CKvMaterialFeature>& material) const;

private:
  const DocumentContents& document_;
  const CKvSpecObject* family_;
};

class NORVLUMO_API CKvMaterialDocument : public CKvObject {
public:
  // A file that cannot be read gives a document without families, and with an error.
  explicit CKvMaterialDocument(std::string_view path, DocumentKind kind = DocumentKind::kProbe);
  ~CKvMaterialDocument() override;

  ReaderError GetError() const { return contents_.GetRecord().error; }

  CKv_ERROR GetFamilyCount(std::uint32_t& count) const;
  CKv_ERROR GetFamily(std::uint32_t index, std::unique_ptr<CKvMaterialFamily>& family) const;
  // By the id that links name. CKV_OBJECT_MISSING for one that is no material's.
  CKv_ERROR GetMaterial(std::int32_t id, std::unique_ptr<CKvMaterialFeature>& material) const;
  // The identifier by which links name the document. CKV_NOTHING, and zeros, for one of another kind.
  CKv_ERROR GetMaterialContainerId(std::array<std::uint8_t, 16>& identifier) const;

private:
  ReaderError LoadContainers(std::string_view path, DocumentKind kind);
  const ContainerEntry* FindContainer() const;
  const CKvSpecBlock* Block() const { return contents_.GetContainers().Get(ContainerSlot::kMaterial); }

  DocumentContents contents_;
  const CKvSpecObject* library_ = nullptr;
};
