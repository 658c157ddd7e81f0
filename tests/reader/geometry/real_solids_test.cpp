// Real solids hold together only if every formula is right: segments end at their vertices, the two faces of
// an edge meet, and an export of the same solid has the same vertices and faces.
#include <map>
#include <set>

#include "norvlumo/reader.h"
#include "tests/reader/geometry/step_solid.h"
#include "tests/support/samples.h"
#include "tests/support/step_twins.h"

namespace norvlumo::testing {
namespace {

using numerics::ToVec3;

// Stands in for a distance that cannot be measured. It lies beyond all of kLimits, so a missing
// point counts as a miss instead of dropping out of the tally.
constexpr double kNowhere = 1e9;

template <typename Visit>
void ForEachFace(const CKvGroup& group, Visit visit) {
  for (const auto& member : group.GetMembers()) {
    // Members of other kinds, such as wires, give null here and are passed over.
    const auto* solid = dynamic_cast<const CKvSolid*>(member.get());
    if (!solid) continue;
    for (const auto& volume : solid->GetBodies()) {
      for (const auto& skin : volume->GetSkins()) {
        for (const auto& face : skin->GetFaces()) visit(*face);
      }
    }
  }
}

template <typename Visit>
void ForEachSegment(const CKvFace& face, Visit visit) {
  for (const auto& loop : face.GetLoops()) {
    for (const auto& segment : loop->GetSegments()) visit(*segment);
  }
}

// By the pair of curve type and surface type.
class Distances {
public:
  void Add(const CKvFace& face, const CKvCurveSegment& segment, double distance, const std::string& path) {
    // Each distance goes into the total and into the tally of its own pair, which the map creates
    // with zero counts on first use.
    for (Tally* tally : {&all_, &pairs_[{segment.GetType(), face.GetType()}]}) {
      ++tally->count;
      // The counts are cumulative: a distance of 0.0005 is counted under 0.001 and under 0.1, but
      // not under 1e-6.
      for (std::size_t i = 0; i < std::size(kLimits); ++i) tally->within[i] += distance <= kLimits[i];
      if (distance > tally->worst.first) tally->worst = {distance, path};
    }
  }

  void Judge() const {
    constexpr int kCommon = 200;
    Print("all", all_);
    // Without this an empty run would pass, as 0 >= 0 holds below.
    EXPECT_GT(all_.count, 0);
    EXPECT_GE(all_.within[1], 0.99 * all_.count);
    for (const auto& [types, tally] : pairs_) {
      const std::string name = std::to_string(types.first) + " on " + std::to_string(types.second);
      if (tally.worst.first > kLimits[2]) Print(name, tally);
      // A pair needs 200 distances before its share is judged: among 50, a single miss is already
      // 2 percent. With 500, five may exceed 0.1. Rarer pairs still show up in the printout when
      // their worst is beyond that limit.
      EXPECT_TRUE(tally.count < kCommon || tally.within[2] >= 0.99 * tally.count) << name;
    }
  }

private:
  static constexpr double kLimits[] = {1e-6, 0.001, 0.1};
  struct Tally {
    int count = 0;
    int within[3] = {};
    std::pair<double, std::string> worst;
  };

  static void Print(const std::string& name, const Tally& tally) {
    std::printf("%s: %d; within 1e-6 %d, 0.001 %d, 0.1 %d; worst %g in %s\n", name.c_str(), tally.count,
                tally.within[0], tally.within[1], tally.within[2], tally.worst.first,
                tally.worst.second.c_str());
  }

  Tally all_;
  std::map<std::pair<int, int>, Tally> pairs_;
};

// Every face of every solid once, however many steps of the history share it.
template <typename Measure>
void JudgeSegments(Measure measure) {
  Distances distances;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    // Started anew for each document, since ids count from the start in each. It is also handed to
    // measure, which may add ids of its own to skip repeats.
    std::set<std::int32_t> seen;
    for (const std::int32_t body : document.GetRecord().bodies) {
      const auto group = NewGroup(body, document);
      if (!group) continue;
      ForEachFace(*group, [&](const CKvFace& face) {
        if (!seen.insert(face.GetId()).second) return;
        ForEachSegment(face, [&](const CKvCurveSegment& segment) {
          // measure decides how many distances a segment yields: none, one or two. Whatever it
          // adds is filed under the types of this segment and this face.
          measure(segment, seen, [&](double distance) { distances.Add(face, segment, distance, path); });
        });
      });
    }
  }
  distances.Judge();
}

double DistanceAt(const CKvCurve& curve, double t, const Coordinates& point) {
  // A missing parameter is not evaluated at all; both it and a failed evaluation end as kNowhere.
  const auto found = t == kMissingReal ? std::nullopt : curve.PointAt(t);
  return found ? PointDistance(ToVec3(*found), ToVec3(point)) : kNowhere;
}

TEST(RealSolids, SegmentsEndAtTheirVertices) {
  NORVLUMO_NEED_SAMPLES();
  JudgeSegments([](const CKvCurveSegment& segment, auto&, auto add) {
    const auto curve = segment.CreateCurve();
    Coordinates vertex;
    // Any answer but 1 means there is no usable vertex, and counts as a miss. Every segment thus
    // adds exactly two distances.
    add(segment.GetStartPoint(vertex) == 1 ? DistanceAt(*curve, segment.GetStartParameter(), vertex)
                                           : kNowhere);
    add(segment.GetEndPoint(vertex) == 1 ? DistanceAt(*curve, segment.GetEndParameter(), vertex) : kNowhere);
  });
}

TEST(RealSolids, TheCurvesOfAnEdgeMeetInItsMiddle) {
  NORVLUMO_NEED_SAMPLES();
  JudgeSegments([](const CKvCurveSegment& segment, std::set<std::int32_t>& seen, auto add) {
    Coordinates middle;
    // The order of the conditions matters. A segment with its own curve returns before its id is
    // stored, so the same edge can still be measured from its other face. After that, the first
    // segment to get here stands for the edge.
    if (segment.UsesOwnCurve() || !seen.insert(segment.GetId()).second || segment.GetMidPoint(middle) != 1)
      return;
    const auto curve = segment.CreateCurve();
    double t = kMissingReal;
    // The result is not checked: if the projection writes nothing, t keeps kMissingReal and
    // DistanceAt turns it into kNowhere.
    curve->ProjectPointInRange(middle.data(), segment.GetStartParameter(), segment.GetEndParameter(), t,
                               1e-6);
    add(DistanceAt(*curve, t, middle));
  });
}

TEST(RealWires, LinesKnowWhatMadeThem) {
  NORVLUMO_NEED_SAMPLES();
  std::map<CKvLine::Kind, int> kinds;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    for (const std::int32_t body : document.GetRecord().bodies) {
      const auto group = NewGroup(body, document);
      // Each step of this chain passes null on, so a body that is no wire, or a wire whose first
      // curve is no line, adds nothing. Only the first segment of the first member is looked at.
      const auto member = group ? group->GetMember(0) : nullptr;
      const auto* wire = dynamic_cast<const CKvCompositeCurve*>(member.get());
      const auto segment = wire ? wire->GetSegment(0) : nullptr;
      const auto curve = segment ? segment->CreateCurve() : nullptr;
      if (const auto* line = dynamic_cast<const CKvLine*>(curve.get())) ++kinds[line->GetLineKind()];
    }
  }
  for (const auto& [kind, count] : kinds) std::printf("kind %d: %d lines\n", static_cast<int>(kind), count);
  // Indexing the map adds a zero for a kind not met, so an absent kind fails the expectation
  // instead of throwing.
  EXPECT_GT(kinds[CKvLine::Kind::kOrdinary], 0);
  EXPECT_GT(kinds[CKvLine::Kind::kAxisLine] + kinds[CKvLine::Kind::kExplicitAxis], 0);
}

// The entity of an export for the surface that carries a face; empty where that is not one alone.
std::string StepNameOf(std::unique_ptr<CKvSurface> surface) {
  static const std::map<std::int32_t, std::string> kNames{{record_type::kPlane, "PLANE"},
                                                          {record_type::kCylinder, "CYLINDRICAL_SURFACE"},
                                                          {record_type::kCone, "CONICAL_SURFACE"},
                                                          {record_type::kSphere, "SPHERICAL_SURFACE"},
                                                          {record_type::kTorus, "TOROIDAL_SURFACE"}};
  while (const auto* carried = dynamic_cast<const CKvDummySurface*>(surface.get())) {
    // An image surface is a surface of its own, so the walk down to the support ends there.
    if (dynamic_cast<const CKvImageSurface*>(carried)) break;
    // The support is fetched before the assignment frees the surface that carried points into;
    // carried must not be used after this.
    surface = carried->GetSupportSurface();
  }
  const auto found = kNames.find(surface->GetType());
  return found == kNames.end() ? "" : found->second;
}

void ExpectSameSolid(const CKvGroup& group, const StepSolid& twin) {
  // Sets and maps by id, because an edge or vertex is met again from each face around it but must
  // count once.
  std::set<std::int32_t> edges;
  // A vertex has a point on each of its edges, and the export takes one of them: the least gap counts.
  std::map<std::int32_t, double> vertices;
  std::size_t faces = 0;
  ForEachFace(group, [&](const CKvFace& face) {
    ++faces;
    UvBox box;
    EXPECT_TRUE(face.CreateSurface()->GetOwnerUVBox(box));
    std::set<std::size_t> corners;
    const auto addCorner = [&](std::int32_t vertex, const Coordinates& point) {
      const std::size_t nearest = twin.NearestVertex(ToVec3(point));
      // Only the first meeting of a vertex stores kNowhere; later ones keep the gap found so far,
      // which the next line can only lower.
      double& gap = vertices.try_emplace(vertex, kNowhere).first->second;
      gap = std::min(gap, PointDistance(twin.vertices[nearest], ToVec3(point)));
      // Corners are kept as indices into the twin's vertices, which makes them comparable with the
      // keys of its faces. Being a set, it takes the shared end of two neighbouring segments once.
      corners.insert(nearest);
    };
    ForEachSegment(face, [&](const CKvCurveSegment& segment) {
      edges.insert(segment.GetId());
      Coordinates point;
      if (segment.GetStartPoint(point) == 1) addCorner(segment.GetStartVertexId(), point);
      if (segment.GetEndPoint(point) == 1) addCorner(segment.GetEndVertexId(), point);
    });
    const std::string name = StepNameOf(face.CreateSurface());
    // Several faces may have the same corners, such as two that lie between the same vertices, so
    // one of them with the right surface is enough. An empty name matches any entity, which leaves
    // such faces to be told by their corners alone.
    const auto [first, last] = twin.faces.equal_range(corners);
    EXPECT_TRUE(std::any_of(first, last, [&](const auto& other) { return other.second.ends_with(name); }))
        << "face " << face.GetTag() << " " << name << ", there " << (first == last ? "none" : first->second);
  });
  for (const auto& [vertex, gap] : vertices) EXPECT_LT(gap, 1e-8) << "vertex " << vertex;
  // The loop looks from our faces to the twin's. Only these counts reveal a face, edge or vertex
  // that the export has and we lack.
  EXPECT_EQ(faces, twin.faces.size());
  EXPECT_EQ(edges.size(), twin.edgeCount);
  EXPECT_EQ(vertices.size(), twin.vertices.size());
}

TEST(RealSolids, AreTheirStepTwins) {
  NORVLUMO_NEED_SAMPLES();
  const std::vector<StepTwin> twins = StepTwins(SampleFolder());
  if (twins.empty()) GTEST_SKIP() << "the samples list no twins";
  for (const StepTwin& twin : twins) {
    SCOPED_TRACE(twin.part);
    WholeDocument document(twin.part);
    const auto& bodies = document.GetRecord().bodies;
    // Bodies are listed by index while the twin names a tag, so each index is turned into its tag
    // for the comparison.
    const auto body = std::ranges::find(
        bodies, twin.solidTag, [&](std::int32_t id) { return GetEntityTag(id, document.GetRecord()); });
    // Must be an assertion that ends the test, as the iterator is dereferenced next.
    ASSERT_NE(body, bodies.end());
    ExpectSameSolid(*NewGroup(*body, document), ReadStepSolid(twin.step));
  }
  std::printf("%zu twins\n", twins.size());
}

}  // namespace
}  // namespace norvlumo::testing
