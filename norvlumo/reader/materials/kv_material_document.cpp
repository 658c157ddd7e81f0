/*
 * Opens a material document and answers for the families and materials that its material container
 * lists. The constructor loads the containers, puts the parsed block into contents_ and remembers
 * the first library object. Questions about families start from that object and those about
 * materials from a family's own list, while a material asked for by id is looked up straight in
 * the block. Both lists go through the same two helpers, so they share their status codes.
 */
#include "norvlumo/reader/materials/kv_material_document.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/open_documents.h"
#include "norvlumo/reader/core/spec/spec_block.h"

namespace {

constexpr std::string_view kMaterialContainerName = "CATMaterialCont";
constexpr SpecType kMaterialLibraryType{norvlumo::catalogs::kMaterial, "LibraryFeature"};
constexpr SpecType kMaterialFeatureType{norvlumo::catalogs::kMaterial, "MaterialFeature"};

CKv_ERROR CountListed(const CKvSpecObject* owner, const char* list, std::uint32_t& count) {
  const CKvSpecVal* value = CKvSpecObject::FindValue(owner, list);
  // A value of another kind counts as no list, and count then keeps what the caller had in it.
  if (CKvSpecVal::GetValueKind(value) != SpecValueKind::kObject) return CKV_NOTHING;
  count = static_cast<std::uint32_t>(CKvSpecVal::GetValueCount(value));
  return CKV_DONE;
}

CKv_ERROR FindListed(const CKvSpecObject* owner, const char* list, std::uint32_t index,
                     const CKvSpecObject*& listed) {
  std::uint32_t count = 0;
  if (CountListed(owner, list, count) != CKV_DONE) return CKV_NOTHING;
  // The bound must be tested before the subscript below, which takes the index as it is. With 3
  // entries, 0 to 2 pass and 3 gives the out-of-range code.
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

CKv_ERROR CKvMaterialFamily::GetMaterial(std::uint32_t index,
                                         std::unique_ptr<CKvMaterialFeature>& material) const {
  const CKvSpecObject* listed = nullptr;
  const CKv_ERROR status = FindListed(family_, "MaterialList", index, listed);
  material.reset();
  if (status == CKV_DONE) {
    // The listed object is the material itself, hence the direct id, which is looked up in the
    // family's own block.
    material = std::make_unique<CKvMaterialFeature>(&document_, CKvSpecObject::GetSignedId(listed),
                                                    CKvSpecObject::GetBlock(family_), true);
  }
  return status;
}

CKvMaterialDocument::CKvMaterialDocument(std::string_view path, DocumentKind kind) {
  const ReaderError error = LoadContainers(path, kind);
  if (error != ReaderError::kNone) SetContainerError(error, contents_.GetRecord());
  // The search ends at the first library object; a second one in the block would go unnoticed.
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(Block()) && library_ == nullptr; ++i) {
    const CKvSpecObject* object = CKvSpecBlock::GetObject(Block(), i);
    if (CKvSpecObject::IsOfType(object, kMaterialLibraryType)) library_ = object;
  }
}

// The body runs before the members are destroyed, so contents_ is still whole while ForgetDocument
// has the document.
CKvMaterialDocument::~CKvMaterialDocument() { ForgetDocument(*this); }

ReaderError CKvMaterialDocument::LoadContainers(std::string_view path, DocumentKind kind) {
  V5ContainerStruct& record = contents_.GetRecord();
  // Held in a local until the function returns, so it outlasts the reads of the document and of
  // the container data below.
  const auto keptOpen = OpenContainerFile(path, {}, record);
  if (!keptOpen) return ReaderError::kOpenContainerFile;
  const DocumentProbe probe = ProbeDocument(record);
  // Only kProbe leaves the kind to the probe; another kind from the caller is recorded as given.
  // GetMaterialContainerId later goes by what is recorded here.
  record.kind = kind == DocumentKind::kProbe ? static_cast<DocumentKind>(probe.result) : kind;
  record.release = norvlumo::Release{probe.release};
  record.options.loadMaterials = 1;
  if (!ReadV5Document(record, contents_, LoadMode::kPropertiesOnly)) return ReaderError::kMaterialDocument;
  contents_.GetDocProp();  // damaged links are an error, but leave the materials

  const ContainerEntry* container = FindContainer();
  // A file without a material container is no error: library_ just stays null.
  if (container == nullptr) return ReaderError::kNone;
  // Data that the directory keeps is parsed where it lies: it is nearly all of the file.
  const bool isInDirectory = container->dataStream < 0;
  // Directory data gets an empty vector here, so that a missing stream below can only mean a
  // failed read.
  const auto stream = isInDirectory ? std::vector<std::uint8_t>() : ReadContainerData(*container, record);
  auto block = std::make_unique<CKvSpecBlock>(record, &contents_, false);
  if (!stream || ParseContainer(container->name, isInDirectory ? container->contents : *stream, *block,
                                contents_) != CKvSpecBlock::ParseResult::kParsed) {
    return ReaderError::kProductMaterials;  // the same code as in a product
  }
  // The block is handed over only once it is parsed; after a failed parse it is dropped and the
  // slot is not set. Block() reads this same slot.
  contents_.GetContainers().Set(ContainerSlot::kMaterial, std::move(block));
  return ReaderError::kNone;
}

// The result points into the record's vector and holds only while that vector is unchanged.
const ContainerEntry* CKvMaterialDocument::FindContainer() const {
  const std::vector<ContainerEntry>& containers = contents_.GetRecord().containers;
  const auto found = std::ranges::find(containers, kMaterialContainerName, &ContainerEntry::name);
  return found == containers.end() ? nullptr : &*found;
}

CKv_ERROR CKvMaterialDocument::GetMaterialContainerId(std::array<std::uint8_t, 16>& identifier) const {
  identifier = {};
  const V5ContainerStruct& record = contents_.GetRecord();
  const ContainerEntry* container = FindContainer();
  // The container alone is not enough: the recorded kind must be that of a material document too.
  if (record.kind != DocumentKind::kMaterial || container == nullptr) return CKV_NOTHING;
  const auto stored = ReadContainerIdentifier(*container, record);
  if (stored) identifier = *stored;
  return stored ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvMaterialDocument::GetFamilyCount(std::uint32_t& count) const {
  return CountListed(library_, "FamilyList", count);
}

CKv_ERROR CKvMaterialDocument::GetFamily(std::uint32_t index,
                                         std::unique_ptr<CKvMaterialFamily>& family) const {
  const CKvSpecObject* listed = nullptr;
  const CKv_ERROR status = FindListed(library_, "FamilyList", index, listed);
  family = status != CKV_DONE ? nullptr : std::make_unique<CKvMaterialFamily>(contents_, listed);
  return status;
}

CKv_ERROR CKvMaterialDocument::GetMaterial(std::int32_t id,
                                           std::unique_ptr<CKvMaterialFeature>& material) const {
  material.reset();
  // The lookup can find features of other types, so the type is tested before the id is taken for
  // a material's.
  if (!CKvSpecObject::IsOfType(CKvSpecBlock::FindFeature(Block(), static_cast<std::uint32_t>(id)),
                               kMaterialFeatureType))
    return CKV_OBJECT_MISSING;
  material = std::make_unique<CKvMaterialFeature>(&contents_, id, Block(), true);
  return CKV_DONE;
}
