#include "norvlumo/reader/geometry/curves/helices.h"

#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/geometry/curves/laws.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// The values of a helix by pitch.
enum PitchValue : std::size_t { kPitch, kPitchStart, kPitchEnd, kRadiusPerTurn };
// The children of a spiral.
constexpr std::int32_t kSpiralRadii = 0;
constexpr std::int32_t kSpiralAngles = 2;

template <typename Data>
const Data* DataOfChild(const CKvEntity& entity, std::int32_t position) {
  return GetEntityData<Data>(GetEntityChildIdAt(entity.Table(), entity.GetId(), position), entity.Table());
}

// Of a record with children, whose values scale the coordinates of the model.
Frame ScaledWindingFrame(const SpiralData& data) {
  const auto scaled = [&](const Vec3& a) {
    return Vec3{data.values[0] * a.x, data.values[1] * a.y, data.values[2] * a.z};
  };
  const Vec3 axis = ToVec3(data.axis), first = ToVec3(data.reference);
  return {scaled(first), scaled(data.sense * CrossProduct(axis, first)), scaled(axis), ToVec3(data.origin)};
}

double MapLinearly(double x, const ParameterRange& from, const ParameterRange& to, bool isIncrement) {
  const double scale = (to.end - to.start) / (from.end - from.start);
  return isIncrement ? x * scale : (x - from.start) * scale + to.start;
}

}  // namespace

bool norvlumo::IsSpiralRecord(std::int32_t entity, const V5ContainerStruct& table) {
  const auto isLinearLaw = [&](std::int32_t position) {
    return GetEntityTypeCode(GetEntityChildIdAt(table, entity, position), table) == record_type::kLinearLaw;
  };
  return GetEntityTypeCode(entity, table) == record_type::kSpiral && isLinearLaw(kSpiralRadii) &&
         isLinearLaw(kSpiralAngles);
}

CKvSpiral::CKvSpiral(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : WithRecord(id, context, owner),
      radii_(DataOfChild<LinearLawData>(*this, kSpiralRadii)),
      angles_(DataOfChild<LinearLawData>(*this, kSpiralAngles)) {}

ParameterRange CKvSpiral::GetBounds() const {
  return angles_ ? ParameterRange{angles_->startValue, angles_->endValue} : kMissingRange;
}

double CKvSpiral::ToNaturalParameter(double t, bool isIncrement) const {
  return data_ && angles_ ? MapLinearly(t, GetBounds(), data_->range, isIncrement) : 0;
}

double CKvSpiral::FromNaturalParameter(double natural, bool isIncrement) const {
  return data_ && angles_ ? MapLinearly(natural, data_->range, GetBounds(), isIncrement) : 0;
}

EvalStatus CKvSpiral::Evaluate(double t, CurveSide, EvalMode, PointDerivatives& out) const {
  if (!data_ || !radii_ || !angles_) return kEvalFailed;
  const ParameterRange radii{radii_->startValue, radii_->endValue};
  const int order = out.Order();
  out = CylindricalDerivatives(LinearDerivatives(MapLinearly(t, GetBounds(), radii, false),
                                                 MapLinearly(1, GetBounds(), radii, true), order),
                               LinearDerivatives(t, 1, order), Derivatives<double>(order));
  TransformPointDerivatives(ScaledWindingFrame(*data_), out);
  return kEvalDone;
}

CKvHelix::CKvHelix(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : WithRecord(id, context, owner), isByPitch_(GetEntityChildren(id, Table()).empty()) {
  if (!data_) return;
  if (isByPitch_) {
    SetUpByPitch();
    return;
  }
  frame_ = ScaledWindingFrame(*data_);
  for (const Quantity quantity : {kRadius, kHeight, kAngle}) {
    const auto* child = DataOfChild<FunctionLawData>(*this, static_cast<std::int32_t>(quantity));
    laws_[quantity] = child ? &child->law : nullptr;
  }
}

void CKvHelix::SetUpByPitch() {
  const Vec3 axis = ToVec3(data_->axis), start = ToVec3(data_->reference);
  const Vec3 foot = ProjectPointOnLine(start, ToVec3(data_->origin), axis);
  const Vec3 first = NormalizeVector(start - foot);
  frame_ = {first, data_->sense * CrossProduct(axis, first), axis, foot};
  const double radius = PointDistance(start, foot);
  const double turnLength = kFullTurn * radius;
  lawsOfPitch_[kRadius] = {LawKind::kLinear, {radius, data_->values[kRadiusPerTurn] / turnLength}, {}};
  lawsOfPitch_[kHeight] = {LawKind::kLinear, {0, data_->values[kPitch] / turnLength}, {}};
  lawsOfPitch_[kAngle] = {LawKind::kLinear, {0, 1 / radius}, {}};
  laws_ = {&lawsOfPitch_[kRadius], &lawsOfPitch_[kHeight], &lawsOfPitch_[kAngle]};
}

bool CKvHelix::GetCenterAndAxis(double* center, double* axis) const {
  if (!data_) return false;
  Store(ToVec3(data_->origin), center);
  Store(ToVec3(data_->axis), axis);
  return true;
}

bool CKvHelix::GetStartPoint(double* point) const {
  if (isByPitch_) return CopyField(&SpiralData::reference, point);
  return GetStartParameter() != kMissingReal && Eval(GetStartParameter(), point) == kEvalDone;
}

double CKvHelix::GetTurnCount() const {
  const double angle = GetEndAngle();
  return angle == kMissingReal ? angle : angle / kFullTurn;
}

double CKvHelix::GetTaperAngle() const {
  if (!data_) return kMissingReal;
  const auto growth = [&](Quantity quantity) {
    const double first = Value(quantity, GetStartParameter()), last = Value(quantity, GetEndParameter());
    return first == kMissingReal || last == kMissingReal ? kMissingReal : last - first;
  };
  const double widening = isByPitch_ ? data_->values[kRadiusPerTurn] : growth(kRadius);
  const double rise = isByPitch_ ? data_->values[kPitch] : growth(kHeight);
  if (widening == kMissingReal || rise == kMissingReal) return kMissingReal;
  return widening == 0 ? 0 : std::atan(widening / rise);
}

double CKvHelix::Pitch(double t) const {
  if (data_ && isByPitch_) return data_->values[kPitch];
  double height = 0, rise = 0, angle = 0, speed = 0;
  if (t == kMissingReal || !GetHeightLaw(t, &height, &rise, nullptr) ||
      !GetAngleLaw(t, &angle, &speed, nullptr)) {
    return kMissingReal;
  }
  const double pitch = kFullTurn * (angle == 0 ? rise / speed : height / angle);
  return std::isfinite(pitch) ? pitch : kMissingReal;
}

bool CKvHelix::GetLaw(Quantity quantity, double t, const std::array<double*, 3>& outputs) const {
  Derivatives<double> law(2);
  if (!laws_[quantity] || !EvalLawDerivatives(*laws_[quantity], t, CurveSide::kAny, ModeOfEval(), law) ||
      !std::isfinite(law[0])) {
    return false;
  }
  for (int k = 0; double* output : outputs) {
    if (output) *output = law[k];
    ++k;
  }
  return true;
}

double CKvHelix::Value(Quantity quantity, double t) const {
  double value = kMissingReal;
  if (t != kMissingReal) GetLaw(quantity, t, {&value});
  return value;
}

// Those of the points that refer to it. What a helix by pitch states itself may be a piece of it.
ParameterRange CKvHelix::GetBounds() const {
  if (!data_) return kMissingRange;
  const auto parameterOfPoint = [&](std::int32_t position) {
    const auto* point =
        GetEntityData<CurvePointData>(GetEntityReferenceIdAt(Table(), GetId(), position), Table());
    return point && !point->items.empty() ? point->items[0].local : kMissingReal;
  };
  const ParameterRange ofPoints{parameterOfPoint(1), parameterOfPoint(2)};
  const bool isKnown = ofPoints.start != kMissingReal && ofPoints.end != kMissingReal;
  if (isByPitch_ && !isKnown) return {data_->values[kPitchStart], data_->values[kPitchEnd]};
  return ofPoints;
}

EvalStatus CKvHelix::Evaluate(double t, CurveSide side, EvalMode mode, PointDerivatives& out) const {
  if (!data_) return kEvalNoBasis;
  Derivatives<double> radius(out.Order()), height(out.Order()), angle(out.Order());
  const auto evaluate = [&](Quantity quantity, Derivatives<double>& law) {
    return laws_[quantity] && EvalLawDerivatives(*laws_[quantity], t, side, mode, law);
  };
  if (!evaluate(kRadius, radius) || !evaluate(kHeight, height) || !evaluate(kAngle, angle))
    return kEvalFailed;
  out = CylindricalDerivatives(radius, angle, height);
  TransformPointDerivatives(frame_, out);
  return kEvalDone;
}
