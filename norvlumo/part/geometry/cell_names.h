// Names of faces and edges, by which publications and selection sets find them in a body.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"

namespace norvlumo {

// Hex digits 0 to 9 as A to J, A to F as K to P.
std::string DigitsToLetters(std::string_view hexText);

// A cell by its body's feature and its label, 0 for none: "2(E,45,1)". Up to V5R13 the same in letters.
std::string CellName(Release release, std::uint32_t label, std::uint32_t bodyFeature);

// The paths to cells. An edge of a solid is told by the two faces that meet there.
std::string FaceSteps(Release release, std::uint32_t label, std::uint32_t bodyFeature);
std::string SheetEdgeSteps(Release release, std::uint32_t label, std::uint32_t bodyFeature);
std::string SolidEdgeSteps(Release release, std::uint32_t firstFace, std::uint32_t secondFace,
                           std::uint32_t bodyFeature);

}  // namespace norvlumo
