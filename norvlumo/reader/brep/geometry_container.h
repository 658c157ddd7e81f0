// The stream of "CGMGeom": a header with the release that wrote it, the entity records, a model block and
// the attributes of axis systems and clouds.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/core/container/container_record.h"

// Fills the entity table of a record that has none. Throws a CKvException for a stream that is cut.
void LoadGeometryContainer(std::vector<std::uint8_t> bytes, V5ContainerStruct& record);
// Where the data of an entity stands in the stream.
std::size_t GetRecordOffset(const EntityRecord& entity, const V5ContainerStruct& record);

// Axis systems, which the loader appends to the entity table. kNotFound outside their range.
std::int32_t GetAppendedEntityCount(const V5ContainerStruct& record);
std::int32_t GetAppendedEntityIndex(std::int32_t position, const V5ContainerStruct& record);
// -1 for an entity without a body among its children.
std::int32_t GetEntityChildTagOfType500(std::int32_t entity, const V5ContainerStruct& record);

enum class AxisSystemResult { kDecoded, kCut, kWithoutBody };
AxisSystemResult DecodeAxisSystemRecord(std::int32_t entity, V5ContainerStruct& record);
// Nothing for an entity that is no axis system.
std::optional<Coordinates> GetAxisSystemOrigin(std::int32_t entity, const V5ContainerStruct& record);
std::optional<Coordinates> GetAxisSystemDirection1(std::int32_t entity, const V5ContainerStruct& record);
std::optional<Coordinates> GetAxisSystemDirection2(std::int32_t entity, const V5ContainerStruct& record);
std::optional<Coordinates> GetAxisSystemDirection3(std::int32_t entity, const V5ContainerStruct& record);

// The first attribute of a domain that a cell has, or null.
const CellAttributeRecord* FindCellAttribute(std::uint32_t tag, std::string_view firstName,
                                             std::string_view secondName, const V5ContainerStruct& record);
