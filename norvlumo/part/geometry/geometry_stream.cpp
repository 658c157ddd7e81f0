#include "norvlumo/part/geometry/geometry_stream.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/document_identity.h"
#include "norvlumo/records/geometry_records.h"

namespace norvlumo {
namespace {

// Behind the version text: from V5R20 on it starts with flags that tell how records are written. What follows
// the fifth byte differs from file to file and may be a check sum; zeros stand for it.
constexpr ByRelease<std::string_view> kFlags{{kR10, ""},
                                             {kR18, "0300"},
                                             {kR20, "0B00"},
                                             {kR21, "B577"},
                                             {kR22, "06B57501"},
                                             {kR23, "08B575C107"},
                                             {kR25, "08B575C1070000000000000000"},
                                             {kR26, "08B575C10F000000000000000000000000000000000000"}};
// The head of the model record, whose data are the records and the model block.
constexpr ByRelease<std::string_view> kModelHead{{kR10, "E50D060100"}, {kR20, "A8067A"}};
// In the model block, before and behind the identifier. The level is the one with which a release came out;
// that of V5R10 is not known, only that it takes two bytes.
constexpr ByRelease<std::string_view> kModelVersions{{kR10, "9292"}, {kR15, "9494"}, {kR18, "9595"}};
// clang-format off
constexpr ForEachRelease<std::uint32_t> kModellerLevel{
{kR10, 0xFF}, {kR11, 0x209}, {kR12, 0x209}, {kR13, 0x209}, {kR14, 0x397}, {kR15, 0x60C}, {kR16, 0x64B}, {kR17, 0x64B}, {kR18, 0xA8F}, {kR19, 0xBEF}, {kR20, 0xDEB}, {kR21, 0xFEA}, {kR22, 0x1267}, {kR23, 0x1270}, {kR24, 0x149F}, {kR25, 0x16AA}, {kR26, 0x1969}, {kR27, 0x1B19}, {kR28, 0x1D97}, {kR29, 0x2240}, {kR30, 0x224E}, {kR31, 0x224E}, {kR32, 0x224E}};
// clang-format on

// Blocks of further data behind the model block: two, each empty.
constexpr ByRelease<std::string_view> kFurtherBlocks{{kR10, ""}, {kR12, "8080"}, {kR21, ""}};
constexpr ByRelease<std::string_view> kLastBlocks{{kR10, ""}, {kR21, "010100000080010100000080"}};

void AppendSizedText(ByteBuffer& buffer, std::string_view text) {
  buffer.U32(static_cast<std::uint32_t>(text.size())).Text(text);
}

std::vector<std::uint8_t> ModelBlock(const GeometryStream& stream) {
  const Release release = stream.release;
  ByteBuffer block;
  block.U8(0x80);
  AppendVarInt(block, stream.lastRecordId);
  if (release >= kR17 && release <= kR20) block.Hex("80808080");
  if (release == kR20 || release >= kR22) block.U8(0x10);
  block.U32(stream.savedAt);

  constexpr double kResolution = 0.001;
  constexpr double kHalfDegree = 0.0087266463;
  const double extent = kModelExtent[release];
  block.F64(kResolution).F64(extent / 10).F64(kResolution).F64(extent).F64(kHalfDegree).F64(0.0001);
  block.Hex(kModelVersions[release]).Hex(stream.identifier);
  if (release == kR10) {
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
  const bool packed = stream.release >= kR23;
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

  // Up to V5R22 each attribute has a head; later ones give all lengths behind the data.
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
  ByteBuffer count;
  AppendVarInt(count, recordCount);
  const std::vector<std::uint8_t> modelBlock = ModelBlock(*this);

  ByteBuffer head;
  head.U8(1).U32(0);
  AppendSizedText(head, kVersionTexts[release]);
  if (release >= kR20) AppendSizedText(head, kVersionTexts[release]);
  head.Hex(kFlags[release]);
  if (release >= kR23) head.U32(static_cast<std::uint32_t>(count.Size() + 1));
  head.Raw(count.Bytes());
  if (release >= kR23) head.U8(0);
  if (release >= kR12) {
    AppendVarInt(head, static_cast<std::uint32_t>(planes.size()));
    for (const std::uint32_t plane : planes) AppendVarInt(head, plane);
  }
  if (release >= kR27) head.U8(0);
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

std::vector<std::uint8_t> EmptyGeometryStream(Release release, std::string_view identifier,
                                              std::uint32_t savedAt) {
  // No record has this id. Its two or three bytes give the stream the length that it has in the release.
  constexpr ByRelease<std::uint32_t> kLastRecordId{{kR10, 128}, {kR17, 257}, {kR18, 128}};
  const GeometryStream stream{.release = release,
                              .lastRecordId = kLastRecordId[release],
                              .identifier = identifier,
                              .savedAt = savedAt};
  const GeometryStream::Frame frame = stream.Around(0);
  return ByteBuffer().Raw(frame.head).Raw(frame.end).Take();
}

}  // namespace norvlumo
