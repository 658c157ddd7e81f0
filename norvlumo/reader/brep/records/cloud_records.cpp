/*
 * Reads the records of clouds, and the attributes of their cells, field by field in the order in
 * which they are stored. Clouds, scans and grids share one routine that differs by the sizes of
 * head and frame, and float and double point sets share a template. Entries and meshes keep only
 * numbers of points; FindCloudPointSet finds the set whose Point turns these into coordinates.
 * Attributes are decoded in a pass of their own, which fills the data that GetCellAttributeColor
 * later looks at.
 */
#include "norvlumo/reader/brep/records/cloud_records.h"

#include <algorithm>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/brep/records/record_cursor.h"
#include "norvlumo/reader/brep/records/record_decoding.h"

namespace norvlumo {
namespace {

// A count, and room for as many things of so many integers and further bytes each.
std::size_t CloudCount(RecordCursor& bytes, std::size_t integers, std::size_t further = 0) {
  // The least size of one thing is 1 byte for each compact integer and 4 for each plain one, so a
  // triangle with its 6 integers takes at least 6 or 24 bytes. The count is held against this
  // before a caller sizes a vector by it.
  const std::int32_t count = bytes.Integer();
  return bytes.Fitting(count, integers * (bytes.IsCompact() ? 1 : 4) + further);
}

std::string CloudName(RecordCursor& bytes) {
  // The length is read at a fixed width, unlike the counts, which follow the compact form.
  const auto length = bytes.Read<std::int32_t>();
  return std::string(bytes.TakeText(bytes.Fitting(length, 1)));
}

// The values stand in the order of color, symbol, name, and one without its bit takes no bytes.
// Flags of 72 are 8 + 64, so a color and then a name follow.
CloudEntryExtras DecodeCloudEntryExtras(RecordCursor& bytes, unsigned flags) {
  CloudEntryExtras extras;
  if (HasBit(flags, CloudEntry::kColor)) bytes.Fill(extras.color);
  if (HasBit(flags, CloudEntry::kSymbol)) bytes.Fill(extras.symbol);
  if (HasBit(flags, CloudEntry::kName)) extras.name = CloudName(bytes);
  return extras;
}

// The last byte of a head of more than one tells whether a frame follows.
DecodedRecord DecodeCloudEntries(RecordCursor& bytes, std::size_t headSize, std::size_t frameSize,
                                 bool hasColumns) {
  auto data = std::make_unique<CloudEntriesData>();
  bytes.Numbers(std::span(data->head).first(headSize));
  // For a head of one byte frameSize is 0, so the frame stays empty whatever that byte is.
  if (data->head[headSize - 1] == 1) data->frame.resize(frameSize);
  for (Coordinates& vector : data->frame) bytes.Fill(vector);
  if (hasColumns) bytes.Fill(data->columns);
  data->entries.resize(CloudCount(bytes, 1, 1));
  for (std::size_t i = 0; i < data->entries.size(); ++i) {
    CloudEntry& entry = data->entries[i];
    bytes.Fill(entry.point, entry.flags);
    if (HasBit(entry.flags, CloudEntry::kColor | CloudEntry::kSymbol | CloudEntry::kName)) {
      // Extras follow directly on their entry and must be read before the next one. The key is the
      // index of the entry, from 0, not its point number, which counts from 1.
      data->extras.emplace(i, DecodeCloudEntryExtras(bytes, entry.flags));
    }
  }
  // A box takes 48 bytes; when fewer are left it stays all zeros.
  if (bytes.Remaining() >= sizeof(KvCloudBox)) bytes.Fill(data->box);
  return data;
}

// The member pointer picks the list that is filled. The other stays empty, which is how Point
// tells the two kinds of set apart.
template <typename Real>
DecodedRecord DecodeCloudPointSetRecord(RecordCursor& bytes,
                                        std::vector<Real> CloudPointSetData::*coordinates) {
  auto set = std::make_unique<CloudPointSetData>();
  set->numbers.resize(CloudCount(bytes, 1, 3 * sizeof(Real)));
  for (std::int32_t& number : set->numbers) bytes.Fill(number);
  // This integer is not kept, but it has to be read as one because its width depends on the
  // compact form.
  bytes.Integer();
  *set.*coordinates = bytes.List<Real>(3 * std::ssize(set->numbers));
  bytes.SkipReals(6);
  return set;
}

DecodedRecord DecodeDisplayModesRecord(RecordCursor& bytes) {
  auto modes = std::make_unique<DisplayModesStruct>();
  bytes.Fill(modes->mode);
  // Releases from kR18 on have one more byte here, those from kR20 on two.
  bytes.Skip((bytes.GetRelease() >= kR18 ? 1 : 0) + (bytes.GetRelease() >= kR20 ? 1 : 0));
  bytes.Fill(modes->bytes);
  return modes;
}

DecodedRecord DecodeCellAttributesRecord(RecordCursor& bytes) {
  auto cell = std::make_unique<CellAttributesStruct>();
  if (bytes.Byte() != 0) cell->name = CloudName(bytes);
  // A byte in front tells whether the value is stored. The color is created first so that there is
  // an array to fill; without the byte it stays empty.
  if (bytes.Byte() != 0) bytes.Fill(cell->color.emplace());
  return cell;
}

DecodedRecord DecodeCloudAttributeKind3Record(RecordCursor& bytes) {
  auto data = std::make_unique<CloudAttributeKind3Struct>();
  // The four numbers do not stand together: one comes before the single float, two after it, and
  // the last behind the list of reals.
  bytes.Fill(data->head, data->numbers[0], data->single, data->numbers[1], data->numbers[2],
             data->firstReals);
  data->firstName = CloudName(bytes);
  data->secondName = CloudName(bytes);
  data->integers.resize(CloudCount(bytes, 1));
  for (std::int32_t& integer : data->integers) bytes.Fill(integer);
  data->reals = bytes.List(bytes.Integer());
  data->numbers[3] = bytes.Read<std::int32_t>();
  bytes.Fill(data->lastReals);
  return data;
}

}  // namespace

std::optional<Coordinates> CloudPointSetData::Point(std::int64_t number) const {
  // Numbers below 1 or past the end give nothing, which also covers an empty set. Number 2 starts
  // at index 3 of the coordinates.
  if (number < 1 || number > std::ssize(numbers)) return std::nullopt;
  const auto x = 3 * static_cast<std::size_t>(number - 1);
  return doubles.empty() ? Coordinates{floats[x], floats[x + 1], floats[x + 2]}
                         : Coordinates{doubles[x], doubles[x + 1], doubles[x + 2]};
}

// When the number is not found, point keeps what it held.
bool CloudPointSetData::PointAsFloats(std::int64_t number, std::array<float, 3>& point) const {
  const auto found = Point(number);
  if (found)
    std::ranges::transform(*found, point.begin(), [](double value) { return static_cast<float>(value); });
  return found.has_value();
}

// Looks at direct children only, in their order.
const CloudPointSetData* FindCloudPointSet(std::int32_t entity, const V5ContainerStruct& table) {
  for (const std::int32_t child : GetEntityChildren(entity, table)) {
    if (const auto* set = GetEntityData<CloudPointSetData>(child, table)) return set;
  }
  return nullptr;
}

DecodedRecord DecodeCloudBodyRecord(RecordCursor& bytes) {
  auto body = std::make_unique<CloudGroupData>();
  // The real in front of the box is not kept.
  bytes.SkipReals(1);
  bytes.Fill(body->box);
  return body;
}

DecodedRecord DecodeCloudOfPointsRecord(RecordCursor& bytes) {
  return DecodeCloudEntries(bytes, 1, 0, false);
}
DecodedRecord DecodeCloudScanRecord(RecordCursor& bytes) { return DecodeCloudEntries(bytes, 4, 3, false); }
DecodedRecord DecodeCloudGridRecord(RecordCursor& bytes) { return DecodeCloudEntries(bytes, 2, 4, true); }

DecodedRecord DecodeCloudMeshRecord(RecordCursor& bytes) {
  auto mesh = std::make_unique<CloudMeshData>();
  bytes.Skip(5);
  mesh->points.resize(CloudCount(bytes, 1, 1));
  for (std::int32_t& point : mesh->points) {
    bytes.Fill(point);
    bytes.Skip(1);
  }
  mesh->corners.resize(CloudCount(bytes, 6));
  mesh->neighbours.resize(mesh->corners.size());
  // Each triangle stores its three corners and then its three neighbours, so the two lists have to
  // be filled in step.
  for (std::size_t i = 0; i < mesh->corners.size(); ++i) bytes.Fill(mesh->corners[i], mesh->neighbours[i]);
  return mesh;
}

// A byte or a real stands in front of the box, which can be missing.
DecodedRecord DecodeCloudSetRecord(RecordCursor& bytes) {
  auto set = std::make_unique<CloudGroupData>();
  bytes.Skip(1);
  if (bytes.Remaining() >= sizeof(KvCloudBox)) {
    // The box is the last 48 bytes, so whatever is left before it is skipped. With a real in
    // front, 55 bytes remain after the first skip and 7 more go.
    bytes.Skip(static_cast<std::int64_t>(bytes.Remaining() - sizeof(KvCloudBox)));
    bytes.Fill(set->box);
  }
  return set;
}

DecodedRecord DecodeFloatPointSetRecord(RecordCursor& bytes) {
  return DecodeCloudPointSetRecord(bytes, &CloudPointSetData::floats);
}
DecodedRecord DecodeDoublePointSetRecord(RecordCursor& bytes) {
  return DecodeCloudPointSetRecord(bytes, &CloudPointSetData::doubles);
}

void DecodeCloudAttributes(RecordDecoding& decoding, V5ContainerStruct& table) {
  // By the class of the attribute, from 1.
  constexpr EntityRecordDecoder kDecoders[] = {DecodeDisplayModesRecord, DecodeCellAttributesRecord,
                                               DecodeCloudAttributeKind3Record};
  if (table.cellAttributes == nullptr) return;
  std::vector<CellAttributeRecord>& attributes = table.cellAttributes->attributes;
  for (CellAttributeRecord& attribute : attributes) {
    // An attribute that fails leaves its data null and the loop goes on, so one bad record does
    // not cost the others. The erasure below then removes it.
    try {
      RecordCursor bytes(decoding, table, attribute.record, GetRecordRelease(table));
      attribute.record.data = kDecoders[attribute.attributeClass - 1](bytes);
    } catch (const CKvException&) {
      continue;
    }
  }
  std::erase_if(attributes,
                [](const CellAttributeRecord& attribute) { return attribute.record.data == nullptr; });
  // Erasing moves the attributes that remain, so places noted before no longer hold.
  table.cellAttributes->uses.reset();
}

std::optional<std::array<std::uint8_t, 3>> GetCellAttributeColor(std::int32_t tag,
                                                                 const V5ContainerStruct& table) {
  const CellAttributeRecord* attribute = FindCellAttribute(
      static_cast<std::uint32_t>(tag), "CATCldCellAttributesId", "CATCldCellAttributes", table);
  if (attribute == nullptr) return std::nullopt;
  // The cast gives null for an attribute of another class, so the answer is then nothing, as it is
  // for a cell without a color.
  const auto* cell = dynamic_cast<const CellAttributesStruct*>(attribute->record.data.get());
  return cell == nullptr ? std::nullopt : cell->color;
}

}  // namespace norvlumo
