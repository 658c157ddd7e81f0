// The attributes after the entities of a geometry container: a table of domains, then records that belong
// to one domain each.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo {

struct GeometryAttributes {
  struct Attribute {
    std::uint32_t domain = 0;  // counted from 1
    std::uint32_t number = 0;
    std::int32_t type = 0;
    std::span<const std::uint8_t> data;
  };

  std::vector<CellAttributeTable::Domain> domains;
  std::vector<Attribute> attributes;
};

// Throws a CKvException for a section that is cut.
GeometryAttributes ReadGeometryAttributes(CheckedCursor section, Release release);

// The records of the axis systems, as entities without header.
std::vector<EntityRecord> AxisSystemRecords(const GeometryAttributes& attributes, Release release);
// The attributes of cloud cells. Those that are cut are left out.
CellAttributeTable CloudCellAttributes(const GeometryAttributes& attributes, Release release,
                                       ByteOrder order);

}  // namespace norvlumo
