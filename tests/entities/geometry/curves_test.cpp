// The ids that curves take, and how they show in a part's tessellation.
#include "tests/entities/geometry/geometry_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

// Makes curves, and some surfaces and pcurves, through their handles and checks three results: the
// ids that calls return, the records found when the part is read back, and the polylines and cells
// kept for display. Tests of records finish all their entities before part.Read() and then go from
// a returned id to the records below it; tests of display look into part.inside without reading.
// Many expectations are offsets from a returned id, so they depend on the order in which an entity
// numbers its records. Several tests repeat their work over releases or modes, with a new part for
// each pass.
auto IsDrawnAt(const std::array<float, 3>& point) { return Pointwise(::testing::FloatNear(1e-5F), point); }

TEST(Curves, EachKindTakesItsIds) {
  const auto composite = [](const HostPart& part, bool isClosed) {
    const auto curve = part.New<CKvWCompositeCurve>();
    curve->AddLineData({}, kX);
    curve->AddLineData(kX, kY);
    return curve->CreateEntity(nullptr, isClosed);
  };
  // Each row holds the id that the call returns, the next free id after it, and the call. An arc
  // returns 127 and leaves 138, so it takes eleven ids from its own on; a whole circle leaves 140
  // and takes thirteen.
  const std::tuple<int, std::uint32_t, std::function<int(const HostPart&)>> kinds[] = {
      {127, 138,
       [](auto& part) {
         // The parameter is auto, so the type of part is dependent and New needs the template
         // keyword; the lambdas that name HostPart do without.
         return part.template New<CKvWCircle3D>()->CreateEntity({}, kXY, 1, 0, 359, nullptr);
       }},
      {127, 140,
       [](auto& part) {
         return part.template New<CKvWCircle3D>()->CreateEntity({}, kXY, 1, 30, 390, nullptr);
       }},
      {117, 128,
       [](const HostPart& part) {
         return part.New<CKvWBSpline3D>()->CreateEntity(2, 3, kKnots, kMultiplicities, 4, kPoles, nullptr,
                                                        nullptr);
       }},
      {133, 134, [&](const HostPart& part) { return composite(part, false); }},
      {131, 132, [&](const HostPart& part) { return composite(part, true); }},
      {116, 117, [](const HostPart& part) { return part.Plane(); }},
      {148, 149, [](const HostPart& part) {
         return part.New<CKvWPlanarSurface>()->CreateEntity({}, kX, kY, true, nullptr);
       }}};
  for (const auto& [id, next, create] : kinds) {
    // A new part for each row starts the numbering afresh, so the expected ids don't depend on the
    // order of the rows.
    const HostPart part;
    EXPECT_EQ(create(part), id);
    EXPECT_EQ(part.inside->counters.nextRecordId, next);
  }
}

// Hosts round their angles, and V5 takes points within 0.001 mm for one.
TEST(Curves, ACircleIsWholeWhereItsEndsMeet) {
  // The gap in millimetres decides, not the one in degrees. At radius 20, 0.01 degrees are about
  // 0.0035 mm and leave the circle open; at radius 0.01, 5 degrees are about 0.0009 mm and close
  // it. At 1e13 a single rounding step of 390.1 already moves a point about 0.01 mm, yet the turn
  // must count as whole. Two full turns, 30 to 750, do not.
  const struct {
    double radius, start, end;
    bool isWhole;
  } turns[] = {{20, 30, 390, true},        {20, 30, 389.99999, true}, {20, 30, 390.00001, true},
               {20, 390.00001, 30, true},  {20, 30, 389.99, false},   {20, 30, 750, false},
               {0.01, 30, 385, true},      {0.01, 30, 90, false},     {1e5, 30, 389.9999999, true},
               {1e5, 30, 389.9999, false}, {1e13, 30.1, 390.1, true}};
  for (const Release release : {kR10, kR21, kR32}) {
    HostPart part(release, release == kR21 ? Mode::kSession : Mode::kInterface, true);
    std::vector<std::array<int, 2>> ids;
    for (const auto& [radius, start, end, isWhole] : turns) {
      // Equal radii make the ellipse the same curve as the circle, so both can be held to one
      // expectation.
      ids.push_back(
          {part.New<CKvWCircle3D>()->CreateEntity({}, kXY, radius, start, end, nullptr),
           part.New<CKvWEllipse3D>()->CreateEntity({}, kX, kY, radius, radius, start, end, nullptr)});
    }
    part.Read();
    for (std::size_t i = 0; i < ids.size(); ++i) {
      const auto& [radius, start, end, isWhole] = turns[i];
      SCOPED_TRACE(i);
      // Ellipses are refused for two rows: the one that ends below its start and the one that ends
      // at 750.
      EXPECT_EQ(ids[i][1] > 0, start < end && end < 400);
      // The circle's id is always checked, the ellipse's only if it was made.
      for (const int id : std::span(ids[i]).first(ids[i][1] > 0 ? 2 : 1)) {
        // A whole turn is split into two edges between two vertices; an arc is one edge with two.
        EXPECT_THAT(part.Cells(id), HasCells(0, isWhole ? 2 : 1, 2));
        if (!isWhole) continue;
        auto below = part.Below(id);
        const ConicRange& range =
            id == ids[i][0]
                ? static_cast<const ConicRange&>(part.DataOf<ArcData>(*below[record_type::kArc].begin()))
                : part.DataOf<EllipseData>(*below[record_type::kEllipse].begin());
        // A turn given as 30 to 389.99999 must be stored as a full one, not with the host's small
        // gap.
        EXPECT_NEAR(range.EndParameter() - range.StartParameter(), 2 * pi, 1e-14);
      }
    }
  }
}

// Their parameters rise, as all of V5's do.
TEST(Curves, ArcsThatEndBelowTheirStartKeepTheirWay) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR22, mode);
    const int arc = part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 90, 0, nullptr);
    const int circle = part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 90, -270, nullptr);
    const auto chain = part.New<CKvWCompositeCurve>();
    // The neighbours meet the arc only if it runs from (0, 2, 0) to (2, 0, 0), so a reversed arc
    // would break the chain.
    EXPECT_EQ(chain->AddLineData({}, {0, 2, 0}), 0);
    EXPECT_EQ(chain->AddCircleData({}, kXY, 2, 90, 0), 0);
    EXPECT_EQ(chain->AddLineData({2, 0, 0}, {5, 0, 0}), 0);
    const int ids[] = {arc, circle, chain->CreateEntity(nullptr, false)};
    WholeDocument& document = part.Read();
    for (const int id : ids) {
      const int curve = part.Index(*part.Below(id)[record_type::kArc].begin());
      const auto shape = NewCurve(curve, &document, nullptr);
      const auto [start, end] = shape->GetBounds();
      EXPECT_LT(start, end);
      // signbit also catches -0.0, which negating an end angle of 0 would give and which compares
      // equal to 0.
      EXPECT_FALSE(std::signbit(end));
      EXPECT_THAT(*shape->PointAt(start), IsAt({0, 2, 0}));
      // An eighth of a turn clockwise from (0, 2, 0). Counterclockwise it would be at (-sqrt(2),
      // sqrt(2), 0), so this tells the directions apart where the start point can't.
      EXPECT_THAT(*shape->PointAt(start + pi / 4), IsAt({std::sqrt(2), std::sqrt(2), 0}));
      part.Ends(id);
    }
  }
}

// Kernels that list each knot as often as it counts get the same records.
TEST(Curves, KnotsInARowWithOneValueAreJoined) {
  struct Knots {
    int count;
    const double* values;
    const int* multiplicities;
  };
  // These are the knots 1, 2 and 4 written out by their multiplicities 3, 1 and 3, so each of the
  // seven counts once in kOnce.
  constexpr double kFlat[] = {1, 1, 1, 2, 4, 4, 4};
  constexpr int kOnce[] = {1, 1, 1, 1, 1, 1, 1};
  constexpr double kFourTimes[4] = {1, 2, 3, 4};
  constexpr KvWLimit kPolesInPlane[] = {{0, 0}, {2, 5}, {7, 5}, {9, 0}};
  std::vector<KvWVector> net;
  for (const KvWVector& pole : kPoles) {
    // Each of the four poles is repeated at heights 0, 10, 20 and 30, which gives the 16 poles of
    // the surface.
    for (int i = 0; i < 4; ++i) net.push_back({pole.x, pole.y, 10.0 * i});
  }
  for (const Release release : kWrittenReleases) {
    HostPart part(release);
    std::array<std::vector<int>, 2> made;
    std::array<int, 2> curves{}, chains{};
    for (const std::size_t isFlat : {0U, 1U}) {
      const auto [count, values, times] = isFlat ? Knots{7, kFlat, kOnce} : Knots{3, kKnots, kMultiplicities};
      curves[isFlat] =
          part.New<CKvWBSpline3D>()->CreateEntity(2, count, values, times, 4, kPoles, kWeights, nullptr);
      const auto chain = part.New<CKvWCompositeCurve>();
      EXPECT_EQ(chain->AddBSplineData(2, count, values, times, 4, kPoles, kWeights), 0);
      // The spline ends at its last pole and its first pole is the origin, so this line closes the
      // loop.
      EXPECT_EQ(chain->AddLineData(kPoles[3], {}), 0);
      chains[isFlat] = chain->CreateEntity(nullptr, true);
      const int plane = part.Plane();
      made[isFlat] = {part.New<CKvWBSplineSurface>()->CreateEntity(2, count, values, times, 2, count, values,
                                                                   times, 16, net.data(), nullptr),
                      part.New<CKvWEdgeNURBS>()->CreateEntity(plane, 2, count, values, times, 4,
                                                              kPolesInPlane, {1, 4}, kWeights),
                      part.New<CKvWEdgeSpline>()->CreateEntity(plane, 3, count, values, times, 3, kFourTimes,
                                                               kFourTimes, kFourTimes, kFourTimes)};
    }
    part.Solid(part.Shell(part.Faces(Box())));
    // The surfaces and pcurves made above are used by no face or edge. This has to be set before
    // Read().
    part.allowsSpareRecords = true;
    const V5ContainerStruct& table = part.Read().GetRecord();
    for (const std::size_t isFlat : {0U, 1U}) {
      // A curve's id is that of its body, so its spline record is looked up below it; surfaces and
      // pcurves are compared by their own ids.
      for (const int body : {curves[isFlat], chains[isFlat]})
        made[isFlat].push_back(*part.Below(body)[record_type::kBSplineCurve].begin());
    }
    // What differs are references to a plane, which pcurves begin with.
    const auto valuesOf = [&](int id) {
      const auto raw = GetEntityRecord(part.Index(id), table)->raw;
      // The first six elements are left out for every kind of record compared, not just for
      // pcurves, so a difference there would go unnoticed.
      return std::vector(raw.begin() + 6, raw.end());
    };
    for (std::size_t i = 0; i < made[0].size(); ++i)
      EXPECT_EQ(valuesOf(made[0][i]), valuesOf(made[1][i])) << release << ' ' << i;
  }
}

// Records number the spans, not the knots that a host lists.
TEST(Curves, TheMostKnotsAreCountedWhenTheyAreJoined) {
  const auto create = [](int distinct) {
    std::vector<double> knots;
    // Each value is listed twice. 32768 values give 65536 knots but only 32767 spans, the most
    // that a signed 16-bit number holds; one value more is refused.
    for (int i = 0; i < distinct; ++i) knots.insert(knots.end(), 2, i);
    const int count = static_cast<int>(knots.size());
    const std::vector<int> once(knots.size(), 1);
    // With degree 1 the poles number the listed knots less 2, so the refusal can't come from a
    // wrong number of poles.
    const std::vector<KvWVector> points(knots.size() - 2, KvWVector{1, 2, 3});
    return HostPart().New<CKvWBSpline3D>()->CreateEntity(1, count, knots.data(), once.data(), count - 2,
                                                         points.data(), nullptr, nullptr);
  };
  EXPECT_GT(create(32768), 0);
  EXPECT_EQ(create(32769), -5013);
}

// Each knot counts once, so they start in the middle of their first two poles.
TEST(Curves, UniformBSplinesKeepTheirShapeAndCanBeEvaluatedAtTheirEnds) {
  constexpr double kUniform[] = {0, 1, 2, 3, 4, 5, 6};
  constexpr int kOnce[] = {1, 1, 1, 1, 1, 1, 1};
  constexpr KvWLimit kFlatPoles[] = {{0, 0}, {2, 5}, {7, 5}, {9, 0}};
  std::vector<KvWVector> net;
  std::vector<double> netWeights;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      net.push_back({kPoles[row].x, kPoles[row].y, 10.0 * column});
      // Weights vary by row alone, so they pull the surface along its first direction and leave
      // the second as if it had none.
      netWeights.push_back(kWeights[row]);
    }
  }
  for (const bool isRational : {false, true}) {
    HostPart part;
    const double* weights = isRational ? kWeights : nullptr;
    const int curve =
        part.New<CKvWBSpline3D>()->CreateEntity(2, 7, kUniform, kOnce, 4, kPoles, weights, nullptr);
    const int pcurve = part.New<CKvWEdgeNURBS>()->CreateEntity(part.Plane(), 2, 7, kUniform, kOnce, 4,
                                                               kFlatPoles, {2, 4}, weights);
    const int surface =
        part.New<CKvWBSplineSurface>()->CreateEntity(2, 7, kUniform, kOnce, 2, 7, kUniform, kOnce, 16,
                                                     net.data(), isRational ? netWeights.data() : nullptr);
    part.allowsSpareRecords = true;
    WholeDocument& document = part.Read();

    const int splineId = *part.Below(curve)[record_type::kBSplineCurve].begin();
    const auto spline = NewCurve(part.Index(splineId), &document, nullptr);
    const auto flat = NewCurve(part.Index(pcurve), &document, nullptr);
    const auto face = NewSurface(part.Index(surface), &document, nullptr);
    // Degree 2 over seven single knots is defined from the third knot to the fifth, which are 2
    // and 4.
    EXPECT_EQ(spline->GetBounds().start, 2);
    EXPECT_EQ(spline->GetBounds().end, 4);
    for (int i = 0; i < 3; ++i) {
      const double one = isRational ? kWeights[i] : 1, other = isRational ? kWeights[i + 1] : 1;
      // At a single knot a curve of degree 2 with even knots lies at the weighted middle of two
      // neighbouring poles. For the first two, x is 0 and 2 and the weights are 1 and 2, so x is 4
      // / 3 with weights and 1 without.
      const auto mean = [&](double a, double b) { return (one * a + other * b) / (one + other); };
      const double x = mean(kPoles[i].x, kPoles[i + 1].x), y = mean(kPoles[i].y, kPoles[i + 1].y);
      EXPECT_THAT(*spline->PointAt(2 + i), IsAt({x, y, mean(kPoles[i].z, kPoles[i + 1].z)}));
      EXPECT_THAT(*flat->PointAt(2 + i), IsAt({x, y, 0}));
      // The second parameter is at its end, 4, halfway between the columns at heights 20 and 30,
      // hence 25.
      EXPECT_THAT(*face->PointAt(2 + i, 4), IsAt({x, y, 25}));
    }
  }
}

TEST(Curves, CirclesAreDrawnAsTheirRecordsSay) {
  const HostPart part(kR32, Mode::kInterface, true);
  const int full = part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 90, 450, nullptr);
  part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 90, 0, nullptr);
  // An end angle this large must still yield a visual record; its points aren't looked at.
  part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 0, 1e15, nullptr);
  const auto& records = part.inside->visualRecords;
  ASSERT_EQ(records.size(), 3U);

  const std::vector<CgrPolyline>& halves = records[0].body.polylines;
  // 91 points over half a turn are 2 degrees apart. The second half starts at (0, -2, 0), so its
  // point 45 lies 90 degrees further, at (2, 0, 0).
  ASSERT_EQ(halves.at(1).points.size(), 91U);
  EXPECT_THAT(halves[0].points.front(), IsDrawnAt({0, 2, 0}));
  EXPECT_EQ(halves[0].shape.kind, ExactShape::kCircle);
  EXPECT_THAT(std::span(halves[0].shape.values).first(4), ElementsAre(0, 0, 0, 2));
  EXPECT_THAT(halves[1].points[45], IsDrawnAt({2, 0, 0}));
  // The second half belongs to the last of the thirteen ids that a whole circle takes.
  EXPECT_EQ(halves[1].elementId, static_cast<std::uint32_t>(full + 12));
  const auto& backwards = records[1].body.wires.at(0).polylines.at(0).points;
  ASSERT_EQ(backwards.size(), 46U);
  // The arc falls from 90 degrees in steps of 2, so point 30 is at 30 degrees: (2 cos 30, 2 sin
  // 30) = (sqrt(3), 1).
  EXPECT_THAT(backwards[30], IsDrawnAt({std::sqrt(3.0F), 1, 0}));
}

TEST(Curves, TheHostsPolylinesShowTheCurveMadeLast) {
  const HostPart part(kR32, Mode::kSession, true);
  float coordinates[] = {0, 0, 0, 1, 2, 3};
  KvWEdgeTess line{.Color = {1, 2, 3}, .nPoints = 2, .Coord = coordinates}, point = line, empty;
  // A polyline with one point can't be drawn; in the list it stands for the second segment.
  point.nPoints = 1;
  KvWEdgeTess* list[] = {&line, &point, &line};
  const auto& records = part.inside->visualRecords;

  CKvWCircle3D arc;
  const auto id = static_cast<std::uint32_t>(arc.CreateEntity({}, kXY, 2, 0, 90, nullptr));
  // Neither refusal may leave a record behind, as the size check below counts exactly one.
  EXPECT_EQ(arc.SetVisualData(&empty), -5006);
  EXPECT_EQ(arc.SetVisualData(3, list), -5006);
  EXPECT_EQ(arc.SetVisualData(&line), 0);
  ASSERT_EQ(records.size(), 1U);
  EXPECT_EQ(records[0].body.wires.at(0).polylines.at(0).elementId, id);
  EXPECT_EQ(records[0].body.wires[0].polylines[0].points.size(), 2U);
  // The host's two points replace the drawn ones only; the record still knows the exact circle.
  EXPECT_EQ(records[0].body.wires[0].polylines[0].shape.kind, ExactShape::kCircle);
  EXPECT_EQ(part.inside->graphicRecords.at(records[0].feature).parent,
            part.inside->GetBodyFeatureId(HostPart::kSet));

  CKvWCompositeCurve chain;
  for (const KvWVector& end : {kX, kY, kZ}) chain.AddLineData({}, end);
  const auto body = static_cast<std::uint32_t>(chain.CreateEntity(nullptr, false));
  // The list must have one polyline per segment, so two are refused for a chain of three.
  EXPECT_EQ(chain.SetVisualData(2, list), -5006);
  EXPECT_EQ(chain.SetVisualData(3, list), 0);
  // The one-point polyline is skipped rather than refused, so index 1 here is the third segment.
  ASSERT_EQ(records.at(1).body.polylines.size(), 2U);
  EXPECT_EQ(records[1].body.polylines[1].elementId, body - 2);
  // The colour is stored backwards behind a leading 255.
  EXPECT_THAT(records[1].body.polylines[1].color, ElementsAre(255, 3, 2, 1));
}

TEST(Curves, AHostsPolylineReplacesTheCurvesOwnWhateverWasShownInBetween) {
  const HostPart part(kR32, Mode::kInterface, true);
  const auto circle = part.New<CKvWCircle3D>();
  const int id = circle->CreateEntity({}, kXY, 2, 0, 90, nullptr);
  KvWAxisLine axis;
  axis.axisType = 1;
  axis.referenceDirection = kX;
  axis.visibility = KvW_SHOW;
  ASSERT_EQ(circle->SetAxisLine(&axis), 0);
  // Setting the axis line added a visual record but no entry here, so a later polyline still finds
  // the circle's own edge.
  EXPECT_THAT(part.inside->curveCells,
              ElementsAre(::testing::Pair(id, ::testing::Field(&CurveCells::edge, id + 2))))
      << "of the circle alone";

  auto& records = part.inside->visualRecords;
  const int feature = records.front().feature;
  // With this record at the end, the circle's is neither last nor alone, and must be found by its
  // feature.
  records.push_back({.feature = feature - 1});  // as an older body does when it gets its tessellation
  KvWEdgeTess polyline;
  polyline.nPoints = 2;
  float points[] = {2, 0, 0, 0, 2, 0};
  polyline.Coord = points;
  ASSERT_EQ(circle->SetVisualData(&polyline), 0);
  EXPECT_EQ(std::ranges::count(records, feature, &CgrVisualRecord::feature), 1);
  // The circle, its axis line and the record added above; the polyline took the place of the old
  // one instead of adding a fourth.
  EXPECT_EQ(records.size(), 3U);
  // Removes the made-up record before the part is destroyed.
  records.clear();
}

TEST(Curves, AHostsPolylineEndsWhereTheWholeCurveEnds) {
  const HostPart part(kR32, Mode::kInterface, true);
  const auto chain = [&](bool isClosed) {
    const auto curve = part.New<CKvWCompositeCurve>();
    for (const KvWVector& end : {kX, kY, kZ}) curve->AddLineData({}, end);
    return curve->CreateEntity(nullptr, isClosed);
  };
  // Gives the vertices at the start and end of the whole curve, not of a single segment, so a
  // closed curve names one vertex twice.
  const auto ends = [&](int curve) { return part.inside->curveCells.at(curve).vertices; };
  const int open = chain(false), closed = chain(true);
  const int circle = part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 2, 0, 360, nullptr);
  EXPECT_THAT(ends(open), ElementsAre(open - 12, open - 6));
  EXPECT_THAT(ends(closed), ElementsAre(closed - 10, closed - 10));
  EXPECT_THAT(ends(circle), ElementsAre(circle + 5, circle + 5));
}

TEST(Curves, AHandleMakesOneChainAfterAnother) {
  HostPart part(kR22, Mode::kSession);
  CKvWCompositeCurve chain;
  const auto create = [&](const std::vector<KvWVector>& corners) {
    for (std::size_t i = 0; i < corners.size(); ++i)
      EXPECT_EQ(chain.AddLineData(corners[i], corners[(i + 1) % corners.size()]), 0);
    return chain.CreateEntity(nullptr, true);
  };
  const int square = create({{}, kX, {1, 1, 0}, kY});
  // No segment is added in between, so the handle makes its four segments a second time.
  const int again = create({});
  // The first segment added after a CreateEntity starts a new chain; otherwise this one would have
  // seven edges instead of three.
  const int triangle = create({kX, kY, kZ});
  // A segment without length is refused. The handle still stands for the triangle, so SetColor
  // works, but the next CreateEntity fails.
  EXPECT_EQ(chain.AddLineData(kX, kX), -1);
  EXPECT_EQ(chain.SetColor({255, 0, 0}), 0) << "of the triangle";
  EXPECT_EQ(chain.CreateEntity(nullptr, true), -5029) << "the segment was refused";
  // Shows that the failure doesn't stick: the chain after it has just its own three segments.
  const int last = create({{}, kX, kY});
  part.Read();
  EXPECT_THAT(part.Cells(square), HasCells(0, 4, 4));
  EXPECT_THAT(part.Cells(again), HasCells(0, 4, 4));
  EXPECT_THAT(part.Cells(triangle), HasCells(0, 3, 3));
  EXPECT_THAT(part.Ends(last), ElementsAre(IsAt({}), IsAt({1, 0, 0}), IsAt({1, 0, 0}), IsAt({0, 1, 0}),
                                           IsAt({0, 1, 0}), IsAt({})));
}

TEST(Curves, EarlyReleasesCountTheCellsOfACompositeCurveWith16Bits) {
  const HostPart part(kR19);
  const auto curve = part.New<CKvWCompositeCurve>();
  // x runs from 0 to 65533, which makes 65534 edges and, as the chain stays open, 65535 vertices.
  for (double x = 0; x < 65534; ++x) curve->AddLineData({x, 0, 0}, {x + 1, 0, 0});
  EXPECT_EQ(curve->CreateEntity(nullptr, false), -11000);
}

TEST(Curves, TakeAMaterialBesideTheirParameters) {
  for (const Release release : {kR10, kR13, kR16, kR17, kR18, kR19, kR21, kR32}) {
    SCOPED_TRACE(release);
    HostPart part(release);
    const auto circle = part.New<CKvWCircle3D>();
    const auto ellipse = part.New<CKvWEllipse3D>();
    circle->CreateEntity({}, kXY, 2, 0, 90, nullptr);
    ellipse->CreateEntity({}, kX, kY, 4, 3, 0, 90, nullptr);
    // The list names the base type because the two handles have different pointer types, from
    // which none could be deduced.
    for (SpaceCurveHandle* curve : std::initializer_list<SpaceCurveHandle*>{circle.get(), ellipse.get()}) {
      KvWMaterial material;
      EXPECT_EQ(curve->SetParameter(IntegerParameter("Count")), 0);
      EXPECT_EQ(curve->SetMaterial(&material), 0);
      // A curve takes one material; the second is refused.
      EXPECT_EQ(curve->SetMaterial(&material), -6100);
    }
    // Made after the parameters and materials, so finding its name shows that what follows them
    // can still be read.
    part.New<CKvWPoint3D>()->CreateEntity({}, "Last");
    part.Read();
    EXPECT_THAT(part.Names(), IsSupersetOf({"Circle.1", "Ellipse.1", "Last"}));
  }
}

TEST(Curves, AnAxisLineHasItsOwnLooksAndJournalEntry) {
  const HostPart part;
  const auto circle = part.New<CKvWCircle3D>();
  const int id = circle->CreateEntity({}, kXY, 2, 0, 90, nullptr);
  KvWAxisLine axis;
  axis.layer = 300;
  axis.color = {1, 2, 3};
  axis.visibility = KvW_HIDE;
  axis.axisType = 2;
  axis.referenceDirection = kX;
  // Started after the circle was made, so its own entry stays out of the journal.
  part.StartJournal();
  EXPECT_EQ(circle->SetAxisLine(&axis), 0);
  // The arc takes eleven ids from its own on, so the axis line's records begin at id + 11, and the
  // line itself comes 13 after that.
  const int line = id + 11 + 13;
  EXPECT_EQ(part.Value(line, "VPLine") + part.Value(line, "VPGlobal"), "8EEB84010102038EEA844D2C00");
  EXPECT_THAT(part.Journal(),
              HasSubstr("<VISIBILITY>HIDDEN</VISIBILITY><TYPE>NORMAL_TO_REFERENCE_DIRECTION</TYPE>"));
}

}  // namespace
}  // namespace norvlumo::testing
