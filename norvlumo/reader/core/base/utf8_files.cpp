/*
 * Passes a path to the platform layer only after IsUtf8 accepts it, so a null path fails just as
 * badly encoded text does. Status turns yes-or-no results into 0 or -1. The functions that open
 * something report failure as null, false or -1 instead.
 */
#include "norvlumo/reader/core/base/utf8_files.h"

#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/base/text_conversion.h"

namespace platform = norvlumo::platform;

namespace {

bool IsUtf8(const char* text) { return text != nullptr && Utf8ToWide(text).has_value(); }

int Status(bool done) { return done ? 0 : -1; }

}  // namespace

int AccessUtf8(const char* path, int mode) {
  return Status(IsUtf8(path) && platform::HasFileAccess(path, mode));
}
int RemoveFileUtf8(const char* path) { return Status(IsUtf8(path) && platform::RemoveFile(path)); }
int MakeDirUtf8(const char* path) { return Status(IsUtf8(path) && platform::MakeDirectory(path)); }
int RemoveDirUtf8(const char* path) { return Status(IsUtf8(path) && platform::RemoveEmptyDirectory(path)); }
int ChangeDirUtf8(const char* path) { return Status(IsUtf8(path) && platform::ChangeDirectory(path)); }

platform::FileHandle OpenFileSharedUtf8(const char* path, const char* mode) {
  return IsUtf8(path) && IsUtf8(mode) ? platform::OpenFile(path, mode) : nullptr;
}

bool OpenStreamUtf8(const char* path, std::ios::openmode mode, std::ifstream& stream) {
  if (!IsUtf8(path)) return false;
  stream.open(platform::ToPath(path), mode);
  if (stream) return true;
  // A failed open sets failbit, which would make later reads from the stream fail until it is
  // cleared.
  stream.clear();
  return false;
}

int OpenHandleUtf8(const char* path, int flags, int permission) {
  return IsUtf8(path) ? platform::OpenDescriptor(path, flags, permission) : -1;
}

char* GetCurrentDirUtf8(char* buffer, std::size_t size) {
  const auto directory = platform::CurrentDirectory();
  if (!directory) return nullptr;
  // Size 0 is settled before the buffer is looked at, so the buffer may be null here.
  if (size == 0) return platform::CopyTextToHost(*directory);
  // A path as long as the size is refused, because the terminator needs a byte: 10 characters need
  // a size of 11.
  if (buffer == nullptr || directory->size() >= size) return nullptr;
  buffer[directory->copy(buffer, directory->size())] = '\0';
  return buffer;
}
