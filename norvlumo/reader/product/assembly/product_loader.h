// One product document of an assembly: the blocks of its containers, and what ties the objects of other
// containers to those of the product. It is loaded once, however many instances it has.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/part/named_view.h"
#include "norvlumo/reader/product/assembly/instance_attributes.h"
#include "norvlumo/reader/product/assembly/representations.h"

class CKvSWKCont;

namespace norvlumo::assembly {

class LinkedDocuments;

struct OpenSettings {
  LoadOptionsStruct options;
  bool structureOnly = false;  // linked products stay unread, and all containers that a tree does without
  bool recordOffsets = false;  // of the product container of the file that is opened
};

}  // namespace norvlumo::assembly

class CKvProdApp final : public DocumentContents, public CKvObject {
public:
  using Object = CKvSpecObject;
  using Objects = norvlumo::assembly::Objects;

  CKvProdApp(norvlumo::assembly::LinkedDocuments& documents, const char* path, bool isTopLevel);
  ~CKvProdApp() override;

  // False for a document without links or product container that can be read. A failure of another container
  // only becomes the record's error.
  bool ReadContainers();
  // With any options.
  static bool ReadsFeatureContainer(std::string_view name);

  norvlumo::assembly::LinkedDocuments& GetDocuments() const { return documents_; }
  const norvlumo::assembly::FilePath& GetPath() const { return path_; }
  bool IsTopLevel() const { return isTopLevel_; }
  std::string GetReleaseText() const;
  std::span<const std::uint8_t> GetPreview() const { return preview_; }
  std::span<const CKvNamedView> GetNamedViews() const { return namedViews_; }
  const CKvSWKCont* GetManikins() const { return manikins_.get(); }

  // Null for a container that is not loaded.
  CKvSpecBlock* GetBlock(ContainerSlot slot) const { return GetContainers().Get(slot); }
  std::optional<KvIdentifier> GetIdentifier(ContainerSlot slot) const;
  const Object* FindRoot() const { return CKvSpecBlock::GetProductRoot(GetBlock(ContainerSlot::kProduct)); }
  const Object* FindObject(std::int32_t id) const;

  // Of an object of the product container. Each is worked out once.
  const norvlumo::assembly::InstanceAttributes& AttributesOf(const Object& object);
  const norvlumo::assembly::Representations& RepresentationsOf(const Object& product);
  const Objects& CollectParameters(const Object& product);
  const Objects& CollectDesignTables(const Object& product);

  // By the id of such an object. The material is the id of its extension in the material container.
  std::optional<std::int32_t> FindMaterialIndex(std::int32_t id) const;
  const Object* FindWeldExtension(std::int32_t id) const;
  // Names that are there already keep their values.
  void ReadInstanceExtensions(std::int32_t id,
                              std::map<std::string_view, ExtensionAttributeStruct>& into) const;

private:
  struct Container;
  struct Extension {
    ExtensionAttributeStruct::Discipline discipline;
    const Object* feature;
  };

  static std::span<const Container> Containers();
  bool ReadLinks();
  void ReadFeatureContainer(const Container& row);
  const ContainerEntry* ChooseContainer(const Container& row, bool& isCertain) const;
  void ReadOtherContainers();

  void ReadMaterialBlock();
  void ReadExtensionBlocks();
  void LoadWeldExtensions();
  bool HasMaterial(const Object* positionedMaterial) const;
  Objects FindDesignTables(const Object& product);

  norvlumo::assembly::LinkedDocuments& documents_;
  norvlumo::assembly::FilePath path_;
  bool isTopLevel_;
  LinkSearchContext search_;
  std::vector<std::uint8_t> preview_;
  std::map<ContainerSlot, KvIdentifier> identifiers_;
  std::vector<CKvNamedView> namedViews_;  // the cameras by their numbers
  std::unique_ptr<CKvSWKCont> manikins_;

  std::map<std::int32_t, std::int32_t> materials_;
  std::multimap<std::int32_t, Extension> extensions_;
  std::map<std::int32_t, const Object*> welds_;
  std::optional<std::multimap<const Object*, const Object*>> relationSets_;  // by their father

  std::unordered_map<const Object*, norvlumo::assembly::InstanceAttributes> attributes_;
  std::unordered_map<const Object*, norvlumo::assembly::Representations> representations_;
  std::unordered_map<const Object*, Objects> parameters_;
  std::unordered_map<const Object*, Objects> designTables_;
};
