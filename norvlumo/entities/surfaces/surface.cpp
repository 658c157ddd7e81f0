#include "norvlumo/entities/surfaces/surface.h"

#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/surfaces/surface_mesh.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/shell_assembly.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {

int SurfaceEntity::Copy() const {
  ByteBuffer values;
  values.Raw(values_);
  const auto copy = std::make_shared<SurfaceEntity>(Part(), type_);
  copy->limits_ = limits_;
  copy->axis_ = axis_;
  copy->faceAxes_ = faceAxes_;
  copy->exact_ = exact_;
  return copy->QueueBare(recordType_, std::move(values), shape_);
}

int SurfaceEntity::AddToSelectionSet(int set) {
  if (!IsInRange(set, 1, Part().GetSelectionSetCount())) return codes::kSelectionRefused;
  return Forward(&CCatV5Entity::AddToSelectionSet, set);
}

int SurfaceEntity::SetParameter(const KvWParameter& parameter) {
  return feature_ == nullptr ? codes::kTakesNoParameters : feature_->SetParameter(parameter);
}

bool SurfaceEntity::CanStandAlone() const {
  return !body_ || Part().LookupBodyType(*body_) != BodyKind::kPartBody;
}

int SurfaceEntity::QueueBare(record_type::Code type, ByteBuffer values, SurfaceShape shape) {
  recordType_ = type;
  values_ = values.Take();
  shape_ = std::move(shape);
  // The id before a surface stays free and, but for a plane, the one after it.
  return Queue(type_ == EntityType::kPlanarSurface ? 2 : 3, 1);
}

int SurfaceEntity::CreateSurfaceBody(record_type::Code type, ByteBuffer values, SurfaceShape shape,
                                     const SurfacePatch& patch, const char* name, const RevolvedFace* shown) {
  CCatV5Part& part = Part();
  const OwnShellBuild ownBuild(part);
  const int surface = QueueBare(type, std::move(values), std::move(shape));
  std::vector<int> pcurves, edgeCurves;
  for (const PlaneLine& side : patch.sides) pcurves.push_back(Make<CEdgeLine>(part, surface, side));
  for (std::size_t i = 0; i < pcurves.size(); ++i) {
    edgeCurves.push_back(MakeBorderCurve(part, pcurves[i], patch.sides[i].limits));
  }
  LoopDraft loop;
  for (const auto [side, isForward] : patch.loop)
    loop.uses.push_back({pcurves[side], edgeCurves[side], isForward});
  const ShellFace face{{part.shellBuild->TakeNumber(), {loop}, patch.orientation}, patch.orientation};
  const int shell = AssembleShell(part, {&face, 1}, ShellKind::kSheet, AssemblyPass::kFirst).id;

  const auto sheet = std::make_shared<CSheetBody>(part, body_);
  feature_ = sheet;
  const int id = sheet->Create({&shell, 1}, {}, name);
  if (id >= 0 && shown != nullptr && part.IsVisualizationEnabled())
    BuildVisualTessellation(*shown, *sheet, face.draft.number, edgeCurves);
  return id;
}

void SurfaceEntity::AppendRecords(GeometryRecords& records) const {
  records.Begin(recordType_, geometryId_, {}).Raw(values_);
}

}  // namespace norvlumo
