// A drafting dimension holds little itself: its style, its lines and its value are the data blocks of three
// further objects.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drafting/text_records.h"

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

// "DimValCompMain" and "DimValCompDual", which tell how a value is written. Their first text is the font.
namespace value_component {
inline constexpr std::int32_t kColor = 0, kUnit = 3, kSmallestPart = 4, kInts = 5;
inline constexpr std::int32_t kStep = 0, kHeight = 1, kSpacing = 2, kReals = 4;  // the last is the width
inline constexpr std::int32_t kTexts = 9;
}  // namespace value_component

// The letters of a value: by default black, 3.5 high, with a spacing of 20 percent. Throws for want of
// memory.
inline TextStyleStruct LettersOfValue(const Data& component, const Data& valueStyle) {
  using namespace value_component;
  const auto percentOr = [&](std::int32_t index, double byDefault) {
    return component.Real(index) != 0 ? component.Real(index) * 100 : byDefault;
  };
  TextStyleStruct style;
  style.fontName = component.Text(0);
  style.height = component.Real(kHeight, 3.5);
  style.color = component.Color(kColor);
  style.scale = percentOr(component.Reals() - 1, 100);
  style.spacing = percentOr(kSpacing, 20);
  if (valueStyle.Ints() < kValueStyleInts) return style;
  style.underline = valueStyle.Int(1) == 1;
  style.strikeThrough = valueStyle.Int(1) == 2;
  style.overline = valueStyle.Int(1) == 3;
  style.bold = valueStyle.Int(10);
  style.italic = valueStyle.Int(11);
  return style;
}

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
