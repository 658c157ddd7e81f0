// The header streams: the containers of a document as its index and its segment directory describe them.
#include <algorithm>

#include "norvlumo/format/identifier_text.h"
#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;

namespace {

constexpr std::size_t kWord = 8;  // the tables count in words of 8 bytes
// Serves as the limit for reading the header, as the size of its buffer and as the value that
// reveals its byte order.
constexpr std::uint32_t kHeaderRecordLength = 1568;

// "Format" names the byte order of the header streams: 1 big-endian, 2 little-endian.
std::optional<ByteOrder> ReadFormatStream(const BlockStream& stream, const V5ContainerStruct& record) {
  const auto file = OpenRecordFile(record);
  const auto bytes = file ? ReadStreamSegments(*file, stream) : std::nullopt;
  if (!bytes || bytes->size() < 24) return std::nullopt;
  // This number is read as little-endian whatever it says about the other streams, since their
  // order is not known yet.
  switch (norvlumo::LoadNumber<std::int32_t>(bytes->data() + 16, ByteOrder::kLittle)) {
    case 1:
      return ByteOrder::kBig;
    case 2:
      return ByteOrder::kLittle;
    default:
      return std::nullopt;
  }
}

// The record begins with its own length, which tells the byte order where "Format" has not.
void ParseDocumentHeader(std::vector<std::uint8_t> header, V5ContainerStruct& record) {
  // A shorter header is filled up with zeros, so that fixed places such as the index length at
  // byte 16 can be read without a further check.
  header.resize(kHeaderRecordLength);
  if (!record.headerOrder) {
    // 1568 is 0x620. Stored as 20 06 00 00 it reads correctly here and the order is little-endian;
    // stored as 00 00 06 20 it reads as 0x20060000, so the order is big-endian. Every other value
    // also means big-endian.
    const auto length = norvlumo::LoadNumber<std::uint32_t>(header.data(), ByteOrder::kLittle);
    record.headerOrder = length == kHeaderRecordLength ? ByteOrder::kLittle : ByteOrder::kBig;
  }
  record.order = *record.headerOrder;
  record.header = std::move(header);
}

// Cuts the text at the first zero byte, or takes all the data when there is none.
std::string ItemText(const DirectoryItem& item) {
  const auto end = std::ranges::find(item.data, 0);
  return std::string(item.data.begin(), end);
}

}  // namespace

// Finds the streams by name alone. The three that the tables are read from are required; the
// preview and "Format" are optional. Where a name occurs twice, the later stream wins.
bool FindHeaderStreams(V5ContainerStruct& record) {
  for (std::size_t i = 0; i < record.streams.size(); ++i) {
    const BlockStream& stream = record.streams[i];
    const auto position = static_cast<std::int32_t>(i);
    if (stream.name == "GesToler") {
      record.headerStream = position;
    } else if (stream.name == "Indexe") {
      record.indexStream = position;
    } else if (stream.name == "Data") {
      record.directoryStream = position;
    } else if (IsPreviewName(stream.name) && stream.length > 0) {
      record.previewStream = position;
    } else if (stream.name == "Format") {
      // An unreadable "Format" leaves the order unset, and ParseDocumentHeader then finds it from
      // the header. This must happen before ReadHeaderStreams, which reads everything by that
      // order.
      if (const auto order = ReadFormatStream(stream, record)) record.headerOrder = order;
    }
  }
  return record.headerStream >= 0 && record.indexStream >= 0 && record.directoryStream >= 0;
}

bool ReadHeaderStreams(V5ContainerStruct& record) {
  const auto file = OpenRecordFile(record);
  if (!file) return false;
  const auto read = [&](std::int32_t stream, std::uint64_t limit = UINT64_MAX) {
    return ReadStreamSegments(*file, record.streams[static_cast<std::size_t>(stream)], limit);
  };

  // The header comes first because it settles the byte order of the other two streams and holds
  // the length of the index.
  auto header = read(record.headerStream, kHeaderRecordLength);
  if (!header) return false;
  ParseDocumentHeader(*std::move(header), record);

  const auto index = read(record.indexStream);
  auto directory = index ? read(record.directoryStream) : std::nullopt;
  if (!directory) return false;
  try {
    // The index stays in a local until the directory has been parsed as well. If either throws,
    // the record gets neither list, and the two cannot get out of step.
    std::vector<IndexEntry> indexEntries = ParseIndexTable(*index, record);
    record.directoryEntries = ParseSegmentDirectory(*directory, indexEntries, record.order);
    record.indexEntries = std::move(indexEntries);
    // The directory items are views of these bytes. Moving the vector hands its buffer to the
    // record and keeps the views valid; a copy would leave them pointing at freed memory.
    record.directory = std::move(*directory);
  } catch (const CKvException&) {
    return false;
  }
  return true;
}

std::vector<IndexEntry> ParseIndexTable(std::span<const std::uint8_t> bytes,
                                        const V5ContainerStruct& record) {
  const ByteOrder order = record.order;
  // The header stores the length of the index plus one, in words: 11 means 10 words. The
  // subtraction is done in 64 bits, so even the lowest stored number does not overflow, and 0 or
  // less gives an empty table.
  const std::int64_t words = norvlumo::LoadNumber<std::int32_t>(record.header.data() + 16, order) - 1LL;
  CheckedCursor table(bytes, order);
  std::vector<IndexEntry> entries;
  while (static_cast<std::int64_t>(table.Position() / kWord) < words) {
    IndexEntry& entry = entries.emplace_back();
    entry.start = static_cast<std::uint32_t>(table.Position() / kWord);
    const auto length = table.Peek<std::int16_t>();
    // A length of 0 would leave the cursor in place and the loop without an end.
    if (length < 1) throw CKvException("Index entry without length");
    // The length includes the entry's own head, and the fields are read from a cursor over this
    // entry alone. An entry of 6 words has 48 bytes, so its links, which begin at byte 40, have
    // room for two.
    CheckedCursor fields = table.Part(static_cast<std::size_t>(length) * kWord);
    entry.type = fields.Peek<std::uint16_t>(4);
    entry.directoryWord = fields.Peek<std::uint32_t>(20);
    const auto linkCount = fields.Peek<std::uint16_t>(32);
    fields.Seek(40);
    for (int link = 0; link < linkCount; ++link) entry.links.push_back(fields.Read<std::uint32_t>());
  }
  return entries;
}

// Gives one directory entry for each index entry, in the same order, so that a single position
// serves both lists. FindDescriptorItem relies on this.
std::vector<DirectoryEntry> ParseSegmentDirectory(std::span<const std::uint8_t> bytes,
                                                  std::span<const IndexEntry> index, ByteOrder order) {
  CheckedCursor directory(bytes, order);
  std::vector<DirectoryEntry> entries;
  std::size_t unclaimed = bytes.size();
  for (const IndexEntry& indexEntry : index) {
    // Word numbers count from 1 here too: directoryWord 3 begins at byte (3 - 1) * 8 = 16.
    const std::uint64_t start = (std::uint64_t{indexEntry.directoryWord} - 1) * kWord;
    directory.Seek(start);
    const auto itemCount = directory.Peek<std::uint16_t>(10);
    // The item count at byte 10 lies within this head of 16 bytes; the items follow directly.
    directory.Skip(16);
    DirectoryEntry& entry = entries.emplace_back();
    for (int i = 0; i < itemCount; ++i) {
      directory.Skip(2);
      const auto type = directory.Read<std::uint16_t>();
      const auto words = directory.Read<std::uint32_t>();
      // The item's length counts its own head of one word, 2 + 2 + 4 bytes. A length of 3 leaves
      // 16 bytes of data, 1 leaves none, and 0 would wrap in the subtraction below.
      if (words < 1) throw CKvException("Directory item without length");
      entry.push_back({type, directory.Take((std::uint64_t{words} - 1) * kWord)});
    }
    // Entries do not overlap. Without this test a small file could describe any number of large items.
    const std::size_t length = directory.Position() - static_cast<std::size_t>(start);
    // The entries draw on a common budget of the directory's size. In 1000 bytes, a first entry of
    // 600 leaves 400, and a second of 500 is refused.
    if (length > unclaimed) throw CKvException("Directory entries overlap");
    unclaimed -= length;
  }
  return entries;
}

// Returns the first item of the type. The pointer leads into the record's directory entries and is
// valid only as long as they are.
const DirectoryItem* FindDescriptorItem(std::int32_t entry, DirectoryItem::Type type,
                                        const V5ContainerStruct& record) {
  const DirectoryEntry* items = norvlumo::ElementAt(record.directoryEntries, entry);
  if (items == nullptr) return nullptr;
  const auto found = std::ranges::find(*items, type, &DirectoryItem::type);
  return found == items->end() ? nullptr : &*found;
}

bool BuildContainerTable(V5ContainerStruct& record) {
  std::vector<ContainerEntry> containers;
  for (std::size_t i = 0; i < record.indexEntries.size(); ++i) {
    if (record.indexEntries[i].type != IndexEntry::kContainerDescriptor) continue;
    const auto position = static_cast<std::int32_t>(i);
    const auto [identifier, name] = GetContainerDescriptorItems(position, record);
    // An identifier and a name are required, and one descriptor without them fails the whole
    // table. The size test is also what allows first<16>() below. Contents are optional, since a
    // container may have a data stream instead.
    if (identifier == nullptr || identifier->data.size() < 16 || name == nullptr) return false;
    const DirectoryItem* contents = FindDescriptorItem(position, DirectoryItem::kContents, record);
    ContainerEntry& container = containers.emplace_back();
    container.identifier = norvlumo::IdentifierText(identifier->data.first<16>());
    container.name = ItemText(*name);
    container.descriptor = position;
    if (contents != nullptr) container.contents = contents->data;
  }
  record.containers = std::move(containers);
  return true;
}

// Numbers the streams: block streams keep their positions, and containers with data in the
// directory follow in container order. With 3 block streams, container 0 on stream 1 and container
// 1 in the directory, the list is -1, 0, -1, 1. A container with neither gets no number.
void BuildStreamList(V5ContainerStruct& record) {
  record.streamContainers.assign(record.streams.size(), -1);
  record.mirrorContainers = 0;
  for (std::size_t i = 0; i < record.containers.size(); ++i) {
    const ContainerEntry& container = record.containers[i];
    if (container.dataStream >= 0) {
      record.streamContainers[static_cast<std::size_t>(container.dataStream)] = static_cast<std::int32_t>(i);
    } else if (!container.contents.empty()) {
      if (container.name == "CATDrwMirrorCont") ++record.mirrorContainers;
      record.streamContainers.push_back(static_cast<std::int32_t>(i));
    }
  }
}

bool ReadContainerTables(V5ContainerStruct& record) {
  // Each step needs the results of the one before: stream positions, then the parsed tables, then
  // the containers, then their data streams. BuildStreamList comes last because it sorts the
  // containers by dataStream.
  if (!FindHeaderStreams(record) || !ReadHeaderStreams(record) || !BuildContainerTable(record) ||
      !MapContainersToStreams(record)) {
    return false;
  }
  BuildStreamList(record);
  // An assignment, not a comparison: the flag is set only after every step has succeeded, and
  // ReadDocumentTables then skips the work.
  return record.hasTables = true;
}

OpenResult ReadDocumentTables(V5ContainerStruct& record) {
  if (record.hasTables) return OpenResult::kOpened;
  const DirectoryResult directory = ReadFileHeaderAndDirectory(record);
  if (directory == DirectoryResult::kCgr) {
    // This kind of file ends without container tables, but its streams still need numbers.
    // hasTables stays false, so another call reads the directory again.
    BuildStreamList(record);
    return OpenResult::kCgr;
  }
  const bool isRead = directory == DirectoryResult::kRead &&
                      ReadTableOfContents(record) == ContentsResult::kRead && ReadContainerTables(record);
  return isRead ? OpenResult::kOpened : OpenResult::kFailed;
}
