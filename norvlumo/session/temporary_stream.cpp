#include "norvlumo/session/temporary_stream.h"

#include <algorithm>
#include <limits>

#include "norvlumo/records/errors.h"
#include "norvlumo/session/output_file.h"

namespace norvlumo {

bool TemporaryStream::Open(std::string_view directory, std::string_view prefix) {
  file_ = platform::TemporaryFile(directory, prefix);
  file_.LoseName();
  writer_ = {};
  size_ = 0;
  return file_.IsOpen();
}

void TemporaryStream::Append(std::span<const std::uint8_t> bytes) {
  if (!IsOpen()) throw WriteError("a temporary file is not open");
  if (bytes.size() > std::numeric_limits<std::uint32_t>::max() - size_ ||
      !writer_.Append(file_.File(), bytes)) {
    // Some of the bytes may have arrived, and earlier ones be lost: what follows must not look complete.
    Discard();
    throw WriteError("a temporary file cannot be written");
  }
  size_ += static_cast<std::uint32_t>(bytes.size());
}

void TemporaryStream::CopyTo(OutputFile& output, std::uint32_t offset, std::uint32_t size) {
  if (!IsOpen()) throw WriteError("a temporary file is not open");
  while (size > 0) {
    std::span<const std::uint8_t> bytes = ReadBlock(offset);
    bytes = bytes.first(std::min<std::size_t>(bytes.size(), size));
    output.Append(bytes);
    offset += static_cast<std::uint32_t>(bytes.size());
    size -= static_cast<std::uint32_t>(bytes.size());
  }
}

std::span<const std::uint8_t> TemporaryStream::ReadBlock(std::uint32_t offset) {
  if (offset < blockOffset_ || offset - blockOffset_ >= block_.size()) {
    constexpr std::uint32_t kBlockSize = 1 << 16;
    block_.resize(offset < size_ ? std::min(size_ - offset, kBlockSize) : 0);
    blockOffset_ = offset;
    if (block_.empty() || !writer_.Flush(file_.File()) ||
        !platform::ReadFileAt(file_.File(), offset, block_)) {
      block_.clear();
      throw WriteError("a temporary file cannot be read back");
    }
  }
  return std::span(block_).subspan(offset - blockOffset_);
}

void TemporaryStream::MoveTo(OutputFile& output) {
  CopyTo(output, 0, size_);
  Discard();
}

void TemporaryStream::Discard() {
  isLost_ = true;
  file_.Discard();
  block_.clear();
  size_ = 0;
}

}  // namespace norvlumo
