#include "tests/module/module_fixture.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

class NamesTest : public PartTest {
protected:
  NamesTest() {
    AddBody(BodyKind::kPartBody);
    AddBody(BodyKind::kGeometricalSet);
  }
};

TEST_F(NamesTest, EveryBodyIsPublishedOnceAndUnderANameOfItsOwn) {
  StartJournal();
  EXPECT_EQ(Module().PublishBody(1, "My\tbody"), 0);
  EXPECT_EQ(Journal(), Entry("PublishBody", -1, "<BodyID>1</BodyID><PubName>My body</PubName>"));

  const std::string long255(255, 'n'), long256(256, 'n');
  struct {
    int body;
    const char* name;
    int code;
  } cases[] = {
      {2, "My body", -8201}, {2, "My\nbody", -8201},      {1, "Other", -8203},     {0, "Other", -8202},
      {-1, nullptr, -8202},  {3, "Other", -8202},         {2, "", -8201},          {2, nullptr, -8201},
      {3, "", -8201},        {2, long256.c_str(), -8201}, {2, long255.c_str(), 0},
  };
  for (const auto& publication : cases) {
    EXPECT_EQ(Module().PublishBody(publication.body, publication.name), publication.code)
        << publication.body << " " << publication.code;
  }
  ASSERT_EQ(part_.publications.size(), 2u);
  EXPECT_EQ(part_.publications[0].name, "My body");
  EXPECT_EQ(part_.publications[0].featureId, 10);
  EXPECT_EQ(part_.publications[1].featureId, part_.GetBodyFeatureId(2));
}

TEST_F(NamesTest, SelectionSetsHaveNamesOfTheirOwn) {
  PartMaker maker;
  const std::unique_ptr<CCatV5Part> part = maker.Part(kR20);
  WorkOn(*part);
  EXPECT_EQ(Module().CreateSelectionSet(nullptr), -8101);
  EXPECT_FALSE(part->content.selectionSets);
  EXPECT_EQ(Module().CreateSelectionSet("A"), 1);
  StartJournal();
  EXPECT_EQ(Module().CreateSelectionSet("B"), 2);
  EXPECT_EQ(Journal(), Entry("SelectionSet", -1, "<SSN>B</SSN>"));
  EXPECT_EQ(Module().CreateSelectionSet("A"), -8101);
  EXPECT_EQ(part->GetSelectionSetCount(), 2);
  EXPECT_TRUE(part->content.selectionSets);
}

TEST_F(NamesTest, DatumElementsAreFoundByTheirLabel) {
  part_.datumLabels = {{"A", 1}, {"B", 2}};
  EXPECT_EQ(Module().GetDatumElementID("B"), 2);
  EXPECT_EQ(Module().GetDatumElementID("b"), -5100);
  EXPECT_EQ(Module().GetDatumElementID(nullptr), -5100);
}

}  // namespace
}  // namespace norvlumo::testing
