#include "norvlumo/platform/file_writer.h"

#include "norvlumo/platform/files.h"

namespace norvlumo::platform {

bool FileWriter::Append(std::FILE* file, std::span<const std::uint8_t> bytes) {
  if (waiting_.size() + bytes.size() > kBlockSize && !Flush(file)) return false;
  if (bytes.size() >= kBlockSize) return Write(file, bytes);
  waiting_.reserve(kBlockSize);
  waiting_.insert(waiting_.end(), bytes.begin(), bytes.end());
  return true;
}

bool FileWriter::Flush(std::FILE* file) {
  if (waiting_.empty()) return true;
  const bool isWritten = Write(file, waiting_);
  waiting_.clear();
  return isWritten;
}

bool FileWriter::Write(std::FILE* file, std::span<const std::uint8_t> bytes) {
  const std::uint64_t offset = written_;
  written_ += bytes.size();
  return owner_.IsRunning() && WriteFileAt(file, offset, bytes);
}

}  // namespace norvlumo::platform
