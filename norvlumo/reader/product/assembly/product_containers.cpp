// Which containers of a product document are read, and when. All others stay unread.
#include <algorithm>

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/product/assembly/linked_documents.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/manikin/manikin_records.h"

using namespace norvlumo::assembly;

// A row of the table that drives ReadContainers. The order of the enumerators matters: a row is
// read when its reach is no greater than that of the document, so kAlways (0) passes for every
// document and kTop (2) only where the document's reach is kTop.
struct CKvProdApp::Container {
  // Always; unless only the structure is read; and then only in the file that is opened.
  enum Reach { kAlways, kFull, kTop };

  std::string_view name;
  ContainerSlot slot;
  CKvSpecStream::Kind kind;
  ReaderError error;
  Reach reach;
  // Null for a row that no option turns off.
  std::int32_t LoadOptionsStruct::*option = nullptr;
};

namespace {

// The product container of the document itself is tied to its "CATCompoundCont".
bool IsCompound(const ContainerEntry& container, const V5ContainerStruct& record) {
  return std::ranges::any_of(GetStreamLinks(container.dataStream, record), [&](std::int32_t entry) {
    const DirectoryItem* name = GetContainerDescriptorItems(entry, record).name;
    const std::string_view text = name == nullptr ? "" : norvlumo::TextOf(name->data);
    // The text is cut at its first NUL; without one, find gives npos and substr keeps it whole.
    return EqualIgnoringCase(text.substr(0, text.find('\0')), "CATCompoundCont");
  });
}

std::optional<KvIdentifier> AnnotationSetContainer(const CKvSpecBlock* ttrs) {
  for (const Object* feature : FeaturesOfType(ttrs, spec_type::kExtension)) {
    const Object* extension = Referenced(feature, "ListOfExtensions");
    // The first extension with this name and attribute settles the answer: if its identifier
    // cannot be read, later features are not tried.
    if (NameOf(extension) != "CATTPSExtension" || !Has(extension, "TPSSets")) continue;
    const Object* set = ObjectWithId(ttrs, RawIdOf(extension, "TPSSets"));
    return ContainerOf(
        CKvByteBuffer::GetBytes(CKvSpecDataBlock::GetSetBuffer(Object::FindDataBlock(set, "SetBloc"))));
  }
  return std::nullopt;
}

std::optional<KvIdentifier> WorkSceneContainer(const CKvSpecBlock* scenes) {
  for (const Object* scene : FeaturesOfType(scenes, spec_type::kWorkScene)) {
    // A scene whose link holds no identifier is passed over, and the next one is tried.
    if (const auto container = ContainerOf(BytesOf(RawLinkOf(scene, "SceneRoot")))) return container;
  }
  return std::nullopt;
}

// One byte is enough to tell. A failed read counts as data, so that the container can still be
// chosen and ReadFeatureContainer then gets to report the failure.
bool HasData(const ContainerEntry& container, const V5ContainerStruct& record) {
  const auto head = ReadContainerData(container, record, 1);
  return !head || !head->empty();
}

}  // namespace

// The product row must come first: ReadContainers looks for the root after each row and gives up
// without one. The kTtrs row must precede kDrawing, and kWorkScenes must precede
// kWorkSceneProducts, because ChooseContainer looks into the earlier block to pick the later
// container.
std::span<const CKvProdApp::Container> CKvProdApp::Containers() {
  using enum Container::Reach;
  using Slot = ContainerSlot;
  using Stream = CKvSpecStream;
  using Error = ReaderError;
  using Option = LoadOptionsStruct;
  // A container that tells which of several to read stands before them.
  // clang-format off
  static constexpr Container kContainers[] = {
      {"CATProdCont",               Slot::kProduct,           Stream::kProductOfWriter,   Error::kProductContainer,        kAlways},
      {"contsectionplane",          Slot::kSections,          Stream::kSections,          Error::kProductSections,         kTop},
      {"CATSimListCont",            Slot::kSimulationLists,   Stream::kSimulationLists,   Error::kProductSimulations,      kTop},
      {"CATTTRSCont",               Slot::kTtrs,              Stream::kTtrs,              Error::kProductTtrs,             kFull, &Option::loadAnnotations},
      {"CATDrwCont",                Slot::kDrawing,           Stream::kDrawing,           Error::kProductAnnotations,      kFull, &Option::loadAnnotations},
      {"CATMaterialCont",           Slot::kMaterial,          Stream::kMaterial,          Error::kProductMaterials,        kFull, &Option::loadMaterials},
      {"CATCameraContainer",        Slot::kCamera,            Stream::kCamera,            Error::kProductCameras,          kTop},
      {"CATAsdWeldCont",            Slot::kWelds,             Stream::kWelds,             Error::kProductWelds,            kFull, &Option::loadConnections},
      {"CATNewSceneContainer",      Slot::kScenes,            Stream::kScenes,            Error::kProductScenes,           kTop,  &Option::loadScenes},
      {"CATWorkSceneContainer",     Slot::kWorkScenes,        Stream::kWorkScenes,        Error::kProductWorkScenes,       kTop,  &Option::loadScenes},
      {"CATWorkSceneProdContainer", Slot::kWorkSceneProducts, Stream::kWorkSceneProducts, Error::kProductWorkSceneProduct, kTop,  &Option::loadScenes},
      {"CATKweProxyCont",           Slot::kKnowledgeProxies,  Stream::kKnowledgeProxies,  Error::kProductKnowledge,        kFull},
      {"CATPipingExtCont",          Slot::kPiping,            Stream::kPiping,            Error::kProductSections,         kFull},
      {"CATHangerExtCont",          Slot::kHanger,            Stream::kHanger,            Error::kProductSections,         kFull},
      {"CATMultiDisciplineExtCont", Slot::kMultiDiscipline,   Stream::kMultiDiscipline,   Error::kProductSections,         kFull},
      {"CATEquipmentExtCont",       Slot::kEquipment,         Stream::kEquipment,         Error::kProductSections,         kFull},
      {"CATElectricalExtCont",      Slot::kElectrical,        Stream::kElectrical,        Error::kProductSections,         kFull},
      {"CATHVACExtCont",            Slot::kHvac,              Stream::kHvac,              Error::kProductSections,         kFull},
      {"CameraStartupContainer",    Slot::kStartupCamera,     Stream::kStartupCamera,     Error::kProductStartupCamera,    kAlways},
      {"CATMechProdCont",           Slot::kConstraints,       Stream::kConstraints,       Error::kProductStartupCamera,    kFull, &Option::loadConstraints},
  };
  // clang-format on
  return kContainers;
}

bool CKvProdApp::ReadsFeatureContainer(std::string_view name) {
  return std::ranges::count(Containers(), name, &Container::name) != 0;
}

// The links come first, then the containers of the table, then those outside it. The lookups by id
// are built last, because they walk blocks that must be loaded by then.
bool CKvProdApp::ReadContainers() {
  using enum Container::Reach;
  const auto keptOpen = OpenContainerFile(path_.stored, {}, record_);
  if (!keptOpen || ReadDocumentTables(record_) != OpenResult::kOpened) return false;
  record_.kind = DocumentKind::kProduct;
  record_.release = norvlumo::Release{ProbeDocument(record_).release};
  if (!ReadLinks()) return false;

  // A linked document gets kFull (1): the camera row, kTop (2), is left out, while the kTtrs row,
  // kFull, is read if loadAnnotations is not 0. With skipPreview the reach is kAlways (0), even
  // for the opened file.
  const Container::Reach reach = record_.skipPreview ? kAlways : isTopLevel_ ? kTop : kFull;
  for (const Container& row : Containers()) {
    if (row.reach <= reach && (row.option == nullptr || record_.options.*row.option != 0))
      ReadFeatureContainer(row);
    if (FindRoot() == nullptr) {
      SetContainerError(ReaderError::kProductContainer, record_);
      return false;
    }
  }
  ReadOtherContainers();
  if (CKvSpecBlock* ttrs = GetBlock(ContainerSlot::kTtrs)) {
    // This waits for the end of the loop, because the drawing block is read after the ttrs block.
    if (GetBlock(ContainerSlot::kDrawing) != nullptr) GetDataBlock() = ReadDataBlocks(record_, true);
    ttrs->BuildRedirectionMap();
  }
  namedViews_ = norvlumo::NamedViewsOf(GetBlock(ContainerSlot::kCamera));
  ReadMaterialBlock();
  ReadExtensionBlocks();
  LoadWeldExtensions();
  return true;
}

bool CKvProdApp::ReadLinks() {
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record_); ++stream) {
    if (GetContainerStreamName(stream, record_) != "_CATDocumentProperty") continue;
    auto bytes = ReadContainerStream(stream, record_);
    if (bytes && bytes->empty()) continue;
    // Moving out the content leaves the optional engaged, so the test of bytes below still tells a
    // failed read alone. The stream is kept before GetDocProp is asked for its link search mode.
    if (bytes) KeepPropertyStream(*std::move(bytes));
    if (!bytes || CKvDocProp::GetLinkSearchMode(GetDocProp()) == -1) {
      SetContainerError(ReaderError::kPropertyStream, record_);
      return false;
    }
    GetDocProp()->SetLinkSearchMode(1);
    // The context is a member, so its address holds as long as this object.
    GetDocProp()->SetSearchContext(&search_);
  }
  return true;
}

// The first of its name, unless the document tells another. Annotations and work scenes share the name of
// their containers with others, so the failure of one that is not certain is none of the document.
const ContainerEntry* CKvProdApp::ChooseContainer(const Container& row, bool& isCertain) const {
  const bool isShared = row.slot == ContainerSlot::kDrawing || row.slot == ContainerSlot::kWorkSceneProducts;
  std::optional<KvIdentifier> told;
  if (row.slot == ContainerSlot::kDrawing) told = AnnotationSetContainer(GetBlock(ContainerSlot::kTtrs));
  if (row.slot == ContainerSlot::kWorkSceneProducts)
    told = WorkSceneContainer(GetBlock(ContainerSlot::kWorkScenes));

  const ContainerEntry* chosen = nullptr;
  // A name that is not shared is certain from the start; a shared one becomes so only when a
  // container matches what the document tells.
  isCertain = !isShared;
  for (const ContainerEntry& container : record_.containers) {
    if (container.name != row.name || !HasData(container, record_)) continue;
    // told is tested by itself because two empty optionals compare equal, and a container without
    // an identifier would otherwise pass as the told one.
    const bool isTold = row.slot == ContainerSlot::kProduct
                            ? IsCompound(container, record_)
                            : told && told == ReadContainerIdentifier(container, record_);
    // The first container with data stands until a told one replaces it. With A, B and C of the
    // right name and B told, A is chosen, then B, and C changes nothing. Were two told, the later
    // would win.
    if (isTold || chosen == nullptr) chosen = &container;
    if (isTold) isCertain = true;
  }
  return chosen;
}

// Fills the slot only with a block that was parsed in full, so later lookups find none for a
// container that was absent or failed.
void CKvProdApp::ReadFeatureContainer(const Container& row) {
  bool isCertain = false;
  const ContainerEntry* container = ChooseContainer(row, isCertain);
  if (container == nullptr) return;
  const bool recordsOffsets =
      row.slot == ContainerSlot::kProduct && isTopLevel_ && documents_.GetSettings().recordOffsets;
  auto block = std::make_unique<CKvSpecBlock>(record_, this, recordsOffsets);
  const auto bytes = ReadContainerData(*container, record_);
  const auto result = bytes ? ParseContainer(row.name, row.kind, *bytes, *block, *this) : std::nullopt;
  if (result != CKvSpecBlock::ParseResult::kParsed) {
    // After a failed read the result is empty, which also differs from kTooOld and so is reported
    // when the choice is certain.
    if (isCertain && result != CKvSpecBlock::ParseResult::kTooOld) SetContainerError(row.error, record_);
    return;
  }
  GetContainers().Set(row.slot, std::move(block));
  // HasMaterial compares this identifier with the container that a material link names.
  if (const auto identifier = ReadContainerIdentifier(*container, record_))
    identifiers_[row.slot] = *identifier;
}

void CKvProdApp::ReadOtherContainers() {
  if (!record_.skipPreview) preview_ = ReadHeaderPreview(record_).value_or(std::vector<std::uint8_t>{});
  for (const ContainerEntry& container : record_.containers) {
    // GetStdBlock is asked anew for each entry, so once a standards block is there, further
    // entries of that name are passed over.
    const bool isStandard =
        container.name == "CATStdCont" && !GetStdBlock() && record_.options.loadAnnotations != 0;
    if (!isStandard && container.name != "SWKHmiAppCont") continue;
    const auto bytes = ReadContainerData(container, record_);
    // Only a failed read of the standards becomes an error; an unreadable SWKHmiAppCont is passed
    // over in silence.
    if (!bytes && isStandard) SetContainerError(ReaderError::kProductStandards, record_);
    if (!bytes || bytes->empty()) continue;
    if (isStandard) {
      LoadStdContainer(*bytes, record_, GetStdBlock());
    } else {
      // A later container with data replaces the earlier one.
      manikins_ = std::make_unique<CKvSWKCont>(*bytes);
    }
  }
}
