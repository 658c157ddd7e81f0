#include "norvlumo/reader/brep/entity_table.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <utility>

#include "norvlumo/reader/brep/records/cloud_records.h"
#include "norvlumo/reader/brep/records/record_decoding.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/brep/tag_positions.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

using norvlumo::BodyRecordData;
using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;
using norvlumo::kNotFound;
using namespace norvlumo::releases;
namespace record_type = norvlumo::record_type;

namespace {

std::span<const std::int32_t> SpanOf(const std::vector<std::int32_t>& list, EntityRecord::Links links) {
  return std::span(list).subspan(links.first, links.count);
}

std::int32_t At(std::span<const std::int32_t> list, std::int32_t position, std::int32_t missing) {
  const auto index = static_cast<std::size_t>(position);
  return position >= 0 && index < list.size() ? list[index] : missing;
}

// The first record of a tag from there on, among those whose tags rise; kNotFound without any.
std::int32_t FindAmong(std::int64_t first, std::int64_t last, std::uint32_t tag,
                       const V5ContainerStruct& record) {
  const auto begin = record.entities.begin(), end = begin + last;
  const auto found = std::ranges::lower_bound(begin + first, end, tag, {}, &EntityRecord::tag);
  return found != end && found->tag == tag ? static_cast<std::int32_t>(found - begin) : kNotFound;
}

std::int32_t FindAppendedOfTag(std::uint32_t tag, const V5ContainerStruct& record) {
  return FindAmong(record.firstAppended, std::ssize(record.entities), tag, record);
}

// The first record of the stream with a tag, else the first appended one; kNotFound without any.
std::int32_t FindEntityOfTag(std::uint32_t tag, const V5ContainerStruct& record) {
  const std::int32_t found = FindAmong(0, record.firstAppended, tag, record);
  return found != kNotFound ? found : FindAppendedOfTag(tag, record);
}

// The same for a child. Tags rise, so one in front of its owner is no farther from it than their tags differ.
std::int32_t FindEntityOfTag(std::uint32_t tag, std::int32_t owner, const V5ContainerStruct& record) {
  const auto begin = record.entities.begin(), last = begin + owner;
  if (owner < record.firstAppended && tag < last->tag) {
    const auto first = last - std::min<std::int64_t>(owner, last->tag - tag);
    const auto found = std::ranges::lower_bound(first, last, tag, {}, &EntityRecord::tag);
    const bool isFirstOfTag = found->tag == tag && (found == begin || found[-1].tag != tag);
    if (isFirstOfTag) return static_cast<std::int32_t>(found - begin);
  }
  return FindEntityOfTag(tag, record);
}

// In one form of V5R21 an edge tells its children by their distance, one of them from another's record.
std::array<std::uint32_t, 5> ReadEdgeTags(const EntityRecord& edge, const V5ContainerStruct& record) {
  std::array<std::uint32_t, 5> tags{};
  CheckedCursor bytes(edge.raw, record.order);
  for (std::size_t i = 1; i < tags.size(); ++i) {
    tags[i] = edge.tag - static_cast<std::uint32_t>(bytes.ReadCompactInt());
  }
  const EntityRecord* third = GetEntityRecord(FindEntityOfTag(tags[3], record), record);
  if (third == nullptr) return tags;
  CheckedCursor thirdBytes(third->raw, record.order);
  thirdBytes.ReadMaskedCompactInt();
  tags[0] = third->tag - static_cast<std::uint32_t>(thirdBytes.ReadCompactInt());
  return tags;
}

// Spirals and helices are stored alike.
void TellHelix(EntityRecord& spiral, const V5ContainerStruct& record) {
  const auto children = SpanOf(record.children, spiral.children);
  const bool isHelix = children.empty() || std::ranges::any_of(children, [&](std::int32_t child) {
                         return GetEntityTypeCode(child, record) == record_type::kFunctionLaw;
                       });
  if (isHelix) spiral.type = record_type::kHelix;
}

// Lists for each record those that have it as a child: the appended ones, then the others in their order.
void CollectReferences(V5ContainerStruct& record) {
  std::vector<EntityRecord>& entities = record.entities;
  for (EntityRecord& entity : entities) entity.references = {};
  for (const std::int32_t child : record.children) {
    ++entities[static_cast<std::size_t>(child)].references.count;
  }
  std::uint32_t first = 0;
  for (EntityRecord& entity : entities) {
    entity.references.first = first;
    first += std::exchange(entity.references.count, 0);
  }
  record.references.resize(record.children.size());
  const auto collect = [&](std::size_t begin, std::size_t end) {
    for (std::size_t owner = begin; owner < end; ++owner) {
      for (const std::int32_t child : SpanOf(record.children, entities[owner].children)) {
        EntityRecord::Links& references = entities[static_cast<std::size_t>(child)].references;
        record.references[references.first + references.count++] = static_cast<std::int32_t>(owner);
      }
    }
  };
  const auto appended = static_cast<std::size_t>(record.firstAppended);
  collect(appended, entities.size());
  collect(0, appended);
}

// From V5R21 on the form of a function law is known only where a helix uses it.
bool NeedsDecoding(std::int32_t entity, const EntityRecord& data, const V5ContainerStruct& record) {
  if (data.type != record_type::kFunctionLaw || record.release < kR21) return true;
  return std::ranges::any_of(GetEntityReferences(entity, record), [&](std::int32_t owner) {
    return GetEntityTypeCode(owner, record) == record_type::kHelix;
  });
}

// findChild(tag) gives the entity index of a child.
template <typename FindChild>
void ResolveHeader(EntityRecord& owner, std::span<const std::uint32_t> childTags, V5ContainerStruct& record,
                   FindChild findChild) {
  const record_type::Form& form = record_type::FormOfCode(owner.type);
  if (owner.resolved || form.children == record_type::kNoCount) return;
  try {
    CheckedCursor bytes(owner.raw, HasLittleEndianTags(record) ? ByteOrder::kLittle : record.order);
    const bool isFixed = form.HasFixedChildren();
    if (isFixed && record.release < kR21) bytes.Skip(1);
    const std::uint32_t count =
        isFixed ? static_cast<std::uint32_t>(form.children) : bytes.ReadMaskedCompactInt();
    if (!isFixed && count > record.entities.size()) throw CKvException("More children than entities");

    owner.children = {static_cast<std::uint32_t>(record.children.size()), 0};
    const bool hasDistances = record.release >= kR21 && owner.type != record_type::kAttribute;
    const auto readTag = [&] {
      return hasDistances ? owner.tag - static_cast<std::uint32_t>(bytes.ReadCompactInt())
                          : bytes.ReadMaskedCompactInt();
    };
    for (std::uint32_t i = 0; i < count; ++i) {
      const std::int32_t child = findChild(i < childTags.size() ? childTags[i] : readTag());
      if (child == kNotFound) continue;
      record.children.push_back(child);
      ++owner.children.count;
    }
    owner.headerLength = static_cast<std::uint32_t>(bytes.Position());
    owner.resolved = true;
  } catch (CKvException& failure) {
    failure.AddPlace(PlaceOf(owner, record));
    throw;
  }
}

}  // namespace

const EntityRecord* GetEntityRecord(std::int32_t entity, const V5ContainerStruct& record) {
  const auto index = static_cast<std::size_t>(entity);
  return entity >= 0 && index < record.entities.size() ? &record.entities[index] : nullptr;
}

EntityRecord* GetEntityRecord(std::int32_t entity, V5ContainerStruct& record) {
  return const_cast<EntityRecord*>(GetEntityRecord(entity, std::as_const(record)));
}

std::int32_t GetEntityTypeCode(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord* found = GetEntityRecord(entity, record);
  return found == nullptr ? kNotFound : found->type;
}

std::int32_t GetEntityTag(std::int32_t entity, const V5ContainerStruct& record) {
  if (entity < 0) return entity;
  const EntityRecord* found = GetEntityRecord(entity, record);
  return found == nullptr ? kNotFound : static_cast<std::int32_t>(found->tag);
}

std::span<const std::int32_t> GetEntityChildren(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord* found = GetEntityRecord(entity, record);
  if (found == nullptr) return {};
  return SpanOf(record.children, found->children);
}

std::span<const std::int32_t> GetEntityReferences(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord* found = GetEntityRecord(entity, record);
  if (found == nullptr) return {};
  return SpanOf(record.references, found->references);
}

std::int32_t GetEntityChildCount(std::int32_t entity, const V5ContainerStruct& record) {
  return static_cast<std::int32_t>(GetEntityChildren(entity, record).size());
}

std::int32_t GetEntityChildId(std::int32_t entity, std::int32_t position, const V5ContainerStruct& record) {
  return At(GetEntityChildren(entity, record), position, kNotFound);
}

std::int32_t GetEntityChildIdAt(const V5ContainerStruct& record, std::int32_t entity, std::int32_t position) {
  return At(GetEntityChildren(entity, record), position, -1);
}

std::int32_t GetEntityReferenceIdAt(const V5ContainerStruct& record, std::int32_t entity,
                                    std::int32_t position) {
  return At(GetEntityReferences(entity, record), position, -1);
}

std::int32_t FindEntityChildOfType(std::int32_t entity, std::int32_t type, const V5ContainerStruct& record) {
  for (const std::int32_t child : GetEntityChildren(entity, record)) {
    if (GetEntityTypeCode(child, record) == type) return child;
  }
  return kNotFound;
}

std::int32_t ClassifyEntityChildren(std::int32_t entity, const V5ContainerStruct& record) {
  constexpr std::int32_t kMixed = 5;
  const auto children = GetEntityChildren(entity, record);
  if (children.empty()) return kNotFound;
  const std::int32_t type = GetEntityTypeCode(children[0], record);
  const bool isMixed = std::ranges::any_of(
      children, [&](std::int32_t child) { return GetEntityTypeCode(child, record) != type; });
  if (isMixed) return kMixed;
  constexpr std::int32_t kGroups[] = {record_type::kVertexSet, record_type::kWire, record_type::kShell,
                                      record_type::kLump};
  const auto group = std::ranges::find(kGroups, type);
  return group == std::end(kGroups) ? kNotFound : static_cast<std::int32_t>(group - kGroups) + 1;
}

std::int32_t GetContainerBodyCount(const V5ContainerStruct& record) {
  return static_cast<std::int32_t>(record.bodies.size());
}

std::int32_t GetContainerBodyEntity(std::int32_t position, const V5ContainerStruct& record) {
  return At(record.bodies, position, kNotFound);
}

std::int32_t GetBodyPointCount(std::int32_t entity, const V5ContainerStruct& record) {
  const auto* body = GetEntityData<BodyRecordData>(entity, record);
  return body == nullptr ? 0 : body->pointCount;
}

std::span<const std::array<float, 6>> GetBodyPoints(std::int32_t entity, const V5ContainerStruct& record) {
  const auto* body = GetEntityData<BodyRecordData>(entity, record);
  if (body == nullptr) return {};
  return body->points;
}

bool HasCurveLinkChild(std::int32_t entity, const V5ContainerStruct& record) {
  const auto isCurveLink = [&](std::int32_t link) {
    return record_type::IsCurveLink(GetEntityTypeCode(link, record));
  };
  return isCurveLink(entity) && isCurveLink(GetEntityChildId(entity, 0, record));
}

ReadingPlace PlaceOf(const EntityRecord& entity, const V5ContainerStruct& record) {
  ReadingPlace place;
  // No record has the tag 0: that one is cut before it.
  if (entity.tag != 0) {
    place.record = "tag " + std::to_string(entity.tag) + " (type " + std::to_string(entity.type) + ')';
  }
  const std::uint8_t* const stream = record.geometry.data();
  const bool isInStream = std::less_equal<>()(stream, entity.raw.data()) &&
                          std::less_equal<>()(entity.raw.data(), stream + record.geometry.size());
  if (isInStream) place.byte = static_cast<std::uint64_t>(entity.raw.data() - stream);
  return place;
}

void ResolveEntityHeaders(V5ContainerStruct& record) {
  constexpr std::uint16_t kHasEdgeDistances = 0x200;
  const bool hasEdgeDistances = record.release == kR21 && (record.formatFlags & kHasEdgeDistances) != 0;
  const norvlumo::TagPositions positions(
      std::span(record.entities).first(static_cast<std::size_t>(record.firstAppended)));
  // The loader has resolved those that it appended.
  for (std::int32_t entity = 0; entity < record.firstAppended; ++entity) {
    EntityRecord& owner = record.entities[static_cast<std::size_t>(entity)];
    if (owner.resolved || owner.type == record_type::kAttribute) continue;
    std::array<std::uint32_t, 5> edgeTags;
    std::span<const std::uint32_t> childTags;
    if (hasEdgeDistances && owner.type == record_type::kEdge) {
      try {
        childTags = edgeTags = ReadEdgeTags(owner, record);
      } catch (CKvException& failure) {
        failure.AddPlace(PlaceOf(owner, record));
        throw;
      }
    }
    if (positions.IsUsable()) {
      ResolveHeader(owner, childTags, record, [&](std::uint32_t tag) {
        const std::int32_t found = positions.Find(tag);
        return found != kNotFound ? found : FindAppendedOfTag(tag, record);
      });
    } else {
      ResolveEntityHeader(entity, childTags, record);
    }
    if (owner.type == record_type::kSpiral) TellHelix(owner, record);
  }
  CollectReferences(record);
}

void ResolveEntityHeader(std::int32_t entity, std::span<const std::uint32_t> childTags,
                         V5ContainerStruct& record) {
  ResolveHeader(record.entities[static_cast<std::size_t>(entity)], childTags, record,
                [&](std::uint32_t tag) { return FindEntityOfTag(tag, entity, record); });
}

const EntityRecordData* DecodeEntityRecord(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord& asked = record.entities[static_cast<std::size_t>(entity)];
  try {
    if (NeedsDecoding(entity, asked, record)) norvlumo::RecordDecoding(record).Decode(entity);
    asked.decoded = true;  // of some types nothing is, which is found out once
    return asked.data.get();
  } catch (const CKvException&) {
    record.hasCutEntity = true;
    return nullptr;
  }
}

void DecodeCloudAttributes(V5ContainerStruct& record) {
  norvlumo::RecordDecoding decoding(record);
  norvlumo::DecodeCloudAttributes(decoding, record);
}

void DecodeAllEntityRecords(V5ContainerStruct& record) {
  DecodeCloudAttributes(record);
  norvlumo::RecordDecoding decoding(record);
  for (std::size_t i = 0; i < record.entities.size(); ++i) {
    const auto entity = static_cast<std::int32_t>(i);
    if (NeedsDecoding(entity, record.entities[i], record)) decoding.Decode(entity);
  }
}
