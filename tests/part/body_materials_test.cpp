/*
 * Follows a material from the properties of a body to the feature that holds it and to the entry
 * that names its bearer. A set gets its material feature as soon as it is created, whereas a solid
 * body's waits until FinishBodyRecords, and the root's until CompleteSpecRecords. The tests
 * therefore compare the records before and after those calls. Numbers above 14 follow the order in
 * which features are created.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "norvlumo/records/encoders.h"
#include "tests/part/part_fixture.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using testing::Feature;
using testing::Links;

// The features that the material stream names as bearers, each by the last byte of its reference.
std::vector<int> Bearers(const CCatV5Part& part) {
  std::vector<int> bearers;
  for (const auto& entry : part.specStreams.materials.entries) {
    // The last byte is the bearer's number plus 0x81, so 90 stands for feature 15. This holds as
    // long as the reference fits in one byte, as it does for the small parts built here.
    if (entry->object.name == "CATSpecXMan")
      bearers.push_back(HexTextToBytes(entry->data.firstHex).back() - 0x81);
  }
  return bearers;
}

std::string Attributes(const std::vector<SpecAttributeRecord>& attributes) {
  std::string text;
  for (const SpecAttributeRecord& attribute : attributes) {
    text += attribute.name + " " + attribute.value + ";";
  }
  return text;
}

KvWBodyProp Steel() {
  KvWMaterial material;
  material.name = CopyText("Steel");
  KvWBodyProp properties;
  properties.SetMaterial(&material);
  return properties;
}

TEST(BodyMaterialsTest, ASetGetsItsMaterialAtOnceAndABodyAtTheEnd) {
  testing::PartMaker maker;
  const auto part = maker.Part(kR19, Steel());
  const int set = part->CreateGeometricalSet(Steel(), 0, 0, false);
  EXPECT_THAT(Bearers(*part), ElementsAre(set));
  EXPECT_EQ(*Feature(*part, set + 1).object.literal->text, "Steel");
  EXPECT_EQ(Feature(*part, set + 1).data.firstHex, "8C9083") << "type, owner, root";
  // These are the attributes of the object record, which exist before their links do; Links reads
  // the data part, which is filled in by FinishBodyRecords.
  EXPECT_EQ(Attributes(Feature(*part, set).object.attributes), "_FtrList FEFE;MaterialLiteral FEFE;");
  EXPECT_EQ(Feature(*part, set).object.referencedName, "MaterialDataCont");

  part->FinishBodyRecords();
  // The set is feature 15 and its material 16. The main body's material is created only now, so it
  // becomes 17 and its entry comes second.
  EXPECT_THAT(Bearers(*part), ElementsAre(set, 9));
  EXPECT_EQ(Links(Feature(*part, set)), "_FtrList 16;MaterialLiteral 16;");
  EXPECT_EQ(Links(Feature(*part, 9)), "_FtrList 17;MaterialLiteral 17;");
}

TEST(BodyMaterialsTest, ASolidIsShownAndNotItsMaterial) {
  testing::PartMaker maker;
  const auto part = maker.Part(kR19);
  // Object 3, a default plane, serves as the solid. The new body is feature 15 and body 2, which
  // leaves 16 for its material.
  const int body = part->CreateMechanicalBody(3, Steel());
  Body& holder = *part->bodies.Find(2);
  part->FinishBodyRecords();
  EXPECT_EQ(Feature(*part, body).data.FindLink("ResultOUT")->object, 3) << "the solid";
  // The material joins the members after the solid, yet ResultOUT must go on pointing at the
  // solid.
  EXPECT_THAT(holder.members, ElementsAre(3, 16));
}

TEST(BodyMaterialsTest, TheRootNamesTheMaterialOfThePart) {
  testing::PartMaker maker;
  const auto part = maker.Part(kR19);
  // The key is a feature number, and 2 is the root. Its material becomes 15, the first number
  // after the default tree.
  part->pendingMaterials[2] = std::make_unique<KvWMaterial>();
  part->displayProperties.emplace().visibility = KvW_HIDE;
  part->CompleteSpecRecords();
  SpecEntry& root = Feature(*part, 2);
  EXPECT_NE(root.object.FindAttribute("MaterialLiteral"), nullptr);
  EXPECT_EQ(root.data.FindLink("MaterialLiteral")->object, 15);
}

TEST(BodyMaterialsTest, AMaterialThatTheReleaseDoesNotKnowIsLeftOut) {
  testing::PartMaker maker;
  const auto part = maker.Part(kR10);
  KvWBodyProp properties = Steel();
  KvWMaterial& material = dynamic_cast<KvWMaterial&>(*properties.GetMaterial());
  // The old analysis is deleted by hand, because overwriting the raw pointer alone would lose it.
  delete material.analysis;
  material.analysis = new KvWOrthotropicMaterial2D;
  const int body = part->CreateMechanicalBody(0, properties);
  EXPECT_EQ(Attributes(Feature(*part, body).object.attributes), "_FtrList FEFE;ResultOUT FEFE;MMAlias FE;");
  // Nothing may stay queued either, or a later completion step would still find a material to
  // write.
  EXPECT_TRUE(part->pendingMaterials.empty());
}

}  // namespace
}  // namespace norvlumo
