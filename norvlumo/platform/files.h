// Files by UTF-8 path. Nothing outside norvlumo/platform talks to the file system another way.
#pragma once

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "norvlumo/platform/file_status.h"
#include "norvlumo/platform/process.h"

namespace norvlumo::platform {

struct FileCloser {
  void operator()(std::FILE* file) const noexcept { std::fclose(file); }
};
// An open file that closes itself. To learn whether buffered writes reached the disk, call CloseFile.
using FileHandle = std::unique_ptr<std::FILE, FileCloser>;

// A path from UTF-8 text. A text that is not UTF-8 is taken as the system's own narrow text.
std::filesystem::path ToPath(std::string_view utf8);
std::string PathText(const std::filesystem::path& path);

// A path that leads to the same file when the process has changed its folder.
std::string AbsolutePath(std::string_view path);
// Where a symbolic link leads in the end; other paths, and links to nothing, as they are.
std::filesystem::path FollowLink(std::filesystem::path path);

// Opens a file without denying it to others, and without handing it to programs that the host starts; null
// when that fails, for a pipe, and for a device that would be read. Modes as for std::fopen.
FileHandle OpenFile(std::string_view path, const char* mode);
// The same for a file that stays open while the host works. No buffer waits for a process that it forks to
// write its copy, too.
FileHandle OpenUnbuffered(std::string_view path, const char* mode);

// Flushes and closes; false when a buffered write or the close itself failed.
[[nodiscard]] bool CloseFile(FileHandle file);

// What lies there: nothing for a text that is no path.
FileStatus StatusOf(std::string_view path);
bool FileExists(std::string_view path);
// Neither a folder nor a pipe or a device, which may never answer.
bool IsRegularFile(std::string_view path);
// A text that is the same for all paths of one file; the absolute path where the system tells none.
std::string FileIdentity(std::string_view path);
// The same for all paths of one place, whichever file lies there.
std::string PlaceIdentity(std::string_view path);
// The absolute path of a folder, without "." and ".."; of the current one for an empty path.
std::string PlainFolderPath(std::string_view path);
// The names in a folder; none when it cannot be read.
std::vector<std::string> ListFolder(std::string_view path);
// Whether the file can be read (4), written (2) or both (6); mode 0 asks whether it exists.
bool HasFileAccess(std::string_view path, int mode);
// Removes a file, never a folder or a device.
bool RemoveFile(std::string_view path);
std::optional<std::uint64_t> FileSize(std::string_view path);
// The whole content; nothing when the file cannot be opened or read.
std::optional<std::vector<std::uint8_t>> ReadFile(std::string_view path);

// 64-bit positions in an open file.
[[nodiscard]] bool SeekFile(std::FILE* file, std::int64_t offset, int origin = SEEK_SET);
// On Windows it moves the position to the end.
std::optional<std::uint64_t> FileSize(std::FILE* file);
// Fills the target from an offset on; false when the file does not hold that much.
[[nodiscard]] bool ReadFileAt(std::FILE* file, std::uint64_t offset, std::span<std::uint8_t> target);
// Writes from an offset on, at once; false when bytes were lost.
[[nodiscard]] bool WriteFileAt(std::FILE* file, std::uint64_t offset, std::span<const std::uint8_t> bytes);
// Waits until the disk has what was written; false when that was lost. Not every file system can tell.
[[nodiscard]] bool SyncFile(std::FILE* file);

// A file descriptor, or -1. Flags and permission are those of the system's own open.
int OpenDescriptor(std::string_view path, int flags, int permission);

bool MakeDirectory(std::string_view path);
bool RemoveEmptyDirectory(std::string_view path);
bool ChangeDirectory(std::string_view path);
std::optional<std::string> CurrentDirectory();

// Tells whether a file can be written at this path. An existing file keeps its content; none is left behind.
bool CanWriteFile(std::string_view path);

// The folder for temporary files: the environment's TMP, else TEMP, else the system's own.
std::string TemporaryDirectory();

// A temporary file of its own, opened "wb+" in a way that never takes over an existing file. It is closed
// and removed with the object, but not by a process that was forked meanwhile.
class TemporaryFile {
public:
  TemporaryFile() = default;
  // The name starts with the prefix and holds the process and thread id. Not open when the folder refuses.
  TemporaryFile(std::string_view directory, std::string_view prefix);
  TemporaryFile(TemporaryFile&& other) noexcept;
  TemporaryFile& operator=(TemporaryFile&& other) noexcept;
  ~TemporaryFile() { Discard(); }

  bool IsOpen() const { return file_ != nullptr; }
  std::FILE* File() const { return file_.get(); }
  const std::string& Path() const { return path_; }
  // Why it could not be made.
  std::error_code Error() const { return error_; }
  // As CloseFile does. The file stays until it is discarded.
  [[nodiscard]] bool Close() { return CloseFile(std::move(file_)); }
  // Nobody else gets at the file from here on, and it goes with the process, however that ends. Windows keeps
  // the name of an open file.
  void LoseName();
  void Discard();

private:
  FileHandle file_;
  std::string path_;
  std::error_code error_;
  OwnerProcess owner_;
};

}  // namespace norvlumo::platform
