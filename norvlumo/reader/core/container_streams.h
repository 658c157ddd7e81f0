// The life of a container record, and its streams by number.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/container_file.h"
#include "norvlumo/reader/core/container_record.h"

enum class OpenResult { kOpened, kCgr, kFailed };

// Everything as in a new record. The options stay on request.
void InitContainerRecord(V5ContainerStruct& record, bool keepOptions);
// Opens a file and reads all its tables. A failure leaves what was read; the caller closes the record.
OpenResult OpenDocumentContainer(std::string_view path, V5ContainerStruct& record, bool reset = true);
std::optional<FileHeaderFields> OpenAndReadHeaderFields(std::string_view path, V5ContainerStruct& record);
// The record can be opened again in the same way.
inline void CloseDocumentContainer(V5ContainerStruct& record) { InitContainerRecord(record, true); }

norvlumo::platform::FileHandle OpenRecordFile(const V5ContainerStruct& record);
// Says on standard output when the file is gone.
norvlumo::platform::FileHandle ReopenRecordFile(const V5ContainerStruct& record);

std::int32_t GetContainerStreamCount(const V5ContainerStruct& record);
// The container's name, or the stream's own with '_' in place of a leading control character.
std::string GetContainerStreamName(std::int32_t stream, const V5ContainerStruct& record);
// Empty for a number that names no stream and for a file that is gone; nothing when the stream cannot be
// assembled.
std::optional<std::vector<std::uint8_t>> ReadContainerStream(std::int32_t stream,
                                                             const V5ContainerStruct& record);
// The data of a container: its data stream, or what the directory keeps of it. Nothing when the stream cannot
// be read, be it only in bytes behind the limit.
std::optional<std::vector<std::uint8_t>> ReadContainerData(const ContainerEntry& container,
                                                           const V5ContainerStruct& record,
                                                           std::uint64_t limit = UINT64_MAX);
// At most that many bytes from the beginning of the stream.
std::vector<std::uint8_t> ReadContainerStreamPrefix(std::int32_t stream, std::uint32_t length,
                                                    const V5ContainerStruct& record);
// The number of bytes, 0 when the target is too small for the stream.
std::size_t ReadContainerStreamInto(std::int32_t stream, std::span<std::uint8_t> target,
                                    const V5ContainerStruct& record);
// -1 when the stream cannot be assembled.
std::int32_t GetContainerStreamSize(std::int32_t stream, const V5ContainerStruct& record);
// In stored order, which may not be that of the bytes.
std::span<const StreamSegment> GetStreamSegments(std::int32_t stream, const V5ContainerStruct& record);
std::optional<std::vector<std::uint8_t>> ReadFileBytes(std::uint64_t offset, std::uint64_t length,
                                                       const V5ContainerStruct& record);

// The position in the index table of the stream's container, -1 for a stream that belongs to none.
std::int32_t GetStreamDescriptorIndex(std::int32_t stream, const V5ContainerStruct& record);
// The positions of the entries that it links to, -1 for a link that leads nowhere.
std::vector<std::int32_t> GetStreamContainerDescriptors(std::int32_t stream, const V5ContainerStruct& record);
struct ContainerDescriptorItems {
  const DirectoryItem* identifier = nullptr;
  const DirectoryItem* name = nullptr;
};
ContainerDescriptorItems GetContainerDescriptorItems(std::int32_t entry, const V5ContainerStruct& record);

inline ReaderError GetContainerErrorCode(const V5ContainerStruct& record) { return record.error; }
inline void SetContainerError(ReaderError error, V5ContainerStruct& record) {
  KeepFirstError(record.error, error);
}
