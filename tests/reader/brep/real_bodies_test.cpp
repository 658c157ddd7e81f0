// The bodies of real parts and of those that the library writes. That loops close and the uses of edges
// cancel is the survey's to find.
#include <gmock/gmock.h>

#include <cmath>
#include <map>
#include <set>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

// With {} as the second point this is the length of a vector, as the test of the axis systems uses
// it.
double Apart(const Coordinates& a, const Coordinates& b) {
  return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

// A natural parameter on the first curve of a link, carried to another curve below it.
std::optional<double> ThroughLinks(std::int32_t link, double natural, std::int32_t curve,
                                   const V5ContainerStruct& table) {
  if (link == curve) return natural;
  const auto* data = GetEntityData<CurveLinkData>(link, table);
  const auto children = GetEntityChildren(link, table);
  // Child 0 shares the parameter of the link and each later child k is reached through piece k -
  // 1. There is one piece fewer than children, so the bound on k keeps the index inside pieces. A
  // link without decoded data ends the search.
  for (std::size_t k = 0; data != nullptr && k < children.size() && k <= data->pieces.size(); ++k) {
    const auto mapped = k == 0 ? natural : data->pieces[k - 1].Map(natural);
    // Goes down depth first and takes the first path that reaches the curve; a piece that cannot
    // map the parameter is passed over.
    if (const auto found = mapped ? ThroughLinks(children[k], *mapped, curve, table) : std::nullopt)
      return found;
  }
  return std::nullopt;
}

// Finds the parameter of a segment's end without the geometric search: the vertex gives a
// parameter on its own curve, the links carry it over to the segment's curve, and that curve turns
// it back from the natural form. Empty where no link leads there.
std::optional<double> LinkedEnd(const CKvCurveSegment& segment, const CKvCurve& curve, EdgeChild which) {
  const V5ContainerStruct& table = segment.Table();
  const std::int32_t point = GetEntityChildId(segment.GetId(), which, table);
  const CKvPointOnCurve vertex(point, &segment);
  const double natural = vertex.CreateCurve()->ToNaturalParameter(vertex.GetParameter());
  const auto linked = ThroughLinks(GetRecordFirstChild(point, table), natural, curve.GetId(), table);
  return linked ? std::optional(curve.FromNaturalParameter(*linked)) : std::nullopt;
}

class SolidCheck {
public:
  // The cast to a reference throws for a member that is not a solid, so the caller must pass solid
  // groups only.
  void Check(const CKvGroup& group) {
    for (const auto& member : group.GetMembers()) {
      for (const auto& volume : dynamic_cast<const CKvSolid&>(*member).GetBodies()) {
        for (const auto& skin : volume->GetSkins()) {
          for (const auto& face : skin->GetFaces()) {
            // A face that is met again is checked just once.
            if (faces.insert(face->GetId()).second) Check(*face, group.GetPoints());
          }
        }
      }
    }
  }

  // Holds ids that count within one document, so it must be cleared before the next. The counts
  // run on over the documents.
  std::set<std::int32_t> faces;
  std::map<std::string, int> counts;

private:
  void Check(const CKvFace& face, std::span<const std::array<float, 6>> box) {
    ++counts["faces"];
    counts["faces without a box"] += !face.HasBoundedDomain();
    for (const auto& loop : face.GetLoops()) {
      for (const auto& segment : loop->GetSegments()) {
        const V5ContainerStruct& table = face.Table();
        // The curve of a segment and the face must lie on the same surface, which is the first
        // child of both.
        ASSERT_EQ(GetRecordFirstChild(segment->GetCurveId(), table),
                  GetRecordFirstChild(face.GetId(), table));
        Check(*segment, *loop->GetSegmentEndData(segment->GetIndex()), box);
      }
    }
  }

  void Check(const CKvCurveSegment& segment, const SegmentEndStruct& ends,
             std::span<const std::array<float, 6>> box) {
    const auto curve = segment.CreateCurve();
    const auto start = LinkedEnd(segment, *curve, kStartPoint);
    const auto end = LinkedEnd(segment, *curve, kEndPoint);
    ++counts["segments"];
    // On a closed surface the search may end in another period.
    double from = ends.start.parameter;
    double to = ends.end.parameter;
    // Counted before the adjustment, which may change both parameters; afterwards their order must
    // agree with the direction of the segment.
    counts["in another period"] += segment.IsReversed() != (from > to);
    EXPECT_EQ(segment.AdjustParameters(from, to), 1);
    EXPECT_EQ(segment.IsReversed(), from > to) << segment.GetTag();
    // The links can confirm the direction only if both ends were found through them.
    if (start && end) {
      ++counts["linked"];
      EXPECT_EQ(segment.IsReversed(), *start > *end) << segment.GetTag();
    }
    for (const auto& [found, linked] : {std::pair(ends.start, start), std::pair(ends.end, end)}) {
      ++counts["status " + std::to_string(found.status)];
      ASSERT_NE(found.status, SegmentEnd::kUnknown) << segment.GetTag();
      const Coordinates point = curve->PointAt(found.parameter).value();
      Coordinates vertex{};
      NewPoint(GetRecordFirstGrandchild(found.vertex, segment.Table()), nullptr, &segment)
          ->GetCoordinates(vertex);
      // Counted rather than asserted, because the test allows a small share of such ends in real
      // parts.
      counts["off their vertex"] += Apart(point, vertex) > 0.001;
      counts["off the linked end"] += linked && Apart(point, curve->PointAt(*linked).value()) > 0.01;
      const Coordinates middle = curve->PointAt((ends.start.parameter + ends.end.parameter) / 2).value();
      // The box holds a lower and an upper bound for x, y and z in turn, so axis k uses the values
      // 2k and 2k + 1, with a margin of 0.01. Without a box there is nothing to compare.
      for (std::size_t k = 0; k < 3 && !box.empty(); ++k) {
        const auto isOutside = [&](double x) {
          return x < box[0][2 * k] - 0.01 || x > box[0][2 * k + 1] + 0.01;
        };
        counts["outside the box"] += isOutside(point[k]) || isOutside(middle[k]);
      }
    }
  }
};

TEST(RealBodies, DecodeWholeAndEndWhereTheirLinksDo) {
  NORVLUMO_NEED_SAMPLES();
  SolidCheck check;
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    WholeDocument document(path);
    const V5ContainerStruct& table = document.GetRecord();
    if (table.entities.empty()) continue;
    EXPECT_THAT(table.modelExtent, ::testing::AnyOf(1e6, 1e7));
    for (const EntityRecord& entity : table.entities) {
      // An entity that counts as decoded must have its data.
      ASSERT_FALSE(entity.decoded && entity.data == nullptr) << entity.type;
    }
    check.faces.clear();
    for (const std::int32_t body : table.bodies) {
      const auto group = NewGroup(body, document);
      if (group && group->GetType() == entity_type::kSolidGroup) check.Check(*group);
    }
  }
  std::map<std::string, int>& counts = check.counts;
  for (const auto& [what, count] : counts) std::cout << count << ' ' << what << '\n';
  // The limits are shares in whole numbers: of 2000 segments more than 1800 must be linked, at
  // most 40 ends may miss their vertex and at most 2 the linked end.
  EXPECT_GT(counts["linked"], counts["segments"] * 9 / 10);
  EXPECT_LE(counts["off their vertex"], counts["segments"] / 50);
  EXPECT_LE(counts["off the linked end"], counts["segments"] / 1000);
  EXPECT_EQ(counts["outside the box"], 0);
  EXPECT_EQ(counts["faces without a box"], 0);
}

TEST(RealBodies, AreWalkedToTheirEnd) {
  NORVLUMO_NEED_SAMPLES();
  const auto paths = Samples(".CATPart");
  // Takes one sample in four.
  for (std::size_t i = 0; i < paths.size(); i += 4) {
    WholeDocument document(paths[i]);
    for (const std::int32_t body : document.GetRecord().bodies) {
      const auto group = NewGroup(body, document);
      // A body for which no group is made passes as well.
      EXPECT_TRUE(!group || group->Traverse() == 1) << paths[i] << ", body " << body;
    }
  }
}

TEST(RealBodies, TheCellsOfSketchesNameTheirElements) {
  NORVLUMO_NEED_SAMPLES();
  // A copy of the shared defaults, which the next call changes; it is put back after the loop so
  // that later tests load as before.
  const LoadOptionsStruct options = DefaultLoadOptions();
  EnableDefaultLoadFeatures();
  int edges = 0, named = 0, points = 0, namedPoints = 0;
  const auto paths = Samples(".CATPart");
  for (std::size_t i = 0; i < paths.size(); i += 8) {
    CKvPart* part = OpenPartDocument(paths[i].c_str(), nullptr, ::DocumentKind::kProbe);
    // A part that did not open is null and gives no bodies to look at.
    for (std::int32_t body = 0; part && body < part->GetBodyGroupCount(); ++body) {
      const auto* group = dynamic_cast<const CKvGroup*>(part->GetBodyGroup(body));
      if (group == nullptr || !group->IsBody()) continue;
      for (const auto& member : group->GetMembers()) {
        if (const auto* point = dynamic_cast<const CKvPointOnSurface*>(member.get())) {
          ++points;
          namedPoints += point->FindReportFeatureId() != 0 && point->GetFeatureName();
        }
        const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member.get());
        if (wire == nullptr) continue;
        for (const auto& segment : wire->GetSegments()) {
          ++edges;
          named += segment->GetReportFeatureId() != 0 && segment->GetName();
        }
      }
    }
    // The groups are plain pointers obtained from the part, so the release has to wait until the
    // loop is done with them.
    CKvObject* opened = part;
    ReleaseReaderObject(&opened);
  }
  DefaultLoadOptions() = options;
  std::cout << named << " of " << edges << " edges and " << namedPoints << " of " << points
            << " points name an element\n";
  EXPECT_GT(namedPoints, points / 2);
  EXPECT_GT(named, edges / 2);
}

TEST(RealBodies, AxisSystemsHaveUnitDirections) {
  NORVLUMO_NEED_SAMPLES();
  int axes = 0;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    for (std::int32_t i = 0; i < GetAxisCount(document); ++i, ++axes) {
      for (const auto get : {&CKvAxis::GetXDirection, &CKvAxis::GetYDirection, &CKvAxis::GetZDirection}) {
        Coordinates direction{};
        (*NewAxis(i, document).*get)(direction);
        ASSERT_NEAR(Apart(direction, {}), 1, 1e-9) << path;
      }
    }
  }
  std::cout << axes << " axis systems\n";
  // Without this the test would pass on samples that have no axis system at all.
  EXPECT_GT(axes, 0);
}

class WrittenBodies : public ::testing::TestWithParam<int> {};
// The upper end is not included, so the releases run from 0 to 22.
INSTANTIATE_TEST_SUITE_P(Releases, WrittenBodies, ::testing::Range(0, 23));

TEST_P(WrittenBodies, ComeBackAsWritten) {
  const ScratchDirectory directory;
  const std::string path = directory.File("bodies.CATPart");
  {
    // The session ends with this block, so the file is closed and the writer gone before the
    // reader opens it.
    const RunningSession session;
    KvWBodyProp set;
    set.bodyType = 0;
    // The release is chosen here, before the file is created; the entities must then come between
    // creating and closing it.
    ASSERT_GE(session.Module().InitializeCATPart(&set, KvWV5Rx(GetParam()), false), 0);
    const int id = session.Module().CreateV5File(path.c_str(), false);
    ASSERT_GE(CKvWPoint3D().CreateEntity({1, 2, -3}, "Corner"), 0);
    ASSERT_GE(CKvWLine3D().CreateEntity({0, 0, 1}, {3, 4, 1}, "Edge"), 0);
    ASSERT_GE(session.Module().CloseV5File(id), 0);
  }
  WholeDocument document(path);
  ASSERT_TRUE(document.IsWhole()) << document.GetFailure();
  EXPECT_THAT(document.GetRecord().modelExtent, ::testing::AnyOf(1e6, 1e7));
  std::vector<Coordinates> points;
  std::vector<std::pair<Coordinates, Coordinates>> planes;
  for (const std::int32_t body : document.GetRecord().bodies) {
    const auto group = NewGroup(body, document);
    ASSERT_NE(group, nullptr);
    const auto member = group->GetMember(0);
    if (const auto* point = dynamic_cast<const CKvPointEntity*>(member.get())) {
      // emplace_back returns the new element, which the call then fills in place.
      EXPECT_EQ(point->GetCoordinates(points.emplace_back()), 1);
    } else if (const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member.get())) {
      EXPECT_EQ(wire->GetSegment(0)->GetStartPoint(points.emplace_back()), 1);
      EXPECT_EQ(wire->GetSegment(0)->GetEndPoint(points.emplace_back()), 1);
    } else {
      // What is neither point nor wire must be a skin; for anything else the cast throws and the
      // test fails.
      const auto face = dynamic_cast<const CKvSkin&>(*member).GetFace(0);
      const auto plane = face->CreateSurface();
      // A plane through the origin gives its two unit directions at (1, 0) and (0, 1).
      planes.emplace_back(plane->PointAt(1, 0).value(), plane->PointAt(0, 1).value());
    }
  }
  constexpr Coordinates x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
  // The test creates no planes itself: these three, xy, yz and zx, come with the new part.
  EXPECT_THAT(planes, ElementsAre(std::pair(x, y), std::pair(y, z), std::pair(z, x)));
  // The corner first, then the start and the end of the line, so the bodies must come back in the
  // order of writing.
  const Coordinates written[] = {{1, 2, -3}, {0, 0, 1}, {3, 4, 1}};
  ASSERT_EQ(points.size(), 3u);
  for (std::size_t i = 0; i < 3; ++i) EXPECT_LT(Apart(points[i], written[i]), 1e-12) << i;
}

}  // namespace
}  // namespace norvlumo::testing
