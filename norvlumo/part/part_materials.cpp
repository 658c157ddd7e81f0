// The materials of a part, its bodies and its entities. A literal among the features names each; the material
// itself stands in a stream of its own.
#include <memory>
#include <utility>

#include "norvlumo/materials/material_records.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"

int CCatV5Part::CreateMaterialLiteral(int owner, std::string_view materialName, bool inTree) {
  norvlumo::FeatureRecord literal = norvlumo::LiteralRecord(*this, KvW_STRING, {.name = "Material"});
  literal.entry.object.literal->text = materialName;
  literal.SetOwner(owner, inTree);
  return literal.Append();
}

norvlumo::MaterialLook CCatV5Part::LookOf(const KvWMaterialGeneric& material) const {
  if (const auto* full = dynamic_cast<const KvWMaterial*>(&material))
    return norvlumo::LookOf(full->rendering.lighting, full->inheritanceMode);
  const auto& link = dynamic_cast<const KvWMaterialAsLink&>(material);
  return norvlumo::LookOf(linkedMaterialLights.at(link.referenceMaterialId), link.inheritanceMode);
}

void CCatV5Part::WriteMaterialRecords(const KvWMaterialGeneric& material, int owner) {
  content.materials = true;
  materialLooks[owner] = LookOf(material);
  int& positioned = positionedMaterials[owner];
  positioned = norvlumo::MaterialRecords(*this).Write(
      material, {identity.Of(norvlumo::part_containers::kSpec).hex, owner, positioned});
}

// A set writes the material that it is created with at once, and so can have a literal already.
void CCatV5Part::WriteBodyMaterial(int owner, const KvWMaterialGeneric& material, int body) {
  const char* name = norvlumo::NameOfMaterial(*this, material);
  if (const auto literal = materialLiterals.find(owner); literal != materialLiterals.end()) {
    specStreams.main.At(literal->second).object.literal->text = name;
  } else {
    materialLiterals[owner] = CreateMaterialLiteral(owner, name, true);
    if (norvlumo::Body* holder = bodies.Find(body)) holder->members.push_back(materialLiterals[owner]);
  }
  WriteMaterialRecords(material, owner);
}

void CCatV5Part::SetBodyMaterial(int feature, std::unique_ptr<KvWMaterialGeneric> material) {
  if (!pendingMaterials.contains(feature) && !materialLiterals.contains(feature)) {
    norvlumo::AddMaterialLiteralLink(specStreams.main.At(feature).object);
  }
  pendingMaterials[feature] = std::move(material);
  content.materials = true;
}

int CCatV5Part::LinkFirstBodyMaterial(const KvWMaterialGeneric& material) {
  using enum norvlumo::BodyKind;
  const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material);
  // A first body that is a set follows an empty one for solids.
  const norvlumo::Body* body = bodies.Find(mainBodyKind == kPartBody || mainBodyKind == kHybridBody ? 1 : 2);
  if (link == nullptr || body == nullptr) return -1;
  SetBodyMaterial(body->featureId, std::make_unique<KvWMaterialAsLink>(*link));
  return 0;
}

// The part itself can get its link before there is a material document.
void CCatV5Part::SettleMaterials() {
  const auto dropped = std::erase_if(pendingMaterials, [this](const auto& pending) {
    return norvlumo::NameOfMaterial(*this, *pending.second) == nullptr;
  });
  if (dropped > 0) content.materials = !pendingMaterials.empty() || !positionedMaterials.empty();
}
