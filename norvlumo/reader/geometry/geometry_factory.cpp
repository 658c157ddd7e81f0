#include "norvlumo/reader/geometry/geometry_factory.h"

#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/curves/analytic_curves.h"
#include "norvlumo/reader/geometry/curves/analytic_edges.h"
#include "norvlumo/reader/geometry/curves/equation_edge.h"
#include "norvlumo/reader/geometry/curves/helices.h"
#include "norvlumo/reader/geometry/curves/piecewise_curves.h"
#include "norvlumo/reader/geometry/curves/proc_curve.h"
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/bspline_surface.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/proc_offset_surface.h"
#include "norvlumo/reader/geometry/surfaces/rail_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/swept_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/transformed_surfaces.h"

namespace norvlumo {
namespace {

enum class MadeFrom { kNothing, kCurve, kSurface };

template <typename Base>
struct GeometryClass {
  std::int32_t type;
  MadeFrom madeFrom;
  std::unique_ptr<Base> (*make)(std::int32_t, EntityContext*, const CKvEntity*);
};

template <typename Class, typename Base>
std::unique_ptr<Base> MakeGeometry(std::int32_t entity, EntityContext* context, const CKvEntity* owner) {
  return std::make_unique<Class>(entity, context, owner);
}

constexpr GeometryClass<CKvCurve> kCurveClasses[] = {
    {record_type::kLine, MadeFrom::kNothing, MakeGeometry<CKvLine>},
    {record_type::kArc, MadeFrom::kNothing, MakeGeometry<CKvArc>},
    {record_type::kEllipse, MadeFrom::kNothing, MakeGeometry<CKvEllipse>},
    {record_type::kSpiral, MadeFrom::kNothing, MakeGeometry<CKvSpiral>},
    {record_type::kHelix, MadeFrom::kNothing, MakeGeometry<CKvHelix>},
    {record_type::kProcCurve, MadeFrom::kCurve, MakeGeometry<CKvProcCurve>},
    {record_type::kPolynomialCurve, MadeFrom::kNothing, MakeGeometry<CKvPolynomialCurve>},
    {record_type::kBSplineCurve, MadeFrom::kNothing, MakeGeometry<CKvBSplineCurve>},
    {record_type::kEdgeLine, MadeFrom::kSurface, MakeGeometry<CKvEdgeLine>},
    {record_type::kEdgeArc, MadeFrom::kSurface, MakeGeometry<CKvEdgeArc>},
    {record_type::kEdgeEllipse, MadeFrom::kSurface, MakeGeometry<CKvEdgeEllipse>},
    {record_type::kEdgeParabola, MadeFrom::kSurface, MakeGeometry<CKvEdgeParabola>},
    {record_type::kEdgeHyperbola, MadeFrom::kSurface, MakeGeometry<CKvEdgeHyperbola>},
    {record_type::kEdgeEquCurve, MadeFrom::kSurface, MakeGeometry<CKvEdgeEquCurve>},
    {record_type::kEdgePolynomialCurve, MadeFrom::kSurface, MakeGeometry<CKvEdgePolynomialCurve>},
    {record_type::kEdgeBSplineCurve, MadeFrom::kSurface, MakeGeometry<CKvEdgeBSplineCurve>},
};

constexpr GeometryClass<CKvSurface> kSurfaceClasses[] = {
    {record_type::kPlane, MadeFrom::kNothing, MakeGeometry<CKvPlane>},
    {record_type::kCylinder, MadeFrom::kNothing, MakeGeometry<CKvCylinder>},
    {record_type::kCone, MadeFrom::kNothing, MakeGeometry<CKvCone>},
    {record_type::kSphere, MadeFrom::kNothing, MakeGeometry<CKvSphere>},
    {record_type::kTorus, MadeFrom::kNothing, MakeGeometry<CKvTorus>},
    {record_type::kExtrude, MadeFrom::kCurve, MakeGeometry<CKvExtrude>},
    {record_type::kRevolve, MadeFrom::kCurve, MakeGeometry<CKvRevolve>},
    {record_type::kSweep, MadeFrom::kSurface, MakeGeometry<CKvSweep>},
    {record_type::kOffsetSurface, MadeFrom::kSurface, MakeGeometry<CKvOffsetSurface>},
    {record_type::kProcOffsetSurface, MadeFrom::kSurface, MakeGeometry<CKvProcOffsetSurface>},
    {record_type::kFilletCR, MadeFrom::kNothing, MakeGeometry<CKvFilletCR>},
    {record_type::kBSplineSurface, MadeFrom::kNothing, MakeGeometry<CKvBSplineSurface>},
    {record_type::kFillet, MadeFrom::kSurface, MakeGeometry<CKvFillet>},
    {record_type::kDraftSurface, MadeFrom::kSurface, MakeGeometry<CKvDraftSurface>},
    {record_type::kRuleSurface, MadeFrom::kNothing, MakeGeometry<CKvRuleSurface>},
    {record_type::kChamferSurface, MadeFrom::kSurface, MakeGeometry<CKvChamferSurface>},
    {record_type::kNonLinTrfSurface, MadeFrom::kSurface, MakeGeometry<CKvNonLinTrfSurface>},
    {record_type::kLinTrfSurface, MadeFrom::kSurface, MakeGeometry<CKvLinTrfSurface>},
    {record_type::kSpecSurface, MadeFrom::kSurface, MakeGeometry<CKvSpecSurface>},
};

template <typename Base, std::size_t kCount>
const GeometryClass<Base>* FindGeometryClass(const GeometryClass<Base> (&classes)[kCount],
                                             std::int32_t type) {
  const auto* found = std::ranges::find(classes, type, &GeometryClass<Base>::type);
  return found == std::end(classes) ? nullptr : found;
}

const GeometryClass<CKvCurve>* CurveClassOf(std::int32_t entity, const V5ContainerStruct& table) {
  const std::int32_t type = GetEntityTypeCode(entity, table);
  const bool isHelix = type == record_type::kSpiral && !IsSpiralRecord(entity, table);
  return FindGeometryClass(kCurveClasses, isHelix ? record_type::kHelix : type);
}

const GeometryClass<CKvSurface>* SurfaceClassOf(std::int32_t entity, const V5ContainerStruct& table) {
  return FindGeometryClass(kSurfaceClasses, record_type::SurfaceTypeOf(GetEntityTypeCode(entity, table)));
}

MadeFrom WhatMakes(std::int32_t entity, const V5ContainerStruct& table) {
  if (const auto* surface = SurfaceClassOf(entity, table)) return surface->madeFrom;
  const auto* curve = CurveClassOf(entity, table);
  return curve ? curve->madeFrom : MadeFrom::kNothing;
}

// Objects make their basis as they are made, and evaluate through it: both take stack for each level.
bool NestingEnds(std::int32_t entity, const V5ContainerStruct& table) {
  for (int depth = 0; depth <= kDeepestGeometry; ++depth) {
    const MadeFrom madeFrom = WhatMakes(entity, table);
    if (madeFrom == MadeFrom::kNothing) return true;
    entity =
        madeFrom == MadeFrom::kCurve ? GetEdgeCurveId(entity, table) : GetEntityChildIdAt(table, entity, 0);
  }
  return false;
}

}  // namespace

std::unique_ptr<CKvCurve> NewCurve(std::int32_t entity, EntityContext* context, const CKvEntity* owner) {
  const auto* found = CurveClassOf(entity, TableOf(context, owner));
  return found ? found->make(entity, context, owner) : nullptr;
}

std::unique_ptr<CKvSurface> NewSurface(std::int32_t entity, EntityContext* context, const CKvEntity* owner) {
  const auto* found = SurfaceClassOf(entity, TableOf(context, owner));
  return found ? CKvEntity::Held(found->make(entity, context, owner)) : nullptr;
}

std::unique_ptr<CKvCurve> NewBasisCurve(const CKvEntity& entity, const CKvEntity* owner) {
  if (!NestingEnds(entity.GetId(), entity.Table())) return nullptr;
  return NewCurve(GetEdgeCurveId(entity.GetId(), entity.Table()), entity.GetContext(), owner);
}

std::unique_ptr<CKvSurface> NewSupportSurface(const CKvEntity& entity, const CKvEntity* owner) {
  if (!NestingEnds(entity.GetId(), entity.Table())) return nullptr;
  return NewSurface(GetEntityChildIdAt(entity.Table(), entity.GetId(), 0), entity.GetContext(), owner);
}

}  // namespace norvlumo
