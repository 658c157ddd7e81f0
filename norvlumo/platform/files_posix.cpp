#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <limits>
#include <new>

#include "norvlumo/platform/files.h"
#include "norvlumo/platform/files_system.h"

namespace norvlumo::platform {
namespace {

struct FolderCloser {
  void operator()(DIR* folder) const noexcept { closedir(folder); }
};

// The system may move fewer bytes than it is asked to.
template <typename Byte, typename Move>
bool MoveAll(std::span<Byte> bytes, std::uint64_t offset, Move move) {
  while (!bytes.empty()) {
    const ssize_t count = move(bytes.data(), bytes.size(), static_cast<off_t>(offset));
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return false;
    offset += static_cast<std::uint64_t>(count);
    bytes = bytes.subspan(static_cast<std::size_t>(count));
  }
  return true;
}

// A daemon may have closed its standard files. One of ours that took such a number would get what is printed.
std::FILE* AboveStandardFiles(std::FILE* file, const char* mode) {
  if (file == nullptr || fileno(file) > STDERR_FILENO) return file;
  const int number = fcntl(fileno(file), F_DUPFD_CLOEXEC, STDERR_FILENO + 1);
  std::FILE* const higher = number < 0 ? nullptr : fdopen(number, mode);
  if (higher != nullptr) {
    std::fclose(file);
    return higher;
  }
  if (number >= 0) close(number);
  return file;
}

}  // namespace

std::FILE* OpenNative(const std::filesystem::path& path, const char* mode) {
  // Programs that the host starts don't get the file.
  std::string closedByExec = mode;
  closedByExec.insert(std::min(closedByExec.find(','), closedByExec.size()), 1, 'e');
  return AboveStandardFiles(std::fopen(path.c_str(), closedByExec.c_str()), mode);
}

std::FILE* MakeNewFile(const std::filesystem::path& path) { return OpenNative(path, "wb+x"); }

std::optional<std::filesystem::path> FullPath(const std::filesystem::path& path) {
  std::error_code error;
  std::filesystem::path full = std::filesystem::absolute(path, error);
  if (error) return std::nullopt;
  return full;
}

std::string CommonSpelling(std::string path) { return path; }

std::filesystem::path ToPath(std::string_view utf8) { return std::filesystem::path(std::string(utf8)); }

FileHandle OpenUnbuffered(std::string_view path, const char* mode) {
  FileHandle file = OpenFile(path, mode);
  if (file) std::setvbuf(file.get(), nullptr, _IONBF, 0);
  return file;
}

std::string PlainFolderPath(std::string_view path) {
  const auto full = FullPath(ToPath(path.empty() ? "." : path));
  if (!full) return std::string(path);
  std::filesystem::path plain = full->lexically_normal();
  // After a symbolic link, ".." leads elsewhere than its spelling says.
  std::error_code error;
  if (plain != *full && !std::filesystem::equivalent(plain, *full, error)) {
    if (auto real = std::filesystem::canonical(*full, error); !error) plain = std::move(real);
  }
  return PathText(plain.has_filename() ? plain : plain.parent_path());
}

// libstdc++ lists folders in functions that may not throw: a lack of memory would end the process there.
std::vector<std::string> ListFolder(std::string_view path) {
  std::vector<std::string> names;
  const std::unique_ptr<DIR, FolderCloser> folder(opendir(ToPath(path).c_str()));
  if (!folder && errno == ENOMEM) throw std::bad_alloc();
  while (const dirent* entry = folder ? readdir(folder.get()) : nullptr) {
    const std::string_view name = entry->d_name;
    if (name != "." && name != "..") names.emplace_back(name);
  }
  return names;
}

bool HasFileAccess(std::string_view path, int mode) { return access(ToPath(path).c_str(), mode) == 0; }

bool SeekFile(std::FILE* file, std::int64_t offset, int origin) { return fseeko(file, offset, origin) == 0; }

// One call to the system, where seeking takes two and reads a piece.
std::optional<std::uint64_t> FileSize(std::FILE* file) {
  struct stat found {};
  if (fstat(fileno(file), &found) != 0 || found.st_size < 0) return std::nullopt;
  return static_cast<std::uint64_t>(found.st_size);
}

// One call to the system, where seeking and reading take two or three.
bool ReadFileAt(std::FILE* file, std::uint64_t offset, std::span<std::uint8_t> target) {
  if (offset > std::numeric_limits<std::int64_t>::max() - target.size()) return false;
  return MoveAll(target, offset, [&](auto... piece) { return pread(fileno(file), piece...); });
}

bool WriteFileAt(std::FILE* file, std::uint64_t offset, std::span<const std::uint8_t> bytes) {
  return MoveAll(bytes, offset, [&](auto... piece) { return pwrite(fileno(file), piece...); });
}

bool SyncFile(std::FILE* file) {
  return fsync(fileno(file)) == 0 || (errno != EIO && errno != ENOSPC && errno != EDQUOT);
}

void TemporaryFile::LoseName() {
  if (RemoveFile(path_)) path_.clear();
}

int OpenDescriptor(std::string_view path, int flags, int permission) {
  return open(ToPath(path).c_str(), flags, permission);
}

}  // namespace norvlumo::platform
