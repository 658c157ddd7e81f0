/*
 * Checks drawing geometry made from two hand-built sources: sketch features with a block of
 * numbers, and edge records in the entity table. A test on features adds them, calls Open() and
 * turns them into typed items with Item(); tests on records alone fill a record and read it with
 * OfLastRecord() without opening. The expected numbers come from closed forms such as circles and
 * parabolas, and kTurned shows what a view transform does to points, tangents and parameters.
 * Refusals are tested too: unusable numbers, short blocks and high degrees must come back as a
 * status.
 */
#include <numbers>

#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/drawing/geometry/item_factory.h"
#include "tests/reader/drawing/made_drawing.h"

namespace norvlumo::testing {
namespace {

using namespace drawing;
using std::numbers::pi;
using ::testing::ElementsAre;

class DrawingGeometry : public MadeDrawing {
protected:
  template <typename Class>
  const Class& Item(const CKvSpecObject* element, const DrwViewTransform& transform = {}) {
    // The reference stays valid when items_ grows, because only the owning pointers move. An item
    // of another class makes the cast throw, which fails the test; where null is the expected
    // answer, CreateGeometry must be called directly.
    return dynamic_cast<const Class&>(*items_.emplace_back(CreateGeometry(element, transform)));
  }
  template <typename Class>
  const Class& OfLastRecord() {
    // Reads whichever record was added last, so call it before the next AddRecord. The item sees
    // later changes to that record's data; the tests on degrees rely on this.
    return dynamic_cast<const Class&>(*items_.emplace_back(CreateGeometry(nullptr, table_.entities.back())));
  }
  static DrwPoint At(const CKvDrw2DCurve& curve, double t, int order = 0) {
    // The order is an index into the jet: 0 is the point, 1 the first derivative and 2 the second,
    // so nothing above 2 may be passed.
    std::array<DrwPoint, 3> jet{};
    EXPECT_EQ(curve.Evaluate(t, &jet[0], &jet[1], &jet[2]), CKV_DONE);
    return jet[static_cast<std::size_t>(order)];
  }

  // Declared in the derived class, so the items are destroyed before the document and the table of
  // the base.
  std::vector<std::unique_ptr<CKvDrwGeomEntity>> items_;
};

// A negative sense runs a line backwards: its range 2 to 5 becomes 5 to 2, and it ends at (2, 1).
// Circles and ellipses keep a growing range instead: a negative sense swaps their two angles, and
// an end that is not above the start goes up by a full turn.
TEST_F(DrawingGeometry, SketchedCurvesRunByTheirSenseAndFollowATransform) {
  struct Case {
    SpecNode& element;
    double start, end;
    DrwPoint last;
  };
  // A circle's block holds centre, rotation, radius, two angles and the sense. The rotation is
  // added to the angles: pi / 2 and 0, turned by pi / 2 and swapped, run from pi / 2 to pi. An
  // ellipse has two radii, and its rotation acts on the points but not on the parameters. Ends
  // only 1e-15 apart count as equal and make a full turn, while 1e-6 stays a tiny arc.
  const Case cases[] = {
      {Sketched(spec_type::kSketchLine, {0, 1, 1, 0, 2, 5, -1}), 5, 2, {2, 1}},
      {Sketched(spec_type::kSplineTangent, {0, 1, 1, 0, 2, 5, 0}), 2, 5, {5, 1}},
      {Sketched(spec_type::kSketchCircle, {1, 0, 0, 2, 0, 0, 1}), 0, 2 * pi, {3, 0}},
      {Sketched(spec_type::kSketchCircle, {1, 0, 0, 2, 1.5 * pi, pi / 2, 1}), 1.5 * pi, 2.5 * pi, {1, 2}},
      {Sketched(spec_type::kSketchCircle, {1, 0, 0, 2, 1.5 * pi, pi / 2, -1}), pi / 2, 1.5 * pi, {1, -2}},
      {Sketched(spec_type::kSketchCircle, {1, 0, pi / 2, 2, pi / 2, 0, -1}), pi / 2, pi, {-1, 0}},
      {Sketched(spec_type::kSketchCircle, {1, 0, 0, 2, pi, pi + 1e-15, 1}), pi, 3 * pi, {-1, 0}},
      {Sketched(spec_type::kSketchCircle, {1, 0, 0, 2, pi, pi + 1e-6, 1}), pi, pi + 1e-6, {-1, -2e-6}},
      {Sketched(spec_type::kSketchEllipse, {1, 0, pi / 2, 2, 1, pi / 2, 2, -1}), 2, 2.5 * pi, {0, 0}},
      {Sketched(spec_type::kSketchEllipse, {1, 0, 0, 2, 1, pi + 1e-15, pi, -1}), pi, 3 * pi, {-1, 0}},
  };
  Open();
  for (const auto& [element, start, end, last] : cases) {
    SCOPED_TRACE(element.Id());
    const auto &curve = Item<CKvDrw2DCurve>(element), &turned = Item<CKvDrw2DCurve>(element, kTurned);
    EXPECT_DOUBLE_EQ(Get(curve, &CKvDrw2DCurve::GetStartParameter), start);
    EXPECT_DOUBLE_EQ(Get(curve, &CKvDrw2DCurve::GetEndParameter), end);
    EXPECT_THAT(At(curve, end), IsAt(last[0], last[1]));
    // The turned curve is asked for its own end, as a transform can change the parameters. By
    // kTurned a point (x, y) lands on ((10 - y) / 2, x / 2).
    EXPECT_THAT(At(turned, Get(turned, &CKvDrw2DCurve::GetEndParameter)),
                IsAt((10 - last[1]) / 2, last[0] / 2));
    // Central differences over 2e-5 check the derivatives: points give the first, first
    // derivatives give the second. The parameter 1 lies outside ranges such as 2 to 5, so curves
    // must evaluate beyond their ends as well.
    for (const int order : {0, 1}) {
      const DrwPoint before = At(curve, 1 - 1e-5, order), after = At(curve, 1 + 1e-5, order);
      EXPECT_THAT(At(curve, 1, order + 1),
                  IsAt((after[0] - before[0]) / 2e-5, (after[1] - before[1]) / 2e-5));
    }
    EXPECT_TRUE(Get(curve, &CKvDrwGeomEntity::IsSketchGeometry));
  }
}

TEST_F(DrawingGeometry, BoxesOfConicsHoldTheExtremesThatTheyPass) {
  // An arc from 45 to 225 degrees, moved back by a thousand turns. It passes the top and the left
  // extreme, so the box reaches y = 1 and x = -1, while the other two sides come from its ends.
  SpecNode& half =
      Sketched(spec_type::kSketchCircle, {0, 0, 0, 1, pi / 4 - 2000 * pi, 1.25 * pi - 2000 * pi, 1});
  SpecNode& upright = Sketched(spec_type::kSketchEllipse, {0, 0, pi / 2, 2, 1, 0, 0, 1});
  // Equal ends make a full ellipse. Turned by 45 degrees, its half extent is sqrt((2² + 1²) / 2) =
  // sqrt(2.5) both ways.
  SpecNode& oblique = Sketched(spec_type::kSketchEllipse, {0, 0, pi / 4, 2, 1, 1, 1, 1});
  // Near 1e300 adding a full turn no longer changes a double, so the extremes cannot be found by
  // stepping from turn to turn. The test asks for an answer that stays within the radius.
  SpecNode& huge = Sketched(spec_type::kSketchCircle, {0, 0, 0, 1, -1e300, 1e300, 1});
  SpecNode& endless = Sketched(spec_type::kSketchCircle, {0, 0, 0, 1, 0, INFINITY, 1});
  Open();
  const auto boxOf = [&](SpecNode& element, CKv_ERROR status = CKV_DONE) {
    return Get(Item<CKvDrw2DConic>(element), &CKvDrw2DConic::GetBoundingBox, status);
  };
  const double root = std::sqrt(0.5), reach = std::sqrt(2.5);
  EXPECT_THAT(boxOf(half), Spans(-1, root, -root, 1));
  EXPECT_THAT(boxOf(upright), Spans(-1, 1, -2, 2));
  EXPECT_THAT(boxOf(oblique), Spans(-reach, reach, -reach, reach));
  EXPECT_LE(boxOf(huge).xMax, 1);
  boxOf(endless, CKV_NOTHING);
}

// The limit is on the size of a coordinate: 999999 still has a box, and 1e6 of either sign has
// none. The edge runs backwards, yet its box has its sides in order.
TEST_F(DrawingGeometry, OnlyWhatIsAMillionAwayHasNoBox) {
  SpecNode &far = Sketched(spec_type::kSketchPoint, {999999, -20000}),
           &remote = Sketched(spec_type::kSketchPoint, {0, -1e6});
  SpecNode& edge = Sketched(spec_type::kSketchLine, {0, 5, 1, 0, 20000, 999999, -1});
  SpecNode& unbounded = Sketched(spec_type::kSketchLine, {0, 5, 1, 0, -1e6, 1e6, 1});
  Open();
  EXPECT_THAT(Get(Item<CKvDrw2DPoint>(far), &CKvDrw2DPoint::GetBoundingBox),
              Spans(999999, 999999, -20000, -20000));
  EXPECT_THAT(Get(Item<CKvDrw2DLine>(edge), &CKvDrw2DLine::GetBoundingBox), Spans(20000, 999999, 5, 5));
  Get(Item<CKvDrw2DPoint>(remote), &CKvDrw2DPoint::GetBoundingBox, CKV_NOTHING);
  Get(Item<CKvDrw2DLine>(unbounded), &CKvDrw2DLine::GetBoundingBox, CKV_NOTHING);
}

TEST_F(DrawingGeometry, WhatHasNoShapeGivesAStatus) {
  // Six numbers where a circle needs seven; the sense is missing.
  SpecNode& shortArc = Sketched(spec_type::kSketchCircle, {0, 0, 0, 1, 0, 1});
  SpecNode& point = Sketched(spec_type::kSketchPoint, {2, 0});
  SpecNode &nowhere = Sketched(spec_type::kSketchPoint, {2, NAN}),
           &endless = Sketched(spec_type::kSketchPoint, {INFINITY, 0});
  SpecNode& line = Sketched(spec_type::kSketchLine, {0, NAN, 1, 0, 0, 1, 1});
  SpecNode& arc = Sketched(spec_type::kSketchCircle, {0, 0, 0, NAN, 0, 1, 1});
  // Only the last parameter is unusable, yet even the centre is refused: a block is taken as a
  // whole or not at all.
  SpecNode& ellipse = Sketched(spec_type::kSketchEllipse, {0, 0, 0, 2, 1, 0, NAN, 1});
  // The foreign feature has the index of a sketched line but sits in the drafting catalog, so the
  // catalog must take part in the choice of a class.
  SpecNode &nurbs = Sketched(spec_type::kSketchNurbs), &conic = Sketched(spec_type::kSketchConic),
           &foreign = Feature({catalogs::kDrafting, spec_type::kSketchLine.index});
  Open();
  Get(Item<CKvDrw2DArc>(shortArc), &CKvDrw2DArc::GetCenter, CKV_VALUE_MISSING);
  EXPECT_EQ(Item<CKvDrw2DArc>(shortArc).Evaluate(0, nullptr), CKV_VALUE_MISSING);
  Get(Item<CKvDrw2DPoint>(point, {.divisor = 0}), &CKvDrw2DPoint::GetPoint, CKV_VALUE_MISSING);
  for (SpecNode* without : {&nowhere, &endless})
    Get(Item<CKvDrw2DPoint>(*without), &CKvDrw2DPoint::GetPoint, CKV_VALUE_MISSING);
  Get(Item<CKvDrw2DLine>(line), &CKvDrw2DLine::GetOrigin, CKV_VALUE_MISSING);
  Get(Item<CKvDrw2DArc>(arc), &CKvDrw2DArc::GetRadius, CKV_VALUE_MISSING);
  Get(Item<CKvDrw2DEllipse>(ellipse), &CKvDrw2DEllipse::GetCenter, CKV_VALUE_MISSING);
  Get(Item<CKvDrw2DBSplineCurve>(nurbs), &CKvDrw2DBSplineCurve::GetKnots, CKV_OBJECT_MISSING);
  // Both calls give null, which Item() would dereference.
  EXPECT_FALSE(CreateGeometry(conic) || CreateGeometry(foreign));

  AddRecord<SurfacePointData>(12).parameters = {0, NAN};
  Get(OfLastRecord<CKvDrw2DPoint>(), &CKvDrw2DPoint::GetPoint, CKV_VALUE_MISSING);
  AddRecord<EdgeArcData>(151).scale = 1;
  Get(OfLastRecord<CKvDrw2DArc>(), &CKvDrw2DArc::GetStartAngle, CKV_WRONG_VALUE);
  // This function has no status to return, so an arc without usable data answers 0.
  EXPECT_EQ(OfLastRecord<CKvDrw2DArc>().AngleFromParameter(1), 0);
  // A single breakpoint bounds no segment, so there is nothing to evaluate.
  AddRecord<EdgePolynomialCurveData>(160).knots.breakpoints = {1};
  EXPECT_EQ(OfLastRecord<CKvDrw2DCurve>().Evaluate(1, nullptr), CKV_OBJECT_MISSING);
}

TEST_F(DrawingGeometry, RecordsHaveTheirScale) {
  auto& line = AddRecord<EdgeLineData>(150);
  // The parameter is multiplied by the scale along the direction: x runs from 1 + 2 * 0 = 1 to 1 +
  // 2 * 3 = 7.
  line.origin = {1, 1}, line.direction = {1, 0}, line.scale = 2, line.range = {0, 3};
  EXPECT_THAT(Get(OfLastRecord<CKvDrw2DLine>(), &CKvDrw2DLine::GetBoundingBox), Spans(1, 7, 1, 1));
  auto& arc = AddRecord<EdgeArcData>(151);
  // The angle is the parameter times scale / radius: pi * 2 / 4 = pi / 2. ParameterFromAngle must
  // take that back to pi.
  arc.radius = 4, arc.scale = 2, arc.natural = {0, pi};
  EXPECT_DOUBLE_EQ(Get(OfLastRecord<CKvDrw2DArc>(), &CKvDrw2DArc::GetEndAngle), pi / 2);
  EXPECT_DOUBLE_EQ(OfLastRecord<CKvDrw2DArc>().ParameterFromAngle(pi / 2), pi);
  EXPECT_FALSE(Get(OfLastRecord<CKvDrw2DArc>(), &CKvDrw2DArc::IsSketchGeometry));
}

TEST_F(DrawingGeometry, APolynomialCurveEndsAtItsLastKnot) {
  auto& data = AddRecord<EdgePolynomialCurveData>(160);
  // Breakpoints 0, 1 and 3 bound two segments, and the table has a point and a derivative for each
  // breakpoint.
  data.knots = {3, 0, {0, 1, 3}, {4, 2, 4}};
  data.table = {2, 3, {0, 0, 1, 1, 3, 9, /* derivatives */ 1, 0, 1, 2, 1, 6}};  // (t, t²)
  const auto& curve = OfLastRecord<CKvDrw2DPolynomialCurve>();
  // Segments count from 1, and the local parameter starts at the segment's left knot. Below the
  // first knot the first segment is extended, so -1 stays -1. Past the last knot, and for NaN, the
  // answer is the end: segment 2 at 3 - 1 = 2.
  for (const auto& [t, segment, local] : {std::tuple{-1.0, 1, -1.0}, {1, 2, 0}, {7, 2, 2}, {NAN, 2, 2}}) {
    std::pair<std::int32_t, double> at;
    curve.LocateSegment(t, at.second, at.first);
    EXPECT_EQ(at, std::pair(segment, local)) << t;
  }
  EXPECT_THAT(At(curve, 2), IsAt(2, 4));
  EXPECT_THAT(At(curve, 2, 2), IsAt(0, 2));

  CKvDrw2DPolynomialCurve::Coefficients y;
  // The curve reads the degree from the record at each call, so the change reaches the existing
  // item. With t = 1 + s, t² is 1 + 2s + s², which gives the coefficients in rising order.
  data.knots.degree = 4;
  EXPECT_EQ(curve.GetYCoefficients(2, y), CKV_DONE);
  EXPECT_THAT(y, ElementsAre(1, 2, 1, 0, 0, 0));
  EXPECT_EQ(curve.GetYCoefficients(3, y), CKV_OUT_OF_RANGE);
  // Degree 6 would need seven coefficients, and the array has six.
  data.knots.degree = 6;
  EXPECT_EQ(curve.GetYCoefficients(1, y), CKV_NOTHING);
  EXPECT_EQ(curve.Evaluate(1, nullptr), CKV_NOTHING);
}

TEST_F(DrawingGeometry, ARationalBSplineIsExactAlsoWhenTransformed) {
  // The unit circle from -45 to 135 degrees.
  const double r = std::sqrt(0.5);
  auto& data = AddRecord<EdgeBSplineCurveData>(170);
  // Multiplicities 3, 2 and 3 give eight full knots, as five poles of degree 2 require.
  data.knots = {2, 0, {0, 1, 2}, {3, 2, 3}};
  data.fullKnots = data.knots.FullKnots();
  // Two quarter circles. The middle pole of each is the corner where the end tangents meet, with
  // the weight cos 45° = r. The corners reach 2r, about 1.41, so a box drawn around the poles
  // would miss the expected 1.
  data.poles = {r, -r, 2 * r, 0, r, r, 0, 2 * r, -r, r};
  data.weights = {1, r, 1, r, 1};
  const auto& curve = OfLastRecord<CKvDrw2DBSplineCurve>();
  EXPECT_THAT(At(curve, 0.5), IsAt(1, 0));
  // A parameter beyond the last knot gives the end point.
  EXPECT_THAT(At(curve, 9), IsAt(-r, r));
  EXPECT_THAT(Get(curve, &CKvDrw2DBSplineCurve::GetBoundingBox), Spans(-r, 1, -r, 1));

  const CKvDrw2DBSplineCurve turned({.transform = kTurned}, &table_.entities.back());
  // The divisor 2 halves the knots together with the lengths, so 0.25 here is 0.5 on the plain
  // curve.
  EXPECT_THAT(Get(turned, &CKvDrw2DBSplineCurve::GetKnots), ElementsAre(0, 0, 0, 0.5, 0.5, 1, 1, 1));
  EXPECT_THAT(Get(turned, &CKvDrw2DBSplineCurve::GetPoles)[1], IsAt(5, r));
  EXPECT_THAT(At(turned, 0.25), IsAt(5, 0.5));
  // Halved lengths over halved parameters leave the first derivative's size alone and only turn
  // it. The second derivative doubles, as the parameter counts twice: 1/2 * 2² = 2.
  EXPECT_THAT(At(turned, 0.25, 1), IsAt(-At(curve, 0.5, 1)[1], 0));
  EXPECT_THAT(At(turned, 0.25, 2), IsAt(0, 2 * At(curve, 0.5, 2)[0]));
  EXPECT_THAT(Get(turned, &CKvDrw2DBSplineCurve::GetBoundingBox), Spans(4.5, 5 + r / 2, -r / 2, 0.5));
  CKvDrw2DBSplineCurve::SpanPolynomial polynomial;
  EXPECT_EQ(curve.GetSpanPolynomial(3, polynomial), CKV_OUT_OF_RANGE);

  // A degree beyond what the evaluation supports must be refused, by the box as well as by the
  // point.
  data.knots.degree = 40;
  EXPECT_EQ(curve.Evaluate(1, nullptr), CKV_NOTHING);
  Get(curve, &CKvDrw2DBSplineCurve::GetBoundingBox, CKV_NOTHING);
}

TEST_F(DrawingGeometry, APolylineLeavesOutTheEndsOfItsBlock) {
  // The 9s are filler that must not show up as points. Ten numbers give the points (1, 2) and (4,
  // 2), seven give one, and a single number gives a count of 0, not a negative one.
  SpecNode &chain = Sketched(spec_type::kSketchPolyline, {9, 9, 1, 2, 4, 2, 9, 9, 9, 9}),
           &stub = Sketched(spec_type::kSketchPolyline, {9}),
           &holed = Sketched(spec_type::kSketchPolyline, {9, 9, NAN, 2, 9, 9, 9});
  Open();
  DrwPoint point;
  EXPECT_EQ(Item<CKvDrw2DPolyLine>(chain, kTurned).GetPoint(1, point), CKV_DONE);
  // kTurned takes (4, 2) to ((10 - 2) / 2, 4 / 2), which is (4, 2) again.
  EXPECT_THAT(point, IsAt(4, 2));
  EXPECT_EQ(Item<CKvDrw2DPolyLine>(chain).GetPoint(2, point), CKV_OUT_OF_RANGE);
  EXPECT_EQ(Item<CKvDrw2DPolyLine>(holed).GetPoint(0, point), CKV_VALUE_MISSING);
  EXPECT_EQ(Get(Item<CKvDrw2DPolyLine>(stub), &CKvDrw2DPolyLine::GetPointCount), 0);
}

TEST_F(DrawingGeometry, ASplineKeepsItsIndexesAndConvertsToACurveThroughItsPoints) {
  SpecNode &first = Sketched(spec_type::kSplinePoint, {0, 0}),
           &middle = Sketched(spec_type::kSplinePoint, {3, 4}),
           &last = Sketched(spec_type::kSplinePoint, {6, 0});
  // The tangent is the second entry of the list, behind a feature of another type. Its direction
  // is (1, 0), and the linked curvature of -0.5 bends to the right.
  middle.Lists(Plain())
      .Lists(Sketched(spec_type::kSplineTangent, {3, 4, 1, 0}))
      .Links("CurvaturePara", {Real(-0.5)});
  SpecNode& sound = Sketched(spec_type::kSketchSpline).Lists(first).Lists(middle).Lists(last);
  // The null entry keeps its place, so the last point is still found at index 2.
  SpecNode& holed = Sketched(spec_type::kSketchSpline).Lists(nullptr).Lists(middle).Lists(last);
  SpecNode& single = Sketched(spec_type::kSketchSpline).Lists(first);
  SpecNode& doubled = Sketched(spec_type::kSketchSpline).Lists(first).Lists(first).Lists(last);
  CKvDrwDocument& document = Open();

  DrwPoint point;
  EXPECT_EQ(Item<CKvDrw2DSplineCurve>(holed).GetPoint(0, point), CKV_VALUE_MISSING);
  EXPECT_EQ(Item<CKvDrw2DSplineCurve>(holed).GetPoint(2, point), CKV_DONE);
  EXPECT_THAT(point, IsAt(6, 0));
  EXPECT_EQ(Item<CKvDrw2DSplineCurve>(holed).GetTangent(2, point), CKV_NO_TANGENT);
  EXPECT_EQ(Item<CKvDrw2DSplineCurve>(holed, kTurned).GetTangent(1, point), CKV_DONE);
  // A tangent is turned only; it is neither moved by 10 nor halved.
  EXPECT_THAT(point, IsAt(0, 1));

  std::unique_ptr<CKvDrw2DBSplineCurve> curve, again;
  // A missing point, a single point and two equal neighbours are refused, and a refusal must leave
  // no record in the table.
  for (SpecNode* refused : {&holed, &single, &doubled})
    EXPECT_EQ(document.ConvertSplineToBSpline(Item<CKvDrw2DSplineCurve>(*refused), curve), CKV_NOTHING);
  EXPECT_TRUE(table_.entities.empty());
  ASSERT_EQ(document.ConvertSplineToBSpline(Item<CKvDrw2DSplineCurve>(sound), curve), CKV_DONE);
  // The table grows under the first curve.
  for (int i = 0; i < 20; ++i) document.ConvertSplineToBSpline(Item<CKvDrw2DSplineCurve>(sound), again);
  // A conversion adds one record: one for the first curve and 20 from the loop.
  EXPECT_EQ(table_.entities.back().tag, 21u);
  // The parameter is the length of the chords: from (0, 0) to (3, 4) it is 5.
  EXPECT_THAT(At(*curve, 5), IsAt(3, 4));
  EXPECT_THAT(At(*curve, Get(*curve, &CKvDrw2DCurve::GetEndParameter)), IsAt(6, 0));
  const double speed = At(*curve, 5, 1)[0];
  // Comparing with the absolute value demands that the curve runs along the tangent, not against
  // it.
  EXPECT_THAT(At(*curve, 5, 1), IsAt(std::abs(speed), 0));
  // At a point where the speed does not change, the second derivative is the curvature times the
  // speed squared, across the tangent.
  EXPECT_THAT(At(*curve, 5, 2), IsAt(0, -0.5 * speed * speed));
}

TEST_F(DrawingGeometry, StylesAreBlackThinAndSolidByDefault) {
  struct Case {
    SpecNode& element;
    CKv_ERROR status;
    DrwGraphicAttributes style;
  };
  // A feature without a record has the default style and still answers CKV_DONE. Where a record is
  // refused, the status says so and the style stays at its defaults.
  const Case cases[] = {
      {Sketched(spec_type::kSketchLine), CKV_DONE, {}},
      {Sketched(spec_type::kSketchLine).Record("VPLine", "80010A141E"), CKV_DONE, {{10, 20, 30}}},
      {Sketched(spec_type::kSketchPoint).Record("VPPoint", "0200180507"), CKV_DONE, {{}, 5, 7}},
      {Sketched(spec_type::kSketchLine).Record("VPLine", "07010A141E"), CKV_NOTHING, {}},
      {Sketched(spec_type::kSketchLine).Record("VPLine", ""), CKV_WRONG_VALUE, {}},
  };
  cases[0].element.Attribute("MngFlgs").SetFlagNibble(1);
  cases[1].element.Attribute("MngFlgs").SetFlagNibble(9);
  Open();
  for (const auto& [element, status, style] : cases) {
    const auto& item = Item<CKvDrwGeomEntity>(element);
    EXPECT_EQ(Get(item, &CKvDrwEntity::GetGraphicAttributes, status), style) << element.Id();
    // Compares addresses, so of the five features only the first, with nibble 1, may count as
    // managed; nibble 9 and a missing attribute do not.
    EXPECT_EQ(Get(item, &CKvDrwGeomEntity::HasManagedFlags), &element == &cases[0].element);
  }
}

TEST_F(DrawingGeometry, AContourGivesTheElementsThatBothItsIdsAndItsCountAllow) {
  // This feature has both a curve and a vector, and the curve decides its class.
  SpecNode& piece = Plain().Links("Curve", {Sketched(spec_type::kSketchLine)}).Reals("VecteurX", {1});
  SpecNode &point = Plain().Reals("VecteurX", {2}), &other = Plain();
  Open();
  CKvDrwContour contour(*other.operator->());
  for (const std::int32_t id : {piece.Id(), point.Id(), other.Id(), 999}) contour.AddElementId(id);
  std::unique_ptr<CKvDrwBreakElement> element;
  // Four ids are there, but the count is still 0, so even the first element is out of range.
  EXPECT_EQ(contour.GetElement(0, element), CKV_OUT_OF_RANGE);
  contour.SetElementCount(9);
  ASSERT_EQ(contour.GetElement(0, element), CKV_DONE);
  EXPECT_TRUE(Get(dynamic_cast<CKvDrwGeomElement&>(*element), &CKvDrwGeomElement::GetCurve));
  ASSERT_EQ(contour.GetElement(1, element), CKV_DONE);
  // The feature stores a single number, and -1 comes back for the second coordinate.
  EXPECT_THAT(Get(dynamic_cast<CKvDrwTessPoint&>(*element), &CKvDrwTessPoint::GetVector), IsAt(2, -1));
  // An existing feature with neither curve nor vector gives CKV_NOTHING, an id without a feature
  // CKV_OBJECT_MISSING. Index 4 is below the count of 9 but past the four ids.
  EXPECT_EQ(contour.GetElement(2, element), CKV_NOTHING);
  EXPECT_EQ(contour.GetElement(3, element), CKV_OBJECT_MISSING);
  EXPECT_EQ(contour.GetElement(4, element), CKV_OUT_OF_RANGE);
}

}  // namespace
}  // namespace norvlumo::testing
