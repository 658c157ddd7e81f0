// The linker sends the library's calls here. One that fails loses the bytes that wait in the file's buffer,
// and leaves no mark on the file: only its result tells.
#include "tests/failures/failing_disk.h"

#include <fcntl.h>
#include <stdio_ext.h>
#include <unistd.h>

#include <cstdio>

namespace {

using norvlumo::testing::disk;

// The wrappers below ask here before they pass a call on, and the shared disk state answers. A
// positive callsLeft is counted down, a negative one lets everything pass, and zero fails. With 2,
// two calls pass and the third fails; then callsLeft becomes -1 and the disk works again, or with
// staysBroken it remains 0 and every further counted call fails.
bool Fails(std::string_view call) {
  if (disk.callsLeft > 0) {
    --disk.callsLeft;
    return false;
  }
  if (disk.callsLeft < 0) return false;
  if (!disk.staysBroken) disk.callsLeft = -1;
  if (disk.failedCall.empty()) disk.failedCall = call;
  errno = disk.error;
  return true;
}

bool Fails(std::string_view call, int file) {
  // Files open only for reading are neither counted nor failed. An idle disk is found out first,
  // which saves the system call.
  return disk.callsLeft >= 0 && (fcntl(file, F_GETFL) & O_ACCMODE) != O_RDONLY && Fails(call);
}

bool Fails(std::string_view call, std::FILE* file) {
  if (!Fails(call, fileno(file))) return false;
  // Otherwise a later close would still write the waiting bytes, and the loss would not show.
  __fpurge(file);
  return true;
}

}  // namespace

extern "C" {

// With the linker's wrap option, calls to fopen arrive at __wrap_fopen, and __real_fopen names the
// library's own.
decltype(fopen) __real_fopen;
decltype(fwrite) __real_fwrite;
decltype(fflush) __real_fflush;
decltype(fseeko) __real_fseeko;
decltype(fread) __real_fread;
decltype(fclose) __real_fclose;
decltype(pread) __real_pread;
decltype(pwrite) __real_pwrite;
decltype(fsync) __real_fsync;
decltype(chown) __real_chown;

std::FILE* __wrap_fopen(const char* path, const char* mode) {
  // Every path starts with an empty string, so an unset folder has to be ruled out first.
  if (!disk.fixedFolder.empty() && std::string_view(path).starts_with(disk.fixedFolder)) {
    errno = mode[0] == 'w' ? EACCES : ENOSPC;
    if (mode[0] == 'w' || (mode[0] == 'a' && disk.isFull)) return nullptr;
  }
  // A mode such as "r+" is not counted here, but later calls on that file are, as it is open for
  // writing.
  return mode[0] != 'r' && Fails("open") ? nullptr : __real_fopen(path, mode);
}

std::size_t __wrap_fwrite(const void* items, std::size_t size, std::size_t count, std::FILE* file) {
  // A failing write is a short one: of 10 items 5 are written and reported, of 1 none.
  return __real_fwrite(items, size, Fails("write", file) ? count / 2 : count, file);
}

int __wrap_fflush(std::FILE* file) {
  return file != nullptr && Fails("flush", file) ? EOF : __real_fflush(file);
}

int __wrap_fseeko(std::FILE* file, off_t offset, int origin) {
  return Fails("seek", file) ? -1 : __real_fseeko(file, offset, origin);
}

std::size_t __wrap_fread(void* items, std::size_t size, std::size_t count, std::FILE* file) {
  return Fails("read", file) ? 0 : __real_fread(items, size, count, file);
}

int __wrap_fclose(std::FILE* file) {
  // Asked before the close, while the file still has a descriptor. The real close follows in
  // either case, so that nothing stays open.
  const bool fails = Fails("close", file);
  return __real_fclose(file) != 0 || fails ? EOF : 0;
}

ssize_t __wrap_pread(int file, void* bytes, std::size_t count, off_t offset) {
  return Fails("read", file) ? -1 : __real_pread(file, bytes, count, offset);
}

ssize_t __wrap_pwrite(int file, const void* bytes, std::size_t count, off_t offset) {
  return Fails("write", file) ? -1 : __real_pwrite(file, bytes, count, offset);
}

int __wrap_fsync(int file) { return Fails("sync", file) ? -1 : __real_fsync(file); }

int __wrap_chown(const char* path, uid_t owner, gid_t group) {
  ++disk.filesGivenAway;
  return __real_chown(path, owner, group);
}

// It is called from inside the standard library, which the linker leaves as it is.
[[gnu::visibility("default")]] int rename(const char* from, const char* to) noexcept {
  // Calls renameat, because rename would lead back to this function.
  return Fails("rename") ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}

}  // extern "C"
