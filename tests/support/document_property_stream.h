// Composes the stream in which a document lists the documents that it links to.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo::testing {

struct TestLink {
  std::string name = {};        // none for a document that cannot be loaded
  std::string identifier = {};  // 16 bytes
  std::string extension = "feat";
  std::string manager = "File";
  std::int32_t id = 0;
};

// The file part is built first, because its size goes into two numbers that stand before it.
inline std::vector<std::uint8_t> LocatorOf(const TestLink& link) {
  const auto text = [](ByteBuffer& target, std::string_view value) {
    target.U8(static_cast<std::uint8_t>(value.size())).Text(value);
  };
  ByteBuffer file, locator;
  text(file.U8(1), link.manager);
  text(file, link.extension);
  if (!link.name.empty()) file.U16(static_cast<std::uint16_t>(link.name.size())).Text(link.name);
  if (link.identifier.empty()) {
    text(locator.U8(1).U8(0x6F).U32(0), "GenericLocate");
  } else {
    // 17 counts the byte 3 and the identifier, so that has to be exactly 16 bytes long.
    text(locator.U8(17).U8(3).Text(link.identifier).U32(0), "CATIA");
  }
  // 8 is what stands between this number and the file part: DocId with its length byte, 6, and the
  // two bytes of the size.
  text(locator.U32(static_cast<std::uint32_t>(8 + file.Size())), "DocId");
  return locator.U16(static_cast<std::uint16_t>(file.Size())).Raw(file.Bytes()).Take();
}

// The first link is the document itself, which has no id.
inline std::vector<std::uint8_t> DocumentPropertyStream(const std::vector<TestLink>& links) {
  ByteBuffer stream;
  stream.Text("N");
  for (const int length : {17, 5, 6, 80}) stream.U32(length).Raw(std::vector<std::uint8_t>(length));
  stream.U8(0).U8(0x34).U8(19).Text("CATDocumentProperty").Raw(std::vector<std::uint8_t>(16));
  stream.U8(0).U8(0x34).U8(17).Text("CATSymbolProperty").Raw(std::vector<std::uint8_t>(11));
  stream.U8(0).U8(0x34).U8(13).Text("CATOctetArray");
  for (const TestLink& link : links) {
    if (&link != &links.front()) stream.U8(0xE0).U8(2).U32(0).U8(0x22).U32(2);
    const std::vector<std::uint8_t> locator = LocatorOf(link);
    stream.U8(0xE0).U8(3).U32(0).U8(0x22).U32(static_cast<std::uint32_t>(locator.size()));
    // Every byte of the locator becomes three. In little-endian order 0x13B, written below, is 3B
    // 01 too, the same two bytes that open an octet here.
    for (const std::uint8_t octet : locator) stream.U8(0x3B).U8(1).U8(octet);
    // The counts look like an octet.
    stream.U8(0x9F).U8(0x22).U32(0).U8(0x22).U32(0).U8(0x23).U32(0x13B).U8(0x21).U16(0x13B);
    stream.U8(0x21).U16(0).U8(0x9F);
  }
  // The ids follow behind all the locators, in the order of the links, and start at the second
  // link.
  for (std::size_t i = 1; i < links.size(); ++i) stream.U8(0x24).I32(links[i].id);
  return stream.U8(0x9F).Take();
}

}  // namespace norvlumo::testing
