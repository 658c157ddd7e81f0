#include "tests/reader/geometry/geometry_checks.h"
#include "tests/reader/geometry/hand_made_geometry.h"
#include "tests/reader/geometry/vector_matchers.h"

namespace norvlumo::testing {
namespace {

class Surfaces : public ::testing::Test, public HandMadeGeometry {
protected:
  using Vec3 = numerics::Vec3;
  static constexpr double kQuarter = numerics::kPi / 2;

  // Of radius 1 about the z axis, with u = z and the angle start + slope u from the x axis.
  Id Fillet(double start, double slope, double secondRadius = 1) {
    return Add<FilletCRRecordStruct>(record_type::kFilletCR, {}, [&](auto& d) {
      d.knots = Knots(5, 2);
      d.table = Table(10, 2, [&](std::size_t quantity, int order, double u) {
        const numerics::Turn turn(start + slope * u);
        const double z = Wave(0, order, u), factor = secondRadius * std::pow(slope, order), one = order == 0;
        const double row[] = {one, 0, z, factor * turn.Cos(order), factor * turn.Sin(order), z,
                              0,   0, z, start * one + slope * z};
        return row[quantity];
      });
      d.vLimits = {0, 2};
      d.vLength = d.sectionLength = 2;
    });
  }
  Id Revolution(Id profile, double axisSense) {
    return Add<RevolveData>(record_type::kRevolve, {profile}, [&](auto& d) {
      SetAxes(d);
      d.zAxis[2] = axisSense;
      d.uLimits = {{{1, 0.5}, {2, 0.5}}};
      d.vLimits = {0, 12};
      d.vReference = 4;
    });
  }
  Id Extrusion(Id profile) {
    return Add<ExtrudeData>(record_type::kExtrude, {profile}, [&](auto& d) {
      d.direction = {0, 0, 1};
      d.uLimits = {{{1, 0.5}, {2, 0.75}}};
      d.vLimits = {0, 5};
      d.uScale = -2;
      d.uOffset = 3;
    });
  }
  template <typename Data>
  static void SetLimits(Data& d) {
    d.uMin = d.vMin = {1, 0.25};
    d.uMax = d.vMax = {1, 0.75};
  }
  Id Moved(Id support) {
    return Add<LinTrfRecordStruct>(record_type::kLinTrfSurface, {support}, [&](auto& d) {
      SetLimits(d);
      d.transform = {{{{0, 1, 0}, {-1, 0, 0}, {0, 0, 2}}}, {1, 2, 3}};
    });
  }
  // Of the xy plane: the cylinder of radius 5 about the z axis, with the angle u / 2 and the height v.
  Id Bent(Id support) {
    return Add<NonLinTrfRecordStruct>(record_type::kNonLinTrfSurface, {support}, [&](auto& d) {
      SetLimits(d);
      d.parameters = {0.5};
      d.localFrame = {{{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}}}, {5, 0, 0}};
      d.outputFrame = {{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, {0, 0, 0}};
    });
  }

  std::vector<Id> OneOfEachKind() {
    std::vector<Id> ids{
        Plane(2, 3),
        Cylinder(4),
        Add<ConeData>(record_type::kCone, {},
                      [](auto& d) {
                        SetAxes(d);
                        d.angle = 1;
                        d.radius = 3;
                        d.uLimits = d.vLimits = {0, 3};
                        d.vScale = 2;
                        d.vOffset = 0.5;
                      }),
        Sphere(5),
        Add<TorusData>(record_type::kTorus, {},
                       [](auto& d) {
                         SetAxes(d);
                         d.majorRadius = d.uScale = 7;
                         d.minorRadius = d.vScale = 2;
                         d.uLimits = d.vLimits = {0, 3};
                       }),
        Extrusion(Circle(3)),
        Revolution(BSpline(4, 3, true), -1),
        Offset(Offset(BSplineSurface(6, 6, true), 0.2), -0.1),
        Offset(Fillet(1, 0.2), 0.3),
        Fillet(1, 0.2),
        BSplineSurface(3, 1, false),
        BSplineSurface(2, 4, true),
        Add<RuleSurfaceRecordStruct>(record_type::kRuleSurface, {},
                                     [](auto& d) {
                                       d.knots = Knots(5, 3);
                                       d.table = Table(6, 3, Wave);
                                       d.vLimits = d.ruling = {1, 4};
                                     }),
        Moved(Sphere(2)),
        Bent(BSplineSurface(4, 4, false)),
    };
    for (const std::int32_t type : {212, 214, 239, 241, 242, 244, 247, 251})
      ids.push_back(Add(type, {Cylinder(2)}));
    return ids;
  }

  static Vec3 Partial(const CKvSurface& surface, double u, double v, int i = 0, int j = 0,
                      EvalKey key = EvalKey::kNone) {
    double out[48];
    EXPECT_EQ(surface.EvalDerivatives(u, v, i, j, out, false, Quadrant::kAny, key), kEvalDone);
    return numerics::ToVec3(out + 3 * ((i + 1) * (j + 1) - 1));
  }
  static auto IsAt(double x, double y, double z) { return numerics::IsAt(x, y, z); }
  static auto IsNear(const double* values, double tolerance) {
    return numerics::LiesWithin(tolerance, numerics::ToVec3(values));
  }
};

TEST_F(Surfaces, EveryKindKeepsTheRules) {
  std::set<std::int32_t> types;
  for (const Id id : OneOfEachKind()) {
    const CKvSurface& surface = Surface(id);
    SCOPED_TRACE(::testing::Message() << "type " << surface.GetType() << ", record " << id);
    types.insert(surface.GetType());
    const InsideSpan u = PlaceInsideSpan(surface.GetUBounds(), surface.SpansU());
    const InsideSpan v = PlaceInsideSpan(surface.GetVBounds(), surface.SpansV());
    EXPECT_LT(DerivativeError(surface, u, v), 1e-6);
    EXPECT_LT(ConversionError(surface, u.t, v.t), 1e-12);

    double o[16][3], triangle[6][3], robust[8][3] = {};
    ASSERT_EQ(surface.Eval(u.t, v.t, o[0], o[1], o[2], o[3], o[4], o[5], o[6], o[7], o[8], Quadrant::kAny,
                           EvalKey::kThirdDerivative),
              kEvalDone);
    const int orders[16][2] = {{0, 0}, {1, 0}, {0, 1}, {2, 0}, {1, 1}, {0, 2}, {2, 1}, {1, 2},
                               {2, 2}, {3, 0}, {0, 3}, {3, 1}, {1, 3}, {3, 2}, {2, 3}, {3, 3}};
    for (int k = 0; k < 16; ++k)
      EXPECT_THAT(Partial(surface, u.t, v.t, orders[k][0], orders[k][1]), IsNear(o[k], 1e-8));
    ASSERT_EQ(surface.EvalDerivatives(u.t, v.t, 2, 2, triangle[0], true), kEvalDone);
    EXPECT_THAT(numerics::ToVec3(triangle[4]), IsNear(o[4], 1e-10));
    EXPECT_THAT(numerics::ToVec3(triangle[5]), IsNear(o[5], 1e-10));
    ASSERT_EQ(surface.EvalRobust(u.t, v.t, nullptr, robust[0], robust[1], robust[2], robust[3], robust[4],
                                 robust[5], robust[6], robust[7]),
              kEvalDone);
    for (int k = 0; k < 8; ++k) {
      EXPECT_THAT(numerics::ToVec3(robust[k]),
                  IsNear(o[k + 1], 0.02 * (1 + Length(numerics::ToVec3(o[k + 1])))))
          << k;
    }
  }
  EXPECT_EQ(types.size(), 19U);
}

TEST_F(Surfaces, PointsLieWhereTheyShould) {
  const Id upright = Line({2, 0, 0}, {0, 0, 1});
  EXPECT_THAT(Partial(Surface(Revolution(upright, 1)), 3, kQuarter), IsAt(0, 2, 3));
  EXPECT_THAT(Partial(Surface(Revolution(upright, -1)), 3, kQuarter), IsAt(0, 2, 3));
  EXPECT_THAT(Partial(Surface(Moved(Plane())), 1, 0), IsAt(1, 3, 3));
  EXPECT_THAT(Partial(Surface(Bent(Plane())), 2 * kQuarter, 7), IsAt(0, 5, 7));
  EXPECT_THAT(Partial(Surface(Offset(Cylinder(2), -0.5)), kQuarter, 1), IsAt(0, 1.5, 1));
  EXPECT_THAT(Partial(Surface(Fillet(kQuarter, 0)), 0.5, 1), IsAt(std::sqrt(0.5), std::sqrt(0.5), 0.5));
}

TEST_F(Surfaces, BoundsGoThroughSpansAndConversions) {
  const CKvSurface& extrusion = Surface(Extrusion(Polynomial(3, 3)));
  EXPECT_DOUBLE_EQ(extrusion.GetUMin(), -2 * (1.75 - 3));
  EXPECT_DOUBLE_EQ(extrusion.GetUMax(), -2 * (0.5 - 3));

  const Id extended = BSplineSurface(2, 2, false);
  Change<BSplineSurfaceRecordStruct>(extended).u.knots.indexOffset = 1;
  EXPECT_DOUBLE_EQ(Surface(Moved(extended)).GetUMin(), 1.25);
  EXPECT_EQ(Surface(Moved(extended)).GetSpanCountU(), 1);
  EXPECT_EQ(Surface(Add(record_type::kFillet, {extended})).GetSpanCountU(), 3);

  using Kind = CKvSurface::TransformKind;
  double uScale, uOffset, vScale, vOffset;
  EXPECT_EQ(Surface(Plane()).GetParameterTransform(uScale, uOffset, vScale, vOffset), Kind::kIdentity);
  EXPECT_EQ(Surface(Plane(2, 2)).GetParameterTransform(uScale, uOffset, vScale, vOffset), Kind::kOneScale);
  EXPECT_EQ(Surface(Cylinder(4)).GetParameterTransform(uScale, uOffset, vScale, vOffset), Kind::kTwoScales);
  EXPECT_DOUBLE_EQ(uScale, 0.25);
  EXPECT_TRUE(Surface(Cylinder(4)).IsClosedU());
  EXPECT_FALSE(Surface(extended).IsClosedU());
}

TEST_F(Surfaces, TellTheirTrueExtent) {
  const Id cone = Add<ConeData>(record_type::kCone, {}, [](auto& d) {
    d.vLimits = {0, 3};
    d.vOffset = -20;
  });
  EXPECT_EQ(Surface(cone).GetVMax(), 3) << "stated without the offset";

  const Id moved = Moved(Extrusion(Polynomial(3, 3)));
  Change<LinTrfRecordStruct>(moved).uMax = {2, 0.75};
  EXPECT_DOUBLE_EQ(Surface(moved).GetUMax(), -2 * (1.75 - 3)) << "in the second span of the profile";

  // The record of the profile states half the circle.
  const Id circle = Circle(2), tube = Extrusion(circle);
  Change<ArcData>(circle).natural.end /= 2;
  auto& limits = Change<ExtrudeData>(tube);
  limits.uScale = 1;
  limits.uOffset = 0;
  limits.uLimits = {{{1, 0}, {1, numerics::kFullTurn * 2}}};
  EXPECT_TRUE(Surface(tube).IsClosedU());
  EXPECT_FALSE(Surface(Add(record_type::kExtrude, {circle})).IsClosedU()) << "it has no record";
}

TEST_F(Surfaces, BeyondTheKnots) {
  const CKvSurface& spline = Surface(BSplineSurface(2, 1, false));
  EXPECT_EQ(spline.PointAt(4, 1), spline.PointAt(3, 1));
  EXPECT_DOUBLE_EQ(spline.PointAt(1, 3).value()[1], 12);
  EXPECT_DOUBLE_EQ(Partial(spline, 1, 3).y, 8);
  double local = 0;
  EXPECT_EQ(spline.LocateSpanU(-1, local), 1);
  EXPECT_EQ(local, 0);

  const CKvSurface& fillet = Surface(Fillet(1, 0));
  EXPECT_NEAR(fillet.PointAt(3, 0).value()[2], 3, 1e-12);
  EXPECT_NEAR(Partial(fillet, 3, 0).z, 2, 1e-12);
  EXPECT_NEAR(Partial(fillet, -1, 0).z, -1, 1e-12);
}

TEST_F(Surfaces, FilletWithoutAngleIsTheLimitOfTheRoundOne) {
  const CKvSurface& fillet = Surface(Fillet(0, 0.1));
  for (const auto& [i, j] : {std::pair{0, 0}, {1, 0}, {0, 1}, {1, 1}, {2, 0}}) {
    EXPECT_THAT(
        Partial(fillet, 0, 0.7, i, j),
        numerics::LiesWithin(2e-4, Partial(fillet, 1e-3, 0.7, i, j) - Vec3{0, 0, i + j == 0 ? 1e-3 : 0}));
  }
  // Rails apart, and the length that newer documents state separately.
  const Id flat = Fillet(0, 0, 3);
  Change<FilletCRRecordStruct>(flat).sectionLength = 4;
  EXPECT_THAT(Partial(Surface(flat), 1, 2), IsAt(1, 0, 1));
  EXPECT_THAT(Partial(Surface(flat), 1, 2, 0, 0, EvalKey::kFillet), IsAt(2, 0, 1));
}

TEST_F(Surfaces, ConicSectionsRunFromRailToRail) {
  for (const auto& [angle, radius] : {std::pair{1.0, 1.0}, {kQuarter, 2.0}, {1.0, 1.2}}) {
    const auto& fillet = Surface<CKvFilletCR>(Fillet(angle, 0, radius));
    double start[3], end[3];
    ASSERT_EQ(fillet.EvalSectionConic(1, 0, start), kEvalDone);
    ASSERT_EQ(fillet.EvalSectionConic(1, 2, end), kEvalDone);
    EXPECT_THAT(numerics::ToVec3(start), IsAt(1, 0, 1));
    EXPECT_THAT(numerics::ToVec3(end), IsAt(radius * std::cos(angle), radius * std::sin(angle), 1));
    EXPECT_EQ(fillet.ClassifySection(1, 0.001), CKvFilletCR::Section::kRound);
  }
  EXPECT_EQ(Surface<CKvFilletCR>(Fillet(-1, 0)).ClassifySection(1, 0.001),
            CKvFilletCR::Section::kNoStoredAngle);
}

TEST_F(Surfaces, OffsetFindsANormalWhereTheSupportHasNone) {
  const CKvSurface& sphere = Surface(Offset(Sphere(5), 1));
  EXPECT_THAT(Partial(sphere, 1, kQuarter), IsAt(0, 0, 6));
  EXPECT_THAT(Partial(sphere, 1, -kQuarter), IsAt(0, 0, -6));
  // A disc, whose v vanishes at the centre.
  EXPECT_THAT(Partial(Surface(Offset(Revolution(Line({0, 0, 0}, {1, 0, 0}), 1), 1)), 0, 1), IsAt(0, 0, 1));

  // A flat patch whose two borders leave its corner in the same direction.
  const Id corner = BSplineSurface(1, 1, false);
  auto& poles = Change<BSplineSurfaceRecordStruct>(corner).controlPoints;
  for (std::size_t i = 2; i < poles.size(); i += 3) poles[i] = 0;
  poles[3] = -3;
  poles[4] = 0;
  EXPECT_THAT(Partial(Surface(Offset(corner, 1)), 0, 0), IsAt(0, 0, 1));
}

TEST_F(Surfaces, WhatCannotBeEvaluatedFails) {
  Id deep = Plane();
  for (int i = 0; i < 100'000; ++i) deep = Add(record_type::kSweep, {deep});
  std::vector<Id> broken{deep, Add(record_type::kFillet, {Next()}), Extrusion(Plane()),
                         Add(record_type::kProcOffsetSurface, {Plane()}),
                         Add(record_type::kLinTrfSurface, {Plane()})};
  // A surface that is swept by a curve on itself.
  broken.push_back(Extrusion(EdgeLine(Next() + 1, {1, 0}, 1)));
  for (std::int32_t type = 200; type < 300; ++type) {
    if (record_type::SurfaceTypeOf(type) != kNotFound) broken.push_back(Add(type));
  }
  for (const Id id : broken) {
    const CKvSurface& surface = Surface(id);
    SCOPED_TRACE(surface.GetType());
    double out[9] = {1}, local = 0;
    EXPECT_EQ(surface.Eval(0, 0, out), kEvalFailed);
    EXPECT_NE(surface.EvalDerivatives(0, 0, 1, 1, out, true), kEvalDone);
    EXPECT_THAT(out, ::testing::Each(0));
    EXPECT_FALSE(surface.IsClosedU());
    surface.LocateSpanV(surface.FromNaturalU(surface.GetVMax()), local);
  }
  const Id greedy = Fillet(1, 0);
  EXPECT_EQ(Surface<CKvFilletCR>(greedy).GetKnots().size(), 13U);
  Change<FilletCRRecordStruct>(greedy).knots.multiplicities.assign(3, INT32_MAX);
  EXPECT_TRUE(Surface<CKvFilletCR>(greedy).GetKnots().empty());

  double out[3];
  EXPECT_EQ(Surface(deep).EvalDerivatives(0, 0, 0, 0, out), kEvalNoBasis);
  EXPECT_EQ(Surface(deep).EvalDerivatives(0, 0, 1, 2, out, true), kEvalBadOrder);
  EXPECT_EQ(Surface(deep).EvalDerivatives(0, 0, 0, 4, out), kEvalOrderTooHigh);
}

TEST_F(Surfaces, CarriersAreVisitedWithTheirSupportAndImagesAlone) {
  struct Visits : CKvVisitorFactory {
    std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) override {
      types.push_back(type);
      return std::make_unique<CKvEntityVisitor>();
    }
    std::vector<std::int32_t> types;
  } visits;
  const auto draft = NewSurface(Add(record_type::kDraftSurface, {Moved(Plane())}), this, nullptr);
  EXPECT_EQ(draft->Traverse(), 0);
  SetVisitorFactory(&visits);
  EXPECT_EQ(draft->Traverse(), 1);
  EXPECT_THAT(visits.types, ::testing::ElementsAre(242, 246));
}

TEST_F(Surfaces, AProfileOutlivesTheSurfaceThatMadeIt) {
  auto surface = NewSurface(Extrusion(Line({}, {1, 0, 0})), this, nullptr);
  const auto profile = dynamic_cast<const CKvProfileSurface&>(*surface).GetProfileCurve();
  surface.reset();
  EXPECT_EQ(profile->GetRootOwner().GetType(), record_type::kExtrude);
}

}  // namespace
}  // namespace norvlumo::testing
