/*
 * Opens a document's container into a record and then reads its streams by number. A number below
 * the count of the file's block streams names one of those; the numbers after them name containers
 * whose bytes the directory itself keeps. The read functions therefore look for a block first and
 * turn to the container list only when there is none. All of them depend on the lists that
 * OpenDocumentContainer fills, and they open the file anew for block data, while directory data
 * comes from the record's memory.
 */
#include "norvlumo/reader/core/container/container_streams.h"

#include <algorithm>

#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_file.h"

namespace {

const BlockStream* FindBlockStream(std::int32_t stream, const V5ContainerStruct& record) {
  return norvlumo::ElementAt(record.streams, stream);
}

// The container whose data the stream is, or null.
const ContainerEntry* FindStreamContainer(std::int32_t stream, const V5ContainerStruct& record) {
  // Two lookups in a row: stream number to container number, then container number to entry. A
  // stream that belongs to no container holds -1 in the first list, so the second lookup yields
  // null for it.
  const std::int32_t* container = norvlumo::ElementAt(record.streamContainers, stream);
  return container == nullptr ? nullptr : norvlumo::ElementAt(record.containers, *container);
}

std::optional<std::vector<std::uint8_t>> ReadStream(std::int32_t stream, std::uint64_t limit,
                                                    const V5ContainerStruct& record) {
  using Bytes = std::vector<std::uint8_t>;
  if (const BlockStream* block = FindBlockStream(stream, record)) {
    const auto file = ReopenRecordFile(record);
    // A file that cannot be opened counts as an empty stream here, while ReadContainerData reports
    // nothing in the same case. Callers of the two can tell these results apart, so keep the
    // difference.
    return file ? ReadStreamSegments(*file, *block, limit) : Bytes{};
  }
  const ContainerEntry* container = FindStreamContainer(stream, record);
  return container == nullptr ? Bytes{} : ReadContainerData(*container, record, limit);
}

}  // namespace

// Builds a new record aside and moves it over the old one, so a field added to the struct is reset
// without a change here. What must outlive a close has to be copied explicitly, as the three
// fields below are; the path does not survive.
void InitContainerRecord(V5ContainerStruct& record, bool keepOptions) {
  V5ContainerStruct fresh;
  if (keepOptions) {
    fresh.options = record.options;
    fresh.drawing = record.drawing;
    fresh.skipPreview = record.skipPreview;
  }
  record = std::move(fresh);
}

OpenResult OpenDocumentContainer(std::string_view path, V5ContainerStruct& record, bool reset) {
  return ReaderCall::Try(OpenResult::kFailed, [&] {
    if (reset) InitContainerRecord(record, false);
    // The result has to stay in a variable until the tables are read. ReadDocumentTables opens the
    // record's file in several of its steps, and they share this one only while it is held.
    const auto keptOpen = OpenContainerFile(path, {}, record);
    return keptOpen ? ReadDocumentTables(record) : OpenResult::kFailed;
  });
}

std::optional<FileHeaderFields> OpenAndReadHeaderFields(std::string_view path, V5ContainerStruct& record) {
  return ReaderCall::Try([&] {
    std::optional<FileHeaderFields> fields;
    if (OpenDocumentContainer(path, record) != OpenResult::kFailed) fields = ReadFileHeaderFields(record);
    // Only a failure closes the record. After a success it stays open, with its tables, for the
    // caller to use and close.
    if (!fields) CloseDocumentContainer(record);
    return fields;
  });
}

std::int32_t GetContainerStreamCount(const V5ContainerStruct& record) {
  // The list of block streams would be too short for this count. With 5 block streams and 2
  // containers kept in the directory there are 7 streams, and numbers 5 and 6 are those
  // containers.
  return static_cast<std::int32_t>(record.streamContainers.size());
}

std::string GetContainerStreamName(std::int32_t stream, const V5ContainerStruct& record) {
  return ReaderCall::Try([&] {
    if (const ContainerEntry* container = FindStreamContainer(stream, record)) return container->name;
    const BlockStream* block = FindBlockStream(stream, record);
    std::string name = block == nullptr ? "" : block->name;
    // The comparison is signed, so a first byte of 128 or more is negative and is replaced as
    // well: 0xE9 is -23, which is below 32. Later characters stay as they are.
    if (!name.empty() && static_cast<signed char>(name[0]) < 32) name[0] = '_';
    return name;
  });
}

std::optional<std::vector<std::uint8_t>> ReadContainerStream(std::int32_t stream,
                                                             const V5ContainerStruct& record) {
  return ReaderCall::Try([&] { return ReadStream(stream, UINT64_MAX, record); });
}

std::optional<std::vector<std::uint8_t>> ReadContainerData(const ContainerEntry& container,
                                                           const V5ContainerStruct& record,
                                                           std::uint64_t limit) {
  return ReaderCall::Try([&]() -> std::optional<std::vector<std::uint8_t>> {
    if (const BlockStream* block = FindBlockStream(container.dataStream, record)) {
      const auto file = ReopenRecordFile(record);
      return file ? ReadStreamSegments(*file, *block, limit) : std::nullopt;
    }
    // The smaller number is taken in 64 bits before the cast, so the default limit cannot be cut
    // short on the way. Of 100 bytes, a limit of 40 keeps 40 and UINT64_MAX keeps 100.
    const auto kept = container.contents.first(
        static_cast<std::size_t>(std::min<std::uint64_t>(container.contents.size(), limit)));
    return std::vector<std::uint8_t>(kept.begin(), kept.end());
  });
}

std::vector<std::uint8_t> ReadContainerStreamPrefix(std::int32_t stream, std::uint32_t length,
                                                    const V5ContainerStruct& record) {
  return ReaderCall::Try(
      [&] { return ReadStream(stream, length, record).value_or(std::vector<std::uint8_t>{}); });
}

std::size_t ReadContainerStreamInto(std::int32_t stream, std::span<std::uint8_t> target,
                                    const V5ContainerStruct& record) {
  const auto bytes = ReadContainerStream(stream, record);
  // The whole stream is read before its size is compared, so the target is either filled with all
  // of it or left untouched. A result of 0 also stands for a failed read and for an empty stream.
  if (!bytes || bytes->size() > target.size()) return 0;
  std::ranges::copy(*bytes, target.begin());
  return bytes->size();
}

std::int32_t GetContainerStreamSize(std::int32_t stream, const V5ContainerStruct& record) {
  return ReaderCall::Try(-1, [&] {
    if (const BlockStream* block = FindBlockStream(stream, record)) {
      const auto file = ReopenRecordFile(record);
      if (!file) return 0;
      // A limit of 0 asks for no bytes, only for whether the segments can be assembled. The size
      // itself is the stored length, with a negative one taken as 0.
      return ReadStreamSegments(*file, *block, 0) ? std::max(block->length, 0) : -1;
    }
    const ContainerEntry* container = FindStreamContainer(stream, record);
    return container == nullptr ? 0 : static_cast<std::int32_t>(container->contents.size());
  });
}

std::span<const StreamSegment> GetStreamSegments(std::int32_t stream, const V5ContainerStruct& record) {
  const BlockStream* block = FindBlockStream(stream, record);
  if (block == nullptr || block->length < 1) return {};
  // The result is a view of the record's own list, valid only until the record is reset or its
  // streams change.
  return block->segments;
}

std::optional<std::vector<std::uint8_t>> ReadFileBytes(std::uint64_t offset, std::uint64_t length,
                                                       const V5ContainerStruct& record) {
  return ReaderCall::Try([&]() -> std::optional<std::vector<std::uint8_t>> {
    const auto file = OpenRecordFile(record);
    // The offset is tested first so that the subtraction cannot wrap. In a file of 100 bytes,
    // offset 90 with length 20 fails because 20 exceeds the 10 that remain. The test also keeps a
    // wrong length from reaching the allocation below.
    if (!file || offset > file->Length() || length > file->Length() - offset) return std::nullopt;
    std::vector<std::uint8_t> bytes(static_cast<std::size_t>(length));
    if (!file->ReadAt(offset, bytes)) return std::nullopt;
    return bytes;
  });
}

std::int32_t GetStreamDescriptorIndex(std::int32_t stream, const V5ContainerStruct& record) {
  const ContainerEntry* container = FindStreamContainer(stream, record);
  return container == nullptr ? -1 : container->descriptor;
}

std::vector<std::int32_t> GetStreamLinks(std::int32_t stream, const V5ContainerStruct& record) {
  return ReaderCall::Try([&] {
    std::vector<std::int32_t> descriptors;
    const std::int32_t descriptor = GetStreamDescriptorIndex(stream, record);
    if (descriptor < 0) return descriptors;
    const std::vector<IndexEntry>& index = record.indexEntries;
    for (const std::uint32_t link : index[static_cast<std::size_t>(descriptor)].links) {
      // The low 24 bits hold a word number counted from 1, while IndexEntry::start counts from 0.
      // Link 0x02000005 thus looks for start 4. Link 0 wraps to 0xFFFFFFFF, which no entry has as
      // its start, and gives -1.
      const std::uint32_t start = (link & 0xFFFFFF) - 1;
      // The binary search needs the entries in ascending order of start. ParseIndexTable ensures
      // it by adding them in table order, each at least one word long; do not sort the table in
      // another way.
      const auto entry = std::ranges::lower_bound(index, start, {}, &IndexEntry::start);
      const bool found = entry != index.end() && entry->start == start;
      descriptors.push_back(found ? static_cast<std::int32_t>(entry - index.begin()) : -1);
    }
    return descriptors;
  });
}

ContainerDescriptorItems GetContainerDescriptorItems(std::int32_t entry, const V5ContainerStruct& record) {
  return {FindDescriptorItem(entry, DirectoryItem::kIdentifier, record),
          FindDescriptorItem(entry, DirectoryItem::kContainerName, record)};
}

std::optional<std::array<std::uint8_t, 16>> ReadContainerIdentifier(const ContainerEntry& container,
                                                                    const V5ContainerStruct& record) {
  const DirectoryItem* item = GetContainerDescriptorItems(container.descriptor, record).identifier;
  std::array<std::uint8_t, 16> identifier;
  if (item == nullptr || item->data.size() < identifier.size()) return std::nullopt;
  std::ranges::copy(item->data.first(identifier.size()), identifier.begin());
  return identifier;
}
