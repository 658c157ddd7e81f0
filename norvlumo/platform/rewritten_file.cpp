#include "norvlumo/platform/rewritten_file.h"

#include <algorithm>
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
  std::uint8_t block[1 << 16];
  std::uint64_t offset = 0;
  for (std::size_t count; (count = std::fread(block, 1, sizeof block, source)) > 0; offset += count) {
    if (!WriteFileAt(target, offset, {block, count})) return false;
  }
  return std::feof(source) != 0;
}

// Takes the room that a longer content needs, while the old one is still there.
bool AppendZeros(std::string_view path, std::uint64_t count) {
  static constexpr char kZeros[1 << 16] = {};
  FileHandle file = OpenFile(path, "ab");
  for (std::size_t size = 0; file && count > 0; count -= size) {
    size = static_cast<std::size_t>(std::min<std::uint64_t>(count, sizeof kZeros));
    if (std::fwrite(kZeros, 1, size, file.get()) != size) return false;
  }
  return file && CloseFile(std::move(file));
}

}  // namespace

bool RewrittenFile::Open(std::string_view path, std::string_view temporaryFolder) {
  Discard();
  temporaryFolder_ = AbsolutePath(temporaryFolder);
  path_ = AbsolutePath(path);
  native_ = ToPath(path_);
  existed_ = FileExists(path_);
  file_ = OpenFile(path_, "ab");
  if (!file_) return false;
  writer_ = {};
  owner_ = {};
  progress_ = Progress::kUntouched;

  native_ = FollowLink(std::move(native_));
  path_ = PathText(native_);
  return true;
}

bool RewrittenFile::Append(std::span<const std::uint8_t> bytes) {
  std::FILE* const content = Content();
  return content != nullptr && writer_.Append(content, bytes);
}

bool RewrittenFile::Patch(std::uint64_t offset, std::span<const std::uint8_t> bytes) {
  std::FILE* const content = Content();
  return content != nullptr && writer_.Flush(content) && WriteFileAt(content, offset, bytes);
}

std::FILE* RewrittenFile::Content() {
  if (progress_ == Progress::kUntouched && !Begin()) return nullptr;
  return progress_ == Progress::kInPlace ? file_.get() : successor_.File();
}

bool RewrittenFile::Begin() {
  if (!owner_.IsRunning()) return false;
  // An empty file and a device have nothing to lose.
  if (FileSize(path_).value_or(0) == 0) return BeginInPlace();
  successor_ = TemporaryFile(PathText(native_.parent_path()), "~");
  const bool isForbidden = !successor_.IsOpen() && IsForbidden(successor_.Error());
  if (isForbidden) successor_ = TemporaryFile(temporaryFolder_, "~");
  if (!successor_.IsOpen()) return false;

  // The owner first: who gives a file away takes some of its permissions with it. Not every file system has
  // either.
  CopyOwner(native_, ToPath(successor_.Path()));
  std::error_code error;
  const fs::perms permissions = fs::status(native_, error).permissions();
  if (!error) fs::permissions(ToPath(successor_.Path()), permissions, error);
  progress_ = isForbidden ? Progress::kApart : Progress::kBeside;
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
  if (progress_ == Progress::kBeside) {
    const std::error_code error = MoveOver(ToPath(successor_.Path()), native_);
    if (!IsForbidden(error)) return !error;
  }
  return WriteOver();
}

bool RewrittenFile::TakeRoom() {
  const std::uint64_t size = NativeStatus(native_).size, newSize = StatusOf(successor_.Path()).size;
  if (!oldSize_) oldSize_ = size;
  return newSize <= size || AppendZeros(path_, newSize - size);
}

bool RewrittenFile::WriteOver() {
  const FileHandle source = OpenFile(successor_.Path(), "rb");
  file_ = OpenFile(path_, "rb+");
  if (!source || !file_ || !TakeRoom()) return false;
  // Windows cuts no file that a program has in its memory: this has to show while the old content is there.
  std::error_code error;
  fs::resize_file(native_, StatusOf(successor_.Path()).size, error);
  if (error) return false;
  oldSize_.reset();
  progress_ = Progress::kInPlace;
  return CopyContent(source.get(), file_.get()) && CloseFile(std::move(file_));
}

bool RewrittenFile::Finish() {
  const bool hasContent = successor_.IsOpen() || progress_ == Progress::kInPlace;
  // The disk has the new content before that takes the old one's name: else the power could take both.
  const bool mustBeSynced = successor_.IsOpen() && progress_ == Progress::kBeside;
  // Both files: Windows renames none over one that is open.
  const bool isWhole = (!hasContent || writer_.Flush(Content())) &&
                       (!mustBeSynced || SyncFile(successor_.File())) && successor_.Close() &&
                       CloseFile(std::move(file_)) && (progress_ != Progress::kApart || TakeRoom());
  if (!isWhole) Discard();
  return isWhole;
}

bool RewrittenFile::Commit() {
  const bool isBeside = progress_ == Progress::kBeside || progress_ == Progress::kApart;
  const bool isInPlace = progress_ != Progress::kNone && Finish() && (!isBeside || TakeOverSuccessor());
  if (isInPlace) progress_ = Progress::kNone;
  Discard();
  return isInPlace;
}

void RewrittenFile::Discard() noexcept {
  file_.reset();
  successor_.Discard();
  const Progress progress = std::exchange(progress_, Progress::kNone);
  const std::optional<std::uint64_t> oldSize = std::exchange(oldSize_, std::nullopt);
  if (!owner_.IsRunning()) return;
  std::error_code error;
  if (oldSize) fs::resize_file(native_, *oldSize, error);
  // Of a file that was never written to, only the empty one that Open made: another document of the same path
  // may have been closed since.
  const bool isOwn = progress == Progress::kInPlace ||
                     (progress == Progress::kUntouched && !existed_ && NativeStatus(native_).size == 0);
  if (!isOwn || RemoveRegularFile(native_)) return;
  fs::resize_file(native_, 0, error);  // the folder may forbid to remove it
}

}  // namespace norvlumo::platform
