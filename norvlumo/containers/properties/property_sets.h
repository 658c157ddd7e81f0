// The stream "CATPropertySets" of a document or container:
//
//   01 01 00  u32 count  sets
//   set:      u16 length and name; but for "CATPreview" a u32 count and the properties
//   property: u16 length and name, u32 type, value
//             type 2 a u16, 3 a u32, 12 a u32 count and values with their types,
//             13 a u32 length and bytes, 14 a u32 length and text
//
// Least significant byte first.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

class PropertySets {
public:
  explicit PropertySets(std::uint32_t count) { bytes_.Hex("010100").U32(count); }

  void Set(std::string_view name, std::uint32_t propertyCount) {
    Name(name);
    bytes_.U32(propertyCount);
  }
  void EmptySet(std::string_view name) { Name(name); }

  void Text(std::string_view name, std::string_view value) {
    Name(name);
    Counted(kText, value);
  }
  void Number(std::string_view name, std::uint32_t value) {
    Name(name);
    bytes_.U32(kNumber).U32(value);
  }
  void Short(std::string_view name, std::uint16_t value) {
    Name(name);
    bytes_.U32(kShort).U16(value);
  }
  void Texts(std::string_view name, std::span<const std::string_view> values) { List(name, kText, values); }
  void ByteRuns(std::string_view name, std::span<const std::string> values) { List(name, kBytes, values); }

  std::vector<std::uint8_t> Take() { return bytes_.Take(); }

private:
  enum PropertyType : std::uint32_t { kShort = 2, kNumber = 3, kList = 12, kBytes = 13, kText = 14 };

  void Name(std::string_view name) { bytes_.U16(static_cast<std::uint16_t>(name.size())).Text(name); }
  void Counted(PropertyType type, std::string_view value) {
    bytes_.U32(type).U32(static_cast<std::uint32_t>(value.size())).Text(value);
  }
  void List(std::string_view name, PropertyType type, const auto& values) {
    Name(name);
    bytes_.U32(kList).U32(static_cast<std::uint32_t>(values.size()));
    for (const std::string_view value : values) Counted(type, value);
  }

  ByteBuffer bytes_;
};

}  // namespace norvlumo
