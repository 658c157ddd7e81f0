// Names of faces and edges, by which publications and selection sets find them in a body. They are written in
// letters: a hex digit 0 to 9 as A to J, A to F as K to P.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvlumo {

std::string DigitsToLetters(std::string_view hexText);

// The letters of a cell of a body: "EbrP", lengths, the body's feature and the cell's label.
std::string CellName(std::uint32_t label, std::uint32_t bodyFeature);

// The step of a path that names one cell: the length of its name, a '.', the name and the end mark.
std::string CellStep(std::uint32_t label, std::uint32_t bodyFeature);

// The steps to an edge of a solid, which is told by the two faces that meet there.
std::string SolidEdgeSteps(std::uint32_t firstFace, std::uint32_t secondFace, std::uint32_t bodyFeature);

}  // namespace norvlumo
