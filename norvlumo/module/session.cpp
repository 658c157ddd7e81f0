/*
 * Begins and ends the writing session of the process and chooses the document that module
 * operations work on. InitializeV5Session opens the log if the environment asks for it, then
 * creates the manager and document 0, the session's own. SetWorkPart moves m_dsV5Write and
 * g_nCurrentDocSerial to another registered document. TerminateV5Session goes back to document 0,
 * closes it and clears the shared state, after which a new session can begin.
 */
#include "norvlumo/api/session.h"

#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/module.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/platform/process.h"
#include "norvlumo/reader/manager/kv_manager.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_log.h"
#include "norvlumo/session/session_state.h"

using norvlumo::Trace;
using norvlumo::TraceReturn;

// Points at the work document without owning it; the owner of the session's own document is its
// entry in g_mapDocuments. Null means that no session is set up, and InitializeV5Session relies on
// that.
CCatV5Module* CCatiaV5Session::m_dsV5Write = nullptr;

namespace {

constexpr char kLogFileName[] = "TRB_NORVLUMO_LOGFILE.log";

// Once a log was open, later sessions of the process go on with it.
void OpenSessionLog() {
  // A count other than 0 stands for a log opened before, so the environment is not asked again.
  // The first session with a log has count 1 and starts the file anew, the second has 2 and
  // appends.
  if (g_nSessionInitCount != 0) {
    ++g_nSessionInitCount;
  } else if (norvlumo::platform::EnvironmentVariable("TRB_NORVLUMO_LOGFILE") == "TRUE") {
    g_nSessionInitCount = 1;
  } else {
    return;
  }
  // A further InitializeV5Session without a termination raises the count but keeps the open file.
  if (g_pSessionLog != nullptr) return;
  std::string path = kLogFileName;
  if (const auto folder = norvlumo::platform::EnvironmentVariable("TRB_NORVLUMO_LOGFILE_PATH")) {
    path = *folder + "/" + path;
  }
  g_pSessionLog = norvlumo::platform::OpenUnbuffered(path, g_nSessionInitCount < 2 ? "wt" : "a+t").release();
  // Back at 0, the next session asks the environment again and starts a new file.
  if (g_pSessionLog == nullptr) g_nSessionInitCount = 0;
}

}  // namespace

const char* CKvGetNORVLUMOVersion() { return "35.0.0 20220330"; }

int CCatiaV5Session::InitializeV5Session() {
  return norvlumo::Guarded(codes::kFailed, [] {
    OpenSessionLog();
    Trace("CCatiaV5Session::InitializeV5Session\n");
    Trace("%d\n", g_nSessionInitCount);
    Trace("%s\n", CKvGetNORVLUMOVersion());
    if (m_dsV5Write == nullptr) {
      CKvManager::Create(g_pKvManager);
      auto document = std::make_unique<CCatiaV5File>();
      RegisteredDocument& own = g_mapDocuments[0];
      // The plain pointer is taken before the move, which leaves the local unique_ptr empty.
      m_dsV5Write = own.document = document.get();
      own.owned = std::move(document);
    }
    return TraceReturn(0);
  });
}

// Gives document 0 whatever SetWorkPart chose, so it can differ from m_dsV5Write.
CCatV5Module* CCatiaV5Session::GetSessionObject() { return FindSessionDocument(0); }

int CCatiaV5Session::SetWorkPart(int id) {
  if (g_bEntityInterfaceMode != 0) return 0;
  Trace("CCatiaV5Session::SetWorkPart\n");
  Trace("PartId: %d\n", id);
  // A negative number is not even looked up. After a refusal the work document stays as it was.
  CCatiaV5File* document = id < 0 ? nullptr : FindSessionDocument(id);
  if (document == nullptr) return TraceReturn(codes::kNoSuchDocument);
  g_nCurrentDocSerial = id;
  m_dsV5Write = document;
  return TraceReturn(0);
}

// The order matters. The pointer is cleared before the map destroys the documents it could point
// at, and the result is traced before the log file is closed.
int CCatiaV5Session::TerminateV5Session() {
  Trace("CCatiaV5Session::TerminateV5Session\n");
  SetWorkPart(0);
  const int result = m_dsV5Write == nullptr ? 0 : m_dsV5Write->CloseV5File(-1);
  m_dsV5Write = nullptr;
  g_mapDocuments.clear();
  norvlumo::UseUpAnnouncement(true);
  TraceReturn(result);
  if (g_pSessionLog != nullptr) std::fclose(std::exchange(g_pSessionLog, nullptr));
  CKvManager::Release();
  g_pKvManager = nullptr;
  return result;
}
