// Begins a session with two open parts, and may read a third over and over.
#include <atomic>
#include <cstdint>
#include <string>
#include <thread>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"

namespace {

// Shared by the exported functions and the reading thread. The two flags are atomic because both
// threads use them while the reader runs; the folder is set before that thread starts and doesn't
// change afterwards.
struct Work {
  std::string folder;
  int annotated = 0;
  std::atomic<bool> isEnding = false, isRead = true;
  std::thread reading;
};
Work& work = *new Work;  // it outlives the static objects

int Create(const char* name) {
  KvWBodyProp body;
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  module.InitializeCATPart(&body, KvWV5Rx(12), false);
  return module.CreateV5File((work.folder + name).c_str(), false);
}

bool Annotate(const char* text) {
  KvWDrwText note;
  note.viewSet.viewPlane = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
  note.textProperties.fontSize = 3.5;
  note.texts = new KvWText[]{{false, norvlumo::CopyText(text)}};
  note.textCount = 1;
  return CCatiaV5Session::GetSessionObject()->SetAnnotation(&note) >= 0;
}

// Releases the part before the same file is opened a second time as a whole document. True needs
// both a named first node and a whole file.
bool Read(const char* name) {
  CKvPart* part = OpenPartDocument((work.folder + name).c_str(), nullptr, DocumentKind::kProbe);
  if (part == nullptr) return false;
  const bool isNamed = part->GetNodeCount() > 0 && part->GetNode(0)->GetName().has_value();
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return isNamed && WholeDocument(work.folder + name).IsWhole();
}

}  // namespace

// The host looks these functions up by their plain names, hence the C linkage. Begin has to come
// first, as it sets the folder that the others use.
extern "C" [[gnu::visibility("default")]] bool Begin(const char* folder) {
  work.folder = std::string(folder) + "/";
  EnableDefaultLoadFeatures();
  std::vector<std::int32_t> added;
  AddSearchPaths({work.folder}, added);
  CCatiaV5Session::InitializeV5Session();
  // The part to be read is closed at once, so its file is complete before the thread opens it. The
  // other two stay open: one for End to close, one for the end of the session.
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  if (module.CloseV5File(Create("read.CATPart")) != 1 || Create("forgotten.CATPart") < 0) return false;
  work.annotated = Create("annotated.CATPart");
  return work.annotated > 0;
}

extern "C" [[gnu::visibility("default")]] void GoOnReading() {
  // Read stands before the flag in the loop, so reading goes on after a failure, while a single
  // failure keeps the flag false for good.
  work.reading = std::thread([] {
    while (!work.isEnding) work.isRead = Read("read.CATPart") && work.isRead;
  });
}

extern "C" [[gnu::visibility("default")]] bool End() {
  work.isEnding = true;
  // Joining first makes sure that the thread's last result is in isRead before it is looked at.
  work.reading.join();
  const bool isClosed =
      Annotate("late") && CCatiaV5Session::GetSessionObject()->CloseV5File(work.annotated) == 1;
  // Each step runs only if those before it succeeded. The forgotten part is still open when the
  // session ends here, and 0 is expected all the same.
  return isClosed && work.isRead && Read("annotated.CATPart") && CCatiaV5Session::TerminateV5Session() == 0;
}
