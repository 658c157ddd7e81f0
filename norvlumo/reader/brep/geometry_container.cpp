#include "norvlumo/reader/brep/geometry_container.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/format/release_tags.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_attributes.h"
#include "norvlumo/reader/brep/records/record_decoding.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/container/geometry_release.h"

using namespace norvlumo;

namespace {

struct AxisSystemData : EntityRecordData {
  std::array<Coordinates, 4> vectors{};  // the origin and three directions
};

std::optional<Coordinates> AxisSystemVector(std::int32_t entity, std::size_t vector,
                                            const V5ContainerStruct& record) {
  const auto* axisSystem = GetEntityData<AxisSystemData>(entity, record);
  return axisSystem == nullptr ? std::nullopt : std::optional(axisSystem->vectors[vector]);
}

std::vector<CellAttributeTable::Use> ListUses(const std::vector<CellAttributeRecord>& attributes) {
  using Use = CellAttributeTable::Use;
  std::vector<Use> uses;
  for (std::uint32_t position = 0; position < attributes.size(); ++position) {
    for (const std::uint32_t tag : attributes[position].tags) uses.emplace_back(tag, position);
  }
  const auto key = [&](const Use& use) {
    return std::pair(use.first, attributes[use.second].attributeClass);
  };
  std::ranges::stable_sort(uses, {}, key);
  const auto isSame = [&](const Use& a, const Use& b) { return key(a) == key(b); };
  uses.erase(std::unique(uses.begin(), uses.end(), isSame), uses.end());
  return uses;
}

class GeometryReader {
public:
  explicit GeometryReader(V5ContainerStruct& record)
      : record_(record),
        release_(record.release),
        storedOrder_(record.release >= kR22 ? ByteOrder::kLittle : record.order),
        stream_(record.geometry, record.order) {}

  void Read() {
    const std::size_t shortestRecord = release_ < kR20 ? 13 : 5;
    const std::uint32_t count = ReadHeader();
    if (count == 0) return;
    stream_.Skip(release_ < kR20 ? 7 : 5);
    const auto modelLength = stream_.Read<std::uint32_t>();
    CheckedCursor records = stream_.Part(stream_.Read<std::uint32_t>());
    ReadModelBlock(stream_.Part(modelLength));
    stream_.SetOrder(record_.order);
    std::vector<EntityRecord> axisSystems = ReadTail();

    record_.order = storedOrder_;
    record_.entities.reserve(std::min<std::size_t>(count, records.Size() / shortestRecord) +
                             axisSystems.size());
    ReadRecords(records, count);
    SortByTag(axisSystems);
    for (EntityRecord& axisSystem : axisSystems) AppendAxisSystem(std::move(axisSystem));
  }
  // Outside the records.
  std::size_t Position() const { return stream_.Position(); }

private:
  // Up to the number of entities, and the list after it.
  std::uint32_t ReadHeader() {
    stream_.Skip(1);
    attributesEnd_ = std::uint64_t{stream_.Read<std::uint32_t>()} + 5;
    stream_.Skip(stream_.Read<std::uint32_t>());
    std::uint32_t extension = 0;
    if (release_ < kR20) {
      if (release_ >= kR18) stream_.Skip(2);
    } else {
      stream_.Skip(stream_.Read<std::uint32_t>());
      stream_.SetOrder(storedOrder_);
      record_.formatFlags = stream_.Read<std::uint16_t>();
      if (release_ >= kR22) stream_.Skip(2);
      if (release_ >= kR23) {
        stream_.Skip(release_ >= kR26 ? 19 : release_ == kR25 ? 9 : 1);
        extension = stream_.Read<std::uint32_t>();
      }
    }
    const std::size_t start = stream_.Position();
    const std::uint32_t count = stream_.ReadMaskedCompactInt();
    if (count == 0 || release_ < kR12) return count;
    // The extension counts the bytes of the number before it.
    if (release_ >= kR23) {
      if (extension < stream_.Position() - start) throw CKvException("Extension without room for the count");
      stream_.Seek(std::uint64_t{start} + extension);
    }
    std::vector<std::uint32_t> numbers;
    for (auto left = stream_.ReadMaskedCompactInt(); left > 0; --left) {
      numbers.push_back(stream_.ReadMaskedCompactInt());
    }
    std::ranges::sort(numbers);
    constexpr std::int32_t kEmptyCgr = 20;
    if (record_.cgrContainerLength <= kEmptyCgr) record_.numberList = std::move(numbers);
    if (release_ >= kR27) stream_.Skip(1);
    return count;
  }

  void ReadModelBlock(CheckedCursor model) {
    for (auto left = model.ReadMaskedCompactInt(); left > 0; --left) model.ReadMaskedCompactInt();
    const int numbers = release_ >= kR17 && release_ < kR21 ? 5 : 1;
    for (int i = 0; i < numbers; ++i) model.ReadMaskedCompactInt();
    const Release form = GetRecordRelease(record_);
    if (form < kR20 || form == kR21 || model.Read<std::uint8_t>() == 16) model.Skip(4);
    model.Skip(16);
    record_.modelResolution = model.Read<double>();
    record_.modelExtent = model.Read<double>();
  }

  // What follows the model block, as far as there is anything: gives the axis systems, and keeps the
  // attributes of clouds.
  std::vector<EntityRecord> ReadTail() {
    constexpr std::size_t kNothing = 24;
    constexpr std::uint16_t kDomainTable = 700;
    if (stream_.Remaining() <= kNothing) return {};
    if (release_ >= kR12 && stream_.Peek<std::uint16_t>(4) != kDomainTable) {
      for (int item = 0; item < 2; ++item) {
        if (stream_.ReadMaskedCompactInt() != 0) stream_.Skip(stream_.Read<std::uint32_t>());
      }
    }
    if (stream_.Remaining() <= kNothing || stream_.Position() >= attributesEnd_) return {};
    GeometryAttributes attributes;
    try {
      attributes = ReadGeometryAttributes(stream_.Part(attributesEnd_ - stream_.Position()), release_);
    } catch (const CKvException&) {
      return {};  // A document does without them.
    }
    record_.cellAttributes =
        std::make_unique<CellAttributeTable>(CloudCellAttributes(attributes, release_, stream_.Order()));
    return AxisSystemRecords(attributes, release_);
  }

  void ReadRecords(CheckedCursor area, std::uint32_t count) {
    constexpr std::uint8_t kEnd = 0x80;
    while (record_.entities.size() < count && !area.AtEnd() && area.Peek<std::uint8_t>() != kEnd) {
      EntityRecord entity;
      try {
        release_ < kR20 ? ReadEarlyRecord(area, entity) : ReadRecord(area, entity);
      } catch (CKvException& failure) {
        entity.raw = area.Rest();
        failure.AddPlace(PlaceOf(entity, record_));
        throw;
      }
      record_.entities.push_back(std::move(entity));
      ++record_.firstAppended;
    }
    SortByTag(record_.entities);
    if (!record_.entities.empty()) largestTag_ = record_.entities.back().tag;
    for (std::size_t i = 0; i < record_.entities.size(); ++i) {
      const std::int32_t type = record_.entities[i].type;
      if (type == record_type::kBody) record_.bodies.push_back(static_cast<std::int32_t>(i));
      if (type == record_type::kCloudBody) record_.clouds.push_back(static_cast<std::int32_t>(i));
    }
  }

  void ReadEarlyRecord(CheckedCursor& area, EntityRecord& entity) {
    area.Skip(2);
    entity.flags = area.Read<std::uint8_t>();
    entity.type = area.Read<std::int16_t>();
    const auto length = area.Read<std::uint32_t>();
    entity.tag = area.Read<std::uint32_t>();
    TakeData(area, length, entity);
  }

  void ReadRecord(CheckedCursor& area, EntityRecord& entity) {
    const auto form = area.Read<std::uint8_t>();
    entity.flags = area.Read<std::uint8_t>();
    entity.type = record_type::FormOfNumber(area.Read<std::uint8_t>()).code;
    const bool isLong = form >= 165 && form <= 170;
    const std::uint32_t length = isLong ? area.Read<std::uint32_t>() : area.Read<std::uint8_t>();
    if (release_ == kR20) {
      entity.tag = area.Read<std::uint32_t>();
    } else {
      // Tags are told by their distance from the record before.
      const ByteOrder order = area.Order();
      if (HasLittleEndianTags(record_)) area.SetOrder(ByteOrder::kLittle);
      entity.tag = lastTag_ += static_cast<std::uint32_t>(area.ReadCompactInt());
      area.SetOrder(order);
    }
    TakeData(area, length, entity);
  }

  static void TakeData(CheckedCursor& area, std::uint32_t length, EntityRecord& entity) {
    if ((entity.flags & 0x2B) == 0x0B) area.Skip(2);
    entity.raw = area.Take(length);
  }

  static void SortByTag(std::vector<EntityRecord>& entities) {
    if (!std::ranges::is_sorted(entities, {}, &EntityRecord::tag)) {
      std::ranges::stable_sort(entities, {}, &EntityRecord::tag);
    }
  }

  // After the records of the stream, whose tags its own number continues. One without its body is dropped.
  void AppendAxisSystem(EntityRecord axisSystem) {
    if (axisSystem.tag > UINT32_MAX - largestTag_) throw CKvException("Axis system without tag");
    axisSystem.tag += largestTag_;
    const auto entity = static_cast<std::int32_t>(record_.entities.size());
    const std::size_t children = record_.children.size();
    record_.entities.push_back(std::move(axisSystem));
    ResolveEntityHeader(entity, {}, record_);
    switch (DecodeAxisSystemRecord(entity, record_)) {
      case AxisSystemResult::kDecoded:
        break;
      case AxisSystemResult::kWithoutBody:
        record_.entities.pop_back();
        record_.children.resize(children);
        break;
      case AxisSystemResult::kCut:
        throw CKvException("Axis system without directions", PlaceOf(record_.entities.back(), record_));
    }
  }

  V5ContainerStruct& record_;
  const Release release_;
  const ByteOrder storedOrder_;  // from the format flags to the model block, and of all records
  CheckedCursor stream_;
  std::uint64_t attributesEnd_ = 0;
  std::uint32_t lastTag_ = 0;
  std::uint32_t largestTag_ = 0;
};

}  // namespace

void LoadGeometryContainer(std::vector<std::uint8_t> bytes, V5ContainerStruct& record) {
  if (!record.entities.empty()) return;
  const auto release = ReadGeometryRelease(bytes, record);
  if (!release) throw CKvException("Geometry without release");
  const bool isWanted = record.options.loadGeometry != 0 || record.drawing;
  if (!isWanted || (*release != kUnknownRelease && *release < kR6)) return;
  record.cellAttributes.reset();  // of an earlier stream without records, whose bytes go
  record.geometry = std::move(bytes);
  GeometryReader reader(record);
  try {
    reader.Read();
  } catch (CKvException& failure) {
    failure.AddPlace({.byte = reader.Position()});
    throw;
  }
}

std::size_t GetRecordOffset(const EntityRecord& entity, const V5ContainerStruct& record) {
  return static_cast<std::size_t>(entity.raw.data() - record.geometry.data());
}

std::int32_t GetAppendedEntityCount(const V5ContainerStruct& record) {
  return static_cast<std::int32_t>(record.entities.size()) - record.firstAppended;
}

std::int32_t GetAppendedEntityIndex(std::int32_t position, const V5ContainerStruct& record) {
  const bool exists = position >= 0 && position < GetAppendedEntityCount(record);
  return exists ? record.firstAppended + position : kNotFound;
}

std::int32_t GetEntityChildTagOfType500(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord* body =
      GetEntityRecord(FindEntityChildOfType(entity, record_type::kBody, record), record);
  return body == nullptr ? -1 : static_cast<std::int32_t>(body->tag);
}

AxisSystemResult DecodeAxisSystemRecord(std::int32_t entity, V5ContainerStruct& record) {
  EntityRecord* axisSystem = GetEntityRecord(entity, record);
  if (axisSystem == nullptr) return AxisSystemResult::kCut;
  auto data = std::make_unique<AxisSystemData>();
  try {
    CheckedCursor bytes(axisSystem->raw, record.order);
    bytes.Skip(axisSystem->headerLength);
    // The tags of its faces, axes and origin.
    for (auto left = bytes.ReadMaskedCompactInt(); left > 0; --left) bytes.ReadMaskedCompactInt();
    if (record.release < kR23) bytes.Skip(4);
    for (Coordinates& vector : data->vectors) {
      for (double& coordinate : vector) coordinate = bytes.Read<double>();
    }
  } catch (const CKvException&) {
    return AxisSystemResult::kCut;
  }
  if (axisSystem->children.count > 0) {
    EntityRecord* body = GetEntityRecord(FindEntityChildOfType(entity, record_type::kBody, record), record);
    if (body == nullptr) return AxisSystemResult::kWithoutBody;
    body->appendedBody = true;
  }
  axisSystem->data = std::move(data);
  axisSystem->decoded = true;
  return AxisSystemResult::kDecoded;
}

std::optional<Coordinates> GetAxisSystemOrigin(std::int32_t entity, const V5ContainerStruct& record) {
  return AxisSystemVector(entity, 0, record);
}
std::optional<Coordinates> GetAxisSystemDirection1(std::int32_t entity, const V5ContainerStruct& record) {
  return AxisSystemVector(entity, 1, record);
}
std::optional<Coordinates> GetAxisSystemDirection2(std::int32_t entity, const V5ContainerStruct& record) {
  return AxisSystemVector(entity, 2, record);
}
std::optional<Coordinates> GetAxisSystemDirection3(std::int32_t entity, const V5ContainerStruct& record) {
  return AxisSystemVector(entity, 3, record);
}

const CellAttributeRecord* FindCellAttribute(std::uint32_t tag, std::string_view firstName,
                                             std::string_view secondName, const V5ContainerStruct& record) {
  if (!record.cellAttributes) return nullptr;
  const CellAttributeTable& table = *record.cellAttributes;
  if (!table.uses) table.uses = ListUses(table.attributes);
  auto use = std::ranges::lower_bound(*table.uses, tag, {}, &CellAttributeTable::Use::first);
  for (; use != table.uses->end() && use->first == tag; ++use) {
    const CellAttributeRecord& attribute = table.attributes[use->second];
    const auto& domain = table.domains[static_cast<std::size_t>(attribute.domain)];
    if (domain.firstName == firstName && domain.secondName == secondName) return &attribute;
  }
  return nullptr;
}
