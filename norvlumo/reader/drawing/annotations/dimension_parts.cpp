// The getters are a table: the block with the least count that it must hold, the index, the default.
#include "norvlumo/reader/drawing/annotations/dimension_parts.h"

#include "norvlumo/numerics/vector.h"
#include "norvlumo/reader/drawing/drawing_features.h"

using namespace norvlumo::drawing;
using norvlumo::numerics::kFullTurn;

namespace {

using Stored = CKvDrwDimPart::Stored;

struct DimensionBlock {
  const Object* DimensionObjects::*owner;
  const char* name;
  const char* dualName = name;
};
constexpr DimensionBlock kMath{&DimensionObjects::lines, "DimMath"};
constexpr DimensionBlock kLine{&DimensionObjects::lines, "DimLine"};
constexpr DimensionBlock kExtension{&DimensionObjects::lines, "ExtensionLine"};
constexpr DimensionBlock kFunnel{&DimensionObjects::lines, "Funnel"};
constexpr DimensionBlock kInstance{&DimensionObjects::value, "DimValInst"};
constexpr DimensionBlock kStyle{&DimensionObjects::value, "DimValStyle"};
constexpr DimensionBlock kComponent{&DimensionObjects::value, "DimValCompMain", "DimValCompDual"};
constexpr DimensionBlock kLimits{&DimensionObjects::value, "DimTolMain", "DimTolDual"};

// What a question is refused without.
enum Need { kNothing, kOwner, kBlock };

struct Entry {
  DimensionBlock block;
  std::int32_t leastCount;
  std::int32_t index;
  Need need = kNothing;
  std::int32_t byDefault = 0;  // of an integer
};

constexpr std::int32_t kLineInts = 18, kLineReals = 8;
constexpr Entry kDualMode{kStyle, value_style::kInts, value_style::kDualPlace, kOwner};
constexpr Entry kToleranceMode{kLimits, 4, 3};
constexpr Entry kTextMode{kInstance, 3, 2, kOwner};

Data DataOf(const Stored& stored, const DimensionBlock& block) {
  return {stored.early.*block.owner, stored.isDual ? block.dualName : block.name};
}

CKv_ERROR Require(const Stored& stored, const DimensionBlock& block, Need need) {
  const bool isThere =
      need == kNothing || (need == kOwner ? stored.early.*block.owner != nullptr : !!DataOf(stored, block));
  return DoneIf(isThere, CKV_OBJECT_MISSING);
}

// The entry, and with more outputs those after it.
template <typename... Values>
CKv_ERROR Read(const Stored& stored, const Entry& entry, Values&... values) {
  const Data data = DataOf(stored, entry.block);
  std::int32_t index = entry.index;
  const auto read = [&]<typename Value>(Value& value) {
    if constexpr (std::is_same_v<Value, double>) {
      value = data.Reals() >= entry.leastCount ? data.Real(index++) : 0;
    } else {
      value = data.Ints() >= entry.leastCount ? data.Int(index++) : entry.byDefault;
    }
  };
  (read(values), ...);
  return Require(stored, entry.block, entry.need);
}

std::int32_t IntOf(const Stored& stored, const Entry& entry) {
  std::int32_t value = 0;
  Read(stored, entry, value);
  return value;
}

DrwPoint PointOf(const Stored& stored, std::int32_t index) {
  DrwPoint point;
  Read(stored, {kMath, dim_math::kReals, index}, point[0], point[1]);
  return point;
}

bool HasTextMode(const Stored& stored) { return IsOneOf(IntOf(stored, kTextMode), 1, 2); }

// Such as "M3", which stands for the main value and its diameter's sign. Empty where a mode names the text.
std::string_view ThreadText(const Stored& stored) {
  return stored.isDual || HasTextMode(stored) ? "" : TextOrEmpty(TextAt(stored.feature, "StringValue"));
}

CKv_ERROR ReadTexts(const Stored& stored, const Entry& entry, std::int32_t count,
                    std::vector<std::string>& texts) {
  texts.clear();
  const Data data = DataOf(stored, entry.block);
  return Guarded([&] {
    for (std::int32_t i = 0; i < count && data.Texts() >= entry.leastCount; ++i)
      texts.emplace_back(data.Text(entry.index + i));
    return Require(stored, entry.block, entry.need);
  });
}

// Null for one that the dimension does not have.
template <typename Part>
CKv_ERROR MakePartIf(bool exists, const Stored& stored, const DimensionBlock& block,
                     std::unique_ptr<Part>& part) {
  part.reset();
  const CKv_ERROR status = Require(stored, block, kOwner);
  return exists && status == CKV_DONE ? stored.MakePart(part) : status;
}

}  // namespace

CKv_ERROR CKvDrwDimFormat::GetFormatInt4(std::int32_t& value) const {
  return Read(stored_, {kComponent, value_component::kInts, value_component::kSmallestPart, kNothing, -1},
              value);
}
CKv_ERROR CKvDrwDimFormat::GetFormatInt2(std::int32_t& value) const {
  return Read(stored_, {kComponent, value_component::kInts, 2, kNothing, -1}, value);
}
CKv_ERROR CKvDrwDimFormat::GetFormatInt3(std::int32_t& value) const {
  return Read(
      stored_,
      {kComponent, value_component::kInts, value_component::kUnit, kNothing, KvNumberFormat::kMillimetres},
      value);
}
CKv_ERROR CKvDrwDimFormat::GetFormatDouble0(double& value) const {
  return Read(stored_, {kComponent, value_component::kReals, value_component::kStep}, value);
}

CKv_ERROR CKvDrwDimTolerance::GetToleranceMode(std::int32_t& mode) const {
  return Read(stored_, kToleranceMode, mode);
}
CKv_ERROR CKvDrwDimTolerance::GetFirstValue(double& value) const {
  return Read(stored_, {kLimits, 2, 0}, value);
}
CKv_ERROR CKvDrwDimTolerance::GetSecondValue(double& value) const {
  return Read(stored_, {kLimits, 2, 1}, value);
}

CKv_ERROR CKvDrwDimComponent::GetTextMode(std::int32_t& mode) const { return Read(stored_, kTextMode, mode); }
CKv_ERROR CKvDrwDimDualComponent::GetDualMode(std::int32_t& mode) const {
  return Read(stored_, kDualMode, mode);
}
CKv_ERROR CKvDrwDimensionValue::GetValue(double& value) const {
  return Read(stored_, {kMath, dim_math::kReals, dim_math::kValue, kOwner}, value);
}
CKv_ERROR CKvDrwDimensionValue::GetStyleInt4(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kOrientation, kOwner}, value);
}
CKv_ERROR CKvDrwDimensionValue::GetStyleInt5(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kOrientationReference, kOwner}, value);
}
CKv_ERROR CKvDrwDimensionValue::GetInstValues(double& first, double& second) const {
  return Read(stored_, {kInstance, 3, 1, kOwner}, first, second);
}

CKv_ERROR CKvDrwDimensionLine::GetLineDouble6(double& value) const {
  return Read(stored_, {kLine, kLineReals, dim_line::kLeaderAngle}, value);
}
CKv_ERROR CKvDrwDimensionLine::GetLineInt9(std::int32_t& value) const {
  return Read(stored_, {kLine, kLineInts, 9, kNothing, 1}, value);
}
CKv_ERROR CKvDrwDimensionLine::GetLineInt10(std::int32_t& value) const {
  return Read(stored_, {kLine, kLineInts, dim_line::kPlacement}, value);
}
CKv_ERROR CKvDrwDimensionLine::GetLineInts11And12(std::int32_t& first, std::int32_t& second) const {
  return Read(stored_, {kLine, kLineInts, dim_line::kOrientation}, first, second);
}
CKv_ERROR CKvDrwDimensionLine::GetLineInt13(std::int32_t& value) const {
  return Read(stored_, {kLine, kLineInts, dim_line::kSymbolSides}, value);
}
CKv_ERROR CKvDrwDimensionLine::GetLineInt15(std::int32_t& value) const {
  return Read(stored_, {kLine, kLineInts, dim_line::kMode}, value);
}

CKv_ERROR CKvDrwDimExtLine::GetInts6And7(std::int32_t& first, std::int32_t& second) const {
  const CKv_ERROR status =
      Read(stored_, {kExtension, extension_line::kInts, extension_line::kFirstVisible}, first, second);
  if (IntOf(stored_, {kMath, dim_math::kInts, 0}) == dim_math::kNotNeeded) first = 0;
  if (IntOf(stored_, {kMath, dim_math::kInts, 1}) == dim_math::kNotNeeded) second = 0;
  return status;
}
CKv_ERROR CKvDrwDimExtLine::GetDoubles3And4(double& first, double& second) const {
  return Read(stored_, {kExtension, 8, 3}, first, second);
}
CKv_ERROR CKvDrwDimExtLine::GetDoubles5And6(double& first, double& second) const {
  return Read(stored_, {kExtension, 8, 5}, first, second);
}
CKv_ERROR CKvDrwDimExtLine::GetDouble7(double& value) const {
  return Read(stored_, {kExtension, 8, 7}, value);
}

CKv_ERROR CKvDrwDimFunnel::GetFunnelInt1(std::int32_t& value) const {
  return Read(stored_, {kFunnel, 2, 1}, value);
}
CKv_ERROR CKvDrwDimFunnel::GetFunnelDouble0(double& value) const {
  return Read(stored_, {kFunnel, 3, 0}, value);
}
CKv_ERROR CKvDrwDimFunnel::GetFunnelDouble1(double& value) const {
  return Read(stored_, {kFunnel, 3, 1}, value);
}
CKv_ERROR CKvDrwDimFunnel::GetFunnelDouble2(double& value) const {
  return Read(stored_, {kFunnel, 3, 2}, value);
}

CKv_ERROR CKvDrwDimDressUp::GetStyleInt2(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kMainStrike}, value);
}
CKv_ERROR CKvDrwDimDressUp::GetStyleInt3(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kDualStrike}, value);
}
CKv_ERROR CKvDrwDimDressUp::GetStyleInt6(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kFrame}, value);
}
CKv_ERROR CKvDrwDimDressUp::GetStyleInt7(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kFramedPart}, value);
}
CKv_ERROR CKvDrwDimDressUp::GetStyleInt8(std::int32_t& value) const {
  return Read(stored_, {kStyle, value_style::kInts, value_style::kFramedValue}, value);
}

CKv_ERROR CKvDrwDimText::GetTexts5And6(std::vector<std::string>& texts) const {
  const CKv_ERROR status = ReadTexts(stored_, {kComponent, value_component::kTexts, 5, kBlock}, 2, texts);
  if (!texts.empty() && texts[0] == "<DIAMETER>" && !ThreadText(stored_).empty()) texts[0].clear();
  return status;
}

CKv_ERROR CKvDrwDimText::GetTexts1To4(std::vector<std::string>& texts) const {
  return ReadTexts(stored_, {kComponent, value_component::kTexts, 1, kBlock}, 4, texts);
}

CKv_ERROR CKvDrwDimText::GetTextStyle(DrwTextStyle& style) const {
  const Data component = DataOf(stored_, kComponent);
  return Guarded([&] {
    style = LettersOfValue(component, component ? DataOf(stored_, kStyle) : component);
    return component ? CKV_DONE : CKV_OBJECT_MISSING;
  });
}

CKv_ERROR CKvDrwDimTolerance::GetToleranceTexts(std::vector<std::string>& texts) const {
  return ReadTexts(stored_, {kLimits, 1, 0}, 2, texts);
}

CKv_ERROR CKvDrwDimTolerance::GetFormat(std::unique_ptr<CKvDrwDimFormat>& format) const {
  return stored_.MakePart(format);
}

CKv_ERROR CKvDrwDimComponent::GetValueText(std::string& text) const {
  text.clear();
  if (const CKv_ERROR status = Require(stored_, kInstance, kOwner); status != CKV_DONE) return status;
  const std::string_view shown =
      HasTextMode(stored_) ? DataOf(stored_, kInstance).Text(stored_.isDual ? 1 : 0) : ThreadText(stored_);
  return shown.empty() ? DoneIf(!stored_.isDual) : CopyText(shown, text);
}

CKv_ERROR CKvDrwDimComponent::HasTolerance(bool& hasTolerance) const {
  hasTolerance = IntOf(stored_, kToleranceMode) > 0;
  return Require(stored_, kLimits, kOwner);
}

CKv_ERROR CKvDrwDimComponent::GetTolerance(std::unique_ptr<CKvDrwDimTolerance>& tolerance) const {
  return MakePartIf(IntOf(stored_, kToleranceMode) > 0, stored_, kLimits, tolerance);
}

CKv_ERROR CKvDrwDimComponent::GetText(std::unique_ptr<CKvDrwDimText>& text) const {
  return MakePartIf(true, stored_, kComponent, text);
}

CKv_ERROR CKvDrwDimComponent::GetFormat(std::unique_ptr<CKvDrwDimFormat>& format) const {
  return stored_.MakePart(format);
}

CKv_ERROR CKvDrwDimensionValue::HasDualValue(bool& hasDual) const {
  hasDual = IntOf(stored_, kDualMode) > 0;
  return Require(stored_, kStyle, kOwner);
}

CKv_ERROR CKvDrwDimensionValue::GetDualComponent(std::unique_ptr<CKvDrwDimDualComponent>& dual) const {
  return MakePartIf(IntOf(stored_, kDualMode) > 0, stored_, kStyle, dual);
}

CKv_ERROR CKvDrwDimensionValue::GetAngle(double& angle) const {
  angle = RealAt(stored_.feature, "AnnAngle");
  return DoneIf(Has(stored_.feature, "AnnAngle"));
}

// The arc runs counter-clockwise from the first end to the second. Where they meet, it is none, not a turn.
CKv_ERROR CKvDrwDimensionValue::GetPosition(DrwPoint& position) const {
  constexpr double kSameAngle = 1e-9;
  const DrwPoint first = PointOf(stored_, dim_math::kFirstEnd),
                 second = PointOf(stored_, dim_math::kSecondEnd);
  const DrwPoint center = PointOf(stored_, dim_math::kCenter);
  const auto directionTo = [&](const DrwPoint& end) {
    return std::atan2(end[1] - center[1], end[0] - center[0]);
  };
  const double start = directionTo(first), radius = std::hypot(first[0] - center[0], first[1] - center[1]);
  double sweep = std::remainder(directionTo(second) - start, kFullTurn);
  if (sweep < -kSameAngle) sweep += kFullTurn;
  const double direction = start + sweep / 2;
  position = {center[0] + radius * std::cos(direction), center[1] + radius * std::sin(direction)};
  return Require(stored_, kMath, kOwner);
}

CKv_ERROR CKvDrwDimensionLine::GetEndPoints(Segment& ends) const {
  ends = {PointOf(stored_, dim_math::kFirstEnd), PointOf(stored_, dim_math::kSecondEnd)};
  return Require(stored_, kMath, kOwner);
}

CKv_ERROR CKvDrwDimensionLine::GetCenter(DrwPoint& center) const {
  center = PointOf(stored_, dim_math::kCenter);
  return Require(stored_, kMath, kOwner);
}

CKv_ERROR CKvDrwDimensionLine::GetLineColor(KvRgb& color, double& value) const {
  const Data line = DataOf(stored_, kLine);
  color = line.Reals() >= kLineReals ? line.Color(dim_line::kColor) : KvRgb{};
  return Read(stored_, {kLine, kLineReals, dim_line::kThickness, kBlock}, value);
}

CKv_ERROR CKvDrwDimensionLine::GetEndColors(KvRgb& firstColor, double& first, KvRgb& secondColor,
                                            double& second) const {
  firstColor = ColorOfInteger(IntOf(stored_, {kLine, 4, dim_line::kFirstColor}));
  secondColor = ColorOfInteger(IntOf(stored_, {kLine, 4, dim_line::kSecondColor}));
  return Read(stored_, {kLine, 2, dim_line::kFirstThickness}, first, second);
}

CKv_ERROR CKvDrwDimensionLine::GetEndInts(std::int32_t& first, std::int32_t& second) const {
  first = IntOf(stored_, {kLine, 3, dim_line::kFirstSymbol, kNothing, 1});
  return Read(stored_, {kLine, 3, dim_line::kSecondSymbol, kBlock}, second);
}

CKv_ERROR CKvDrwDimFunnel::GetFunnelFlag(bool& flag) const {
  flag = IntOf(stored_, {kFunnel, 1, 0}) == 1;
  return CKV_DONE;
}

CKv_ERROR CKvDrwDimExtLine::GetLines(Segment& first, Segment& second) const {
  first = second = {};
  if (!dimension_type::HasExtensionLines(stored_.early.type)) return CKV_NOTHING;
  first = {PointOf(stored_, dim_math::kFirstStart), PointOf(stored_, dim_math::kFirstEnd)};
  second = {PointOf(stored_, dim_math::kSecondStart), PointOf(stored_, dim_math::kSecondEnd)};
  return CKV_DONE;
}

CKv_ERROR CKvDrwDimExtLine::GetLineColor(KvRgb& color, double& value) const {
  color = DataOf(stored_, kExtension).Color(extension_line::kColor);
  return Read(stored_, {kExtension, 1, 0}, value);
}

CKv_ERROR CKvDrwDimExtLine::HasFunnel(bool& hasFunnel) const {
  hasFunnel = IntOf(stored_, {kExtension, 6, extension_line::kHasFunnel}) == 1;
  return CKV_DONE;
}

CKv_ERROR CKvDrwDimExtLine::GetFunnel(std::unique_ptr<CKvDrwDimFunnel>& funnel) const {
  bool hasFunnel = false;
  HasFunnel(hasFunnel);
  return MakePartIf(hasFunnel, stored_, kFunnel, funnel);
}

CKv_ERROR CKvDrwDimDressUp::GetDisplayModeTextBox(std::int32_t& mode) const {
  mode = IntAt(stored_.feature, "DisplayModeTextBox", 0, 1);
  return CKV_DONE;
}
