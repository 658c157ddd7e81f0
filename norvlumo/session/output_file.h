// The file that a document is written to, front to back. It counts its own bytes, notes where each stream
// stands, and remembers the first write that failed, so that a full disk ends as an error and not as a
// shorter document.
//
// An existing file keeps its content until Close succeeds. What is not closed is incomplete, and goes with
// the object.
#pragma once

#include <cassert>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/platform/rewritten_file.h"

namespace norvlumo {

// A stream as it lies in the file; the container directory is made from these.
struct StreamSegment {
  std::string name;
  std::uint32_t offset;
  std::uint32_t size;
};

class OutputFile {
public:
  // False when the file can neither be written nor made.
  bool Open(std::string_view path);
  bool IsOpen() const { return file_.IsOpen(); }
  // Absolute.
  const std::string& Path() const { return file_.Path(); }
  // See platform::PlaceIdentity.
  const std::string& Place() const { return place_; }

  // Appends bytes. Throws WriteError when the disk refuses them or the file would pass 4 GiB.
  void Append(std::span<const std::uint8_t> bytes);
  // Appends a whole stream and notes its place under its name.
  const StreamSegment& AppendStream(std::string name, std::span<const std::uint8_t> bytes);
  // Notes bytes already appended, from an offset to the current end, as a stream.
  const StreamSegment& NoteStream(std::string name, std::uint32_t offset);
  // The last stream takes in what was appended after it.
  void ExtendStream() {
    assert(!streams_.empty());
    streams_.back().size = size_ - streams_.back().offset;
  }
  // Overwrites bytes written before.
  void Patch(std::uint32_t offset, std::span<const std::uint8_t> bytes);

  std::uint32_t Size() const { return size_; }
  const std::vector<StreamSegment>& Streams() const { return streams_; }

  // Both give false, and are as Discard, when bytes were lost. After the first all bytes are on the disk, and
  // an existing file still has its content; the second replaces it.
  [[nodiscard]] bool Finish() { return file_.Finish(); }
  [[nodiscard]] bool Close() { return file_.Commit(); }
  // Closes the file and removes what was written.
  void Discard() noexcept { file_.Discard(); }

private:
  platform::RewrittenFile file_;
  std::string place_;
  std::uint32_t size_ = 0;
  std::vector<StreamSegment> streams_;
};

}  // namespace norvlumo
