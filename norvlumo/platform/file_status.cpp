#include "norvlumo/platform/file_status.h"

#ifdef _WIN32
#include <windows.h>

#include <cstddef>
#else
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace norvlumo::platform {

#ifdef _WIN32

namespace {

constexpr std::uint64_t Join(DWORD high, DWORD low) { return std::uint64_t{high} << 32 | low; }

FileStatus StatusOf(HANDLE file) {
  const DWORD type = GetFileType(file);
  if (type == FILE_TYPE_PIPE) return {.kind = FileKind::kPipe};
  BY_HANDLE_FILE_INFORMATION found;
  if (type != FILE_TYPE_DISK || !GetFileInformationByHandle(file, &found)) return {.kind = FileKind::kDevice};
  const bool isFolder = (found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
  FileStatus status{
      .kind = isFolder ? FileKind::kFolder : FileKind::kRegular,
      .size = Join(found.nFileSizeHigh, found.nFileSizeLow),
      .changed = Join(found.ftLastWriteTime.dwHighDateTime, found.ftLastWriteTime.dwLowDateTime)};
  const std::uint64_t number = Join(found.nFileIndexHigh, found.nFileIndexLow);
  if (found.dwVolumeSerialNumber != 0 && number != 0) {
    status.volume = found.dwVolumeSerialNumber;
    status.number = number;
  }
  return status;
}

// Virus scanners and backups look at a new file without letting it be moved or removed.
template <typename Attempt>
DWORD ErrorAfterWaiting(Attempt attempt) {
  constexpr DWORD kPatience = 500, kPause = 10;  // milliseconds
  const ULONGLONG start = GetTickCount64();
  while (!attempt()) {
    const DWORD error = GetLastError();
    if (error != ERROR_SHARING_VIOLATION || GetTickCount64() - start >= kPatience) return error;
    Sleep(kPause);
  }
  return ERROR_SUCCESS;
}

}  // namespace

FileStatus NativeStatus(const std::filesystem::path& path) noexcept {
  constexpr DWORD kNoAccess = 0;  // such a handle opens files that another program has locked, too
  constexpr DWORD kShared = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;
  DWORD errorMode = 0;  // of the host, whose user would be asked for a disk where a drive is empty
  SetThreadErrorMode(SEM_FAILCRITICALERRORS, &errorMode);
  const HANDLE file = CreateFileW(path.c_str(), kNoAccess, kShared, nullptr, OPEN_EXISTING,
                                  FILE_FLAG_BACKUP_SEMANTICS, nullptr);  // without the flag no folder opens
  SetThreadErrorMode(errorMode, nullptr);
  if (file == INVALID_HANDLE_VALUE) return {};
  const FileStatus status = StatusOf(file);
  CloseHandle(file);
  return status;
}

bool CopyOwner(const std::filesystem::path& from, const std::filesystem::path& to) noexcept {
  constexpr SECURITY_INFORMATION kBoth = OWNER_SECURITY_INFORMATION | GROUP_SECURITY_INFORMATION;
  alignas(DWORD) std::byte owners[sizeof(SECURITY_DESCRIPTOR) + 2 * SECURITY_MAX_SID_SIZE];
  DWORD size = 0;
  return GetFileSecurityW(from.c_str(), kBoth, owners, sizeof owners, &size) != 0 &&
         (SetFileSecurityW(to.c_str(), kBoth, owners) != 0 ||
          SetFileSecurityW(to.c_str(), GROUP_SECURITY_INFORMATION, owners) != 0);
}

std::error_code MoveOver(const std::filesystem::path& from, const std::filesystem::path& to) noexcept {
  const DWORD error =
      ErrorAfterWaiting([&] { return MoveFileExW(from.c_str(), to.c_str(), MOVEFILE_REPLACE_EXISTING); });
  if (error == ERROR_SUCCESS) return {};
  const bool isForbidden = error == ERROR_SHARING_VIOLATION || error == ERROR_ACCESS_DENIED;
  return std::make_error_code(isForbidden ? std::errc::permission_denied : std::errc::io_error);
}

#else

FileStatus NativeStatus(const std::filesystem::path& path) noexcept {
  struct stat found {};
  if (stat(path.c_str(), &found) != 0) return {};
  const FileKind kind = S_ISREG(found.st_mode)    ? FileKind::kRegular
                        : S_ISDIR(found.st_mode)  ? FileKind::kFolder
                        : S_ISFIFO(found.st_mode) ? FileKind::kPipe
                                                  : FileKind::kDevice;
  constexpr std::uint64_t kNanoseconds = 1'000'000'000;
  return {.kind = kind,
          .size = static_cast<std::uint64_t>(found.st_size),
          .volume = static_cast<std::uint64_t>(found.st_dev),
          .number = static_cast<std::uint64_t>(found.st_ino),
          .changed = static_cast<std::uint64_t>(found.st_mtim.tv_sec) * kNanoseconds +
                     static_cast<std::uint64_t>(found.st_mtim.tv_nsec)};
}

bool CopyOwner(const std::filesystem::path& from, const std::filesystem::path& to) noexcept {
  constexpr auto kSame = static_cast<uid_t>(-1);
  struct stat found {};
  struct stat own {};
  if (stat(from.c_str(), &found) != 0 || stat(to.c_str(), &own) != 0) return false;
  // Where a service may not give files away, the call alone can end it.
  return (own.st_uid == found.st_uid && own.st_gid == found.st_gid) ||
         (chown(to.c_str(), found.st_uid, found.st_gid) == 0 || chown(to.c_str(), kSame, found.st_gid) == 0);
}

std::error_code MoveOver(const std::filesystem::path& from, const std::filesystem::path& to) noexcept {
  std::error_code error;
  std::filesystem::rename(from, to, error);
  return error;
}

#endif

bool RemoveRegularFile(const std::filesystem::path& path) noexcept {
  if (NativeStatus(path).kind != FileKind::kRegular) return false;
#ifdef _WIN32
  return ErrorAfterWaiting([&] { return DeleteFileW(path.c_str()); }) == ERROR_SUCCESS;
#else
  return unlink(path.c_str()) == 0;
#endif
}

}  // namespace norvlumo::platform
