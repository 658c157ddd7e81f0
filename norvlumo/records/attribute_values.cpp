#include "norvlumo/records/attribute_values.h"

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

std::string ListValue(const auto& values, auto encode) {
  if (values.empty()) return kNoValue;
  std::string hex = EncodeInteger(static_cast<std::int32_t>(values.size())) + "81";
  for (const auto value : values) hex += encode(value);
  return hex + "FE";
}

}  // namespace

std::string IntegerValue(int value) { return EncodeInteger(value) + "FE"; }
std::string RealValue(double value) { return EncodeReal(value) + "FE"; }
std::string IntegersValue(std::span<const int> values) { return ListValue(values, EncodeInteger); }
std::string RealsValue(std::span<const double> values) { return ListValue(values, EncodeReal); }

std::string TextsValue(std::size_t count) {
  return count == 0 ? "81FE" : EncodeInteger(static_cast<std::int32_t>(count)) + "81FE";
}

std::string FileLinkValue(int link) { return FileLink(link) + "FE"; }

std::string FileLinksValue(std::span<const int> links, Release release) {
  return ListValue(links, [release](int link) { return FileLink(link) + (release < kR17 ? "" : "81"); });
}

std::string FileLink(int link) { return EncodeInteger(link) + "E8016F"; }

std::string SpellOut(std::string_view text) {
  ByteBuffer spelled;
  AppendCountedText(spelled, text);
  return BytesToHex(spelled.Bytes());
}

}  // namespace norvlumo
