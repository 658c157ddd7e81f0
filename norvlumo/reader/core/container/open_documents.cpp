#include "norvlumo/reader/core/container/open_documents.h"

#include <algorithm>
#include <cstddef>
#include <mutex>
#include <new>
#include <string>

#include "norvlumo/platform/files.h"

namespace platform = norvlumo::platform;

namespace {

struct OpenDocument {
  CKvObject* document;
  std::string path;
  std::string file;  // its identity when it was opened
  std::int32_t number;
};

struct OpenDocumentList {
  std::mutex mutex;
  std::vector<OpenDocument> documents;
  std::int32_t lastNumber = 0;
  std::int32_t currentNumber = 0;
};

// It is never destroyed, since a host may keep documents to the end of the process, and takes no memory that
// the destructor of one could lack.
OpenDocumentList& State() {
  alignas(OpenDocumentList) static std::byte memory[sizeof(OpenDocumentList)];
  static OpenDocumentList& list = *new (memory) OpenDocumentList;
  return list;
}

// Keeps the other threads from the list while it lives.
class LockedList {
public:
  OpenDocumentList* operator->() const { return &State(); }

private:
  const std::lock_guard<std::mutex> lock_{State().mutex};
};

}  // namespace

std::int32_t RegisterDocument(CKvObject& document, std::string_view path) {
  std::string absolute = platform::AbsolutePath(path);
  std::string file = platform::FileIdentity(absolute);
  const LockedList list;
  list->documents.push_back({&document, std::move(absolute), std::move(file), ++list->lastNumber});
  return list->currentNumber = list->lastNumber;
}

void ForgetDocument(const CKvObject& document) {
  std::erase_if(LockedList()->documents,
                [&](const OpenDocument& open) { return open.document == &document; });
}

std::vector<CKvObject*> FindOpenDocuments(std::string_view path) {
  const std::string absolute = platform::AbsolutePath(path);
  const std::string file = platform::FileIdentity(absolute);
  const LockedList list;
  std::vector<CKvObject*> found;
  for (const OpenDocument& open : list->documents) {
    // Of a file that is gone, another may have taken the place.
    const bool isSame =
        open.path == absolute || (open.file == file && platform::FileIdentity(open.path) == file);
    if (isSame) found.push_back(open.document);
  }
  return found;
}

const CKvObject* GetCurrentDocument() {
  const LockedList list;
  const auto open = std::ranges::find(list->documents, list->currentNumber, &OpenDocument::number);
  return open == list->documents.end() ? nullptr : open->document;
}

void SelectLoadedDocument(const CKvObject* document) {
  const LockedList list;
  const auto open = std::ranges::find(list->documents, document, &OpenDocument::document);
  if (open != list->documents.end()) list->currentNumber = open->number;
}

std::int32_t GetCurrentDocumentNumber() { return LockedList()->currentNumber; }

bool SetCurrentDocumentNumber(std::int32_t number) {
  LockedList()->currentNumber = number;
  return number != 0;
}
