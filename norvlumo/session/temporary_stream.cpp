#include "norvlumo/session/temporary_stream.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "norvlumo/records/errors.h"
#include "norvlumo/session/output_file.h"

namespace norvlumo {

bool TemporaryStream::Open(std::string_view directory, std::string_view prefix) {
  file_ = platform::TemporaryFile(directory, prefix);
  size_ = 0;
  readPosition_.reset();
  return file_.IsOpen();
}

void TemporaryStream::Append(std::span<const std::uint8_t> bytes) {
  if (!IsOpen()) throw WriteError("a temporary file is not open");
  if (bytes.empty()) return;
  if (bytes.size() > std::numeric_limits<std::uint32_t>::max() - size_ ||
      std::fwrite(bytes.data(), 1, bytes.size(), file_.File()) != bytes.size()) {
    // Some of the bytes may have arrived, and earlier ones be lost: what follows must not look complete.
    Discard();
    isLost_ = true;
    throw WriteError("a temporary file cannot be written");
  }
  size_ += static_cast<std::uint32_t>(bytes.size());
}

void TemporaryStream::CopyTo(OutputFile& output, std::uint32_t offset, std::uint32_t size) {
  const auto refuse = [] { throw WriteError("a temporary file cannot be read back"); };
  if (!IsOpen() || (!readPosition_ && std::fflush(file_.File()) != 0)) refuse();
  if (std::exchange(readPosition_, offset + size) != offset && !platform::SeekFile(file_.File(), offset))
    refuse();
  std::uint8_t block[1 << 16];
  for (std::uint32_t left = size; left > 0;) {
    const std::size_t count = std::fread(block, 1, std::min<std::size_t>(left, sizeof block), file_.File());
    if (count == 0) refuse();
    output.Append({block, count});
    left -= static_cast<std::uint32_t>(count);
  }
}

void TemporaryStream::MoveTo(OutputFile& output) {
  CopyTo(output, 0, size_);
  Discard();
}

void TemporaryStream::Discard() {
  file_.Discard();
  size_ = 0;
}

}  // namespace norvlumo
