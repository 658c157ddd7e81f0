/*
 * Turns the stored blocks of the drafting objects behind a dimension into the plain records of
 * dimension_records.h. The Read methods first reset their record, then check which objects exist,
 * and then copy from the blocks that are long enough, so whatever is not stored keeps the record's
 * default. Both value reads start with BeginValue and share ReadAppearance and SetFormat.
 * ReadLines hands its record to PlaceText once the ends and the style are in, and
 * ReadExtensionLines ends with HideExtensionLines, which decides from the type of dimension what
 * is not shown.
 */
#include "norvlumo/reader/annotations/dimensions/drafted_dimension.h"

namespace norvlumo::tps {

using namespace drafting;

namespace {

// Null for a block with too few of them.
Data WithInts(const Data& data, std::int32_t least) {
  // The empty Data tests false, so a caller can fetch a block and check its length within a single
  // if.
  return data.Ints() >= least ? data : Data(nullptr, "");
}
Data WithReals(const Data& data, std::int32_t least) {
  return data.Reals() >= least ? data : Data(nullptr, "");
}

std::array<double, 2> PointAt(const Data& math, std::int32_t x) { return {math.Real(x), math.Real(x + 1)}; }

const char* ValueBlockName(DraftedDimension::Unit unit) {
  return unit == DraftedDimension::kMain ? "DimValCompMain" : "DimValCompDual";
}

// The smallest of the parts is stored, and those of a unit count from the smallest one.
std::int32_t ShownPartsOf(std::int32_t unit, std::int32_t smallest) {
  using namespace KvNumberFormat;
  // Feet and inches have two parts, so a smallest part of 1 shows both, and any other shows one.
  if (IsOneOf(unit, kFeetAndInches, kFeetInches, kPlainFeetAndInches)) return smallest == 1 ? 2 : 1;
  const bool hasThree = IsOneOf(unit, kDegrees, kDegreesWithComma, kAnsiDegrees, kDegreesMinutesSeconds);
  // With three parts the count is reversed: a smallest part of 1 gives 4 - 1 = 3 shown, 3 gives 1,
  // and 2 stays 2. Units of neither sort keep the stored number.
  return hasThree && IsOneOf(smallest, 1, 3) ? 4 - smallest : smallest;
}

void SetFormat(std::int32_t integer2, std::int32_t unit, std::int32_t smallestPart,
               TPSDimensionValue& value) {
  value.formatInteger2 = integer2;
  value.unit = unit;
  value.shownParts = ShownPartsOf(unit, smallestPart);
}

void ReadAppearance(const Data& stored, const Data& style, TPSDimensionValue& value) {
  using namespace value_style;
  value.letters = LettersOfValue(stored, style);
  bool hasMore = false;
  // Starts at 1 because text 0 is the font, which alone does not count as a text. If there is
  // another, the empty ones are copied as well, so that texts[5] keeps its place. The texts are
  // appended, which relies on BeginValue having emptied the vector.
  for (std::int32_t i = 1; i < value_component::kTexts; ++i) hasMore = hasMore || !stored.Text(i).empty();
  for (std::int32_t i = 0; hasMore && i < value_component::kTexts; ++i)
    value.texts.emplace_back(stored.Text(i));
  if (style.Ints() < kInts) return;
  value.frame = style.Int(kFrame);
  value.framedPart = style.Int(kFramedPart);
  value.framedValue = style.Int(kFramedValue);
}

void ReadFunnel(const Data& funnel, TPSExtensionLines& lines) {
  // Set before the block is looked at: a missing or short "Funnel" block still gives a funnel,
  // with the default sizes. The stored order is angle, width, height, unlike that of the record.
  lines.hasFunnel = true;
  if (funnel.Reals() >= 3) {
    lines.funnelAngle = funnel.Real(0);
    lines.funnelWidth = funnel.Real(1);
    lines.funnelHeight = funnel.Real(2);
  }
  if (funnel.Ints() >= 2) {
    lines.isFunnelInside = funnel.Int(0) == 1;
    lines.funnelSide = funnel.Int(1);
  }
}

void ReadLineStyle(const Data& stored, TPSDimensionLines& lines) {
  using namespace dim_line;
  // One stored code gives the sides of both symbols: code 3 puts the first within the line (1) and
  // the second outside (2). A code beyond the table gives -1 for both.
  constexpr std::array<std::array<std::int32_t, 2>, 5> kSides{{{0, 0}, {1, 1}, {2, 2}, {1, 2}, {2, 1}}};
  const auto sides = ItemOr(kSides, stored.Int(kSymbolSides), {-1, -1});
  // This sets the whole symbol and so returns its thickness to 0; the thicknesses have to be read
  // after it.
  lines.firstSymbol = {stored.Int(kFirstSymbol), sides[0], stored.Color(kFirstColor)};
  lines.secondSymbol = {stored.Int(kSecondSymbol), sides[1], stored.Color(kSecondColor)};
  lines.color = stored.Color(kColor);
  lines.integer9 = stored.Int(9);
  lines.placementMode = stored.Int(kPlacement);
  lines.orientationCode = stored.Int(kOrientation);
  lines.orientationReference = stored.Int(kOrientationReference);
  // A block with too few reals keeps its codes and colours, while thicknesses and angles stay at
  // their defaults, such as -1 for the line.
  if (stored.Reals() <= kSecondPartLength) return;
  lines.firstSymbol.thickness = stored.Real(kFirstThickness);
  lines.secondSymbol.thickness = stored.Real(kSecondThickness);
  lines.thickness = stored.Real(kThickness);
  lines.secondPartAngle = stored.Real(kSecondPartAngle);
  lines.leaderAngle = stored.Real(kLeaderAngle);
}

}  // namespace

std::int32_t DraftedDimension::StyleIndex() const {
  // Stored numbers count from 1, so a missing one is taken as 1 and gives index 0. The subtraction
  // is done in 64 bits because the lowest 32-bit number less 1 would overflow.
  return static_cast<std::int32_t>(std::int64_t{Style().Int(dim_style::kNumber, 1)} - 1);
}

DraftedDimension::Place DraftedDimension::PlaceOfValue() const {
  using namespace dim_style;
  const std::int32_t place = StyleInteger(kValuePlace), choice = StyleInteger(kPlaceChoice);
  // Both integers must be known codes; a valid place with an unknown choice is still kUntold.
  if (!IsOneOf(place, kWithinLine, kBeyondEnd) || !IsOneOf(choice, kByAuthor, kAutomatic)) return kUntold;
  if (place == kWithinLine) return choice == kByAuthor ? kWithin : kAutomaticWithin;
  return choice == kByAuthor ? kBeyond : kAutomaticBeyond;
}

std::int32_t DraftedDimension::TextReference() const {
  const Data style = WithInts(Value("DimValStyle"), value_style::kInts);
  // A "DimCumul" block overrides the stored reference, but only where the style block is long
  // enough.
  return style && Data(objects_.dimension, "DimCumul") ? kCumulatedDisplay
                                                       : style.Int(value_style::kOrientationReference);
}

std::int32_t DraftedDimension::CumulationCode() const {
  // For types other than a diameter, and without the stored integer, this is -1, which the test
  // for 1 or more in HideExtensionLines does not take as cumulated.
  return Type() == KvDimensionType::kDiameter ? Data(objects_.dimension, "DimInst").Int(3, -1) : -1;
}

std::array<double, 2> DraftedDimension::ValueOffsets() const {
  const Data instance = WithInts(Value("DimValInst"), 3);
  return {instance.Real(1), instance.Real(2)};
}

CKv_ERROR DraftedDimension::BeginValue(TPSDimensionValue& value) const {
  value = {};
  // The position comes from the annotation itself and is filled in before the check, so a caller
  // has it even when the value or the lines are missing.
  value.x = RealAt(feature_, "AnnPositionX");
  value.y = RealAt(feature_, "AnnPositionY");
  return DoneIf(objects_.value != nullptr && objects_.lines != nullptr);
}

// A chamfer has four values. Its representation tells which two are shown.
double DraftedDimension::ChamferValue(std::int32_t index) const {
  const auto values = Object::GetReferencedObjects(objects_.chamferValues, "values");
  // An incomplete set gives 0 for whichever value is asked for.
  return CountOf(values) < 4 ? 0 : RealOfLiteral(ItemOr(values, index));
}

CKv_ERROR DraftedDimension::ReadValue(Unit unit, TPSDimensionValue& value) const {
  // Indexed by the chamfer representation, together with kSecondChamferValue in ReadChamferValue:
  // 3 shows values 0 and 3, 4 shows values 1 and 2, and 1 shows value 0 alone.
  constexpr std::array kFirstChamferValue{-1, 0, 0, 0, 1};
  if (BeginValue(value) != CKV_DONE) return CKV_NOTHING;
  using namespace value_component;
  const Data stored = Value(ValueBlockName(unit));
  if (stored.Ints() >= kInts) SetFormat(stored.Int(2), stored.Int(kUnit), stored.Int(kSmallestPart), value);
  if (stored.Reals() >= kReals) value.step = stored.Real(kStep);
  ReadAppearance(stored, Value("DimValStyle"), value);
  // The unit plays no part here: main and dual give the same number and differ in format and
  // appearance.
  value.value = Type() == KvDimensionType::kChamfer
                    ? ChamferValue(ItemOr(kFirstChamferValue, Style().Int(dim_style::kChamferValues), -1))
                    : Lines("DimMath").Real(dim_math::kValue);
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadChamferValue(Unit unit, TPSDimensionValue& value) const {
  constexpr std::array kSecondChamferValue{-1, -1, 2, 3, 2};
  // BeginValue also fails without a feature, so that case is singled out here to give its own
  // status.
  if (BeginValue(value) != CKV_DONE) return feature_ == nullptr ? CKV_OBJECT_MISSING : CKV_NOTHING;
  if (const Data stored = WithInts(Value(ValueBlockName(unit)), value_component::kInts))
    ReadAppearance(stored, Value("DimValStyle"), value);
  // Each number of the main value is followed by that of the dual one.
  if (const Data format = WithInts(Value("DimValChfFmt"), 8)) {
    // The unit serves as an offset, so its numeric value matters: 0 reads the integers 2, 4 and 6,
    // and 1 reads 3, 5 and 7, which is why eight are required.
    SetFormat(format.Int(2 + unit), format.Int(4 + unit), format.Int(6 + unit), value);
    value.step = format.Real(unit, value.step);
  }
  value.value = ChamferValue(ItemOr(kSecondChamferValue, Style().Int(dim_style::kChamferValues), -1));
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadTolerance(Unit unit, TPSDimensionTolerance& tolerance) const {
  tolerance = {};
  const Data stored = Value(unit == kMain ? "DimTolMain" : "DimTolDual");
  // Type 0 means no tolerance: the record stays at its defaults with isPresent false, and the
  // status is still CKV_DONE if there is a value object. Type 1 becomes index 0.
  if (const std::int32_t type = stored.Int(3); type > 0) {
    tolerance = {true,
                 {stored.Real(0), stored.Real(1)},
                 {std::string(stored.Text(0)), std::string(stored.Text(1))},
                 type,
                 type - 1};
  }
  return DoneIf(objects_.value != nullptr);
}

CKv_ERROR DraftedDimension::ReadValueDisplay(TPSValueDisplay& display) const {
  constexpr std::int32_t kFirstOfNewStyle = 51401;
  display = {};
  if (Object::FindValue(feature_, "AnnAngle") == nullptr) return CKV_OBJECT_MISSING;
  // Read before the value object is checked, so the angle is valid even when the result is
  // CKV_NOTHING.
  display.angle = RealAt(feature_, "AnnAngle");
  if (objects_.value == nullptr) return CKV_NOTHING;
  display.reference = TextReference();
  display.orientation = WithInts(Value("DimValStyle"), value_style::kInts).Int(value_style::kOrientation);
  display.lineCode = PlaceOfValue();
  // Only a place beyond the end that the author chose can be old style, not an automatic one:
  // version 51400 is old, 51401 is not.
  display.isOldStyle = display.lineCode == kBeyond && StyleInteger(dim_style::kVersion) < kFirstOfNewStyle;
  display.offsets = ValueOffsets();
  const Data instance = Value("DimValInst");
  // Stored 1 and 2 both become mode 1, and 0 stays 0. A missing or other number gives -1, and then
  // no texts are copied.
  display.textMode = ItemOr(std::array{0, 1, 1}, instance.Int(2, -1), -1);
  if (display.textMode == 1) display.texts = {std::string(instance.Text(0)), std::string(instance.Text(1))};
  return CKV_DONE;
}

void DraftedDimension::HideExtensionLines(const DimensionSettings& settings, TPSExtensionLines& lines) const {
  using namespace dimension_type;
  const bool isAmericanCumulated = IsShownCumulated() && settings.IsAmerican();
  if (Type() == KvDimensionType::kAngle) {
    // An angle keeps both lines unless it is half drawn or cumulated in the American way.
    if (!IsHalf() && !isAmericanCumulated) return;
    // The sector picks the line: a half angle in sector 3 that is not shown cumulated loses its
    // second line, in sector 2 its first. Half and cumulated together lose the first in each
    // sector.
    const bool hidesSecond = !(IsHalf() && IsShownCumulated()) && IsOneOf(objects_.angleSector, 1, 3, 4, 6);
    (hidesSecond ? lines.second : lines.first).shown = 0;
  } else if (IsRadial(Type()) || CumulationCode() >= 1 || (CanBeHalfLine(Type()) && IsHalf()) ||
             (Type() == KvDimensionType::kDistance && isAmericanCumulated)) {
    // Other types can lose only the first line. The visible and present fields are left alone, so
    // the author's choice can still be read.
    lines.first.shown = 0;
  }
}

CKv_ERROR DraftedDimension::ReadExtensionLines(const DimensionSettings& settings,
                                               TPSExtensionLines& lines) const {
  lines = {};
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  if (objects_.lines == nullptr) return CKV_NOTHING;
  const Data stored = Lines("ExtensionLine");
  if (stored.Ints() >= extension_line::kInts) {
    lines.color = stored.Color(extension_line::kColor);
    if (stored.Int(extension_line::kHasFunnel) == 1) ReadFunnel(Lines("Funnel"), lines);
    lines.first.visible = stored.Int(extension_line::kFirstVisible);
    lines.second.visible = stored.Int(extension_line::kSecondVisible);
  }
  if (stored.Reals() >= 7) {
    lines.thickness = stored.Real(0);
    lines.first.lengths = {stored.Real(5), stored.Real(3)};
    lines.second.lengths = {stored.Real(6), stored.Real(4)};
    lines.extraLength = stored.Real(7);
  }
  // Reals and integers of "DimMath" are checked apart, so a block short of one still gives the
  // other. Without enough reals the origins stay at -1, -1.
  if (const Data math = WithReals(Lines("DimMath"), dim_math::kReals)) {
    lines.first.origin = PointAt(math, dim_math::kFirstStart);
    lines.second.origin = PointAt(math, dim_math::kSecondStart);
  }
  if (const Data math = WithInts(Lines("DimMath"), dim_math::kInts)) {
    lines.first.present = math.Int(0);
    lines.second.present = math.Int(1);
  }
  HideExtensionLines(settings, lines);
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadShortLine(bool& hasOne, TPSShortLine& line) const {
  hasOne = false;
  line = {};
  if (!Lines("DimLine")) return CKV_ATTRIBUTE_MISSING;
  // Not being shortened is a full answer: CKV_DONE with hasOne false. If the flag is set but
  // "FShortLine" is missing, hasOne is false as well, but the status is a failure.
  if (Lines("DimLine").Int(dim_line::kIsShortened) == 0) return CKV_DONE;
  const Data stored = Lines("FShortLine");
  if (!stored) return CKV_ATTRIBUTE_MISSING;
  hasOne = true;
  // From here on hasOne is true even on failure. Three integers and four reals give the codes,
  // zeros for the reals, and CKV_NOTHING.
  if (stored.Ints() < 3) return CKV_NOTHING;
  line.firstCode = stored.Int(0);
  line.secondCode = stored.Int(1);
  line.thirdCode = stored.Int(2);
  if (stored.Reals() < 5) return CKV_NOTHING;
  line.firstReal = stored.Real(0);
  // The record declares thirdReal before secondReal, so these are assigned by name; a braced list
  // in stored order would swap them.
  line.secondReal = stored.Real(1);
  line.thirdReal = stored.Real(2);
  line.fourthReal = stored.Real(3);
  line.fifthReal = stored.Real(4);
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadLines(const DimensionSettings& settings, TPSDimensionLines& lines) const {
  lines = {};
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  // Sector and cumulation do not depend on the lines object, so they are set before its absence
  // ends the read.
  lines.angleSector = objects_.angleSector;
  lines.cumulationCode = CumulationCode();
  if (objects_.lines == nullptr) return CKV_NOTHING;
  if (const Data math = WithReals(Lines("DimMath"), dim_math::kReals)) {
    lines.firstEnd = PointAt(math, dim_math::kFirstEnd);
    lines.secondEnd = PointAt(math, dim_math::kSecondEnd);
    lines.centre = PointAt(math, dim_math::kCenter);
  }
  // With fewer than 17 integers neither style nor text placement is touched, yet the ends read
  // above remain and the status is CKV_DONE.
  if (const Data stored = WithInts(Lines("DimLine"), 17)) {
    ReadLineStyle(stored, lines);
    PlaceText(*this, settings, lines);
  }
  return CKV_DONE;
}

}  // namespace norvlumo::tps
