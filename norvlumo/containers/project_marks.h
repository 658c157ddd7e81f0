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

std::string EncodeMarks(std::string text);

struct Marks {
  std::string_view first = {};
  std::string_view second = {};
  bool areOfParts = false;  // in place of both: all the marks of parts up to the document's release

  std::vector<std::string> Names(Release ofDocument) const;
};

struct ProjectFlags {
  ByRelease<Marks> marks;

  std::vector<std::uint8_t> Bytes(Release release) const;
};

// The property sets of containers.
namespace property_sets {
inline constexpr ProjectFlags kProductStructure{{{kR10, {"Product CXR4"}}}};
inline constexpr ProjectFlags kPartSpec{{{kR10, {.areOfParts = true}}}};
inline constexpr ProjectFlags kSeeBody{
    {{kR10, {"SeeBodyCont V5R10"}}, {kR17, {"SeeBodyCont V5R10", "SeeBodyCont V5R17"}}}};
inline constexpr ProjectFlags kMaterials{{{kR10, {"Material V5R11GA"}}}};
inline constexpr ProjectFlags kCameras{
    {{kR10, {"Camera V5R9"}}, {kR11, {"Camera V5R11"}}, {kR12, {"Camera V5R12"}}}};
inline constexpr ProjectFlags kSections{{{kR10, {"CATIA V5R8"}}}};
inline constexpr ProjectFlags kNewScenes = kSections;
inline constexpr ProjectFlags kTolerancing{{{kR10, {"CATTTRSCont V5R7"}}}};
inline constexpr ProjectFlags kDrafting{{{kR10, {"Drafting CXR10", "MirrorConts_OK"}},
                                         {kR14, {"MirrorConts_OK", "Drafting CXR14"}},
                                         {kR16, {"MirrorConts_OK", "Drafting CXR16"}}}};
}  // namespace property_sets

// The marks of a whole document.
class ProjectMarks {
public:
  static ProjectMarks OfPart(Release release);
  static ProjectMarks OfProduct();
  static ProjectMarks OfMaterialDocument();

  std::uint32_t Count() const { return static_cast<std::uint32_t>(names_.size()); }
  std::vector<std::uint8_t> Project() const;
  std::vector<std::uint8_t> ProjectHeader() const;

private:
  ProjectMarks(const Marks& ofKind, Release release);

  std::vector<std::string> names_;
};

}  // namespace norvlumo
