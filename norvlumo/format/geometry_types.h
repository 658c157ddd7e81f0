// The types of the records that geometry is made of; norvlumo/records/geometry_records.h tells their form.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace norvlumo::record_type {

// The spiral has a number where the helix has this 0, so the helix can be found by its code 106
// alone. The slot for 0 in the table by number stays empty.
inline constexpr std::uint8_t kNoNumber = 0;  // never tells its type by number
// In place of a count of children:
inline constexpr std::int8_t kStored = -1;   // each record tells its own
// Kept apart from kStored, since a reader that looked for a count in such a record would take
// other data for it.
inline constexpr std::int8_t kNoCount = -2;  // the record has no children, and does not say so

// Name, code, number, and how many children each record of the type has: the records that it refers to. Up to
// V5R19 a record tells its type by the code, later by the number. What 303, 408 and 523 are is not known.
#define NORVLUMO_RECORD_TYPES(TYPE)                              \
  TYPE(kPoint, 10, 2, 0)                                         \
  TYPE(kPointOnCurve, 11, 3, 1)                                  \
  TYPE(kPointOnSurface, 12, 4, 1)                                \
  TYPE(kPointsOfVertex, 13, 5, kStored)                          \
  TYPE(kPointOnEdgeCurve, 14, 6, kStored)                        \
                                                                 \
  TYPE(kLine, 100, 14, 0)                                        \
  TYPE(kArc, 101, 15, 0)                                         \
  TYPE(kEllipse, 102, 16, 0)                                     \
  TYPE(kSpiral, 105, 19, kStored)                                \
  TYPE(kHelix, 106, kNoNumber, kStored) /* stored as a spiral */ \
  TYPE(kProcCurve, 110, 20, 1)                                   \
  TYPE(kPolynomialCurve, 120, 21, 0)                             \
  TYPE(kBSplineCurve, 130, 22, 0)                                \
                                                                 \
  TYPE(kEdgeLine, 150, 24, 1)                                    \
  TYPE(kEdgeArc, 151, 25, 1)                                     \
  TYPE(kEdgeEllipse, 152, 26, 1)                                 \
  TYPE(kEdgeParabola, 153, 27, 1)                                \
  TYPE(kEdgeHyperbola, 154, 28, 1)                               \
  TYPE(kEdgeEquCurve, 155, 29, 1)                                \
  TYPE(kEdgePolynomialCurve, 160, 32, 1)                         \
  TYPE(kEdgeBSplineCurve, 170, 33, 1)                            \
                                                                 \
  TYPE(kCurveLink, 191, 35, kStored)                             \
  TYPE(kEdgeCurve, 192, 36, kStored)                             \
  TYPE(kMergedCurve, 193, 37, kStored)                           \
                                                                 \
  TYPE(kPlane, 200, 39, 0)                                       \
  TYPE(kCylinder, 201, 40, 0)                                    \
  TYPE(kCone, 202, 41, 0)                                        \
  TYPE(kSphere, 203, 42, 0)                                      \
  TYPE(kTorus, 204, 43, 0)                                       \
  TYPE(kExtrude, 210, 44, 1)                                     \
  TYPE(kRevolve, 211, 45, 1)                                     \
  TYPE(kSweep, 212, 46, 1)                                       \
  TYPE(kOffsetSurface, 214, 48, 2)                               \
  TYPE(kProcOffsetSurface, 215, 49, 1)                           \
  TYPE(kFilletCR, 216, 50, 0)                                    \
  TYPE(kBSplineSurface, 231, 52, 0)                              \
  TYPE(kOtherSpecSurface, 239, 53, 2)                            \
  TYPE(kFillet, 241, 55, kStored)                                \
  TYPE(kDraftSurface, 242, 56, kStored)                          \
  TYPE(kRuleSurface, 243, 57, 0)                                 \
  TYPE(kChamferSurface, 244, 59, kStored)                        \
  TYPE(kNonLinTrfSurface, 245, 60, kStored)                      \
  TYPE(kLinTrfSurface, 246, 61, 1)                               \
  TYPE(kOtherSweep, 247, 62, kStored)                            \
  TYPE(kSpecSurface, 251, 64, kStored)                           \
                                                                 \
  TYPE(kTwoValueLaw, 300, 68, 0)                                 \
  TYPE(kLinearLaw, 301, 69, 0)                                   \
  TYPE(k303, 303, 71, 0)                                         \
  TYPE(kFunctionLaw, 304, 72, 0)                                 \
                                                                 \
  TYPE(kCloudBody, 400, 73, kStored)                             \
  TYPE(kCloudOfPoints, 401, 74, 1)                               \
  TYPE(kCloudScan, 402, 75, 1)                                   \
  TYPE(kCloudGrid, 403, 76, 1)                                   \
  TYPE(kCloudMesh, 404, 77, 1)                                   \
  TYPE(kCloudSetOfScans, 405, 78, kStored)                       \
  TYPE(kCloudSetOfGrids, 406, 79, kStored)                       \
  TYPE(k408, 408, 81, kNoCount)                                  \
  TYPE(kFloatPointSet, 420, 83, 0)                               \
  TYPE(kDoublePointSet, 421, 84, 0)                              \
                                                                 \
  TYPE(kBody, 500, 91, kStored)                                  \
  TYPE(kWire, 502, 92, kStored)                                  \
  TYPE(kVertex, 510, 93, 1)                                      \
  TYPE(kEdge, 511, 94, 5)                                        \
  TYPE(kFace, 512, 95, kStored)                                  \
  TYPE(kVolume, 513, 96, kStored)                                \
  TYPE(kShell, 520, 97, kStored)                                 \
  TYPE(kLoop, 521, 98, kStored)                                  \
  TYPE(k523, 523, 99, kStored)                                   \
  TYPE(kVertexSet, 524, 100, 1)                                  \
  TYPE(kLump, 525, 101, kStored)                                 \
  TYPE(kAttribute, 703, kNoNumber, kStored) /* an axis system among the attributes */

// The codes. Points, curves, surfaces and clouds tell hosts the same.
#define NORVLUMO_CODE(name, code, number, children) name = code,
// The enumerators come from the same rows as the forms, so a new type needs one new row and no
// second list. Two rows with the same code would still compile here, as an enum may repeat a
// value.
enum Code : std::int32_t { NORVLUMO_RECORD_TYPES(NORVLUMO_CODE) };
#undef NORVLUMO_CODE

// What one row says of a type, without its name. A Form made without arguments stands for an
// unknown type, and the tables below rely on that for their gaps.
struct Form {
  // No row has a negative code, so -1 tells an empty slot from a known type.
  std::int32_t code = -1;
  std::uint8_t number = kNoNumber;
  std::int8_t children = kStored;

  // True for 0 as well: a point has a fixed count of none. Both negative marks give false, so a
  // caller still has to tell kNoCount from kStored, or it would look for a count in a record of
  // type 408.
  constexpr bool HasFixedChildren() const { return children >= 0; }
};

// The braces refuse narrowing, so a row with a number above 255 or a count of children above 127
// does not compile.
#define NORVLUMO_FORM(name, code, number, children) Form{code, number, children},
// The rows in their order, without gaps. It serves only to fill the two tables below, which are
// indexed directly.
inline constexpr Form kForms[] = {NORVLUMO_RECORD_TYPES(NORVLUMO_FORM)};
#undef NORVLUMO_FORM
#undef NORVLUMO_RECORD_TYPES

// Filled at compile time, so a lookup is a single access, and static objects can use it before any
// dynamic initialization has run.
inline constexpr auto kFormsByCode = [] {
  // The size rests on kAttribute having the highest code, 703, which makes 704 slots. A row with a
  // higher code would be written past the end, which a constant expression does not allow, so the
  // build would fail.
  std::array<Form, kAttribute + 1> forms{};
  // If two rows had the same code, the later one would silently replace the earlier.
  for (const Form& form : kForms) forms[static_cast<std::size_t>(form.code)] = form;
  return forms;
}();
inline constexpr auto kFormsByNumber = [] {
  // One slot for each value of a byte, so that no number read from a record can fall outside.
  std::array<Form, 256> forms{};
  for (const Form& form : kForms) {
    // Without this test the helix and then the attribute would be written to slot 0, and a record
    // with the number 0 would pass for an attribute.
    if (form.number != kNoNumber) forms[form.number] = form;
  }
  return forms;
}();

// An unknown type has the code -1.
constexpr const Form& FormOfCode(std::int32_t code) {
  // A negative code turns into a huge index, so the one comparison below catches it together with
  // codes that are too high.
  const auto index = static_cast<std::size_t>(code);
  // Slot 0 is empty because the lowest code is 10, so it serves as the answer for whatever is out
  // of range: -1 and 704 both end there. A gap within the range, such as 15, has an empty slot of
  // its own. The reference is to a static table and stays valid.
  return kFormsByCode[index < kFormsByCode.size() ? index : 0];
}
// Needs no check of the range, as the parameter cannot exceed 255. Number 36 gives the form with
// code 192, while 58, which no row has, gives code -1. A wider integer would be cut to its low
// byte on the way in, so 292 would pass for 36.
constexpr const Form& FormOfNumber(std::uint8_t number) { return kFormsByNumber[number]; }

}  // namespace norvlumo::record_type
