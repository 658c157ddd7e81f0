/*
 * Publications, selection sets, datum labels and optional texts are tested for how they treat
 * names. Names are cleaned before they are compared, and a refused one leaves the part's tables as
 * they were. The last test builds whole parts that differ in a single text, empty or null, and
 * expects identical files. Its helper opens a session of its own and closes the part before
 * reading the file.
 */
#include "tests/module/host_part.h"
#include "tests/module/module_fixture.h"
#include "tests/part/part_fixture.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/made_annotations.h"
#include "tests/support/made_camera.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

class NamesTest : public PartTest {
protected:
  // Bodies 1 and 2, with the features 10 and 20.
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
  // The cases run on one part after body 1 was published as "My body". "My\nbody" collides with it
  // because the line break becomes a space. Body -1 is refused before the missing name is noticed,
  // body 3 only after it: with an empty name it gives -8201, with "Other" -8202. The last case is
  // the only one that publishes, so body 2 stays free for the ones before it.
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
  // Null gets the same code as a repeated name, and the part is not marked as having selection
  // sets.
  EXPECT_EQ(Module().CreateSelectionSet(nullptr), -8101);
  EXPECT_FALSE(part->content.selectionSets);
  EXPECT_EQ(Module().CreateSelectionSet("A"), 1);
  StartJournal();
  // The result is the number of the set, here the second.
  EXPECT_EQ(Module().CreateSelectionSet("B"), 2);
  EXPECT_EQ(Journal(), Entry("SelectionSet", -1, "<SSN>B</SSN>"));
  EXPECT_EQ(Module().CreateSelectionSet("A"), -8101);
  EXPECT_EQ(part->GetSelectionSetCount(), 2);
  EXPECT_TRUE(part->content.selectionSets);
}

TEST_F(NamesTest, DatumElementsAreFoundByTheirLabel) {
  part_.datumLabels = {{"A", 1}, {"B", 2}};
  EXPECT_EQ(Module().GetDatumElementID("B"), 2);
  // Labels are compared with regard to case.
  EXPECT_EQ(Module().GetDatumElementID("b"), -5100);
  EXPECT_EQ(Module().GetDatumElementID(nullptr), -5100);
}

// A part whose texts are null, but for an empty one.
std::string PartWithEmptyText(std::string_view emptyPlace, Release release, const std::string& path) {
  // Gives an empty text at the chosen place and null at all others. A place that no call below
  // names, such as "none", leaves every text null.
  const auto textOf = [&](std::string_view place) { return CopyText(place == emptyPlace ? "" : nullptr); };
  // The caller compares whole files, so two runs with the same input have to give the same bytes.
  const FixedIdentity fixed;
  const RunningSession session;
  KvWPartOpt options = PartOptions(path, release);
  options.bodyProperties->bodyType = 2;
  options.bodyProperties->name = textOf("first body");
  CKvWCATPart* part = nullptr;
  EXPECT_EQ(session.Module().CreateV5CATPart(&options, part), 0);

  KvWBodyProp set;
  set.bodyType = 0;
  set.name = textOf("set");
  part->CreateBody(&set, 0);
  KvWPartNamedView view;
  view.camera = kPlainCamera;
  view.name = textOf("view");
  part->CreateNamedView(&view);

  auto note = Placed<KvWDrwFlagNote>();
  note.textProperties.fontName = textOf("font");
  note.hiddenText = textOf("hidden text of a flag note");
  note.links[0] = textOf("hyperlink");
  // The link is counted whether its text is empty or null, so the count cannot cause a difference.
  note.linkCount = 1;
  part->SetAnnotationFlagNote(&note);
  auto attribute = Placed<KvWDrwNoteObjectAttribute>();
  attribute.hiddenText = textOf("hidden text of an attribute");
  attribute.featureName = textOf("feature");
  part->SetAnnotationNoteObjectAttribute(&attribute);
  auto target = Placed<KvWDrwDatumTarget>();
  target.label = textOf("label");
  target.nonSemantic.upperText = textOf("upper text");
  part->SetAnnotationDatumTarget(&target);
  KvWCapture capture;
  capture.hiddenText = textOf("hidden text of a capture");
  part->CreateCapture(&capture);

  // The part has to be closed before its file is read.
  EXPECT_EQ(session.Module().CloseV5CATPart(part), 1);
  return ReadWholeFile(path);
}

TEST(Names, AnEmptyTextCountsAsNone) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  for (const Release release : {kR16, kR20}) {
    // All files are written to the same path, so the path cannot make them differ.
    const std::string without = PartWithEmptyText("none", release, path);
    // Each string has to be spelled as in PartWithEmptyText; otherwise no text is empty and the
    // comparison passes without testing anything.
    for (const char* place :
         {"first body", "set", "view", "font", "hidden text of a flag note", "hyperlink",
          "hidden text of an attribute", "feature", "label", "upper text", "hidden text of a capture"}) {
      // EXPECT_EQ would print both files in full on a failure; this form prints the place and the
      // release.
      EXPECT_TRUE(PartWithEmptyText(place, release, path) == without) << place << " in " << release;
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
