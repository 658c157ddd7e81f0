// What journal and session log tell of annotations.
#include "tests/module/module_fixture.h"
#include "tests/support/made_annotations.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

using AnnotationTraces = ModuleTest;

// The note is set on the module, a point and a face, and once refused. The last three calls reach
// the log, but only the accepted ones reach the journal.
TEST_F(AnnotationTraces, AcceptedCallsAreJournalledUnderTheirElement) {
  KvWBodyProp body;
  body.bodyType = 0;
  Module().InitializeCATPart(&body, KvWV5Rx(20), false);
  const int id = Module().CreateV5File(folder_.File("a.CATPart").c_str(), false);
  CKvWPoint3D point;
  const int pointId = point.CreateEntity({}, nullptr);
  const ShapeHost host;
  const int loop = host.Loop(host.Boundaries(Box())[0]);
  CKvWFace face;
  const int faceId = face.CreateEntity(1, &loop, true);

  KvWDrwFlagNote note = MakeFlagNote(), refused = note;
  // One more than a colour component can be.
  refused.textProperties.textColor.r = 256;
  StartJournal();
  // The result is dropped on purpose: the comparison below expects only what is logged from here
  // on.
  Log();
  EXPECT_EQ(Module().SetAnnotation(&note), 0);
  EXPECT_EQ(point.SetAnnotation(&note), 2);
  EXPECT_EQ(face.SetAnnotation(&note), 3);
  EXPECT_EQ(face.SetAnnotation(&refused), -5080);
  // The texts are compared exactly, including the capital L for the point. For the accepted call
  // on the face the log has 0, although the call itself returned 3.
  EXPECT_EQ(Log(),
            "CKvWPoint3D::SetAnnotation - FLagNote\nReturn: 2\n"
            "CKvWFace::SetAnnotation - FlagNote\nReturn: 0\n"
            "CKvWFace::SetAnnotation - FlagNote\nReturn: -5080\n");

  const std::string journal = Journal();
  std::vector<int> elements;
  constexpr std::string_view kId = "<EID>";
  for (auto at = journal.find(kId); at != std::string::npos; at = journal.find(kId, at + 1)) {
    // std::stoi stops at the first character after the digits, so the rest of the journal does no
    // harm.
    elements.push_back(std::stoi(journal.substr(at + kId.size())));
  }
  // The module's annotation is under 0. The refused call would have added faceId a second time.
  EXPECT_EQ(elements, (std::vector{0, pointId, faceId}));
  EXPECT_EQ(Module().CloseV5File(id), 1);
}

}  // namespace
}  // namespace norvlumo::testing
