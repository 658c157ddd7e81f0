// What ties a material to its bearer: the positioned material, an extension that owns it, and the manager of
// the bearer's extensions, which alone names the bearer.
#include <algorithm>

#include "norvlumo/materials/material_records.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/parameter_literal.h"

namespace norvlumo {
namespace {

constexpr std::string_view kTexturePlacement =
    "8D81E7E8E8E8E7E8E8E8E7E62485166F6B182340E66232AF21E76E2240E60000000000003940FE";

// The type codes of a positioned material.
struct PositionedCodes {
  ByRelease<AttributeHead> sides, sideNames, link, version, asLink, matrix;
};
constexpr PositionedCodes kPositionedInPart{
    .sides = {{kR10, {1, "F41A"}}, {kR17, {1, "E41A"}}},
    .sideNames = {{kR10, {0, "F41204"}}},
    .link = {{kR10, {1, "D418"}}, {kR17, {1, "D418"}}},
    .version = {{kR10, {1, "C41C"}}, {kR15, {1, "D41C"}}, {kR16, {1, "C41C"}}},
    .asLink = {{kR10, {1, "C41C"}}, {kR17, {1, "C41C"}}},
    .matrix = {{kR10, {1, "E407"}}, {kR17, {1, "E407"}}}};
constexpr PositionedCodes kPositionedInProduct{
    .sides = {{kR10, {1, "F41A"}}, {kR17, {1, "E41A"}}},
    .sideNames = {{kR10, {0, "F41204"}}, {kR17, {0, "F412"}}},
    .link = {{kR10, {1, "D418"}}},
    .version = {{kR10, {1, "C41C"}}, {kR15, {1, "D41C"}}, {kR16, {1, "C41C"}}},
    .asLink = {{kR10, {1, "C41C"}}, {kR17, {1, "D41C"}}},
    .matrix = {{kR10, {1, "E407"}}, {kR17, {1, "F407"}}}};

}  // namespace

const char* NameOfMaterial(const CCatiaV5File& document, const KvWMaterialGeneric& material) {
  const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material);
  if (link == nullptr) return MaterialName(dynamic_cast<const KvWMaterial&>(material));
  const std::string* name = document.GetLinkedMaterialName(link->referenceMaterialId);
  return name == nullptr ? nullptr : name->c_str();
}

void SetMaterialLiteral(SpecObjectRecord& object, std::string_view name, Release release) {
  object.kind = ObjectKind::kLiteral;
  object.literal = BeginLiteral(KvW_STRING, release);
  object.literal->text = name;
}

std::string MaterialRecords::Stored(const MaterialReference& material) const {
  const ContainerClass& own = IsPart() ? part_containers::kMaterials : product_containers::kMaterials;
  const std::string link =
      material.isOfLibrary
          ? BareObjectLink(library_.identifier, static_cast<std::uint32_t>(material.feature), libraryDate_)
          : target_.identity.LinkTo(own, material.feature);
  return EncodeInteger(material.isOfLibrary ? links_.ReferTo(library_) : 0) + link + "FE";
}

int MaterialRecords::WritePositioned(const MaterialReference& material, int inheritanceMode) {
  FeatureRecord record(
      target_,
      {.name = "PositionedMaterial", .className = "PositionedMaterial", .classFlags = 4, .objectClass = 4});
  GiveType(record, {"PositionedMaterial", catalogs::kMaterial, 6, "C2A6D63A"});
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
                     {"Inheritance", {71, "D41C04"}},
                     {"Version", codes.version[GetRelease()], Stored(100)},
                     {"AsLink", codes.asLink[GetRelease()]},
                     {"FreeSpace01", {76, "D41C04"}, "FEFE"},
                     {"FreeSpace02", {78, "D41C04"}, "FEFE"},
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
  valueOf("AsLink") = Stored(material.isOfLibrary ? 1 : 0);
}

int MaterialRecords::Write(const KvWMaterialGeneric& material, const MaterialBearer& bearer) {
  if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material)) {
    return Apply({link->referenceMaterialId, true}, link->inheritanceMode, bearer);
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
                                    .className = kExtension,
                                    .classKind = 6,
                                    .classFlags = 12,
                                    .objectClass = 5});
  GiveType(extension, {kExtension, catalogs::kMaterialExtensions, 2});
  extension.entry.object.rootMark = 1;
  extension.Attributes({{"PositionedMaterialLink", {1, "C01A"}, "FEFE"}});
  extension.entry.data.Link("PositionedMaterialLink", positioned);
  Finish(extension, EncodeInteger(extension.number + 1));

  FeatureRecord manager(
      target_, {.name = "CATSpecXMan", .className = "CATSpecXMan", .classFlags = 12, .objectClass = 5});
  GiveType(manager, {"CATSpecXMan", catalogs::kObjectSpecs, 2});
  manager.entry.object.rootMark = 1;
  manager.Attributes({{"ListOfExtensions", {1, "E01A"}, "FEFE"}});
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
  GiveType(record, {kName, catalogs::kMaterial, 8, "4FD3C136"});
  record.Attributes({{"Matrix", {1, "E407"}, "FEFE"},
                     {"Type", {1, "D41C"}, Stored(3)},
                     {"MaterialLink", {1, "C418"}, "FEFE"}});
  record.entry.data.size = 68;
  record.entry.data.firstHex = EncodeInteger(record.number - 3) + "FE40FD83403AFD833AFE";
  record.Append();
}

}  // namespace norvlumo
