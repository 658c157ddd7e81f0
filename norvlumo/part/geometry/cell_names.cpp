/*
 * Builds the texts that name a face or an edge, and the paths that lead to them. CellSteps joins a
 * head chosen by release with one step, or two for an inner edge; a step is the text from CellName
 * behind its length. Before kR14 that text is a binary record spelled in letters, from then on a
 * short readable one.
 */
#include "norvlumo/part/geometry/cell_names.h"

#include <cstdio>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"

namespace norvlumo {
namespace {

std::string WithLength(const std::string& text) { return std::to_string(text.size()) + '.' + text; }

// A path to cells begins with its version, after the modeller's level.
std::string PathVersion(Release release) { return std::to_string(kNamingVersion[release]) + '.'; }

std::string PathHead(Release release) {
  if (release < kR16) return "B" + PathVersion(release);
  const std::string level = std::to_string(kModellerLevel[release]);
  return (release < kR20 ? "Z10G" : "MZ10G") + std::to_string(level.size()) + level + "B" +
         PathVersion(release);
}

// "EbrP", lengths, the body's feature and the cell's label, in letters.
std::string EarlyCellName(std::uint32_t label, std::uint32_t bodyFeature) {
  const std::string bytes = LabelBytes(label);
  const auto count = static_cast<std::uint32_t>(bytes.size());
  ByteBuffer name;
  // The second number counts itself too: 4 bytes for it, 1 for 'E' and 12 for the three numbers
  // after that make 17, then come the label's bytes.
  name.Text("EbrP").U32(1).U32(count + 17).U8('E').U32(4).U32(bodyFeature).U32(count).Text(bytes);
  return DigitsToLetters(BytesToHex(name.Bytes()));
}

// The step that names one cell: the length of its name, a '.', the name and the end mark.
std::string CellStep(Release release, std::uint32_t label, std::uint32_t bodyFeature) {
  return WithLength(CellName(release, label, bodyFeature)) + "0.";
}

}  // namespace

std::string DigitsToLetters(std::string_view hexText) {
  std::string letters(hexText);
  for (char& character : letters) {
    // Hex digits must be upper-case: '9' becomes 'J' and 'A' becomes 'K', but 'a' would become
    // 'k'.
    character = static_cast<char>(character <= '9' ? character - '0' + 'A' : character - 'A' + 'K');
  }
  return letters;
}

std::string LabelBytes(std::uint32_t label) {
  if (label == 0) return {};
  const std::string digits = std::to_string(label);
  // A label has ten digits at most, so the count fits the first byte: 45 gives 2, 0, 0, 0, '4',
  // '5'.
  return std::string{static_cast<char>(digits.size()), '\0', '\0', '\0'} + digits;
}

std::string CellName(Release release, std::uint32_t label, std::uint32_t bodyFeature) {
  if (release < kR14) return EarlyCellName(label, bodyFeature);
  char cell[16];
  std::snprintf(cell, sizeof cell, "2(E,%X", static_cast<unsigned>(bodyFeature));
  return cell + (label == 0 ? "" : "," + std::to_string(label)) + ")";
}

std::string CellSteps(Release release, const ElementReference& cell) {
  const auto feature = static_cast<std::uint32_t>(cell.featureId);
  const std::string first = CellStep(release, cell.firstLabel, feature);
  if (cell.kind == ElementReference::kFace) return PathHead(release) + "S." + first;
  if (cell.kind == ElementReference::kBorder) return PathHead(release) + "B." + first + "0.0.1.";
  std::string steps = PathHead(release) + "I.";
  // Each face is a path of its own, with version and length, in the order of the labels. Whatever
  // is neither face nor border comes here.
  for (const std::string& face : {first, CellStep(release, cell.secondLabel, feature)})
    steps += WithLength(PathVersion(release) + "S." + face);
  return steps + "0.";
}

}  // namespace norvlumo
