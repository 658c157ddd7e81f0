#include "norvlumo/reader/drawing/geometry/analytic_items.h"

#include <utility>

#include "norvlumo/numerics/vector.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/drawing/drawing_features.h"

using namespace norvlumo::drawing;
using norvlumo::numerics::kFullTurn;
using norvlumo::numerics::kPi;

namespace {

constexpr double kUnbounded = 1e6;   // where V5 lets a line without ends begin and end
constexpr double kSameAngle = 1e-9;  // the ends of a whole circle can differ by a rounding error

template <typename Data>
const Data* DataOf(const EntityRecord* record) {
  return record == nullptr ? nullptr : dynamic_cast<const Data*>(record->data.get());
}

template <typename Shape, typename Value>
CKv_ERROR AnswerField(const std::optional<Shape>& shape, Value Shape::*field, Value& out) {
  if (shape) out = *shape.*field;
  return shape ? CKV_DONE : CKV_VALUE_MISSING;
}

double FiniteOrZero(double value) { return std::isfinite(value) ? value : 0; }

}  // namespace

CKvDrw2DPoint::CKvDrw2DPoint(const Source& source, const EntityRecord* record)
    : CKvDrwGeomEntity(source, kPoint) {
  if (!source.transform.IsUsable()) return;
  if (const auto* data = DataOf<norvlumo::SurfacePointData>(record)) point_ = data->parameters;
  if (record == nullptr) point_ = DataBloc<2>(object_);
  if (point_) point_ = source.transform.MapPoint(*point_);
  if (point_ && !IsFinite(*point_)) point_.reset();
}

CKv_ERROR CKvDrw2DPoint::GetPoint(DrwPoint& point) const { return Answer(point_, point, CKV_VALUE_MISSING); }

CKv_ERROR CKvDrw2DPoint::GetBoundingBox(DrwBox& box) const {
  if (!point_ || !(std::abs((*point_)[0]) < kUnbounded && std::abs((*point_)[1]) < kUnbounded))
    return CKV_NOTHING;
  box = DrwBox::At(*point_);
  return CKV_DONE;
}

CKvDrw2DLine::CKvDrw2DLine(const Source& source, const EntityRecord* record) : CKvDrw2DCurve(source, kLine) {
  const DrwViewTransform& map = source.transform;
  if (!map.IsUsable()) return;
  if (const auto* data = DataOf<norvlumo::EdgeLineData>(record)) {
    shape_ = {data->origin, data->Direction(), data->range.start, data->range.end};
  } else if (const auto bloc = record == nullptr ? DataBloc<7>(object_) : std::nullopt) {
    auto [x, y, dx, dy, start, end, sense] = *bloc;
    if (sense == -1) std::swap(start, end);
    shape_ = {{x, y}, {dx, dy}, start, end};
  }
  if (!shape_) return;
  shape_ = {map.MapPoint(shape_->origin), map.MapDirection(shape_->direction), map.MapLength(shape_->start),
            map.MapLength(shape_->end)};
}

CKv_ERROR CKvDrw2DLine::GetOrigin(DrwPoint& origin) const {
  return AnswerField(shape_, &Shape::origin, origin);
}
CKv_ERROR CKvDrw2DLine::GetDirection(DrwPoint& direction) const {
  return AnswerField(shape_, &Shape::direction, direction);
}
CKv_ERROR CKvDrw2DLine::GetStartParameter(double& t) const { return AnswerField(shape_, &Shape::start, t); }
CKv_ERROR CKvDrw2DLine::GetEndParameter(double& t) const { return AnswerField(shape_, &Shape::end, t); }

CKv_ERROR CKvDrw2DLine::EvaluateJet(double t, int, Jet& jet) const {
  if (!shape_) return CKV_VALUE_MISSING;
  const auto& [origin, direction, start, end] = *shape_;
  jet = {DrwPoint{origin[0] + t * direction[0], origin[1] + t * direction[1]}, direction, DrwPoint{}};
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DLine::GetBoundingBox(DrwBox& box) const {
  DrwPoint start, end;
  if (!shape_ || std::abs(shape_->start) >= kUnbounded || Evaluate(shape_->start, &start) != CKV_DONE ||
      Evaluate(shape_->end, &end) != CKV_DONE)
    return CKV_NOTHING;
  box = DrwBox::At(start);
  box.Add(end);
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DConic::GetCenter(DrwPoint& center) const {
  return AnswerField(shape_, &Shape::center, center);
}
CKv_ERROR CKvDrw2DConic::GetStartAngle(double& angle) const {
  return shape_ && !std::isfinite(shape_->start) ? CKV_WRONG_VALUE
                                                 : AnswerField(shape_, &Shape::start, angle);
}
CKv_ERROR CKvDrw2DConic::GetEndAngle(double& angle) const {
  return shape_ && !std::isfinite(shape_->end) ? CKV_WRONG_VALUE : AnswerField(shape_, &Shape::end, angle);
}

double CKvDrw2DConic::ParameterFromAngle(double angle) const {
  return shape_ ? FiniteOrZero(angle * shape_->lengthOfRadian) : 0;
}
double CKvDrw2DConic::AngleFromParameter(double parameter) const {
  return shape_ ? FiniteOrZero(parameter / shape_->lengthOfRadian) : 0;
}

CKv_ERROR CKvDrw2DConic::EvaluateJet(double t, int, Jet& jet) const {
  if (!shape_) return CKV_VALUE_MISSING;
  const auto turn = DrwViewTransform::Placing({}, shape_->rotation, 1, {});
  const double cosine = std::cos(t), sine = std::sin(t);
  const auto [x, y] = turn.MapDirection({shape_->a * cosine, shape_->b * sine});
  jet = {DrwPoint{shape_->center[0] + x, shape_->center[1] + y},
         turn.MapDirection({-shape_->a * sine, shape_->b * cosine}), DrwPoint{-x, -y}};
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DConic::GetBoundingBox(DrwBox& box) const {
  if (!shape_) return CKV_NOTHING;
  const Shape& shape = *shape_;
  DrwPoint first, point;
  if (Evaluate(shape.start, &first) != CKV_DONE || Evaluate(shape.end, &point) != CKV_DONE)
    return CKV_NOTHING;
  box = DrwBox::At(first);
  box.Add(point);

  // Each coordinate has its two extremes half a turn apart.
  const double cosine = std::cos(shape.rotation), sine = std::sin(shape.rotation);
  for (const double extreme :
       {std::atan2(-shape.b * sine, shape.a * cosine), std::atan2(shape.b * cosine, shape.a * sine)}) {
    const double next = extreme + kPi * (std::floor((shape.start - extreme) / kPi) + 1);
    for (const double angle : {next, next + kPi})
      if (angle < shape.end && Evaluate(angle, &point) == CKV_DONE) box.Add(point);
  }
  return CKV_DONE;
}

CKvDrw2DArc::CKvDrw2DArc(const Source& source, const EntityRecord* record) : CKvDrw2DConic(source, kArc) {
  const DrwViewTransform& map = source.transform;
  if (!map.IsUsable()) return;
  const auto set = [&](const DrwPoint& center, double stored, double start, double end, double scale) {
    const double radius = map.MapLength(stored), turn = map.Angle();
    shape_ = {map.MapPoint(center), radius, radius, 0, start + turn, end + turn, radius / scale};
  };
  if (const auto* data = DataOf<norvlumo::EdgeArcData>(record)) {
    set(data->center, data->radius, data->StartParameter(), data->EndParameter(), data->scale);
  } else if (const auto bloc = record == nullptr ? DataBloc<7>(object_) : std::nullopt) {
    // The stored angles count from the circle's own axis, which turns when it is mirrored or rotated.
    auto [x, y, axis, radius, start, end, sense] = *bloc;
    if (!(sense >= 0)) std::swap(start, end);
    if (end - start < kSameAngle) end += kFullTurn;
    set({x, y}, radius, axis + start, axis + end, 1);
  }
}

CKv_ERROR CKvDrw2DArc::GetRadius(double& radius) const { return AnswerField(shape_, &Shape::a, radius); }

CKvDrw2DEllipse::CKvDrw2DEllipse(const Source& source, const EntityRecord* record)
    : CKvDrw2DConic(source, kEllipse) {
  const DrwViewTransform& map = source.transform;
  if (!map.IsUsable()) return;
  const auto set = [&](const DrwPoint& center, double a, double b, double rotation, double start,
                       double end) {
    shape_ = {map.MapPoint(center),
              map.MapLength(a),
              map.MapLength(b),
              rotation + map.Angle(),
              start,
              end,
              map.MapLength(std::hypot(a, b))};
  };
  if (const auto* data = DataOf<norvlumo::EdgeEllipseData>(record)) {
    set(data->center, data->majorRadius, data->minorRadius, data->axisAngle, data->StartParameter(),
        data->EndParameter());
  } else if (const auto bloc = record == nullptr ? DataBloc<8>(object_) : std::nullopt) {
    auto [x, y, rotation, a, b, start, end, sense] = *bloc;
    if (!(sense >= 0)) std::swap(start, end);
    if (end - start < kSameAngle) end += kFullTurn;
    set({x, y}, a, b, rotation, start, end);
  }
}

CKv_ERROR CKvDrw2DEllipse::GetSemiAxisX(double& a) const { return AnswerField(shape_, &Shape::a, a); }
CKv_ERROR CKvDrw2DEllipse::GetSemiAxisY(double& b) const { return AnswerField(shape_, &Shape::b, b); }
CKv_ERROR CKvDrw2DEllipse::GetRotationAngle(double& angle) const {
  return AnswerField(shape_, &Shape::rotation, angle);
}
