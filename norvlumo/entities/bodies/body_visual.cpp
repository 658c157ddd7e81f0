#include "norvlumo/entities/bodies/body_visual.h"

#include <algorithm>
#include <array>
#include <optional>

#include "norvlumo/cgr/tessellation_values.h"
#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/bodies/body_shape.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {
namespace {

// Faces have numbers in the new method, ids in the old one.
bool HasItsFaces(const CCatV5Part& part, const KvWBodyTess& tessellation) {
  return std::ranges::all_of(
      HostItems(tessellation.FaceDetails, tessellation.nFaces), [&](const KvWFaceTess& face) {
        return face.FaceID < 1 || part.shellBuild->visual.faceIds.contains(face.FaceID) ||
               Find<CFace>(part, face.FaceID) != nullptr;
      });
}

// In a part faces without a colour have that of their kind; in a CGR document they have none.
FaceColors ColorsOf(const CCatiaV5File& document, const ShownBody& shown) {
  constexpr KvWColor kNone{210, 210, 255}, kOfSheets{243, 254, 177}, kOfClouds{190, 155, 105};
  if (!document.IsPart()) return {kNone};
  return {kNone, shown.isCloud ? kOfClouds : shown.isSolid ? kNone : kOfSheets};
}

}  // namespace
}  // namespace norvlumo

int norvlumo::SetBodyVisualData(CCatiaV5File& document, const FeatureEntity* entity, TessellatedKind kind,
                                const KvWBodyTess* tessellation) {
  if (const int refusal = CheckTessellation(tessellation, kind != TessellatedKind::kSheet)) return refusal;
  if (const auto* part = dynamic_cast<const CCatV5Part*>(&document);
      part != nullptr && kind != TessellatedKind::kCloud && !HasItsFaces(*part, *tessellation)) {
    return codes::kBadTessellation;
  }

  ShownBody shown{.isSolid = kind == TessellatedKind::kSolid, .isCloud = kind == TessellatedKind::kCloud};
  std::optional<SolidCells> cells;
  const auto* body = dynamic_cast<const BodyEntity*>(entity);
  if (body != nullptr) {
    shown.isSolid = body->IsSolid();
    shown.cells = &cells.emplace(CellsInPicture(static_cast<const CCatV5Part&>(document), body->Shells()));
  }
  CgrVisualRecord record{.body = TakeTessellation(document, *tessellation, ColorsOf(document, shown), shown),
                         .isOfCloud = shown.isCloud};
  if (body != nullptr && body->Box()) {
    const auto& [left, right, front, back, bottom, top] = *body->Box();
    record.body.boundingSphere =
        PointBounds()
            .Add(std::array{VisualPoint{left, front, bottom}, VisualPoint{right, back, top}})
            .Sphere();
  }
  if (entity != nullptr) {
    record.feature = static_cast<int>(entity->SpecId());
    record.body.elementId = entity->GeometryId();
    entity->ShowInBody();  // if it was made before the part was to be tessellated
  }
  document.visualRecords.push_back(std::move(record));
  return 0;
}
