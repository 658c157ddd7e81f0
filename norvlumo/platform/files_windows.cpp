#include <fcntl.h>
#include <io.h>
#include <share.h>
#include <sys/stat.h>
#include <windows.h>

#include <limits>
#include <new>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/file_status.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/platform/files_system.h"
#include "norvlumo/platform/windows_text.h"

namespace norvlumo::platform {
namespace {

struct SearchCloser {
  void operator()(HANDLE search) const noexcept { FindClose(search); }
};

}  // namespace

std::FILE* OpenNative(const std::filesystem::path& path, const char* mode) {
  const std::wstring wideMode(mode, mode + std::char_traits<char>::length(mode));
  std::FILE* const file = _wfsopen(path.c_str(), wideMode.c_str(), _SH_DENYNO);
  // A program that the host starts would get it, too, and nobody could move or remove it until that ends.
  if (file != nullptr) {
    SetHandleInformation(reinterpret_cast<HANDLE>(_get_osfhandle(_fileno(file))), HANDLE_FLAG_INHERIT, 0);
  }
  return file;
}

// Not every C runtime knows the mode "x".
std::FILE* MakeNewFile(const std::filesystem::path& path) {
  int descriptor = -1;
  _wsopen_s(&descriptor, path.c_str(), _O_CREAT | _O_EXCL | _O_RDWR | _O_BINARY | _O_NOINHERIT, _SH_DENYNO,
            _S_IREAD | _S_IWRITE);
  std::FILE* const file = descriptor < 0 ? nullptr : _fdopen(descriptor, "wb+");
  // A process may open fewer streams than descriptors. What stayed would look like a name that was taken.
  if (descriptor >= 0 && file == nullptr) {
    _close(descriptor);
    RemoveRegularFile(path);
  }
  return file;
}

// std::filesystem::absolute takes a share for a folder of the current drive.
std::optional<std::filesystem::path> FullPath(const std::filesystem::path& path) {
  return FilledText(
      [&](wchar_t* text, DWORD size) { return GetFullPathNameW(path.c_str(), size, text, nullptr); });
}

std::string CommonSpelling(std::string path) { return InSmallLetters(path); }

std::filesystem::path ToPath(std::string_view utf8) try {
  return std::filesystem::path(std::u8string(utf8.begin(), utf8.end()));
} catch (const std::system_error&) {
  return std::filesystem::path(std::string(utf8));
}

// There is no fork, and without a buffer each character would be written by itself.
FileHandle OpenUnbuffered(std::string_view path, const char* mode) { return OpenFile(path, mode); }

std::string PlainFolderPath(std::string_view path) {
  // A drive alone would be the folder that is current there.
  const std::string_view root = path.ends_with(':') ? "\\" : "";
  const std::filesystem::path plain =
      ToPath(AbsolutePath(path.empty() ? "." : std::string(path).append(root)));
  return PathText(plain.has_filename() ? plain : plain.parent_path());
}

// libstdc++ lists folders in functions that may not throw: a lack of memory would end the process there.
std::vector<std::string> ListFolder(std::string_view path) {
  std::vector<std::string> names;
  WIN32_FIND_DATAW entry;
  const HANDLE found = FindFirstFileW((ToPath(path) / L"*").c_str(), &entry);
  if (found == INVALID_HANDLE_VALUE && GetLastError() == ERROR_NOT_ENOUGH_MEMORY) throw std::bad_alloc();
  if (found == INVALID_HANDLE_VALUE) return names;
  const std::unique_ptr<void, SearchCloser> search(found);
  do {
    std::string name = PathText(entry.cFileName);
    if (name != "." && name != "..") names.push_back(std::move(name));
  } while (FindNextFileW(found, &entry));
  return names;
}

bool HasFileAccess(std::string_view path, int mode) { return _waccess(ToPath(path).c_str(), mode) == 0; }

bool SeekFile(std::FILE* file, std::int64_t offset, int origin) {
  return _fseeki64(file, offset, origin) == 0;
}

std::optional<std::uint64_t> FileSize(std::FILE* file) {
  const std::int64_t size = SeekFile(file, 0, SEEK_END) ? _ftelli64(file) : -1;
  if (size < 0) return std::nullopt;
  return static_cast<std::uint64_t>(size);
}

bool ReadFileAt(std::FILE* file, std::uint64_t offset, std::span<std::uint8_t> target) {
  if (offset > std::numeric_limits<std::int64_t>::max() - target.size()) return false;
  return SeekFile(file, static_cast<std::int64_t>(offset)) &&
         std::fread(target.data(), 1, target.size(), file) == target.size();
}

bool WriteFileAt(std::FILE* file, std::uint64_t offset, std::span<const std::uint8_t> bytes) {
  return SeekFile(file, static_cast<std::int64_t>(offset)) &&
         std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() && std::fflush(file) == 0;
}

// Why it failed nothing tells.
bool SyncFile(std::FILE* file) {
  _commit(_fileno(file));
  return true;
}

void TemporaryFile::LoseName() {}

int OpenDescriptor(std::string_view path, int flags, int permission) {
  int descriptor = -1;
  _wsopen_s(&descriptor, ToPath(path).c_str(), flags, _SH_DENYNO, permission);
  return descriptor;
}

}  // namespace norvlumo::platform
