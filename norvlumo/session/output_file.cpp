#include "norvlumo/session/output_file.h"

#include <cassert>
#include <limits>
#include <utility>

#include "norvlumo/records/errors.h"
#include "norvlumo/session/temporary_directory.h"

namespace norvlumo {

bool OutputFile::Open(std::string_view path) {
  size_ = 0;
  streams_.clear();
  if (!file_.Open(path, FolderForTemporaryFiles())) return false;
  place_ = platform::PlaceIdentity(file_.Path());
  return true;
}

void OutputFile::Append(std::span<const std::uint8_t> bytes) {
  if (bytes.size() > std::numeric_limits<std::uint32_t>::max() - size_) {
    throw WriteError("the document passes the size that its format can hold");
  }
  if (!file_.Append(bytes)) throw WriteError("the document's file cannot be written");
  size_ += static_cast<std::uint32_t>(bytes.size());
}

const StreamSegment& OutputFile::AppendStream(std::string name, std::span<const std::uint8_t> bytes) {
  const std::uint32_t offset = size_;
  Append(bytes);
  return NoteStream(std::move(name), offset);
}

const StreamSegment& OutputFile::NoteStream(std::string name, std::uint32_t offset) {
  assert(offset <= size_);
  return streams_.emplace_back(StreamSegment{std::move(name), offset, size_ - offset});
}

void OutputFile::Patch(std::uint32_t offset, std::span<const std::uint8_t> bytes) {
  if (offset > size_ || bytes.size() > size_ - offset) {
    throw WriteError("only written bytes can be patched");
  }
  if (!file_.Patch(offset, bytes)) throw WriteError("the document's file cannot be patched");
}

}  // namespace norvlumo
