// The documents that hosts have open, each as often as it was opened. One that goes leaves the list, whoever
// deletes it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/platform/file_status.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/container/load_options.h"

// What a document shows depends on its file, the default options and the folders in which it looks for linked
// files, and it belongs to the thread that opens it. Whoever opens the same again is given the same document.
struct DocumentOpening {
  // As things are now.
  explicit DocumentOpening(std::string_view openedPath);
  // Also by another path that leads through the same folders, where the system numbers its files.
  friend bool operator==(const DocumentOpening& one, const DocumentOpening& other);

  std::string path;  // absolute
  // Linked files lie beside this one, or beside a folder above it. By their identities.
  std::vector<std::string> folders;
  norvlumo::platform::FileStatus file;
  LoadOptionsStruct options;
  std::vector<std::string> searchFolders;
  std::uint64_t thread;
};

// For the readers of documents: makes a new document known, and the current one. The result is its number.
std::int32_t RegisterDocument(CKvObject& document, DocumentOpening opening);
// For the destructors of documents.
void ForgetDocument(const CKvObject& document);
// The last document of that kind that was opened so, which counts as opened once more. Null without any.
CKvObject* OpenAgain(const DocumentOpening& opening, bool (*isWanted)(const CKvObject& document));
// Takes an opening back. True for the last, after which the document is to be deleted.
bool IsLastOpening(const CKvObject& document);
// Null when that document is closed, and when there is none.
const CKvObject* GetCurrentDocument();

NORVLUMO_API void SelectLoadedDocument(const CKvObject* document);
NORVLUMO_API std::int32_t GetCurrentDocumentNumber();
NORVLUMO_API bool SetCurrentDocumentNumber(std::int32_t number);  // false for 0, which is no document
