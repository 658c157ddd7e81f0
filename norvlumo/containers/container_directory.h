// The container directory, the end of every document's file: it names each stream and tells where its bytes
// stand. Readers find a stream here and nowhere else. Most significant byte first:
//
//   "CATIA_V5 CB0001"  u16 78, 1000, 64, 12, count, count + 1
//   u32 length of all streams that are no storages, u32 end of the file
//   29 zeros  u32 86, 1  90 zeros  entries  "CB__END" and a zero
//
//   entry:  u32 kind, size, 0  times  u32 18, in a CGR 17  32 zeros
//           u32 length of the name  name as 16-bit characters with a zero at the end
//           u32 length of what follows  u32 number  u16 kind
//           u32 kind, size, 0  times  u32 18  32 zeros
//           u32 1, offset, size, size, 0  unless the stream is empty
//           u32 1 up to V5R16, where the stream is not empty
//           u32 number of the storage that holds the next entry; of the last one the length up to the end
//           mark
//   times:  three times the save, in units of 100 ns since 1601, the lower half first; the first entry has it
//           once, and 16 zeros
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/containers/storage_tree.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

class OutputFile;
struct StreamSegment;

struct DirectoryForm {
  std::uint32_t savedAt;  // seconds since 1970
  Release release;
  std::uint32_t code = 18, codeOfOutermost = code;
  // A CGR may lie inside another file.
  std::uint32_t start = 0;         // of the file in the output; all offsets count from here
  std::uint32_t paddedLength = 0;  // zeros fill a shorter directory
};

// Appends the directory to a file, and tells its place and length in the file's header. An entry of the tree
// stands for the stream of its name; where names repeat, entries and streams have the same order. Throws
// std::logic_error when an entry has no stream or a stream no entry.
void AppendDirectory(OutputFile& output, const StorageTree& storages, const DirectoryForm& form);
// The same for streams that the output has not noted.
void AppendDirectory(OutputFile& output, std::span<const StreamSegment> streams, const StorageTree& storages,
                     const DirectoryForm& form);

}  // namespace norvlumo
