// The last section of a part's naming stream: attributes, which nodes name by their keys.
//
//   u32 length and head  u32 count and attributes  u16 count and words
//   attribute: u16  key  u32 length  u16 count and runs  u32 value  run       run: u16 size and bytes
#pragma once

#include <cstdint>
#include <map>
#include <span>

#include "norvlumo/reader/naming/default_display.h"

class CKvMfBrpStream;

// A payload is a view of the stream's bytes, empty when the attribute has none.
struct CKvBrpAttribute {
  static constexpr std::int32_t kKind = 1280;

  std::span<const std::uint8_t> firstPayload;
  std::uint32_t value = 0;
  std::span<const std::uint8_t> secondPayload;
};

class CKvBrpGraph {
public:
  static constexpr std::int32_t kKind = 256;

  // What was read before a CKvException stays.
  void Read(CKvMfBrpStream& stream, norvlumo::DefaultDisplay& display);

  // Of several records with a key, the last; null when there is none.
  const CKvBrpAttribute* FindAttribute(std::uint32_t key) const;
  std::size_t GetAttributeCount() const { return attributes_.size(); }

private:
  void ReadAttributes(CKvMfBrpStream& stream, norvlumo::DefaultDisplay& display);

  std::map<std::uint32_t, CKvBrpAttribute> attributes_;
};
