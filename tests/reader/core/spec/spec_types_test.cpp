/*
 * Checks how the type of a spec object is found from the bytes of its startup link.
 * ClassifyStartup turns the link, a link number, a release and an optional document into a catalog
 * and an index, while LookupTypeIndex and GetLateTypeName go between such pairs, identifying
 * numbers and names. The first tests feed it links built by LinkInto, the middle ones hold the
 * lookups against the type tables, and the last ones look at parameter type definitions as they
 * are written. The tests keep no state between them.
 */
#include "norvlumo/reader/core/spec/spec_types.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <tuple>

#include "norvlumo/api/values/magnitude_codes.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {
namespace {

// Holds the index 4 and the numbers 286 and 65.
std::vector<std::uint8_t> LinkInto(std::string_view catalog) {
  // With a catalog of 32 hex digits this makes 42 bytes: two leading bytes, 16 of catalog up to
  // offset 18, seven more, then the index in little-endian order at offsets 25 to 28. The numbers
  // follow in big-endian order, 0000011E being 286 and 00000041 being 65. AShortLinkNamesNoType
  // relies on the offsets 18 and 29.
  return HexToBytes("1103" + std::string(catalog) + "07000000050009" + "04000000" + "00" + "0000011E" +
                    "00000000" + "00000041");
}

constexpr std::string_view kMechanical = kCatalogFiles[catalogs::kMechanicalModeler].identifier;

// Answers for link 5 with the mechanical catalog and for other links with an empty span. The
// overrides are private, so they are reached through SpecDocument.
class DocumentWithLink5 : public SpecDocument {
  CKvSpecBlock* GetPartBlock() const override { return nullptr; }
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t link) const override {
    return std::span(catalog_).first(link == 5 ? catalog_.size() : 0);
  }
  void NoteAxisSystem(std::uint32_t) override {}

  // A member and not a temporary, because GetLinkIdentifier hands out a view into these bytes.
  std::vector<std::uint8_t> catalog_ = HexToBytes("03" + std::string(kMechanical));
};

// The same bytes give two types: kR22 goes by index 4 and finds the part, kR23 goes by 286 and 65
// and finds the tool.
TEST(SpecTypes, TheReleaseDecidesBetweenIndexAndNumbers) {
  EXPECT_EQ(ClassifyStartup(LinkInto(kMechanical), 0, kR22, nullptr), spec_type::kMechanicalPart);
  EXPECT_EQ(ClassifyStartup(LinkInto(kMechanical), 0, kR23, nullptr), spec_type::kMechanicalTool);
  // The catalog is known here but has no type with these numbers, so the catalog is kept and just
  // the index becomes -1.
  EXPECT_EQ(ClassifyStartup(LinkInto(kCatalogFiles[catalogs::kStyling].identifier), 0, kR23, nullptr),
            (SpecType{catalogs::kStyling, -1}));
  EXPECT_EQ(ClassifyStartup(LinkInto(std::string(32, '1')), 0, kR22, nullptr), SpecType{});
}

TEST(SpecTypes, ALinkWithoutCatalogTakesThatOfTheDocument) {
  const auto link = LinkInto(std::string(32, '0'));
  const DocumentWithLink5 document;
  // The second argument is the link to ask the document about. Link 5 yields the mechanical
  // catalog, in which 286 and 65 name the tool; link 4 yields an empty identifier, and a null
  // document cannot be asked, so both leave a default SpecType.
  EXPECT_EQ(ClassifyStartup(link, 5, kR23, &document), spec_type::kMechanicalTool);
  EXPECT_EQ(ClassifyStartup(link, 4, kR23, &document), SpecType{});
  EXPECT_EQ(ClassifyStartup(link, 5, kR23, nullptr), SpecType{});
}

TEST(SpecTypes, AnObjectOutsideTheStreamIsClassifiedWithTheDocumentOfItsBlock) {
  const V5ContainerStruct record;
  DocumentWithLink5 document;
  CKvSpecBlock block(record, &document, false);
  CKvSpecObject object(&block, CKvSpecObject::kFeature);
  const auto classify = [&](bool isBroken) {
    // Each call classifies anew, so the lambda can be used before and after the header record is
    // set.
    object.ClassifyStartup(5, kR23, isBroken);
    return object.GetStartupType();
  };
  EXPECT_EQ(classify(false), SpecType{});
  object.SetHeaderRecord(LinkInto(std::string(32, '0')));
  EXPECT_EQ(classify(false), spec_type::kMechanicalTool);
  // The broken flag outranks a header record that would otherwise classify well, as the line
  // before shows.
  EXPECT_EQ(classify(true), (SpecType{SpecType::kBrokenCatalog, -1}));
}

TEST(SpecTypes, AShortLinkNamesNoType) {
  const auto whole = LinkInto(kMechanical);
  // Tries each proper prefix of the link, from 0 to 41 bytes. The catalog is readable from 18
  // bytes on and the index from 29, while the numbers end at byte 42, so under kR23 no prefix gets
  // an index.
  for (std::ptrdiff_t size = 0; size < std::ssize(whole); ++size) {
    const std::vector<std::uint8_t> link(whole.begin(), whole.begin() + size);
    EXPECT_EQ(ClassifyStartup(link, 0, kR23, nullptr),
              (SpecType{size < 18 ? SpecType::kUnknownCatalog : catalogs::kMechanicalModeler, -1}));
    EXPECT_EQ(ClassifyStartup(link, 0, kR22, nullptr).index, size < 29 ? -1 : 4);
  }
}

TEST(SpecTypes, EveryRowOfTheTableIsFoundByIndexNameAndNumbers) {
  for (const CatalogType& type : CatalogTypes()) {
    EXPECT_STREQ(GetLateTypeName({type.catalog, type.index}), type.name);
    EXPECT_EQ(FindTypeByStoredName(type.catalog, type.StoredName()), type.index) << type.StoredName();
    // A first number of 0 marks a row without identifying numbers, which can be found by index and
    // stored name alone.
    if (type.first == 0) continue;
    EXPECT_EQ(LookupTypeIndex(type.catalog, type.first, type.second), type.index);
  }
  for (const CatalogFile& file : kCatalogFiles) {
    for (int index = 0; index < 200; ++index) {
      // Goes the other way round, from index to identifier and back. Words 1 and 3 of the
      // identifier are the two numbers the lookup takes; indices without an identifier are passed
      // over.
      const auto identifier = FindTypeIdentifier(file.catalog, static_cast<std::uint32_t>(index));
      if (!identifier) continue;
      EXPECT_EQ(LookupTypeIndex(file.catalog, (*identifier)[1], (*identifier)[3]), index);
    }
  }
  constexpr int kBroken = 0;
  EXPECT_STREQ(GetLateTypeName({catalogs::kDrafting, kBroken}), "CATSpecObject_Broken");
  EXPECT_STREQ(GetLateTypeName({catalogs::kDrafting, 1}), "catalogManager");
  // Index 0 has a name in a real catalog, as shown above, but none in the unknown or broken one.
  // Indices -1 and 2100 have none even in a real catalog.
  for (const SpecType type : {SpecType{catalogs::kDrafting, -1},
                              {catalogs::kDrafting, 2100},
                              {SpecType::kUnknownCatalog, kBroken},
                              {SpecType::kBrokenCatalog, kBroken}}) {
    EXPECT_EQ(GetLateTypeName(type), nullptr);
  }
}

// Numbers that match win, so 233 and 36 give Pad although the stored name is Pocket. Without a
// match the stored name decides, and a filler counts only when no name is stored: with kweAction
// the same filler gives 241, with Other it gives -1. The late name falls back to the stored one
// when the index is -1, except in the unknown catalog.
TEST(SpecTypes, NumbersComeFirstThenTheStoredNameAndFillersLast) {
  const Magnitude& force = *std::ranges::find(Magnitudes(), "FORCE", &Magnitude::name);
  const std::uint32_t filler = force.typeIdentifier[3];
  const struct {
    Catalog catalog;
    std::uint32_t first, second;
    const char* storedName;
    int index;
    const char* lateName;
  } cases[] = {
      {catalogs::kHybridShape, 3252, 915, "GSMCylinder", 161, "GSMCylinder"},
      {catalogs::kHybridShape, 1, 1, "GSMLoftGuide", 61, "GSMLoftGuide"},
      {catalogs::kSketches, 259, 7, "PRTSketch", 2, "Sketch"},
      {catalogs::kPartDesign, 233, 36, "Pocket", 32, "Pad"},
      {catalogs::kPartDesign, 233, 24, nullptr, 20, "FaceFillet"},  // in a run
      {catalogs::kPartDesign, 233, 56, nullptr, -1, nullptr},
      {catalogs::kPartDesign, 233, 3, nullptr, -1, nullptr},
      {catalogs::kPartDesign, 1, 1, "Thread", 63, "Thread"},
      {catalogs::kSketchElements, 1, 1, "2DPolyline", 35, "Polyline"},
      {catalogs::kSketchElements, 1, 1, "Polyline", -1, "Polyline"},
      {catalogs::kMechanicalModeler, 1, 1, "Thread", -1, "Thread"},
      {catalogs::kTolerancing, 1, 1, "TPSCGThread", 19, "TPSCGThread"},
      {catalogs::kStyling, 1, 1, "CATStBiDimFeatureName", -1, "CATStBiDimFeatureName"},
      {SpecType::kUnknownCatalog, 1, 1, "Thread", -1, nullptr},
      {catalogs::kLiterals, 3952, 82, "DesignTable", 173, "DesignTable"},
      {catalogs::kLiterals, 3952, filler, nullptr, force.typeIndex, "FORCE"},
      {catalogs::kLiterals, 3952, 5000, "FORCE", force.typeIndex, "FORCE"},
      {catalogs::kLiterals, 3952, filler, "kweAction", 241, "kweAction"},
      {catalogs::kLiterals, 3952, filler, "Other", -1, "Other"},
  };
  for (const auto& row : cases) {
    // The row has to stay a reference, since its distance from the start of the array is the row
    // number shown on failure.
    SCOPED_TRACE(&row - cases);
    EXPECT_EQ(LookupTypeIndex(row.catalog, row.first, row.second, row.storedName), row.index);
    EXPECT_STREQ(GetLateTypeName({row.catalog, row.index}, row.storedName), row.lateName);
  }
  // For the index of a filler the stored name goes before the name of the magnitude, unlike
  // Pocket, which gives way to Pad.
  EXPECT_STREQ(GetLateTypeName({catalogs::kLiterals, force.typeIndex}, "Other"), "Other");
}

// Keeps the order of the lookup unambiguous: a filler equal to a real index or number would make a
// magnitude and a catalog type indistinguishable.
TEST(SpecTypes, NoFillerIsTheIndexOrNumberOfAKnownType) {
  for (const Magnitude& magnitude : Magnitudes()) {
    if (!magnitude.hasFillers) continue;
    for (const CatalogType& type : CatalogTypes(catalogs::kLiterals)) {
      EXPECT_NE(magnitude.typeIndex, type.index) << magnitude.name;
      EXPECT_NE(magnitude.typeIdentifier[3], type.second) << magnitude.name;
    }
  }
}

std::string ParameterTypeDefinition(const Magnitude& magnitude, Release release) {
  const std::string byIndex = TypeDefinition(catalogs::kLiterals, magnitude.typeIndex, release);
  // Before kR23 a definition refers to its type by index; from then on that form is converted to
  // one with an identifier, and an empty string stands for a failed conversion.
  return release < kR23 ? byIndex : DefinitionByIdentifier(byIndex, release).value_or("");
}

TEST(SpecTypes, EveryParameterTypeThatIsWrittenReadsBackUnderItsName) {
  for (int code = 0; code < std::ssize(Magnitudes()); ++code) {
    for (const Release release : {kR22, kR23}) {
      const Magnitude magnitude = MagnitudeOfCode(code);
      const auto definition = HexToBytes(ParameterTypeDefinition(magnitude, release));
      // The link starts after the first four bytes of the definition, so these are cut off before
      // it is classified.
      const char* name =
          GetLateTypeName(ClassifyStartup(std::span(definition).subspan(4), 0, release, nullptr));
      ASSERT_NE(name, nullptr) << code;
      // Codes from kFirstGeneralMagnitude on share one type, so their own names cannot be read
      // back from it.
      EXPECT_EQ(name, code < kFirstGeneralMagnitude ? magnitude.name : "Magnitude") << code;
    }
  }
  const std::pair<std::uint32_t, int> known[] = {{33, 3},  {35, 5},  {55, 56}, {58, 72},
                                                 {59, 79}, {61, 89}, {86, 177}};
  for (const auto& [number, index] : known)
    EXPECT_EQ(LookupTypeIndex(catalogs::kLiterals, 3952, number), index);
}

TEST(SpecTypes, ParameterTypesHaveTheDatesOfTheirRelease) {
  const std::tuple<int, Release, std::string_view> cases[] = {
      {KvW_INTEGER, kR14, "6EA95E36"}, {KvW_ANGLE, kR14, "80E62940"}, {KvW_ANGLE, kR16, "8024EE42"},
      {KvW_TIME, kR16, "8024EE42"},    {KvW_TIME, kR18, "00000000"},  {KvW_TIME, kR29, "01000000"}};
  for (const auto& [code, release, date] : cases) {
    const std::string type = ParameterTypeDefinition(MagnitudeOfCode(code), release);
    // The date is the last four bytes, hence eight hex digits. It depends on the release and not
    // just on the code: KvW_ANGLE ends in 80E62940 for kR14 and in 8024EE42 for kR16.
    EXPECT_EQ(type.substr(type.size() - 8), date) << code;
  }
}

}  // namespace
}  // namespace norvlumo
