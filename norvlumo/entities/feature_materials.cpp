// Materials of curves. A literal names the material; the material itself stands in a stream of its own.
#include <utility>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/entities/feature_entity.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/session/accepted_material.h"

namespace norvlumo {

int FeatureEntity::SetMaterial(const KvWMaterial& material) {
  CCatV5Part& part = Part();
  if (materialSet_) return codes::kMaterialSetBefore;
  if (!IsAnalysisAccepted(material, part.releaseIndex, kind_->firstAnalysisRelease))
    return codes::kAnalysisRefused;
  if (Entry() == nullptr) return -1;
  materialSet_ = true;

  KvWMaterial copy;
  CopyMaterialGeneric(&material, &copy);
  constexpr int kFirstShaderRelease = 9;
  const bool losesShader = copy.rendering.shader != nullptr && part.releaseIndex < kFirstShaderRelease;
  if (losesShader) delete std::exchange(copy.rendering.shader, nullptr);

  if (part.IsJournalOn()) part.LogMaterial(material, static_cast<int>(geometryId_));
  AddMaterialLiteral(copy.name);
  part.WriteMaterialRecords(copy, static_cast<int>(specId_));
  return losesShader ? -6104 : 0;
}

int FeatureEntity::SetMaterialLink(const KvWMaterialAsLink& material) {
  CCatV5Part& part = Part();
  if (materialSet_) return codes::kMaterialSetBefore;
  if (part.releaseIndex < kind_->firstLinkRelease) return codes::kNotInRelease;
  if (part.linkedMaterial == nullptr || Entry() == nullptr) return -1;
  if (material.GetReferenceMaterialID() < 0) return kind_->badReference;
  const std::string* name = part.linkedMaterial->GetMaterialName(material.GetReferenceMaterialID());
  if (name == nullptr) return codes::kBadMaterialLink;
  materialSet_ = true;

  if (part.IsJournalOn()) part.LogMaterial(material, static_cast<int>(geometryId_));
  AddMaterialLiteral(name->c_str());
  part.WriteMaterialLinkRecords(material, static_cast<int>(specId_));
  return 0;
}

// Links the feature to a new literal, which follows all others.
void FeatureEntity::AddMaterialLiteral(const char* name) {
  CCatV5Part& part = Part();
  const int feature = static_cast<int>(specId_);
  const int literal = static_cast<int>(part.specStreams.main.NextObjectNumber());
  part.content.materials = true;
  part.entityLiterals.emplace(feature, literal);

  // The end of the attributes moves on to the new last one.
  auto& [object, data, values] = *Entry();
  object.attributes.back().value = "FEFE";
  object.AddAttribute("MaterialLiteral", part.releaseIndex < 7 ? "800D390000E8C017" : "809F2B0100E8C017",
                      "FEFEFE");
  NameMaterialContainer(object);
  if (data.attributes.empty()) {
    object.objectClass = 0x11;
  } else {
    data.attributes.back().value.clear();
  }
  data.AddAttribute("MaterialLiteral", EncodeInteger(literal), "FE");
  part.CreateMaterialLiteral(feature, name, false);
}

}  // namespace norvlumo
