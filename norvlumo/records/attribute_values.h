// The values of attributes as hex text, each with the FE that ends it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

std::string IntegerValue(int value);
std::string RealValue(double value);
// An empty list is no value.
std::string IntegersValue(std::span<const int> values);
std::string RealsValue(std::span<const double> values);
// That of a list of as many texts, which are still to be put before its end.
std::string TextsValue(std::size_t count);
// Other files, such as catalogs, by the numbers of the document's links to them.
std::string FileLinkValue(int link);
std::string FileLinksValue(std::span<const int> links, Release release);

// ---- Pieces of values, without an end ----

std::string FileLink(int link);
// A text as it stands in a stream of the older form, with its length.
std::string SpellOut(std::string_view text);

// Appends the value of a record. The function writes a text, which depends on the stream.
void AppendValue(ByteBuffer& out, const SpecAttributeRecord& attribute, auto writeText) {
  constexpr std::uint8_t kEndOfValue = 0xFE;
  if (attribute.texts.empty()) {
    out.Hex(attribute.value);
    return;
  }
  AppendInteger(out, static_cast<std::int32_t>(attribute.texts.size()));
  AppendInteger(out, 0);
  for (const std::string& text : attribute.texts) writeText(text);
  out.U8(kEndOfValue);
}

}  // namespace norvlumo
