/*
 * Builds a property stream in one buffer. The constructor writes the head, the other methods
 * append tagged values and return the writer for chaining, and Finish adds the closing mark and
 * hands the bytes over. Nesting is not checked: callers pair Begin with End and name a class only
 * where it first occurs.
 */
#include "norvlumo/containers/properties/property_writer.h"

#include "norvlumo/records/errors.h"

namespace norvlumo {
namespace {

constexpr std::uint8_t kByteTag = 0x3B;
constexpr Release kFirstOf64Bits = kR22;

}  // namespace

// The head has 125 bytes: 1 for the width, 21, 9 and 10 for the texts with their lengths, and 84
// for the zeros with theirs.
PropertyWriter::PropertyWriter(Release ofDocument) : usesTag_(ofDocument < kFirstOf64Bits ? 0x23 : 0x22) {
  bytes_.U8(ofDocument < kFirstOf64Bits ? 0x4E : 0x4D);
  for (const std::string_view text : {"DASSAULT-SYSTEMES", "CATIA", "041803"}) {
    bytes_.U32(static_cast<std::uint32_t>(text.size())).Text(text);
  }
  constexpr std::uint32_t kReservedSize = 80;
  bytes_.U32(kReservedSize).Zeros(kReservedSize);
}

PropertyWriter& PropertyWriter::Class(std::string_view name) {
  bytes_.U8(0);
  return Text(name);
}

PropertyWriter& PropertyWriter::Begin(std::uint8_t tag, std::uint8_t number) {
  bytes_.U8(tag).U8(number).U32(0);
  return *this;
}

PropertyWriter& PropertyWriter::End() {
  bytes_.U8(0x9F);
  return *this;
}

PropertyWriter& PropertyWriter::Text(std::string_view text) {
  // The length is stored in one byte, where 256 would wrap to 0 and make the rest of the stream
  // unreadable.
  if (text.size() > 255) throw FormatLimitError("a text of a property stream has at most 255 bytes");
  bytes_.U8(0x34).U8(static_cast<std::uint8_t>(text.size())).Text(text);
  return *this;
}

PropertyWriter& PropertyWriter::ContainerName(std::string_view name) {
  // Tag 20 carries no length, so it fits only names of exactly 8 bytes. "CATPart" with its 7 goes
  // through Text.
  if (name.size() != 8) return Text(name);
  bytes_.U8(0x20).Text(name);
  return *this;
}

PropertyWriter& PropertyWriter::Number(std::uint32_t value, std::uint8_t tag) {
  bytes_.U8(tag).U32(value);
  return *this;
}

PropertyWriter& PropertyWriter::ShortNumber(std::uint16_t value) {
  bytes_.U8(0x21).U16(value);
  return *this;
}

PropertyWriter& PropertyWriter::Bytes(std::span<const std::uint8_t> bytes) {
  if (bytes.size() > 255) throw FormatLimitError("bytes of a property stream come in runs of at most 255");
  bytes_.U8(kByteTag).U8(static_cast<std::uint8_t>(bytes.size())).Raw(bytes);
  return *this;
}

PropertyWriter& PropertyWriter::SingleBytes(std::span<const std::uint8_t> bytes) {
  // Three bytes of stream for each byte, so an identifier of 16 takes 48. No limit of 255 applies,
  // as every run has length 1.
  for (const std::uint8_t byte : bytes) bytes_.U8(kByteTag).U8(1).U8(byte);
  return *this;
}

std::vector<std::uint8_t> PropertyWriter::Finish() {
  bytes_.U8(0x36).U8(8).Text("FINJPL  ");
  return bytes_.Take();
}

}  // namespace norvlumo
