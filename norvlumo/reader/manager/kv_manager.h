// The reader as one object: the session creates it, the product writer opens existing documents through it.
// No exception leaves it; what is handed out is released through it.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/load_options.h"

class CKvDrwDocument;
class CKvEntity;
class CKvMaterialDocument;
class CKvPart;
class CKvProduct;

class NORVLUMO_API CKvManager {
public:
  // There is one for the process. Get gives null before Create and after Release.
  static bool Create(CKvManager*& manager);
  static CKvManager* Get();
  static bool Release();

  // The fields of a DocumentProbe.
  virtual CKv_ERROR GetDocumentInfo(const char* path, std::int32_t& release, std::int32_t& servicePack,
                                    std::int32_t& extensionStatus, std::int32_t& kind) = 0;
  // The bytes of the image are released by FreeMemory. CKV_OBJECT_MISSING without one.
  virtual CKv_ERROR GetPreview(const char* path, std::uint8_t*& data, std::int32_t& length) = 0;
  // Options that are null are the process-wide defaults. Documents are released by ReleaseObject.
  virtual CKv_ERROR OpenPart(const char* path, const char* documentName, CKvPart*& part, DocumentKind kind,
                             const LoadOptionsStruct* options) = 0;
  virtual CKv_ERROR OpenProduct(const char* path, CKvProduct*& product, DocumentKind kind,
                                const LoadOptionsStruct* options) = 0;
  // The three FreeMemory are alike. They and ReleaseObject clear the pointer.
  virtual CKv_ERROR FreeMemory(void** memory) = 0;
  virtual CKv_ERROR FreeMemory2(void** memory) = 0;
  virtual CKv_ERROR ReleaseObject(CKvObject** object) = 0;
  virtual CKv_ERROR FreeMemory3(void** memory) = 0;
  virtual CKv_ERROR GetEntityFeatureId(CKvEntity* entity, CKvPart* part, std::int32_t& id) = 0;
  virtual CKv_ERROR GetLastSaveVersion(const char* path, LastSaveVersion& version) = 0;
  virtual CKv_ERROR OpenMaterial(const char* path, CKvMaterialDocument*& document, DocumentKind kind) = 0;
  // The fields of a MainContainerIdentifier. Its 16 bytes are released by FreeMemory.
  virtual CKv_ERROR GetDocumentProperties(const char* path, std::uint8_t*& identifier,
                                          std::int32_t& status) = 0;
  virtual CKv_ERROR OpenDrawing(const char* path, CKvDrwDocument*& document, DocumentKind kind) = 0;

protected:
  ~CKvManager() = default;
};
