#include "norvlumo/platform/rewritten_file.h"

#include <system_error>
#include <utility>

#include "norvlumo/platform/file_status.h"

namespace norvlumo::platform {
namespace {

namespace fs = std::filesystem;

// By a rule, that is, and not for lack of room or by a fault of the disk.
bool IsForbidden(const std::error_code& error) {
  return error == std::errc::permission_denied || error == std::errc::operation_not_permitted ||
         error == std::errc::read_only_file_system || error == std::errc::device_or_resource_busy;
}

bool CopyContent(std::FILE* source, std::FILE* target) {
  char block[1 << 16];
  while (const std::size_t count = std::fread(block, 1, sizeof block, source)) {
    if (std::fwrite(block, 1, count, target) != count) return false;
  }
  return std::feof(source) != 0;
}

}  // namespace

bool RewrittenFile::Open(std::string_view path) {
  Discard();
  path_ = AbsolutePath(path);
  native_ = ToPath(path_);
  existed_ = FileExists(path_);
  file_ = OpenFile(path_, "ab");
  if (!file_) return false;
  progress_ = Progress::kUntouched;

  if (std::error_code error; fs::is_symlink(native_, error)) {
    if (fs::path real = fs::canonical(native_, error); !error) {
      path_ = PathText(real);
      native_ = std::move(real);
    }
  }
  return true;
}

std::FILE* RewrittenFile::Content() {
  if (progress_ == Progress::kUntouched && !Begin()) return nullptr;
  return progress_ == Progress::kBeside ? successor_.File() : file_.get();
}

bool RewrittenFile::Begin() {
  // An empty file and a device have nothing to lose.
  if (FileSize(path_).value_or(0) == 0) return BeginInPlace();
  successor_ = TemporaryFile(PathText(native_.parent_path()), "~");
  if (!successor_.IsOpen()) return IsForbidden(successor_.Error()) && BeginInPlace();

  std::error_code error;  // not every file system has permissions
  const fs::perms permissions = fs::status(native_, error).permissions();
  if (!error) fs::permissions(ToPath(successor_.Path()), permissions, error);
  progress_ = Progress::kBeside;
  return true;
}

bool RewrittenFile::BeginInPlace() {
  FileHandle emptied = OpenFile(path_, "wb");
  if (!emptied) return false;
  file_ = std::move(emptied);
  progress_ = Progress::kInPlace;
  return true;
}

bool RewrittenFile::TakeOverSuccessor() {
  file_.reset();  // Windows renames no file over one that is open
  if (!successor_.Close()) return false;
  std::error_code error;
  fs::rename(ToPath(successor_.Path()), native_, error);
  if (!IsForbidden(error)) return !error;

  const FileHandle source = OpenFile(successor_.Path(), "rb");
  return source && BeginInPlace() && CopyContent(source.get(), file_.get());
}

bool RewrittenFile::Commit() {
  const bool isWhole = (progress_ != Progress::kBeside || TakeOverSuccessor()) && CloseFile(std::move(file_));
  if (isWhole) progress_ = Progress::kNone;
  Discard();
  return isWhole;
}

void RewrittenFile::Discard() noexcept {
  file_.reset();
  successor_.Discard();
  const Progress progress = std::exchange(progress_, Progress::kNone);
  // Of a file that was never written to, only the empty one that Open made: another document of the same path
  // may have been closed since.
  const bool isOwn = progress == Progress::kInPlace ||
                     (progress == Progress::kUntouched && !existed_ && StatusOf(native_).size == 0);
  if (isOwn) RemoveRegularFile(native_);
}

}  // namespace norvlumo::platform
