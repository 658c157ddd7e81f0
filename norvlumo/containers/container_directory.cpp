#include "norvlumo/containers/container_directory.h"

#include <cstddef>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/output_file.h"

namespace norvlumo {
namespace {

constexpr std::uint32_t kPlaceField = 8;  // in the file's header
// In the directory.
constexpr std::size_t kStreamLengthField = 27, kFileEndField = 31;
constexpr std::uint32_t kLongestStream = 0x7FFF'FFFF;  // readers take its length with a sign

// Hands out the streams of a name in the order in which they were written.
class StreamsByName {
public:
  explicit StreamsByName(std::span<const StreamSegment> streams) {
    for (const StreamSegment& stream : streams) streams_.emplace(stream.name, &stream);
  }

  const StreamSegment& Take(std::string_view name) {
    const auto next = streams_.lower_bound(name);
    if (next == streams_.end() || next->first != name) {
      throw std::logic_error("a stream of the directory was not written: " + std::string(name));
    }
    return *streams_.extract(next).mapped();
  }
  void ExpectNone() const {
    if (!streams_.empty()) {
      throw std::logic_error("a stream has no place in the directory: " +
                             std::string(streams_.begin()->first));
    }
  }

private:
  std::multimap<std::string_view, const StreamSegment*> streams_;
};

class DirectoryWriter {
public:
  explicit DirectoryWriter(const DirectoryForm& form) : form_(form) {}

  ByteBuffer Compose(std::span<const StreamSegment> streams, const StorageTree& storages) {
    const std::vector<StorageTree::Entry>& entries = storages.Entries();
    const auto count = static_cast<std::uint16_t>(entries.size());
    bytes_.Text("CATIA_V5 CB0001").U16(78).U16(1000).U16(64).U16(12).U16(count).U16(count + 1);
    bytes_.U32(0).U32(0).Zeros(29).U32(86).U32(1).Zeros(90);

    StreamsByName byName(streams);
    for (std::size_t place = 0; place < entries.size(); ++place) {
      const bool isLast = place + 1 == entries.size();
      AppendEntry(entries[place], place, byName.Take(entries[place].name));
      bytes_.U32(isLast ? 0 : entries[place + 1].holder);
    }
    byName.ExpectNone();
    const std::size_t lastLink = bytes_.Size() - sizeof(std::uint32_t);
    bytes_.Text("CB__END").U8(0);
    bytes_.Patch(lastLink, static_cast<std::uint32_t>(bytes_.Size()));
    bytes_.Patch(kStreamLengthField, streamLength_);
    return std::move(bytes_);
  }

private:
  void AppendHead(StorageKind kind, std::uint32_t size, bool isOutermost) {
    constexpr std::uint64_t kSecondsFrom1601 = 11'644'473'600, kUnits = 10'000'000;
    const std::uint64_t savedAt = (form_.savedAt + kSecondsFrom1601) * kUnits;
    bytes_.U32(static_cast<std::uint32_t>(kind)).U32(size).U32(0);
    for (int time = 0; time < 3; ++time) {
      const std::uint64_t told = time == 0 || !isOutermost ? savedAt : 0;
      bytes_.U32(static_cast<std::uint32_t>(told)).U32(static_cast<std::uint32_t>(told >> 32));
    }
    bytes_.U32(isOutermost ? form_.codeOfOutermost : form_.code).Zeros(32);
  }

  void AppendEntry(const StorageTree::Entry& entry, std::size_t place, const StreamSegment& stream) {
    if (stream.size > kLongestStream) throw WriteError("a stream is too long for its readers");
    const bool isEmpty = stream.size == 0;
    AppendHead(entry.kind, stream.size, place == 0);
    bytes_.U32(static_cast<std::uint32_t>(2 * (entry.name.size() + 1)));
    AppendTextUtf16(bytes_, entry.name);
    bytes_.U32(isEmpty ? 86 : 106).U32(StorageTree::NumberAt(place));
    bytes_.U16(static_cast<std::uint16_t>(entry.kind));
    AppendHead(entry.kind, stream.size, place == 0);
    if (!isEmpty) bytes_.U32(1).U32(stream.offset).U32(stream.size).U32(stream.size).U32(0);
    bytes_.U32(form_.release < kR17 && !isEmpty ? 1 : 0);
    if (entry.kind == StorageKind::kStream) streamLength_ += stream.size;
  }

  const DirectoryForm& form_;
  ByteBuffer bytes_{ByteOrder::kBig};
  std::uint32_t streamLength_ = 0;
};

}  // namespace

void AppendDirectory(OutputFile& output, const StorageTree& storages, const DirectoryForm& form) {
  AppendDirectory(output, output.Streams(), storages, form);
}

void AppendDirectory(OutputFile& output, std::span<const StreamSegment> streams, const StorageTree& storages,
                     const DirectoryForm& form) {
  const std::uint32_t offset = output.Size() - form.start;
  ByteBuffer bytes = DirectoryWriter(form).Compose(streams, storages);
  const auto length = static_cast<std::uint32_t>(bytes.ZerosUpTo(form.paddedLength).Size());
  bytes.Patch(kFileEndField, offset + length);
  output.Append(bytes.Bytes());
  output.Patch(form.start + kPlaceField, ByteBuffer(ByteOrder::kBig).U32(offset).U32(length).Bytes());
}

}  // namespace norvlumo
