#include "dimension_layout.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numbers>
#include <string_view>
#include <utility>

namespace {

constexpr double kPi = std::numbers::pi;

using Points = std::vector<DrwPoint>;

struct Unit {
  // How large the parts are that GetFormatInt4 numbers, in this unit.
  using Parts = std::array<double, 3>;
  static constexpr Parts kWhole{1, 1, 1}, kInchAndFoot{1, 12, 12}, kAngular{1 / 3600.0, 1 / 60.0, 1};

  std::int32_t code;  // of KvNumberFormat
  double size = 1;    // in millimetres or radians
  const char* sign = "";
  Parts parts = kWhole;
  bool keepsZeros = false;  // at the end of a number
  char point = '.';
};

// Feet are written as inches, minutes and seconds as decimals of degrees.
Unit UnitOf(std::int32_t code) {
  using namespace KvNumberFormat;
  constexpr double kInch = 25.4, kDegree = kPi / 180;
  constexpr Unit kUnits[] = {{kMillimetres},
                             {.code = kMillimetresWithComma, .point = ','},
                             {kInches, kInch, "", Unit::kWhole, true},
                             {kFeetAndInches, kInch, "\"", Unit::kInchAndFoot},
                             {kAnsiMillimetres, 1, "", Unit::kWhole, true},
                             {kDegrees, kDegree, "°", Unit::kAngular},
                             {kDegreesWithComma, kDegree, "°", Unit::kAngular, false, ','},
                             {kAnsiDegrees, kDegree, "°", Unit::kAngular, true},
                             {kRadians},
                             {kLengthInMillimetres},
                             {kLengthInInches, kInch, "\""},
                             {kDecimalDegrees, kDegree, "°"},
                             {kDegreesMinutesSeconds, kDegree, "°", Unit::kAngular},
                             {kFeetInches, kInch, "\"", Unit::kInchAndFoot},
                             {kMicrons, 0.001},
                             {kPlainMillimetres},
                             {kCentimetres, 10},
                             {kMetres, 1000},
                             {kKilometres, 1e6},
                             {kPlainInches, kInch},
                             {kPlainFeetAndInches, kInch, "\"", Unit::kInchAndFoot},
                             {kGrades, kPi / 200}};
  const Unit* known = std::ranges::find(kUnits, code, &Unit::code);
  return known != std::end(kUnits) ? *known : Unit{.code = code, .sign = "?"};
}

// With a point, whatever the locale of the host.
std::string Digits(double number) {
  char digits[40];
  return {digits, std::to_chars(digits, std::end(digits), number, std::chars_format::general, 9).ptr};
}

std::string InUnit(std::string digits, const Unit& unit) {
  std::ranges::replace(digits, '.', unit.point);
  return digits + unit.sign;
}

std::size_t DecimalsOf(const std::string& digits) {
  const std::size_t point = digits.find('.');
  return point == std::string::npos ? 0 : digits.size() - point - 1;
}

// Rounded as its format tells.
std::string NumberOf(double measured, const Unit& unit, const CKvDrwDimFormat& format) {
  double step = 0;
  std::int32_t smallestPart = 0;
  format.GetFormatDouble0(step);
  format.GetFormatInt4(smallestPart);
  const double stepInUnit = step * unit.parts[std::clamp(smallestPart, 1, 3) - 1];
  double number = measured / unit.size;
  constexpr double kRoundingError = 1e-6;  // V5 rounds halves up, even those it measures a little short
  if (stepInUnit > 0) number = std::floor(number / stepInUnit + 0.5 + kRoundingError) * stepInUnit;

  std::string digits = Digits(number);
  const std::size_t decimals = DecimalsOf(digits), decimalsOfStep = DecimalsOf(Digits(step));
  if (unit.keepsZeros && decimals < decimalsOfStep)
    digits.append(decimals == 0 ? "." : "").append(decimalsOfStep - decimals, '0');
  return InUnit(std::move(digits), unit);
}

// Such as " H7/g6", " ±0.1" or " +0.2 -0.1". GetToleranceMode tells which formats show texts.
std::string ToleranceOf(const CKvDrwDimTolerance& tolerance, std::int32_t mode, const Unit& unit) {
  const bool showsBoth = mode == 21 || mode == 22;
  std::string shown;
  if (showsBoth || (mode >= 7 && mode <= 9) || (mode >= 13 && mode <= 20)) {
    std::vector<std::string> texts;
    tolerance.GetToleranceTexts(texts);
    for (const std::string& text : texts)
      if (!text.empty()) shown += (shown.empty() ? " " : "/") + text;
    if (!showsBoth) return shown;
  }

  double lower = 0, upper = 0;
  tolerance.GetFirstValue(lower);
  tolerance.GetSecondValue(upper);
  const auto add = [&](const char* sign, double limit) {
    if (limit != 0) shown += sign + InUnit(Digits(limit / unit.size), unit);
  };
  if (lower == -upper) {
    add(" ±", upper);
  } else {
    for (const double limit : {upper, lower}) add(limit > 0 ? " +" : " ", limit);
  }
  return shown;
}

// Of the letters of a tolerance in this format, to those of the value.
double SizeOfTolerance(std::int32_t mode) {
  switch (mode) {
    case 1:
    case 3:
    case 4:
    case 9:
      return 0.7;
    case 10:
    case 14:
      return 0.715;
    case 17:
    case 18:
      return 0.5;
    case 19:
    case 20:
      return 0.75;
    default:
      return 1;
  }
}

// Of a text in V5's usual font.
double WidthOf(std::string_view text, double height) {
  const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
  return 0.875 * height * static_cast<double>(std::ranges::count_if(text, beginsCharacter));
}

double Distance(const DrwPoint& a, const DrwPoint& b) { return std::hypot(b[0] - a[0], b[1] - a[1]); }

double DirectionOf(const DrwPoint& from, const DrwPoint& to) {
  return std::atan2(to[1] - from[1], to[0] - from[0]);
}

// A straight line or an arc. A place on it is its distance from the first end; both go on beyond their ends.
struct DimensionLine {
  DrwPoint start;
  double length;
  double directionAtStart;  // of the way to the second end
  double curvature = 0;     // to the left

  double DirectionAt(double place) const { return directionAtStart + curvature * place; }
  DrwPoint At(double place) const {
    const double halfTurn = curvature * place / 2, direction = directionAtStart + halfTurn;
    const double chord = halfTurn == 0 ? place : place * std::sin(halfTurn) / halfTurn;
    return {start[0] + chord * std::cos(direction), start[1] + chord * std::sin(direction)};
  }
  Points Between(double from, double to) const {
    const int pieces = curvature == 0 ? 1 : 72;
    Points points;
    for (int i = 0; i <= pieces; ++i) points.push_back(At(from + (to - from) * i / pieces));
    return points;
  }
};

DimensionLine StraightLine(const DrwPoint& start, const DrwPoint& end) {
  return {start, Distance(start, end), DirectionOf(start, end)};
}

// About the centre, on the side where the angle has its size.
DimensionLine Arc(const DrwPoint& start, const DrwPoint& end, const DrwPoint& center, double angle) {
  const double radius = Distance(center, start);
  if (radius == 0) return StraightLine(start, end);
  double sweep = std::remainder(DirectionOf(center, end) - DirectionOf(center, start), 2 * kPi);
  constexpr double kSameAngle = 1e-9;
  if (sweep < kSameAngle - kPi) sweep = kPi;  // half a turn runs counter-clockwise
  if (angle > kPi + kSameAngle) sweep -= std::copysign(2 * kPi, sweep);
  const double left = std::copysign(1, sweep);
  return {start, radius * std::abs(sweep), DirectionOf(center, start) + left * kPi / 2, left / radius};
}

std::optional<DimensionLine> LineOf(const CKvDrwDimension& dimension, const CKvDrwDimensionValue& value,
                                    const DrwViewTransform& toPaper) {
  std::unique_ptr<CKvDrwDimensionLine> line;
  CKvDrwDimPart::Segment ends;
  dimension.GetDimensionLine(line);
  if (!line || line->GetEndPoints(ends) != CKV_DONE) return std::nullopt;
  const DrwPoint start = toPaper.MapPoint(ends[0]), end = toPaper.MapPoint(ends[1]);

  std::int32_t type = -1;
  dimension.GetInstanceCode(type);
  if (type != KvDimensionType::kAngle) return StraightLine(start, end);
  DrwPoint center;
  double angle = 0;
  line->GetCenter(center);
  value.GetValue(angle);
  return Arc(start, end, toPaper.MapPoint(center), angle);
}

// From a gap at the geometry to beyond the dimension line.
std::vector<Points> ExtensionLinesOf(const CKvDrwDimension& dimension, const DrwViewTransform& toPaper) {
  std::unique_ptr<CKvDrwDimExtLine> lines;
  std::array<CKvDrwDimPart::Segment, 2> segments;
  dimension.GetExtensionLine(lines);
  if (!lines || lines->GetLines(segments[0], segments[1]) != CKV_DONE) return {};
  std::array<std::int32_t, 2> isShown{};
  std::array<double, 2> gaps{}, excesses{};
  lines->GetInts6And7(isShown[0], isShown[1]);
  lines->GetDoubles3And4(gaps[0], gaps[1]);
  lines->GetDoubles5And6(excesses[0], excesses[1]);
  std::vector<Points> shown;
  for (std::size_t i = 0; i < segments.size(); ++i) {
    const auto& [geometry, end] = segments[i];
    const DimensionLine line = StraightLine(toPaper.MapPoint(geometry), toPaper.MapPoint(end));
    if (isShown[i] == 1 && line.length > gaps[i])
      shown.push_back(line.Between(gaps[i], line.length + excesses[i]));
  }
  return shown;
}

// How a value is turned: level, or along or across its line.
struct Orientation {
  bool isLevel, isAcross;

  // It is read from below or from the right.
  double DegreesOn(double direction) const {
    if (isLevel) return 0;
    const double degrees = std::remainder((direction + (isAcross ? kPi / 2 : 0)) * 180 / kPi, 180);
    return degrees < -89.9 ? degrees + 180 : degrees;
  }
};

Orientation OrientationOf(const CKvDrwDimensionValue& value) {
  constexpr std::int32_t kDimensionLine = 2, kAcross = 1;
  std::int32_t orientation = 0, reference = 0;
  value.GetStyleInt4(orientation);
  value.GetStyleInt5(reference);
  const bool isLevel = reference != kDimensionLine;
  return {isLevel, !isLevel && orientation == kAcross};
}

// How far something reaches from the place of a value: `from` is negative where it begins before that.
struct Reach {
  double from, to;
};

// What a text takes of a line on which it is turned by an angle.
Reach OnLine(const Reach& text, double height, double angle) {
  const double along = std::cos(angle), across = std::abs(std::sin(angle)) * height / 2;
  return {std::min(text.from * along, text.to * along) - across,
          std::max(text.from * along, text.to * along) + across};
}

// What a box leaves of a line. The box lies where the transform puts the paper.
std::vector<Points> Outside(const DrwBox& box, const DrwViewTransform& toBox, const Points& line) {
  std::vector<Points> pieces{{line[0]}};
  for (std::size_t i = 1; i < line.size(); ++i) {
    const DrwPoint &start = line[i - 1], &end = line[i];
    const DrwPoint from = toBox.MapPoint(start), to = toBox.MapPoint(end);
    double enters = 0, leaves = 1;  // as parts of the way from the start to the end
    for (const auto& [first, last, low, high] :
         {std::array{from[0], to[0], box.xMin, box.xMax}, std::array{from[1], to[1], box.yMin, box.yMax}}) {
      const double way = last - first;
      if (way == 0) {
        if (first < low || first > high) leaves = 0;
        continue;
      }
      enters = std::max(enters, std::min((low - first) / way, (high - first) / way));
      leaves = std::min(leaves, std::max((low - first) / way, (high - first) / way));
    }
    if (enters < leaves) {
      const auto at = [&](double part) {
        return DrwPoint{start[0] + part * (end[0] - start[0]), start[1] + part * (end[1] - start[1])};
      };
      if (enters > 0) pieces.back().push_back(at(enters));
      pieces.push_back({at(leaves)});
      if (leaves == 1) continue;
    }
    pieces.back().push_back(end);
  }
  std::erase_if(pieces, [](const Points& piece) { return piece.size() < 2; });
  return pieces;
}

}  // namespace

DimensionText TextOf(const CKvDrwDimensionValue& value) {
  DimensionText text;
  std::unique_ptr<CKvDrwDimFormat> format;
  if (value.GetFormat(format) != CKV_DONE) return text;
  std::int32_t code = 0;
  format->GetFormatInt3(code);
  const Unit unit = UnitOf(code);
  double measured = 0;
  value.GetValue(measured);
  value.GetValueText(text.value);
  if (text.value.empty()) text.value = NumberOf(measured, unit, *format);

  std::unique_ptr<CKvDrwDimText> texts;
  if (value.GetText(texts) == CKV_DONE && texts) {
    std::vector<std::string> around, symbols;
    texts->GetTexts1To4(around);
    texts->GetTexts5And6(symbols);
    if (!around.empty()) text.before = around[0], text.behind = around[1];
    if (!symbols.empty()) text.value.insert(0, symbols[0] == "<DIAMETER>" ? "Ø" : symbols[0]);
  }

  std::unique_ptr<CKvDrwDimTolerance> tolerance;
  if (value.GetTolerance(tolerance) == CKV_DONE && tolerance) {
    std::int32_t mode = 0;
    tolerance->GetToleranceMode(mode);
    text.tolerance = ToleranceOf(*tolerance, mode, unit);
    text.toleranceSize = SizeOfTolerance(mode);
  }
  return text;
}

double PlaceOf(const ValueOnLine& value) {
  using namespace KvDimensionType;
  constexpr double kLeastRoom = 3, kBeyondEnd = 5;
  constexpr double kRoundingError = 1e-6;  // which V5 stores for some values that nobody moved
  const auto& [type, moved, viewScale, lineLength, extent] = value;
  const bool isMoved = std::abs(moved) > kRoundingError;
  const bool isRadius = type == kRadius || type == kOtherRadius;
  const double middle = lineLength / 2;
  if (isRadius && isMoved) return lineLength + std::abs(moved + extent / 2);

  const double onwards = type == kLength || type == kDiameter ? -1 : 1;
  if (isMoved) return middle + onwards * moved * viewScale;
  const bool hasRoom = lineLength - extent >= kLeastRoom;
  if (isRadius || type == kAngle || hasRoom) return middle;
  return middle - onwards * (middle + kBeyondEnd + extent / 2);
}

std::optional<DimensionLayout> LayOut(const CKvDrwDimension& dimension, const DrwViewTransform& toPaper) {
  std::unique_ptr<CKvDrwDimensionValue> value;
  dimension.GetDimensionValue(value);
  const auto line = value ? LineOf(dimension, *value, toPaper) : std::nullopt;
  if (!line) return std::nullopt;

  DrwTextStyle style;
  std::unique_ptr<CKvDrwDimText> texts;
  if (value->GetText(texts) == CKV_DONE && texts) texts->GetTextStyle(style);
  const double height = style.height;
  const DimensionText text = TextOf(*value);
  const double toleranceHeight = height * text.toleranceSize;
  const double halfValue = (WidthOf(text.value, height) + WidthOf(text.tolerance, toleranceHeight)) / 2;
  const Reach ofValue{-halfValue, halfValue};
  const Reach ofText{-halfValue - WidthOf(text.before, height), halfValue + WidthOf(text.behind, height)};
  const Orientation orientation = OrientationOf(*value);
  const auto onLine = [&](const Reach& reach, double place) {
    const double direction = line->DirectionAt(place);
    return OnLine(reach, height, orientation.DegreesOn(direction) * kPi / 180 - direction);
  };

  std::int32_t type = -1;
  double moved = 0, lift = 0;
  dimension.GetInstanceCode(type);
  value->GetInstValues(moved, lift);
  const Reach inMiddle = onLine(ofValue, line->length / 2);
  const double place = PlaceOf({.type = type,
                                .moved = moved,
                                .viewScale = toPaper.MapLength(1),
                                .lineLength = line->length,
                                .extent = inMiddle.to - inMiddle.from});

  DimensionLayout layout{.lines = ExtensionLinesOf(dimension, toPaper),
                         .place = line->At(place),
                         .degrees = orientation.DegreesOn(line->DirectionAt(place)),
                         .texts = {},
                         .baselineBelow = lift == 0 || orientation.isAcross ? height / 2 : -lift};
  double end = ofText.from;
  for (const auto& [characters, size] : {std::pair{text.before + text.value, height},
                                         {text.tolerance, toleranceHeight},
                                         {text.behind, height}}) {
    const double width = WidthOf(characters, size);
    if (width > 0) layout.texts.push_back({characters, size, end + width / 2});
    end += width;
  }

  // V5 draws the line on to the far side of what stands beyond its end.
  const Reach covered = onLine(ofText, place);
  const Points whole =
      line->Between(std::min(0.0, place + covered.from), std::max(line->length, place + covered.to));
  constexpr double kGap = 0.5;
  const DrwBox box{.xMin = ofText.from - kGap,
                   .xMax = ofText.to + kGap,
                   .yMin = -layout.baselineBelow - kGap,
                   .yMax = -layout.baselineBelow + height + kGap};
  const auto toText = DrwViewTransform::Placing(layout.place, -layout.degrees * kPi / 180, 1, {0, 0});
  for (Points& piece : Outside(box, toText, whole)) layout.lines.push_back(std::move(piece));
  return layout;
}
