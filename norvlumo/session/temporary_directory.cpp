#include "norvlumo/session/temporary_directory.h"

#include "norvlumo/api/session.h"
#include "norvlumo/format/lasting.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/session/call.h"

namespace {

std::string& ChosenDirectory() {
  static norvlumo::Lasting<std::string> directory;
  return *directory;
}

}  // namespace

void CKvWSetTemporaryDir(const char* path) {
  std::string_view folder = norvlumo::TextOrEmpty(path);
  if (folder.ends_with('\\')) folder.remove_suffix(1);
  // Without memory for its name, the folder stays what it was.
  norvlumo::Guarded(0, [&] {
    ChosenDirectory() = folder;
    return 0;
  });
}

std::string GetTemporaryDir() { return ChosenDirectory(); }

std::string norvlumo::FolderForTemporaryFiles() {
  return ChosenDirectory().empty() ? platform::TemporaryDirectory() : ChosenDirectory();
}
