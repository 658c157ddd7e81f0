// One record of a document's geometry: a point, curve, surface, topological cell, body, cloud or attribute.
// The rest of the reader names a record by its position in the entity table, its entity index.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/reader/core/base/first_use.h"

// What a decoder makes of a record's bytes. Each record type has a structure of its own.
struct EntityRecordData {
  virtual ~EntityRecordData() = default;
};

struct EntityRecord {
  // A stretch of a list that all records of a table share.
  struct Links {
    std::uint32_t first = 0;
    std::uint32_t count = 0;
  };

  bool resolved = false;                 // its header was read
  mutable norvlumo::SharedFlag decoded;  // once the data is there
  std::uint8_t flags = 0;
  bool appendedBody = false;  // the body of an axis system, never shown
  std::int32_t type = 0;
  std::uint32_t tag = 0;                         // persistent number
  std::uint32_t headerLength = 0;                // where the data of the type begins in raw
  std::span<const std::uint8_t> raw;             // in V5ContainerStruct::geometry
  Links children;                                // in stored order
  Links references;                              // the records that have this one as a child
  norvlumo::SharedValue<EntityRecordData> data;  // made when somebody asks for it
};
