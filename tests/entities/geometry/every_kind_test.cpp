// Every kind of geometry, in each band of releases and both modes: the reader finds what the host gave.
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/records/curve_records.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "tests/entities/geometry/geometry_fixture.h"

namespace norvlumo::testing {
namespace {

using ::testing::Each;
using ::testing::FieldsAre;

// Runs each test for 12 releases in both modes, 24 times in all. A test fills the part first and
// calls Read once; corners, cells and names can be asked for only after that.
class EveryKind : public ::testing::TestWithParam<std::tuple<Release, Mode>> {
protected:
  // Looks for the given corners among the ends of the body's edges. Further ends are no failure,
  // so a test need not list all of them.
  void ExpectCorners(int body, std::initializer_list<Coordinates> corners) {
    const std::vector<Coordinates> ends = part.Ends(body);
    for (const Coordinates& corner : corners) EXPECT_THAT(ends, Contains(IsAt(corner))) << "body " << body;
  }

  // Must stay ahead of the next two members, whose initial values use it: members are initialized
  // in the order of their declaration.
  const Release release = std::get<0>(GetParam());
  const double extent = release < kR14 ? 1e6 : 1e7;  // of the model
  HostPart part{release, std::get<1>(GetParam())};
};
INSTANTIATE_TEST_SUITE_P(Bands, EveryKind,
                         ::testing::Combine(::testing::Values(kR10, kR13, kR17, kR18, kR20, kR21, kR22, kR23,
                                                              kR26, kR28, kR29, kR32),
                                            ::testing::Values(Mode::kInterface, Mode::kSession)));

TEST_P(EveryKind, Curves) {
  const auto circle = part.New<CKvWCircle3D>();
  // From 90 to 450 degrees is a full turn. It is read as two edges that meet at 90 degrees, (1, 4,
  // 3), and at 270 degrees, (1, 0, 3).
  const int full = circle->CreateEntity({1, 2, 3}, kXY, 2, 90, 450, nullptr);
  KvWAxisLine axis;
  axis.referenceDirection = {0, 2, 0};
  // Tries the axis types 0, 1 and 2 on the same circle. Before kR12 each is refused with -6220,
  // and so the names of the axes are expected only from kR12 on.
  for (axis.axisType = 0; axis.axisType < 3; ++axis.axisType)
    EXPECT_EQ(circle->SetAxisLine(&axis), release < kR12 ? -6220 : 0);
  const int arc = part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 90, 180, "Arc");
  const auto ellipse = part.New<CKvWEllipse3D>();
  // The first axis is x with 4 and the second is z with 3, so 90 degrees is (0, 0, 3) and 180
  // degrees is (-4, 0, 0).
  const int oval = ellipse->CreateEntity({}, kX, kZ, 4, 3, 90, 180, nullptr);
  EXPECT_EQ(ellipse->SetParameter(IntegerParameter("Count")), 0);
  const int spline =
      part.New<CKvWBSpline3D>()->CreateEntity(2, 3, kKnots, kMultiplicities, 4, kPoles, kWeights, nullptr);
  const int endless = part.New<CKvWLine3D>()->CreateEntity({}, kZ, KvW_INFINITELINE_BOTHDIRECTION, nullptr);
  // Each piece begins where the one before it ends: the spline leads to (9, 0, 1), the line to (0,
  // 5, 0), the half circle to (0, 3, 0) and the half ellipse back to the origin. That makes four
  // edges with four vertices; a gap or an open end would change the count.
  const auto chain = part.New<CKvWCompositeCurve>();
  EXPECT_EQ(chain->AddBSplineData(2, 3, kKnots, kMultiplicities, 4, kPoles, nullptr), 0);
  EXPECT_EQ(chain->AddLineData({9, 0, 1}, {0, 5, 0}), 0);
  EXPECT_EQ(chain->AddCircleData({0, 4, 0}, kXY, 1, 90, 270), 0);
  EXPECT_EQ(chain->AddEllipseData({0, 1.5, 0}, kY, kZ, 1.5, 1, 0, 180), 0);
  const int closed = chain->CreateEntity(nullptr, true);

  part.Read();
  EXPECT_THAT(part.Cells(full), HasCells(0, 2, 2));
  EXPECT_THAT(part.Cells(closed), HasCells(0, 4, 4));
  ExpectCorners(full, {{1, 4, 3}, {1, 0, 3}});
  ExpectCorners(arc, {{0, 2, 0}, {-2, 0, 0}});
  ExpectCorners(oval, {{0, 0, 3}, {-4, 0, 0}});
  ExpectCorners(spline, {{0, 0, 0}, {9, 0, 1}});
  ExpectCorners(closed, {{0, 0, 0}, {9, 0, 1}, {0, 5, 0}, {0, 3, 0}});
  // A line without ends is cut at the extent of the model, which depends on the release.
  ExpectCorners(endless, {{0, 0, -extent}});
  // The neighbouring ids are those of records made along with the curve: its link three after the
  // returned id, the data of the spline one before. A change in the order in which records are
  // numbered breaks these lookups.
  EXPECT_THAT(part.DataOf<CurveLinkData>(endless + 3).range.start, -extent);
  // The range is a length, not an angle: 90 degrees on a radius of 2 is 2 * pi / 2 = pi.
  EXPECT_THAT(part.DataOf<CurveLinkData>(arc + 3).range.start, DoubleNear(pi, 1e-12));
  // Each knot is repeated as often as its multiplicity says: 1 three times, 2 once and 4 three
  // times.
  EXPECT_THAT(part.DataOf<BSplineCurveData>(spline - 1).fullKnots, ElementsAre(1, 1, 1, 2, 4, 4, 4));
  EXPECT_THAT(part.DataOf<BSplineCurveData>(spline - 1).weights, ElementsAre(1, 2, 0.5, 1));
  EXPECT_THAT(part.Names(), IsSupersetOf({"Circle.1", "Arc", "Ellipse.1", "Spline.1", "Curve.2"}));
  if (release >= kR12) {
    EXPECT_THAT(part.Names(), IsSupersetOf({"Axis.1", "Axis.3"}));
  }
}

TEST_P(EveryKind, AxisSystemsAndDatumPlanes) {
  // The axes are turned, so that the system's own z is the x of the part. This tells a reader that
  // keeps the directions apart from one that assumes the usual ones.
  const int first = part.New<CKvWAxisSystem>()->CreateEntity({1, 2, 3}, kY, kZ, kX, nullptr, true);
  const int datum = part.New<CKvWPlanarSurface>()->CreateEntity({0, 0, 5}, kX, kY, true, nullptr);
  const int second = part.New<CKvWAxisSystem>()->CreateEntity({}, kX, kY, kZ, "Base", false);
  // Asked for before Read, since Value looks into the part that is still open for writing.
  EXPECT_EQ(part.Value(first, "VPLine"), "8EED8419FFFFFF0301");
  EXPECT_EQ(part.Value(second, "VPLine"), "8EED8419FFFFFF0101");

  WholeDocument& document = part.Read();
  // Three squares share the origin and the three axes: 3 + 6 = 9 edges, and 1 + 3 + 3 = 7
  // vertices.
  EXPECT_THAT(part.Cells(first), HasCells(3, 9, 7));
  EXPECT_THAT(part.Cells(datum), HasCells(1, 4, 4));
  // The squares have sides of 100000. The second corner is the origin plus one side along y, the
  // third is the origin plus one side along x and one along z.
  ExpectCorners(first, {{1, 2, 3}, {1, 100002, 3}, {100001, 2, 100003}});
  ExpectCorners(datum, {{-extent, -extent, 5}, {extent, extent, 5}});
  ASSERT_EQ(GetAxisCount(document), 2);
  Coordinates origin, z;
  NewAxis(0, document)->GetOrigin(origin);
  NewAxis(0, document)->GetZDirection(z);
  EXPECT_THAT(origin, IsAt({1, 2, 3}));
  EXPECT_THAT(z, IsAt({1, 0, 0}));
  EXPECT_THAT(part.Names(), IsSupersetOf({"Axis System.1", "Plane.1", "Base"}));
}

TEST_P(EveryKind, SurfacesThatStandAlone) {
  const double quarter = pi / 2;
  const int cylinder =
      part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 2, quarter, pi, 1, 5, true, "Skin");
  // The last limits run along the slope, not the height. From a radius of 3, a way of 4 at 30
  // degrees adds 4 * sin = 2 to the radius and rises by 4 * cos = sqrt(12), which gives the corner
  // (0, 5, sqrt(12)).
  const int cone =
      part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, pi / 6, 3, 0, quarter, 0, 4, true, "Skin");
  // With a radius of 0 the cone starts at its tip, where one side of the face shrinks to a point.
  const int tip = part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, pi / 6, 0, 0, quarter, 0, 4,
                                                               true, nullptr);
  // At a quarter turn and 30 degrees of height, y is 2 * cos = sqrt(3) and z is 1 + 2 * sin = 2.
  const int sphere = part.New<CKvWSphericalSurface>()->CreateEntity({0, 0, 1}, kX, kY, kZ, 2, 0, quarter, 0,
                                                                    pi / 6, true, nullptr);
  const auto ring = part.New<CKvWToroidalSurface>();
  const int torus = ring->CreateEntity({}, kX, kY, kZ, 5, 2, 0, quarter, 0, quarter, true, nullptr, false);
  EXPECT_EQ(ring->SetColor({1, 2, 3}), 0);
  EXPECT_EQ(ring->SetEdgeLineType(3), 0);
  // An angle beyond 90 degrees has a negative cosine, so the cone widens downwards: the radius
  // still grows from 3 to 5, but z falls to -sqrt(12).
  const int hat = part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, 5 * pi / 6, 3, 0, quarter, 0,
                                                               4, true, nullptr);
  EXPECT_EQ(part.Value(torus, "VPMesh") + part.Value(torus, "VPEdge"), "8EEB84010102038EE9840803");

  part.Read();
  ExpectCorners(cylinder, {{0, 2, 1}, {-2, 0, 5}});
  ExpectCorners(cone, {{3, 0, 0}, {0, 5, std::sqrt(12)}});
  ExpectCorners(tip, {{0, 0, 0}, {2, 0, std::sqrt(12)}});
  ExpectCorners(hat, {{3, 0, 0}, {0, 5, -std::sqrt(12)}});
  // The record holds pi / 3 for the 5 * pi / 6 that the host gave, which is the part beyond a
  // right angle.
  EXPECT_THAT(part.DataOf<ConeData>(*part.Below(hat)[record_type::kCone].begin()).angle,
              DoubleNear(pi / 3, 1e-12));
  ExpectCorners(sphere, {{2, 0, 1}, {0, std::sqrt(3), 2}});
  ExpectCorners(torus, {{7, 0, 0}, {0, 5, 2}});
  EXPECT_THAT(part.Cells(torus), HasCells(1, 4, 4));
  // The side without length at the tip counts as an edge in one mode but not in the other, hence 4
  // against 3.
  EXPECT_EQ(part.Cells(tip)[1], std::get<1>(GetParam()) == Mode::kInterface ? 4U : 3U);
  // Two surfaces were named "Skin", and the later one gets a suffix instead of the same name.
  EXPECT_THAT(part.Names(), IsSupersetOf({"Skin", "Skin_2", "Sheet.1", "Sheet.3"}));
}

// A face with one pcurve of each kind, on a plane and on a rational B-spline surface that is the same plane.
TEST_P(EveryKind, Pcurves) {
  const double range[] = {0, 20}, equal[] = {2, 2, 2, 2};
  const int linear[] = {2, 2}, cubic[] = {4, 2, 4};
  // The second index runs fastest. With knots from 0 to 20 both ways the point at (u, v) is (u, v,
  // 0), and four equal weights cancel out. The same pcurves thus give the same points as on the
  // plane.
  const KvWVector net[] = {{0, 0, 0}, {0, 20, 0}, {20, 0, 0}, {20, 20, 0}};
  std::vector<std::pair<int, std::array<int, 4>>> sheets;
  for (const bool isPlane : {true, false}) {
    const int surface = isPlane ? part.Plane()
                                : part.New<CKvWBSplineSurface>()->CreateEntity(1, 2, range, linear, 1, 2,
                                                                               range, linear, 4, net, equal);
    const double us[] = {11, 6, 1}, vs[] = {9, 10, 9}, du[] = {-5, -3, -2}, dv[] = {1, 0, -1};
    const KvWLimit poles[] = {{1, 9}, {0.5, 6}, {2, 3}, {1, 1}};
    // The four curves close a loop: the line from (1, 1) to (11, 1), the arc around (11, 5) up to
    // (11, 9), the spline to (1, 9) and the last one back to (1, 1). The line has a scale of 2, so
    // parameter 6 is at -1 + 2 * 6 = 11.
    const std::array pcurves{
        part.New<CKvWEdgeLine>()->CreateEntity(surface, {-1, 1}, {1, 0}, {1, 6}, 2),
        part.New<CKvWEdgeArc>()->CreateEntity(surface, {11, 5}, {1, 1}, 4, {1.5 * pi, 2.5 * pi}, 1),
        part.New<CKvWEdgeSpline>()->CreateEntity(surface, 3, 3, kKnots, cubic, 3, us, vs, du, dv),
        part.New<CKvWEdgeNURBS>()->CreateEntity(surface, 2, 3, kKnots, kMultiplicities, 4, poles, {1, 4},
                                                kWeights)};
    // Each curve is limited in its own measure. For the arc that is length, so the angles of 1.5 *
    // pi and 2.5 * pi times the radius of 4 become 6 * pi and 10 * pi.
    const KvWLimit limits[] = {{1, 6}, {6 * pi, 10 * pi}, {1, 4}, {1, 4}};
    for (std::size_t i = 0; i < 4; ++i) part.EdgeCurve({pcurves[i]}, limits[i]);
    sheets.emplace_back(
        part.Sheet(part.Shell({part.Face({part.Loop({pcurves.begin(), pcurves.end()})})}, false)), pcurves);
  }

  WholeDocument& document = part.Read();
  for (const auto& [sheet, pcurves] : sheets) {
    ExpectCorners(sheet, {{1, 1, 0}, {11, 1, 0}, {11, 9, 0}, {1, 9, 0}});
    const auto pointOf = [&](int id, double parameter) {
      return NewCurve(part.Index(id), &document, nullptr)->PointAt(parameter).value();
    };
    EXPECT_THAT(pointOf(pcurves[0], 6), IsAt({11, 1, 0}));
    EXPECT_THAT(pointOf(pcurves[2], 2), IsAt({6, 10, 0}));
    // At the knot 2 the two middle poles count 2/3 and 1/3. Times their weights of 2 and 0.5 that
    // is 4/3 to 1/6, or 4 to 0.5, and the sum of 4.5 divides.
    EXPECT_THAT(pointOf(pcurves[3], 2), IsAt({(4 * 0.5 + 0.5 * 2) / 4.5, (4 * 6 + 0.5 * 3) / 4.5, 0}));
  }
}

// Records leave out what others tell.
TEST_P(EveryKind, LinesWithinAnyLimits) {
  const int surfaces[] = {
      part.Plane(), part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 2, 0.5, pi, 1, 5, false, nullptr),
      part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, 2, 0, pi, 0, 1, false, nullptr)};
  constexpr KvWLimit kDirections[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {0.6, 0.8}};
  // The origins and ranges mix zeros, small numbers and the extent itself, and each is combined
  // with each direction on each surface, which makes 120 lines.
  const KvWLimit origins[] = {{}, {1, 0}, {0, extent}, {-extent, 0}}, ranges[] = {{-extent, extent}, {1, 4}};
  // What the host gave for one line, with the ids of the line, of the edge on it and of the points
  // at the edge's two ends.
  struct Line {
    KvWLimit origin, direction, range;
    int id, curve, start, middle;
  };
  std::vector<Line> lines;
  for (const int surface : surfaces) {
    for (const KvWLimit& direction : kDirections) {
      for (const KvWLimit& origin : origins) {
        for (const KvWLimit& range : ranges) {
          const int id = part.New<CKvWEdgeLine>()->CreateEntity(surface, origin, direction, range, 1);
          // The edge starts with the line but ends at 2, short of both range ends 4 and extent.
          // The ranges of line and edge must therefore be kept apart when read.
          const int curve = part.New<CKvWEdgeCurve>()->CreateEntity(1, &id, {range.first, 2}, {}, 0, 0);
          const int start = part.New<CKvWPOEC>()->CreateEntity(curve, KvWParamType(0));
          lines.push_back({origin, direction, range, id, curve, start,
                           part.New<CKvWPOEC>()->CreateEntity(curve, KvWParamType(1))});
        }
      }
    }
  }
  part.Solid(part.Shell(part.Faces(Box())));

  part.allowsSpareRecords = true;
  part.Read();
  for (const auto& [origin, direction, range, id, curve, start, middle] : lines) {
    const auto& line = part.DataOf<EdgeLineData>(id);
    EXPECT_THAT(line.origin, ElementsAre(origin.first, origin.second)) << id;
    EXPECT_THAT(line.Direction(), ElementsAre(direction.first, direction.second)) << id;
    EXPECT_THAT(line.range, FieldsAre(range.first, range.second)) << id;
    EXPECT_THAT(part.DataOf<CurveLinkData>(curve).range, FieldsAre(range.first, 2)) << id;
    EXPECT_THAT(part.DataOf<CurvePointData>(start).items, Each(FieldsAre(1, range.first))) << id;
    EXPECT_THAT(part.DataOf<CurvePointData>(middle).items, Each(FieldsAre(1, 2))) << id;
  }
}

TEST_P(EveryKind, BodiesWithAttributesOfCells) {
  const int set = part.SelectionSet();
  // Counts on through all three bodies, so that no two publications share a name.
  int names = 0;
  const auto mark = [&](auto& cell) {
    EXPECT_EQ(cell.AddToSelectionSet(set), 0);
    EXPECT_EQ(cell.SetPublication(std::to_string(++names).c_str()), 0);
  };
  // Faces called 1, 2 and 3 get a colour, the marks and a transparency. For the others the
  // expression is 0 without a call, so that one expectation fits every face.
  const CellHooks hooks{.onFace =
                            [&](CKvWFace& face, int position) {
                              if (position == 2) mark(face);
                              EXPECT_EQ(position == 1   ? face.SetColor({255, 0, 0})
                                        : position == 3 ? face.SetTransparency(55)
                                                        : 0,
                                        0);
                            },
                        .onEdge =
                            [&](CKvWEdgeCurve& edge, int from, int to) {
                              if (from == 0 && to == 1) mark(edge);
                            }};
  const int lump = part.Lump({part.Shell(part.Faces(Box(), hooks))});
  // Differs on purpose from the cube, which reaches from 0 to 10 on each axis. The box that is
  // read must be this one, as pairs of least and greatest: 0 to 10, 1 to 11, 2 to 12.
  const KvWBoundingBox box{{0, 1, 2}, {10, 11, 12}};
  const auto handle = part.New<CKvWSolidBody>(HostPart::kPartBody);
  const int solid = handle->CreateEntity(1, &lump, &box, nullptr, false);
  EXPECT_EQ(handle->SetParameter(IntegerParameter("Count")), 0);
  Polyhedron open = Box(20);
  // Without its last face the box is open, yet each edge still borders some face: 5 faces keep 12
  // edges and 8 vertices.
  open.faces.pop_back();
  const int sheet = part.Sheet(part.Shell(part.Faces(open, hooks), false));
  const int volume = part.Solid(part.Shell(part.Faces(Ring(4, 3), hooks)), nullptr, true);

  WholeDocument& document = part.Read();
  EXPECT_THAT(part.Cells(solid), HasCells(6, 12, 8));
  EXPECT_THAT(part.Cells(sheet), HasCells(5, 12, 8));
  // A ring closes around a hole, so its vertices less its edges plus its faces are 12 - 24 + 12 =
  // 0, where the cube has 8 - 12 + 6 = 2.
  EXPECT_THAT(part.Cells(volume), HasCells(12, 24, 12));
  ExpectCorners(solid, {{0, 0, 0}, {10, 10, 10}});
  ExpectCorners(sheet, {{20, 0, 0}, {30, 10, 10}});
  ExpectCorners(volume, {{4000, 0, 0}});
  EXPECT_THAT(NewGroup(part.Index(solid), document)->GetPoints()[0], ElementsAre(0, 10, 1, 11, 2, 12));
  EXPECT_THAT(part.Names(), IsSupersetOf({"Solid.1", "Sheet.1", "Volume.2"}));
}

}  // namespace
}  // namespace norvlumo::testing
