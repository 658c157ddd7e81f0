// The container directory, the end of every document's file: it names each stream and tells where its bytes
// stand. Readers find a stream here and nowhere else. Most significant byte first:
//
//   "CATIA_V5 CB0001"  u16 78, 1000, 64, 12, count, count + 1
//   u32 end of the file less a distance that the kind of document gives, u32 end of the file
//   29 zeros  u32 86, 1  90 zeros  entries  "CB__END" and a zero
//
//   entry:  u32 kind, size, 0  24 bytes of time stamps  u32 18, in a CGR 17  32 zeros
//           u32 length of the name  name as 16-bit characters with a zero at the end
//           u32 length of what follows  u32 number  u16 kind
//           u32 kind, size, 0  24 bytes of time stamps  u32 18  32 zeros
//           u32 1, offset, size, size, 0  unless the stream is empty
//           u32 1 in most documents, where the stream is not empty  u32 link
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace norvlumo {

class OutputFile;
struct StreamSegment;

// Three time stamps as 16 hex digits each, often the same one.
struct StreamStamps {
  std::string_view first;
  std::string_view second = first;
  std::string_view third = first;
};

struct DirectoryRow {
  enum Kind : std::uint16_t { kList = 1, kData = 2 };  // a list of streams, or any other

  Kind kind;
  std::uint32_t link;
  StreamStamps stamps;
  std::string_view name;
};

struct DirectoryForm {
  std::uint32_t distance;
  bool marksStreams = true;  // with a 1 behind the segment
  // A CGR counts the distance from the start of its directory, and may lie inside another file.
  bool isOfCgr = false;
  std::uint32_t start = 0;         // of the file in the output; all offsets count from here
  std::uint32_t paddedLength = 0;  // zeros fill a shorter directory
};

// Appends the directory to a file, and tells its length in the file's header; closing the document tells its
// place. A row stands for the stream of its name; where names repeat, rows and streams have the same order.
// The last row is linked to the end. Throws std::logic_error when a row has no stream or a stream no row.
void AppendDirectory(OutputFile& output, std::span<const DirectoryRow> rows, const DirectoryForm& form);
// The same for streams that the output has not noted.
void AppendDirectory(OutputFile& output, std::span<const StreamSegment> streams,
                     std::span<const DirectoryRow> rows, const DirectoryForm& form);

}  // namespace norvlumo
