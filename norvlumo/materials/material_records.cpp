#include "norvlumo/materials/material_records.h"

#include <algorithm>

#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo {
namespace {

constexpr Release kLastMaterialForm = kR20;  // later releases keep it
constexpr int kFamilyRecord = 3;
constexpr ObjectIdentity kIdentityInPart{9, 0, 0x90130000, "0000000000001220"};
constexpr ObjectIdentity kIdentityElsewhere{9, 0, 0x550A0000, "0000000000001118"};

struct FeatureVersion {
  std::string_view typeCode;
  int number;
};
constexpr FeatureVersion kFeatureVersionInPart{"8058760000E8C41C", 100};
constexpr ByRelease<FeatureVersion> kFeatureVersionElsewhere{
    {kR10, {"802DDB0000E8D41C", 100}}, {kR13, {"80AE280300E8C41C", 140}}, {kR14, {"802DDB0000E8D41C", 100}},
    {kR15, {"8032DB0000E8D41C", 100}}, {kR16, {"8053760000E8C41C", 150}}, {kR20, {"8053760000E8C41C", 180}}};

}  // namespace

const char* MaterialName(const KvWMaterial& material) {
  return material.name == nullptr || *material.name == '\0' ? "New Material" : material.name;
}

MaterialRecords::MaterialRecords(CCatiaV5File& document, const MaterialLinks& links)
    : kind_(document.kind),
      libraryIdentifier_(document.linkedMaterialIdentifier),
      links_(links),
      target_{.stream = document.IsProduct() ? document.specStreams.productMaterials
                                             : document.specStreams.materials,
              .release = std::min(document.release, kLastMaterialForm),
              .typeIds = unusedTypeIds_,
              .identifiers = document.objectIdentifiers,
              .sequenceNumbers = document.sequenceNumbers,
              .identity = IsPart() ? kIdentityInPart : kIdentityElsewhere} {
  if (!target_.stream.entries.empty()) return;
  WriteCatalogManager();
  target_.stream.At(1).staysRecord = true;
  if (IsLibrary()) WriteLibrary();
}

void MaterialRecords::Stamp(FeatureRecord& record, std::string_view id, std::string_view secondStamp) const {
  if (IsPart()) {
    record.Identify("8008734749", secondStamp, id);
  } else {
    record.entry.object.typeCode = "81";
  }
}

void MaterialRecords::Identify(FeatureRecord& record) const {
  if (!IsPart()) record.entry.object.typeCode = "80BF2A0000";
  record.Identify();
}

void MaterialRecords::GiveType(FeatureRecord& record, const Type& type) {
  const std::string definition = TypeDefinition(type.catalog, type.number, type.stamp);
  SetType(record.entry.object, {type.key, type.link, {{kR10, definition}}}, target_.stream.dictionary,
          GetRelease());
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
  // The role of a literal is its prototype.
  data.size =
      DataSize(GetRelease(), record.entry.object.typeIndex,
               (owner.empty() ? kNoRelations : kWithOwner) | (isLiteral ? kWithPrototype : kNoRelations));
  if (GetRelease() >= kR18) {
    data.firstHex = record.TypeNumber() + owner;
  } else {
    data.firstHex = owner + (HasOlderForm() && data.attributes.empty() ? "FEFE" : "FE");
  }
  return record.Append();
}

void MaterialRecords::WriteCatalogManager() {
  FeatureRecord manager(target_, {.name = "catalogManager",
                                  .typeCode = "80BF2A0000",
                                  .className = kCatalogManagerType,
                                  .classKind = 1,
                                  .classFlags = 4,
                                  .objectClass = 20});
  manager.Identify();
  manager.Attributes({{"catalogLinks", OlderPartOr("8005390000E8E018", "80DF190000E8E018"),
                       FileLinksValue(links_.managed, GetRelease())}});
  MakeCatalogManager(manager.entry, GetRelease());
  manager.Append();
}

void MaterialRecords::WriteLibrary() {
  FeatureRecord library(
      target_,
      {.name = "Library", .typeCode = "80BF2A0000", .className = "LibraryFeature", .classFlags = 12});
  library.Identify();
  GiveType(library, {"Library", catalog_ids::kMaterial, links_.material, 3, "C2A6D63A"});
  library.Attributes({{"CurrentTabPage", "82E8C01C", Stored(1)}, {"FamilyList", "82E8E41A", "FEFEFE"}});
  AddRun(library, "FamilyList", library.number + 1, 1);
  Finish(library, "");

  FeatureRecord family(
      target_,
      {.name = "NewFamily", .typeCode = "80BF2A0000", .className = "FamilyFeature", .classFlags = 12});
  family.Identify();
  GiveType(family, {"NewFamily", catalog_ids::kMaterial, links_.material, 4, "C2A6D63A"});
  AddText(family, "Label", "81E8D412", "NewFamily");
  family.Attributes({{"MaterialList", "8056837C3DE8E41A", "FEFEFE"}});
  family.entry.staysRecord = true;  // it lists the materials in the end
  Finish(family, EncodeInteger(library.number));
}

void MaterialRecords::FillFamilyMaterialList() {
  std::string members = familyMaterials_.empty() ? "" : "81";
  for (const int material : familyMaterials_) members += EncodeInteger(material) + "81";
  target_.stream.At(kFamilyRecord)
      .data.AddAttribute("MaterialList", EncodeInteger(static_cast<int>(familyMaterials_.size())),
                         members + "FE");
}

int MaterialRecords::WriteMaterial(const KvWMaterial& material) {
  const int feature = WriteFeature(MaterialName(material));
  WriteRendering(material.rendering);
  WriteDrafting();
  WriteAnalysis(material.analysis);
  return feature;
}

// The older form spells a name out where it stands first, so there no record can be written ahead of another.
void MaterialRecords::PackRecords() {
  constexpr std::size_t kWorthPacking = 64;  // the records of some five materials
  if (HasOlderForm()) return;
  const std::uint32_t first = target_.stream.FirstBehindPacked();
  if (target_.stream.From(first).size() < kWorthPacking) return;
  PackOsmxForm(target_.stream, first, GetRelease(),
               IsPart() ? spec_profiles::kMaterials : spec_profiles::kOtherMaterials);
}

int MaterialRecords::WriteFeature(std::string_view name) {
  FeatureRecord record(target_, {.name = "NewMaterial",
                                 .typeCode = "8032D0D739",
                                 .className = "MaterialFeature",
                                 .classFlags = 12,
                                 .objectClass = 5});
  SpecObjectRecord& object = record.entry.object;
  Identify(record);
  GiveType(record, {"NewMaterial", catalog_ids::kMaterial, links_.material, 5, "C2A6D63A"});
  if (GetRelease() <= kR13) {
    object.extraHex = EncodeInteger(-1);
  } else {
    object.rootMark = 1;
  }
  // The icons of a library stand in a row.
  const double x = IsLibrary() ? 100.0 * static_cast<double>(familyMaterials_.size()) + 50.0 : 70.0;
  record.Attributes(
      {{"PixmapX", "81E9D40704", Stored(x)},
       {"PixmapW", OlderPartOr("805E450000E8D41C", "8018510000E8D41C"), Stored(70)},
       {"PixmapY", OlderPartOr("81E8C407", "8053D30000E8C407"), Stored(IsLibrary() ? -110.0 : 70.0)},
       {"PixmapH", OlderPartOr("805F450000E8D41C", "8019510000E8D41C"), Stored(70)},
       {"ApplicativeSpecList", OlderPartOr("8031D0D739E8E41A", "8056837C3DE8E41A"), "FEFE"}});
  SpecAttributeRecord& sides = object.AddAttribute("ApplicativeNameList", "81E8F412", "8481");
  for (const std::string_view side : {"Rendering", "Drafting", "Analysis"}) {
    sides.value += EncodeTextValue(sides, side, GetRelease(), target_.stream.dictionary.names);
  }
  sides.value += "FE";
  AddText(record, "Label", "81E8D412", name);
  const FeatureVersion version = IsPart() ? kFeatureVersionInPart : kFeatureVersionElsewhere[GetRelease()];
  record.Attributes({{"Comment", "81E8D412", "FEFE"}, {"Version", version.typeCode, Stored(version.number)}});
  record.EndAttributes();
  AddRun(record, "ApplicativeSpecList", record.number + 1, 3);
  if (!IsLibrary()) return Finish(record, "");
  return familyMaterials_.emplace_back(Finish(record, EncodeInteger(kFamilyRecord)));
}

void MaterialRecords::WriteDrafting() {
  FeatureRecord record(target_, {.name = "DrwSpec",
                                 .typeCode = "802BCCE739",
                                 .className = "DrwFeatureMaterial",
                                 .classFlags = 8,
                                 .objectClass = 1});
  Stamp(record, "805D3DD14B");
  GiveType(record, {"DrwSpec", catalog_ids::kDrafting, links_.drafting, 120, "0B214137"});
  if (GetRelease() == kR10) record.entry.object.objectClass = 5;
  record.entry.object.rootMark = 1;
  AddText(record, "Comment", "81E8C012", "");
  record.Attributes({{"Pattern", OlderPartOr("80E8380000E8C01A", "80A0280300E8C01A"), "FEFEFE"}});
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
  GiveType(record, {"Pattern", catalog_ids::kDrafting, links_.drafting, 76, "D3A7EF35"});
  if (HasOlderForm()) record.entry.object.dataBlock += "FE";  // no attributes
  record.entry.object.rootMark = 1;
  Finish(record, EncodeInteger(record.number - 2));
}

}  // namespace norvlumo
