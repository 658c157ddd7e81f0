#include "norvlumo/reader/topology/kv_point.h"

#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/topology/segment_ends.h"

using namespace norvlumo;

namespace {

const CurveLinkData* FirstLinkOf(const CKvEntity& point) {
  return GetEntityData<CurveLinkData>(GetRecordFirstChild(point.GetId(), point.Table()), point.Table());
}

}  // namespace

std::int32_t CKvPoint::GetCoordinates(Coordinates& point) const {
  const auto* data = GetEntityData<PointData>(GetId(), Table());
  if (data != nullptr) point = data->coordinates;
  return data != nullptr;
}

std::int32_t CKvPoint::GetXYZ(double& x, double& y, double& z) const {
  Coordinates point;
  if (GetCoordinates(point) != 1) return 0;
  x = point[0], y = point[1], z = point[2];
  return 1;
}

std::unique_ptr<CKvCurve> CKvPointOnCurve::CreateCurve() const {
  return NewCurve(GetEdgeCurveId(GetId(), Table()), GetContext(), nullptr);
}

const CKvCurve* CKvPointOnCurve::KeptCurve() const {
  if (!curve_) curve_ = CreateCurve();
  return curve_.get();
}

double CKvPointOnCurve::ParameterOn(const CKvCurve& curve) const {
  const auto* data = GetEntityData<CurvePointData>(GetId(), Table());
  return data == nullptr || data->items.empty() ? kMissingReal
                                                : ParameterOfStored(data->items.front(), curve);
}

double CKvPointOnCurve::GetParameter() const {
  const CKvCurve* curve = KeptCurve();
  return curve ? ParameterOn(*curve) : kMissingReal;
}

std::int32_t CKvPointOnCurve::GetCoordinates(Coordinates& point) const {
  const CKvCurve* curve = KeptCurve();
  const auto evaluated = curve ? PointOnCurve(*curve, ParameterOn(*curve)) : std::nullopt;
  if (evaluated) point = *evaluated;
  return evaluated.has_value();
}

std::optional<double> CKvPointOnCurve::GetNaturalParameter() const {
  const CKvCurve* curve = KeptCurve();
  const double parameter = curve ? ParameterOn(*curve) : kMissingReal;
  return parameter == kMissingReal ? std::nullopt : std::optional(curve->ToNaturalParameter(parameter));
}

double CKvPointOnCurve::GetLinkedParameter() const {
  const CurveLinkData* link = FirstLinkOf(*this);
  const auto natural = link != nullptr ? GetNaturalParameter() : std::nullopt;
  return natural ? link->MapParameter(*natural).value_or(kMissingReal) : kMissingReal;
}

std::int32_t CKvPointOnCurve::GetLinkedRange(double& low, double& high) const {
  const CurveLinkData* link = FirstLinkOf(*this);
  const auto natural = link != nullptr ? GetNaturalParameter() : std::nullopt;
  const auto range = natural ? link->MappedRange(*natural) : std::nullopt;
  if (range) std::tie(low, high) = std::minmax(range->start, range->end);
  return range.has_value();
}

double CKvPointOnCurve::GetTolerance() const {
  const CurveLinkData* link = FirstLinkOf(*this);
  return link != nullptr ? link->tolerance : CurveLinkData::kDefaultTolerance;
}

std::int32_t CKvPointOnCurve::GetLinkKind() const {
  const CurveLinkData* link = FirstLinkOf(*this);
  return link != nullptr ? link->Kind().value_or(kNotFound) : kNotFound;
}

std::unique_ptr<CKvSurface> CKvPointOnSurface::CreateSurface() const {
  return NewSurface(GetRecordFirstChild(GetId(), Table()), nullptr, this);
}

std::int32_t CKvPointOnSurface::GetParameters(double& u, double& v) const {
  const auto* data = GetEntityData<SurfacePointData>(GetId(), Table());
  const auto surface = data != nullptr ? CreateSurface() : nullptr;
  if (!surface) return 0;
  u = surface->FromNaturalU(data->parameters[0]);
  v = surface->FromNaturalV(data->parameters[1]);
  return 1;
}

std::int32_t CKvPointOnSurface::GetCoordinates(Coordinates& point) const {
  double u = 0;
  double v = 0;
  const auto evaluated = GetParameters(u, v) == 1 ? CreateSurface()->PointAt(u, v) : std::nullopt;
  if (evaluated) point = *evaluated;
  return evaluated.has_value();
}

std::unique_ptr<CKvPointEntity> NewPoint(std::int32_t entity, EntityContext* context,
                                         const CKvEntity* owner) {
  switch (GetEntityTypeCode(entity, TableOf(context, owner))) {
    case record_type::kPoint:
      return std::make_unique<CKvPoint>(entity, context, owner);
    case record_type::kPointOnCurve:
    case record_type::kPointOnEdgeCurve:
      return std::make_unique<CKvPointOnCurve>(entity, context, owner);
    case record_type::kPointOnSurface:
      return CKvEntity::Held(std::make_unique<CKvPointOnSurface>(entity, context, owner));
    default:
      return nullptr;
  }
}
