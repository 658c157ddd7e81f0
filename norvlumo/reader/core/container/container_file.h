// From a V5 document file to the tables of its container record.

// The file begins with "V5_CFV2" (in some files after four more bytes) and the place of the block
// directory. The directory names every stream and lists its segments. Three header streams describe the
// containers: "GesToler" the header record, "Indexe" the index table, "Data" the segment directory.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/container_streams.h"

enum class DirectoryResult { kRead, kCgr, kTooShort, kMalformed };
enum class ContentsResult { kRead, kMissing, kMalformed };

// The open file of a record. A small one is read in one go: on a network share each piece takes a round trip.
class RecordFile {
public:
  RecordFile(norvlumo::platform::FileHandle handle, std::uint64_t length);

  std::uint64_t Length() const { return length_; }
  // False when the file does not hold that much.
  [[nodiscard]] bool ReadAt(std::uint64_t offset, std::span<std::uint8_t> target) const;

private:
  norvlumo::platform::FileHandle handle_;  // null for a small file
  std::uint64_t length_;
  std::vector<std::uint8_t> content_;  // of a small file
};

// 2 for a file that begins with "V5_CFV2", 1 for "V5_CFV1", 0 for any other.
std::int32_t ReadContainerFileVersion(const RecordFile& file);
std::int32_t ReadContainerFileVersion(std::string_view path);

// Null when it cannot be opened. A record holds no open file between calls; who is about to read many streams
// keeps the result meanwhile, and all further calls share it.
std::shared_ptr<RecordFile> OpenRecordFile(const V5ContainerStruct& record);
// Says on standard output when the file is gone.
std::shared_ptr<RecordFile> ReopenRecordFile(const V5ContainerStruct& record);

// What a step that fails would have filled stays as it was.
DirectoryResult ReadFileHeaderAndDirectory(V5ContainerStruct& record);
std::optional<FileHeaderFields> ReadFileHeaderFields(const V5ContainerStruct& record);
ContentsResult ReadTableOfContents(V5ContainerStruct& record);
bool FindHeaderStreams(V5ContainerStruct& record);
bool ReadHeaderStreams(V5ContainerStruct& record);
bool BuildContainerTable(V5ContainerStruct& record);
bool MapContainersToStreams(V5ContainerStruct& record);
void BuildStreamList(V5ContainerStruct& record);
// The last five steps.
bool ReadContainerTables(V5ContainerStruct& record);
// All of them, unless they are done.
OpenResult ReadDocumentTables(V5ContainerStruct& record);

// The preview image, empty when the document has none; nothing when its stream cannot be assembled.
std::optional<std::vector<std::uint8_t>> ReadHeaderPreview(const V5ContainerStruct& record);
// Stored after a control character by some releases, which makes "_CATPreview" of it where names are shown.
bool IsPreviewName(std::string_view name);

// Assembles a stream, or its first bytes. Nothing when its segments lie outside the file or do not add up to
// its length.
std::optional<std::vector<std::uint8_t>> ReadStreamSegments(const RecordFile& file, const BlockStream& stream,
                                                            std::uint64_t limit = UINT64_MAX);

// The same of a file in memory, and its directory.
std::optional<std::vector<std::uint8_t>> ReadStreamSegments(std::span<const std::uint8_t> file,
                                                            const BlockStream& stream,
                                                            std::uint64_t limit = UINT64_MAX);
std::optional<std::vector<BlockStream>> ReadBlockDirectory(std::span<const std::uint8_t> file);

// The layout that "CATIA1" and the streams of containers share. The number is that of a stream, plus 2.
struct NamedNumber {
  std::uint32_t number = 0;
  std::string name;
};
// Throws a CKvException when the list is cut.
std::vector<NamedNumber> ReadNameList(std::span<const std::uint8_t> bytes);

// The tables need the header record. They throw a CKvException when a field does not fit.
std::vector<IndexEntry> ParseIndexTable(std::span<const std::uint8_t> bytes, const V5ContainerStruct& record);
std::vector<DirectoryEntry> ParseSegmentDirectory(std::span<const std::uint8_t> bytes,
                                                  std::span<const IndexEntry> index,
                                                  norvlumo::ByteOrder order);

// The first item of a type in a directory entry, or null.
const DirectoryItem* FindDescriptorItem(std::int32_t entry, DirectoryItem::Type type,
                                        const V5ContainerStruct& record);
