// Lists of streams with their numbers. "CATIA1" lists the streams and containers of a document, and the
// stream named after a container lists those of the container. A stream's number is its place in the
// directory, counted from 2. Most significant byte first:
//
//   u32 length of the list, u32 number of the list's own stream, u32 count, entries
//   entry: u32 length, u32 number, u16 kind, u32 length of the name, name
//
// Names are 16-bit characters with a zero at the end.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

// The streams that every document and most containers have. Their names begin with a control character.
inline constexpr std::string_view kStorageProperty = "\003CATStorageProperty";
inline constexpr std::string_view kDocumentProperty = "\003CATDocumentProperty";
inline constexpr std::string_view kPropertySets = "\003CATPropertySets";
inline constexpr std::string_view kPreviewStream = "\005CATPreview";

class NameList {
public:
  explicit NameList(std::uint32_t ownNumber);

  NameList& Stream(std::uint32_t number, std::string_view name) { return Add(number, 2, name); }
  NameList& Container(std::uint32_t number, std::string_view identifierText) {
    return Add(number, 1, identifierText);
  }
  std::vector<std::uint8_t> Take();

private:
  NameList& Add(std::uint32_t number, std::uint16_t kind, std::string_view name);

  ByteBuffer bytes_{ByteOrder::kBig};
  std::uint32_t count_ = 0;
};

}  // namespace norvlumo
