// Records of the geometry container "CGMGeom". Each describes one point, curve, surface, topological cell or
// body:
//
//   form  flags  type  length  id  references to other records  values of its own
//
// Up to V5R19 the type is a code of two bytes after 0D, later a number of one byte. From V5R21 on ids are
// written as distances: a record's own from the one in front of it in the stream, those that it refers to
// from its own; and where all records of the type refer to as many others, the count of these is left out.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/geometry_types.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// One byte below 128, with its high bit set; else a byte that tells which bytes of the value are not zero,
// and those.
void AppendVarInt(ByteBuffer& buffer, std::uint32_t value);

// The records of one entity. They are written by rising id, in whatever order they were begun.
class GeometryRecords {
public:
  explicit GeometryRecords(Release release) : release_(release) {}

  Release GetRelease() const { return release_; }
  std::uint32_t Count() const { return static_cast<std::uint32_t>(records_.size()); }

  // Starts a record that refers to others. Its own values are appended to the buffer that it gives, before
  // the next record starts.
  ByteBuffer& Begin(record_type::Code type, std::uint32_t id, std::span<const std::uint32_t> references,
                    std::uint8_t flags = 0x03);
  ByteBuffer& Begin(record_type::Code type, std::uint32_t id, std::initializer_list<std::uint32_t> references,
                    std::uint8_t flags = 0x03) {
    return Begin(type, id, std::span(references.begin(), references.size()), flags);
  }

  // The records' bytes, for a stream that ends with a record of the given id; that becomes the last one's.
  ByteBuffer Compose(std::uint32_t& lastId) const;

private:
  struct Record {
    record_type::Form form;
    std::uint8_t flags;
    std::uint32_t id;
    std::size_t start;  // of its data
  };

  bool HasDistances() const { return release_ >= kR21; }
  void AppendHead(ByteBuffer& buffer, const Record& record, std::size_t length, std::uint32_t lastId) const;

  Release release_;
  std::vector<Record> records_;
  ByteBuffer data_;  // of all records, references included
};

}  // namespace norvlumo
