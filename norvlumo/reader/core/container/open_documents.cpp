#include "norvlumo/reader/core/container/open_documents.h"

#include <algorithm>
#include <cstddef>
#include <new>
#include <string>

#include "norvlumo/platform/files.h"

namespace platform = norvlumo::platform;

namespace {

struct OpenDocument {
  CKvObject* document;
  std::string path;
  std::int32_t number;
};

struct OpenDocumentList {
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

}  // namespace

std::int32_t RegisterDocument(CKvObject& document, std::string_view path) {
  OpenDocumentList& state = State();
  state.documents.push_back({&document, platform::AbsolutePath(path), ++state.lastNumber});
  return state.currentNumber = state.lastNumber;
}

void ForgetDocument(const CKvObject& document) {
  std::erase_if(State().documents, [&](const OpenDocument& open) { return open.document == &document; });
}

std::vector<CKvObject*> FindOpenDocuments(std::string_view path) {
  const std::string absolute = platform::AbsolutePath(path);
  const std::string file = platform::FileIdentity(absolute);
  std::vector<CKvObject*> found;
  for (const OpenDocument& open : State().documents) {
    if (open.path == absolute || (!file.empty() && platform::FileIdentity(open.path) == file))
      found.push_back(open.document);
  }
  return found;
}

const CKvObject* GetCurrentDocument() {
  const OpenDocumentList& state = State();
  const auto open = std::ranges::find(state.documents, state.currentNumber, &OpenDocument::number);
  return open == state.documents.end() ? nullptr : open->document;
}

void SelectLoadedDocument(const CKvObject* document) {
  OpenDocumentList& state = State();
  const auto open = std::ranges::find(state.documents, document, &OpenDocument::document);
  if (open != state.documents.end()) state.currentNumber = open->number;
}

std::int32_t GetCurrentDocumentNumber() { return State().currentNumber; }

bool SetCurrentDocumentNumber(std::int32_t number) {
  State().currentNumber = number;
  return number != 0;
}
