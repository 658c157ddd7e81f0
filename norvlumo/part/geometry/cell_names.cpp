#include "norvlumo/part/geometry/cell_names.h"

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

std::string WithLength(const std::string& text) { return std::to_string(text.size()) + '.' + text; }

}  // namespace

std::string DigitsToLetters(std::string_view hexText) {
  std::string letters(hexText);
  for (char& character : letters) {
    character = static_cast<char>(character <= '9' ? character - '0' + 'A' : character - 'A' + 'K');
  }
  return letters;
}

std::string CellName(std::uint32_t label, std::uint32_t bodyFeature) {
  const std::string digits = label == 0 ? "" : std::to_string(label);
  const auto count = static_cast<std::uint32_t>(digits.size());
  ByteBuffer name;
  name.Text("EbrP").U32(1).U32(count + 21);
  name.U8('E').U32(4).U32(bodyFeature).U32(count + 4).U32(count).Text(digits);
  return DigitsToLetters(BytesToHex(name.Bytes()));
}

std::string CellStep(std::uint32_t label, std::uint32_t bodyFeature) {
  return WithLength(CellName(label, bodyFeature)) + "0.";
}

std::string SolidEdgeSteps(std::uint32_t firstFace, std::uint32_t secondFace, std::uint32_t bodyFeature) {
  const auto face = [&](std::uint32_t label) { return WithLength("7.S." + CellStep(label, bodyFeature)); };
  return "B7.I." + face(firstFace) + face(secondFace) + "0.";
}

}  // namespace norvlumo
