// Edges whose two pcurves are one curve in space, but run unlike each other.
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "tests/entities/geometry/geometry_fixture.h"

namespace norvlumo::testing {
namespace {

using ::testing::Optional;

// Serves both shapes: the radius of the pin and the length of the straight way on the box.
constexpr double kPinRadius = 10;

// Half a circle of rational pieces, each with a length of 1.
int RationalArc(const HostPart& part, int plane, int pieces, double radius) {
  std::vector<double> knots, weights;
  std::vector<int> multiplicities;
  std::vector<KvWLimit> poles;
  // Each piece turns through twice this angle. For two pieces it is pi / 4, so pole 1 has the
  // weight 0.707 and, with a radius of 10, lies at (10, 10), where the tangents of its two
  // neighbours meet.
  const double half = pi / pieces / 2;
  for (int i = 0; i <= 2 * pieces; ++i) {
    const double weight = i % 2 == 0 ? 1 : std::cos(half), reach = radius / weight;
    poles.push_back({reach * std::cos(i * half), reach * std::sin(i * half)});
    weights.push_back(weight);
    // Odd poles lie within a piece, so only even ones add a knot. Two pieces give the knots 0, 1,
    // 2 with multiplicities 3, 2, 3, whose sum of 8 is 5 poles plus the degree plus 1.
    if (i % 2 != 0) continue;
    knots.push_back(i / 2);
    multiplicities.push_back(i == 0 || i == 2 * pieces ? 3 : 2);
  }
  return part.New<CKvWEdgeNURBS>()->CreateEntity(plane, 2, static_cast<int>(knots.size()), knots.data(),
                                                 multiplicities.data(), static_cast<int>(poles.size()),
                                                 poles.data(), {0, double(pieces)}, weights.data());
}

// A straight way along x, which begins at rest.
int RestingLine(const HostPart& part, int plane) {
  // These ends and speeds make u = 10 * t^3, so the first half of the parameters covers only 1.25
  // of 10. The zeros of v serve as its speeds too.
  const double knots[] = {0, 1}, u[] = {0, kPinRadius}, v[] = {0, 0}, uSpeeds[] = {0, 3 * kPinRadius};
  const int multiplicities[] = {4, 4};
  return part.New<CKvWEdgeSpline>()->CreateEntity(plane, 3, 2, knots, multiplicities, 2, u, v, uSpeeds, v);
}

// The first limit belongs to the start of the edge, even where it is the larger one.
struct Pcurve {
  int id;
  KvWLimit limits;
};
using Pcurves = std::array<Pcurve, 2>;

// Falling turns both the line and its limits, so the edge still runs from start to length, but
// with the limits {1, 0}. The length is the coordinate of the far end, not a distance from start.
Pcurve Line(const HostPart& part, int surface, double length, bool falls, double start = 0) {
  const KvWLimit ends[] = {{start, 0}, {length, 0}};
  return {part.Line(surface, ends[falls], ends[!falls]), {double(falls), double(!falls)}};
}

// The line counts u as length around the cylinder, pi * 10 for half a turn, while the arc counts
// its pieces. Another radius moves the arc alone and leaves a gap between the two.
Pcurves OnPin(const HostPart& part, int pieces, bool falls, double radius = kPinRadius) {
  const int side =
      part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, kPinRadius, 0, pi, 0, 5, false, nullptr);
  return {Line(part, side, pi * kPinRadius, falls),
          {RationalArc(part, part.Plane(), pieces, radius), {0, double(pieces)}}};
}

// The second plane also has x as its first axis, so both curves run from x = 0 to x = 10.
Pcurves OnBox(const HostPart& part, bool falls) {
  return {Line(part, part.Plane(), kPinRadius, falls), {RestingLine(part, part.Plane({{}, kX, kZ})), {0, 1}}};
}

int EdgeOf(const HostPart& part, const Pcurves& pcurves, double gap = 0) {
  const int ids[] = {pcurves[0].id, pcurves[1].id};
  return part.New<CKvWEdgeCurve>()->CreateEntity(2, ids, pcurves[0].limits, pcurves[1].limits, gap, 0);
}

// On both curves.
std::array<std::vector<double>, 2> PairsOf(const CurveLinkData& link) {
  EXPECT_EQ(link.pieces.at(0).kind, CurveLinkPiece::kTable);
  const std::vector<double>& numbers = link.pieces.at(0).numbers;
  // Five numbers precede the pairs. The rest is split in half: the parameters of the first curve,
  // then their partners on the second in the same order. Of 41 numbers, each curve gets 18.
  const auto first = numbers.begin() + 5, second = first + (numbers.end() - first) / 2;
  return {std::vector(first, second), std::vector(second, numbers.end())};
}

// Each part gets 32 edges: four shapes, with the line rising or falling, the edge forwards or
// backwards, and either curve as the first.
TEST(EdgeCurves, TellWhichParametersBelongTogether) {
  for (const Release release : kWrittenReleases) {
    HostPart part(release);
    part.Solid(part.Shell(part.Faces(Box(20))));
    std::map<int, Pcurves> edges;
    for (const bool isSwapped : {false, true}) {
      for (const bool runsBack : {false, true}) {
        for (const bool falls : {false, true}) {
          // Four pieces end at the eighths of the way.
          for (Pcurves pcurves :
               {OnPin(part, 2, falls), OnPin(part, 3, falls), OnPin(part, 4, falls), OnBox(part, falls)}) {
            if (isSwapped) std::swap(pcurves[0], pcurves[1]);
            for (Pcurve& pcurve : pcurves) {
              // Both curves turn together, as they must still start at the same end of the edge.
              if (runsBack) std::swap(pcurve.limits.first, pcurve.limits.second);
            }
            edges[EdgeOf(part, pcurves)] = pcurves;
          }
        }
      }
    }
    // No face uses these edges, so their records may be without references, which Read would
    // otherwise report.
    part.allowsSpareRecords = true;
    WholeDocument& document = part.Read();
    for (const auto& [edge, pcurves] : edges) {
      EXPECT_EQ(GetEntityTypeCode(part.Index(edge), document.GetRecord()), record_type::kMergedCurve);
      EXPECT_LT(part.DataOf<CurveLinkData>(edge).tolerance, 1e-6);
      const auto pairs = PairsOf(part.DataOf<CurveLinkData>(edge));
      ASSERT_EQ(pairs[0].size(), 18U);
      EXPECT_TRUE(std::ranges::is_sorted(pairs[0]));
      std::unique_ptr<CKvCurve> curves[2];
      // This is the run of the first curve, not the loop variable above: a falling line has the
      // limits {1, 0} without being turned. The table rises along the first curve, so an arc with
      // {0, 2} is then listed from 2 to 0.
      const bool runsBack = pcurves[0].limits.second < pcurves[0].limits.first;
      for (const int side : {0, 1}) {
        const auto [start, end] = pcurves[side].limits;
        EXPECT_EQ(std::pair(pairs[side].front(), pairs[side].back()),
                  runsBack ? std::pair(end, start) : std::pair(start, end));
        curves[side] = NewCurve(part.Index(pcurves[side].id), &document, nullptr);
      }
      for (std::size_t i = 0; i < pairs[0].size(); ++i)
        EXPECT_THAT(curves[0]->PointAt(pairs[0][i]), Optional(IsAt(curves[1]->PointAt(pairs[1][i]).value())));
    }
  }
}

TEST(EdgeCurves, MayMissEachOthersEndWhereOneRests) {
  HostPart part;
  part.Solid(part.Shell(part.Faces(Box(20))));
  const auto line = [&] { return Line(part, part.Plane(), kPinRadius, false, 0.003); };
  const auto resting = [&] { return Pcurve{RestingLine(part, part.Plane({{}, kX, kZ})), {0, 1}}; };
  const int edges[] = {EdgeOf(part, {resting(), line()}), EdgeOf(part, {line(), resting()})};
  part.allowsSpareRecords = true;
  part.Read();
  for (const int edge : edges) {
    EXPECT_NEAR(part.DataOf<CurveLinkData>(edge).tolerance, 0.003, 1e-9);
    EXPECT_GT(PairsOf(part.DataOf<CurveLinkData>(edge))[0].size(), 12U);
  }
}

// Between its knots the spline is farther than 0.001 from the arc, which no pairs can mend.
TEST(EdgeCurves, HaveNoPairsThatBringThemNoNearer) {
  constexpr int kPieces = 16, kCount = kPieces + 1;
  constexpr double kWide = 1000;
  HostPart part;
  part.Solid(part.Shell(part.Faces(Box(20))));
  const int plane = part.Plane();
  std::array<double, kCount> knots, u, v, uSpeeds, vSpeeds;
  std::array<int, kCount> multiplicities;
  multiplicities.fill(2);
  multiplicities.front() = multiplicities.back() = 4;
  for (int i = 0; i < kCount; ++i) {
    // The angle is the parameter, so the speeds are the derivatives of cosine and sine. In the
    // middle of a span such a cubic misses the arc by about 1000 * (pi / 16)^4 / 384 = 0.0039.
    const double angle = knots[i] = pi * i / kPieces;
    u[i] = vSpeeds[i] = kWide * std::cos(angle);
    v[i] = kWide * std::sin(angle);
    uSpeeds[i] = -v[i];
  }
  const int arc = part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, kWide, {0, pi}, 1);
  const int spline =
      part.New<CKvWEdgeSpline>()->CreateEntity(plane, 3, kCount, knots.data(), multiplicities.data(), kCount,
                                               u.data(), v.data(), uSpeeds.data(), vSpeeds.data());
  // The arc is limited by length and the spline by angle, so a single factor of 1000 relates their
  // parameters.
  const int edge = EdgeOf(part, {Pcurve{arc, {0, pi * kWide}}, {spline, {0, pi}}});
  part.allowsSpareRecords = true;
  part.Read();
  EXPECT_EQ(part.DataOf<CurveLinkData>(edge).pieces.at(0).kind, CurveLinkPiece::kAffine);
}

// As the file has it, of half a circle on a pin and one beside it.
CurveLinkData LinkAcross(double step, double toldGap = 0) {
  HostPart part;
  part.Solid(part.Shell(part.Faces(Box(20))));
  const int edge = EdgeOf(part, OnPin(part, 2, false, kPinRadius + step), toldGap);
  part.allowsSpareRecords = true;
  part.Read();
  return part.DataOf<CurveLinkData>(edge);
}

// The two curves coincide here, so the 0.25 can only come from the host, and it does not cost the
// edge its pairs.
TEST(EdgeCurves, HaveTheGapThatTheirHostTells) {
  const CurveLinkData link = LinkAcross(0, 0.25);
  EXPECT_EQ(link.tolerance, 0.25);
  EXPECT_EQ(PairsOf(link)[0].size(), 18U);
}

TEST(EdgeCurves, HavePairsAsFarApartAsThoseOfRealEdges) {
  const CurveLinkData link = LinkAcross(0.05);
  EXPECT_NEAR(link.tolerance, 0.05, 0.001);
  EXPECT_EQ(PairsOf(link)[0].size(), 18U);
}

// A quarter into its first piece the arc is at 21.6 degrees, but the line at 22.5. Points paired
// by proportion thus miss each other sideways as well, by more than 0.15 in all. Only the limits
// are paired: 0 with 0, and 1 with 2.
TEST(EdgeCurves, ThatLieApartHaveTheirLimitsInCommon) {
  const CurveLinkData link = LinkAcross(0.15);
  EXPECT_GT(link.tolerance, 0.15);
  EXPECT_THAT(PairsOf(link), ElementsAre(ElementsAre(0, 1), ElementsAre(0, 2)));
}

}  // namespace
}  // namespace norvlumo::testing
