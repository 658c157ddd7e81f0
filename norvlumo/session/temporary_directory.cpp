#include "norvlumo/session/temporary_directory.h"

#include "norvlumo/api/session.h"
#include "norvlumo/platform/files.h"

namespace {

std::string& ChosenDirectory() {
  static std::string directory;
  return directory;
}

}  // namespace

void CKvWSetTemporaryDir(const char* path) {
  std::string& directory = ChosenDirectory();
  directory = path == nullptr ? "" : path;
  if (!directory.empty() && directory.back() == '\\') directory.pop_back();
}

std::string GetTemporaryDir() { return ChosenDirectory(); }

std::string norvlumo::FolderForTemporaryFiles() {
  return ChosenDirectory().empty() ? platform::TemporaryDirectory() : ChosenDirectory();
}
