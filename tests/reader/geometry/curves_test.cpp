#include <ctime>

#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/geometry/curves/laws.h"
#include "tests/reader/geometry/geometry_checks.h"
#include "tests/reader/geometry/hand_made_geometry.h"
#include "tests/reader/geometry/vector_matchers.h"

namespace norvlumo::testing {
namespace {

using numerics::IsAt;
using numerics::kFullTurn;
using numerics::kPi;
using numerics::LiesWithin;
using numerics::ToVec3;
using numerics::Vec3;

Law LinearLaw(double a, double b) { return {LawKind::kLinear, {a, b}, {}}; }
Law CosineLaw(double amplitude, double phase, double frequency) {
  return {LawKind::kCosine, {amplitude, phase, frequency, 0}, {}};
}
// (t - 2)², by its origin.
Law SquareLaw() { return {LawKind::kPolynomial, {0, 0, 1, 2}, {}}; }

class Curves : public ::testing::Test, public HandMadeGeometry {
protected:
  Id HelixByPitch(double radius, double pitch, double turns, double widening = 0) {
    return Add<SpiralData>(record_type::kHelix, {}, [&](auto& d) {
      d.axis = {0, 0, 1};
      d.reference = {radius, 0, 0};
      d.values = {pitch, 0, turns * kFullTurn * radius, widening};
      d.sense = 1;
    });
  }
  Id Winding(const std::vector<Id>& laws) {
    return Add<SpiralData>(record_type::kSpiral, laws, [&](auto& d) {
      d.axis = {0, 0, 1};
      d.reference = {1, 0, 0};
      d.values = {1, 1, 1, 0};
      d.sense = -1;
      d.range = {10, 50};
    });
  }
  Id Spiral() {
    const auto law = [&](double start, double end) {
      return Add<LinearLawData>(record_type::kLinearLaw, {}, [&](auto& d) {
        d.startValue = start;
        d.endValue = end;
      });
    };
    return Winding({law(1, 3), Add(record_type::kTwoValueLaw), law(0, kFullTurn)});
  }
  Id HelixByLaws(const Law& radius = {LawKind::kCombination, {1, 5}, {SquareLaw()}}) {
    const auto law = [&](const Law& of) {
      return Add<FunctionLawData>(record_type::kFunctionLaw, {}, [&](auto& d) { d.law = of; });
    };
    const Id helix = Winding({law(radius), law(LinearLaw(0, 3)), law(LinearLaw(0, 4 * kFullTurn))});
    return EndAt(4, helix);
  }
  // By its points.
  Id EndAt(double end, Id helix) {
    const auto point = [&](double t) {
      return Add<CurvePointData>(record_type::kPointOnCurve, {}, [&](auto& d) { d.items = {{1, t}}; });
    };
    SetReferences(helix, {helix, point(0), point(end)});
    return helix;
  }
  Id Equations(const Law& u, const Law& v) {
    return Add<EdgeEquCurveData>(record_type::kEdgeEquCurve, {Plane()}, [&](auto& d) {
      d.range = d.lawRange = {0.5, 7};
      d.uLaw = u;
      d.vLaw = v;
    });
  }
  Id Procedural(Id basis, std::int32_t kind, const Coordinates& direction, double axisSense = 1) {
    return Add<ProcCurveData>(record_type::kProcCurve, {Add(record_type::kCurveLink, {basis})}, [&](auto& d) {
      d.kind = kind;
      d.offset = 0.2;
      d.direction = direction;
      d.frame = {{{{0, 1, 0}, {-1, 0, 0}, {0, 0, axisSense}}}, {0, -20, 0}};
    });
  }

  Id Parabola(Id surface) {
    return Add<EdgeParabolaData>(record_type::kEdgeParabola, {surface}, [](auto& d) {
      d.axis = {0.6, 0.8};
      d.secondDirection = {-0.8, 0.6};
      d.focal = 2;
      d.natural = {-9, 9};
    });
  }
  Id Hyperbola(Id surface) {
    return Add<EdgeHyperbolaData>(record_type::kEdgeHyperbola, {surface}, [](auto& d) {
      d.firstAxis = {0.6, 0.8};
      d.secondAxis = {-0.8, 0.6};
      d.semiAxisA = 3;
      d.semiAxisB = 2;
      d.natural = {-9, 5};
    });
  }
  Id Extrusion(Id profile) {
    return Add<ExtrudeData>(record_type::kExtrude, {profile}, [](auto& d) {
      d.direction = {0, 0, 1};
      d.uScale = -2;
      d.uOffset = 3;
    });
  }

  std::vector<Id> OneOfEachKind() {
    return {
        Line({1, 2, 3}, {2, 0, 1}),
        Circle(100),
        Add<EllipseData>(record_type::kEllipse, {},
                         [](auto& d) {
                           d.firstAxis = {0, 1, 0};
                           d.secondAxis = {0, 0, 1};
                           d.majorRadius = 40;
                           d.minorRadius = 0.5;
                           d.radius = d.scale = 2;
                           d.natural = {-1, 4};
                         }),
        Spiral(),
        HelixByPitch(5, 2, 16, 0.1),
        HelixByLaws(),
        Procedural(Polynomial(5, 4), ProcCurveData::kOffset, {0, 0, 1}),
        Procedural(HelixByPitch(5, 2, 0.4), ProcCurveData::kOffsetInFrame, {0, 0, 0}),
        Procedural(EdgeArc(Plane(), 3), ProcCurveData::kOffset, {0, 0, 0}),
        Procedural(Circle(3), ProcCurveData::kTransformed, {}),
        Polynomial(3, 5),
        Polynomial(5, 5),
        BSpline(1, 5, false),
        BSpline(4, 5, true),
        EdgeLine(Cylinder(4), {4 * kFullTurn, 1}, 32),
        EdgeArc(Sphere(9), 0.3),
        Add<EdgeEllipseData>(record_type::kEdgeEllipse, {Plane(-2, 3)},
                             [](auto& d) {
                               d.majorRadius = 4;
                               d.minorRadius = 3;
                               d.axisAngle = 0.6;
                               d.radius = d.scale = 5;
                               d.natural = {-1, 5};
                             }),
        Parabola(Cylinder(9)),
        Hyperbola(Plane()),
        Equations(LinearLaw(0, 1), {LawKind::kAtanCosine, {2, 3, 1.5, 0.2, 1}, {}}),
        Equations({LawKind::kQuotient, {}, {SquareLaw(), LinearLaw(1, 1)}},
                  {LawKind::kComposition, {}, {CosineLaw(2, 1, 1), LinearLaw(3, -1)}}),
        Polynomial(5, 3, {Offset(BSplineSurface(5, 5, true), 0.1)}),
        BSpline(3, 5, false, {Cylinder(3)}),
        BSpline(2, 5, true, {Plane(2, -1)}),
        // The natural u of these surfaces is no linear function of the one that they evaluate.
        EdgeArc(Extrusion(Parabola(Plane())), 1.5),
        EdgeLine(Add(record_type::kDraftSurface, {Extrusion(Hyperbola(Plane()))}), {1, 0.5}, 5),
    };
  }

  static Vec3 At(const CKvCurve& curve, double t, CurveSide side = CurveSide::kAny) {
    double point[3] = {};
    EXPECT_EQ(curve.Eval(t, point, nullptr, nullptr, side), kEvalDone);
    return ToVec3(point);
  }
};

TEST_F(Curves, EveryKindKeepsTheRules) {
  std::set<std::int32_t> types;
  for (const Id id : OneOfEachKind()) {
    const CKvCurve& curve = Curve(id);
    SCOPED_TRACE(::testing::Message() << "type " << curve.GetType() << ", record " << id);
    types.insert(curve.GetType());
    const ParameterRange bounds = curve.GetBounds();
    const InsideSpan at = PlaceInsideSpan(bounds, curve.Spans());
    EXPECT_LT(DerivativeError(curve, at), 1e-6);
    EXPECT_LT(ConversionError(curve, at.t), 1e-12);
    EXPECT_LE(Sag(curve, bounds, 0.1), 0.1);
    EXPECT_LE(Sag(curve, {bounds.end, bounds.start}, 0.01), 0.01);
    for (const double share : {0.0, 0.13, 0.5, 0.77, 1.0}) {
      EXPECT_LE(ProjectionError(curve, bounds, share, 1e-5), 1e-5) << share;
    }
    if (const auto* edge = dynamic_cast<const CKvEdge*>(&curve)) {
      EXPECT_LT(UVBoxError(*edge, bounds).outside, 1e-12);
      EXPECT_LT(UVBoxError(*edge, bounds).loose, 0.01);
    }

    double exact[12], first[3], higher[6], estimated[3] = {};
    ASSERT_EQ(curve.EvalDerivatives(at.t, 3, exact), kEvalDone);
    ASSERT_EQ(curve.Eval(at.t, nullptr, first, higher, CurveSide::kLeft, EvalKey::kThirdDerivative),
              kEvalDone);
    EXPECT_THAT(ToVec3(higher + 3), LiesWithin(1e-9, ToVec3(exact + 9)));
    curve.EvalNumericDerivatives(at.t, nullptr, estimated, nullptr, nullptr, 0.001,
                                 numerics::Scheme::kCentral, true);
    EXPECT_THAT(ToVec3(estimated), LiesWithin(1e-5, ToVec3(first)));
  }
  EXPECT_EQ(types.size(), 16U);
}

TEST_F(Curves, OrdersNeedTheirKey) {
  const CKvCurve& circle = Curve(Circle(2));
  double out[3 * 33];
  EXPECT_EQ(circle.EvalDerivatives(1, -1, out), kEvalBadOrder);
  EXPECT_EQ(circle.EvalDerivatives(1, 4, out), kEvalOrderTooHigh);
  EXPECT_EQ(circle.EvalDerivatives(1, 32, out, CurveSide::kAny, EvalKey::kOrderLimit), kEvalOrderTooHigh);
  const CKvCurve& offset = Curve(Procedural(Circle(2), ProcCurveData::kOffset, {0, 0, 1}));
  ASSERT_EQ(offset.EvalDerivatives(0, 31, out, CurveSide::kAny, EvalKey::kOrderLimit), kEvalDone);
  EXPECT_THAT(ToVec3(out + 3 * 5), IsAt(0, 2.2, 0));
  EXPECT_TRUE(circle.IsPeriodic());
}

TEST_F(Curves, EachKindHasItsRuleAfterTheEnd) {
  const struct {
    Id id;
    bool extendsWithoutSide, extendsWithSide, stopsBeforeStart;
  } cases[] = {{Polynomial(3, 2), true, true, false},
               {Polynomial(3, 2, {Plane()}), false, true, false},
               {BSpline(2, 2, false), true, true, true},
               {BSpline(2, 2, false, {Plane()}), false, false, true}};
  for (const auto& c : cases) {
    const CKvCurve& curve = Curve(c.id);
    SCOPED_TRACE(curve.GetType());
    EXPECT_EQ(PointDistance(At(curve, 2.5), At(curve, 2)) > 0.1, c.extendsWithoutSide);
    EXPECT_EQ(PointDistance(At(curve, 2.5, CurveSide::kRight), At(curve, 2)) > 0.1, c.extendsWithSide);
    double point[3];
    curve.EvalDerivatives(2.5, 0, point);
    EXPECT_THAT(ToVec3(point), LiesWithin(1e-12, At(curve, 2)));
    curve.EvalDerivatives(-0.5, 0, point);
    EXPECT_EQ(PointDistance(ToVec3(point), At(curve, 0)) < 1e-12, c.stopsBeforeStart);
  }
}

TEST_F(Curves, SideReachesTheKnotsOfTheSurface) {
  const Id surface = BSplineSurface(1, 1, false);
  const Id backwards = EdgeLine(surface, {-1, 0}, 3);
  Change<EdgeLineData>(backwards).origin = {3, 0.5};
  double before[3], after[3], low[3], high[3];
  Curve(backwards).Eval(2, nullptr, before, nullptr, CurveSide::kLeft);
  Curve(backwards).Eval(2, nullptr, after, nullptr, CurveSide::kRight);
  Surface(surface).Eval(0.9, 0.5, nullptr, low);
  Surface(surface).Eval(1.1, 0.5, nullptr, high);
  EXPECT_THAT(ToVec3(before), LiesWithin(1e-12, -ToVec3(high)));
  EXPECT_THAT(ToVec3(after), LiesWithin(1e-12, -ToVec3(low)));
}

TEST_F(Curves, SpiralsAndHelices) {
  const auto& spiral = Curve<CKvSpiral>(Spiral());
  EXPECT_THAT(At(spiral, kPi / 2), IsAt(0, -1.5, 0));
  EXPECT_DOUBLE_EQ(spiral.ToNaturalParameter(kFullTurn), 50);
  EXPECT_DOUBLE_EQ(spiral.ToNaturalParameter(kFullTurn, true), 40);

  const auto& byPitch = Curve<CKvHelix>(HelixByPitch(2, 10, 3, 1));
  EXPECT_THAT(At(byPitch, 2 * kFullTurn), IsAt(3, 0, 10));
  EXPECT_DOUBLE_EQ(byPitch.GetHeight(), 30);
  EXPECT_DOUBLE_EQ(byPitch.GetTaperAngle(), std::atan(0.1));
  // Neither the empty range nor the pitch 0 enters a quotient.
  EXPECT_THAT(At(Curve(HelixByPitch(2, 0, 0, 1)), 2 * kFullTurn), IsAt(3, 0, 0));
  EXPECT_DOUBLE_EQ(Curve<CKvHelix>(HelixByPitch(2, 0, 3)).GetTurnCount(), 3);
  EXPECT_DOUBLE_EQ(Curve<CKvHelix>(EndAt(8 * kFullTurn, HelixByPitch(2, 10, 0.5))).GetTurnCount(), 4);

  const auto& byLaws = Curve<CKvHelix>(HelixByLaws());
  EXPECT_THAT(At(byLaws, 1), IsAt(6, 0, 3));
  EXPECT_DOUBLE_EQ(byLaws.GetStartPitch(), 0.75);
  EXPECT_DOUBLE_EQ(byLaws.GetTurnCount(), 16);
  EXPECT_DOUBLE_EQ(Curve<CKvHelix>(HelixByLaws(LinearLaw(2, 1))).GetTaperAngle(), std::atan(1. / 3));
}

TEST_F(Curves, OffsetsTakeTheirSide) {
  const Id line = Line({0, 0, 0}, {1, 0, 0});
  EXPECT_THAT(At(Curve(Procedural(line, ProcCurveData::kOffset, {0, 0, 1})), 1), IsAt(1, -0.2, 0));
  EXPECT_THAT(At(Curve(Procedural(line, ProcCurveData::kTransformed, {})), 1), IsAt(0, -19, 0));
  // The fixed direction opposes the sense about the axis, which only a left-handed frame corrects.
  const Id upright = Line({0, -19, 0}, {0, 0, 1});
  EXPECT_THAT(At(Curve(Procedural(upright, ProcCurveData::kOffsetInFrame, {1, 0, 0})), 0), IsAt(0, -18.8, 0));
  EXPECT_THAT(At(Curve(Procedural(upright, ProcCurveData::kOffsetInFrame, {-1, 0, 0}, -1)), 0),
              IsAt(0, -18.8, 0));
  EXPECT_FALSE(Curve(Procedural(line, ProcCurveData::kOffset, {1, 0, 0})).PointAt(1));
}

TEST_F(Curves, Projection) {
  double t = 0;
  const CKvCurve& circle = Curve(Circle(10));
  EXPECT_TRUE(circle.ProjectPoint(Coordinates{0, 10.05, 0}.data(), t, 0.001));
  EXPECT_NEAR(t, kPi / 2, 1e-6);
  EXPECT_TRUE(Curve(Circle(0.01)).ProjectPoint(Coordinates{0.03, 0.04, 0}.data(), t, 1e-6));
  EXPECT_NEAR(t, std::atan2(4, 3), 1e-5);
  EXPECT_FALSE(circle.ProjectPoint(Coordinates{0, 10.2, 0}.data(), t, 0.001));
  EXPECT_TRUE(circle.InvertPoint(Coordinates{-10, 0, 0}.data(), 2.5, t, 1e-4));
  EXPECT_NEAR(t, kPi, 1e-5);

  EXPECT_TRUE(Curve(EdgeLine(Plane(2, 3), {1, 1}, 1)).ProjectPoint(Coordinates{10, 15, 0}.data(), t, 0.001));
  EXPECT_DOUBLE_EQ(t, 5);
  const CKvCurve& line = Curve(Line({0, 0, 0}, {1, 0, 0}));
  EXPECT_TRUE(line.ProjectPointInRange(Coordinates{15, 0, 0}.data(), 0, 10, t, 0.001));
  EXPECT_DOUBLE_EQ(t, 15);
  EXPECT_FALSE(Curve(Line({0, 0, 0}, {0, 0, 0})).ProjectPoint(Coordinates{}.data(), t, 0.001));

  const Coordinates nowhere{std::numeric_limits<double>::quiet_NaN(), 0, 0};
  EXPECT_FALSE(line.ProjectPointInRange(nowhere.data(), 0, 10, t, 0.001));
  EXPECT_DOUBLE_EQ(t, 15);
}

// Beside the curve there is no parameter with the distance 0, and the search for one must not lead away by
// whole turns.
TEST_F(Curves, ProjectionStaysWhereThePointIs) {
  const CKvCurve& circle = Curve(Circle(1));
  double t = 0;
  for (int i = 1; i < 100; ++i) {
    const double angle = kFullTurn * i / 100;
    const Coordinates beside{1.09 * std::cos(angle), 1.09 * std::sin(angle), 0};
    ASSERT_TRUE(circle.ProjectPointInRange(beside.data(), 0, kFullTurn, t, 0.1));
    EXPECT_NEAR(t, angle, 0.1);
  }
  // Vertices can lie a little beyond the range.
  const Coordinates beyond{std::cos(2.05), std::sin(2.05), 0};
  EXPECT_TRUE(circle.ProjectPointInRange(beyond.data(), 1, 2, t, 0.001));
  EXPECT_NEAR(t, 2.05, 0.001);
}

// It gains speed on its way.
TEST_F(Curves, ProjectionBeyondTheRangeOfAStraightCurve) {
  const CKvCurve& curve = Curve(Equations(SquareLaw(), LinearLaw(0, 0)));
  double t = 0;
  EXPECT_TRUE(curve.ProjectPointInRange(Coordinates{9, 0, 0}.data(), 3, 4, t, 0.001));
  EXPECT_NEAR(t, 5, 1e-4);
}

// Not after all the points that are allowed.
TEST_F(Curves, AreRefusedAtOnceWhenNoPolylineCanFollowThem) {
  const CKvCurve& tooLong = Curve(Line({0, 0, 0}, {1e14, 0, 0}));
  const CKvCurve& tooCoarse = Curve(Circle(1e63));
  const CKvCurve& woundUp = Curve(EdgeLine(Cylinder(35), {1, 0}, 1e7));
  KvPolyline polyline;
  double t = 0;
  const std::clock_t start = std::clock();
  for (int round = 0; round < 20; ++round) {
    EXPECT_EQ(tooLong.Discretize(0, 10, polyline, 1e6, 0.1), kNotFound);
    EXPECT_EQ(tooCoarse.Discretize(0, 6e63, polyline, 1e300, 0.1), kNotFound);
    EXPECT_EQ(woundUp.Discretize(0, 1e7, polyline, 1e6, 0.001), kNotFound);
    EXPECT_FALSE(woundUp.ProjectPoint(Coordinates{0, 0, 5}.data(), t, 0.001));
  }
  EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
}

TEST_F(Curves, PolylinesKeepTheirLimits) {
  const CKvCurve& line = Curve(Line({0, 0, 0}, {1, 0, 0}));
  KvPolyline polyline;
  ASSERT_EQ(line.Discretize(0, 10, polyline, 1e6, 1e-9), 0);
  EXPECT_EQ(polyline.points.size(), 2U);
  ASSERT_EQ(line.Discretize(0, 10, polyline, 3, 1), 0);
  EXPECT_THAT(polyline.parameters, ::testing::ElementsAre(0, 2.5, 5, 7.5, 10));
  ASSERT_EQ(line.Discretize(4, 4, polyline, 3, 1), 0);
  EXPECT_THAT(polyline.parameters, ::testing::ElementsAre(4, 4));
  for (const double bad : {0.0, -1.0, std::nan("")}) {
    EXPECT_EQ(line.Discretize(0, 10, polyline, bad, 1), kNotFound);
    EXPECT_EQ(line.Discretize(0, 10, polyline, 1, bad), kNotFound);
  }
  // A corner at a knot costs no further points.
  ASSERT_EQ(Curve(BSpline(1, 5, false)).Discretize(0, 5, polyline, 1e6, 1e-6), 0);
  EXPECT_EQ(polyline.points.size(), 6U);

  double next = 10;
  EXPECT_EQ(line.RefineStep(0, next, nullptr, 3, 1), 0);
  EXPECT_EQ(line.RefineStep(0, next, nullptr, 3, 1), 1);
  EXPECT_EQ(next, 2.5);
}

TEST_F(Curves, WhatCannotBeEvaluatedFails) {
  const Law unknown{LawKind{8}, {}, {}};
  std::vector<Id> broken{
      Polynomial(4, 2),
      Polynomial(7, 2, {Plane()}),
      BSpline(29, 1, false),
      Line({0, 0, 0}, {1e308, 0, 0}),
      HelixByPitch(0, 1, 1),
      Winding({Add(record_type::kFunctionLaw)}),
      EdgeLine(Add(record_type::kPlane), {1, 0}, 1),
      EdgeArc(Circle(1), 1),
      Equations(LinearLaw(0, 1), {LawKind::kCombination, {1, 1, 0}, {unknown, LinearLaw(0, 1)}}),
      Equations(LinearLaw(0, 1), {LawKind::kPiecewise, {0, 9}, {unknown}}),
      Equations(LinearLaw(0, 1), {LawKind::kPiecewise, {0}, {}}),
      Equations(LinearLaw(0, 1), {LawKind::kPolynomial, std::vector<double>(34), {}}),
      Procedural(Next() + 1, ProcCurveData::kTransformed, {}),  // its own basis
  };
  for (std::int32_t type = 100; type < 200; ++type) {
    if (record_type::IsCurve(type)) broken.push_back(Add(type, {Plane()}));
  }
  for (const Id id : broken) {
    const CKvCurve& curve = Curve(id);
    SCOPED_TRACE(id);
    double out[6] = {1, 1, 1, 1, 1, 1}, t = 0;
    EXPECT_EQ(curve.Eval(2, out), kEvalFailed);
    EXPECT_EQ(out[0], 1);
    EXPECT_NE(curve.EvalDerivatives(2, 1, out), kEvalDone);
    EXPECT_THAT(out, ::testing::Each(0));
    EXPECT_FALSE(curve.ProjectPointInRange(out, 2, 3, t, 0.1));
    EXPECT_FALSE(curve.IsClosed());
  }
}

TEST(Laws, RangesAreThoseOfTheValues) {
  const Law cases[] = {
      SquareLaw(),
      CosineLaw(1, 0.3, -2),
      CosineLaw(1, 0.3, 0),
      {LawKind::kAtanCosine, {-2, 3, 1, 0.5, 1}, {}},
      {LawKind::kCombination, {5}, {}},
      {LawKind::kCombination, {0.5, 0.7, 1}, {CosineLaw(1, 0, 1), CosineLaw(1, 1, 2.5)}},
      {LawKind::kCombination, {1, -1, 0}, {SquareLaw(), LinearLaw(0, 3)}},
      {LawKind::kQuotient, {}, {LinearLaw(1, 0), {LawKind::kPolynomial, {1, 0, 1, 3}, {}}}},
      {LawKind::kComposition, {}, {SquareLaw(), LinearLaw(6, -1)}},
      {LawKind::kPiecewise, {0, 2, 3}, {LinearLaw(0, 1), CosineLaw(2, 0, 1)}},
      {LawKind::kQuotient,
       {},
       {{LawKind::kPiecewise, {0, 2, 9}, {LinearLaw(0, 1), LinearLaw(2, -1)}}, LinearLaw(1, 1)}},
  };
  for (const Law& law : cases) {
    SCOPED_TRACE(&law - cases);
    numerics::Range met{1e300, -1e300};
    for (int i = 500; i <= 7000; ++i) {
      numerics::Derivatives<double> value(0);
      ASSERT_TRUE(EvalLawDerivatives(law, i / 1000.0, CurveSide::kAny, ModeOfEval(), value));
      met.Add(value[0]);
    }
    const numerics::Range range = LawRange(law, {0.5, 7}).value();
    EXPECT_NEAR(met.low - range.low, 1e-6, 1e-6 + 1e-14);
    EXPECT_NEAR(range.high - met.high, 1e-6, 1e-6 + 1e-14);
  }
}

TEST(Laws, PiecewiseOneGoesOnInEvalAlone) {
  const Law law{LawKind::kPiecewise, {0, 1, 2}, {LinearLaw(7, 0), SquareLaw()}};
  const auto value = [&](double t, CurveSide side, EvalMode mode) {
    numerics::Derivatives<double> out(0);
    EXPECT_TRUE(EvalLawDerivatives(law, t, side, mode, out));
    return out[0];
  };
  EXPECT_EQ(value(6, CurveSide::kAny, ModeOfEval()), 9);
  EXPECT_EQ(value(6, CurveSide::kAny, {}), 1);
  EXPECT_EQ(value(1, CurveSide::kAny, {}), 4);
  EXPECT_EQ(value(1, CurveSide::kLeft, {}), 7);
}

}  // namespace
}  // namespace norvlumo::testing
