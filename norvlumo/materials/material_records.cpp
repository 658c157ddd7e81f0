/*
 * A material becomes a run of records that refer to each other by number, and Finish gives each
 * its owner and appends it. The constructor begins an empty stream with the catalog manager,
 * followed in a library by the library and its family. Library materials are noted in
 * familyMaterials_ as they are written, and FillFamilyMaterialList puts them into the family at
 * the end. PackRecords is for the time when a material is complete with its shader.
 */
#include "norvlumo/materials/material_records.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// The catalog manager is record 1 and the library 2, so the family is 3. A further record before
// it would shift this number.
constexpr int kFamilyRecord = 3;
// Pixels, both ways. Parts and products store a material anew for each bearer: there an icon as large as in
// libraries would take ten times the room of all else.
constexpr int kIconSize = 8, kLibraryIconSize = 70;

std::string Pixel(const KvWColor& color) {
  return EncodeInteger(color.r) + EncodeInteger(color.g) + EncodeInteger(color.b);
}

// Three numbers for each pixel, the lowest row first.
std::string IconValue(int size, auto pixelAt) {
  // The count in front is of numbers, not of pixels: 192 for size 8 and 14700 for size 70.
  std::string value = EncodeInteger(3 * size * size) + "81";
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) value += pixelAt(x, y);
  }
  value += "FE";
  return value;
}

// The 64 pixels share one text, which the closure owns and hands out by reference.
std::string PlainIcon(const KvWColor& color) {
  return IconValue(kIconSize, [pixel = Pixel(color)](int, int) -> const std::string& { return pixel; });
}

// A ball on white, lit from the upper left.
std::string BallIcon(const KvWColor& color) {
  // The 65 shades are encoded once and then looked up, since the 4900 pixels keep repeating them.
  constexpr int kShades = 64;
  constexpr double kMiddle = (kLibraryIconSize - 1) / 2.0, kRadius = 27;
  // The vector has length 1, as 0.2304 + 0.36 + 0.4096 = 1. The light on a point of the unit ball
  // thus stays within 1 and the index of its shade within 64.
  constexpr KvWVector kLight{-0.48, 0.6, 0.64};
  std::array<std::string, kShades + 1> shades;
  for (int i = 0; i <= kShades; ++i) {
    // From a quarter of the colour to nearly white, where the ball reflects the light.
    constexpr double kDark = 0.25, kReflecting = 0.9;
    // For a component of 100, light 0 gives 25, light 0.9 gives 100 and light 1 about 224, four
    // fifths of the way from 100 to 255.
    const double light = double{1} * i / kShades,
                 diffuse = kDark + (1 - kDark) * std::min(light / kReflecting, 1.0),
                 reflected = std::max(light - kReflecting, 0.0) / (1 - kReflecting) * 0.8;
    const auto lit = [&](int component) {
      return static_cast<int>(component * diffuse + (255 - component) * reflected);
    };
    shades[static_cast<std::size_t>(i)] = Pixel({lit(color.r), lit(color.g), lit(color.b)});
  }
  const std::string white = Pixel(kWhite);
  return IconValue(kLibraryIconSize, [&](int column, int row) -> const std::string& {
    // Places the pixel on a ball of radius 1. What remains for the square of the depth is negative
    // outside the outline. Row 0 is the lowest, so y grows upwards.
    const double x = (column - kMiddle) / kRadius, y = (row - kMiddle) / kRadius, square = 1 - x * x - y * y;
    if (square < 0) return white;
    // The side turned away from the light would give a negative index; it gets shade 0 instead.
    const double light = std::max(Dot({x, y, std::sqrt(square)}, kLight), 0.0);
    return shades[static_cast<std::size_t>(light * kShades)];
  });
}

// For a part before R17 the four catalogs stand in the order of the four numbers that
// MaterialLinks::OfPart puts into managed. Keep both in step.
std::vector<Catalog> ListedCatalogs(const CCatiaV5File& document) {
  using namespace catalogs;
  if (document.kind == DocumentKind::kMaterial) return {kLiterals, kAnalysis, kComposites};
  if (document.IsPart() && document.release < kR17)
    return {kLiterals, kMaterialExtensions, kMaterial, kObjectSpecs};
  return {kLiterals, kMaterialExtensions};
}

}  // namespace

// Never null: a missing and an empty name both give the default. Otherwise the pointer is the
// material's own.
const char* MaterialName(const KvWMaterial& material) {
  return material.name == nullptr || *material.name == '\0' ? "New Material" : material.name;
}

MaterialRecords::MaterialRecords(CCatiaV5File& document)
    : kind_(document.kind),
      library_{document.linkedMaterialPath, document.linkedMaterialIdentifier, "CATMaterial"},
      libraryDate_(document.linkedMaterialDate),
      target_(document.FeaturesIn(document.IsProduct() ? document.specStreams.productMaterials
                                                       : document.specStreams.materials)) {
  // A stream with records has been begun before, and a second catalog manager must not be added to
  // it.
  if (!target_.stream.entries.empty()) return;
  WriteCatalogManager(target_, ListedCatalogs(document));
  target_.stream.At(1).staysRecord = true;
  if (IsLibrary()) WriteLibrary();
}

void MaterialRecords::AddText(FeatureRecord& record, std::string_view name, const AttributeHead& head,
                              std::string_view text) {
  // The older form gives the empty text no number.
  const bool isBare = text.empty() && HasOlderForm();
  SpecAttributeRecord& attribute = record.entry.object.AddAttribute(name, head, isBare ? "01FE" : "FE");
  if (!isBare) attribute.valueName = text;
}

void MaterialRecords::AddTexts(FeatureRecord& record, std::string_view name, const AttributeHead& head,
                               std::vector<std::string> texts) {
  record.entry.object.AddAttribute(name, head).texts = std::move(texts);
}

void MaterialRecords::AddRun(FeatureRecord& record, std::string_view name, int first, int count) {
  // ObjectsAfter wants the number before the run: first 12 and count 2 give 12 and 13.
  record.entry.data.Link(name, ObjectsAfter(first - 1, count));
}

// Call it last, since size and opening text depend on the type and the owner, and the record is
// appended here. An empty owner means none. Before R18 the text is the owner and FE, from then on
// the type number and the owner.
int MaterialRecords::Finish(FeatureRecord& record, const std::string& owner) {
  record.entry.data.size =
      DataSize(GetRelease(), record.entry.object.typeIndex, owner.empty() ? kNoRelations : kWithOwner);
  record.entry.data.firstHex = GetRelease() < kR18 ? owner + "FE" : record.TypeNumber() + owner;
  return record.Append();
}

void MaterialRecords::WriteLibrary() {
  FeatureRecord library(target_, {.name = "Library",
                                  .className = "LibraryFeature",
                                  .classFlags = kUnused,
                                  .type = {catalogs::kMaterial, "LibraryFeature"}});
  library.Attributes(
      {{"CurrentTabPage", {1, kInteger}, Stored(1)}, {"FamilyList", {1, kList | kInput | kComponent}}});
  // The family is not written yet, so it has to be the very next record.
  AddRun(library, "FamilyList", library.number + 1, 1);
  Finish(library, "");

  FeatureRecord family(target_, {.name = "NewFamily",
                                 .className = "FamilyFeature",
                                 .classFlags = kUnused,
                                 .type = {catalogs::kMaterial, "FamilyFeature"}});
  AddText(family, "Label", {0, kInput | kString}, "NewFamily");
  family.Attributes({{"MaterialList", {1, kList | kInput | kComponent}}});
  family.entry.staysRecord = true;  // it lists the materials in the end
  Finish(family, EncodeInteger(library.number));
}

// Sets the whole list at once, so it must run after the last material and before the stream is
// composed.
void MaterialRecords::FillFamilyMaterialList() {
  target_.stream.At(kFamilyRecord).data.Link("MaterialList", familyMaterials_);
}

// With the feature as record 20 the rendering is 21, the drafting 22, the pattern 23 and the
// analysis 24. The steps compute their links from this order, so none may add a record. The shader
// is left to the caller, who passes the number returned here to WriteShader.
int MaterialRecords::WriteMaterial(const KvWMaterial& material) {
  const int feature = WriteFeature(material);
  WriteRendering(material.rendering);
  WriteDrafting();
  WritePattern();
  WriteAnalysis(material.analysis);
  return feature;
}

// The older form spells a name out where it stands first, so there no record can be written ahead of another.
void MaterialRecords::PackRecords() {
  constexpr std::size_t kWorthPacking = 64;  // the records of some five materials
  if (HasOlderForm()) return;
  const std::uint32_t first = target_.stream.FirstAfterPacked();
  // Fewer than 64 records since the last packing stay as they are; later materials may fill them
  // up to that number.
  if (target_.stream.From(first).size() < kWorthPacking) return;
  PackOsmxForm(target_.stream, first, GetRelease(), spec_profiles::kMaterials, target_.identity);
}

int MaterialRecords::WriteFeature(const KvWMaterial& material) {
  const char* const name = MaterialName(material);
  FeatureRecord record(target_, {.name = name,
                                 .className = "MaterialFeature",
                                 .classFlags = ClassFlags(),
                                 .objectClass = 5,
                                 .type = {catalogs::kMaterial, "MaterialFeature"}});
  SpecObjectRecord& object = record.entry.object;
  object.instanceNumber = SpecObjectRecord::kUncounted;
  const KvWColor& diffuse = material.rendering.lighting.diffuseColor;
  const KvWColor& color = IsColor(diffuse) ? diffuse : kWhite;
  const std::string iconSize = Stored(IsLibrary() ? kLibraryIconSize : kIconSize);
  object.AddAttribute("Pixmap", {1, kList | kInput | kInteger},
                      IsLibrary() ? BallIcon(color) : PlainIcon(color));
  // The icons of a library stand in a row.
  const double x = IsLibrary() ? 100.0 * static_cast<double>(familyMaterials_.size()) + 50.0 : 70.0;
  // The first material of a library lies at 50 and the second at 150, since a material joins the
  // list only at the end of this method.
  record.Attributes({{"PixmapX", {0, kInput | kReal}, Stored(x)},
                     {"PixmapW", {1, kInput | kInteger}, iconSize},
                     {"PixmapY", {1, kInput | kReal}, Stored(IsLibrary() ? -110.0 : 70.0)},
                     {"PixmapH", {1, kInput | kInteger}, iconSize},
                     {"ApplicativeSpecList", {1, kList | kInput | kComponent}}});
  AddTexts(record, "ApplicativeNameList", {0, kList | kSource | kString},
           {"Rendering", "Drafting", "Analysis"});
  AddText(record, "Label", {0, kSource | kString}, name);
  record.Attributes({{"Comment", {0, kSource | kString}},
                     {"Version",
                      {1, (GetRelease() < kR16 ? kSource : kInput) | kInteger},
                      Stored(kMaterialVersion[GetRelease()])}});
  // The pattern belongs to the drafting and stands after it.
  const int rendering = record.number + 1;
  // Record 20 names 21, 22 and 24, in the order of the texts in ApplicativeNameList.
  record.entry.data.Link("ApplicativeSpecList", {rendering, rendering + 1, rendering + 3});
  // Outside a library the material has no owner. In one the family owns it, and its number is kept
  // for the family's list.
  if (!IsLibrary()) return Finish(record, "");
  return familyMaterials_.emplace_back(Finish(record, EncodeInteger(kFamilyRecord)));
}

void MaterialRecords::WriteDrafting() {
  FeatureRecord record(target_, {.name = "DrwSpec",
                                 .className = "DrwFeatureMaterial",
                                 .classFlags = ClassFlags(),
                                 .objectClass = 1,
                                 .type = {catalogs::kDrafting, "DrwFeatureMaterial"}});
  record.entry.object.instanceNumber = 1;
  AddText(record, "Comment", {0, kString}, "");
  record.Attributes({{"Pattern", {1, kComponent}}});
  record.entry.data.Link("Pattern", record.number + 1);
  // The owner is the material's feature, two records back, since the rendering stands between
  // them.
  Finish(record, EncodeInteger(record.number - 2));
}

// By which sections are drawn: black lines, 8 mm apart.
void MaterialRecords::WritePattern() {
  constexpr std::string_view kName = "HatchingPattern";
  constexpr int kBlack = 255;  // without red, green and blue, and opaque
  FeatureRecord record(target_, {.name = kName,
                                 .className = kName,
                                 .classFlags = kNumbered | kUnused,
                                 .objectClass = 5,
                                 .type = {catalogs::kDrafting, kName}});
  record.entry.object.instanceNumber = 1;
  const std::string one = Stored(1), black = Stored(kBlack), degrees = Stored(45.0), width = Stored(8.0),
                    none = Stored(0.0);
  const FeatureAttribute thickness{"Thikness", {0, kInput | kInteger}, one},
      angle{"Angle", {0, kInput | kReal}, degrees}, color{"Color", {0, kInput | kInteger}, black},
      pitch{"Pitch", {0, kInput | kReal}, width}, further{"Hatching", {0, kList | kInput | kComponent}},
      offset{"Offset", {0, kInput | kReal}, none}, texture{"Texture", {0, kInput | kInteger}, one};
  // The values are the same for all releases, but from R14 on the attributes stand in another
  // order. They are built beforehand so that both lists can share them.
  if (GetRelease() < kR14) {
    record.Attributes({thickness, further, offset, color, angle, pitch, texture});
  } else {
    record.Attributes({thickness, angle, color, pitch, further, offset, texture});
  }
  // The drafting owns the pattern and must stand right before it.
  Finish(record, EncodeInteger(record.number - 1));
}

}  // namespace norvlumo
