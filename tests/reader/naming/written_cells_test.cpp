// Faces and edges that a host has published, selected and coloured, found again by their names.
#include <gmock/gmock.h>

#include "norvlumo/reader.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

// A box, of which the top and the edge along the x axis are marked.
void WriteMarkedBox(const std::string& path, int release, bool isSolid) {
  const RunningSession session;
  KvWBodyProp mainBody;
  mainBody.bodyType = 2;
  session.Module().InitializeCATPart(&mainBody, KvWV5Rx(release), false);
  const int document = session.Module().CreateV5File(path.c_str(), false);
  const int set = session.Module().CreateSelectionSet("Marks");
  const auto mark = [&](auto& cell, const char* name) {
    EXPECT_EQ(cell.SetPublication(name), 0);
    EXPECT_EQ(cell.AddToSelectionSet(set), 0);
  };
  const CellHooks hooks{.onFace =
                            [&](CKvWFace& face, int position) {
                              if (position != 1) return;
                              mark(face, "Top");
                              face.SetColor({1, 2, 3});
                            },
                        .onEdge =
                            [&](CKvWEdgeCurve& edge, int from, int to) {
                              if (from == 0 && to == 1) mark(edge, "Rim");
                            }};
  const ShapeHost host;
  const std::vector<int> faces = host.Faces(Box(), hooks);
  EXPECT_GT(isSolid ? host.Solid(host.Shell(faces)) : host.Sheet(host.Shell(faces, false)), 0);
  EXPECT_GE(session.Module().CloseV5File(document), 0);
}

Coordinates MiddleOf(const CKvCurveSegment& edge) {
  Coordinates start{}, end{};
  edge.GetStartPoint(start);
  edge.GetEndPoint(end);
  return {std::round(start[0] + end[0]) / 2, std::round(start[1] + end[1]) / 2,
          std::round(start[2] + end[2]) / 2};
}

// "top" for that face, in its colour and with an identifier; "rim" for the edge.
std::string Describe(CKvEntity* cell) {
  if (const auto* face = dynamic_cast<CKvFace*>(cell)) {
    const auto loop = face->GetLoop(0);
    if (MiddleOf(*loop->GetSegment(0))[2] != 10 || MiddleOf(*loop->GetSegment(1))[2] != 10)
      return "another face";
    KvRgb color;
    bool isSet = false;
    KvColorSource source{};
    face->GetVisuColor(color, isSet, source);
    CKvPersistentID* identifier = nullptr;
    face->GetPersistentID(identifier);
    const bool isSound = std::unique_ptr<CKvPersistentID>(identifier) && color == KvRgb{1, 2, 3} &&
                         source == KvColorSource::kColouringFeature;
    return isSound ? "top" : "top without its colour or identifier";
  }
  const auto* edge = dynamic_cast<CKvCurveSegment*>(cell);
  return edge != nullptr && MiddleOf(*edge) == Coordinates{5, 0, 0} ? "rim" : "another";
}

TEST(WrittenCells, AreFoundByTheirNamesInEveryRelease) {
  const ScratchDirectory folder;
  const std::string path = folder.File("box.CATPart");
  for (int release = 0; release <= 22; ++release) {
    for (const bool isSolid : {true, false}) {
      SCOPED_TRACE(std::to_string(release) + (isSolid ? " solid" : " sheet"));
      WriteMarkedBox(path, release, isSolid);
      const auto part = CKvPartInside::Open(path, {}, DocumentKind::kPart,
                                            {.loadSelectionSets = 1, .loadCgr = 1, .loadFeatures = 1});
      std::vector<std::string> found;
      std::int32_t count = 0, tag = 0;
      CKvEntity* cell = nullptr;

      std::unique_ptr<CKvPublicationManager> publications;
      std::unique_ptr<CKvPublication> publication;
      ASSERT_TRUE(part->GetPublicationManager(publications));
      for (int i = 0; publications->GetPublication(i, publication) == CKV_DONE; ++i) {
        publication->GetElementCount(count);
        for (int k = 0; publication->GetElement(k, cell) == CKV_DONE; ++k) found.push_back(Describe(cell));
      }
      EXPECT_THAT(std::exchange(found, {}), ::testing::UnorderedElementsAre("top", "rim"));

      std::unique_ptr<CKvSelectionSetFactory> sets;
      std::unique_ptr<CKvSelectionSet> set;
      std::unique_ptr<CKvSelectionSetElement> element;
      ASSERT_TRUE(part->GetSelectionSetFactory(sets));
      ASSERT_EQ(sets->GetSelectionSet(0, set), CKV_DONE);
      for (int i = 0; set->GetElement(i, element) == CKV_DONE; ++i) {
        element->GetCount(count);
        for (int k = 0; k < count; ++k) found.push_back((element->GetItem(k, tag, cell), Describe(cell)));
      }
      EXPECT_THAT(found, ::testing::UnorderedElementsAre("top", "rim"));
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
