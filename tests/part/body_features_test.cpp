/*
 * Checks what a part records when bodies are added to it: display names, graphic values,
 * membership lists and data sizes. Each test first calls Begin, because the helpers that read or
 * add features dereference part_; it then creates bodies through Add and reads the features back
 * by number. Two numberings run side by side: Add returns a feature number, while its parent
 * argument and the part's body queries take body numbers. The default tree ends at feature 14, so
 * the first body added to it is feature 15 and body 2.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <string_view>

#include "tests/part/part_fixture.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using testing::Feature;
using testing::Links;

class BodyFeaturesTest : public ::testing::Test {
protected:
  void Begin(Release release, BodyKind mainBody = BodyKind::kPartBody) {
    part_ = maker_.Part(release, mainBody);
  }

  static KvWBodyProp Named(const char* name) {
    KvWBodyProp properties;
    properties.name = CopyText(name);
    return properties;
  }
  // A parent of 0 puts the body at the top. The parent is ignored for kPartBody, because
  // CreateMechanicalBody takes the object that the body is built around instead. The default
  // branch serves both kinds of geometrical set, told apart by its last argument.
  int Add(BodyKind kind, const KvWBodyProp& properties = {}, int parent = 0) {
    const int parentFeature = parent == 0 ? 0 : part_->GetBodyFeatureId(parent);
    switch (kind) {
      case BodyKind::kPartBody:
        return part_->CreateMechanicalBody(0, properties);
      case BodyKind::kHybridBody:
        return part_->CreateHybridBody(properties, parentFeature, parent);
      default:
        return part_->CreateGeometricalSet(properties, parentFeature, parent,
                                           kind == BodyKind::kOrderedGeometricalSet);
    }
  }
  // A feature without MMAlias gives "none", while an alias without a value name gives an empty
  // string, so the two cases stay distinct in a failure.
  std::string DisplayName(int feature) {
    for (const SpecAttributeRecord& attribute : Feature(*part_, feature).object.attributes) {
      if (attribute.name == "MMAlias") return attribute.valueName.value_or("");
    }
    return "none";
  }
  std::string Value(int feature, std::string_view name) {
    const SpecAttrValueRecord* value = Feature(*part_, feature).FindValue(name);
    return value == nullptr ? "none" : value->value;
  }

  testing::PartMaker maker_;
  std::unique_ptr<CCatV5Part> part_;
};

TEST_F(BodyFeaturesTest, DisplayNames) {
  Begin(kR19);
  EXPECT_EQ(DisplayName(9), "PartBody");
  // Numbers run per kind: the main body counts as the first solid body, so this one is the second,
  // whereas the first hybrid body below starts at 1.
  EXPECT_EQ(DisplayName(Add(BodyKind::kPartBody)), "Body.2");
  EXPECT_EQ(DisplayName(Add(BodyKind::kHybridBody)), "Body.1");
  // An empty name is treated like no name and takes the next number of its kind.
  EXPECT_EQ(DisplayName(Add(BodyKind::kPartBody, Named(""))), "Body.3");
  EXPECT_EQ(DisplayName(Add(BodyKind::kGeometricalSet, Named("N"))), "N");
  // A name already in use gets a suffix that counts across kinds: the set took "N", so this body
  // becomes "N_2" and the hybrid body "N_3".
  EXPECT_EQ(DisplayName(Add(BodyKind::kPartBody, Named("N"))), "N_2");
  EXPECT_EQ(DisplayName(Add(BodyKind::kHybridBody, Named("N"))), "N_3");
  EXPECT_EQ(DisplayName(Add(BodyKind::kGeometricalSet)), "none");
  // Begin replaces the whole part, so names and numbers start afresh.
  Begin(kR19, BodyKind::kHybridBody);
  EXPECT_EQ(DisplayName(9), "PartBody");
}

TEST_F(BodyFeaturesTest, GraphicProperties) {
  Begin(kR19);
  KvWBodyProp properties;
  properties.layer = 300;
  properties.edgeLineType = 9;
  properties.edgeLineThickness = 2;
  properties.curveLineType = 3;
  const int solid = Add(BodyKind::kPartBody, properties);
  const int set = Add(BodyKind::kGeometricalSet, properties);
  // The body count is the number of the body created last, so this set goes into the one before
  // it.
  const int inner = Add(BodyKind::kGeometricalSet, properties, part_->GetBodyCount());
  for (const int body : {solid, set, inner}) EXPECT_EQ(Value(body, "VPGlobal"), "8EEA84442C00");
  EXPECT_EQ(Value(solid, "VPMesh"), "none") << "nobody asked for a colour";
  EXPECT_EQ(Value(solid, "VPEdge"), "8EE9841002") << "9 is no line type";
  EXPECT_EQ(Value(solid, "VPLine"), "none");
  EXPECT_EQ(Value(set, "VPMesh"), "none");
  // The set keeps both edge settings, its value ending in 09 and 02 for type 9 and thickness 2;
  // the solid's value above lacks the type.
  EXPECT_EQ(Value(set, "VPEdge"), "8EEA84180902");
  EXPECT_EQ(Value(set, "VPLine"), "8EE9840803");
  EXPECT_EQ(part_->layers.back().number, 300);

  properties.visibility = KvW_HIDE;
  properties.color = {1, 2, 3};
  const int hidden = Add(BodyKind::kHybridBody, properties);
  EXPECT_EQ(Value(hidden, "VPGlobal"), "8EEA844D2C00");
  EXPECT_EQ(Value(hidden, "VPMesh"), "8EEB8401010203");
  EXPECT_FALSE(part_->GetBodyVisibility(part_->GetBodyCount()));
  // Neither of these two nested bodies sets a visibility of its own. The innermost is still
  // reported as hidden, so the state has to pass down through more than one level.
  Add(BodyKind::kOrderedGeometricalSet, {}, part_->GetBodyCount());
  Add(BodyKind::kHybridBody, {}, part_->GetBodyCount());
  EXPECT_FALSE(part_->GetBodyVisibility(part_->GetBodyCount())) << "as all that it stands in";
}

TEST_F(BodyFeaturesTest, BodiesListWhatTheyHold) {
  Begin(kR19);
  const int outer = Add(BodyKind::kOrderedGeometricalSet);                             // 15, body 2
  const int inner = Add(BodyKind::kOrderedGeometricalSet, {}, part_->GetBodyCount());  // 16
  const int hybrid = Add(BodyKind::kHybridBody, {}, 2);                                // 17
  // The hybrid body is already a member of body 2 and now also becomes the object that this solid
  // is built around.
  const int solid = part_->CreateMechanicalBody(hybrid, {});                           // 18, around an object
  ASSERT_EQ(inner, 16);
  // References are the object number plus 0x81: 90 is 15, the outer set, and 83 is 2, the root.
  // The outer set itself has 83 twice because the root owns it.
  EXPECT_EQ(Feature(*part_, inner).data.firstHex, "8B9083") << "type, owner, root";
  EXPECT_EQ(Feature(*part_, outer).data.firstHex, "8B8383");
  EXPECT_THAT(part_->bodies.Find(2)->members, ElementsAre(inner, hybrid));
  // Only top-level bodies join the root's list, so 16 and 17 are absent.
  EXPECT_THAT(Feature(*part_, 2).data.FindLink("_FtrList")->members,
              ElementsAre(3, 5, 7, 9, 11, outer, solid));

  // Members are collected while bodies are added; this call turns them into the links checked
  // below.
  part_->FinishBodyRecords();
  EXPECT_EQ(Links(Feature(*part_, outer)), "_FtrList 16 17;");
  EXPECT_EQ(Links(Feature(*part_, solid)), "_FtrList 17;ResultOUT 17;");
  EXPECT_EQ(Links(Feature(*part_, inner)), "");
  const auto formOfList = [&](int body) {
    return Feature(*part_, body).object.FindAttribute("_FtrList")->head.form;
  };
  EXPECT_EQ(formOfList(outer), kList | kSource | kComponent);
  // An empty list keeps its attribute but carries kUnset in addition, and no link is written for
  // it.
  EXPECT_EQ(formOfList(inner), kList | kSource | kComponent | kUnset) << "never set";
}

// In this release the size grows with the type number, 16 for each step plus 4. The main body's
// kind has type 4, giving 68, whichever kind it is; the other kind is the first new type after 0
// to 9, so it gets 10 and 164.
TEST_F(BodyFeaturesTest, DataPartsBeginWithTheNumberOfTheKind) {
  for (const auto& [mainBody, other] : {std::pair{BodyKind::kPartBody, BodyKind::kHybridBody},
                                        std::pair{BodyKind::kHybridBody, BodyKind::kPartBody}}) {
    Begin(kR17, mainBody);
    EXPECT_EQ(Feature(*part_, 9).data.size, 68u);
    EXPECT_EQ(Feature(*part_, Add(mainBody)).data.size, 68u);
    EXPECT_EQ(Feature(*part_, Add(other)).data.size, 164u);
  }
}

}  // namespace
}  // namespace norvlumo
