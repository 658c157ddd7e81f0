#include "norvlumo/containers/container_directory.h"

#include <cstddef>
#include <map>
#include <stdexcept>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/session/output_file.h"

namespace norvlumo {
namespace {

constexpr std::uint32_t kLengthField = 12;  // in the file's header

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

void AppendHead(ByteBuffer& bytes, const DirectoryRow& row, const StreamSegment& stream,
                const DirectoryForm& form) {
  bytes.U32(row.kind).U32(stream.size).U32(0);
  bytes.Hex(row.stamps.first).Hex(row.stamps.second).Hex(row.stamps.third).U32(form.isOfCgr ? 17 : 18);
  bytes.Zeros(32);
}

void AppendEntry(ByteBuffer& bytes, const DirectoryRow& row, std::uint32_t number,
                 const StreamSegment& stream, const DirectoryForm& form) {
  const bool isEmpty = stream.size == 0;
  AppendHead(bytes, row, stream, form);
  bytes.U32(static_cast<std::uint32_t>(2 * (row.name.size() + 1)));
  AppendTextUtf16(bytes, row.name);
  bytes.U32(isEmpty ? 86 : 106).U32(number).U16(row.kind);
  AppendHead(bytes, row, stream, form);
  if (!isEmpty) bytes.U32(1).U32(stream.offset).U32(stream.size).U32(stream.size).U32(0);
  bytes.U32(form.marksStreams && !isEmpty ? 1 : 0).U32(row.link);
}

}  // namespace

void AppendDirectory(OutputFile& output, std::span<const DirectoryRow> rows, const DirectoryForm& form) {
  AppendDirectory(output, output.Streams(), rows, form);
}

void AppendDirectory(OutputFile& output, std::span<const StreamSegment> streams,
                     std::span<const DirectoryRow> rows, const DirectoryForm& form) {
  const std::uint32_t offset = output.Size() - form.start;
  const auto count = static_cast<std::uint16_t>(rows.size());
  ByteBuffer bytes(ByteOrder::kBig);
  bytes.Text("CATIA_V5 CB0001").U16(78).U16(1000).U16(64).U16(12).U16(count).U16(count + 1);
  const std::size_t ends = bytes.Size();
  bytes.U32(0).U32(0).Zeros(29).U32(86).U32(1).Zeros(90);

  StreamsByName byName(streams);
  std::uint32_t number = 2;
  for (const DirectoryRow& row : rows) {
    AppendEntry(bytes, row, number++, byName.Take(row.name), form);
  }
  byName.ExpectNone();
  const std::size_t lastLink = bytes.Size() - sizeof(std::uint32_t);
  bytes.Text("CB__END").U8(0);

  bytes.Patch(lastLink, static_cast<std::uint32_t>(bytes.Size()));
  const auto length = static_cast<std::uint32_t>(bytes.ZerosUpTo(form.paddedLength).Size());
  bytes.Patch(ends, offset + (form.isOfCgr ? 0 : length) - form.distance);
  bytes.Patch(ends + sizeof(std::uint32_t), offset + length);
  output.Append(bytes.Bytes());

  ByteBuffer field(ByteOrder::kBig);
  output.Patch(form.start + kLengthField, field.U32(length).Bytes());
}

}  // namespace norvlumo
