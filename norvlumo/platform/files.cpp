#include "norvlumo/platform/files.h"

#include <atomic>
#include <cerrno>
#include <system_error>
#include <utility>

#include "norvlumo/platform/files_system.h"
#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/platform/process.h"
#include "norvlumo/platform/rewritten_file.h"

namespace norvlumo::platform {

std::string PathText(const std::filesystem::path& path) {
  const std::u8string text = path.u8string();
  return std::string(text.begin(), text.end());
}

std::string AbsolutePath(std::string_view path) {
  const auto full = FullPath(ToPath(path));
  return full ? PathText(*full) : std::string(path);
}

std::filesystem::path FollowLink(std::filesystem::path path) {
  if (std::error_code error; std::filesystem::is_symlink(path, error)) {
    if (std::filesystem::path real = std::filesystem::canonical(path, error); !error) return real;
  }
  return path;
}

FileHandle OpenFile(std::string_view path, const char* mode) {
  if (path.empty() || path.find('\0') != std::string_view::npos) return nullptr;
  const std::filesystem::path native = ToPath(path);
  const FileKind kind = NativeStatus(native).kind;
  const bool isUnreadable = kind == FileKind::kDevice && *mode == 'r';
  if (kind == FileKind::kFolder || kind == FileKind::kPipe || isUnreadable) return nullptr;
  return FileHandle(OpenNative(native, mode));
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
  return CommonSpelling(AbsolutePath(path));
}

std::string PlaceIdentity(std::string_view path) {
  const std::filesystem::path place = FollowLink(ToPath(AbsolutePath(path)));
  return FileIdentity(PathText(place.parent_path())) + '/' + CommonSpelling(PathText(place.filename()));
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
