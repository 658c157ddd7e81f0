// The entity handles that a part interface hands out.
#include <cstddef>
#include <iterator>
#include <memory>
#include <utility>

#include "norvlumo/api/entities/line.h"
#include "norvlumo/api/entities/point.h"
#include "norvlumo/api/result_codes.h"
#include "norvlumo/entities/line.h"
#include "norvlumo/entities/point.h"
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
  if (found == nullptr || part.HasBodyHandle(body)) return false;
  if (found->kind != BodyKind::kHybridBody && found->kind != BodyKind::kPartBody) return false;
  part.AddBodyHandle(body);
  return true;
}

// Makes a handle that is bound to the part and the body.
using Maker = std::unique_ptr<CKvWEntity> (*)(CCatV5Part& part, int body);

// By kind. A kind without maker cannot be created yet.
struct EntityKind {
  BodyCheck check;  // null: the body does not matter here
  Maker make;
};
constexpr EntityKind kKinds[] = {
    {IsWireBody, MakeBoundHandle<CKvWPoint3D, CPoint3D>},
    {IsWireBody, MakeBoundHandle<CKvWLine3D, CLine3D>},
    {IsWireBody, nullptr},        // 2 CKvWCircle3D
    {IsWireBody, nullptr},        // 3 CKvWEllipse3D
    {IsWireBody, nullptr},        // 4 CKvWBSpline3D
    {IsWireBody, nullptr},        // 5 CKvWCompositeCurve
    {nullptr, nullptr},           // 6 CKvWPlanarSurface
    {nullptr, nullptr},           // 7 CKvWCylindricalSurface
    {nullptr, nullptr},           // 8 CKvWConicalSurface
    {nullptr, nullptr},           // 9 CKvWSphericalSurface
    {nullptr, nullptr},           // 10 CKvWToroidalSurface
    {nullptr, nullptr},           // 11 CKvWBSplineSurface
    {nullptr, nullptr},           // 12 CKvWEdgeLine
    {nullptr, nullptr},           // 13 CKvWEdgeArc
    {nullptr, nullptr},           // 14 CKvWEdgeSpline
    {nullptr, nullptr},           // 15 CKvWEdgeNURBS
    {nullptr, nullptr},           // 16 CKvWEdgeCurve
    {nullptr, nullptr},           // 17 CKvWPOEC
    {nullptr, nullptr},           // 18 CKvWLoop
    {nullptr, nullptr},           // 19 CKvWFace
    {nullptr, nullptr},           // 20 CKvWShell
    {nullptr, nullptr},           // 21 CKvWVolume
    {nullptr, nullptr},           // 22 CKvWLump
    {IsWireBody, nullptr},        // 23 CKvWSheetBody
    {TakeSolidBody, nullptr},     // 24 CKvWSolidBody
    {IsWireBodyOrNone, nullptr},  // 25 CKvWAxisSystem
    {IsWireBody, nullptr},        // 26 CKvWCloudOfPoint
    {IsWireBody, nullptr},        // 27 CKvWCloudMesh
    {IsBody, nullptr},            // 28 CKvWSolidBody
    {nullptr, nullptr},           // 29 CKvWCloudPointSet
    {nullptr, nullptr},           // 30 CKvWCloudGeomEntity
    {IsWireBody, nullptr},        // 31 CKvWCloudGeomBody
};

}  // namespace

int CKvWCATPartInside::CreateKvWEntity(int kind, CKvWEntity*& entity, int body) {
  if (kind < 0 || static_cast<std::size_t>(kind) >= std::size(kKinds)) {
    entity = nullptr;
    return -12000;
  }
  return norvlumo::Guarded(codes::kFailed, [&] {
    const auto& [check, make] = kKinds[kind];
    if (check != nullptr && !check(*document_, body)) return -12001;
    if (make == nullptr) return codes::kFailed;
    entity = make(*document_, body).release();
    return 0;
  });
}

int CKvWCATPartInside::RemoveEntity(CKvWEntity*& entity) {
  delete std::exchange(entity, nullptr);
  return 0;
}
