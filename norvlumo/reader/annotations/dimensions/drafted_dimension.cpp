#include "norvlumo/reader/annotations/dimensions/drafted_dimension.h"

namespace norvlumo::tps {

using namespace drafting;

namespace {

// Null for a block with too few of them.
Data WithInts(const Data& data, std::int32_t least) {
  return data.Ints() >= least ? data : Data(nullptr, "");
}
Data WithReals(const Data& data, std::int32_t least) {
  return data.Reals() >= least ? data : Data(nullptr, "");
}

std::array<double, 2> PointAt(const Data& math, std::int32_t x) { return {math.Real(x), math.Real(x + 1)}; }

const char* ValueBlockName(DraftedDimension::Unit unit) {
  return unit == DraftedDimension::kMain ? "DimValCompMain" : "DimValCompDual";
}

void SetFormat(std::int32_t digits, std::int32_t format, std::int32_t orientation, TPSDimensionValue& value) {
  value.digitCount = digits;
  value.formatCode = format;
  value.orientation = orientation;
  if (IsOneOf(format, 4, 14, 21)) value.orientation = orientation == 1 ? 2 : 1;
  if (IsOneOf(format, 6, 7, 8, 13) && IsOneOf(orientation, 1, 3)) value.orientation = 4 - orientation;
}

void ReadAppearance(const Data& stored, TPSDimensionValue& value) {
  constexpr std::int32_t kTexts = 9;
  value.color = stored.Color(0);
  if (stored.Reals() >= 4) {
    value.secondReal = stored.Real(1);
    if (stored.Real(2) != 0) value.thirdRealPercent = stored.Real(2) * 100;
    if (const double last = stored.Real(stored.Reals() - 1); last != 0) value.lastRealPercent = last * 100;
  }
  value.mainText = stored.Text(0);
  bool hasMore = false;
  for (std::int32_t i = 1; i < kTexts; ++i) hasMore = hasMore || !stored.Text(i).empty();
  for (std::int32_t i = 0; hasMore && i < kTexts; ++i) value.texts.emplace_back(stored.Text(i));
}

void ReadValueStyle(const Data& style, TPSDimensionValue& value) {
  if (style.Ints() < kValueStyleInts) return;
  value.styleFlag1 = style.Int(1) == 1;
  value.styleFlag2 = style.Int(1) == 2;
  value.styleFlag3 = style.Int(1) == 3;
  value.styleInteger7 = style.Int(6);
  value.styleInteger8 = style.Int(7);
  value.styleInteger9 = style.Int(8);
  value.styleInteger11 = style.Int(10);
  value.styleInteger12 = style.Int(11);
}

void ReadFunnel(const Data& funnel, TPSExtensionLines& lines) {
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
  constexpr std::array<std::array<std::int32_t, 2>, 5> kSymbols{{{0, 0}, {1, 1}, {2, 2}, {1, 2}, {2, 1}}};
  lines.integer0 = stored.Int(0);
  lines.firstColor = stored.Color(1);
  lines.integer2 = stored.Int(2);
  lines.secondColor = stored.Color(3);
  lines.thirdColor = stored.Color(4);
  lines.integer9 = stored.Int(9);
  lines.placementMode = stored.Int(10);
  lines.orientationCode = stored.Int(11);
  lines.orientationReference = stored.Int(12);
  const auto symbols = ItemOr(kSymbols, stored.Int(13), {-1, -1});
  lines.firstSymbol = symbols[0];
  lines.secondSymbol = symbols[1];
  if (stored.Reals() < 6) return;
  lines.real0 = stored.Real(0);
  lines.real1 = stored.Real(1);
  lines.real2 = stored.Real(2);
  lines.real3 = stored.Real(3);
  lines.real6 = stored.Real(6);
}

}  // namespace

std::int32_t DraftedDimension::StyleIndex() const {
  return static_cast<std::int32_t>(std::int64_t{Style().Int(2, 1)} - 1);
}

std::int32_t DraftedDimension::LineCode() const {
  const std::int32_t first = StyleInteger(6), second = StyleInteger(7);
  if (!IsOneOf(first, 1, 2) || !IsOneOf(second, 1, 2)) return -1;
  return first == 1 ? 2 - second : 1 + second;
}

std::int32_t DraftedDimension::DisplayCodeA() const {
  const Data style = WithInts(Value("DimValStyle"), kValueStyleInts);
  return style && Data(objects_.dimension, "DimCumul") ? kCumulatedDisplay : style.Int(5);
}

std::int32_t DraftedDimension::CumulationCode() const {
  return Type() == dimension_type::kCumulated ? Data(objects_.dimension, "DimInst").Int(3, -1) : -1;
}

std::array<double, 2> DraftedDimension::ValueOffsets() const {
  const Data instance = WithInts(Value("DimValInst"), 3);
  return {instance.Real(1), instance.Real(2)};
}

CKv_ERROR DraftedDimension::BeginValue(TPSDimensionValue& value) const {
  value = {};
  value.x = RealAt(feature_, "AnnPositionX");
  value.y = RealAt(feature_, "AnnPositionY");
  return DoneIf(objects_.value != nullptr && objects_.lines != nullptr);
}

// A chamfer has four values. Its representation tells which two are shown.
double DraftedDimension::ChamferValue(std::int32_t index) const {
  const auto values = Object::GetReferencedObjects(objects_.chamferValues, "values");
  return CountOf(values) < 4 ? 0 : RealOfLiteral(ItemOr(values, index));
}

CKv_ERROR DraftedDimension::ReadValue(Unit unit, TPSDimensionValue& value) const {
  constexpr std::array kFirstChamferValue{-1, 0, 0, 0, 1};
  if (BeginValue(value) != CKV_DONE) return CKV_NOTHING;
  const Data stored = Value(ValueBlockName(unit));
  if (stored.Ints() >= 5) SetFormat(stored.Int(2), stored.Int(3), stored.Int(4), value);
  if (stored.Reals() >= 4) value.firstReal = stored.Real(0);
  ReadAppearance(stored, value);
  ReadValueStyle(Value("DimValStyle"), value);
  value.value = Type() == dimension_type::kChamfer
                    ? ChamferValue(ItemOr(kFirstChamferValue, Style().Int(3), -1))
                    : Lines("DimMath").Real(dim_math::kValue);
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadChamferValue(Unit unit, TPSDimensionValue& value) const {
  constexpr std::array kSecondChamferValue{-1, -1, 2, 3, 2};
  if (BeginValue(value) != CKV_DONE) return feature_ == nullptr ? CKV_OBJECT_MISSING : CKV_NOTHING;
  if (const Data stored = WithInts(Value(ValueBlockName(unit)), 5)) {
    ReadAppearance(stored, value);
    ReadValueStyle(Value("DimValStyle"), value);
  }
  // Each number of the main value is followed by that of the dual one.
  if (const Data format = WithInts(Value("DimValChfFmt"), 8)) {
    SetFormat(format.Int(2 + unit), format.Int(4 + unit), format.Int(6 + unit), value);
    value.firstReal = format.Real(unit, value.firstReal);
  }
  value.value = ChamferValue(ItemOr(kSecondChamferValue, Style().Int(3), -1));
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadTolerance(Unit unit, TPSDimensionTolerance& tolerance) const {
  tolerance = {};
  const Data stored = Value(unit == kMain ? "DimTolMain" : "DimTolDual");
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
  display.angle = RealAt(feature_, "AnnAngle");
  if (objects_.value == nullptr) return CKV_NOTHING;
  display.displayCodeA = DisplayCodeA();
  display.displayCodeB = WithInts(Value("DimValStyle"), kValueStyleInts).Int(4);
  display.lineCode = LineCode();
  display.isOldStyle = display.lineCode == 2 && StyleInteger(0) < kFirstOfNewStyle;
  display.offsets = ValueOffsets();
  const Data instance = Value("DimValInst");
  display.textMode = ItemOr(std::array{0, 1, 1}, instance.Int(2, -1), -1);
  if (display.textMode == 1) display.texts = {std::string(instance.Text(0)), std::string(instance.Text(1))};
  return CKV_DONE;
}

void DraftedDimension::HideExtensionLines(const DimensionSettings& settings, TPSExtensionLines& lines) const {
  using namespace dimension_type;
  const bool isAmericanCumulated = IsShownCumulated() && settings.IsAmerican();
  if (Type() == kAngle) {
    if (!IsHalf() && !isAmericanCumulated) return;
    const bool hidesSecond = !(IsHalf() && IsShownCumulated()) && IsOneOf(objects_.angleSector, 1, 3, 4, 6);
    (hidesSecond ? lines.second : lines.first).shown = 0;
  } else if (IsRadial(Type()) || CumulationCode() >= 1 || (CanBeHalf(Type()) && IsHalf()) ||
             (Type() == 0 && isAmericanCumulated)) {
    lines.first.shown = 0;
  }
}

CKv_ERROR DraftedDimension::ReadExtensionLines(const DimensionSettings& settings,
                                               TPSExtensionLines& lines) const {
  lines = {};
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  if (objects_.lines == nullptr) return CKV_NOTHING;
  const Data stored = Lines("ExtensionLine");
  if (stored.Ints() >= 8) {
    lines.color = stored.Color(0);
    if (stored.Int(5) == 1) ReadFunnel(Lines("Funnel"), lines);
    lines.first.visible = stored.Int(6);
    lines.second.visible = stored.Int(7);
  }
  if (stored.Reals() >= 7) {
    lines.thickness = stored.Real(0);
    lines.first.lengths = {stored.Real(5), stored.Real(3)};
    lines.second.lengths = {stored.Real(6), stored.Real(4)};
    lines.extraLength = stored.Real(7);
  }
  if (const Data math = WithReals(Lines("DimMath"), dim_math::kReals)) {
    lines.first.origin = PointAt(math, dim_math::kFirstStart);
    lines.second.origin = PointAt(math, dim_math::kSecondStart);
  }
  if (const Data math = WithInts(Lines("DimMath"), 2)) {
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
  if (Lines("DimLine").Int(14) == 0) return CKV_DONE;
  const Data stored = Lines("FShortLine");
  if (!stored) return CKV_ATTRIBUTE_MISSING;
  hasOne = true;
  if (stored.Ints() < 3) return CKV_NOTHING;
  line.firstCode = stored.Int(0);
  line.secondCode = stored.Int(1);
  line.thirdCode = stored.Int(2);
  if (stored.Reals() < 5) return CKV_NOTHING;
  line.firstReal = stored.Real(0);
  line.secondReal = stored.Real(1);
  line.thirdReal = stored.Real(2);
  line.fourthReal = stored.Real(3);
  line.fifthReal = stored.Real(4);
  return CKV_DONE;
}

CKv_ERROR DraftedDimension::ReadLines(const DimensionSettings& settings, TPSDimensionLines& lines) const {
  lines = {};
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  lines.angleSector = objects_.angleSector;
  lines.cumulationCode = CumulationCode();
  if (objects_.lines == nullptr) return CKV_NOTHING;
  if (const Data math = WithReals(Lines("DimMath"), dim_math::kReals)) {
    lines.firstEnd = PointAt(math, dim_math::kFirstEnd);
    lines.secondEnd = PointAt(math, dim_math::kSecondEnd);
    lines.centre = PointAt(math, dim_math::kCenter);
  }
  if (const Data stored = WithInts(Lines("DimLine"), 17)) {
    ReadLineStyle(stored, lines);
    PlaceText(*this, settings, lines);
  }
  return CKV_DONE;
}

}  // namespace norvlumo::tps
