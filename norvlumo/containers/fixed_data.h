// Streams and blocks of the format whose content is the same in every document of a release, and not known to
// the writer. They are written in their true lengths, as zeros: whatever reads them finds an empty list
// there. Known content of a block goes into its row, and nowhere else.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

struct FixedBlock {
  ByRelease<std::uint16_t> size;                 // bytes
  ByRelease<std::string_view> content{{0, ""}};  // hex text; zeros follow it

  std::vector<std::uint8_t> Bytes(int releaseIndex) const;
};

// The property sets of containers.
namespace property_sets {
inline constexpr FixedBlock kPartProduct{{{0, 70}}};
inline constexpr FixedBlock kPartSpec{{{0, 283}, {7, 373}, {8, 391}, {10, 427}}};
inline constexpr FixedBlock kSeeBody{{{0, 75}, {10, 100}}};
inline constexpr FixedBlock kMaterials{{{0, 74}}};
inline constexpr FixedBlock kPartViews{{{0, 69}}};
inline constexpr FixedBlock kPartDefaultView{{{0, 70}}};
inline constexpr FixedBlock kPartDrafting{{{0, 72}, {7, 94}}};
inline constexpr FixedBlock kProductViews{{{0, 69}}};
inline constexpr FixedBlock kSections{{{0, 68}}};
inline constexpr FixedBlock kProductDefaultView{{{0, 69}}};
inline constexpr FixedBlock kSceneComponents{{{0, 70}}};
inline constexpr FixedBlock kNewScenes{{{0, 68}}};
inline constexpr FixedBlock kTolerancing{{{0, 74}}};
inline constexpr FixedBlock kProductDrafting{{{0, 94}}};
}  // namespace property_sets

// The streams "Project" and "ProjectHeader". Those of parts grow with every version of the format.
struct ProjectStreams {
  FixedBlock project;
  FixedBlock header;
};
// clang-format off
inline constexpr ProjectStreams kPartProject{
    .project = {{{0, 165}, {1, 175}, {2, 185}, {3, 195}, {4, 205}, {5, 215},
                 {8, 225}, {10, 245}, {12, 255}, {13, 265}, {14, 275}, {15, 285}, {16, 295},
                 {17, 305}, {18, 315}, {19, 325}, {20, 335}, {21, 345}, {22, 355}}},
    .header = {{{0, 56}, {1, 60}, {2, 64}, {3, 68}, {4, 72}, {5, 76},
                {8, 80}, {10, 88}, {12, 92}, {13, 96}, {14, 100}, {15, 104}, {16, 108},
                {17, 112}, {18, 116}, {19, 120}, {20, 124}, {21, 128}, {22, 132}}}};
// clang-format on
inline constexpr ProjectStreams kProductProject{.project = {{{0, 40}}}, .header = {{{0, 12}}}};
inline constexpr ProjectStreams kMaterialProject{.project = {{{0, 44}}}, .header = {{{0, 12}}}};

// The drafting standard "ISO" of documents with 3D annotations, in the pieces between its computed values.
namespace drafting_standard {
inline constexpr FixedBlock kBeforeFontSize{{{0, 31324}}};
inline constexpr FixedBlock kBeforeFonts{{{0, 3880}}};
inline constexpr FixedBlock kBehindFonts{{{0, 15736}}};
inline constexpr FixedBlock kBeforeFontCount{{{0, 2232}}};
inline constexpr FixedBlock kBehindFontCount{{{0, 7268}}};
}  // namespace drafting_standard

}  // namespace norvlumo
