#include "norvlumo/reader/core/spec/spec_data_block_layouts.h"

#include <unordered_map>
#include <vector>

#include "norvlumo/format/lasting.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/stream_decoding.h"

namespace {

using Reader = DataBlockLayoutReader;

constexpr std::uint8_t kLongBuffer = 229;  // begins a byte buffer with a 32-bit length
constexpr std::uint8_t kBufferOf18 = 248;  // begins a byte buffer of 18 bytes
constexpr std::uint8_t kNumberMark = 253;  // a number in place of a buffer
constexpr std::uint8_t kEmptyItem = 254;

// The types of blocks that keep the buffers of their sections.
enum BufferedType : std::int32_t {
  kCapturedInstances = -29,
  kSetData = 3,
  kUpgradedCaptureView = 37,
  kUpgradedCapture = 38,
  kUpgradedCapturedInstances = 39,
  kGenerativeDimensionLink = 54,
};

struct Layout {
  std::vector<std::int32_t> types;
  std::vector<Reader::Piece> beforeR17;
  std::vector<Reader::Piece> fromR17;
};

const std::vector<Layout>& Layouts() {
  using enum Reader::Piece;
  static const norvlumo::Lasting layouts = std::vector<Layout>{
      {{-36, -35, 4, 10, 28, 35, 36, 37, 38, 39, 40, 50, 52, 53, 129, 130, 132, 503},
       {kShortTrailer},
       {kSections, kShortTrailer}},
      {{1, 2, 5, 7, 8, 9, 11, 15, 17, 24, 25, 26, 30, 51}, {kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{0, 54}, {}, {kSections, kExtendedTrailer}},
      {{-37, -34, -27, -18, -12, -10, -9, -8, -7, -4, -1, 14, 21, 27, 29, 34},
       {kIntList, kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{-21, -19, -17, -16, -15, -14, -13, -11, 1004, 1007, 1008},
       {kDoubleList, kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{-20, 12, 13, 16, 31, 32, 1001, 1002},
       {kIntList, kIntList, kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{-5, -3}, {kStringList, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{-24, -23, 18, 19, 33, 131, 501}, {kIntList, kShortTrailer}, {kSections, kShortTrailer}},

      {{23}, {kIntList, kIntList, kShortTrailer}, {kSections, kShortTrailer}},
      {{20}, {kIntList}, {kSections, kShortTrailer}},
      {{22}, {kIntList, kStringList, kShortTrailer}, {kSections, kShortTrailer}},
      {{105}, {kIntList, kDroppedIntList, kShortTrailer}, {kSections, kShortTrailer}},
      {{125, 201}, {kIntList, kDoubleList, kShortTrailer}, {kSections, kShortTrailer}},
      {{127, 128}, {kTruncatedDoubleList, kShortTrailer}, {kSections, kShortTrailer}},
      {{202}, {kIntList, kDoubleList, kDroppedByteList, kShortTrailer}, {kSections, kShortTrailer}},
      {{-28}, {kDoubleList, kIntList, kShortTrailer}, {kSections, kShortTrailer}},
      {{-26}, {kIntList, kDoubleList, kIntList, kShortTrailer}, {kSections, kShortTrailer}},
      {{-2}, {kDroppedInt, kInt, kDoubleList, kShortTrailer}, {kSections, kShortTrailer}},
      {{6, -200, -303}, {kDoubleList, kIntList, kDroppedBuffer, kShortTrailer}, {kSections, kShortTrailer}},
      {{-29}, {kCaptureItems, kShortTrailer}, {kSections, kShortTrailer}},
      {{-25},
       {kIntList, kDoubleList, kDroppedInt, kIntList, kIntList, kShortTrailer},
       {kSections, kDroppedInt, kIntList, kIntList, kShortTrailer}},
      {{-22},
       {kDoubleList, kDroppedInt, kIntList, kIntList, kShortTrailer},
       {kSections, kDroppedInt, kIntList, kIntList, kShortTrailer}},
      {{3},
       {kDroppedInt, kDroppedInt, kDroppedInt, kDroppedInt, kDroppedInt, kDroppedInt, kSetBuffer,
        kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{101}, {kIntList, kEvolItems, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{102}, {kIntList, kExternalItems, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{103},
       {kIntList, kDroppedByteList, kExternalItems2, kDroppedBuffer, kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{106}, {kIntList, kDroppedBufferOrTwoInts}, {kIntList, kDroppedBufferOrTwoInts}},
      {{107},
       {kIntList, kDroppedStringList, kDroppedByte, kDroppedByte, kDroppedByte, kDroppedByte, kDroppedByte},
       {kSections, kDroppedByteFromR21}},
      {{126}, {kIntList, kIntList, kGenDimItems, kShortTrailer}, {kSections, kShortTrailer}},
      {{133}, {kDroppedStringList, kStableItems, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{1003}, {kIntListList, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{1005}, {kIntList, kDoubleList, kExtendedTrailer}, {kSections, kExtendedTrailer}},
      {{1006},
       {kTaggedIntList, kDoubleList, kStringList, kDroppedInt, kIntList, kDroppedInt, kExtendedTrailer},
       {kSections, kExtendedTrailer}},
      {{-6},
       {kFlagNotes, kExtendedTrailer},
       {kDroppedByte, kDroppedByte, kDroppedByte, kDroppedByte, kDroppedByte, kFlagNotes, kDroppedByte,
        kShortTrailer}},
      {{-104},
       {kIntList, kDroppedBufferOrInt, kExternalDataItems, kShortTrailer},
       {kIntList, kDroppedBufferOrInt, kExternalDataItems, kShortTrailer}},
      {{-502}, {kSetPath, kShortTrailer}, {kSetPath, kShortTrailer}},
  };
  return *layouts;
}

const Layout& LayoutOf(std::int32_t type) {
  static const norvlumo::Lasting byType = [] {
    std::unordered_map<std::int32_t, const Layout*> map;
    for (const Layout& layout : Layouts()) {
      for (const std::int32_t code : layout.types) map.emplace(code, &layout);
    }
    return map;
  }();
  return *byType->at(type);
}

}  // namespace

void DataBlockLayoutReader::ReadTyped() {
  const Layout& layout = LayoutOf(block_.typeCode_);
  for (const Piece piece : IsFromR17() ? layout.fromR17 : layout.beforeR17) Read(piece);
}

void DataBlockLayoutReader::ReadUntyped() {
  if (IsFromR17()) Read(kDroppedByte);
  Read(kExtendedTrailer);
}

template <typename Item>
void DataBlockLayoutReader::ReadList(Item item) {
  // Every item takes a byte at least, so that a count past the end meets it.
  for (std::int32_t count = stream_.ReadCompactInt(); count > 0; --count) item();
}

void DataBlockLayoutReader::Read(Piece piece) {
  switch (piece) {
    case kIntList:
      return ReadList([this] { AppendInt(); });
    case kDoubleList:
      return ReadList([this] { Lists().doubles.Append(stream_.ReadTaggedDouble()); });
    case kStringList:
      return ReadList([this] { Lists().strings.Append(stream_.ReadString()); });
    case kTaggedIntList:
      return ReadList([this] { AppendTaggedInt(); });
    case kTruncatedDoubleList:
      return ReadList([this] { Lists().integers.Append(TruncateToInt(stream_.ReadTaggedDouble())); });
    case kIntListList:
      return ReadList([this] { Read(kIntList); });
    case kDroppedIntList:
      return ReadList([this] { DropInt(); });
    case kDroppedStringList:
      return ReadList([this] { stream_.ReadString(); });
    case kDroppedByteList:
      return ReadList([this] { stream_.Skip(1); });
    case kInt:
      return AppendInt();
    case kDroppedInt:
      return DropInt();
    case kDroppedByte:
      return stream_.Skip(1);
    case kDroppedByteFromR21:
      if (stream_.GetSpecVersion() >= norvlumo::kSpecR21) stream_.Skip(1);
      return;
    case kDroppedBuffer:
      return DropBufferIfAny();
    case kDroppedBufferOrInt:
      return stream_.PeekByte() == kLongBuffer ? SkipValueBuffer() : DropInt();
    case kDroppedBufferOrTwoInts:
      stream_.PeekByte() == kLongBuffer ? SkipValueBuffer() : DropInt();
      return DropInt();
    case kSetBuffer: {
      if (stream_.SkipIf(kNumberMark)) return DropInt();
      const auto buffer = stream_.ReadByteBuffer();
      if (stream_.GetKind() == CKvSpecStream::kTtrs && !Details().setBuffer)
        Details().setBuffer.emplace(buffer);
      return;
    }
    case kSections:
      return ReadSections();
    case kShortTrailer:
      return DropInt();
    case kExtendedTrailer:
      if (stream_.ReadCompactInt() >= 1024) {
        for (int i = 0; i < 3; ++i) DropInt();
      }
      return;

    case kCaptureItems:
      return ReadList([this] {
        AppendInt();
        if (stream_.SkipIf(kNumberMark)) return DropInt();
        const auto buffer = stream_.ReadByteBuffer();
        if (!buffer.empty()) Details().buffers.emplace_back(buffer);
      });
    case kEvolItems:
      return ReadList([this] {
        if (stream_.SkipIf(kEmptyItem)) return;
        const std::int32_t value = stream_.ReadCompactInt();
        DropBufferIfAny();
        for (int i = 0; i < 2; ++i) Lists().integers.Append(value);
      });
    case kExternalItems:
      return ReadList([this] {
        if (stream_.SkipIf(kEmptyItem)) return;
        AppendInt();
        DropReferenceIfAny();
      });
    case kExternalItems2:
      return ReadList([this] {
        if (stream_.SkipIf(kEmptyItem)) return;
        AppendInt();
        SkipValueBuffer();
      });
    case kGenDimItems:
      return ReadList([this] {
        DropInt();
        DropReferenceIfAny();
      });
    case kStableItems:
      return ReadList([this] {
        AppendInt();
        DropBufferIfAny();
      });
    case kExternalDataItems:
      return ReadList([this] {
        SkipValueBuffer();
        Lists().integers.Append(0);  // only its place counts
      });
    case kFlagNotes:
      return ReadList([this] { ReadFlagNote(); });
    case kSetPath:
      return ReadSetPath();
  }
}

void DataBlockLayoutReader::SkipValueBuffer() {
  if (stream_.SkipIf(kNumberMark)) {
    DropInt();
  } else {
    stream_.ReadByteBuffer();
  }
}

void DataBlockLayoutReader::DropBufferIfAny() {
  if (stream_.PeekByte() == kLongBuffer) stream_.ReadByteBuffer();
}

void DataBlockLayoutReader::DropReferenceIfAny() {
  if (stream_.PeekByte() == kBufferOf18) {
    stream_.ReadByteBuffer();
  } else {
    DropBufferIfAny();
  }
}

// The stored bytes of an integer in long form serve readers that take it without the stream's byte order.
void DataBlockLayoutReader::AppendTag() {
  Lists().tags.Append(stream_.PeekLongInteger().value_or(CKvSpecDataBlock::Tag{}));
}

void DataBlockLayoutReader::AppendTaggedInt() {
  AppendTag();
  AppendInt();
}

void DataBlockLayoutReader::ReadSections() {
  Read(kTaggedIntList);
  Read(kDoubleList);
  Read(kStringList);
  Read(kTaggedIntList);
  Read(kTaggedIntList);
  ReadList([this] { ReadSectionBuffer(); });
  stream_.Skip(1);
}

void DataBlockLayoutReader::ReadSectionBuffer() {
  AppendTag();
  if (stream_.SkipIf(kEmptyItem)) return DropInt();
  AppendInt();
  if (stream_.SkipIf(kNumberMark)) return DropInt();
  const auto buffer = stream_.ReadByteBuffer();
  const bool isTtrs = stream_.GetKind() == CKvSpecStream::kTtrs;
  const std::int32_t type = block_.typeCode_;
  if (isTtrs && type == kSetData && !Details().setBuffer) {
    Details().setBuffer.emplace(buffer);
  } else if (type == kUpgradedCapture || type == kUpgradedCapturedInstances || type == kCapturedInstances ||
             type == kGenerativeDimensionLink || (type == kUpgradedCaptureView && isTtrs)) {
    Details().buffers.emplace_back(buffer);
  }
  DropInt();
}

void DataBlockLayoutReader::ReadFlagNote() {
  const auto dropIntFromR17 = [this] {
    if (IsFromR17()) DropInt();
  };
  switch (stream_.ReadByte()) {
    case kLongBuffer:
      stream_.ReadByteBuffer();  // with a length of its own
      return;
    case 230:
      return stream_.Skip(1);
    case 232:
      stream_.Skip(2);
      return dropIntFromR17();
    case 250: {
      stream_.Skip(2);
      const std::int32_t length = stream_.ReadInt32();
      if (length == 0) {
        stream_.ReadCountedChars();
      } else {
        stream_.ReadBytes(std::int64_t{length} + 1);
      }
      return;
    }
    case kEmptyItem:
      return dropIntFromR17();
    default:
      stream_.Unread();
      if (const std::int32_t value = stream_.ReadCompactInt()) Lists().integers.Append(value);
      stream_.ReadByteBuffer();
      return dropIntFromR17();
  }
}

void DataBlockLayoutReader::ReadSetPath() {
  const std::uint32_t start = stream_.Tell();
  const auto& integers = Lists().integers;
  const std::int32_t first = integers.Size();
  Read(kIntList);
  const std::int32_t lastItem = integers.Size() > first ? *(integers.end() - 1) : 0;
  if (IsFromR17()) stream_.Skip(4);

  std::int32_t value = 0;
  const std::int32_t count = stream_.ReadCount();
  for (std::int32_t item = 1; item <= count; ++item) {
    // An item may take no byte at all. A few of them close a path; path after path of them would fill the
    // memory.
    constexpr std::uint32_t kFreeItems = 16;
    if (static_cast<std::uint32_t>(item) > stream_.Tell() - start + kFreeItems) {
      throw CKvException("Set path without items");
    }
    if (stream_.PeekByte() != 0) value = stream_.ReadCompactInt();
    if (IsFromR17() && stream_.SkipIf(kEmptyItem)) continue;
    if (!stream_.SkipIf(kLongBuffer)) {
      Lists().integers.Append(value);
      continue;
    }
    if (ReadSetPathBuffer() && IsFromR17() && item != lastItem) stream_.Skip(1);
  }

  if (IsFromR17()) {
    stream_.Skip(1);
    stream_.ReadString();
  }
}

// Keeps the buffer and the id of the object that it names, if any.
bool DataBlockLayoutReader::ReadSetPathBuffer() {
  constexpr std::uint16_t kObjectReference = 5;
  const auto buffer = stream_.ReadBytes(stream_.ReadInt32());
  Details().buffers.emplace_back(buffer);
  if (buffer.empty()) return false;
  const norvlumo::ByteCursor words(buffer);
  const std::size_t start = buffer[0];
  if (words.Peek<std::uint16_t>(start + 5) != kObjectReference) return false;
  const auto id = words.Peek<std::int32_t>(start + 8);
  if (id) block_.AddObjectId(*id);
  return id.has_value();
}
