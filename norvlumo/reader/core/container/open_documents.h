// The documents that hosts have open, by number and by file. One that goes leaves the list, whoever deletes
// it.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "norvlumo/reader/core/base/kv_object.h"

// For the readers of documents: makes a new document known by the path that it was opened with, and the
// current one. The result is its number.
std::int32_t RegisterDocument(CKvObject& document, std::string_view path);
// For the destructors of documents.
void ForgetDocument(const CKvObject& document);
// Those whose path leads to the same file, in the order in which they were opened. One whose file is gone is
// found by its path.
std::vector<CKvObject*> FindOpenDocuments(std::string_view path);
// Null when that document is closed, and when there is none.
const CKvObject* GetCurrentDocument();

NORVLUMO_API void SelectLoadedDocument(const CKvObject* document);
NORVLUMO_API std::int32_t GetCurrentDocumentNumber();
NORVLUMO_API bool SetCurrentDocumentNumber(std::int32_t number);  // false for 0, which is no document
