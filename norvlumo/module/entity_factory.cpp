// The entity handles that a part interface hands out.
#include <cstddef>
#include <iterator>
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/entities/axis_system.h"
#include "norvlumo/api/entities/bodies.h"
#include "norvlumo/api/entities/clouds.h"
#include "norvlumo/api/entities/curves.h"
#include "norvlumo/api/entities/line.h"
#include "norvlumo/api/entities/pcurves.h"
#include "norvlumo/api/entities/point.h"
#include "norvlumo/api/entities/surfaces.h"
#include "norvlumo/api/entities/topology.h"
#include "norvlumo/entities/bodies/axis_system.h"
#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/clouds/cloud_features.h"
#include "norvlumo/entities/clouds/cloud_pieces.h"
#include "norvlumo/entities/curves/bspline.h"
#include "norvlumo/entities/curves/composite_curve.h"
#include "norvlumo/entities/curves/conic.h"
#include "norvlumo/entities/curves/line.h"
#include "norvlumo/entities/curves/point.h"
#include "norvlumo/entities/surfaces/analytic_surfaces.h"
#include "norvlumo/entities/surfaces/bspline_surface.h"
#include "norvlumo/entities/surfaces/plane.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/module/part_interface.h"
#include "norvlumo/session/call.h"

using norvlumo::BodyKind;
using norvlumo::MakeBoundHandle;

namespace {

// Tells whether a body can receive an entity.
using BodyCheck = bool (*)(CCatV5Part& part, int body);

bool IsBody(CCatV5Part& part, int body) { return part.bodies.Find(body) != nullptr; }

// Points and curves, sheets, clouds: any body but a solid.
bool IsWireBody(CCatV5Part& part, int body) {
  const norvlumo::Body* found = part.bodies.Find(body);
  return found != nullptr && found->kind != BodyKind::kPartBody;
}

// Axis systems can do without a body.
bool IsWireBodyOrNone(CCatV5Part& part, int body) { return body == -1 || IsWireBody(part, body); }

// Each hybrid body or part body gives one solid. The body is taken even if nothing comes of the handle.
bool TakeSolidBody(CCatV5Part& part, int body) {
  const norvlumo::Body* found = part.bodies.Find(body);
  if (found == nullptr || !found->TakesSolids() || part.HasBodyHandle(body)) return false;
  part.AddBodyHandle(body);
  return true;
}

// Makes a handle that is bound to the part and the body.
using Maker = std::unique_ptr<CKvWEntity> (*)(CCatV5Part& part, int body);

// By kind.
struct EntityKind {
  BodyCheck check;  // null: the body does not matter here
  Maker make;
};
constexpr EntityKind kKinds[] = {
    {IsWireBody, MakeBoundHandle<CKvWPoint3D, CPoint3D>},                     // 0
    {IsWireBody, MakeBoundHandle<CKvWLine3D, CLine3D>},                       // 1
    {IsWireBody, MakeBoundHandle<CKvWCircle3D, CCircle3D>},                   // 2
    {IsWireBody, MakeBoundHandle<CKvWEllipse3D, CEllipse3D>},                 // 3
    {IsWireBody, MakeBoundHandle<CKvWBSpline3D, CBSpline>},                   // 4
    {IsWireBody, MakeBoundHandle<CKvWCompositeCurve, CCompositeCurve3D>},     // 5
    {nullptr, MakeBoundHandle<CKvWPlanarSurface, CPlanarSurface>},            // 6
    {nullptr, MakeBoundHandle<CKvWCylindricalSurface, CCylindricalSurface>},  // 7
    {nullptr, MakeBoundHandle<CKvWConicalSurface, CConicalSurface>},          // 8
    {nullptr, MakeBoundHandle<CKvWSphericalSurface, CSphericalSurface>},      // 9
    {nullptr, MakeBoundHandle<CKvWToroidalSurface, CToroidalSurface>},        // 10
    {nullptr, MakeBoundHandle<CKvWBSplineSurface, CBSplineSurface>},          // 11
    {nullptr, MakeBoundHandle<CKvWEdgeLine, CEdgeLine>},                      // 12
    {nullptr, MakeBoundHandle<CKvWEdgeArc, CEdgeArc>},                        // 13
    {nullptr, MakeBoundHandle<CKvWEdgeSpline, CEdgeSpline>},                  // 14
    {nullptr, MakeBoundHandle<CKvWEdgeNURBS, CEdgeNURBS>},                    // 15
    {nullptr, MakeBoundHandle<CKvWEdgeCurve, CEdgeCurve>},                    // 16
    {nullptr, MakeBoundHandle<CKvWPOEC, CPOEC>},                              // 17
    {nullptr, MakeBoundHandle<CKvWLoop, CLoop>},                              // 18
    {nullptr, MakeBoundHandle<CKvWFace, CFace>},                              // 19
    {nullptr, MakeBoundHandle<CKvWShell, CShell>},                            // 20
    {nullptr, MakeBoundHandle<CKvWVolume, CVolume>},                          // 21
    {nullptr, MakeBoundHandle<CKvWLump, CLump>},                              // 22
    {IsWireBody, MakeBoundHandle<CKvWSheetBody, CSheetBody>},                 // 23
    {TakeSolidBody, MakeBoundHandle<CKvWSolidBody, CSolidBody>},              // 24
    {IsWireBodyOrNone, MakeBoundHandle<CKvWAxisSystem, CAxisSystem>},         // 25
    {IsWireBody, MakeBoundHandle<CKvWCloudOfPoint, CCloudOfPoints>},          // 26
    {IsWireBody, MakeBoundHandle<CKvWCloudMesh, CCloudMesh>},                 // 27
    {IsBody, MakeBoundHandle<CKvWSolidBody, CSolidBody>},                     // 28
    {nullptr, MakeBoundHandle<CKvWCloudPointSet, CCloudPointSet>},            // 29
    {nullptr, MakeBoundHandle<CKvWCloudGeomEntity, CldEntities>},             // 30
    {IsWireBody, MakeBoundHandle<CKvWCloudGeomBody, CCloudGeomBody>},         // 31
};

}  // namespace

int CKvWCATPartInside::CreateKvWEntity(int kind, CKvWEntity*& entity, int body) {
  if (kind < 0 || static_cast<std::size_t>(kind) >= std::size(kKinds)) {
    entity = nullptr;
    return codes::kUnknownKind;
  }
  return norvlumo::GuardedChange(*document_, codes::kFailed, [&] {
    const auto& [check, make] = kKinds[kind];
    if (check != nullptr && !check(*document_, body)) return codes::kUnsuitableBody;
    entity = make(*document_, body).release();
    return 0;
  });
}

int CKvWCATPartInside::RemoveEntity(CKvWEntity*& entity) {
  delete std::exchange(entity, nullptr);
  return 0;
}
