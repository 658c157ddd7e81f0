#include "tests/module/module_fixture.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

constexpr int kGeometricalSet = 0, kHybridBody = 1, kPartBody = 2, kOrderedSet = 3;

class BodiesTest : public PartTest {
protected:
  int Create(int bodyType, int parent) {
    KvWBodyProp properties;
    properties.bodyType = bodyType;
    return Module().CreateCurrentBody(&properties, parent);
  }
};

TEST_F(BodiesTest, ParentsThatCannotHoldTheBodyAreRefused) {
  for (int kind = kGeometricalSet; kind <= kOrderedSet; ++kind) AddBody(static_cast<BodyKind>(kind));
  struct {
    int bodyType;
    int parentKind;
    int code;
  } cases[] = {
      {kGeometricalSet, kHybridBody, -6006},
      {kGeometricalSet, kPartBody, -6006},
      {kGeometricalSet, kOrderedSet, -6051},
      {kHybridBody, kGeometricalSet, -6006},
      {kHybridBody, kHybridBody, -6006},
      {kHybridBody, kPartBody, -6006},
      {kPartBody, kGeometricalSet, -6006},
      {kPartBody, kHybridBody, -6006},
      {kPartBody, kPartBody, -6006},
      {kPartBody, kOrderedSet, -6006},
      {kOrderedSet, kGeometricalSet, -6051},
      {kOrderedSet, kPartBody, -6006},
      {7, kHybridBody, -6006},
  };
  for (const auto& refused : cases) {
    EXPECT_EQ(Create(refused.bodyType, refused.parentKind + 1), refused.code)
        << refused.bodyType << " under " << refused.parentKind;
  }
  EXPECT_EQ(Create(kGeometricalSet, -1), -6007);
  EXPECT_EQ(Create(kGeometricalSet, 5), -6007);
  EXPECT_EQ(part_.GetBodyCount(), 4);
}

TEST_F(BodiesTest, AMaterialOfALaterReleaseIsRefused) {
  KvWMaterial fibre;
  fibre.analysis = new KvWFiberMaterial;
  KvWBodyProp set, byHand;
  set.SetMaterial(&fibre);
  byHand.hostMaterial = new KvWMaterial(fibre);
  for (const KvWBodyProp& given : {set, byHand}) {
    for (const auto& [release, result] : {std::pair(kR13, -6101), {kR14, 2}}) {
      const ScratchDirectory folder;
      const std::string path = folder.File("Part.CATPart");
      KvWPartOpt options;
      options.filePath = path.c_str();
      options.release = KvWV5Rx(Number(release) - Number(kR10));
      options.bodyProperties = new KvWBodyProp(given);
      CKvWCATPart* made = nullptr;
      EXPECT_EQ(Module().CreateV5CATPart(&options, made), std::min(result, 0));
      if (made != nullptr) Module().CloseV5CATPart(made);

      PartMaker maker;
      const std::unique_ptr<CCatV5Part> part = maker.Part(release);
      WorkOn(*part);
      EXPECT_EQ(Module().CreateCurrentBody(options.bodyProperties, 0), result);
    }
  }
}

TEST_F(BodiesTest, BodiesAreNumberedInTheOrderOfTheirCreation) {
  PartMaker maker;
  const std::unique_ptr<CCatV5Part> part = maker.Part(kR14);
  WorkOn(*part);
  EXPECT_EQ(Create(kGeometricalSet, 0), 2);
  EXPECT_EQ(Create(kGeometricalSet, 2), 3);
  EXPECT_EQ(Create(kOrderedSet, 0), 4);
  EXPECT_EQ(Create(kOrderedSet, 4), 5);
  EXPECT_EQ(Create(kHybridBody, 5), 6);
  EXPECT_EQ(Create(kOrderedSet, 6), 7);
  StartJournal();
  EXPECT_EQ(Create(kPartBody, 0), 8);
  const std::string journal = Journal();
  EXPECT_EQ(journal.find("<Entity1 Type = \"CreateBody\">\n<EID>-1</EID>\n"), 0u) << journal;
  for (int number = 2; number <= 8; ++number) EXPECT_NE(part->bodies.Find(number), nullptr) << number;
  EXPECT_EQ(part->bodies.Find(6)->kind, BodyKind::kHybridBody);
  EXPECT_EQ(Log().substr(0, 33), "CCatV5Module::CreateCurrentBody\nE");
}

TEST_F(BodiesTest, KindsThatTheReleaseDoesNotKnowAreRefused) {
  part_.release = kR13;
  EXPECT_EQ(Create(kHybridBody, 0), -6002);
  EXPECT_EQ(Create(kOrderedSet, 0), -6051);
  part_.release = kR32;
  for (const int noKind : {-1, 4}) EXPECT_EQ(Create(noKind, 0), -6004) << "not the number of another body";
}

TEST_F(BodiesTest, PropertiesAreBroughtIntoRange) {
  AddBody(BodyKind::kGeometricalSet);
  KvWMaterial material;
  KvWBodyProp properties;
  properties.bodyType = 7;  // nothing comes of it
  properties.name = CopyText("a\tb");
  properties.color = {300, 0, 0};
  properties.layer = 1000;
  properties.hostMaterial = &material;
  EXPECT_EQ(Module().CreateCurrentBody(&properties, 1), -6004);
  properties.hostMaterial = nullptr;

  EXPECT_STREQ(properties.name, "a b");
  EXPECT_EQ(properties.color.r, -1);
  EXPECT_EQ(properties.layer, -1);
  ASSERT_NE(properties.GetMaterial(), nullptr);
  EXPECT_TRUE(part_.colorFromParent);

  properties.color = {0, 0, 256};
  properties.layer = 999;
  EXPECT_EQ(Module().CreateCurrentBody(&properties, 0), -6004);
  EXPECT_EQ(properties.color.b, -1);
  EXPECT_EQ(properties.layer, 999);
  EXPECT_FALSE(part_.colorFromParent);
}

TEST_F(BodiesTest, ANameWithoutControlBytesIsOnlyRead) {
  KvWBodyProp properties;
  properties.bodyType = 7;
  properties.name = const_cast<char*>("A literal");
  EXPECT_EQ(Module().CreateCurrentBody(&properties, 0), -6004);
  properties.name = nullptr;
}

TEST_F(BodiesTest, CreationIsTraced) {
  EXPECT_EQ(Module().CreateCurrentBody(nullptr, 0), -6004);
  EXPECT_EQ(Log(), "CCatV5Module::CreateCurrentBody\nReturn: -6004\n");
  KvWBodyProp properties;
  properties.name = CopyText("Shaft");
  EXPECT_EQ(Module().CreateCurrentBody(&properties, 3), -6007);
  EXPECT_EQ(
      Log(),
      "CCatV5Module::CreateCurrentBody\nEntityName: Shaft\nColor: -1 -1 -1\nLayer: -1\nVisibility: 1\n"
      "CurveLineType: -1\nCurveLineThickness: -1\nEdgeLineType: -1\nEdgeLineThickness: -1\nBodyType: 2\n"
      "ParentID: 3\nReturn: -6007\n");
}

TEST_F(BodiesTest, CurrentBodyAndItsSolid) {
  AddBody(BodyKind::kPartBody);
  AddBody(BodyKind::kGeometricalSet);
  StartJournal();
  EXPECT_EQ(Module().SetCurrentBody(1), 0);
  EXPECT_EQ(Journal(), Entry("SetBody", -1, "<CurrBodyID>1</CurrBodyID>"));
  EXPECT_EQ(Module().SetCurrentBody(2), 0);
  EXPECT_EQ(part_.currentBody, 2);
  EXPECT_EQ(part_.currentSolidFeature, 10) << "only solids become the current solid";

  Log();
  StartJournal();
  EXPECT_EQ(Module().SetCurrentBody(0), -6001);
  EXPECT_EQ(Journal(), Entry("SetBody", -6001, "<CurrBodyID>0</CurrBodyID>"));
  EXPECT_EQ(Log(), "CCatV5Module::SetCurrentBody\nCurrentBodyID: 0\nReturn: -6001\n");
  EXPECT_EQ(part_.currentBody, 2);
}

}  // namespace
}  // namespace norvlumo::testing
