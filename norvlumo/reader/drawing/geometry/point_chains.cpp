#include "norvlumo/reader/drawing/geometry/point_chains.h"

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/spline_record.h"

using namespace norvlumo::drawing;

CKvDrw2DPolyLine::CKvDrw2DPolyLine(const Source& source) : CKvDrwGeomEntity(source, kPolyLine) {
  constexpr std::int32_t kLeading = 2, kTrailing = 3;  // values that are no coordinates

  if (!source.transform.IsUsable()) return;
  const CKvSpecVal* bloc = Object::FindValue(object_, "DataBloc");
  const std::int32_t end = CKvSpecVal::CountOfKind(bloc, SpecValueKind::kDouble) - kTrailing;
  for (std::int32_t x = kLeading; x + 1 < end; x += 2)
    points_.push_back(
        source.transform.MapPoint({CKvSpecVal::GetDouble(bloc, x), CKvSpecVal::GetDouble(bloc, x + 1)}));
}

CKvDrw2DPolyLine::CKvDrw2DPolyLine(const CKvSpecAttribute::SceneEntry& entry)
    : CKvDrwGeomEntity({}, kPolyLine) {
  constexpr std::uint8_t kHidden = 8;

  const auto& [byte0, flags, thickness, lineType, byte4, byte5, blue, green, red] = entry.name;
  ofEntry_ = {entry.number, (flags & kHidden) == 0, {{red, green, blue}, lineType / 4, thickness / 16}};
  for (std::size_t x = 0; x + 1 < entry.values.size(); x += 2)
    points_.push_back({entry.values[x], entry.values[x + 1]});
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
  count = CountOf(points_);
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DPolyLine::GetPoint(std::int32_t index, DrwPoint& point) const {
  const DrwPoint* found = ElementAt(points_, index);
  if (found == nullptr) return CKV_OUT_OF_RANGE;
  point = *found;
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
