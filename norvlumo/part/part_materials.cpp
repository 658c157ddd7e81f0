// The material stream of a part, and the links to the catalogs and images that it needs.
#include <algorithm>

#include "norvlumo/containers/container_classes.h"
#include "norvlumo/containers/document_locator.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"

namespace norvlumo {
namespace {

// Gives the number of the last link.
int LinkMaterialCatalogs(DocumentLinks& links) {
  if (const int known = links.FindCatalog(FeatureCatalog::kMaterial); known >= 0) return known;
  return links.AddCatalog(FeatureCatalog::kMaterial,
                          {
                              PartLinkText({"Material.feat"}, 2),
                              PartLinkText({"ObjectSpecsModeler.feat"}, 1),
                              PartLinkText({"ObjectSpecsModeler.feat", material_catalogs::kObjectSpecs}, 1),
                              PartLinkText({"Material.feat", material_catalogs::kMaterial}, 2),
                              PartLinkText({"MaterialExt.feat", material_catalogs::kExtension}, 6),
                              PartLinkText({"AnalysisMaterial.feat", material_catalogs::kAnalysis}, 2),
                              PartLinkText({"DraftCatalog.feat", material_catalogs::kDrafting}, 6),
                              PartLinkText({.type = "CATUnloadable"}, 4),
                          });
}

int LinkShaderCatalog(DocumentLinks& links) {
  links.Add(PartLinkText({"CATRmaCatalog.feat"}, 1));
  // The link by name alone ends with a number of another tag than all others.
  constexpr std::size_t kTagOfUses = 22;
  return links.Add(
      PartLinkText({"CATRmaCatalog.feat", material_catalogs::kShaders}, 1).replace(kTagOfUses, 2, "22"));
}

int LinkImageFile(DocumentLinks& links, std::string_view path) {
  if (const int known = links.FindPath(path); known >= 0) return known;
  const int link = links.Add(PartLinkText(HyperlinkLocator(path), 1, LinkType::kDocument));
  links.NotePath(std::string(path), link);
  return link;
}

// Begins the stream when it is empty.
MaterialRecords MaterialRecordsOf(CCatV5Part& part) {
  const int last = LinkMaterialCatalogs(part.links);
  MaterialRecords records(
      {.stream = part.specStreams.materials,
       .releaseIndex = std::min(part.releaseIndex, MaterialRecords::kLastForm),
       .typeIds = part.materialTypeIds,
       .identifiers = part.objectIdentifiers,
       .sequenceNumbers = part.sequenceNumbers,
       .identity = {.streamKind = 9, .timeStamp = 0, .code = 0x90130000, .prefix = "0000000000001220"}},
      {.objectSpecs = last - 5,
       .material = last - 4,
       .extension = last - 3,
       .analysis = last - 2,
       .drafting = last - 1,
       .unloadable = last,
       .literals = 9},
      [&part](std::string_view path) { return LinkImageFile(part.links, path); });
  if (part.specStreams.materials.entries.empty()) records.WriteCatalogManager({1, 10, last - 7, last - 6});
  return records;
}

}  // namespace
}  // namespace norvlumo

int CCatV5Part::WriteMaterialRecords(const KvWMaterial& material, int owner) {
  norvlumo::MaterialRecords records = norvlumo::MaterialRecordsOf(*this);
  const int feature = records.WriteMaterial(material);
  records.Apply({.container = norvlumo::part_containers::kMaterials.identifier, .feature = feature},
                material.inheritanceMode, specContainer.hex, owner);
  if (records.Holds(material.rendering.shader)) {
    if (shaderCatalogLink == 0) shaderCatalogLink = norvlumo::LinkShaderCatalog(links);
    records.WriteShader(*material.rendering.shader, feature, shaderCatalogLink);
  }
  return 0;
}

int CCatV5Part::WriteMaterialLinkRecords(const KvWMaterialAsLink& material, int owner) {
  norvlumo::MaterialRecordsOf(*this).Apply(
      {materialLink, linkedMaterialIdentifier, material.referenceMaterialId}, material.inheritanceMode,
      specContainer.hex, owner);
  return 0;
}

// A first body that is a geometrical set cannot take a link.
int CCatV5Part::LinkFirstBodyMaterial(const KvWMaterialGeneric& material) {
  const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material);
  if (link == nullptr) return -1;
  if (mainBodyKind != norvlumo::BodyKind::kPartBody && mainBodyKind != norvlumo::BodyKind::kHybridBody)
    return -1;
  const int feature = GetBodyFeatureId(1);
  if (!pendingMaterials.contains(feature)) {
    // The end of the attributes moves on to the new last one.
    SpecObjectRecord& body = specStreams.main.At(feature).object;
    std::string& last = body.attributes.back().value;
    last.resize(last.size() - 2);
    body.AddAttribute("MaterialLiteral", "809F2B0100E8C017", "FEFEFE");
    norvlumo::NameMaterialContainer(body);
  }
  pendingMaterials[feature] = std::make_unique<KvWMaterialAsLink>(*link);
  content.materials = true;
  return 0;
}
