/*
 * Builds the mark names of a kind of document or container and stores them in two ways.
 * ProjectFlags encodes each name by itself and lists them in a single property set. ProjectMarks
 * joins all names of a document into one encoded run, with their plain lengths in a second stream.
 * The names come from the Marks entry for a release or, for parts, from a list computed here.
 */
#include "norvlumo/containers/project_marks.h"

#include <utility>

#include "norvlumo/containers/properties/property_sets.h"
#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

// Oldest first. For V5R9 this gives eleven names: the one of the first release, V5R2 to V5R8, the
// two service packs of V5R8, and V5R9.
std::vector<std::string> PartMarksUpTo(Release last) {
  std::vector<std::string> names{"Part CXR1 WEEK 52 livraison 19 decembre"};
  for (int number = 2; number <= Number(last); ++number) {
    // Three releases left no mark, and that of V5R19 came with the next.
    const Release release{number};
    // A V5R19 part ends its list with V5R18, a V5R20 part with V5R18, V5R19 and V5R20.
    if (release == kR16 || release == kR17 || release == kR21 || (release == kR19 && last == kR19)) continue;
    names.push_back("Part V5R" + std::to_string(number));
    if (release == kR8) names.insert(names.end(), {"V5R8_SP1", "V5R8_SP3"});
  }
  return names;
}

}  // namespace

std::string EncodeMarks(std::string text) {
  // The exchange hands back the previous plain byte and keeps the present one before the
  // assignment overwrites it. "AB", 41 42, becomes BE 03: 41 ^ FF, then 42 ^ 41.
  char before = '\xFF';
  for (char& byte : text) byte = static_cast<char>(byte ^ std::exchange(before, byte));
  return text;
}

std::vector<std::string> Marks::Names(Release ofDocument) const {
  if (areOfParts) return PartMarksUpTo(ofDocument);
  std::vector<std::string> names{std::string(first)};
  if (!second.empty()) names.emplace_back(second);
  return names;
}

std::vector<std::uint8_t> ProjectFlags::Bytes(Release release) const {
  std::vector<std::string> items = marks[release].Names(release);
  // The chain starts again at FF for each item, while Project runs it across the borders of the
  // names.
  for (std::string& item : items) item = EncodeMarks(item);
  PropertySets sets(1);
  sets.Set("CATProjectFlags", 1);
  sets.ByteRuns("ProjectFlags", items);
  return sets.Take();
}

ProjectMarks::ProjectMarks(const Marks& ofKind, Release release) : names_(ofKind.Names(release)) {
  // These two close the list for every kind. Project and ProjectHeader walk names_ in the same
  // order, so that the lengths can split the joined text again.
  names_.insert(names_.end(), {"CompoundFlagOn", "R5_DocId_Flags"});
}

ProjectMarks ProjectMarks::OfPart(Release release) { return {{.areOfParts = true}, release}; }
ProjectMarks ProjectMarks::OfProduct() { return {property_sets::kProductStructure.marks[kR10], kR10}; }
ProjectMarks ProjectMarks::OfMaterialDocument() { return {property_sets::kMaterials.marks[kR10], kR10}; }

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
