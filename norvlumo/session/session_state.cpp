#include "norvlumo/session/session_state.h"

#include <atomic>
#include <new>
#include <stdexcept>
#include <utility>

#include "norvlumo/api/session.h"
#include "norvlumo/format/lasting.h"
#include "norvlumo/platform/lock.h"
#include "norvlumo/session/document.h"

namespace {

// It leads to the others. One store links or unlinks a document, and atomic ones keep their order, so that a
// forked process finds the list whole.
std::atomic<CCatiaV5File*> newestOpen;
norvlumo::platform::Lock openDocumentsLock;
[[maybe_unused]] const bool isRenewedByForks =
    norvlumo::platform::CallInForkedProcesses([] { new (&openDocumentsLock) norvlumo::platform::Lock; });
norvlumo::Lasting<std::map<int, RegisteredDocument>> documentsById;
norvlumo::Lasting<KvWBodyProp> defaultBodyProperties;

// The session's documents that nobody closed leave no file when the library is unloaded. They stay
// themselves: objects of the host that end later may use them. On Windows none end later.
void DropDocuments() {
#ifdef _WIN32
  documentsById->clear();
#else
  for (const auto& [id, entry] : *documentsById) {
    CCatiaV5File& document = *entry.document;
    document.output.Discard();
    document.geometryStream.Discard();
    document.meshStream.Discard();
    if (document.journal != nullptr) document.journal->Close();
  }
#endif
}

#if __has_cpp_attribute(gnu::destructor)
[[gnu::destructor]] void OnUnload() { DropDocuments(); }
#else
const struct DocumentDropper {
  ~DocumentDropper() { DropDocuments(); }
} documentDropper;
#endif

}  // namespace

std::map<int, RegisteredDocument>& g_mapDocuments = *documentsById;
int g_nCurrentDocSerial = 0;
int g_nLastDocSerial = 0;
std::FILE* g_pSessionLog = nullptr;
int g_nSessionInitCount = 0;
std::uint8_t g_bEntityInterfaceMode = 1;
CKvManager* g_pKvManager = nullptr;

std::uint8_t g_bPartInitialized = 0;
KvWV5Rx g_nPartRelease{};
KvWBodyProp& g_DefaultBodyProp = *defaultBodyProperties;
std::uint8_t g_bProductInitialized = 0;
KvWV5Rx g_nProductRelease{};
std::uint8_t g_bCgrInitialized = 0;
KvWV5Rx g_nCgrOption{};
std::uint8_t g_bCgrOption = 0;
RefusedKinds g_refusedKinds{};
std::uint8_t g_bProcessScenes = 0;
bool g_bAnnouncementYields = false;

CCatiaV5File* FindSessionDocument(int id) {
  const auto found = g_mapDocuments.find(id);
  return found == g_mapDocuments.end() ? nullptr : found->second.document;
}

namespace norvlumo {

CCatiaV5File& WorkDocument() {
  if (CCatiaV5Session::m_dsV5Write == nullptr) throw std::logic_error("no session runs");
  return static_cast<CCatiaV5File&>(*CCatiaV5Session::m_dsV5Write);
}

void NoteOpenDocument(CCatiaV5File& document) {
  const std::lock_guard lock(openDocumentsLock);
  document.nextOpen = newestOpen.load();
  newestOpen = &document;
}

void ForgetOpenDocument(const CCatiaV5File& document) {
  const std::lock_guard lock(openDocumentsLock);
  auto* link = &newestOpen;
  while (*link != nullptr && *link != &document) link = &link->load()->nextOpen;
  if (*link != nullptr) *link = document.nextOpen.load();
}

std::optional<Release> FindOpenRelease(const std::string& place) {
  const std::lock_guard lock(openDocumentsLock);
  std::optional<Release> release;
  for (const CCatiaV5File* open = newestOpen; open != nullptr; open = open->nextOpen) {
    if (open->output.Place() == place) release = open->release;
  }
  return release;
}

int RegisterDocument(std::unique_ptr<CCatiaV5File> document) {
  const int id = ++g_nLastDocSerial;
  RegisteredDocument& entry = g_mapDocuments[id];
  entry.document = document.get();
  entry.owned = std::move(document);
  CCatiaV5Session::SetWorkPart(id);
  return id;
}

void UseUpAnnouncement(bool isProduct) {
  g_bPartInitialized = g_bProductInitialized = g_bCgrInitialized = g_bCgrOption = 0;
  g_refusedKinds = {};
  if (isProduct) g_bProcessScenes = 0;
}

}  // namespace norvlumo
