#include "norvlumo/part/geometry/geometry_stream.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/geometry_records.h"
#include "norvlumo/records/identifiers.h"

namespace norvlumo {
namespace {

// Behind the version text: from release index 10 on it starts with flags that tell how records are written.
// What follows the fifth byte differs from file to file and may be a check sum; zeros stand for it.
constexpr ByRelease<std::string_view> kFlags{{0, ""},
                                             {8, "0300"},
                                             {10, "0B00"},
                                             {11, "B577"},
                                             {12, "06B57501"},
                                             {13, "08B575C107"},
                                             {15, "08B575C1070000000000000000"},
                                             {16, "08B575C10F000000000000000000000000000000000000"}};
// The head of the model record, whose data are the records and the model block.
constexpr ByRelease<std::string_view> kModelHead{{0, "E50D060100"}, {10, "A8067A"}};
// In the model block, before and behind the identifier. The level is the one with which a release came out;
// that of release index 0 is not known, only that it takes two bytes.
constexpr ByRelease<std::string_view> kModelVersions{{0, "9292"}, {5, "9494"}, {8, "9595"}};
// clang-format off
constexpr ByRelease<std::uint32_t> kModellerLevel{
    {0, 0xFF},    {1, 0x209},   {4, 0x397},   {5, 0x60C},   {6, 0x64B},   {8, 0xA8F},
    {9, 0xBEF},   {10, 0xDEB},  {11, 0xFEA},  {12, 0x1267}, {13, 0x1270}, {14, 0x149F},
    {15, 0x16AA}, {16, 0x1969}, {17, 0x1B19}, {18, 0x1D97}, {19, 0x2240}, {20, 0x224E}};
// clang-format on

// Blocks of further data behind the model block: two, each empty.
constexpr ByRelease<std::string_view> kFurtherBlocks{{0, ""}, {2, "8080"}, {11, ""}};
constexpr ByRelease<std::string_view> kLastBlocks{{0, ""}, {11, "010100000080010100000080"}};

void AppendSizedText(ByteBuffer& buffer, std::string_view text) {
  buffer.U32(static_cast<std::uint32_t>(text.size())).Text(text);
}

std::vector<std::uint8_t> ModelBlock(const GeometryStream& stream) {
  const int release = stream.releaseIndex;
  ByteBuffer block;
  block.U8(0x80);
  AppendVarInt(block, stream.lastRecordId);
  if (release >= 7 && release <= 10) block.Hex("80808080");
  if (release == 10 || release >= 12) block.U8(0x10);
  block.U32(CurrentTimeStamp());

  constexpr double kResolution = 0.001;
  constexpr double kHalfDegree = 0.0087266463;
  const double extent = kModelExtent[release];
  block.F64(kResolution).F64(extent / 10).F64(kResolution).F64(extent).F64(kHalfDegree).F64(0.0001);
  block.Hex(kModelVersions[release]).Hex(stream.identifier);
  if (release == 0) {
    AppendVarInt(block, kModellerLevel[release]);
  } else {
    block.U8(0x18).U32(kModellerLevel[release]);
  }
  return block.Take();
}

// Tables of attributes: the kinds of attributes, here one, and the attributes. Each table and each row starts
// with a number, its type, 179 and its length.
void AppendTableHead(ByteBuffer& buffer, std::uint32_t number, std::uint16_t type, std::size_t length) {
  buffer.U32(number).U16(type).U16(179).U32(static_cast<std::uint32_t>(length));
}

void AppendAxisSystems(ByteBuffer& buffer, const GeometryStream& stream) {
  const bool packed = stream.releaseIndex >= 13;
  constexpr std::uint8_t kFirstKind = 0x81;

  ByteBuffer kind;
  AppendSizedText(kind, "CATCGMBODY");
  AppendSizedText(kind, "CATCGMCoordSystemBodyAttr");
  if (packed) {
    kind.U8(5);
  } else {
    kind.U32(1);
  }
  AppendTableHead(buffer, 0, 700, 1 + 12 + kind.Size());
  buffer.U8(kFirstKind);
  AppendTableHead(buffer, 1, 701, kind.Size());
  buffer.Raw(kind.Bytes());

  // Up to release index 12 each attribute has a head; later ones give all lengths behind the data.
  ByteBuffer data, lengths;
  std::uint32_t number = 0;
  for (const std::string& hexText : stream.axisSystems) {
    const std::vector<std::uint8_t> bytes = HexToBytes(hexText);
    if (packed) {
      lengths.U8(2).U8(static_cast<std::uint8_t>(1 + bytes.size())).U8(89).U8(193);
    } else {
      AppendTableHead(data, ++number, 703, 1 + bytes.size());
    }
    data.U8(kFirstKind).Raw(bytes);
  }
  const auto count = static_cast<std::uint32_t>(stream.axisSystems.size());
  ByteBuffer attributes;
  AppendVarInt(attributes, count);
  attributes.U32(count);
  if (packed) attributes.U32(static_cast<std::uint32_t>(data.Size()));
  attributes.Raw(data.Bytes());
  if (packed) attributes.U32(static_cast<std::uint32_t>(lengths.Size())).Raw(lengths.Bytes());
  AppendTableHead(buffer, 0, 702, attributes.Size());
  buffer.Raw(attributes.Bytes());
}

}  // namespace

GeometryStream::Frame GeometryStream::Around(std::uint32_t recordBytes) const {
  const int release = releaseIndex;
  ByteBuffer count;
  AppendVarInt(count, recordCount);
  const std::vector<std::uint8_t> modelBlock = ModelBlock(*this);

  ByteBuffer head;
  head.U8(1).U32(0);
  AppendSizedText(head, kVersionTexts[release]);
  if (release >= 10) AppendSizedText(head, kVersionTexts[release]);
  head.Hex(kFlags[release]);
  if (release >= 13) head.U32(static_cast<std::uint32_t>(count.Size() + 1));
  head.Raw(count.Bytes());
  if (release >= 13) head.U8(0);
  if (release >= 2) {
    AppendVarInt(head, static_cast<std::uint32_t>(planes.size()));
    for (const std::uint32_t plane : planes) AppendVarInt(head, plane);
  }
  if (release >= 17) head.U8(0);
  head.U16(axisSystems.empty() ? 23 : 279).Hex(kModelHead[release]);
  head.U32(static_cast<std::uint32_t>(modelBlock.size())).U32(recordBytes);

  ByteBuffer end;
  end.Raw(modelBlock).Hex(kFurtherBlocks[release]);
  if (!axisSystems.empty()) AppendAxisSystems(end, *this);
  end.Hex(kLastBlocks[release]);

  constexpr std::size_t kSizeField = 1;
  const std::size_t size = head.Size() + recordBytes + end.Size();
  head.Patch(kSizeField, static_cast<std::uint32_t>(size - kSizeField - 4));
  return {head.Take(), end.Take()};
}

std::vector<std::uint8_t> EmptyGeometryStream(int releaseIndex, std::string_view identifier) {
  // No record has this id. Its two or three bytes give the stream the length that it has in the release.
  constexpr ByRelease<std::uint32_t> kLastRecordId{{0, 128}, {7, 257}, {8, 128}};
  const GeometryStream stream{
      .releaseIndex = releaseIndex, .lastRecordId = kLastRecordId[releaseIndex], .identifier = identifier};
  const GeometryStream::Frame frame = stream.Around(0);
  return ByteBuffer().Raw(frame.head).Raw(frame.end).Take();
}

}  // namespace norvlumo
