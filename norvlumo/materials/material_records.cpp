#include "norvlumo/materials/material_records.h"

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo {

std::string MaterialRecords::Stored(const Reals& values) {
  std::string text = EncodeInteger(static_cast<int>(values.size())) + "81";
  for (const double value : values) text += EncodeReal(value);
  return text + "FE";
}

std::string MaterialRecords::Definition(const Type& type) {
  std::string text = "2E0000001103" + std::string(type.catalog) + "07000000050009";
  AppendHexNumber(text, std::uint32_t{type.number});
  return text + "000C0000000000000000000004" + std::string(type.stamp);
}

// Only the records of a part have stamps without an identifier.
void MaterialRecords::Stamp(FeatureRecord& record, std::string_view id, std::string_view secondStamp) const {
  if (IsLibrary()) {
    record.entry.object.typeCode = "81";
  } else {
    record.Identify("8008734749", secondStamp, id);
  }
}

void MaterialRecords::Identify(FeatureRecord& record) const {
  if (IsLibrary()) record.entry.object.typeCode = "80BF2A0000";
  record.Identify();
}

void MaterialRecords::GiveType(FeatureRecord& record, const Type& type) {
  const std::string definition = Definition(type);
  SetType(record.entry.object, {type.key, type.link, {{0, definition}}}, target_.stream.dictionary,
          Release());
}

void MaterialRecords::AddText(FeatureRecord& record, std::string_view name, std::string_view typeCode,
                              std::string_view text) {
  // The older form gives the empty text no number.
  const bool isBare = text.empty() && HasOlderForm();
  SpecAttributeRecord& attribute = record.entry.object.AddAttribute(name, typeCode, isBare ? "01FE" : "FE");
  if (!isBare) attribute.valueName = text;
}

void MaterialRecords::AddRun(FeatureRecord& record, std::string_view name, int first, int count) {
  std::string members;
  for (int i = 0; i < count; ++i) members.append(EncodeInteger(first + i)).append(ByForm("", "81"));
  record.entry.data.AddAttribute(name, EncodeInteger(count) + "81", members + "FE");
}

int MaterialRecords::Finish(FeatureRecord& record, const std::string& owner) {
  SpecDataRecord& data = record.entry.data;
  const bool isLiteral = record.entry.object.literal != nullptr;
  if (Release() >= 8) {
    constexpr std::uint32_t kTyped = 2, kOwned = 16, kWithRole = 4;
    data.size = kTyped + (owner.empty() ? 0 : kOwned) + (isLiteral ? kWithRole : 0);
    data.firstHex = record.TypeNumber() + owner;
  } else {
    constexpr std::uint32_t kPerType = 16, kOwned = 4, kWithRole = 1;
    data.size =
        kPerType * record.entry.object.typeIndex + (owner.empty() ? 0 : kOwned) + (isLiteral ? kWithRole : 0);
    data.firstHex = owner + (HasOlderForm() && data.attributes.empty() ? "FEFE" : "FE");
  }
  return record.Append();
}

void MaterialRecords::WriteCatalogManager(std::initializer_list<int> catalogs) {
  FeatureRecord manager(target_, {.name = "catalogManager",
                                  .typeCode = "80BF2A0000",
                                  .className = kCatalogManagerType,
                                  .classKind = 1,
                                  .classFlags = 4,
                                  .objectClass = 20});
  manager.Identify();
  manager.entry.object.referenceFlag = 0x81;  // it has no type
  std::string links = EncodeInteger(static_cast<int>(catalogs.size())) + "81";
  for (const int link : catalogs) links.append(EncodeInteger(link)).append(ByForm("E8016F", "E8016F81"));
  manager.Attributes({{"catalogLinks", ByForm("8005390000E8E018", "80DF190000E8E018"), links + "FE"}});
  constexpr ByRelease<std::uint32_t> kDataSize{{0, 222}, {7, 4}, {8, 1}};
  manager.entry.data.size = kDataSize[Release()];
  if (HasOlderForm()) manager.entry.data.firstHex = "04FEFE";
  manager.DataAttributes({{kCatalogManagerType, "FEFEFE"}});
  manager.Append();
}

void MaterialRecords::WriteLibrary() {
  FeatureRecord library(
      target_,
      {.name = "Library", .typeCode = "80BF2A0000", .className = "LibraryFeature", .classFlags = 12});
  library.Identify();
  GiveType(library, {"Library", material_catalogs::kMaterial, links_.material, 3, "C2A6D63A"});
  library.Attributes({{"CurrentTabPage", "82E8C01C", Stored(1)}, {"FamilyList", "82E8E41A", "FEFEFE"}});
  AddRun(library, "FamilyList", library.number + 1, 1);
  Finish(library, "");

  FeatureRecord family(
      target_,
      {.name = "NewFamily", .typeCode = "80BF2A0000", .className = "FamilyFeature", .classFlags = 12});
  family.Identify();
  GiveType(family, {"NewFamily", material_catalogs::kMaterial, links_.material, 4, "C2A6D63A"});
  AddText(family, "Label", "81E8D412", "NewFamily");
  family.Attributes({{"MaterialList", "8056837C3DE8E41A", "FEFEFE"}});
  family_ = Finish(family, EncodeInteger(library.number));
}

void MaterialRecords::ListFamilyMaterials() {
  std::string members = familyMaterials_.empty() ? "" : "81";
  for (const int material : familyMaterials_) members += EncodeInteger(material) + "81";
  target_.stream.At(family_).data.AddAttribute(
      "MaterialList", EncodeInteger(static_cast<int>(familyMaterials_.size())), members + "FE");
}

int MaterialRecords::WriteMaterial(const KvWMaterial& material) {
  const int feature = WriteFeature(material.name);
  WriteRendering(material.rendering);
  WriteDrafting();
  WriteAnalysis(material.analysis);
  return feature;
}

int MaterialRecords::WriteFeature(const char* name) {
  FeatureRecord record(target_, {.name = "NewMaterial",
                                 .typeCode = "8032D0D739",
                                 .className = "MaterialFeature",
                                 .classFlags = 12,
                                 .objectClass = 5});
  SpecObjectRecord& object = record.entry.object;
  Identify(record);
  GiveType(record, {"NewMaterial", material_catalogs::kMaterial, links_.material, 5, "C2A6D63A"});
  if (Release() <= 3) {
    object.extraHex = EncodeInteger(-1);
  } else {
    object.rootMark = 1;
  }
  // The icons of a library stand in a row.
  const double x = IsLibrary() ? 100.0 * static_cast<double>(familyMaterials_.size()) + 50.0 : 70.0;
  record.Attributes({{"PixmapX", "81E9D40704", Stored(x)},
                     {"PixmapW", ByForm("805E450000E8D41C", "8018510000E8D41C"), Stored(70)},
                     {"PixmapY", ByForm("81E8C407", "8053D30000E8C407"), Stored(IsLibrary() ? -110.0 : 70.0)},
                     {"PixmapH", ByForm("805F450000E8D41C", "8019510000E8D41C"), Stored(70)},
                     {"ApplicativeSpecList", ByForm("8031D0D739E8E41A", "8056837C3DE8E41A"), "FEFE"}});
  SpecAttributeRecord& sides = object.AddAttribute("ApplicativeNameList", "81E8F412", "8481");
  for (const std::string_view side : {"Rendering", "Drafting", "Analysis"}) {
    if (HasOlderForm()) {
      ByteBuffer spelled;
      AppendCountedText(spelled, side);
      sides.value += BytesToHex(spelled.Bytes());
      sides.spelledNames.emplace_back(side);
    } else {
      sides.value += EncodeNameIndex(target_.stream.dictionary.names.Number(side));
    }
  }
  sides.value += "FE";
  AddText(record, "Label", "81E8D412", name == nullptr || *name == '\0' ? "New Material" : name);
  record.Attributes(
      {{"Comment", "81E8D412", "FEFE"},
       {"Version", IsLibrary() ? "8053760000E8C41C" : "8058760000E8C41C", Stored(IsLibrary() ? 150 : 100)}});
  record.EndAttributes();
  AddRun(record, "ApplicativeSpecList", record.number + 1, 3);
  if (!IsLibrary()) return Finish(record, "");
  return familyMaterials_.emplace_back(Finish(record, EncodeInteger(family_)));
}

void MaterialRecords::WriteDrafting() {
  FeatureRecord record(target_, {.name = "DrwSpec",
                                 .typeCode = "802BCCE739",
                                 .className = "DrwFeatureMaterial",
                                 .classFlags = 8,
                                 .objectClass = 1});
  Stamp(record, "805D3DD14B");
  GiveType(record, {"DrwSpec", material_catalogs::kDrafting, links_.drafting, 120, "0B214137"});
  if (Release() == 0) record.entry.object.objectClass = 5;
  record.entry.object.rootMark = 1;
  AddText(record, "Comment", "81E8C012", "");
  record.Attributes({{"Pattern", ByForm("80E8380000E8C01A", "80A0280300E8C01A"), "FEFEFE"}});
  record.DataAttributes({{"Pattern", EncodeInteger(record.number + 2), "FE"}});
  Finish(record, EncodeInteger(record.number - 2));
}

void MaterialRecords::WritePattern() {
  FeatureRecord record(target_, {.name = "Pattern",
                                 .typeCode = "8026D0D739",
                                 .className = "Pattern",
                                 .classFlags = 12,
                                 .objectClass = 5});
  Stamp(record, "805E3DD14B");
  GiveType(record, {"Pattern", material_catalogs::kDrafting, links_.drafting, 76, "D3A7EF35"});
  if (HasOlderForm()) record.entry.object.dataBlock += "FE";  // no attributes
  record.entry.object.rootMark = 1;
  Finish(record, EncodeInteger(record.number - 2));
}

void MaterialRecords::Apply(const MaterialReference& material, int inheritanceMode, std::string_view document,
                            int bearer) {
  constexpr ByRelease<std::string_view> kVersion{
      {0, "80F7380000E8C41C"}, {5, "802DDB0000E8D41C"}, {6, "8058760000E8C41C"}};
  constexpr std::string_view kPlacement =
      "8D81E7E8E8E8E7E8E8E8E7E62485166F6B182340E66232AF21E76E2240E60000000000003940FEFE";
  std::string reference =
      EncodeInteger(material.link) + "E5330000001103" + std::string(material.container) + "07000000050009";
  AppendHexNumber(reference, static_cast<std::uint32_t>(material.feature));
  reference += "0543415449410C000000000000000000000400000000FE";

  FeatureRecord placed(target_, {.name = "PositionedMaterial",
                                 .typeCode = "8033D0D739",
                                 .className = "PositionedMaterial",
                                 .classFlags = 4,
                                 .objectClass = 4});
  Stamp(placed, "80663DD14B");
  GiveType(placed, {"PositionedMaterial", material_catalogs::kMaterial, links_.material, 6, "C2A6D63A"});
  if (Release() == 0) placed.entry.object.objectClass = 20;
  placed.Attributes(
      {{"ApplicativeSpecList", ByForm("80F4380000E8F41A", "8015690000E8E41A"), "FEFE"},
       {"ApplicativeNameList", "81E9F41204", "FEFE"},
       {"MaterialLink", ByForm("80F6380000E8D418", "80872B0100E8D418"), reference},
       {"Inheritance", "C8E9D41C04", Stored(inheritanceMode)},
       {"Version", kVersion[Release()], Stored(100)},
       {"AsLink", ByForm("80F8380000E8C41C", "80892B0100E8C41C"), Stored(material.link != 0 ? 1 : 0)},
       {"FreeSpace01", "CDE9D41C04", "FEFE"},
       {"FreeSpace02", "CFE9D41C04", "FEFE"},
       {"Matrix", ByForm("8004390000E8E407", "80952B0100E8E407"), kPlacement}});
  Finish(placed, EncodeInteger(placed.number + 1));

  constexpr std::string_view kExtension = "PositionedMaterialExtension";
  FeatureRecord extension(target_, {.kind = ObjectKind::kExtension,
                                    .name = kExtension,
                                    .typeCode = "8034D0D739",
                                    .className = kExtension,
                                    .classKind = 6,
                                    .classFlags = 12,
                                    .objectClass = 5});
  Stamp(extension, "80673DD14B");
  GiveType(extension, {kExtension, material_catalogs::kExtension, links_.extension, 2});
  extension.entry.object.rootMark = 1;
  extension.Attributes(
      {{"PositionedMaterialLink", ByForm("800A390000E8C01A", "809C2B0100E8C01A"), "FEFEFE"}});
  extension.DataAttributes({{"PositionedMaterialLink", EncodeInteger(placed.number), "FE"}});
  Finish(extension, EncodeInteger(extension.number + 1));

  FeatureRecord manager(target_, {.name = "CATSpecXMan",
                                  .typeCode = "8035D0D739",
                                  .className = "CATSpecXMan",
                                  .classFlags = 12,
                                  .objectClass = 5});
  Stamp(manager, "80683DD14B");
  GiveType(manager, {"CATSpecXMan", material_catalogs::kObjectSpecs, links_.objectSpecs, 2});
  manager.entry.object.rootMark = 1;
  manager.Attributes({{"ListOfExtensions", ByForm("8008390000E8E01A", "80C5280300E8E01A"), "FEFEFE"}});
  AddRun(manager, "ListOfExtensions", extension.number, 1);
  Finish(manager, "F6" + std::string(document) + EncodeInteger(bearer));
}

}  // namespace norvlumo
