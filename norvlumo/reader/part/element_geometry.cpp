// What a constraint of a product holds on to in a part.
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/naming/names/stored_name.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_composite_curve.h"
#include "norvlumo/reader/topology/kv_curve_segment.h"
#include "norvlumo/reader/topology/kv_face.h"
#include "norvlumo/reader/topology/kv_group.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/kv_skin.h"

namespace {

using Role = CellMaps::Role;
namespace entity_type = norvlumo::entity_type;
namespace record_type = norvlumo::record_type;

// A group of points, wires or skins stands for its first point, edge or face.
CKvEntity* FirstCellOf(CKvEntity* entity, CellMaps& cells) {
  const auto* group = dynamic_cast<const CKvGroup*>(entity);
  // Relies on the numeric order of the entity types: groups up to kSurfaceGroup are opened, and
  // whatever lies above is returned as it is, like an entity that is no group.
  if (group == nullptr || group->GetType() > entity_type::kSurfaceGroup) return entity;
  CKvEntity* member = cells.Derive(*group, Role::kFirstMember, [&] { return group->GetMember(0); });
  if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member)) {
    return cells.Derive(*wire, Role::kFirstCell, [&] { return wire->GetSegment(0); });
  }
  const auto* skin = dynamic_cast<const CKvSkin*>(member);
  // A null member fails both casts and is returned as null, which GeometryOfCell accepts.
  return skin == nullptr ? member : cells.Derive(*skin, Role::kFirstCell, [&] { return skin->GetFace(0); });
}

// A face gives its surface and an edge its curve, each derived once and kept by the cell maps.
// Axis systems, clouds and points are their own geometry; anything else has none. The casts above
// accept null, so the test for it is needed only before GetType.
CKvEntity* GeometryOfCell(CKvEntity* cell, CellMaps& cells) {
  if (const auto* face = dynamic_cast<const CKvFace*>(cell)) {
    return cells.Derive(*face, Role::kGeometry, [&] { return face->CreateSurface(); });
  }
  if (const auto* segment = dynamic_cast<const CKvCurveSegment*>(cell)) {
    return cells.Derive(*segment, Role::kGeometry, [&] { return segment->CreateCurve(); });
  }
  if (cell == nullptr) return nullptr;
  const std::int32_t type = cell->GetType();
  const bool isGeometry =
      type == entity_type::kAxis || type == entity_type::kCloud || dynamic_cast<CKvPointEntity*>(cell);
  return isGeometry ? cell : nullptr;
}

// A straight line in the parameters of a surface is straight in space only on a plane.
CKvPart::GeometryKind KindOfEdgeLine(const CKvEntity& line) {
  // The first child of the line's record is the surface that it lies on.
  const bool isOnPlane = norvlumo::GetFirstChildType(line.GetId(), line.Table()) == record_type::kPlane;
  return isOnPlane ? CKvPart::kLineGeometry : CKvPart::kCurveGeometry;
}

CKvPart::GeometryKind KindOfGeometry(const CKvEntity& geometry, std::string_view name) {
  const char meant = norvlumo::ReadNameKind(name);
  const bool isSurface = record_type::SurfaceTypeOf(geometry.GetType()) != norvlumo::kNotFound;
  // Comes before the switch, so the name wins over the type: a cylinder whose name reads 'A' is
  // reported as kAxisGeometry, not as kCylinderGeometry.
  if (isSurface && meant == 'A') return CKvPart::kAxisGeometry;
  switch (geometry.GetType()) {
    case record_type::kPoint:
    case record_type::kPointOnCurve:
    case record_type::kPointOnSurface:
      return CKvPart::kPointGeometry;
    case entity_type::kAxis:
      return CKvPart::kAxisSystemGeometry;
    case record_type::kLine:
      return CKvPart::kLineGeometry;
    case record_type::kPolynomialCurve:
    case record_type::kEdgePolynomialCurve:
      return CKvPart::kCurveGeometry;
    case record_type::kEdgeLine:
      return KindOfEdgeLine(geometry);
    case record_type::kEdgeArc:
      return CKvPart::kCircleGeometry;
    case record_type::kPlane:
      return CKvPart::kPlaneGeometry;
    case record_type::kCylinder:
      return CKvPart::kCylinderGeometry;
    case record_type::kCone:
      return CKvPart::kConeGeometry;
    case record_type::kSphere:
      // Only a sphere heeds 'X'; on other types it changes nothing.
      return meant == 'X' ? CKvPart::kCentreGeometry : CKvPart::kSphereGeometry;
    case record_type::kExtrude:
      return CKvPart::kExtrusionGeometry;
    default:
      // Surfaces without a case of their own still count as surfaces; only what is no surface
      // either stays unknown.
      return isSurface ? CKvPart::kSurfaceGeometry : CKvPart::kUnknownGeometry;
  }
}

}  // namespace

// Finds the element by feature, or by name when featureId is -1. The name also counts with a
// feature given, as KindOfGeometry reads the meant kind from it. The outputs are reset first, so
// each failure leaves null and kUnknownGeometry. The geometry belongs to the part's cell maps and
// must not be deleted by the caller.
CKv_ERROR CKvPart::GetElementGeometry(std::int32_t featureId, std::string_view name, CKvEntity*& geometry,
                                      std::int32_t& kind) {
  geometry = nullptr;
  kind = kUnknownGeometry;
  CKvPartInside& part = Inside();
  CKvEntity* element = nullptr;
  if (featureId != -1) {
    element = part.Cells().GetFeatureResultEntity(featureId);
  } else if (name.empty()) {
    return CKV_NOTHING_TO_RESOLVE;
  } else if (const auto cells = part.Cells().ResolveName(name, true); !cells.empty()) {
    // Only the first cell counts, and it may be null. Like a name that resolves to no cells, that
    // ends in CKV_NOTHING below.
    element = cells.front();
  }
  // The order is fixed: a group must first be narrowed to one cell, because GeometryOfCell does
  // not look inside groups.
  geometry = GeometryOfCell(FirstCellOf(element, part.Cells()), part.Cells());
  if (geometry == nullptr) return CKV_NOTHING;
  kind = KindOfGeometry(*geometry, name);
  return CKV_DONE;
}
