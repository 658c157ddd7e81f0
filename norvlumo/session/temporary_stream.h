// Bytes that wait in a temporary file until the document is written: geometry records, their attributes,
// meshes.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/platform/files.h"

namespace norvlumo {

class OutputFile;

class TemporaryStream {
public:
  // Makes a file of its own in the folder; false when that fails.
  bool Open(std::string_view directory, std::string_view prefix);
  bool IsOpen() const { return file_.IsOpen(); }

  // Throws WriteError when the disk refuses the bytes; the stream is lost then, and all further use throws.
  void Append(std::span<const std::uint8_t> bytes);
  std::uint32_t Size() const { return size_; }

  bool IsLost() const { return isLost_; }

  // Copies some of the bytes to the end of a document's file. Nothing can be appended afterwards.
  void CopyTo(OutputFile& output, std::uint32_t offset, std::uint32_t size);
  // Copies everything to the end of a document's file, and forgets it.
  void MoveTo(OutputFile& output);
  void Discard();

private:
  platform::TemporaryFile file_;
  std::uint32_t size_ = 0;
  bool isLost_ = false;
  std::optional<std::uint32_t> readPosition_;  // once bytes are read back
};

}  // namespace norvlumo
