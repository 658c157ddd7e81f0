#include "norvlumo/part/geometry/geometry_stream.h"

#include <algorithm>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/geometry_records.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

// After the version text: from V5R20 on it starts with flags that tell how records are written. From V5R26
// on ten bytes follow for the mark of the program that wrote the stream; ours leaves none.
constexpr ByRelease<std::string_view> kFlags{
    {kR10, ""},         {kR18, "0300"},       {kR20, "0B00"},       {kR21, "B577"},
    {kR22, "06B57501"}, {kR23, "08B575C107"}, {kR25, "08B575C107"}, {kR26, "08B575C10F00000000000000000000"}};
// The head of the model record, whose data are the records and the model block.
constexpr ByRelease<std::string_view> kModelHead{{kR10, "E50D060100"}, {kR20, "A8067A"}};
// In the model block, in front of the identifier.
constexpr ByRelease<std::string_view> kModelVersions{
    {kR10, "9191"}, {kR11, "9292"}, {kR15, "9494"}, {kR17, "9595"}};
constexpr ByRelease<std::string_view> kModelNumbers{
    {kR10, ""}, {kR17, "83808080"}, {kR20, "80808080"}, {kR21, ""}};

// Blocks of further data after the model block: two, each empty.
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
  block.Hex(kModelNumbers[release]);
  if (release >= kR24) {
    block.U8(1);  // no time
  } else {
    if (HasCompactIntegers(release)) block.U8(0x10);
    block.U32(stream.savedAt);
  }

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

// Lengths after the attributes, from V5R23 on.
void AppendPacked(ByteBuffer& buffer, std::size_t length) {
  if (length < 0x80) {
    buffer.U8(static_cast<std::uint8_t>(length << 1 | 1));
  } else if (length < 0x100) {
    buffer.U8(2).U8(static_cast<std::uint8_t>(length));
  } else {
    buffer.U8(4).U16(static_cast<std::uint16_t>(length));
  }
}

void AppendIds(ByteBuffer& buffer, std::span<const std::uint32_t> ids) {
  AppendVarInt(buffer, static_cast<std::uint32_t>(ids.size()));
  for (const std::uint32_t id : ids) AppendVarInt(buffer, id);
}

// An attribute stands on the body of its axis system, from V5R16 on also on three faces and three edges.
void AppendAxisSystems(ByteBuffer& buffer, const GeometryStream& stream) {
  const bool packed = stream.release >= kR23;
  const std::size_t holderCount = stream.release < kR16 ? 1 : AxisSystemAttribute{}.cells.size();
  constexpr std::uint8_t kFirstKind = 0x81;

  ByteBuffer kind;
  AppendSizedText(kind, "CATCGMBODY");
  AppendSizedText(kind, "CATCGMCoordSystemBodyAttr");
  AppendLong(kind, stream.release, 1);
  AppendTableHead(buffer, 0, 700, 1 + 12 + kind.Size());
  buffer.U8(kFirstKind);
  AppendTableHead(buffer, 1, 701, kind.Size());
  buffer.Raw(kind.Bytes());

  // Up to V5R22 each attribute has a head; later ones give all lengths after the data.
  ByteBuffer data, lengths;
  std::uint32_t number = 0;
  for (const AxisSystemAttribute& axisSystem : stream.axisSystems) {
    ByteBuffer ids;
    AppendIds(ids, std::span(axisSystem.cells).first(holderCount));
    std::array<std::uint32_t, 7> cells = axisSystem.cells;
    std::rotate(cells.begin(), cells.begin() + 1, cells.end());
    cells.back() = axisSystem.origin;
    AppendIds(ids, cells);

    ByteBuffer attribute;
    attribute.U8(kFirstKind);
    if (!packed) attribute.U32(static_cast<std::uint32_t>(ids.Size()));
    attribute.Raw(ids.Bytes());
    if (!packed) attribute.U32(sizeof axisSystem.coordinates);
    AppendReals(attribute, axisSystem.coordinates);
    if (packed) {
      attribute.U8(0);
      for (const std::size_t length : {attribute.Size(), ids.Size(), sizeof axisSystem.coordinates})
        AppendPacked(lengths, length);
    } else {
      AppendTableHead(data, ++number, record_type::kAttribute, attribute.Size());
    }
    data.Raw(attribute.Bytes());
  }
  const auto count = static_cast<std::uint32_t>(stream.axisSystems.size());
  ByteBuffer attributes;
  AppendVarInt(attributes, static_cast<std::uint32_t>(count * holderCount));
  attributes.U32(count);
  if (packed) attributes.U32(static_cast<std::uint32_t>(data.Size()));
  attributes.Raw(data.Bytes());
  if (packed) attributes.U32(static_cast<std::uint32_t>(lengths.Size())).Raw(lengths.Bytes());
  AppendTableHead(buffer, 0, 702, attributes.Size());
  buffer.Raw(attributes.Bytes());
}

}  // namespace

GeometryStream::Frame GeometryStream::Around(const WordSum& records) const {
  ByteBuffer count;
  AppendVarInt(count, recordCount);
  const std::vector<std::uint8_t> modelBlock = ModelBlock(*this);

  ByteBuffer head;
  head.U8(1).U32(0);
  AppendSizedText(head, kVersionTexts[release]);
  if (release >= kR20) AppendSizedText(head, kVersionTexts[release]);
  head.Hex(kFlags[release]);
  const std::size_t sumField = head.Size();
  if (release >= kR25) head.Zeros(sizeof(std::uint64_t));
  if (release >= kR23) head.U32(static_cast<std::uint32_t>(count.Size() + 1));
  head.Raw(count.Bytes());
  if (release >= kR23) head.U8(0);
  if (release >= kR12) AppendIds(head, shownBodies);
  if (release >= kR27) head.U8(0);
  head.U16(axisSystems.empty() ? 23 : 279).Hex(kModelHead[release]);
  head.U32(static_cast<std::uint32_t>(modelBlock.size())).U32(records.Size());

  ByteBuffer end;
  end.Raw(modelBlock).Hex(kFurtherBlocks[release]);
  if (!axisSystems.empty()) AppendAxisSystems(end, *this);
  end.Hex(kLastBlocks[release]);

  constexpr std::size_t kSizeField = 1;
  const std::size_t size = head.Size() + records.Size() + end.Size();
  head.Patch(kSizeField, static_cast<std::uint32_t>(size - kSizeField - 4));
  if (release >= kR25) {
    WordSum sum;
    sum.Add(head.Bytes().subspan(sumField + sizeof(std::uint64_t)));
    sum.Add(records);
    sum.Add(end.Bytes());
    head.Patch(sumField, sum.Value());
  }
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
  const GeometryStream::Frame frame = stream.Around({});
  return ByteBuffer().Raw(frame.head).Raw(frame.end).Take();
}

}  // namespace norvlumo
