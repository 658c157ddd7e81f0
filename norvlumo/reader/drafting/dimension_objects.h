// A drafting dimension holds little itself: its style, its lines and its value are the data blocks of three
// further objects.
#pragma once

#include "norvlumo/format/annotation_codes.h"
#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drafting/text_records.h"

namespace norvlumo::drafting {

// What a dimension measures, one of KvDimensionType, decides how it is drawn. Types whose meaning no document
// tells are numbers, and each of these stands in one question only.
namespace dimension_type {

// The line runs from the centre to the circle.
inline bool IsRadiusInCircle(std::int32_t type) { return IsOneOf(type, KvDimensionType::kRadius, 23); }
// The line ends at an extension line, the second one.
inline bool IsRadiusBesideCircle(std::int32_t type) {
  return IsOneOf(type, 6, 7, KvDimensionType::kOtherRadius);
}
inline bool IsRadial(std::int32_t type) { return IsRadiusInCircle(type) || IsRadiusBesideCircle(type); }

// The line runs through the centre of a circle, so it lies neither above nor below what it measures.
inline bool RunsThroughCentre(std::int32_t type) {
  return IsRadiusInCircle(type) || type == KvDimensionType::kDiameter;
}

// Points are stored for those that have none, too.
inline bool HasExtensionLines(std::int32_t type) {
  return !IsOneOf(type, KvDimensionType::kRadius, KvDimensionType::kDiameter);
}

// A value that is moved along the line goes towards the first end, that of any other towards the second.
inline bool MovesToFirstEnd(std::int32_t type) {
  return IsOneOf(type, KvDimensionType::kLength, KvDimensionType::kDiameter);
}

// Its author may have only one half of the straight line drawn.
inline bool CanBeHalfLine(std::int32_t type) {
  using namespace KvDimensionType;
  return IsOneOf(type, kDistance, 10, kDiameterBetweenLines, kDiameterOfCylinder);
}

// Some types follow a curve if their style says so.
enum class LineShape { kStraight, kArc, kCurve };
inline LineShape ShapeOfLine(std::int32_t type, bool followsCurve) {
  if (IsOneOf(type, KvDimensionType::kAngle, 21) || (type == 22 && followsCurve)) return LineShape::kArc;
  return type == 3 && followsCurve ? LineShape::kCurve : LineShape::kStraight;
}

}  // namespace dimension_type

// The integers of "DimStyle".
namespace dim_style {
inline constexpr std::int32_t kVersion = 0, kDirection = 1, kNumber = 2, kChamferValues = 3, kHalf = 5;
inline constexpr std::int32_t kValuePlace = 6, kPlaceChoice = 7, kInts = 8;
inline constexpr std::int32_t kWithinLine = 1, kBeyondEnd = 2;  // the places
inline constexpr std::int32_t kByAuthor = 1, kAutomatic = 2;    // the choices
}  // namespace dim_style

// The reals of "DimMath": where the x of each point stands, with its y after it; then the value.
namespace dim_math {
inline constexpr std::int32_t kFirstStart = 0, kSecondStart = 2;  // of the extension lines, at the geometry
inline constexpr std::int32_t kFirstEnd = 6, kSecondEnd = 8;      // of the dimension line
inline constexpr std::int32_t kCenter = 10;                       // of an angle
inline constexpr std::int32_t kValue = 12;
inline constexpr std::int32_t kReals = 13;

// Its integers, one for each extension line.
inline constexpr std::int32_t kInts = 2, kNotNeeded = 2;
}  // namespace dim_math

// "DimLine": the line with the symbols at its ends, and the way to the value, which may stand at a second
// part of the line or at a leader. Its integers, then its reals.
namespace dim_line {
inline constexpr std::int32_t kFirstSymbol = 0, kFirstColor = 1, kSecondSymbol = 2, kSecondColor = 3;
inline constexpr std::int32_t kColor = 4, kValueEnd = 8, kPlacement = 10, kSymbolSides = 13;
inline constexpr std::int32_t kOrientation = 11, kOrientationReference = 12;  // of the second part
inline constexpr std::int32_t kIsShortened = 14, kMode = 15;

inline constexpr std::int32_t kFirstThickness = 0, kSecondThickness = 1, kThickness = 2;
inline constexpr std::int32_t kSecondPartAngle = 3, kSecondPartLength = 5;
inline constexpr std::int32_t kLeaderAngle = 6, kLeaderLength = 7;
}  // namespace dim_line

// The integers of "ExtensionLine".
namespace extension_line {
inline constexpr std::int32_t kColor = 0, kHasFunnel = 5, kFirstVisible = 6, kSecondVisible = 7, kInts = 8;
}

// The integers of "DimValStyle".
namespace value_style {
inline constexpr std::int32_t kScoring = 1, kMainStrike = 2, kDualStrike = 3;
inline constexpr std::int32_t kOrientation = 4, kOrientationReference = 5;
inline constexpr std::int32_t kFrame = 6, kFramedPart = 7, kFramedValue = 8, kDualPlace = 9;
inline constexpr std::int32_t kBold = 10, kItalic = 11, kInts = 12;
}  // namespace value_style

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
  if (valueStyle.Ints() < value_style::kInts) return style;
  const std::int32_t scoring = valueStyle.Int(value_style::kScoring);
  style.underline = scoring == 1;
  style.strikeThrough = scoring == 2;
  style.overline = scoring == 3;
  style.bold = valueStyle.Int(value_style::kBold);
  style.italic = valueStyle.Int(value_style::kItalic);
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
  constexpr SpecType kConstraint{catalogs::kDrafting, "ConstraintDRW"};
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
