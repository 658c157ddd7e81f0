// What the records of curves on a surface leave out, as their first byte tells from V5R23 on. In lines it
// stands beside the kind, which they have from V5R20 on.
#pragma once

#include <cstdint>

namespace norvlumo {

// A line of constant u or v stores that value and its ends alone.
enum EdgeLineKind : std::uint8_t { kGeneralLine = 0, kLineOfConstantU = 1, kLineOfConstantV = 2 };

// Of a line of constant u or v, what is left out is a limit of its surface: the lower one, but for the end.
// Of a general line it is what stands behind.
enum EdgeLineOmission : std::uint8_t {
  kNoLineStart = 0x04,         // the ends are those of the model
  kNoLineEnd = 0x08,           // minus the start
  kNoFirstCoordinate = 0x10,   // the model's lower end
  kNoSecondCoordinate = 0x20,  // the model's upper end
  kNoDirectionU = 0x40,        // the direction is (0, -1)
  kNoDirectionV = 0x80,        // the direction is (-1, 0)
};

enum EdgeNurbsForm : std::uint8_t {
  kRationalNurbs = 0x01,
  kNurbsFromFirstSpan = 0x02,
  kNurbsToFirstSpan = 0x04,
  kNurbsFromZero = 0x08,
  kUnscaledNurbs = 0x10,
  kNoNurbsEnd = 0x80,
};

}  // namespace norvlumo
