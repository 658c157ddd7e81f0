#include "norvlumo/reader/core/container/open_documents.h"

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <filesystem>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

#include "norvlumo/format/backwards.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/container/linked_files.h"
#include "norvlumo/reader/core/container/search_paths.h"

namespace platform = norvlumo::platform;

namespace {

struct OpenDocument {
  CKvObject* document;
  DocumentOpening opening;
  std::int32_t number;
  std::int32_t openings = 1;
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

// The system gives the number of a thread that has ended to another one.
std::uint64_t ThreadNumber() {
  static std::atomic<std::uint64_t> last{0};
  thread_local const std::uint64_t number = ++last;
  return number;
}

// That of the file first.
std::vector<std::string> FoldersAbove(std::string_view path) {
  std::vector<std::string> folders;
  std::filesystem::path folder = platform::ToPath(platform::PlainFolderPath(FolderOf(path)));
  for (;; folder = folder.parent_path()) {
    folders.push_back(platform::FileIdentity(platform::PathText(folder)));
    if (!folder.has_relative_path()) return folders;
  }
}

}  // namespace

DocumentOpening::DocumentOpening(std::string_view openedPath)
    : path(platform::AbsolutePath(openedPath)),
      folders(FoldersAbove(openedPath)),
      file(platform::StatusOf(openedPath)),
      options(DefaultLoadOptions()),
      thread(ThreadNumber()) {
  for (std::int32_t i = 0; i < GetSearchPathCount(); ++i) searchFolders.emplace_back(GetSearchPath(i));
}

bool operator==(const DocumentOpening& one, const DocumentOpening& other) {
  return one.file == other.file && (one.file.number != 0 || one.path == other.path) &&
         one.folders == other.folders && one.options == other.options &&
         one.searchFolders == other.searchFolders && one.thread == other.thread;
}

std::int32_t RegisterDocument(CKvObject& document, DocumentOpening opening) {
  const LockedList list;
  list->documents.push_back({&document, std::move(opening), ++list->lastNumber});
  return list->currentNumber = list->lastNumber;
}

void ForgetDocument(const CKvObject& document) {
  std::erase_if(LockedList()->documents,
                [&](const OpenDocument& open) { return open.document == &document; });
}

CKvObject* OpenAgain(const DocumentOpening& opening, bool (*isWanted)(const CKvObject& document)) {
  const LockedList list;
  for (OpenDocument& open : norvlumo::Backwards(list->documents)) {
    // Without openings it is about to go.
    if (open.openings == 0 || !(open.opening == opening) || !isWanted(*open.document)) continue;
    ++open.openings;
    return open.document;
  }
  return nullptr;
}

bool IsLastOpening(const CKvObject& document) {
  const LockedList list;
  const auto open = std::ranges::find(list->documents, &document, &OpenDocument::document);
  return open == list->documents.end() || --open->openings == 0;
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
