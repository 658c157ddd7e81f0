#include "norvlumo/session/output_file.h"

#include <limits>
#include <utility>

#include "norvlumo/session/errors.h"

namespace norvlumo {

bool OutputFile::Open(std::string_view path) {
  Discard();
  path_ = path;
  untouched_ = platform::FileExists(path);
  file_ = platform::OpenFile(path, untouched_ ? "ab" : "wb");
  size_ = 0;
  streams_.clear();
  return IsOpen();
}

void OutputFile::Append(std::span<const std::uint8_t> bytes) {
  if (file_ && std::exchange(untouched_, false)) file_ = platform::OpenFile(path_, "wb");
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
  const bool isComplete = platform::CloseFile(std::exchange(file_, nullptr));
  if (!isComplete && !untouched_) platform::RemoveFile(path_);
  return isComplete;
}

void OutputFile::Discard() {
  if (!file_) return;
  file_ = nullptr;
  if (!untouched_) platform::RemoveFile(path_);
}

}  // namespace norvlumo
