// The entity table of a loaded document. Records refer to each other by the tags stored in their bytes;
// ResolveEntityHeaders turns these into entity indexes. A record is handed to the decoder of its type when it
// is first asked for its data, or all of them by DecodeAllEntityRecords.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <type_traits>
#include <typeinfo>

#include "norvlumo/reader/brep/records/topology_records.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_record.h"

// Queries take any index. kNotFound unless another missing value is stated.
const EntityRecord* GetEntityRecord(std::int32_t entity, const V5ContainerStruct& record);  // null
EntityRecord* GetEntityRecord(std::int32_t entity, V5ContainerStruct& record);
// Null for a record that is cut, which the table notes, and for one of a type without data. For want of
// memory it throws, and can be asked again.
const EntityRecordData* DecodeEntityRecord(std::int32_t entity, const V5ContainerStruct& record);
// Null also for a record that is decoded into something else.
template <typename Data>
const Data* GetEntityData(std::int32_t entity, const V5ContainerStruct& record) {
  const EntityRecord* found = GetEntityRecord(entity, record);
  if (found == nullptr) return nullptr;
  const EntityRecordData* data = found->decoded ? found->data.get() : DecodeEntityRecord(entity, record);
  if constexpr (std::is_final_v<Data>) {  // the same as the cast, only sooner
    return data != nullptr && typeid(*data) == typeid(Data) ? static_cast<const Data*>(data) : nullptr;
  }
  return dynamic_cast<const Data*>(data);
}
std::int32_t GetEntityTypeCode(std::int32_t entity, const V5ContainerStruct& record);
std::int32_t GetEntityTag(std::int32_t entity, const V5ContainerStruct& record);  // a negative index as it is
std::span<const std::int32_t> GetEntityChildren(std::int32_t entity, const V5ContainerStruct& record);
std::span<const std::int32_t> GetEntityReferences(std::int32_t entity, const V5ContainerStruct& record);
std::int32_t GetEntityChildCount(std::int32_t entity, const V5ContainerStruct& record);
std::int32_t GetEntityChildId(std::int32_t entity, std::int32_t position, const V5ContainerStruct& record);
std::int32_t GetEntityChildIdAt(const V5ContainerStruct& record, std::int32_t entity,
                                std::int32_t position);  // -1
std::int32_t GetEntityReferenceIdAt(const V5ContainerStruct& record, std::int32_t entity,
                                    std::int32_t position);  // -1
std::int32_t FindEntityChildOfType(std::int32_t entity, std::int32_t type, const V5ContainerStruct& record);
// The group kind 1 to 4 that the common type of the children tells, 5 for mixed types.
std::int32_t ClassifyEntityChildren(std::int32_t entity, const V5ContainerStruct& record);
std::int32_t GetContainerBodyCount(const V5ContainerStruct& record);
std::int32_t GetContainerBodyEntity(std::int32_t position, const V5ContainerStruct& record);
std::int32_t GetBodyPointCount(std::int32_t entity, const V5ContainerStruct& record);
std::span<const std::array<float, 6>> GetBodyPoints(std::int32_t entity, const V5ContainerStruct& record);
bool HasCurveLinkChild(std::int32_t entity, const V5ContainerStruct& record);

// For failures to tell.
ReadingPlace PlaceOf(const EntityRecord& entity, const V5ContainerStruct& record);

// Each throws a CKvException for a record that is cut.
void ResolveEntityHeaders(V5ContainerStruct& record);
// The five child tags of an edge can be given where its bytes do not hold them. A header is resolved once.
void ResolveEntityHeader(std::int32_t entity, std::span<const std::uint32_t> childTags,
                         V5ContainerStruct& record);
void DecodeAllEntityRecords(V5ContainerStruct& record);
// The rest waits until it is asked for.
void DecodeCloudAttributes(V5ContainerStruct& record);

// One build of V5R21 stores tags little-endian in every stream.
inline bool HasLittleEndianTags(const V5ContainerStruct& record) {
  return record.release == norvlumo::kR21 && record.formatFlags == 30133;
}
