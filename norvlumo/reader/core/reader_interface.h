// The reader's entry points: opening and releasing documents, information about files, search folders and
// the last error. The state is that of the process; callers use it from one thread at a time.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/core/container_record.h"
#include "norvlumo/reader/core/document_probe.h"
#include "norvlumo/reader/core/kv_object.h"
#include "norvlumo/reader/core/reader_errors.h"

class CKvCallback;
class CKvDrwDocument;
class CKvEntity;
class CKvManager;
class CKvMaterialDocument;
class CKvPart;
class CKvProduct;
class CKvVisitorFactory;

// Documents that are open already are found by their path. kProbe lets the file tell its kind.
CKvPart* OpenPartDocument(const char* path, const char* documentName, DocumentKind kind);
CKvProduct* OpenProductDocument(const char* path, DocumentKind kind);
CKvDrwDocument* OpenDrawingDocument(const char* path, DocumentKind kind);
CKvMaterialDocument* OpenMaterialDocument(const char* path, DocumentKind kind);
// Deletes an object that the reader handed out and clears the pointer.
void ReleaseReaderObject(CKvObject** object);
void ReleaseReaderObjectSafe(CKvObject** object);

// Release memory that the reader handed out and clear the pointer.
void FreeReaderMemory(void** memory);
void FreeReaderText(char** text);
void FreeReaderBuffer(std::uint8_t** buffer);
void FreeReaderArray(void** array);

// For the readers of documents: makes a new document known by the path that it was opened with, and the
// current one. The result is its number.
std::int32_t RegisterDocument(CKvObject& document, std::string_view path);
// The document that is open under a path, which becomes the current one; null when there is none.
CKvObject* SelectDocument(std::string_view path);
void SelectLoadedDocument(const CKvObject* document);
std::int32_t GetCurrentDocumentNumber();
bool SetCurrentDocumentNumber(std::int32_t number);  // false for 0, which is no document

DocumentProbe ProbeDocumentFile(const char* path);
std::optional<std::vector<std::uint8_t>> GetPreviewFile(const char* path);
std::optional<LastSaveVersion> GetLastSaveVersionFile(const char* path);
MainContainerIdentifier GetDocumentPropertiesFile(const char* path);
std::int32_t GetDocumentTypeByExtension(const char* path);
std::int32_t GetEntityFeatureIdOfCurrentDocument(CKvEntity* entity);
// The files of all components and representations of a product, each once.
std::optional<std::vector<std::string>> GetProductLinkedFiles(const char* path);
void CollectLinkedFiles(const CKvProduct& product, std::vector<std::string>& files);

// Folders in which linked documents are looked for. Per path: 0 missing, 1 added, 2 known.
CKv_ERROR AddSearchPaths(const std::vector<std::string>& paths, std::vector<std::int32_t>& status);
const char* GetSearchPath(std::int32_t index);
std::int32_t GetSearchPathCount();
void ClearSearchPaths();

ReaderError GetLastReaderError();
void SetLastReaderError(ReaderError error);
const char* GetReaderVersion();
// In a text that the next call overwrites.
const char* FormatReaderMessage(const char* format, std::int32_t value);

// For parts that have none of their own. The setters give the one before.
CKvVisitorFactory* GetDefaultVisitorFactory();
CKvVisitorFactory* SetDefaultVisitorFactory(CKvVisitorFactory* factory);
CKvCallback* GetDefaultCallback();
CKvCallback* SetDefaultCallback(CKvCallback* callback);

std::int32_t GetReaderManager(CKvManager*& manager);
std::int32_t ReleaseReaderManager();
