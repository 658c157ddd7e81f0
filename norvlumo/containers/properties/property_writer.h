// The writer of property streams: "CATStorageProperty", which every document and container has, and
// "CATDocumentProperty". Such a stream is a head of 125 bytes, a tree of objects and a closing mark:
//
//   00 34 n NAME          the class of the next object, where it stands for the first time
//   TAG k 00000000 ... 9F an object
//   34 n TEXT             a text of up to 255 bytes
//   20 TEXT               a container's type or name of 8 letters
//   22 u32, 21 u16        numbers, least significant byte first; 23 u32 and 24 u32 some of them
//   3B n BYTES            bytes; often written one by one as 3B 01 and the byte
//   36 08 "FINJPL  "      the end
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

class PropertyWriter {
public:
  // The stream's first byte and the tag of uses tell for how many bits the program was built: 32 up to V5R21.
  explicit PropertyWriter(Release ofDocument);

  PropertyWriter& Class(std::string_view name);
  PropertyWriter& Begin(std::uint8_t tag, std::uint8_t number);
  PropertyWriter& End();

  // Throws FormatLimitError for a text of more than 255 bytes.
  PropertyWriter& Text(std::string_view text);
  // As Text, but for one of 8 letters.
  PropertyWriter& ContainerName(std::string_view name);
  PropertyWriter& Number(std::uint32_t value, std::uint8_t tag = 0x22);
  PropertyWriter& Uses(std::uint32_t count) { return Number(count, usesTag_); }
  PropertyWriter& ShortNumber(std::uint16_t value);
  PropertyWriter& Bytes(std::span<const std::uint8_t> bytes);
  PropertyWriter& SingleBytes(std::span<const std::uint8_t> bytes);

  std::vector<std::uint8_t> Finish();

private:
  ByteBuffer bytes_;
  const std::uint8_t usesTag_;
};

}  // namespace norvlumo
