// Bytes that wait in a temporary file until the document is written: geometry records, their attributes,
// meshes.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/platform/file_writer.h"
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
  // The stream is lost then, too.
  void Discard();

private:
  // Those from the offset on which are read back at once.
  std::span<const std::uint8_t> ReadBlock(std::uint32_t offset);

  platform::TemporaryFile file_;
  platform::FileWriter writer_;
  std::uint32_t size_ = 0;
  bool isLost_ = false;
  std::vector<std::uint8_t> block_;  // what was read back last
  std::uint32_t blockOffset_ = 0;
};

}  // namespace norvlumo
