#include "norvlumo/reader/drawing/geometry/spline_record.h"

#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/spline_interpolation.h"

namespace norvlumo::drawing {
namespace {

// None where one is unusable.
std::vector<SplinePoint> ReadSplinePoints(const Object* spline) {
  std::vector<SplinePoint> points;
  points.reserve(Members(spline).size());
  for (const Object* feature : Members(spline)) {
    const auto position = DataBloc<2>(feature);
    if (!position) return {};
    SplinePoint& point = points.emplace_back(SplinePoint{*position, ReadSplineTangent(feature)});
    if (Referenced(feature, "CurvaturePara") != nullptr)
      point.curvature = LiteralReal(feature, "CurvaturePara").value_or(0);
  }
  return points;
}

DecodedRecord ToRecordData(InterpolatedSpline spline) {
  auto data = std::make_unique<EdgeBSplineCurveData>();
  KnotHead& head = data->knots;
  head.degree = spline.degree;
  head.breakpoints.reserve(spline.knots.size());
  head.multiplicities.reserve(spline.knots.size());
  for (const double knot : spline.knots) {
    if (head.breakpoints.empty() || knot != head.Last()) {
      head.breakpoints.push_back(knot);
      head.multiplicities.push_back(0);
    }
    ++head.multiplicities.back();
  }
  data->fullKnots = std::move(spline.knots);
  data->poles = std::move(spline.poles);
  return data;
}

}  // namespace

std::optional<DrwPoint> ReadSplineTangent(const Object* point) {
  const auto members = Members(point);
  const auto tangent = std::ranges::find_if(members, IsSketchElement);
  if (tangent == members.end() || RealCount(*tangent, "DataBloc") < 4) return std::nullopt;
  return RealsFrom<2>(*tangent, "DataBloc", 2);
}

const EntityRecord* ConvertSplineToBSpline(const Object* spline, V5ContainerStruct& table) {
  auto curve = InterpolateSpline(ReadSplinePoints(spline));
  if (!curve) return nullptr;
  EntityRecord record;
  record.resolved = record.decoded = true;
  record.type = record_type::kEdgeBSplineCurve;
  record.tag = table.entities.empty() ? 1 : table.entities.back().tag + 1;
  record.data = ToRecordData(*std::move(curve));
  return &table.entities.emplace_back(std::move(record));
}

}  // namespace norvlumo::drawing
