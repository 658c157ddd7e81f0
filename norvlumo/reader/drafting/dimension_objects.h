// A drafting dimension holds little itself: its style, its lines and its value are the data blocks of three
// further objects.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {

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
  constexpr SpecType kConstraint{15, 115};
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
