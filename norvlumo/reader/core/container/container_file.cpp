/*
 * Reads the block directory of a V5 document file and assembles its streams from their segments.
 * OpenContainerFile comes first, as it sets the path and base offset that later steps use;
 * ReadFileHeaderAndDirectory then fills the stream list in which ReadTableOfContents,
 * MapContainersToStreams and ReadHeaderPreview look up their streams. These steps share one
 * RecordFile through the record's weak pointer. The steps that parse turn a CKvException into a
 * result code, false or nothing, whereas ReadNameList lets it pass to its caller. The functions
 * that take a whole file as a byte span do the same work in memory, without a record.
 */
#include "norvlumo/reader/core/container/container_file.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "norvlumo/platform/files.h"
#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_streams.h"

namespace platform = norvlumo::platform;
using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;

namespace {

constexpr std::string_view kMagic = "V5_CFV2";
constexpr std::string_view kFirstMagic = "V5_CFV1";
constexpr std::string_view kDirectoryMark = "CATIA_V5 CB0001";
constexpr std::string_view kEndMark = "CB__END";
constexpr std::uint64_t kShortestFile = 100;
constexpr std::uint32_t kNameEntryLength = 86;  // without the name

// One buffer serves both magics because each has 7 characters; a magic of another length would
// never compare equal. A file too short to hold the bytes counts as having none.
bool HasMagic(const RecordFile& file, std::uint64_t offset, std::string_view magic = kMagic) {
  std::array<std::uint8_t, kMagic.size()> bytes;
  return file.ReadAt(offset, bytes) && std::ranges::equal(bytes, magic);
}

// Where the file header says that the directory stands, from the base offset.
struct DirectoryPlace {
  std::uint64_t offset = 0;
  std::uint64_t length = 0;
};

// The offset and the length are big-endian and come back as stored, so callers add the base offset
// themselves. With a base offset of 4 they are read from bytes 12 and 16.
std::optional<DirectoryPlace> ReadDirectoryPlace(const RecordFile& file, std::uint8_t baseOffset) {
  std::array<std::uint8_t, 8> bytes;
  if (!file.ReadAt(baseOffset + std::uint64_t{8}, bytes)) return std::nullopt;
  return DirectoryPlace{norvlumo::LoadNumber<std::uint32_t>(bytes.data(), ByteOrder::kBig),
                        norvlumo::LoadNumber<std::uint32_t>(bytes.data() + 4, ByteOrder::kBig)};
}

// Two bytes make one unit, so the length that callers pass is in bytes and an odd last byte is
// dropped: 5 bytes give 2 units.
std::string NarrowName(std::span<const std::uint8_t> bytes) {
  std::u16string units(bytes.size() / 2, u'\0');
  for (std::size_t i = 0; i < units.size(); ++i) {
    units[i] = norvlumo::LoadNumber<char16_t>(bytes.data() + 2 * i, ByteOrder::kBig);
  }
  return Utf16ToNarrowTruncated(units);
}

void ReadDirectoryHead(CheckedCursor& directory) {
  if (!EqualIgnoringCase(directory.TakeText(kDirectoryMark.size()), kDirectoryMark)) {
    throw CKvException("No block directory");
  }
  // The number at byte 64 is the length of a part to pass over, so the first entry begins at 76
  // plus that number: 20 stored there puts it at byte 96. The sum is made in 64 bits, so that a
  // large number cannot wrap.
  directory.Seek(64);
  directory.Skip(std::int64_t{directory.Read<std::uint32_t>()} + 8);
}

// A name entry and the segment entry after it.
BlockStream ReadDirectoryEntry(CheckedCursor& directory, std::uint8_t baseOffset) {
  BlockStream stream;
  directory.Skip(72);
  stream.name = NarrowName(directory.Take(directory.Read<std::uint32_t>()));
  const auto trailer = directory.Read<std::uint32_t>();
  directory.Skip(6);

  directory.Skip(4);
  stream.length = directory.Read<std::int32_t>();
  directory.Skip(64);
  // An empty stream may still list one segment, which shows only in a trailer longer than the bare
  // 86 bytes. That segment must be read, or the next entry would be parsed from the wrong place.
  const bool hasEmptySegment = stream.length == 0 && trailer > kNameEntryLength;
  // No segment count is read; the list ends once the lengths reach that of the stream. For 1000
  // bytes, segments of 600 and 400 end it after the second. Lengths that overshoot also end it,
  // and AssembleStream refuses such a stream later.
  for (std::int64_t held = 0; held < stream.length || (hasEmptySegment && stream.segments.empty());) {
    directory.Skip(4);
    // Braces evaluate from left to right, so the offset is read before the length. Adding the base
    // offset here makes the offset count from the beginning of the file.
    const StreamSegment segment{directory.Read<std::uint32_t>() + std::uint64_t{baseOffset},
                                directory.Read<std::uint32_t>()};
    directory.Skip(4);
    const bool reversed = directory.Read<std::uint32_t>() != 0;
    // The flag of the first segment decides for the whole stream; those of later segments are read
    // only to move on.
    if (stream.segments.empty()) stream.reversed = reversed;
    stream.segments.push_back(segment);
    held += segment.length;
  }
  directory.Skip(8);
  return stream;
}

std::vector<BlockStream> ReadDirectory(CheckedCursor directory, std::uint8_t baseOffset,
                                       std::uint64_t fileLength) {
  ReadDirectoryHead(directory);
  std::vector<BlockStream> streams;
  // The mark is looked for through a copy of the cursor, so that an entry found instead is still
  // read from its beginning. Eight bytes are taken but only the seven of the mark are compared.
  while (CheckedCursor(directory).TakeText(8).substr(0, kEndMark.size()) != kEndMark) {
    streams.push_back(ReadDirectoryEntry(directory, baseOffset));
    // Streams share no bytes, so together they are no longer than the file. This bounds what reading all of
    // them can take.
    const std::int32_t length = std::max(streams.back().length, 0);
    // What is left of the file length goes down with each stream: in a file of 1000 bytes, a
    // stream of 700 leaves 300, so one of 400 is refused. A negative length counts as 0.
    if (static_cast<std::uint64_t>(length) > fileLength) throw CKvException("Streams exceed the file");
    fileLength -= static_cast<std::uint64_t>(length);
  }
  return streams;
}

// The base offset counts for both, so a directory must keep that distance from the end of the file.
bool LiesInFile(const DirectoryPlace& place, std::uint8_t baseOffset, std::uint64_t fileLength) {
  const std::uint64_t offset = place.offset + baseOffset;
  const std::uint64_t length = place.length + baseOffset;
  // Both numbers come from 32 bits, so the 64-bit sums cannot wrap. With a base offset of 4 and a
  // file of 1000 bytes, a directory at 900 may have 92 bytes (904 + 96 = 1000) but not 93.
  return offset >= 1 && length >= 1 && offset + length <= fileLength;
}

// readAt(offset, target) fills the target from the file.
template <typename ReadAt>
std::optional<std::vector<std::uint8_t>> AssembleStream(const BlockStream& stream, std::uint64_t fileLength,
                                                        std::uint64_t limit, ReadAt readAt) {
  std::uint64_t length = 0;
  for (const StreamSegment& segment : stream.segments) {
    // Comparing with what remains after the offset avoids a sum that could wrap. The reader for
    // files in memory copies without a check of its own and relies on this one.
    if (segment.offset > fileLength || segment.length > fileLength - segment.offset) return std::nullopt;
    length += segment.length;
  }
  // Callers have already answered for lengths below 1, so the cast keeps the value.
  if (length != static_cast<std::uint64_t>(stream.length)) return std::nullopt;

  auto bytes = platform::ZeroedArray<std::uint8_t>(static_cast<std::size_t>(std::min(length, limit)));
  std::span<std::uint8_t> rest = bytes;
  const auto read = [&](const StreamSegment& segment) {
    // The limit cuts the target short: with segments of 600 and 400 and a limit of 700, the second
    // gives 100 bytes. Segments after that get an empty target, which counts as success without a
    // read.
    const std::span<std::uint8_t> target = rest.first(std::min<std::size_t>(rest.size(), segment.length));
    rest = rest.subspan(target.size());
    return target.empty() || readAt(segment.offset, target);
  };
  const std::vector<StreamSegment>& segments = stream.segments;
  // In a reversed stream the first bytes are those of the last segment, so a limit also keeps
  // bytes from that end.
  const bool done = stream.reversed ? std::all_of(segments.rbegin(), segments.rend(), read)
                                    : std::all_of(segments.begin(), segments.end(), read);
  if (!done) return std::nullopt;
  return bytes;
}

// Null when it cannot be opened.
std::shared_ptr<RecordFile> OpenFileOf(std::string_view path) {
  platform::FileHandle handle = platform::OpenFile(path, "rb");
  // A file whose length cannot be found is treated like one that cannot be opened, since the
  // bounds checks need the length.
  const auto length = handle ? platform::FileSize(handle.get()) : std::nullopt;
  return length ? std::make_shared<RecordFile>(std::move(handle), *length) : nullptr;
}

}  // namespace

std::vector<NamedNumber> ReadNameList(std::span<const std::uint8_t> bytes) {
  CheckedCursor list(bytes, ByteOrder::kBig);
  list.Skip(8);
  std::vector<NamedNumber> names;
  // The count comes from the file and nothing is reserved for it. Each entry takes at least 14
  // bytes, so a count that is too high runs into the end of the list and throws.
  for (auto count = list.Read<std::uint32_t>(); count > 0; --count) {
    list.Skip(4);
    const auto number = list.Read<std::uint32_t>();
    list.Skip(2);
    names.push_back({number, NarrowName(list.Take(list.Read<std::uint32_t>()))});
  }
  return names;
}

RecordFile::RecordFile(platform::FileHandle handle, std::uint64_t length)
    : handle_(std::move(handle)), length_(length) {
  constexpr std::uint64_t kSmall = 256 * 1024;
  if (length_ > kSmall) return;
  std::vector<std::uint8_t> content(static_cast<std::size_t>(length_));
  // When this read fails the handle stays, and ReadAt goes to the file as it does for a large one.
  if (!platform::ReadFileAt(handle_.get(), 0, content)) return;
  content_ = std::move(content);
  handle_.reset();
}

bool RecordFile::ReadAt(std::uint64_t offset, std::span<std::uint8_t> target) const {
  // The handle tells where the bytes are: while it is set content_ is empty, and once it is
  // released content_ holds the whole file.
  if (handle_) return platform::ReadFileAt(handle_.get(), offset, target);
  // With 100 bytes held, 20 bytes at offset 90 are refused because only 10 remain.
  if (offset > content_.size() || target.size() > content_.size() - offset) return false;
  std::ranges::copy(std::span(content_).subspan(static_cast<std::size_t>(offset), target.size()),
                    target.begin());
  return true;
}

std::int32_t ReadContainerFileVersion(const RecordFile& file) {
  if (HasMagic(file, 0, kFirstMagic)) return 1;
  // The four extra leading bytes are allowed for this magic only; "V5_CFV1" counts at the very
  // beginning alone.
  return HasMagic(file, 0) || HasMagic(file, 4) ? 2 : 0;
}

std::int32_t ReadContainerFileVersion(std::string_view path) {
  const auto file = OpenFileOf(path);
  return file ? ReadContainerFileVersion(*file) : 0;
}

std::shared_ptr<RecordFile> OpenRecordFile(const V5ContainerStruct& record) {
  if (auto shared = record.openFile.lock()) return shared;
  auto file = OpenFileOf(record.path);
  // The record keeps only a weak pointer, so the file closes when the last caller drops its
  // result. After a failed open the pointer is empty and the next call tries again.
  record.openFile = file;
  return file;
}

std::shared_ptr<RecordFile> ReopenRecordFile(const V5ContainerStruct& record) {
  auto file = OpenRecordFile(record);
  if (!file) std::fputs("ERROR: Could not Open the CATIA File...", stdout);
  return file;
}

std::shared_ptr<RecordFile> OpenContainerFile(std::string_view path, std::string_view documentName,
                                              V5ContainerStruct& record) {
  return ReaderCall::Try([&]() -> std::shared_ptr<RecordFile> {
    auto file = OpenFileOf(path);
    if (!file) return nullptr;
    // The record changes only after the file is open, so a path that fails leaves the former one
    // in place. The path and openFile must change together, or OpenRecordFile could hand out the
    // file of the old path.
    record.path = path;
    record.openFile = file;
    record.hasTables = false;
    record.documentName = documentName;
    // A file with neither magic is not refused here; it gets base offset 0, as does one with
    // "V5_CFV1".
    record.baseOffset = !HasMagic(*file, 0) && HasMagic(*file, 4) ? 4 : 0;
    return file;
  });
}

DirectoryResult ReadFileHeaderAndDirectory(V5ContainerStruct& record) {
  const auto file = OpenRecordFile(record);
  if (!file) return DirectoryResult::kMalformed;
  if (file->Length() < kShortestFile) return DirectoryResult::kTooShort;

  const auto place = ReadDirectoryPlace(*file, record.baseOffset);
  if (!place || !LiesInFile(*place, record.baseOffset, file->Length())) return DirectoryResult::kMalformed;
  const std::uint64_t offset = place->offset + record.baseOffset;
  // Everything from the directory to the end of the file is read, whatever length the header
  // gives. LiesInFile has shown that the offset is within the file, so the subtraction cannot
  // wrap.
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(file->Length() - offset));
  if (!file->ReadAt(offset, bytes)) return DirectoryResult::kMalformed;
  try {
    // The list is assigned only once ReadDirectory returns, so a throw leaves the former streams
    // in place.
    record.streams = ReadDirectory(CheckedCursor(bytes, ByteOrder::kBig), record.baseOffset, file->Length());
  } catch (const CKvException&) {
    return DirectoryResult::kMalformed;
  }
  // A stream with exactly this name marks the document as CGR; without it the kind stays as it
  // was.
  if (std::ranges::find(record.streams, "SceneGraph", &BlockStream::name) == record.streams.end()) {
    return DirectoryResult::kRead;
  }
  record.kind = DocumentKind::kCgr;
  return DirectoryResult::kCgr;
}

std::optional<FileHeaderFields> ReadFileHeaderFields(const V5ContainerStruct& record) {
  const auto file = OpenRecordFile(record);
  const auto place = file ? ReadDirectoryPlace(*file, record.baseOffset) : std::nullopt;
  if (!place) return std::nullopt;
  const std::uint64_t offset = place->offset + record.baseOffset;
  std::array<std::uint8_t, 68> head;
  if (!file->ReadAt(offset, head)) return std::nullopt;
  const auto tail = norvlumo::LoadNumber<std::uint32_t>(head.data() + 64, ByteOrder::kBig);
  // The offset includes the base offset, while the length is as stored. The last field is where
  // the entries begin within the directory, the same sum that ReadDirectoryHead skips to.
  return FileHeaderFields{offset, place->length, file->Length(), std::uint64_t{76} + tail};
}

ContentsResult ReadTableOfContents(V5ContainerStruct& record) {
  const auto file = ReopenRecordFile(record);
  if (!file) return ContentsResult::kMalformed;
  const auto contents = std::ranges::find(record.streams, "CATIA1", &BlockStream::name);
  if (contents == record.streams.end() || contents->length < 1) return ContentsResult::kMissing;
  const auto bytes = ReadStreamSegments(*file, *contents);
  if (!bytes) return ContentsResult::kMalformed;
  try {
    const std::vector<NamedNumber> names = ReadNameList(*bytes);
    for (const NamedNumber& entry : names) {
      // The first character is ignored, whatever it is. The test for an empty name must come
      // first, because substr(1) throws on an empty string.
      if (entry.name.empty() || entry.name.substr(1) != "CATPropertySets") continue;
      // Number 7 means stream 5. Numbers 0 and 1 wrap to huge values, which the range test then
      // drops.
      const std::uint32_t position = entry.number - 2;
      if (position < record.streams.size()) record.propertySetStream = static_cast<std::int32_t>(position);
    }
    return names.empty() ? ContentsResult::kMissing : ContentsResult::kRead;
  } catch (const CKvException&) {
    return ContentsResult::kMalformed;
  }
}

bool MapContainersToStreams(V5ContainerStruct& record) {
  constexpr std::string_view kDataPrefix = "Cont_";
  const auto file = ReopenRecordFile(record);
  if (!file) return false;
  std::unordered_map<std::string_view, ContainerEntry*> containers;
  // The keys are views into the identifiers and the values point at the entries, so the container
  // list must not change while the map is in use. Of two equal identifiers the first wins.
  for (ContainerEntry& container : record.containers) containers.emplace(container.identifier, &container);

  for (std::size_t i = 0; i < record.streams.size(); ++i) {
    const BlockStream& stream = record.streams[i];
    const bool isData = stream.name.starts_with(kDataPrefix);
    // "Cont_9dc6411_119_35dc_1" is looked up as "9dc6411_119_35dc_1" and gives the data stream of
    // that container; a name without the prefix gives its own stream.
    const auto found = containers.find(std::string_view(stream.name).substr(isData ? kDataPrefix.size() : 0));
    if (found == containers.end()) continue;
    ContainerEntry& container = *found->second;
    (isData ? container.dataStream : container.ownStream) = static_cast<std::int32_t>(i);
    // Only a container's own stream holds a name list, so data streams are not parsed here.
    if (isData || stream.length < 1) continue;

    const auto bytes = ReadStreamSegments(*file, stream);
    if (!bytes) return false;
    try {
      for (NamedNumber& entry : ReadNameList(*bytes)) {
        if (entry.name == std::string(kDataPrefix) + container.identifier) {
          container.dataStreamName = std::move(entry.name);
        }
      }
    } catch (const CKvException&) {
      return false;
    }
  }
  return true;
}

bool IsPreviewName(std::string_view name) {
  // The size test allows at most one character before "CATPreview", so a longer name with that
  // ending does not count.
  return name.ends_with("CATPreview") && name.size() <= std::string_view("_CATPreview").size();
}

std::optional<std::vector<std::uint8_t>> ReadHeaderPreview(const V5ContainerStruct& record) {
  constexpr std::size_t kHeadLength = 4;
  using Bytes = std::vector<std::uint8_t>;
  if (record.previewStream < 0) return Bytes{};
  const auto file = ReopenRecordFile(record);
  if (!file) return Bytes{};
  auto bytes = ReadStreamSegments(*file, record.streams[static_cast<std::size_t>(record.previewStream)]);
  // The preview begins after four leading bytes. The minimum keeps the erase within a shorter
  // stream, which comes back empty.
  if (bytes) bytes->erase(bytes->begin(), bytes->begin() + std::min(bytes->size(), kHeadLength));
  return bytes;
}

std::optional<std::vector<std::uint8_t>> ReadStreamSegments(const RecordFile& file, const BlockStream& stream,
                                                            std::uint64_t limit) {
  // A stream without bytes is a success with an empty result, not a failure.
  if (stream.length < 1) return std::vector<std::uint8_t>{};
  return AssembleStream(
      stream, file.Length(), limit,
      [&](std::uint64_t offset, std::span<std::uint8_t> target) { return file.ReadAt(offset, target); });
}

std::optional<std::vector<std::uint8_t>> ReadStreamSegments(std::span<const std::uint8_t> file,
                                                            const BlockStream& stream, std::uint64_t limit) {
  if (stream.length < 1) return std::vector<std::uint8_t>{};
  return AssembleStream(
      stream, file.size(), limit, [&](std::uint64_t offset, std::span<std::uint8_t> target) {
        // AssembleStream has checked each segment against the size of this span, so the subspan is
        // within bounds.
        std::ranges::copy(file.subspan(static_cast<std::size_t>(offset), target.size()), target.begin());
        return true;
      });
}

std::optional<std::vector<BlockStream>> ReadBlockDirectory(std::span<const std::uint8_t> file) {
  try {
    CheckedCursor header(file, ByteOrder::kBig);
    // The text is taken from a copy of the cursor. It spans 11 bytes, so it ends with the magic
    // only when that stands at offset 4.
    const std::uint8_t baseOffset =
        CheckedCursor(header).TakeText(4 + kMagic.size()).ends_with(kMagic) ? 4 : 0;
    header.Seek(baseOffset + 8);
    const DirectoryPlace place{header.Read<std::uint32_t>(), header.Read<std::uint32_t>()};
    if (!LiesInFile(place, baseOffset, file.size())) return std::nullopt;
    header.Seek(place.offset + baseOffset);
    // The part begins at the directory, because ReadDirectoryHead seeks to byte 64 counted from
    // there.
    return ReadDirectory(header.Part(header.Remaining()), baseOffset, file.size());
  } catch (const CKvException&) {
    return std::nullopt;
  }
}
