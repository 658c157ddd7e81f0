// What the records of an edge's curves leave out, as their first bytes tell from V5R23 on. In lines it stands
// beside the kind, which they have from V5R20 on, and edge curves have the first of two such bytes from V5R21
// on.
#pragma once

#include <cstddef>
#include <cstdint>

namespace norvlumo {

// A line of constant u or v stores that value and its ends alone.
enum EdgeLineKind : std::uint8_t { kGeneralLine = 0, kLineOfConstantU = 1, kLineOfConstantV = 2 };

// Of a line of constant u or v, what is left out is a limit of its surface: the lower one, but for the end.
// Of a general line it is what the comments say.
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

// How an edge curve is linked to its curves. Without the last two bits the number of links follows.
enum CurveLinkForm : std::uint8_t {
  kNoCurveGap = 0x01,
  kPlainCurveLink = 0x02,  // all have it; what for is not known
  kNoCurveLink = 0x04,
  kOneCurveLink = 0x08,
};
// What is left out is an end of the first curve.
enum CurveLimitsForm : std::uint8_t {
  kNoCurveStart = 0x01,
  kNoCurveEnd = 0x02,
  kEachCurveLink = 0x04,     // times the number of links, which has four bits
  kPlainCurveLimits = 0x80,  // all have it, too
};

// A point on an edge curve has a parameter on this and on each of the curves that meet there. One that is an
// end of its curve is left out. Two bits of the first byte tell it of each of the first three; the others
// have a byte of their own, in which 1 and 2 have changed their meanings.
enum class CurveEnd : std::uint8_t { kNone = 0, kEnd = 1, kStart = 2 };
inline constexpr std::size_t kEndsInFirstByte = 3;
constexpr int EndShift(std::size_t parameter) { return 4 - 2 * static_cast<int>(parameter); }
inline constexpr std::uint8_t kFirstAsSecond = 0x80;  // the first parameter is left out, too

}  // namespace norvlumo
