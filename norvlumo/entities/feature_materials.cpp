// Materials of curves, sheets and solids.
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/entities/curves/wire_entity.h"
#include "norvlumo/entities/feature_entity.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {

int FeatureEntity::SetMaterial(const KvWMaterial& material) {
  CCatV5Part& part = Part();
  if (materialSet_) return codes::kMaterialSetBefore;
  if (!IsAnalysisAccepted(material, part.release, kind_->firstAnalysisRelease))
    return codes::kAnalysisRefused;
  if (Entry() == nullptr) return -1;
  materialSet_ = true;

  if (part.IsJournalOn()) part.LogMaterial(material, static_cast<int>(geometryId_));
  auto copy = std::make_unique<KvWMaterial>();
  CopyMaterialGeneric(&material, copy.get());
  ApplyMaterial(std::move(copy));
  // A solid loses its shader silently, as its body would.
  return LosesShader(material, part.release) && !kind_->isSolid ? codes::kShaderDropped : 0;
}

int FeatureEntity::SetMaterialLink(const KvWMaterialAsLink& material) {
  CCatV5Part& part = Part();
  if (materialSet_) return codes::kMaterialSetBefore;
  if (part.release < kind_->firstLinkRelease)
    return kind_->isSolid ? codes::kBadMaterialLink : codes::kNotInRelease;
  if (!part.content.linkedMaterial || Entry() == nullptr) return -1;
  if (material.GetReferenceMaterialID() < 0) return kind_->badReference;
  if (NameOfMaterial(part, material) == nullptr) return codes::kBadMaterialLink;
  materialSet_ = true;

  if (part.IsJournalOn()) part.LogMaterial(material, static_cast<int>(geometryId_));
  ApplyMaterial(std::make_unique<KvWMaterialAsLink>(material));
  return 0;
}

// Links the feature to a new literal, which follows all others.
void FeatureEntity::ApplyMaterial(std::unique_ptr<KvWMaterialGeneric> material) {
  CCatV5Part& part = Part();
  const int feature = static_cast<int>(specId_);
  if (Bearer() != feature) return part.SetBodyMaterial(Bearer(), std::move(material));
  const int literal = part.CreateMaterialLiteral(feature, NameOfMaterial(part, *material), false);
  part.entityLiterals.emplace(feature, literal);

  SpecObjectRecord& object = Entry()->object;
  SpecDataRecord& data = Entry()->data;
  AddMaterialLiteralLink(object);
  if (data.links.empty()) object.objectClass = 0x11;
  data.Link("MaterialLiteral", literal);
  part.WriteMaterialRecords(*material, feature);
}

// Unlike bodies, curves keep no negative components either.
void WireEntity::ApplyMaterial(std::unique_ptr<KvWMaterialGeneric> material) {
  if (auto* full = dynamic_cast<KvWMaterial*>(material.get())) {
    KvWLighting& light = full->rendering.lighting;
    for (KvWColor* color :
         {&light.ambientColor, &light.diffuseColor, &light.specularColor, &light.transparencyColor}) {
      if (!IsColor(*color)) *color = kWhite;
    }
  }
  FeatureEntity::ApplyMaterial(std::move(material));
}

}  // namespace norvlumo
