// Names of faces and edges, by which publications and selection sets find them in a body.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// Of the rules by which cells are named. References to cells tell it, and so do paths to them.
inline constexpr ByRelease<int> kNamingVersion{{kR10, 7}, {kR11, 9}, {kR16, 11}, {kR30, 12}};

// What a publication or a selection set refers to: an entity of the part, or a face or edge of a body, which
// is told by its labels.
struct ElementReference {
  static constexpr int kWhole = 1, kFace = 2, kInnerEdge = 3, kBorder = 4;

  int kind = kWhole;
  int featureId = 0;      // object number of the entity, or of the body that the face or edge belongs to
  std::string name = {};  // of a publication
  std::uint32_t firstLabel = 0;
  std::uint32_t secondLabel = 0;  // an inner edge is named by two faces
};

// Hex digits 0 to 9 as A to J, A to F as K to P.
std::string DigitsToLetters(std::string_view hexText);

// The digits of a label after their count, which takes four bytes; nothing for 0, which is none.
std::string LabelBytes(std::uint32_t label);
// A cell by its body's feature and its label, 0 for none: "2(E,45,1)". Up to V5R13 the same in letters.
std::string CellName(Release release, std::uint32_t label, std::uint32_t bodyFeature);

// The path to a face or an edge. An inner edge is told by the two faces that meet there, and so are all of a
// solid.
std::string CellSteps(Release release, const ElementReference& cell);

}  // namespace norvlumo
