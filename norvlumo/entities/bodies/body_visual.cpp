#include "norvlumo/entities/bodies/body_visual.h"

#include "norvlumo/cgr/tessellation_values.h"

int norvlumo::SetBodyVisualData(CCatiaV5File& document, const FeatureEntity* entity, TessellatedKind kind,
                                const KvWBodyTess* tessellation) {
  constexpr KvWColor kNoFaceColor{210, 210, 255};
  constexpr KvWColor kCloudFaceColor{190, 155, 105};
  if (const int refusal = CheckTessellation(tessellation, kind != TessellatedKind::kSheet)) return refusal;

  CgrVisualRecord record{.body = TakeTessellation(document, *tessellation, kNoFaceColor),
                         .isOfCloud = kind == TessellatedKind::kCloud};
  if (record.isOfCloud) {
    for (CBodyCGRFace& face : record.body.faces) Paint(face.color, kCloudFaceColor);
  }
  if (entity != nullptr) {
    record.feature = static_cast<int>(entity->SpecId());
    record.body.elementId = entity->GeometryId();
  }
  document.visualRecords.push_back(std::move(record));
  return 0;
}
