#include "norvlumo/containers/project_marks.h"

#include <utility>

#include "norvlumo/containers/properties/property_sets.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr int kReleaseOfIndex0 = 10;

std::vector<std::string> PartMarksUpTo(int last) {
  std::vector<std::string> names{"Part CXR1 WEEK 52 livraison 19 decembre"};
  for (int release = 2; release <= last; ++release) {
    // Three releases left no mark, and that of release 19 came with the next.
    if (release == 16 || release == 17 || release == 21 || (release == 19 && last == 19)) continue;
    names.push_back("Part V5R" + std::to_string(release));
    if (release == 8) names.insert(names.end(), {"V5R8_SP1", "V5R8_SP3"});
  }
  return names;
}

std::string EncodeMarks(std::string text) {
  char before = '\xFF';
  for (char& byte : text) byte = static_cast<char>(byte ^ std::exchange(before, byte));
  return text;
}

}  // namespace

std::vector<std::string> Marks::Names() const {
  if (ofPartsUpTo != 0) return PartMarksUpTo(ofPartsUpTo);
  std::vector<std::string> names{std::string(first)};
  if (!second.empty()) names.emplace_back(second);
  return names;
}

std::vector<std::uint8_t> ProjectFlags::Bytes(int releaseIndex) const {
  std::vector<std::string> items = marks[releaseIndex].Names();
  for (std::string& item : items) item = EncodeMarks(item);
  PropertySets sets(1);
  sets.Set("CATProjectFlags", 1);
  sets.ByteRuns("ProjectFlags", items);
  return sets.Take();
}

ProjectMarks::ProjectMarks(const Marks& ofKind) : names_(ofKind.Names()) {
  names_.insert(names_.end(), {"CompoundFlagOn", "R5_DocId_Flags"});
}

ProjectMarks ProjectMarks::OfPart(int releaseIndex) {
  return ProjectMarks({.ofPartsUpTo = kReleaseOfIndex0 + releaseIndex});
}
ProjectMarks ProjectMarks::OfProduct() { return ProjectMarks(property_sets::kProductStructure.marks[0]); }
ProjectMarks ProjectMarks::OfMaterialDocument() { return ProjectMarks(property_sets::kMaterials.marks[0]); }

std::vector<std::uint8_t> ProjectMarks::Project() const {
  std::string joined;
  for (const std::string& name : names_) joined += name;
  return ByteBuffer().Text(EncodeMarks(joined)).Take();
}

std::vector<std::uint8_t> ProjectMarks::ProjectHeader() const {
  ByteBuffer lengths;
  for (const std::string& name : names_) lengths.U32(static_cast<std::uint32_t>(name.size()));
  return lengths.Take();
}

}  // namespace norvlumo
