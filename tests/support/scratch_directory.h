// A folder for the files of one test, removed with all that it holds.
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>
#include <system_error>

#include "norvlumo/platform/process.h"

namespace norvlumo::testing {

// Not copyable, since the first copy to end would remove the folder under the other.
class ScratchDirectory {
public:
  ScratchDirectory() {
    static int serial = 0;
    // The process number keeps test programs that run side by side apart, and the serial keeps the
    // folders of one program apart.
    path_ = std::filesystem::temp_directory_path() /
            ("norvlumo_test_" + std::to_string(platform::ProcessId()) + "_" + std::to_string(++serial));
    std::filesystem::create_directories(path_);
  }
  ~ScratchDirectory() {
    std::error_code error;
    // With an error code a failed removal is ignored; an exception leaving a destructor would end
    // the program.
    std::filesystem::remove_all(path_, error);
  }
  ScratchDirectory(const ScratchDirectory&) = delete;
  ScratchDirectory& operator=(const ScratchDirectory&) = delete;

  std::string Path() const { return path_.string(); }
  std::string File(std::string_view name) const { return (path_ / name).string(); }
  bool IsEmpty() const { return std::filesystem::is_empty(path_); }

private:
  std::filesystem::path path_;
};

// The process works in a folder for as long as this lives.
class WorkingDirectory {
public:
  // The folder before is already kept by then, as members are initialised ahead of this body.
  // Declare it after the ScratchDirectory it enters, so that it leaves before the removal.
  explicit WorkingDirectory(const std::filesystem::path& path) { std::filesystem::current_path(path); }
  ~WorkingDirectory() {
    std::error_code error;
    std::filesystem::current_path(before_, error);
  }
  WorkingDirectory(const WorkingDirectory&) = delete;
  WorkingDirectory& operator=(const WorkingDirectory&) = delete;

private:
  const std::filesystem::path before_ = std::filesystem::current_path();
};

// A file that cannot be opened reads as empty.
inline std::string ReadWholeFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

inline void WriteWholeFile(const std::string& path, std::string_view content) {
  // The temporary stream closes at the end of the statement, so the file can be read at once.
  std::ofstream(path, std::ios::binary) << content;
}

}  // namespace norvlumo::testing
