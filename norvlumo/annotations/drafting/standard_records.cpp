// What the three streams begin with, and the table that tells the fonts of older elements.
#include <algorithm>
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/containers/drafting_fonts.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kStandard{"DrwStandard", 53, DraftingKind::kRoot};
constexpr DraftingKind kMappingTable{"DrwMappingTable", 85, DraftingKind::kRoot};

constexpr Release kFirstWith3DStandard = kR18;

// The version that the program gives the standard.
constexpr ForEachRelease<int> kStandardVersion{
    {kR10, 20},  {kR11, 30},  {kR12, 40},  {kR13, 50},  {kR14, 60},  {kR15, 70},  {kR16, 80},  {kR17, 90},
    {kR18, 100}, {kR19, 100}, {kR20, 110}, {kR21, 140}, {kR22, 150}, {kR23, 160}, {kR24, 170}, {kR25, 180},
    {kR26, 190}, {kR27, 200}, {kR28, 210}, {kR29, 220}, {kR30, 230}, {kR31, 240}, {kR32, 250}};

constexpr int kFirstElement = 3;
// Fonts of the document's own that differ in their slant (in radians) or their spacing.
constexpr std::pair<std::string_view, double> kSlantedFonts[] = {
    {"monotype corsiva (truetype)", -0.2617993877991494}, {"mv boli (truetype)", -0.2792526803190927}};
constexpr std::string_view kProportionalFonts[] = {
    "catia symbols",    "dutch801 rm bt",  "marlett (truetype)", "swis721 bdoul bt",
    "swis721 bt",       "swis721 ltcn bt", "symbolprop bt",      "traveller standard (truetype)",
    "universalmath1 bt"};

DraftingFont DescribeFont(std::string_view lowerName, const AnnotationFont& font) {
  DraftingFont result{.code = font.code,
                      .isProportional = std::ranges::count(kProportionalFonts, lowerName) != 0};
  for (const auto& [name, slant] : kSlantedFonts) {
    if (name == lowerName) result.slant = slant;
  }
  return result;
}

// Up to V5R24 the streams' managers list catalogs.
constexpr Release kFirstWithoutLists = kR25;
// The stream of default settings has nothing but a manager, and later not even that.
constexpr Release kFirstWithoutSettings = kR28;

}  // namespace

DraftingWriter::DraftingWriter(const FeatureStream& features, SpecStreams& streams, DraftingContent& content,
                               DraftingContext context)
    : context_(std::move(context)),
      stream_(streams.annotations, features),
      standard_(streams.annotationStandard, features),
      content_(content) {
  std::vector<Catalog> listed, listedByStandard;
  if (features.release < kFirstWithoutLists) {
    using namespace catalogs;
    listed = {kLiterals, kDrafting, kMechanicalModeler, kSketchElements, kWireframe};
    listedByStandard = {kLiterals};
  }
  stream_.WriteCatalogManager(listed);
  WriteDrwStandardRecord();
  standard_.WriteCatalogManager(listedByStandard);
  if (features.release >= kFirstWithoutSettings) return;
  DraftingStream(streams.annotationCatalog, features).WriteCatalogManager(listed);
}

void DraftingWriter::WriteDrwStandardRecord() {
  const Release release = stream_.GetRelease();
  const std::string parent = "ISO", name = release < kFirstWith3DStandard ? parent : "ISO_3D";
  DraftingRecord standard(stream_, kStandard);
  standard.Attributes({TextAttribute("StandardName", {1853, kString}, name),
                       {"StdPropsAssociations", {0, kList | kComponent}, kNoValue, release >= kR21},
                       TextAttribute("ParentName", {2, kString}, parent),
                       {"Version", {3, kInteger}, IntegerValue(kStandardVersion[release])}});
  stream_.Link(standard.Append(), {});
}

int DraftingWriter::NextElement() const { return kFirstElement + static_cast<int>(content_.elements.size()); }

std::string DraftingWriter::NextElementValue() const {
  std::string value = std::string("81E5230000001103").append(context_.elementContainer) + "07000000050001";
  AppendHexNumber(value, NextElement());
  return value + "054341544941FE";
}

int DraftingWriter::UseFont(const KvWTextProperties& properties) {
  const std::string lowerName = InSmallLetters(FontName(properties));
  const auto [entry, isNew] =
      fontNumbers_.try_emplace(lowerName, static_cast<int>(FixedFonts().size() + fonts_.size()) + 1);
  if (isNew) {
    fonts_.push_back(&FindAnnotationFont(FontName(properties)));
    content_.fonts.push_back(DescribeFont(lowerName, *fonts_.back()));
  }
  return entry->second;
}

void DraftingWriter::WriteDrwMappingTableRecord() {
  std::vector<std::string> files, names;
  std::vector<int> numbers, indexes;
  const auto add = [&](int number, std::string_view file, int index, std::string name) {
    numbers.push_back(number);
    files.emplace_back(file);
    indexes.push_back(index);
    names.push_back(std::move(name));
  };
  int number = 0;
  for (const FixedFont& font : FixedFonts()) {
    ++number;
    if (!font.IsForSymbols()) add(number, font.file->name, font.file->number, font.code + "    ");
  }
  for (const AnnotationFont* font : fonts_)
    add(++number, font->fileName, font->number, std::string(font->code));

  const bool hasIndexes = standard_.GetRelease() < kR18;
  const auto rows = static_cast<std::uint32_t>(numbers.size());
  DraftingRecord table(standard_, kMappingTable);
  table.Attributes(
      {{"DrwDiscFontName", {rows, kList | kString}, TextsValue(files.size()), true, files},
       {"DrwNumDescrV4", {rows, kList | kInteger}, IntegersValue(numbers)},
       {"DrwIndexOfFont", {rows, kList | kInteger}, IntegersValue(indexes), hasIndexes},
       {"DrwFontAttr", {rows, kList | kInteger}, IntegersValue(std::vector<int>(numbers.size()))},
       {"DrwMTFlags", {1, kInteger}, IntegerValue(1), !hasIndexes},
       {"DrwV4FontName", {rows, kList | kString}, TextsValue(names.size()), true, names}});
  standard_.Link(table.Append(), {});
}

}  // namespace norvlumo
