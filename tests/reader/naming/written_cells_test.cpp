// Faces and edges that a host has published, selected and coloured, found again by their names.
#include <gmock/gmock.h>

#include "norvlumo/reader.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

// Where the marked edge lies: between two faces, or at the border of a sheet.
enum class Shape { kSolid, kClosedSheet, kOpenSheet, kOneFace };

std::vector<std::vector<int>> FacesOf(Shape shape, std::vector<std::vector<int>> ofBox) {
  // The top stays at position 1 when the face behind it is taken out. Left alone, it moves to 0,
  // which the face hook allows for.
  if (shape == Shape::kOpenSheet) ofBox.erase(ofBox.begin() + 2);
  if (shape == Shape::kOneFace) return {ofBox[1]};
  return ofBox;
}

// A box, or what is left of it, of which the top and one of its edges are marked.
void WriteMarkedBox(const std::string& path, int release, Shape shape) {
  // Declared before all that works with it, and so destroyed last.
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
  // Passed to host.Faces, so the marks and the colour are set before the faces are joined to a
  // shell.
  const CellHooks hooks{.onFace =
                            [&](CKvWFace& face, int position) {
                              if (position != (shape == Shape::kOneFace ? 0 : 1)) return;
                              mark(face, "Top");
                              face.SetColor({1, 2, 3});
                            },
                        .onEdge =
                            [&](CKvWEdgeCurve& edge, int from, int to) {
                              if (from == 4 && to == 5) mark(edge, "Rim");
                            }};
  const ShapeHost host;
  Polyhedron box = Box();
  box.faces = FacesOf(shape, std::move(box.faces));
  const std::vector<int> faces = host.Faces(box, hooks);
  // Only the solid gets its shell without the false. The closed sheet has the same six-sided set
  // of faces, but is made as a sheet like the open ones.
  EXPECT_GT(shape == Shape::kSolid ? host.Solid(host.Shell(faces)) : host.Sheet(host.Shell(faces, false)), 0);
  EXPECT_GE(session.Module().CloseV5File(document), 0);
}

// Rounds the sums of the ends to whole numbers before halving them, so that small errors in the
// stored geometry vanish and results can be compared exactly. Ends of 0 and 9.9999999 give 5.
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
    // A side of the box has a single edge at height 10, while the top has all of its edges there,
    // so two edges of the first loop are enough to tell them apart.
    if (MiddleOf(*loop->GetSegment(0))[2] != 10 || MiddleOf(*loop->GetSegment(1))[2] != 10)
      return "another face";
    KvRgb color;
    bool isSet = false;
    KvColorSource source{};
    face->GetVisuColor(color, isSet, source);
    std::unique_ptr<CKvPersistentID> identifier;
    face->GetPersistentID(identifier);
    const bool isSound = identifier && color == KvRgb{1, 2, 3} && source == KvColorSource::kColouringFeature;
    return isSound ? "top" : "top without its colour or identifier";
  }
  // A null cell fails both casts and ends up as "another", so an element that was not found shows
  // in the comparison and is never dereferenced.
  const auto* edge = dynamic_cast<CKvCurveSegment*>(cell);
  return edge != nullptr && MiddleOf(*edge) == Coordinates{5, 0, 10} ? "rim" : "another";
}

TEST(WrittenCells, AreFoundByTheirNamesInEveryRelease) {
  const ScratchDirectory folder;
  const std::string path = folder.File("box.CATPart");
  for (int release = 0; release <= 22; ++release) {
    for (const Shape shape : {Shape::kSolid, Shape::kClosedSheet, Shape::kOpenSheet, Shape::kOneFace}) {
      SCOPED_TRACE(std::to_string(release) + " shape " + std::to_string(static_cast<int>(shape)));
      WriteMarkedBox(path, release, shape);
      // The same path is written again for the next shape; this reader lives only until the end of
      // its round.
      const auto part = CKvPartInside::Open(path, {}, DocumentKind::kPart,
                                            {.loadSelectionSets = 1, .loadCgr = 1, .loadFeatures = 1});
      std::vector<std::string> found;
      std::int32_t count = 0, tag = 0;
      CKvEntity* cell = nullptr;

      std::unique_ptr<CKvPublicationManager> publications;
      std::unique_ptr<CKvPublication> publication;
      ASSERT_TRUE(part->GetPublicationManager(publications));
      // Runs until an index is refused, as does the loop over the elements, so neither needs a
      // count.
      for (int i = 0; publications->GetPublication(i, publication) == CKV_DONE; ++i) {
        publication->GetElementCount(count);
        for (int k = 0; publication->GetElement(k, cell) == CKV_DONE; ++k) found.push_back(Describe(cell));
      }
      // Empties the list while comparing it, so that the selection sets below start from nothing.
      // The order of the two does not matter.
      EXPECT_THAT(std::exchange(found, {}), ::testing::UnorderedElementsAre("top", "rim"));

      std::unique_ptr<CKvSelectionSetFactory> sets;
      std::unique_ptr<CKvSelectionSet> set;
      std::unique_ptr<CKvSelectionSetElement> element;
      ASSERT_TRUE(part->GetSelectionSetFactory(sets));
      ASSERT_EQ(sets->GetSelectionSet(0, set), CKV_DONE);
      for (int i = 0; set->GetElement(i, element) == CKV_DONE; ++i) {
        element->GetCount(count);
        // The comma makes GetItem fill cell before Describe reads it.
        for (int k = 0; k < count; ++k) found.push_back((element->GetItem(k, tag, cell), Describe(cell)));
      }
      EXPECT_THAT(found, ::testing::UnorderedElementsAre("top", "rim"));
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
