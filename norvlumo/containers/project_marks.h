// Marks: short names by which a document and its containers tell the stages of the format that they have gone
// through. Each byte of a text is stored XORed with the plain byte before it, the first with FF.
//
//   "Project"        the document's marks, joined and then encoded
//   "ProjectHeader"  their lengths, a u32 each
//   project flags    a container's marks, each encoded by itself, as a list in its "CATPropertySets"
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

struct Marks {
  std::string_view first = {};
  std::string_view second = {};
  int ofPartsUpTo = 0;  // in place of both: all the marks of parts up to this V5 release

  std::vector<std::string> Names() const;
};

struct ProjectFlags {
  ByRelease<Marks> marks;

  std::vector<std::uint8_t> Bytes(int releaseIndex) const;
};

// The property sets of containers.
namespace property_sets {
inline constexpr ProjectFlags kProductStructure{{{0, {"Product CXR4"}}}};
inline constexpr ProjectFlags kPartSpec{{{0, {.ofPartsUpTo = 10}},
                                         {7, {.ofPartsUpTo = 17}},
                                         {8, {.ofPartsUpTo = 18}},
                                         {10, {.ofPartsUpTo = 20}}}};
inline constexpr ProjectFlags kSeeBody{
    {{0, {"SeeBodyCont V5R10"}}, {10, {"SeeBodyCont V5R10", "SeeBodyCont V5R17"}}}};
inline constexpr ProjectFlags kMaterials{{{0, {"Material V5R11GA"}}}};
inline constexpr ProjectFlags kCameras{{{0, {"Camera V5R11"}}, {2, {"Camera V5R12"}}}};
// Of this name only the length is known.
inline constexpr ProjectFlags kEarlyCameras{{{0, {"Camera V5R9"}}}};
inline constexpr ProjectFlags kSections{{{0, {"CATIA V5R8"}}}};
inline constexpr ProjectFlags kNewScenes = kSections;
inline constexpr ProjectFlags kTolerancing{{{0, {"CATTTRSCont V5R7"}}}};
inline constexpr ProjectFlags kPartDrafting{
    {{0, {"Drafting CXR10"}}, {7, {"MirrorConts_OK", "Drafting CXR16"}}}};
inline constexpr ProjectFlags kProductDrafting{{{0, {"Drafting CXR10", "MirrorConts_OK"}},
                                                {4, {"MirrorConts_OK", "Drafting CXR14"}},
                                                {6, {"MirrorConts_OK", "Drafting CXR16"}}}};
}  // namespace property_sets

// The marks of a whole document.
class ProjectMarks {
public:
  static ProjectMarks OfPart(int releaseIndex);
  static ProjectMarks OfProduct();
  static ProjectMarks OfMaterialDocument();

  std::uint32_t Count() const { return static_cast<std::uint32_t>(names_.size()); }
  std::vector<std::uint8_t> Project() const;
  std::vector<std::uint8_t> ProjectHeader() const;

private:
  explicit ProjectMarks(const Marks& ofKind);

  std::vector<std::string> names_;
};

}  // namespace norvlumo
