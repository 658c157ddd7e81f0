// What the three streams begin with, and the table that tells the fonts of older elements.
#include <algorithm>
#include <iterator>
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kStandard{"DrwStandard", 0x80, 53, DraftingKind::kRoot};
constexpr DraftingKind kMappingTable{"DrwMappingTable", 0x46, 85, DraftingKind::kRoot};

constexpr int kFirstElement = 3;
constexpr int kFirstOwnFont = 49;

// The fonts that every document has: runs of numbers that share a file and go through a list of names.
constexpr std::string_view kLanguageFonts = "DSUSDSDTDSFCDSHBDSITDSJPDSSDDSUK";
constexpr struct {
  int firstNumber;
  std::string_view file;
  int index;
  std::string_view names;  // four letters each
} kFixedFonts[] = {
    {1, "SSS1.font", 16, kLanguageFonts},  {9, "SYM1.font", 24, "DSFT"},
    {10, "SYM2.font", 26, "DSIS"},         {11, "KANJ.font", 2, "KANK"},
    {14, "SSS1.font", 16, kLanguageFonts}, {22, "SSS1.font", 16, kLanguageFonts},
    {30, "SSS1.font", 16, "DSUSDSUSDSUS"}, {33, "SYM1.font", 24, "DSFTDSFT"},
    {35, "SYM3.font", 28, "DSES"},         {36, "SSS2.font", 18, "ISO1I850"},
    {38, "SSS1.font", 16, "S932"},         {39, "SSS1.font", 16, kLanguageFonts},
    {47, "SSS2.font", 18, "ISO2ISO5"},
};

// The descriptor of a font ends with its slant and its measures.
constexpr std::string_view kUpright = "0000000000000000";
constexpr std::string_view kMeasures =
    "9A9999999999C93F20202020202001010000000000000C400220202020202020000000000000F03F0000000000000840";
constexpr std::string_view kOtherMeasures =
    "9A9999999999C93F20202020202001020000000000000C40000000000000F03F0000000000000840000000000000F03F";
constexpr std::pair<std::string_view, std::string_view> kSlantedFonts[] = {
    {"monotype corsiva (truetype)", "65732D3852C1D0BF"}, {"mv boli (truetype)", "399D52A246DFD1BF"}};
constexpr std::string_view kFontsOfOtherMeasures[] = {
    "catia symbols",    "dutch801 rm bt",  "marlett (truetype)", "swis721 bdoul bt",
    "swis721 bt",       "swis721 ltcn bt", "symbolprop bt",      "traveller standard (truetype)",
    "universalmath1 bt"};

std::string FontDescriptor(std::string_view lowerName, const AnnotationFont& font) {
  std::string_view slant = kUpright;
  for (const auto& [name, hex] : kSlantedFonts) {
    if (name == lowerName) slant = hex;
  }
  const bool hasOtherMeasures = std::ranges::count(kFontsOfOtherMeasures, lowerName) != 0;
  const std::string code = BytesToHex(font.code);
  return (code + "2020202020202020" + code)
      .append(slant)
      .append(hasOtherMeasures ? kOtherMeasures : kMeasures);
}

// What the streams' managers list, up to V5R24.
constexpr Catalog kListed[] = {catalogs::kLiterals, catalogs::kDrafting, catalogs::kMechanicalModeler,
                               catalogs::kSketch, catalogs::kWireframe};
constexpr Release kFirstWithoutLists = kR25;

}  // namespace

DraftingWriter::DraftingWriter(const FeatureStream& features, SpecStreams& streams, DraftingContent& content,
                               DraftingContext context)
    : context_(std::move(context)),
      stream_(streams.annotations, features, context_.links),
      standard_(streams.annotationStandard, features, context_.links),
      content_(content) {
  const std::span<const Catalog> listed(kListed,
                                        features.release < kFirstWithoutLists ? std::size(kListed) : 0);
  stream_.WriteCatalogManager(listed);
  WriteDrwStandardRecord();
  standard_.WriteCatalogManager(listed.first(std::min<std::size_t>(listed.size(), 1)));
  DraftingStream(streams.annotationCatalog, features, context_.links).WriteCatalogManager(listed);
}

void DraftingWriter::WriteDrwStandardRecord() {
  const std::string name = "ISO";
  DraftingRecord standard(stream_, kStandard);
  standard.Attributes({TextAttribute("StandardName", {6862, "C012"}, name),
                       TextAttribute("ParentName", {6863, "C012"}, name),
                       {"Version", {6861, "C01C"}, "83FE"}});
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
      fontNumbers_.try_emplace(lowerName, kFirstOwnFont + static_cast<int>(fonts_.size()));
  if (isNew) {
    fonts_.push_back(&FindAnnotationFont(FontName(properties)));
    content_.fontDescriptors.push_back(FontDescriptor(lowerName, *fonts_.back()));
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
  for (const auto& run : kFixedFonts) {
    for (std::size_t i = 0; i < run.names.size() / 4; ++i) {
      add(run.firstNumber + static_cast<int>(i), run.file, run.index,
          std::string(run.names.substr(4 * i, 4)) + "    ");
    }
  }
  for (int number = kFirstOwnFont; const AnnotationFont* font : fonts_) {
    add(number++, font->fileName, font->number, std::string(font->code));
  }

  DraftingRecord table(standard_, kMappingTable);
  table.Attributes({{"DrwDiscFontName", {3943, "E012"}, TextsValue(files.size()), true, files},
                    {"DrwNumDescrV4", {3943, "E01C"}, IntegersValue(numbers)},
                    {"DrwIndexOfFont", {3943, "E01C"}, IntegersValue(indexes)},
                    {"DrwFontAttr", {3943, "E01C"}, IntegersValue(std::vector<int>(numbers.size()))},
                    {"DrwV4FontName", {3943, "E012"}, TextsValue(names.size()), true, names}});
  standard_.Link(table.Append(), {});
}

}  // namespace norvlumo
