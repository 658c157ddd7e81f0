/*
 * Fixes the tree that a new part starts with: the numbers, names and types of its features, what
 * the root lists, and the first bytes and sizes of the data parts. The kind of the main body
 * decides whether object 9 is a solid or a hybrid body and whether a set follows as object 15.
 * Tests that add features count on these numbers, so a change here shifts each number after it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using ::testing::ElementsAreArray;
using testing::Feature;
using testing::PartMaker;

// Number in its stream, name and number of its type.
std::vector<std::string> Summaries(const CCatV5Part& part) {
  std::vector<std::string> summaries;
  for (const auto& entry : part.specStreams.main.entries) {
    const SpecObjectRecord& object = entry->object;
    summaries.push_back(std::to_string(object.objectNumber) + " " + object.name + " " +
                        std::to_string(object.typeIndex));
  }
  return summaries;
}

TEST(DefaultTreeTest, EveryReleaseNumbersItTheSameWay) {
  const std::vector<std::string> common{"1 catalogManager 0",
                                        "2 Part1 1",
                                        "3 xy-plane 2",
                                        "4 GSMInternal 3",
                                        "5 yz-plane 2",
                                        "6 GSMInternal 3",
                                        "7 zx-plane 2",
                                        "8 GSMInternal 3",
                                        "9 MechanicalTool 4",
                                        "10 DefaultValuesBag 5",
                                        "11 MechanicalPartProperties 6",
                                        "12 Volume 7",
                                        "13 WetArea 8",
                                        "14 Mass 9"};
  // The expected list is edited step by step, so the order of the four checks matters. A
  // geometrical set keeps the solid body and adds object 15; an ordered one also turns object 9,
  // at index 8, into a hybrid body; a plain hybrid body then drops the set again.
  PartMaker maker;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    std::vector<std::string> expected = common;
    EXPECT_THAT(Summaries(*maker.Part(release, BodyKind::kPartBody)), ElementsAreArray(expected));
    expected.push_back("15 Open_body 10");
    EXPECT_THAT(Summaries(*maker.Part(release, BodyKind::kGeometricalSet)), ElementsAreArray(expected));
    expected[8] = "9 HybridBody 4";
    EXPECT_THAT(Summaries(*maker.Part(release, BodyKind::kOrderedGeometricalSet)),
                ElementsAreArray(expected));
    expected.pop_back();
    EXPECT_THAT(Summaries(*maker.Part(release, BodyKind::kHybridBody)), ElementsAreArray(expected));
  }
}

TEST(DefaultTreeTest, TheRootListsItsFeatures) {
  PartMaker maker;
  for (const Release release : {kR16, kR17, kR19}) {
    const auto part = maker.Part(release, BodyKind::kHybridBody);
    // The internal sets 4, 6 and 8 are left out, as are the bag and the three magnitudes, since
    // the root does not hold them directly.
    EXPECT_THAT(Feature(*part, 2).data.FindLink("_FtrList")->members, ElementsAre(3, 5, 7, 9, 11));
    const auto withSet = maker.Part(release, BodyKind::kGeometricalSet);
    EXPECT_THAT(Feature(*withSet, 2).data.FindLink("_FtrList")->members, ElementsAre(3, 5, 7, 9, 11, 15));
  }
}

TEST(DefaultTreeTest, DataPartsByRelease) {
  struct Data {
    std::uint32_t size;
    std::string_view hex;
    bool operator==(const Data&) const = default;
  };
  // Up to R17 the type number shows in the size, 16 for each step plus 4, so the plane with type 2
  // has 36 and the body with type 4 has 68; root and bag have 4 less. From R18 it is the first
  // byte, with 0x81 added: 83 for the plane, 85 for the body. The owner follows: 8C is object 11,
  // which owns the volume.
  struct Case {
    Release release;
    Data manager, root, plane, internalSet, body, bag, properties, volume;
  };
  PartMaker maker;
  for (const Case& expected : {
           Case{kR16,
                {222, "04FEFE"},
                {16, "FE"},
                {36, "8383"},
                {52, "84FE"},
                {68, "8383"},
                {80, "FE"},
                {100, "8383"},
                {116, "8C83"}},
           Case{kR17,
                {4, ""},
                {16, "FE"},
                {36, "8383"},
                {52, "84FE"},
                {68, "8383"},
                {80, "FE"},
                {100, "83FE"},
                {116, "8C83"}},
           Case{kR18,
                {1, ""},
                {2, "82"},
                {18, "8383"},
                {18, "8484"},
                {82, "858383"},
                {2, "86"},
                {18, "8783"},
                {18, "888C"}},
       }) {
    SCOPED_TRACE(expected.release);
    const auto part = maker.Part(expected.release);
    // The result holds a view into the record, which stays valid because the part lives until the
    // end of the iteration.
    const auto data = [&](int number) {
      const SpecDataRecord& record = Feature(*part, number).data;
      return Data{record.size, record.firstHex};
    };
    EXPECT_EQ(data(1), expected.manager);
    EXPECT_EQ(data(2), expected.root);
    EXPECT_EQ(data(3), expected.plane);
    EXPECT_EQ(data(4), expected.internalSet);
    EXPECT_EQ(data(9), expected.body);
    EXPECT_EQ(data(10), expected.bag);
    EXPECT_EQ(data(11), expected.properties);
    EXPECT_EQ(data(12), expected.volume);
  }
}

TEST(DefaultTreeTest, VolumeAreaAndMassHaveTheTypesOfTheirMagnitudes) {
  PartMaker maker;
  const auto part = maker.Part(kR23);
  int number = 12;
  for (const auto& [index, identifier] : std::initializer_list<std::pair<const char*, const char*>>{
           {"094F00", "F70000003B00"}, {"095900", "F70000003D00"}, {"094800", "F70000003A00"}}) {
    // The number moves on with each pair, so the pairs must stay in the order of objects 12, 13
    // and 14.
    const std::string& definition = Feature(*part, number++).object.typeHex;
    EXPECT_THAT(definition, ::testing::HasSubstr(index));
    // The same definition is looked up again by identifier; the Optional matcher also fails when
    // the lookup finds nothing.
    EXPECT_THAT(DefinitionByIdentifier(definition, kR23),
                ::testing::Optional(::testing::HasSubstr(identifier)));
  }
}

TEST(DefaultTreeTest, TheCurrentBodyReceivesGeometry) {
  PartMaker maker;
  EXPECT_EQ(maker.Part(kR19, BodyKind::kPartBody)->currentBody, 1);
  const auto part = maker.Part(kR19, BodyKind::kOrderedGeometricalSet);
  EXPECT_EQ(part->currentBody, 2);
  // An ordered set lies inside body 1 and not directly under the root, unlike a plain geometrical
  // set, which the root lists itself.
  EXPECT_THAT(part->bodies.Find(1)->members, ElementsAre(15));
}

TEST(DefaultTreeTest, TheFirstBodyCanNameItsLayer) {
  PartMaker maker;
  KvWBodyProp properties;
  properties.layer = 1;
  properties.layerName = CopyText("Mine");
  // Properties given to the maker go to the main body, so its value is read from object 9.
  const auto part = maker.Part(kR19, properties);
  EXPECT_EQ(part->layers.at(1).name, "Mine");
  EXPECT_EQ(Feature(*part, 9).FindValue("VPGlobal")->value, "8EEA84040100");
}

}  // namespace
}  // namespace norvlumo
