#include "norvlumo/reader/manager/reader_interface.h"

#include <atomic>
#include <cstdio>
#include <unordered_set>
#include <utility>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/open_documents.h"
#include "norvlumo/reader/manager/drawing_opener.h"
#include "norvlumo/reader/manager/kv_manager.h"
#include "norvlumo/reader/materials/kv_material_document.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/product/product_inside.h"

namespace {

struct ReaderState {
  LoadOptionsStruct options;
  std::atomic<ReaderError> error = ReaderError::kNone;
};

ReaderState& State() {
  static ReaderState state;
  return state;
}

// No exception leaves the interface: one is remembered as the reader's error.
template <typename Result, typename Work>
Result Guarded(ReaderError error, Result failure, Work work) {
  auto result = ReaderCall::Guarded(std::optional<Result>(),
                                    [&] { return std::optional<Result>(std::in_place, work()); });
  if (result) return *std::move(result);
  SetLastReaderError(error);
  return failure;
}

bool CanBeRead(const char* path) { return OpenFileShared(path, "rb") != nullptr; }

bool AreLinksUpToDate(const CKvObject& document) {
  const auto* product = dynamic_cast<const CKvProductInside*>(&document);
  return product == nullptr || ReaderCall::Guarded(false, [&] { return product->AreLinksUpToDate(); });
}

// The document of that class that the file is open as, or else what load makes of it, which may be nothing.
template <typename Document, typename Load>
Document* OpenOnce(const char* path, ReaderError error, Load load) {
  if (path == nullptr) return nullptr;
  return Guarded<Document*>(error, nullptr, [&] {
    DocumentOpening opening(path);
    CKvObject* open = OpenAgain(opening, [](const CKvObject& document) {
      return dynamic_cast<const Document*>(&document) != nullptr;
    });
    if (open != nullptr && AreLinksUpToDate(*open)) {
      SelectLoadedDocument(open);
      return dynamic_cast<Document*>(open);
    }
    ReleaseReaderObject(&open);
    std::unique_ptr<Document> document = load();
    if (document) RegisterDocument(*document, std::move(opening));
    return document.release();
  });
}

template <typename Pointer>
void FreeMemory(Pointer** memory) {
  if (memory != nullptr) norvlumo::platform::ReleaseHostMemory(std::exchange(*memory, nullptr));
}

// Null for a file that is missing.
std::unique_ptr<CKvProduct> LoadProduct(const char* path, DocumentKind kind,
                                        const norvlumo::assembly::OpenSettings& settings) {
  if (CheckFileAccess(path, 0) != 0) {
    SetLastReaderError(ReaderError::kProductFileMissing);
    return nullptr;
  }
  auto product = std::make_unique<CKvProductInside>(path, kind, settings);
  const ReaderError error = product->GetErrorCode();
  if (error == ReaderError::kOpenProduct || error == ReaderError::kProductFileMissing)
    SetLastReaderError(error);
  return product;
}

void CollectLinkedFiles(const CKvProduct& product, std::unordered_set<std::string_view>& known,
                        std::vector<std::string>& files) {
  const auto add = [&](const char* path) {
    if (norvlumo::HasText(path) && known.insert(path).second) files.emplace_back(path);
  };
  for (std::int32_t i = 0; i < product.GetChildCount(); ++i) {
    const std::unique_ptr<CKvProduct> child = product.GetChild(i);
    std::int32_t linkStatus = 0;
    if (child->GetDocumentKind() == CKvProduct::kComponent) {
      CollectLinkedFiles(*child, known, files);
    } else {
      add(child->GetDocumentPath(linkStatus));
    }
    for (std::int32_t shape = 0; shape < child->GetRepresentationCount(); ++shape) {
      bool isDefault = false;
      const char* name = nullptr;
      add(child->GetRepresentation(shape, isDefault, name));
    }
  }
}

}  // namespace

CKvPart* OpenPartDocument(const char* path, const char* documentName, DocumentKind kind) {
  return OpenOnce<CKvPart>(path, ReaderError::kOpenPart, [&] {
    auto part =
        CKvPartInside::Open(path, documentName == nullptr ? "" : documentName, kind, DefaultLoadOptions());
    if (!part && CanBeRead(path)) SetLastReaderError(ReaderError::kOpenPart);
    return part;
  });
}

CKvProduct* OpenProductDocument(const char* path, DocumentKind kind) {
  return OpenOnce<CKvProduct>(path, ReaderError::kOpenProduct,
                              [&] { return LoadProduct(path, kind, {DefaultLoadOptions()}); });
}

CKvDrwDocument* OpenDrawingDocument(const char* path, DocumentKind kind) {
  return Guarded<CKvDrwDocument*>(ReaderError::kOpenDrawingOrMaterial, nullptr, [&] {
    return CanBeRead(path) ? norvlumo::LoadDrawing(path, kind).release() : nullptr;
  });
}

CKvMaterialDocument* OpenMaterialDocument(const char* path, DocumentKind kind) {
  return OpenOnce<CKvMaterialDocument>(path, ReaderError::kOpenDrawingOrMaterial, [&] {
    if (kind == DocumentKind::kProbe) kind = static_cast<DocumentKind>(ProbeDocument(path).result);
    const bool isMaterial = kind == DocumentKind::kMaterial && CanBeRead(path);
    return isMaterial ? std::make_unique<CKvMaterialDocument>(path, kind) : nullptr;
  });
}

void ReleaseReaderObject(CKvObject** object) {
  if (object == nullptr || *object == nullptr) return;
  if (!IsLastOpening(**object)) {
    *object = nullptr;
    return;
  }
  // What belongs to a document may ask for the current one while it goes.
  const std::int32_t current = GetCurrentDocumentNumber();
  SelectLoadedDocument(*object);
  delete std::exchange(*object, nullptr);
  SetCurrentDocumentNumber(current);
}

void ReleaseReaderObjectSafe(CKvObject** object) {
  Guarded(ReaderError::kRelease, 0, [&] { return ReleaseReaderObject(object), 0; });
}

void FreeReaderMemory(void** memory) { FreeMemory(memory); }
void FreeReaderText(char** text) { FreeMemory(text); }
void FreeReaderBuffer(std::uint8_t** buffer) { FreeMemory(buffer); }
void FreeReaderArray(void** array) { FreeMemory(array); }

DocumentProbe ProbeDocumentFile(const char* path) {
  DocumentProbe failure;
  if (path == nullptr) {
    failure.result = DocumentProbe::kNotOpened;
    return failure;
  }
  return Guarded(ReaderError::kProbe, failure, [&] { return ProbeDocument(path); });
}

std::optional<std::vector<std::uint8_t>> GetPreviewFile(const char* path) {
  using Preview = std::optional<std::vector<std::uint8_t>>;
  if (path == nullptr) return std::nullopt;
  return Guarded(ReaderError::kPreview, Preview(), [&] { return ReadPreviewStream(path); });
}

std::optional<LastSaveVersion> GetLastSaveVersionFile(const char* path) {
  using Version = std::optional<LastSaveVersion>;
  if (path == nullptr) return std::nullopt;
  return Guarded(ReaderError::kLastSaveVersion, Version(), [&] { return ReadLastSaveVersion(path); });
}

MainContainerIdentifier GetDocumentPropertiesFile(const char* path) {
  if (path == nullptr) return {MainContainerIdentifier::kNotOpened, {}};
  return Guarded(ReaderError::kDocumentProperties, MainContainerIdentifier(),
                 [&] { return ReadDocumentProperties(path); });
}

std::int32_t GetDocumentTypeByExtension(const char* path) {
  const DocumentKind kind = path == nullptr ? DocumentKind::kUnknown : GetDocumentKindByExtension(path);
  // The other kinds are not told by their extension here.
  return kind <= DocumentKind::kCgr ? static_cast<std::int32_t>(kind) : -1;
}

std::int32_t GetEntityFeatureIdOfCurrentDocument(CKvEntity* entity) {
  const auto* part = dynamic_cast<const CKvPart*>(GetCurrentDocument());
  if (entity == nullptr || part == nullptr) return -1;
  return Guarded(ReaderError::kEntityFeature, -1,
                 [&] { return CKvPartInside::Of(*part).FindBodyFeatureId(*entity).value_or(-1); });
}

std::optional<std::vector<std::string>> GetProductLinkedFiles(const char* path) {
  constexpr auto kProduct = static_cast<std::int32_t>(DocumentKind::kProduct);
  if (GetDocumentTypeByExtension(path) != kProduct) return std::nullopt;
  using Files = std::optional<std::vector<std::string>>;
  return Guarded(ReaderError::kOpenProduct, Files(), [&]() -> Files {
    const auto product = LoadProduct(path, DocumentKind::kProduct, {.options = {}, .structureOnly = true});
    if (!product || !product->IsLoaded()) return std::nullopt;
    std::vector<std::string> files;
    std::unordered_set<std::string_view> known;
    CollectLinkedFiles(*product, known, files);
    return files;
  });
}

LoadOptionsStruct& DefaultLoadOptions() { return State().options; }

ReaderError GetLastReaderError() { return State().error; }
void SetLastReaderError(ReaderError error) {
  ReaderError known = State().error, kept;
  do {
    KeepFirstError(kept = known, error);
  } while (!State().error.compare_exchange_weak(known, kept));
}

const char* GetReaderVersion() { return "37.0.0 20220330"; }

const char* FormatReaderMessage(const char* format, std::int32_t value) {
  static char message[256];
  message[0] = 0;
  if (format != nullptr) std::snprintf(message, sizeof message, format, value);
  return message;
}

std::int32_t GetReaderManager(CKvManager*& manager) { return CKvManager::Create(manager); }
std::int32_t ReleaseReaderManager() { return CKvManager::Release(); }
