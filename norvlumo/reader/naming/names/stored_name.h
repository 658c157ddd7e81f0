// A persistent name as documents store it: the id of a feature in four bytes, then a text such as
//
//   B11.S.10.2(E,28F,2)1.19.2(E,30C,0(E,2AA,3))
//
// Its first token is the kind, its second the role: "S" a face, "I" an edge, "V" a vertex, "B" and "W" cells
// of borders and wires. Names of cells follow, each after its length: the one meant, then its neighbours. An
// edge or a vertex is told by the faces that meet in it, each after a further "S". The whole may be written
// in letter pairs, and in the tagged form each name of a cell is a binary record in letter pairs.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/naming/names/name_tree.h"

namespace norvlumo {

// 'A' to 'P' are the halves of a byte, the higher first. It stops at a character below 'A', and drops a
// single last letter. The encoder is DigitsToLetters in part/geometry/cell_names.h.
std::string DecodeLetterPairs(std::string_view letters);

struct NameToken {
  char letter = 0;  // 0 for the name of a cell
  NameId name = NameId::kBad;
};

struct StoredName {
  std::int32_t featureId = 0;
  std::vector<NameToken> tokens;
  bool hasReferences = false;  // in the text of a name
};

// Whether a record's text is such a name. One that is whole in letter pairs is not known by its look.
bool IsNameOfCell(std::string_view text);
// What cannot be read adds no token, or one with a bad name.
StoredName ReadStoredName(std::string_view bytes, NameTree& tree);
// The letter of the kind, which tells what of the cell is meant: 'A' its axis, 'B' the cell itself, 'X' its
// centre. 0 without one. From V5R15 on a mark such as "MZ10G00123" stands before it.
char ReadNameKind(std::string_view bytes);

}  // namespace norvlumo
