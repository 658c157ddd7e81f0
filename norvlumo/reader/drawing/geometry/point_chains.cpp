#include "norvlumo/reader/drawing/geometry/point_chains.h"

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/spline_record.h"

using namespace norvlumo::drawing;

namespace {

// The values of a polyline's "DataBloc" that are no coordinates.
constexpr std::int32_t kLeadingValues = 2, kTrailingValues = 3;

}  // namespace

CKvDrw2DPolyLine::CKvDrw2DPolyLine(const Source& source)
    : CKvDrwGeomEntity(source, kPolyLine),
      bloc_(source.transform.IsUsable() ? Object::FindValue(object_, "DataBloc") : nullptr),
      transform_(source.transform) {}

CKvDrw2DPolyLine::CKvDrw2DPolyLine(const CKvSpecAttribute::SceneEntry& entry)
    : CKvDrwGeomEntity({}, kPolyLine), coordinates_(entry.values) {
  constexpr std::uint8_t kHidden = 8;

  const auto& [byte0, flags, thickness, lineType, byte4, byte5, blue, green, red] = entry.name;
  ofEntry_ = {entry.number, (flags & kHidden) == 0, {{red, green, blue}, lineType / 4, thickness / 16}};
}

CKv_ERROR CKvDrw2DPolyLine::GetId(std::int32_t& id) const {
  if (!ofEntry_) return CKvDrwEntity::GetId(id);
  id = ofEntry_->id;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DPolyLine::IsShown(bool& isShown) const {
  if (!ofEntry_) return CKvDrwEntity::IsShown(isShown);
  isShown = ofEntry_->isShown;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DPolyLine::GetGraphicAttributes(DrwGraphicAttributes& attributes) const {
  if (!ofEntry_) return CKvDrwEntity::GetGraphicAttributes(attributes);
  attributes = ofEntry_->attributes;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DPolyLine::GetPointCount(std::int32_t& count) const {
  const std::int32_t inBloc = CKvSpecVal::CountOfKind(bloc_, SpecValueKind::kDouble);
  count = (ofEntry_ ? CountOf(coordinates_) : std::max(inBloc - kLeadingValues - kTrailingValues, 0)) / 2;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DPolyLine::GetPoint(std::int32_t index, DrwPoint& point) const {
  std::int32_t count = 0;
  GetPointCount(count);
  if (!IsInside(index, count)) return CKV_OUT_OF_RANGE;
  const auto coordinate = [&](std::int32_t i) -> double {
    return ofEntry_ ? ItemOr(coordinates_, i) : CKvSpecVal::GetDouble(bloc_, kLeadingValues + i);
  };
  const DrwPoint mapped = transform_.MapPoint({coordinate(2 * index), coordinate(2 * index + 1)});
  if (!IsFinite(mapped)) return CKV_VALUE_MISSING;
  point = mapped;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DSplineCurve::GetPointCount(std::int32_t& count) const {
  const bool hasList = KindOf(object_, "_FtrList") == SpecValueKind::kObject;
  count = hasList ? CountOf(Members(object_)) : -1;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DSplineCurve::GetPoint(std::int32_t index, DrwPoint& point) const {
  const auto* feature = ElementAt(Members(object_), index);
  if (feature == nullptr) return CKV_OUT_OF_RANGE;
  const auto stored = DataBloc<2>(*feature);
  if (!stored || !transform_.IsUsable()) return CKV_VALUE_MISSING;
  point = transform_.MapPoint(*stored);
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DSplineCurve::GetTangent(std::int32_t index, DrwPoint& direction) const {
  const auto* feature = ElementAt(Members(object_), index);
  if (feature == nullptr) return CKV_OUT_OF_RANGE;
  const auto stored = ReadSplineTangent(*feature);
  direction = stored ? transform_.MapDirection(*stored) : DrwPoint{};
  return stored ? CKV_DONE : CKV_NO_TANGENT;
}
