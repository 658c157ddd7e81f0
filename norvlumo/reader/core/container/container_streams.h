// The life of a container record, and its streams by number.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/container_record.h"

enum class OpenResult { kOpened, kCgr, kFailed };

struct FileHeaderFields {
  std::uint64_t directoryOffset = 0;
  std::uint64_t directoryLength = 0;
  std::uint64_t fileLength = 0;
  std::uint64_t headLength = 0;  // of the directory
};

// Everything as in a new record. The options stay on request.
NORVLUMO_API void InitContainerRecord(V5ContainerStruct& record, bool keepOptions);
// Keeps the path and finds the base offset. Null when the file cannot be opened. All that is read of the
// record while the result is held shares its open file.
NORVLUMO_API std::shared_ptr<RecordFile> OpenContainerFile(std::string_view path,
                                                           std::string_view documentName,
                                                           V5ContainerStruct& record);
// Opens a file and reads all its tables. A failure leaves what was read; the caller closes the record.
NORVLUMO_API OpenResult OpenDocumentContainer(std::string_view path, V5ContainerStruct& record,
                                              bool reset = true);
NORVLUMO_API std::optional<FileHeaderFields> OpenAndReadHeaderFields(std::string_view path,
                                                                     V5ContainerStruct& record);
// The record can be opened again in the same way.
inline void CloseDocumentContainer(V5ContainerStruct& record) { InitContainerRecord(record, true); }

inline std::string GetContainerPath(const V5ContainerStruct& record) { return record.path; }
inline std::string GetDocumentNameCopy(const V5ContainerStruct& record) { return record.documentName; }

NORVLUMO_API std::int32_t GetContainerStreamCount(const V5ContainerStruct& record);
// The container's name, or the stream's own with '_' in place of a leading control character.
NORVLUMO_API std::string GetContainerStreamName(std::int32_t stream, const V5ContainerStruct& record);
// Empty for a number that names no stream and for a file that is gone; nothing when the stream cannot be
// assembled.
NORVLUMO_API std::optional<std::vector<std::uint8_t>> ReadContainerStream(std::int32_t stream,
                                                                          const V5ContainerStruct& record);
// The data of a container: its data stream, or what the directory keeps of it. Nothing when the stream cannot
// be read, be it only in bytes after the limit.
NORVLUMO_API std::optional<std::vector<std::uint8_t>> ReadContainerData(const ContainerEntry& container,
                                                                        const V5ContainerStruct& record,
                                                                        std::uint64_t limit = UINT64_MAX);
// At most that many bytes from the beginning of the stream.
NORVLUMO_API std::vector<std::uint8_t> ReadContainerStreamPrefix(std::int32_t stream, std::uint32_t length,
                                                                 const V5ContainerStruct& record);
// The number of bytes, 0 when the target is too small for the stream.
NORVLUMO_API std::size_t ReadContainerStreamInto(std::int32_t stream, std::span<std::uint8_t> target,
                                                 const V5ContainerStruct& record);
// -1 when the stream cannot be assembled.
NORVLUMO_API std::int32_t GetContainerStreamSize(std::int32_t stream, const V5ContainerStruct& record);
// In stored order, which may not be that of the bytes.
NORVLUMO_API std::span<const StreamSegment> GetStreamSegments(std::int32_t stream,
                                                              const V5ContainerStruct& record);
NORVLUMO_API std::optional<std::vector<std::uint8_t>> ReadFileBytes(std::uint64_t offset,
                                                                    std::uint64_t length,
                                                                    const V5ContainerStruct& record);

// The position in the index table of the stream's container, -1 for a stream that belongs to none.
NORVLUMO_API std::int32_t GetStreamDescriptorIndex(std::int32_t stream, const V5ContainerStruct& record);
// The positions of the entries that it links to, -1 for a link that leads nowhere.
NORVLUMO_API std::vector<std::int32_t> GetStreamLinks(std::int32_t stream, const V5ContainerStruct& record);
struct ContainerDescriptorItems {
  const DirectoryItem* identifier = nullptr;
  const DirectoryItem* name = nullptr;
};
NORVLUMO_API ContainerDescriptorItems GetContainerDescriptorItems(std::int32_t entry,
                                                                  const V5ContainerStruct& record);
// The bytes by which references know a container; nothing where its entry lacks them.
NORVLUMO_API std::optional<std::array<std::uint8_t, 16>> ReadContainerIdentifier(
    const ContainerEntry& container, const V5ContainerStruct& record);

inline ReaderError GetContainerErrorCode(const V5ContainerStruct& record) { return record.error; }
inline void SetContainerError(ReaderError error, V5ContainerStruct& record) {
  KeepFirstError(record.error, error);
}
