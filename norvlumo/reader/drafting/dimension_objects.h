// A drafting dimension holds little itself: its style, its lines and its value are the data blocks of three
// further objects.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {

// The reals of "DimMath": where the x of each point stands, with its y after it; then the value.
namespace dim_math {
inline constexpr std::int32_t kFirstStart = 0, kSecondStart = 2;  // of the extension lines, at the geometry
inline constexpr std::int32_t kFirstEnd = 6, kSecondEnd = 8;      // of the dimension line
inline constexpr std::int32_t kCenter = 10;                       // of an angle
inline constexpr std::int32_t kValue = 12;
inline constexpr std::int32_t kReals = 13;
}  // namespace dim_math

// The integers of a whole "DimValStyle".
inline constexpr std::int32_t kValueStyleInts = 12;

// Null and -1 for what is not found.
struct DimensionObjects {
  const Object* dimension = nullptr;  // "DimInst", "DimStyle", "DimCumul"
  const Object* lines = nullptr;      // "DimMath", "DimLine", "ExtensionLine", "Funnel", "FShortLine"
  const Object* value = nullptr;      // "DimValInst", "DimValStyle", "DimValComp…", "DimTol…"
  const Object* chamferValues = nullptr;
  std::int32_t angleSector = -1;
  std::int32_t type = -1;  // the first integer of "DimInst"
};

inline DimensionObjects FindDimensionObjects(const Object* feature, const Block* drafting) {
  constexpr SpecType kConstraint{catalogs::kDrafting, 115};
  DimensionObjects found{.angleSector = IntAt(feature, "AngleSector", 0, -1)};
  const Object* early = Referenced(feature, "DimensionEarly");
  if (!IsA(early, "CATDrwDimensionEarly")) return found;
  found.dimension = early;
  const Data instance(early, "DimInst");
  for (std::int32_t i = 0; i < instance.Ids(); ++i) {
    const Object* object = ObjectIn(drafting, instance.Id(i));
    const Object* reference = ReferenceIn(drafting, instance.Id(i));
    if (Object::IsOfType(object, kConstraint)) found.chamferValues = object;
    if (IsA(reference, "CATDrwDimLinesEarly")) found.lines = reference;
    if (IsA(reference, "CATDrwDimValueEarly")) found.value = reference;
  }
  if (instance.Ints() >= 2) found.type = instance.Int(0);
  return found;
}

}  // namespace norvlumo::drafting
