#include "norvlumo/reader/manager/kv_manager.h"

#include <memory>
#include <optional>
#include <utility>

#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/manager/drawing_opener.h"
#include "norvlumo/reader/manager/reader_interface.h"
#include "norvlumo/reader/materials/kv_material_document.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/product/product_inside.h"

namespace platform = norvlumo::platform;

namespace {

// No exception leaves the manager. Pointers are cleared before the work, so a failure leaves them so.
template <typename Work>
CKv_ERROR Guarded(Work work) {
  return ReaderCall::Guarded(CKV_EXCEPTION_CAUGHT, work);
}

class CKvManagerInside final : public CKvManager {
public:
  CKv_ERROR GetDocumentInfo(const char* path, std::int32_t& release, std::int32_t& servicePack,
                            std::int32_t& extensionStatus, std::int32_t& kind) override {
    kind = path == nullptr ? DocumentProbe::kNotOpened : DocumentProbe::kOtherFormat;
    if (path == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      const DocumentProbe probe = ProbeDocument(path);
      release = probe.release;
      servicePack = probe.servicePack;
      extensionStatus = probe.extensionStatus;
      kind = probe.result;
      return CKV_DONE;
    });
  }

  CKv_ERROR GetPreview(const char* path, std::uint8_t*& data, std::int32_t& length) override {
    data = nullptr;
    length = 0;
    if (path == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      const auto preview = ReadPreviewStream(path);
      if (!preview) return CKV_OBJECT_MISSING;
      data = platform::CopyArrayToHost(preview->data(), preview->size());
      length = static_cast<std::int32_t>(preview->size());
      return CKV_DONE;
    });
  }

  CKv_ERROR OpenPart(const char* path, const char* documentName, CKvPart*& part, DocumentKind kind,
                     const LoadOptionsStruct* options) override {
    part = nullptr;
    if (path == nullptr) return CKV_FILE_MISSING;
    return Guarded([&] {
      part = CKvPartInside::Open(path, documentName == nullptr ? "" : documentName, kind,
                                 options == nullptr ? DefaultLoadOptions() : *options)
                 .release();
      if (part != nullptr) return CKV_DONE;
      return OpenFileShared(path, "rb") ? CKV_NOTHING : CKV_FILE_MISSING;
    });
  }

  CKv_ERROR OpenProduct(const char* path, CKvProduct*& product, DocumentKind kind,
                        const LoadOptionsStruct* options) override {
    product = nullptr;
    if (path == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      if (CheckFileAccess(path, 0) != 0) return CKV_FILE_MISSING;
      product = new CKvProductInside(path, kind, {options != nullptr ? *options : DefaultLoadOptions()});
      return CKV_DONE;
    });
  }

  CKv_ERROR FreeMemory(void** memory) override {
    if (memory == nullptr) return CKV_OBJECT_MISSING;
    platform::ReleaseHostMemory(std::exchange(*memory, nullptr));
    return CKV_DONE;
  }
  CKv_ERROR FreeMemory2(void** memory) override { return FreeMemory(memory); }
  CKv_ERROR FreeMemory3(void** memory) override { return FreeMemory(memory); }

  CKv_ERROR ReleaseObject(CKvObject** object) override {
    if (object == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      ReleaseReaderObject(object);
      return CKV_DONE;
    });
  }

  CKv_ERROR GetEntityFeatureId(CKvEntity* entity, CKvPart* part, std::int32_t& id) override {
    const std::int32_t given = std::exchange(id, -1);
    if (entity == nullptr || part == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      const auto found = CKvPartInside::Of(*part).FindBodyFeatureId(*entity);
      id = found.value_or(given);  // an axis system without a body leaves it
      return found ? CKV_DONE : CKV_NOTHING;
    });
  }

  CKv_ERROR GetLastSaveVersion(const char* path, LastSaveVersion& version) override {
    version = {};
    return Guarded([&] {
      auto read = path == nullptr ? std::nullopt : ReadLastSaveVersion(path);
      if (!read) return CKV_NOTHING;
      version = *std::move(read);
      return CKV_DONE;
    });
  }

  CKv_ERROR OpenMaterial(const char* path, CKvMaterialDocument*& document, DocumentKind kind) override {
    document = nullptr;
    return Guarded([&] {
      if (!OpenFileShared(path, "rb")) return CKV_FILE_MISSING;
      document = new CKvMaterialDocument(path, kind);
      return CKV_DONE;
    });
  }

  CKv_ERROR GetDocumentProperties(const char* path, std::uint8_t*& identifier,
                                  std::int32_t& status) override {
    identifier = nullptr;
    status = 0;
    if (path == nullptr) return CKV_OBJECT_MISSING;
    return Guarded([&] {
      const MainContainerIdentifier main = ReadDocumentProperties(path);
      if (main.identifier) {
        identifier = platform::CopyArrayToHost(main.identifier->data(), main.identifier->size());
      }
      status = main.result;
      return CKV_DONE;
    });
  }

  CKv_ERROR OpenDrawing(const char* path, CKvDrwDocument*& document, DocumentKind kind) override {
    document = nullptr;
    return Guarded([&] {
      if (!OpenFileShared(path, "rb")) return CKV_FILE_MISSING;
      document = norvlumo::LoadDrawing(path, kind).release();
      return document == nullptr ? CKV_NOTHING : CKV_DONE;
    });
  }
};

// It holds nothing, so that making it cannot fail.
std::optional<CKvManagerInside> theManager;

}  // namespace

bool CKvManager::Create(CKvManager*& manager) {
  if (!theManager) theManager.emplace();
  manager = Get();
  return true;
}

CKvManager* CKvManager::Get() { return theManager ? &*theManager : nullptr; }

bool CKvManager::Release() {
  theManager.reset();
  return true;
}
