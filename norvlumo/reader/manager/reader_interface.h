// The reader's entry points: opening and releasing documents, information about files, search folders and
// the last error. Threads may open and read documents side by side, also of the same files. The last error,
// the default options, the search folders and the current document are those of the process: they are chosen
// before.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/open_documents.h"
#include "norvlumo/reader/core/container/search_paths.h"

class CKvDrwDocument;
class CKvEntity;
class CKvManager;
class CKvMaterialDocument;
class CKvPart;
class CKvProduct;

// kProbe lets the file tell its kind. Documents are loaded with the default options. They go back by
// ReleaseReaderObject, once for each opening, and never by delete: a thread that opens a file again is given
// the same document, as long as the default options are the same and the file, for a product each of its
// tree, has not changed. A link to it in another folder is opened as a document of its own, since its parts
// may lie there. A drawing is always opened anew, so that delete serves, too. The name of a part may be null.
NORVLUMO_API CKvPart* OpenPartDocument(const char* path, const char* documentName, DocumentKind kind);
NORVLUMO_API CKvProduct* OpenProductDocument(const char* path, DocumentKind kind);
NORVLUMO_API CKvDrwDocument* OpenDrawingDocument(const char* path, DocumentKind kind);
NORVLUMO_API CKvMaterialDocument* OpenMaterialDocument(const char* path, DocumentKind kind);
// Deletes a document with its last opening, and clears the pointer.
NORVLUMO_API void ReleaseReaderObject(CKvObject** object);
NORVLUMO_API void ReleaseReaderObjectSafe(CKvObject** object);

// Release memory that the reader handed out and clear the pointer.
NORVLUMO_API void FreeReaderMemory(void** memory);
NORVLUMO_API void FreeReaderText(char** text);
NORVLUMO_API void FreeReaderBuffer(std::uint8_t** buffer);
NORVLUMO_API void FreeReaderArray(void** array);

NORVLUMO_API DocumentProbe ProbeDocumentFile(const char* path);
NORVLUMO_API std::optional<std::vector<std::uint8_t>> GetPreviewFile(const char* path);
NORVLUMO_API std::optional<LastSaveVersion> GetLastSaveVersionFile(const char* path);
NORVLUMO_API MainContainerIdentifier GetDocumentPropertiesFile(const char* path);
// 0 for ".CATPart", 1 for ".CATProduct", 2 for ".model", else -1.
NORVLUMO_API std::int32_t GetDocumentTypeByExtension(const char* path);
// -1 without a feature, and when the current document is no part.
NORVLUMO_API std::int32_t GetEntityFeatureIdOfCurrentDocument(CKvEntity* entity);
// The files of a product's components and their representations, each once; those below are found by asking
// the inner products, too. A file may be another document of that name, which only the link status of its
// node tells. What else a document links to, such as materials and images, WholeDocument::GetDocProp names.
NORVLUMO_API std::optional<std::vector<std::string>> GetProductLinkedFiles(const char* path);

// The first failure stays until ReaderError::kNone is set.
NORVLUMO_API ReaderError GetLastReaderError();
NORVLUMO_API void SetLastReaderError(ReaderError error);
NORVLUMO_API const char* GetReaderVersion();
// In a text that the next call overwrites.
NORVLUMO_API const char* FormatReaderMessage(const char* format, std::int32_t value);

NORVLUMO_API std::int32_t GetReaderManager(CKvManager*& manager);
NORVLUMO_API std::int32_t ReleaseReaderManager();
