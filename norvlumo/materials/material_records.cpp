#include "norvlumo/materials/material_records.h"

#include <algorithm>

#include "norvlumo/records/product_record.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo {
namespace {

constexpr int kFamilyRecord = 3;

struct FeatureVersion {
  AttributeHead head;
  int number;
};
constexpr FeatureVersion kFeatureVersionInPart{{1, "C41C"}, 100};
constexpr ByRelease<FeatureVersion> kFeatureVersionElsewhere{
    {kR10, {{1, "D41C"}, 100}}, {kR13, {{1, "C41C"}, 140}}, {kR14, {{1, "D41C"}, 100}},
    {kR15, {{1, "D41C"}, 100}}, {kR16, {{1, "C41C"}, 150}}, {kR20, {{1, "C41C"}, 180}}};

std::span<const Catalog> ListedCatalogs(const CCatiaV5File& document) {
  using namespace catalogs;
  static constexpr Catalog kListed[] = {kLiterals, kMaterialExtensions, kMaterial, kObjectSpecs};
  static constexpr Catalog kListedByLibrary[] = {kLiterals, kAnalysis, kMaterialStartUps};
  if (document.kind == DocumentKind::kMaterial) return kListedByLibrary;
  return std::span(kListed).first(document.IsPart() && document.release < kR17 ? 4 : 2);
}

}  // namespace

const char* MaterialName(const KvWMaterial& material) {
  return material.name == nullptr || *material.name == '\0' ? "New Material" : material.name;
}

MaterialRecords::MaterialRecords(CCatiaV5File& document)
    : kind_(document.kind),
      library_{document.linkedMaterialPath, document.linkedMaterialIdentifier, "CATMaterial"},
      libraryDate_(document.linkedMaterialDate),
      links_(document.links),
      target_{.stream = document.IsProduct() ? document.specStreams.productMaterials
                                             : document.specStreams.materials,
              .release = document.release,
              .identity = document.identity} {
  if (!target_.stream.entries.empty()) return;
  WriteCatalogManager(target_, links_.List(target_.stream, ListedCatalogs(document), document.release));
  target_.stream.At(1).staysRecord = true;
  if (IsLibrary()) WriteLibrary();
}

void MaterialRecords::GiveType(FeatureRecord& record, const Type& type) {
  const std::string definition = TypeDefinition(type.catalog.identifier, type.number, type.stamp);
  SetType(record.entry.object, {type.key, links_.ByIdentifier(type.catalog), {{kR10, definition}}},
          target_.stream.dictionary, GetRelease());
}

void MaterialRecords::AddText(FeatureRecord& record, std::string_view name, const AttributeHead& head,
                              std::string_view text) {
  // The older form gives the empty text no number.
  const bool isBare = text.empty() && HasOlderForm();
  SpecAttributeRecord& attribute = record.entry.object.AddAttribute(name, head, isBare ? "01FE" : "FE");
  if (!isBare) attribute.valueName = text;
}

void MaterialRecords::AddRun(FeatureRecord& record, std::string_view name, int first, int count) {
  record.entry.data.Link(name, ObjectsBehind(first - 1, count));
}

int MaterialRecords::Finish(FeatureRecord& record, const std::string& owner) {
  SpecDataRecord& data = record.entry.data;
  const bool isLiteral = record.entry.object.literal != nullptr;
  // The role of a literal is its prototype.
  data.hasPrototype = isLiteral && GetRelease() >= kR21;
  data.size = DataSize(GetRelease(), record.entry.object.typeIndex,
                       (owner.empty() ? kNoRelations : kWithOwner) |
                           (isLiteral && !data.hasPrototype ? kWithPrototype : kNoRelations));
  if (GetRelease() >= kR18) {
    data.firstHex = (data.hasPrototype ? "" : record.TypeNumber()) + owner;
  } else {
    data.firstHex = owner + "FE";
  }
  return record.Append();
}

void MaterialRecords::WriteLibrary() {
  FeatureRecord library(target_, {.name = "Library", .className = "LibraryFeature", .classFlags = 12});
  GiveType(library, {"Library", catalogs::kMaterial, 3, "C2A6D63A"});
  library.Attributes({{"CurrentTabPage", {1, "C01C"}, Stored(1)}, {"FamilyList", {1, "E41A"}, "FEFE"}});
  AddRun(library, "FamilyList", library.number + 1, 1);
  Finish(library, "");

  FeatureRecord family(target_, {.name = "NewFamily", .className = "FamilyFeature", .classFlags = 12});
  GiveType(family, {"NewFamily", catalogs::kMaterial, 4, "C2A6D63A"});
  AddText(family, "Label", {0, "D412"}, "NewFamily");
  family.Attributes({{"MaterialList", {1, "E41A"}, "FEFE"}});
  family.entry.staysRecord = true;  // it lists the materials in the end
  Finish(family, EncodeInteger(library.number));
}

void MaterialRecords::FillFamilyMaterialList() {
  target_.stream.At(kFamilyRecord).data.Link("MaterialList", familyMaterials_);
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
  PackOsmxForm(target_.stream, first, GetRelease(), spec_profiles::kMaterials, target_.identity);
}

int MaterialRecords::WriteFeature(std::string_view name) {
  FeatureRecord record(
      target_, {.name = "NewMaterial", .className = "MaterialFeature", .classFlags = 12, .objectClass = 5});
  SpecObjectRecord& object = record.entry.object;
  GiveType(record, {"NewMaterial", catalogs::kMaterial, 5, "C2A6D63A"});
  if (GetRelease() <= kR13) {
    object.extraHex = EncodeInteger(-1);
  } else {
    object.rootMark = 1;
  }
  // The icons of a library stand in a row.
  const double x = IsLibrary() ? 100.0 * static_cast<double>(familyMaterials_.size()) + 50.0 : 70.0;
  record.Attributes({{"PixmapX", {0, "D40704"}, Stored(x)},
                     {"PixmapW", {1, "D41C"}, Stored(70)},
                     {"PixmapY", {1, "C407"}, Stored(IsLibrary() ? -110.0 : 70.0)},
                     {"PixmapH", {1, "D41C"}, Stored(70)},
                     {"ApplicativeSpecList", {1, "E41A"}, "FEFE"}});
  SpecAttributeRecord& sides = object.AddAttribute("ApplicativeNameList", {0, "F412"}, "8481");
  for (const std::string_view side : {"Rendering", "Drafting", "Analysis"}) {
    sides.value += EncodeTextValue(sides, side, GetRelease(), target_.stream.dictionary.names);
  }
  sides.value += "FE";
  AddText(record, "Label", {0, "D412"}, name);
  const FeatureVersion version = IsPart() ? kFeatureVersionInPart : kFeatureVersionElsewhere[GetRelease()];
  record.Attributes({{"Comment", {0, "D412"}, "FEFE"}, {"Version", version.head, Stored(version.number)}});
  AddRun(record, "ApplicativeSpecList", record.number + 1, 3);
  if (!IsLibrary()) return Finish(record, "");
  return familyMaterials_.emplace_back(Finish(record, EncodeInteger(kFamilyRecord)));
}

void MaterialRecords::WriteDrafting() {
  FeatureRecord record(
      target_, {.name = "DrwSpec", .className = "DrwFeatureMaterial", .classFlags = 8, .objectClass = 1});
  GiveType(record, {"DrwSpec", catalogs::kDrafting, 120, "0B214137"});
  if (GetRelease() == kR10) record.entry.object.objectClass = 5;
  record.entry.object.rootMark = 1;
  AddText(record, "Comment", {0, "C012"}, "");
  record.Attributes({{"Pattern", {1, "C01A"}, "FEFE"}});
  record.entry.data.Link("Pattern", record.number + 2);
  Finish(record, EncodeInteger(record.number - 2));
}

void MaterialRecords::WritePattern() {
  FeatureRecord record(target_,
                       {.name = "Pattern", .className = "Pattern", .classFlags = 12, .objectClass = 5});
  GiveType(record, {"Pattern", catalogs::kDrafting, 76, "D3A7EF35"});
  record.entry.object.rootMark = 1;
  Finish(record, EncodeInteger(record.number - 2));
}

}  // namespace norvlumo
