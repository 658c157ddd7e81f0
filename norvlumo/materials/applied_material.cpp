// What ties a material to its bearer: the positioned material, an extension that owns it, and the manager of
// the bearer's extensions, which alone names the bearer.
#include <algorithm>

#include "norvlumo/containers/container_classes.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {
namespace {

constexpr std::string_view kTexturePlacement =
    "8D81E7E8E8E8E7E8E8E8E7E62485166F6B182340E66232AF21E76E2240E60000000000003940FEFE";

// The type codes of a positioned material.
struct PositionedCodes {
  ByRelease<std::string_view> sides, sideNames, link, version, asLink, matrix;
};
constexpr PositionedCodes kPositionedInPart{
    .sides = {{kR10, "80F4380000E8F41A"}, {kR17, "8015690000E8E41A"}},
    .sideNames = {{kR10, "81E9F41204"}},
    .link = {{kR10, "80F6380000E8D418"}, {kR17, "80872B0100E8D418"}},
    .version = {{kR10, "80F7380000E8C41C"}, {kR15, "802DDB0000E8D41C"}, {kR16, "8058760000E8C41C"}},
    .asLink = {{kR10, "80F8380000E8C41C"}, {kR17, "80892B0100E8C41C"}},
    .matrix = {{kR10, "8004390000E8E407"}, {kR17, "80952B0100E8E407"}}};
constexpr PositionedCodes kPositionedInProduct{
    .sides = {{kR10, "80852B0100E8F41A"}, {kR17, "8085817C3DE8E41A"}},
    .sideNames = {{kR10, "81E9F41204"}, {kR17, "81E8F412"}},
    .link = {{kR10, "80872B0100E8D418"}},
    .version = {{kR10, "8032DB0000E8C41C"}, {kR15, "8032DB0000E8D41C"}, {kR16, "8058760000E8C41C"}},
    .asLink = {{kR10, "80892B0100E8C41C"}, {kR17, "80892B0100E8D41C"}},
    .matrix = {{kR10, "80952B0100E8E407"}, {kR17, "80952B0100E8F407"}}};

}  // namespace

const char* NameOfMaterial(const CCatiaV5File& document, const KvWMaterialGeneric& material) {
  const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material);
  if (link == nullptr) return MaterialName(dynamic_cast<const KvWMaterial&>(material));
  const std::string* name = document.GetLinkedMaterialName(link->referenceMaterialId);
  return name == nullptr ? nullptr : name->c_str();
}

void SetMaterialLiteral(SpecObjectRecord& object, std::string_view name, Release release) {
  object.firstStamp = "8008734749";
  object.SetFullIdentifier(part_containers::kMaterials.identifier);  // in a product, too
  object.kind = ObjectKind::kLiteral;
  object.literal = std::make_unique<SpecLiteral>();
  object.literal->hex = release < kR17 ? "FE849382FE" : "849382FE";
  object.literal->typeName = name;
}

std::string MaterialRecords::Stored(const MaterialReference& material) const {
  const ContainerClass& own = IsPart() ? part_containers::kMaterials : product_containers::kMaterials;
  const std::string_view container = material.link == 0 ? own.identifier : libraryIdentifier_;
  return EncodeInteger(material.link) + ObjectLink(container, static_cast<std::uint32_t>(material.feature)) +
         "FE";
}

int MaterialRecords::WritePositioned(const MaterialReference& material, int inheritanceMode) {
  FeatureRecord record(target_, {.name = "PositionedMaterial",
                                 .typeCode = "8033D0D739",
                                 .className = "PositionedMaterial",
                                 .classFlags = 4,
                                 .objectClass = 4});
  Stamp(record, "80663DD14B");
  GiveType(record, {"PositionedMaterial", catalog_ids::kMaterial, links_.material, 6, "C2A6D63A"});
  if (GetRelease() == kR10) record.entry.object.objectClass = 20;

  const PositionedCodes& codes = IsPart() ? kPositionedInPart : kPositionedInProduct;
  std::string sideNames = "FEFE";
  if (!IsPart() && !HasOlderForm()) {
    // One name: that of the list itself.
    sideNames =
        "8281" + EncodeNameIndex(target_.stream.dictionary.names.Number("ApplicativeNameList")) + "FE";
  }
  record.Attributes({{"ApplicativeSpecList", codes.sides[GetRelease()], "FEFE"},
                     {"ApplicativeNameList", codes.sideNames[GetRelease()], sideNames},
                     {"MaterialLink", codes.link[GetRelease()]},
                     {"Inheritance", "C8E9D41C04"},
                     {"Version", codes.version[GetRelease()], Stored(100)},
                     {"AsLink", codes.asLink[GetRelease()]},
                     {"FreeSpace01", "CDE9D41C04", "FEFE"},
                     {"FreeSpace02", "CFE9D41C04", "FEFE"},
                     {"Matrix", codes.matrix[GetRelease()], kTexturePlacement}});
  record.entry.staysRecord = true;  // its bearer may get another material
  Reapply(Finish(record, EncodeInteger(record.number + 1)), material, inheritanceMode);
  return record.number;
}

void MaterialRecords::Reapply(int positioned, const MaterialReference& material, int inheritanceMode) {
  const auto valueOf = [&](std::string_view name) -> std::string& {
    auto& attributes = target_.stream.At(positioned).object.attributes;
    return std::ranges::find(attributes, name, &SpecAttributeRecord::name)->value;
  };
  valueOf("MaterialLink") = Stored(material);
  valueOf("Inheritance") = Stored(inheritanceMode);
  valueOf("AsLink") = Stored(material.link != 0 ? 1 : 0);
}

int MaterialRecords::Write(const KvWMaterialGeneric& material, int libraryLink,
                           const MaterialBearer& bearer) {
  if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material)) {
    return Apply({link->referenceMaterialId, libraryLink}, link->inheritanceMode, bearer);
  }
  const auto& full = dynamic_cast<const KvWMaterial&>(material);
  const int feature = WriteMaterial(full);
  const int positioned = Apply({feature}, full.inheritanceMode, bearer);
  WriteShader(full, feature);
  PackRecords();
  return positioned;
}

int MaterialRecords::Apply(const MaterialReference& material, int inheritanceMode,
                           const MaterialBearer& bearer) {
  if (bearer.positioned != 0) {
    Reapply(bearer.positioned, material, inheritanceMode);
    return bearer.positioned;
  }
  const int positioned = WritePositioned(material, inheritanceMode);

  constexpr std::string_view kExtension = "PositionedMaterialExtension";
  FeatureRecord extension(target_, {.kind = ObjectKind::kExtension,
                                    .name = kExtension,
                                    .typeCode = "8034D0D739",
                                    .className = kExtension,
                                    .classKind = 6,
                                    .classFlags = 12,
                                    .objectClass = 5});
  Stamp(extension, "80673DD14B");
  GiveType(extension, {kExtension, catalog_ids::kMaterialExtensions, links_.extension, 2});
  extension.entry.object.rootMark = 1;
  extension.Attributes(
      {{"PositionedMaterialLink", OlderPartOr("800A390000E8C01A", "809C2B0100E8C01A"), "FEFEFE"}});
  extension.DataAttributes({{"PositionedMaterialLink", EncodeInteger(positioned), "FE"}});
  Finish(extension, EncodeInteger(extension.number + 1));

  FeatureRecord manager(target_, {.name = "CATSpecXMan",
                                  .typeCode = "8035D0D739",
                                  .className = "CATSpecXMan",
                                  .classFlags = 12,
                                  .objectClass = 5});
  Stamp(manager, "80683DD14B");
  GiveType(manager, {"CATSpecXMan", catalog_ids::kObjectSpecs, links_.objectSpecs, 2});
  manager.entry.object.rootMark = 1;
  manager.Attributes({{"ListOfExtensions", OlderPartOr("8008390000E8E01A", "80C5280300E8E01A"), "FEFEFE"}});
  AddRun(manager, "ListOfExtensions", extension.number, 1);
  Finish(manager, "F6" + std::string(bearer.container) + EncodeInteger(bearer.object));
  return positioned;
}

void MaterialRecords::WriteRenderingPositionedMaterialRecord() {
  constexpr std::string_view kName = "RenderingPositionedMaterial";
  FeatureRecord record(target_, {.name = kName,
                                 .className = IsPart() ? kName : "",
                                 .classFlags = std::uint8_t(IsPart() ? 4 : 0),
                                 .objectClass = 4});
  GiveType(record, {kName, catalog_ids::kMaterial, links_.material, 8, "4FD3C136"});
  record.Attributes({{"Matrix", "80A56D0000E8E407", "FEFE"},
                     {"Type", "809F6D0000E8D41C", Stored(3)},
                     {"MaterialLink", "80A26D0000E8C418", "FEFEFE"}});
  record.entry.data.size = 68;
  record.entry.data.firstHex = EncodeInteger(record.number - 3) + "FE40FD83403AFD833AFE";
  record.Append();
}

}  // namespace norvlumo
