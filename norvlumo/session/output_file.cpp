#include "norvlumo/session/output_file.h"

#include <limits>
#include <utility>

#include "norvlumo/records/errors.h"
#include "norvlumo/session/call.h"

namespace norvlumo {

bool OutputFile::Open(std::string_view path) {
  Discard();
  path_ = platform::AbsolutePath(path);
  existed_ = platform::FileExists(path_);
  untouched_ = true;
  file_ = platform::OpenFile(path_, "ab");
  size_ = 0;
  streams_.clear();
  return IsOpen();
}

void OutputFile::Append(std::span<const std::uint8_t> bytes) {
  if (file_ && untouched_) {
    platform::FileHandle emptied = platform::OpenFile(path_, "wb");
    if (!emptied) throw WriteError("the document's file cannot be emptied");
    file_ = std::move(emptied);
    untouched_ = false;
  }
  if (!file_) throw WriteError("the document's file is not open");
  if (bytes.empty()) return;
  if (bytes.size() > std::numeric_limits<std::uint32_t>::max() - size_) {
    throw WriteError("the document passes the size that its format can hold");
  }
  if (std::fwrite(bytes.data(), 1, bytes.size(), file_.get()) != bytes.size()) {
    throw WriteError("the document's file cannot be written");
  }
  size_ += static_cast<std::uint32_t>(bytes.size());
}

const StreamSegment& OutputFile::AppendStream(std::string name, std::span<const std::uint8_t> bytes) {
  const std::uint32_t offset = size_;
  Append(bytes);
  return NoteStream(std::move(name), offset);
}

const StreamSegment& OutputFile::NoteStream(std::string name, std::uint32_t offset) {
  return streams_.emplace_back(StreamSegment{std::move(name), offset, size_ - offset});
}

void OutputFile::Patch(std::uint32_t offset, std::span<const std::uint8_t> bytes) {
  if (!file_ || offset > size_ || bytes.size() > size_ - offset) {
    throw WriteError("only written bytes can be patched");
  }
  if (!platform::SeekFile(file_.get(), offset) ||
      std::fwrite(bytes.data(), 1, bytes.size(), file_.get()) != bytes.size() ||
      !platform::SeekFile(file_.get(), size_)) {
    throw WriteError("the document's file cannot be patched");
  }
}

bool OutputFile::Close() {
  if (platform::CloseFile(std::exchange(file_, nullptr))) return true;
  Remove();
  return false;
}

void OutputFile::Discard() noexcept {
  if (std::exchange(file_, nullptr) != nullptr) Remove();
}

// Of a file that was never written to, only the empty one that Open made: another document of the same path
// may have been closed since.
void OutputFile::Remove() noexcept {
  Guarded(0, [&] {
    if (!untouched_ || (!existed_ && platform::FileSize(path_) == 0U)) platform::RemoveFile(path_);
    return 0;
  });
}

}  // namespace norvlumo
