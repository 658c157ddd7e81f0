// What lies at a path. On Windows the C runtime and std::filesystem know neither shares nor paths that begin
// with \\?\, so the system itself is asked.
#pragma once

#include <cstdint>
#include <filesystem>
#include <system_error>

namespace norvlumo::platform {

enum class FileKind { kNone, kRegular, kFolder, kPipe, kDevice };

struct FileStatus {
  FileKind kind = FileKind::kNone;
  std::uint64_t size = 0;
  // Together the same for all paths of one file. Some file systems have no such numbers: both are 0 then.
  std::uint64_t volume = 0;
  std::uint64_t number = 0;
  std::uint64_t changed = 0;  // when, in the system's own unit

  // Whoever kept what a file says reads it anew once its status is another.
  friend bool operator==(const FileStatus&, const FileStatus&) = default;
};

// Destructors call both, also while memory is short.

// Of what a link leads to. By UTF-8 path it is StatusOf in files.h.
FileStatus NativeStatus(const std::filesystem::path& path) noexcept;
// Never a folder or a device. On Windows it waits a moment for programs that look at each new file.
bool RemoveRegularFile(const std::filesystem::path& path) noexcept;

// Gives a file the owner and the group of another, if they differ; the group alone, where the system forbids
// more. False when it forbids both.
bool CopyOwner(const std::filesystem::path& from, const std::filesystem::path& to) noexcept;

// Gives a file the name of another, which it replaces. It waits as RemoveRegularFile does.
std::error_code MoveOver(const std::filesystem::path& from, const std::filesystem::path& to) noexcept;

}  // namespace norvlumo::platform
