/*
 * Turns parts into product streams, parses them again and checks the objects found there. Objects
 * are known by number, and the numbers follow from what the part holds: the root, its bag and its
 * shape come first, then a list of added properties with one literal each, then a connector and a
 * publication for each published element. Tests therefore work out the expected numbers from the
 * content they put in. Some tests also look for runs of bytes in the hex text, where older
 * releases spell out what a parsed value would not show.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <initializer_list>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "tests/part/parsed_stream.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"
#include "tests/support/spec_hex.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::EndsWith;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

// A plain part has its root at 2, the bag of representations at 3 and the shape at 4, so whatever
// a test adds starts at 5.
constexpr int kRoot = 2;

// One added property in short form. Fields left out mean zero and no text, and the number also
// serves as the truth value.
struct Added {
  const char* name;
  int type;
  double number = 0;
  const char* text = nullptr;
};

// Fills the array that the file properties point to, with the count set to match it. The caller
// chooses which value matters through the type.
KvWFileProperties With(const std::vector<Added>& added) {
  KvWFileProperties properties;
  properties.addedPropertyCount = static_cast<int>(added.size());
  properties.addedProperties = new KvWAddedProperty[added.size()];
  KvWAddedProperty* property = properties.addedProperties;
  for (const auto& [name, type, number, text] : added) {
    property->name = CopyText(name);
    property->valueType = type;
    // One number fills three forms at once: 2.5 gives true, 2 and 2.5. It must lie within the
    // range of int, since it is also cast to one.
    property->value = {number != 0, static_cast<int>(number), number, CopyText(text)};
    ++property;
  }
  return properties;
}

// A missing attribute and one without text both give an empty path, so a failed comparison shows
// up as a mismatch and not as a crash.
std::string LinkPath(const ParsedStream& product, int connector) {
  const CKvSpecAttribute* link = CKvSpecObject::FindAttribute(product[connector], "_TechnoLinkAttr");
  return link != nullptr && link->HasText() ? link->GetDetails()->text : "";
}

class ProductStructure : public ::testing::TestWithParam<Release> {
protected:
  const Release release = GetParam();
  PartMaker maker;
  // Built from the two members above, which must be declared first.
  std::unique_ptr<CCatV5Part> part = maker.Part(release);
};
INSTANTIATE_TEST_SUITE_P(Releases, ProductStructure, ::testing::ValuesIn(kWrittenReleases));

TEST_P(ProductStructure, APlainPartIsAProductWithOneShape) {
  const auto product = ParsedStream::Product(*part);
  ASSERT_EQ(product.Count(), 4);
  EXPECT_EQ(product.Name(kRoot), "a") << "the stem of the file";
  EXPECT_EQ(product.Text(kRoot, "_PartNumber"), "a");
  for (const char* absent : {"_Revision", "_Source", "_BOMRefLiterals"}) {
    EXPECT_EQ(CKvSpecObject::FindAttribute(product[kRoot], absent), nullptr) << absent;
  }
  EXPECT_THAT(product.Members(kRoot, "_BagRepsList"), ElementsAre(3));
  // The root names itself as its reference product.
  EXPECT_THAT(product.Members(kRoot, "_RefProduct"), ElementsAre(kRoot));
  EXPECT_THAT(product.Members(3, "_Reps"), ElementsAre(4));
  EXPECT_EQ(product.Text(4, "_Name"), "Shape 1");
  EXPECT_EQ(product.Father(4), 3);
  EXPECT_TRUE(CKvSpecObject::HasProperty(product[kRoot], "IsRoot"));
  EXPECT_THAT(product.Hex(),
              HasSubstr(part->identity.Of(part_containers::kProduct).hex + "0700000005000904000000"));
  EXPECT_THAT(product.Hex(),
              HasSubstr(part->identity.Of(part_containers::kSpec).hex + "0700000005000902000000"));
}

TEST_P(ProductStructure, TheRootTellsTheFileProperties) {
  KvWFileProperties& properties = part->fileProperties.emplace();
  // Three hundred characters are more than a length of one byte can tell.
  const std::string description(300, 'd');
  properties.partNumber = CopyText("Left\tbracket");
  properties.revision = CopyText("B");
  // The same text as the revision, and next to it a nomenclature that equals the name of an
  // attribute. Both must come back as plain values without disturbing how later names are found.
  properties.definition = CopyText("B");
  properties.nomenclature = CopyText("_Revision");
  properties.description = CopyText(description.c_str());
  properties.source = KvW_BOUGHT;
  const auto product = ParsedStream::Product(*part);
  std::vector<std::string> texts;
  for (const char* name :
       {"_PartNumber", "_Revision", "_Definition", "_Nomenclature", "_DescriptionRef", "_Source"}) {
    texts.push_back(product.Text(kRoot, name));
  }
  EXPECT_THAT(texts, ElementsAre("Left bracket", "B", "B", "_Revision", description, "bought"));
  EXPECT_THAT(product.Members(3, "_Reps"), ElementsAre(4)) << "later names keep their numbers";
}

TEST_P(ProductStructure, AddedPropertiesOfEveryKind) {
  // Type 419 is left out in each release, and type 300 before kR28. The list takes number 5 and
  // the seven other properties take 6 to 12, which makes 12 objects, or 13 with the late one.
  part->fileProperties = With({{"count", 0, -7},
                               {"unknown", 419},
                               {"ratio", 1, 1},
                               {"painted", 2, 1},
                               {"note", 3, 0, ""},
                               {"maker", 3, 0, "count"},
                               {"width", 5, 2.5},
                               {"depth", 5, -1},
                               {"late", 300, 4}});
  const auto product = ParsedStream::Product(*part);
  const bool knowsLate = release >= kR28;
  ASSERT_EQ(product.Count(), knowsLate ? 13 : 12);
  EXPECT_THAT(product.Members(kRoot, "_BOMRefLiterals"), ElementsAre(5));
  EXPECT_EQ(product.Name(5), "a-BOM-Properties");
  std::vector<std::string> names;
  for (const int member : product.Members(5, "Components")) {
    names.push_back(product.Name(member));
    EXPECT_EQ(product.Father(member), 5);
  }
  if (knowsLate) {
    EXPECT_EQ(CKvSpecVal::GetDouble(product.Literal(13), 0), 4);
    EXPECT_TRUE(CKvSpecObject::HasProperty(product[13], "CkeType"));
    // Taking the late name off lets both groups of releases be compared with the same seven names.
    names.pop_back();
  }
  EXPECT_THAT(names, ElementsAre("count", "ratio", "painted", "note", "maker", "width", "depth"));
  EXPECT_EQ(CKvSpecVal::GetInt(product.Literal(6), 0), -7);
  EXPECT_EQ(CKvSpecVal::GetDouble(product.Literal(7), 0), 1);
  // The property was given as 1, yet the stored integer is 0: true is written as zero.
  EXPECT_EQ(CKvSpecVal::GetInt(product.Literal(8), 0), 0) << "true";
  // An empty text reads back as no string at all, unlike the next one, whose text repeats the name
  // of the first property.
  EXPECT_EQ(CKvSpecVal::GetString(product.Literal(9), 0), std::nullopt);
  EXPECT_EQ(CKvSpecVal::GetString(product.Literal(10), 0), "count");
  EXPECT_EQ(CKvSpecVal::GetDouble(product.Literal(11), 0), 2.5);
  EXPECT_EQ(CKvSpecVal::GetDouble(product.Literal(12), 0), -1);
}

TEST_P(ProductStructure, PropertiesThatTheReleaseDoesNotKnowLeaveAnEmptyList) {
  part->fileProperties = With({{"unknown", 419}});
  part->Publish({.featureId = 9, .name = "Solid"});
  const auto product = ParsedStream::Product(*part);
  EXPECT_THAT(product.Members(5, "Components"), IsEmpty());
  // The list stays at 5 though it is empty and has no literals, so the connector is 6 and the
  // publication 7.
  EXPECT_THAT(product.Members(kRoot, "_PubConnectors"), ElementsAre(7));
}

TEST_P(ProductStructure, PublicationsLeadToTheirConnectors) {
  for (const bool hasProperties : {false, true}) {
    SCOPED_TRACE(hasProperties);
    // Publications add up in a part, so the second round needs a new one.
    part = maker.Part(release);
    if (hasProperties) part->fileProperties = With({{"width", 5, 2.5}});
    ASSERT_EQ(part->Publish({.featureId = 0x2A, .name = "Pin"}), 0);
    ASSERT_EQ(part->Publish({.featureId = 9, .name = "CONNECTOR"}), 0);
    const auto product = ParsedStream::Product(*part);
    // One property costs two numbers, the list at 5 and its literal at 6, which moves the first
    // connector from 5 to 7. Each publication then takes a pair, the connector and right after it
    // the publication.
    const int first = hasProperties ? 7 : 5;
    EXPECT_THAT(product.Members(kRoot, "_Connectors"), ElementsAre(first, first + 2));
    EXPECT_THAT(product.Members(kRoot, "_PubConnectors"), ElementsAre(first + 1, first + 3));
    // The last eight letters before the mark are the feature number, low byte first, in the
    // letters that Decoded reads: CK is 0x2A and each AA is zero.
    EXPECT_EQ(LinkPath(product, first),
              "CtorToProd:Product!ProdToRep:Shape 1!RepToShape:Shape!Geometry:AJCKAAAAAA!");
    EXPECT_EQ(product.Text(first + 1, "_PubName"), "Pin");
    EXPECT_EQ(product.Text(first + 3, "_PubName"), "CONNECTOR");
    for (const int connector : {first, first + 2}) {
      // Connectors count from 1 while their object numbers go up by two: with the first at 5, the
      // one at 7 is (7 - 5) / 2 + 1 = 2.
      EXPECT_EQ(product[connector]->GetInstanceNumber(), (connector - first) / 2 + 1);
      EXPECT_EQ(product.Father(connector + 1), kRoot);
      if (release >= kR17) {
        EXPECT_THAT(product.Members(connector + 1, "_Pointage"), ElementsAre(connector));
      }
    }
  }
}

TEST(AddedProperties, OlderReleasesSpellNumbersOut) {
  PartMaker maker;
  const auto part = maker.Part(kR16);
  // The least integer passes through the double in Added unharmed, since a power of two is exact
  // there.
  part->fileProperties =
      With({{"a", 1, 1}, {"b", 5, 0}, {"c", 0, std::numeric_limits<int>::min()}, {"d", 3, 0, ""}, {"e", 2}});
  const auto product = ParsedStream::Product(*part);
  // The eight bytes after E6 are the double with its low byte first: 1 is 000000000000F03F, and
  // the 0 on the next line is eight zero bytes.
  EXPECT_THAT(product.Hex(), HasSubstr("8AFE858882FEE6000000000000F03F02"));
  EXPECT_THAT(product.Hex(), HasSubstr("8AFE859682074C454E475448E6000000000000000002"));
  EXPECT_THAT(product.Hex(), HasSubstr("8AFE859D82FE8102")) << "the least integer stands for none";
  EXPECT_THAT(product.Hex(), HasSubstr("8AFE859382FE0102")) << "an empty text has no characters";
}

// A suite of its own, so that the tests below run for the early releases alone. The tests of the
// base class are not repeated for it.
class OlderProductStructure : public ProductStructure {
protected:
  // Looks for each run by itself, so neither the order of the runs nor what lies between them is
  // checked.
  static void ExpectBytes(const ParsedStream& product, std::initializer_list<std::string_view> runs) {
    for (const std::string_view run : runs) EXPECT_THAT(product.Hex(), HasSubstr(SpecHex(run))) << run;
  }
};
// The range ends before kR17, which is itself left out. This relies on the list of releases being
// in rising order.
INSTANTIATE_TEST_SUITE_P(Releases, OlderProductStructure,
                         ::testing::ValuesIn(kWrittenReleases.begin(),
                                             std::ranges::find(kWrittenReleases, kR17)));

TEST_P(OlderProductStructure, TheRootSpellsItsTextsAndNothingRefersToThem) {
  // The names and texts deliberately repeat one another and names that the format itself uses, so
  // that a writer which confused a host's text with one of its own would be caught.
  KvWFileProperties& properties = part->fileProperties.emplace(
      With({{"B", 3, 0, "made"}, {"made", 3, 0, "a-BOM-Properties"}, {"_Shapes", 3, 0, "B"}}));
  properties.partNumber = CopyText("B");
  properties.revision = CopyText("B");
  properties.definition = CopyText("B");
  properties.nomenclature = CopyText("_Revision");
  properties.description = CopyText("_Reps");
  properties.source = KvW_MADE;
  const auto product = ParsedStream::Product(*part);
  // 'B' is spelled in full for the revision and again for the definition, and '_Reps' is spelled
  // as a name although the description has the same text.
  ExpectBytes(product, {"'_Revision' E2CEE8C012 01 'B' FE", "'_Definition' E2CCE80012 01 'B' FE",
                        "E2CDE80012 01 '_Revision' FE", "'_Reps' 82E8E01A", "859382FE 'made'",
                        "859382FE 'a-BOM-Properties'", "02 '_Shapes'"});
  EXPECT_EQ(product.Text(kRoot, "_PartNumber"), "B");
  EXPECT_EQ(product.Text(kRoot, "_Definition"), "B");
  EXPECT_THAT(product.Members(3, "_Reps"), ElementsAre(4));
  // The list is 5, so the three properties are 6, 7 and 8 in the order given.
  EXPECT_EQ(product.Name(7), "made");
  EXPECT_EQ(CKvSpecVal::GetString(product.Literal(8), 0), "B");
  EXPECT_TRUE(CKvSpecObject::HasProperty(product[8], "OwnerName"));
}

TEST_P(OlderProductStructure, TextsOfTheFormatAreSpelledAgainWhenAHostTookThem) {
  // This is exactly the path that publishing feature 9 produces further down. As a property's text
  // it enters the stream before the connector needs it.
  const char* const path = "CtorToProd:Product!ProdToRep:Shape 1!RepToShape:Shape!Geometry:AJAJAAAAAA!";
  part->fileProperties = With({{"Boolean", 2, 1}, {"second", 2}, {"CATCatalogManager", 3, 0, path}});
  ASSERT_EQ(part->Publish({.featureId = 9, .name = "Solid"}), 0);
  const auto product = ParsedStream::Product(*part);
  // 4A000000 is the length of the path with its low byte first: 0x4A is 74 characters.
  ExpectBytes(product, {"859282 'Boolean' 81", "E9C01D02 01 004A000000 <CtorToProd:>",
                        "DE 04FEFE 'CATCatalogManager' FEFEFE"});
  // The list at 5 and three literals up to 8 put the connector at 9 and its publication at 10.
  EXPECT_EQ(LinkPath(product, 9), path);
  EXPECT_EQ(product.Text(10, "_PubName"), "Solid");
  EXPECT_TRUE(CKvSpecObject::HasProperty(product[10], "OwnerName"));
}

TEST(PartNumber, IsCutBetweenCharacters) {
  PartMaker maker;
  const auto part = maker.Part(kR19);
  // The added character takes three bytes in UTF-8 and brings the text to 256. It is dropped whole
  // and not split, which leaves the 253 letters.
  const std::string fits(253, 'n');
  part->fileProperties.emplace().partNumber = CopyText((fits + "\xE2\x82\xAC").c_str());
  EXPECT_EQ(ParsedStream::Product(*part).Name(kRoot), fits);
}

TEST(Publications, TheOldestOneInTheWayTellsTheRefusal) {
  PartMaker maker;
  const auto part = maker.Part(kR19);
  ASSERT_EQ(part->Publish({.featureId = 3, .name = "A"}), 0);
  ASSERT_EQ(part->Publish({.featureId = 5, .name = "B"}), 0);
  // Both the name and the feature are taken here, and the name decides the code.
  EXPECT_EQ(part->Publish({.featureId = 3, .name = "A"}), -8201);
  EXPECT_EQ(part->Publish({.featureId = 5, .name = "A"}), -8201);
  // Feature 3 belongs to the first publication and the name to the second. The first is met
  // earlier, so the answer is about the feature, -8203, and not about the name.
  EXPECT_EQ(part->Publish({.featureId = 3, .name = "B"}), -8203);
  EXPECT_EQ(part->Publish({.featureId = 3, .name = "C"}), -8203);
  // The kind is part of what is compared: a face of feature 3 does not clash with feature 3 as a
  // whole.
  EXPECT_EQ(part->Publish({.kind = ElementReference::kFace, .featureId = 3, .name = "C"}), 0);
  EXPECT_EQ(part->Publish({.kind = ElementReference::kFace, .featureId = 7, .name = "D"}), 0);
  EXPECT_EQ(part->Publish({.featureId = 7, .name = "E"}), 0) << "only a face of it was published";
}

// The bytes that letters stand for.
std::string Decoded(std::string_view letters) {
  std::string bytes;
  // Stops before a single letter left at the end. The path passed in by the test below ends in an
  // exclamation mark after an even number of letters, and this skips it.
  for (std::size_t i = 0; i + 1 < letters.size(); i += 2) {
    // A to P stand for 0 to 15, the high half first: CK gives 2 << 4 | 10, which is 0x2A.
    bytes += static_cast<char>((letters[i] - 'A') << 4 | (letters[i + 1] - 'A'));
  }
  return bytes;
}

TEST(Publications, CellsAreNamedWithAllTheirDigits) {
  PartMaker maker;
  const auto part = maker.Part(kR19);
  part->Publish({.kind = ElementReference::kFace, .featureId = 9, .name = "Top", .firstLabel = 3});
  part->Publish({.kind = ElementReference::kInnerEdge,
                 .featureId = 9,
                 .name = "Rim",
                 .firstLabel = 3,
                 .secondLabel = 12});
  part->Publish({.kind = ElementReference::kBorder, .featureId = 9, .name = "Hem", .firstLabel = 12});
  const auto product = ParsedStream::Product(*part);
  const auto steps = [&](int connector) {
    const std::string path = LinkPath(product, connector);
    EXPECT_THAT(path, EndsWith("!"));
    return Decoded(path.substr(path.rfind(':') + 1));
  };
  // The length is given because a plain C string would end at the first zero byte. These four
  // bytes are feature 9, low byte first.
  const std::string body("\x09\0\0\0", 4);
  EXPECT_EQ(steps(5), body + "Z10G43055B11.S.8.2(E,9,3)0.");
  // The numbers before the nested names are their lengths: "2(E,9,3)" has 8 characters, and
  // "11.S.8.2(E,9,3)0." with its final dot has 17. Label 12 has one digit more, which makes them 9
  // and 18.
  EXPECT_EQ(steps(7), body + "Z10G43055B11.I.17.11.S.8.2(E,9,3)0.18.11.S.9.2(E,9,12)0.0.");
  EXPECT_EQ(steps(9), body + "Z10G43055B11.B.9.2(E,9,12)0.0.0.1.");
}

}  // namespace
}  // namespace norvlumo::testing
