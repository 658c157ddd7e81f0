#include "norvlumo/reader/loader/document_loader.h"

#include <algorithm>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/standard/std_block.h"

namespace {

using Bytes = std::vector<std::uint8_t>;
using Result = CKvSpecBlock::ParseResult;
using Slot = ContainerSlot;
using Stream = CKvSpecStream;
using Error = ReaderError;

constexpr std::string_view kGeometry = "CGMGeom";
constexpr std::string_view kCgr = "CATCGRCont";

// When a container is loaded. Before V5R6, only the geometry and a main container are.
using Condition = bool (*)(const V5ContainerStruct& record, LoadMode mode);

bool IsRecent(const V5ContainerStruct& record) { return record.release >= norvlumo::kR6; }

bool WithFeatures(const V5ContainerStruct& record, LoadMode) {
  return IsRecent(record) && record.options.loadFeatures != 0;
}
bool WithMaterials(const V5ContainerStruct& record, LoadMode mode) {
  return WithFeatures(record, mode) && record.options.loadMaterials != 0;
}
bool WithSelectionSets(const V5ContainerStruct& record, LoadMode mode) {
  return WithFeatures(record, mode) && record.options.loadSelectionSets != 0;
}
bool WithAnnotations(const V5ContainerStruct& record, LoadMode) {
  return IsRecent(record) && record.options.loadAnnotations != 0;
}
bool WithProduct(const V5ContainerStruct& record, LoadMode mode) {
  return IsRecent(record) || mode == LoadMode::kMainContainer;
}
bool WithDrawing(const V5ContainerStruct& record, LoadMode mode) {
  return WithProduct(record, mode) && (record.options.loadAnnotations != 0 || record.drawing);
}
bool WithCgr(const V5ContainerStruct& record, LoadMode) {
  return IsRecent(record) && record.options.loadCgr != 0;
}

struct FeatureContainer {
  std::string_view name;
  Slot slot;
  Stream::Kind kind;
  Error error;
  Condition isWanted;
};
// clang-format off
constexpr FeatureContainer kFeatureContainers[] = {
    {"CATProdCont",              Slot::kProduct,       Stream::kProduct,       Error::kPartProductContainer,   WithProduct},
    {"CATPrtCont",               Slot::kPart,          Stream::kPart,          Error::kPartContainer,          WithFeatures},
    {"CATDrwCont",               Slot::kDrawing,       Stream::kDrawing,       Error::kDrawingContainer,       WithDrawing},
    {"CATTTRSCont",              Slot::kTtrs,          Stream::kTtrs,          Error::kTtrsContainer,          WithAnnotations},
    {"contmeasure",              Slot::kMeasure,       Stream::kMeasure,       Error::kMeasureContainer,       WithFeatures},
    {"CATTechnoResultContainer", Slot::kTechnoResult,  Stream::kTechnoResult,  Error::kTechnoResultContainer,  WithFeatures},
    {"CATMaterialCont",          Slot::kMaterial,      Stream::kMaterial,      Error::kMaterialContainer,      WithMaterials},
    {"CATCameraContainer",       Slot::kCamera,        Stream::kCamera,        Error::kCameraContainer,        WithFeatures},
    {"CATSelSetsCont",           Slot::kSelectionSets, Stream::kSelectionSets, Error::kSelectionSetContainer,  WithSelectionSets},
    {"CATXDocLinkCont",          Slot::kDocumentLinks, Stream::kDocumentLinks, Error::kSelectionSetContainer,  WithFeatures},
    {"CameraStartupContainer",   Slot::kStartupCamera, Stream::kStartupCamera, Error::kStartupCameraContainer, WithFeatures},
};
// clang-format on

// The other containers.
struct OtherContainer {
  std::string_view name;
  Condition isWanted;
  void (*load)(Bytes bytes, V5ContainerStruct& record, LoadedDocument& document);
  Error error = Error::kNone;  // of a damaged stream that the document can do without; else it fails the load
};
constexpr Condition kAlways = [](const V5ContainerStruct&, LoadMode) { return true; };
constexpr OtherContainer kOtherContainers[] = {
    {kGeometry, kAlways,
     [](Bytes bytes, V5ContainerStruct& record, LoadedDocument&) {
       LoadGeometryContainer(std::move(bytes), record);
     }},
    {"CATSeeBodyCont", kAlways,
     [](Bytes bytes, V5ContainerStruct&, LoadedDocument& document) { document.LoadSeeBodyContainer(bytes); }},
    {"CATMFBRP", WithFeatures,
     [](Bytes bytes, V5ContainerStruct&, LoadedDocument& document) { document.LoadMfBrpContainer(bytes); },
     Error::kBrepContainer},
    {"CATStdCont", WithFeatures,
     [](Bytes bytes, V5ContainerStruct& record, LoadedDocument& document) {
       LoadStdContainer(bytes, record, document.GetStdBlock());
     }},
    {kCgr, WithCgr,
     [](Bytes bytes, V5ContainerStruct&, LoadedDocument& document) { document.LoadCgrContainer(bytes); }},
};

template <typename Row, std::size_t Count>
const Row* FindRow(const Row (&rows)[Count], std::string_view name) {
  const Row* row = std::ranges::find(rows, name, &Row::name);
  return row == std::end(rows) ? nullptr : row;
}

bool IsWanted(std::string_view name, const V5ContainerStruct& record, LoadMode mode) {
  if (const FeatureContainer* row = FindRow(kFeatureContainers, name)) return row->isWanted(record, mode);
  const OtherContainer* row = FindRow(kOtherContainers, name);
  return row != nullptr && row->isWanted(record, mode);
}

// Runs a reader. False when it throws, which the document is told.
template <typename Read>
bool IsRead(std::string_view container, LoadedDocument& document, Read read) {
  try {
    read();
    return true;
  } catch (CKvException& failure) {
    failure.AddPlace({.container = std::string(container)});
    document.NoteFailure(failure);
    return false;
  }
}

void LoadFeatureContainer(const FeatureContainer& container, std::span<const std::uint8_t> bytes,
                          V5ContainerStruct& record, LoadedDocument& document, LoadMode mode) {
  // The others are of no use without the part's features.
  if (record.error == Error::kPartContainer && container.slot != Slot::kPart) return;

  const bool isMain = container.slot == Slot::kProduct || container.slot == Slot::kDrawing;
  const bool isCamera = container.slot == Slot::kCamera || container.slot == Slot::kStartupCamera;
  // The block stands in the table while it is parsed, where its own objects look for it.
  DocumentContainers& blocks = document.GetContainers();
  blocks.Set(container.slot,
             std::make_unique<CKvSpecBlock>(record, &document, isMain && mode == LoadMode::kMainContainer));
  const auto result = ParseContainer(container.name, bytes, *blocks.Get(container.slot), document);
  if (result == Result::kFailed || (result == Result::kTooOld && isCamera)) blocks.Clear(container.slot);
  if (!result || result == Result::kFailed) SetContainerError(container.error, record);
}

bool LoadContainer(const ContainerEntry& container, V5ContainerStruct& record, LoadedDocument& document,
                   LoadMode mode) {
  // A stream that is not wanted must be there all the same.
  auto bytes = ReadContainerData(container, record, IsWanted(container.name, record, mode) ? UINT64_MAX : 0);
  if (!bytes) return false;
  return bytes->empty() || LoadContainerByName(container.name, *std::move(bytes), record, document, mode);
}

// The product container is the main one of a part, as the product writer sees it.
bool LoadMainContainer(V5ContainerStruct& record, LoadedDocument& document) {
  if (record.kind != DocumentKind::kPart && record.kind != DocumentKind::kDrawing) return true;
  const std::string_view name = record.kind == DocumentKind::kPart ? "CATProdCont" : "CATDrwCont";
  return std::ranges::all_of(record.containers, [&](const ContainerEntry& container) {
    return container.name != name || LoadContainer(container, record, document, LoadMode::kMainContainer);
  });
}

// Parts of V5R10 may hold zeros in place of their CGR. Their features stand in for it.
bool NeedsFeaturesForCgr(const ContainerEntry& cgr, const V5ContainerStruct& record) {
  const LoadOptionsStruct& options = record.options;
  if (record.release != norvlumo::kR10 || options.loadCgr == 0 || options.loadFeatures != 0 ||
      cgr.dataStream < 0) {
    return false;
  }
  const auto bytes = ReadContainerData(cgr, record);
  return bytes && std::ranges::all_of(*bytes, [](std::uint8_t byte) { return byte == 0; });
}

// The geometry comes first, for it tells the release.
bool LoadAllContainers(V5ContainerStruct& record, LoadedDocument& document) {
  const auto cgr = std::ranges::find(record.containers, kCgr, &ContainerEntry::name);
  if (cgr != record.containers.end() && cgr->dataStream > 0) {
    record.cgrContainerLength = GetContainerStreamSize(cgr->dataStream, record);
    if (record.cgrContainerLength < 0) return false;
  }
  const auto load = [&](const ContainerEntry& container) {
    return LoadContainer(container, record, document, LoadMode::kFull);
  };
  for (const ContainerEntry& container : record.containers) {
    if (container.name == kGeometry && !load(container)) return false;
    if (container.name == kCgr && NeedsFeaturesForCgr(container, record)) record.options.loadFeatures = 1;
  }
  return std::ranges::all_of(record.containers, [&](const ContainerEntry& container) {
    return container.name == kGeometry || load(container);
  });
}

// Unlike a probe, a load does without the table of contents.
bool ReadTables(V5ContainerStruct& record) {
  const DirectoryResult directory = ReadFileHeaderAndDirectory(record);
  return (directory == DirectoryResult::kRead || directory == DirectoryResult::kCgr) &&
         ReadTableOfContents(record) != ContentsResult::kMalformed && ReadContainerTables(record);
}

}  // namespace

std::optional<ContainerSlot> FindContainerSlot(std::string_view name) {
  const FeatureContainer* container = FindRow(kFeatureContainers, name);
  return container == nullptr ? std::nullopt : std::optional(container->slot);
}

bool ReadV5Document(V5ContainerStruct& record, LoadedDocument& document, LoadMode mode) {
  return ReaderCall::Try([&] {
    const auto keptOpen = OpenRecordFile(record);
    if (!record.hasTables && !ReadTables(record)) return false;
    // A document does without its properties.
    ReadDocumentPropertyStreams(record, document);
    if (mode == LoadMode::kPropertiesOnly) return true;
    const auto linkEntities = [&] {
      ResolveEntityHeaders(record);
      mode == LoadMode::kOnDemand ? DecodeCloudAttributes(record) : DecodeAllEntityRecords(record);
    };
    if (!LoadDocumentContainers(record, document, mode) || !IsRead(kGeometry, document, linkEntities)) {
      return false;
    }
    const bool hasDrafting = document.GetContainers().Get(ContainerSlot::kDrawing) != nullptr;
    document.GetDataBlock() = ReadDataBlocks(record, hasDrafting);
    return true;
  });
}

bool ReadDocumentPropertyStreams(V5ContainerStruct& record, LoadedDocument& document) {
  return ReaderCall::Try([&] {
    const auto file = OpenRecordFile(record);
    if (!file) return false;
    const LoadOptionsStruct& options = record.options;
    if (options.loadAnnotations == 0 && options.loadMaterials == 0 && options.loadFeatures == 0 &&
        !record.drawing) {
      return true;
    }
    for (const BlockStream& stream : record.streams) {
      if (stream.name.empty() || std::string_view(stream.name).substr(1) != "CATDocumentProperty") continue;
      auto bytes = ReadStreamSegments(*file, stream);
      if (!bytes) return false;
      document.KeepPropertyStream(*std::move(bytes));
    }
    return true;
  });
}

bool LoadDocumentContainers(V5ContainerStruct& record, LoadedDocument& document, LoadMode mode) {
  return ReaderCall::Try([&] {
    if (!ReopenRecordFile(record)) return false;
    if (mode == LoadMode::kMainContainer) return LoadMainContainer(record, document);
    const std::int32_t loadFeatures = record.options.loadFeatures;
    const bool isLoaded = LoadAllContainers(record, document);
    record.options.loadFeatures = loadFeatures;
    return isLoaded;
  });
}

bool LoadContainerByName(std::string_view name, std::vector<std::uint8_t> bytes, V5ContainerStruct& record,
                         LoadedDocument& document, LoadMode mode) {
  return ReaderCall::Try([&] {
    if (!IsWanted(name, record, mode)) return true;
    if (const FeatureContainer* container = FindRow(kFeatureContainers, name)) {
      LoadFeatureContainer(*container, bytes, record, document, mode);
      return true;
    }
    const OtherContainer& container = *FindRow(kOtherContainers, name);
    if (IsRead(name, document, [&] { container.load(std::move(bytes), record, document); })) return true;
    if (container.error == Error::kNone) return false;
    SetContainerError(container.error, record);
    return true;
  });
}

std::optional<Result> ParseContainer(std::string_view name, std::span<const std::uint8_t> bytes,
                                     CKvSpecBlock& block, LoadedDocument& document) {
  const FeatureContainer* container = FindRow(kFeatureContainers, name);
  const Stream::Kind kind = container == nullptr ? Stream::kNone : container->kind;
  return ReaderCall::Try([&] { return ParseContainer(name, kind, bytes, block, document); });
}

std::optional<Result> ParseContainer(std::string_view name, Stream::Kind kind,
                                     std::span<const std::uint8_t> bytes, CKvSpecBlock& block,
                                     LoadedDocument& document) {
  std::optional<Result> result;
  IsRead(name, document, [&] {
    block.AttachStream(bytes, kind);
    result = block.Parse();
    if (result == Result::kTooOld) throw CKvException("Version too old");
    if (result == Result::kFailed) throw CKvException("Damaged object", block.GetDamagedPlace());
  });
  return result;
}
