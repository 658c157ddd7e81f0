#include "norvlumo/platform/files.h"

#include <atomic>
#include <cerrno>
#include <limits>
#include <new>
#include <system_error>
#include <utility>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/platform/process.h"
#include "norvlumo/platform/rewritten_file.h"

#ifdef _WIN32
#include <fcntl.h>
#include <io.h>
#include <share.h>
#include <sys/stat.h>
#include <windows.h>

#include "norvlumo/platform/windows_text.h"
#else
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace norvlumo::platform {
namespace {

std::FILE* OpenPath(const std::filesystem::path& path, const char* mode) {
#ifdef _WIN32
  const std::wstring wideMode(mode, mode + std::char_traits<char>::length(mode));
  return _wfsopen(path.c_str(), wideMode.c_str(), _SH_DENYNO);
#else
  return std::fopen(path.c_str(), mode);
#endif
}

// Null when the file exists.
std::FILE* MakeNewFile(const std::filesystem::path& path) {
#ifdef _WIN32
  // Not every C runtime knows the mode "x".
  int descriptor = -1;
  _wsopen_s(&descriptor, path.c_str(), _O_CREAT | _O_EXCL | _O_RDWR | _O_BINARY | _O_NOINHERIT, _SH_DENYNO,
            _S_IREAD | _S_IWRITE);
  return descriptor < 0 ? nullptr : _fdopen(descriptor, "wb+");
#else
  return std::fopen(path.c_str(), "wb+x");
#endif
}

std::optional<std::filesystem::path> FullPath(const std::filesystem::path& path) {
#ifdef _WIN32
  // std::filesystem::absolute takes a share for a folder of the current drive.
  return FilledText(
      [&](wchar_t* text, DWORD size) { return GetFullPathNameW(path.c_str(), size, text, nullptr); });
#else
  std::error_code error;
  std::filesystem::path full = std::filesystem::absolute(path, error);
  if (error) return std::nullopt;
  return full;
#endif
}

#ifdef _WIN32
struct SearchCloser {
  void operator()(HANDLE search) const noexcept { FindClose(search); }
};
#else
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
#endif

}  // namespace

std::string PathText(const std::filesystem::path& path) {
  const std::u8string text = path.u8string();
  return std::string(text.begin(), text.end());
}

std::filesystem::path ToPath(std::string_view utf8) {
#ifdef _WIN32
  try {
    return std::filesystem::path(std::u8string(utf8.begin(), utf8.end()));
  } catch (const std::system_error&) {
    return std::filesystem::path(std::string(utf8));
  }
#else
  return std::filesystem::path(std::string(utf8));
#endif
}

std::string AbsolutePath(std::string_view path) {
  const auto full = FullPath(ToPath(path));
  return full ? PathText(*full) : std::string(path);
}

FileHandle OpenFile(std::string_view path, const char* mode) {
  if (path.empty() || path.find('\0') != std::string_view::npos) return nullptr;
  const std::filesystem::path native = ToPath(path);
  const FileKind kind = NativeStatus(native).kind;
  if (kind == FileKind::kFolder || kind == FileKind::kPipe) return nullptr;
  return FileHandle(OpenPath(native, mode));
}

FileHandle OpenUnbuffered(std::string_view path, const char* mode) {
  FileHandle file = OpenFile(path, mode);
#ifndef _WIN32  // there is no fork, and each character would be written by itself
  if (file) std::setvbuf(file.get(), nullptr, _IONBF, 0);
#endif
  return file;
}

bool CloseFile(FileHandle file) {
  if (!file) return true;
  const bool sound = std::ferror(file.get()) == 0;
  return std::fclose(file.release()) == 0 && sound;
}

FileStatus StatusOf(std::string_view path) {
  return path.find('\0') == std::string_view::npos ? NativeStatus(ToPath(path)) : FileStatus();
}

bool FileExists(std::string_view path) { return StatusOf(path).kind != FileKind::kNone; }

bool IsRegularFile(std::string_view path) { return StatusOf(path).kind == FileKind::kRegular; }

std::string FileIdentity(std::string_view path) {
  const FileStatus status = StatusOf(path);
  if (status.number != 0) return std::to_string(status.volume) + ':' + std::to_string(status.number);
#ifdef _WIN32
  return InSmallLetters(AbsolutePath(path));
#else
  return AbsolutePath(path);
#endif
}

std::string PlainFolderPath(std::string_view path) {
#ifdef _WIN32
  // A drive alone would be the folder that is current there.
  const std::string_view root = path.ends_with(':') ? "\\" : "";
  const std::filesystem::path plain =
      ToPath(AbsolutePath(path.empty() ? "." : std::string(path).append(root)));
#else
  const auto full = FullPath(ToPath(path.empty() ? "." : path));
  if (!full) return std::string(path);
  std::filesystem::path plain = full->lexically_normal();
  // After a symbolic link, ".." leads elsewhere than its spelling says.
  std::error_code error;
  if (plain != *full && !std::filesystem::equivalent(plain, *full, error)) {
    if (auto real = std::filesystem::canonical(*full, error); !error) plain = std::move(real);
  }
#endif
  return PathText(plain.has_filename() ? plain : plain.parent_path());
}

// libstdc++ lists folders in functions that may not throw: a lack of memory would end the process there.
std::vector<std::string> ListFolder(std::string_view path) {
  std::vector<std::string> names;
  const auto add = [&](std::string name) {
    if (name != "." && name != "..") names.push_back(std::move(name));
  };
#ifdef _WIN32
  WIN32_FIND_DATAW entry;
  const HANDLE found = FindFirstFileW((ToPath(path) / L"*").c_str(), &entry);
  if (found == INVALID_HANDLE_VALUE && GetLastError() == ERROR_NOT_ENOUGH_MEMORY) throw std::bad_alloc();
  if (found == INVALID_HANDLE_VALUE) return names;
  const std::unique_ptr<void, SearchCloser> search(found);
  do {
    add(PathText(entry.cFileName));
  } while (FindNextFileW(found, &entry));
#else
  const std::unique_ptr<DIR, FolderCloser> folder(opendir(ToPath(path).c_str()));
  if (!folder && errno == ENOMEM) throw std::bad_alloc();
  while (const dirent* entry = folder ? readdir(folder.get()) : nullptr) add(entry->d_name);
#endif
  return names;
}

bool HasFileAccess(std::string_view path, int mode) {
#ifdef _WIN32
  return _waccess(ToPath(path).c_str(), mode) == 0;
#else
  return access(ToPath(path).c_str(), mode) == 0;
#endif
}

// Destructors call it, also while memory is short.
bool RemoveFile(std::string_view path) try {
  return RemoveRegularFile(ToPath(path));
} catch (const std::exception&) {
  return false;
}

std::optional<std::uint64_t> FileSize(std::string_view path) {
  const FileStatus status = StatusOf(path);
  if (status.kind != FileKind::kRegular) return std::nullopt;
  return status.size;
}

std::optional<std::vector<std::uint8_t>> ReadFile(std::string_view path) {
  const FileHandle file = OpenFile(path, "rb");
  const auto size = file ? FileSize(file.get()) : std::nullopt;
  if (!size) return std::nullopt;
  auto content = ZeroedArray<std::uint8_t>(static_cast<std::size_t>(*size));
  if (!ReadFileAt(file.get(), 0, content)) return std::nullopt;
  return content;
}

bool SeekFile(std::FILE* file, std::int64_t offset, int origin) {
#ifdef _WIN32
  return _fseeki64(file, offset, origin) == 0;
#else
  return fseeko(file, offset, origin) == 0;
#endif
}

std::int64_t FilePosition(std::FILE* file) {
#ifdef _WIN32
  return _ftelli64(file);
#else
  return ftello(file);
#endif
}

std::optional<std::uint64_t> FileSize(std::FILE* file) {
#ifdef _WIN32
  const std::int64_t size = SeekFile(file, 0, SEEK_END) ? FilePosition(file) : -1;
#else
  // One call to the system, where seeking takes two and reads a piece.
  struct stat found {};
  const std::int64_t size = fstat(fileno(file), &found) == 0 ? found.st_size : -1;
#endif
  if (size < 0) return std::nullopt;
  return static_cast<std::uint64_t>(size);
}

bool ReadFileAt(std::FILE* file, std::uint64_t offset, std::span<std::uint8_t> target) {
  if (offset > std::numeric_limits<std::int64_t>::max() - target.size()) return false;
#ifdef _WIN32
  return SeekFile(file, static_cast<std::int64_t>(offset)) &&
         std::fread(target.data(), 1, target.size(), file) == target.size();
#else
  // One call to the system, where seeking and reading take two or three.
  return MoveAll(target, offset, [&](auto... piece) { return pread(fileno(file), piece...); });
#endif
}

bool WriteFileAt(std::FILE* file, std::uint64_t offset, std::span<const std::uint8_t> bytes) {
#ifdef _WIN32
  return SeekFile(file, static_cast<std::int64_t>(offset)) &&
         std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() && std::fflush(file) == 0;
#else
  return MoveAll(bytes, offset, [&](auto... piece) { return pwrite(fileno(file), piece...); });
#endif
}

int OpenDescriptor(std::string_view path, int flags, int permission) {
#ifdef _WIN32
  int descriptor = -1;
  _wsopen_s(&descriptor, ToPath(path).c_str(), flags, _SH_DENYNO, permission);
  return descriptor;
#else
  return open(ToPath(path).c_str(), flags, permission);
#endif
}

bool MakeDirectory(std::string_view path) {
  std::error_code error;
  return std::filesystem::create_directory(ToPath(path), error);
}

bool RemoveEmptyDirectory(std::string_view path) {
  std::error_code error;
  const std::filesystem::path native = ToPath(path);
  return std::filesystem::is_directory(native, error) && std::filesystem::remove(native, error);
}

bool ChangeDirectory(std::string_view path) {
  std::error_code error;
  std::filesystem::current_path(ToPath(path), error);
  return !error;
}

std::optional<std::string> CurrentDirectory() {
  std::error_code error;
  const std::filesystem::path path = std::filesystem::current_path(error);
  if (error) return std::nullopt;
  return PathText(path);
}

bool CanWriteFile(std::string_view path) { return RewrittenFile().Open(path, {}); }

std::string TemporaryDirectory() {
  for (const char* name : {"TMP", "TEMP"}) {
    if (auto value = EnvironmentVariable(name); value && !value->empty()) return *value;
  }
  std::error_code error;
  const auto path = std::filesystem::temp_directory_path(error);
  return error ? "." : PathText(path);
}

TemporaryFile::TemporaryFile(std::string_view directory, std::string_view prefix) {
  static std::atomic<std::uint32_t> serial{0};
  const std::string name =
      std::string(prefix) + std::to_string(ProcessId()) + "_" + std::to_string(ThreadId()) + "_";
  const std::string stem = PathText(ToPath(AbsolutePath(directory.empty() ? "." : directory)) / name);
  // A name can only be taken by a stale file of an earlier process with the same ids.
  for (int attempt = 0; attempt < 1000 && !file_; ++attempt) {
    path_ = stem + std::to_string(++serial) + ".tmp";
    file_ = FileHandle(MakeNewFile(ToPath(path_)));
    error_.assign(file_ ? 0 : errno, std::generic_category());
    if (!file_ && !FileExists(path_)) break;
  }
  if (!file_) path_.clear();
}

TemporaryFile::TemporaryFile(TemporaryFile&& other) noexcept
    : file_(std::move(other.file_)),
      path_(std::exchange(other.path_, {})),
      error_(other.error_),
      owner_(other.owner_) {}

TemporaryFile& TemporaryFile::operator=(TemporaryFile&& other) noexcept {
  if (this != &other) {
    Discard();
    file_ = std::move(other.file_);
    path_ = std::exchange(other.path_, {});
    error_ = other.error_;
    owner_ = other.owner_;
  }
  return *this;
}

void TemporaryFile::Discard() {
  file_.reset();
  // The second way needs no memory.
  if (!path_.empty() && owner_.IsRunning() && !RemoveFile(path_)) std::remove(path_.c_str());
  path_.clear();
}

}  // namespace norvlumo::platform
