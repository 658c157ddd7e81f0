// What is refused leaves the part as it was, with the log and the journal on.
#include <cfloat>
#include <cstdio>
#include <numeric>

#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/reader/brep/records/analytic_surface_records.h"
#include "tests/entities/geometry/geometry_fixture.h"

namespace norvlumo::testing {
namespace {

// Everything valid is made first, then the counters are noted and the refused calls run as one
// list. A refusal that used up a record number or an object number would show in the counters
// afterwards.
TEST(GeometryRefusals, NothingIsStored) {
  HostPart part(kR32, Mode::kSession);
  const int plane = part.Plane();
  const int lines[] = {part.Line(plane, {0, 0}, {1, 0}), part.Line(plane, {0, 0}, {1, 0}),
                       part.Line(plane, {0, 0}, {1, 0})};
  const int edgeCurve = CKvWEdgeCurve().CreateEntity(1, lines, {0, 1}, {0, 1}, 0, 0);
  // Made before the counters are read: the rows for axis lines and visual data need a circle that
  // exists already.
  CKvWCircle3D circle;
  circle.CreateEntity({}, kXY, 1, 0, 360, nullptr);
  const auto axisLine = [&](int type, const KvWVector& direction) {
    KvWAxisLine axis;
    axis.axisType = type;
    axis.referenceDirection = direction;
    return circle.SetAxisLine(&axis);
  };
  // Only radii and angles change, and the angles count in degrees: 360 is refused as a start, and
  // 10 to 370.5 is half a degree more than a turn.
  const auto ellipse = [](double major, double minor, double start, double end) {
    return CKvWEllipse3D().CreateEntity({}, kX, kY, major, minor, start, end, nullptr);
  };
  // Rows name only what differs; the poles are the shared ones, and so are the knots unless a row
  // brings its own.
  const auto spline = [](int degree, int knotCount, const int* multiplicities, int pointCount,
                         const double* knots = kKnots) {
    return CKvWBSpline3D().CreateEntity(degree, knotCount, knots, multiplicities, pointCount, kPoles, nullptr,
                                        nullptr);
  };
  // These knots rise by 1 from 0 to 32768, each with multiplicity 1, so nothing but their number
  // is wrong with them. The row passes 4 points, which doesn't fit so many knots either, and still
  // expects -5013 for the count instead of -5020.
  std::vector<double> manyKnots(32769);
  std::iota(manyKnots.begin(), manyKnots.end(), 0);
  const std::vector<int> ones(32769, 1);
  // For degree 2 and 4 poles the multiplicities must add up to 4 + 2 + 1 = 7. All four lists do,
  // so a check of the sum alone would pass them. What is wrong is single entries: 4 is more than
  // degree + 1, 0 leaves a knot out, and 2 at an end is less than the 3 that clamps the curve
  // there.
  const int lopsided[] = {4, 1, 2}, broken[] = {2, 4, 1}, never[] = {4, 0, 3}, tooFew[] = {2, 3, 2};
  const double falling[] = {0, 2, 1};
  const KvWLimit poles[4] = {};
  const KvWVector net[16] = {};
  // Sixteen zeros are enough for the largest net below, so reading them stays within the array
  // while each weight is one that is refused.
  const double noWeights[16] = {};
  const bool forward[3] = {};
  // It starts with one good line. The rows try to add a spline and a line without length, both
  // refused; CreateEntity then gives -5029 for the one line, where a composite with no piece at
  // all gives -1.
  CKvWCompositeCurve single;
  single.AddLineData({}, kX);

  // Noted after all valid calls, since those use up numbers themselves.
  const std::uint32_t nextId = part.inside->counters.nextRecordId;
  const std::uint32_t nextFeature = part.inside->specStreams.main.NextObjectNumber();
  part.StartJournal();
  g_pSessionLog = std::tmpfile();
  // The calls run while the list is filled, from top to bottom as braces guarantee, so the log and
  // the journal must be on already. Each row has the expected code first and the result second.
  const std::pair<int, int> results[] = {
      {-5022, CKvWCircle3D().CreateEntity({}, kXY, 0.01, 0, 5, nullptr)},
      {-5022, CKvWCircle3D().CreateEntity({}, kXY, 1, 0, NAN, nullptr)},
      {-5030, ellipse(2, 1, 360, 400)},
      {-5031, ellipse(2, 1, 10, 370.5)},
      {-5032, ellipse(1, 2, 0, 90)},
      {-5033, ellipse(0.01, 0.01, 0, 1)},
      {-5012, spline(0, 0, kMultiplicities, 4)},
      {-5013, spline(2, 0, kMultiplicities, 4)},
      {-5013, spline(2, 32769, ones.data(), 4, manyKnots.data())},
      {-5014, spline(2, 3, kMultiplicities, 0)},
      {-5020, spline(2, 3, kMultiplicities, 3)},
      {-5020, spline(2, 3, lopsided, 4)},
      {-5020, spline(2, 3, broken, 4)},
      {-5020, spline(2, 3, never, 4)},
      {-5020, spline(2, 3, tooFew, 4)},
      {-5020, spline(2, 3, nullptr, 4)},
      {-5020, spline(2, 3, kMultiplicities, 4, falling)},
      {-5020, CKvWBSpline3D().CreateEntity(2, 3, kKnots, kMultiplicities, 4, kPoles, noWeights, nullptr)},
      {-5020, single.AddBSplineData(2, 3, kKnots, kMultiplicities, 4, kPoles, noWeights)},
      {-1, single.AddLineData(kX, kX)},
      {-5029, single.CreateEntity(nullptr, false)},
      {-1, CKvWCompositeCurve().CreateEntity(nullptr, false)},
      {-5211, axisLine(1, {})},
      {-5211, axisLine(2, kZ)},
      {-5211, axisLine(3, kX)},
      {-1, circle.SetVisualData(nullptr)},
      {-5201, CKvWAxisSystem().CreateEntity({}, kX, {0.00002, 1, 0}, kZ, nullptr, true)},
      {-5201, CKvWAxisSystem().CreateEntity({}, kX, kY, {}, nullptr, true)},
      {-5024, CKvWCylindricalSurface().CreateEntity(kXY, 1, -1, 1, 0, 1, true, nullptr)},
      {-5025, CKvWConicalSurface().CreateEntity({}, kX, kY, kZ, 0, 1, 0, 1, 0, 1, true, nullptr)},
      {-5026, CKvWSphericalSurface().CreateEntity({}, kX, kY, kZ, 1, 0, 0.001, 0, 1, true, nullptr)},
      {-5027, CKvWToroidalSurface().CreateEntity({}, kX, kY, kZ, 2, 1, 1, 0, 0, 1, true, nullptr, false)},
      {-5021, CKvWBSplineSurface().CreateEntity(2, 3, kKnots, kMultiplicities, 2, 3, kKnots, kMultiplicities,
                                                4, kPoles, nullptr)},
      {-5021, CKvWBSplineSurface().CreateEntity(2, 3, kKnots, kMultiplicities, 2, 3, kKnots, kMultiplicities,
                                                16, nullptr, nullptr)},
      {-5021, CKvWBSplineSurface().CreateEntity(2, 3, kKnots, kMultiplicities, 2, 3, falling, kMultiplicities,
                                                16, kPoles, nullptr)},
      {-5021, CKvWBSplineSurface().CreateEntity(2, 3, kKnots, kMultiplicities, 2, 3, kKnots, never, 16,
                                                kPoles, nullptr)},
      {-5021, CKvWBSplineSurface().CreateEntity(2, 3, kKnots, kMultiplicities, 2, 3, kKnots, kMultiplicities,
                                                16, net, noWeights)},
      {-5045, part.Line(lines[0], {0, 0}, {1, 0})},
      {-5022, CKvWEdgeArc().CreateEntity(plane, {}, {1, 1}, 1, {0, 0.05}, 1)},
      {-5013, CKvWEdgeSpline().CreateEntity(plane, 3, 1, kKnots, kMultiplicities, 1, kKnots, kKnots, kKnots,
                                            kKnots)},
      {-5023, CKvWEdgeSpline().CreateEntity(plane, 3, 3, kKnots, kMultiplicities, 2, kKnots, kKnots, kKnots,
                                            kKnots)},
      {-5023, CKvWEdgeSpline().CreateEntity(plane, 3, 3, kKnots, kMultiplicities, 3, kKnots, nullptr, kKnots,
                                            kKnots)},
      {-5023, CKvWEdgeSpline().CreateEntity(plane, 3, 3, falling, kMultiplicities, 3, kKnots, kKnots, kKnots,
                                            kKnots)},
      {-5023, CKvWEdgeSpline().CreateEntity(plane, 3, 3, kKnots, never, 3, kKnots, kKnots, kKnots, kKnots)},
      {-5028, CKvWEdgeNURBS().CreateEntity(plane, 2, 3, kKnots, kMultiplicities, 3, poles, {1, 4}, nullptr)},
      {-5028,
       CKvWEdgeNURBS().CreateEntity(plane, 2, 3, kKnots, kMultiplicities, 4, poles, {1, 4}, noWeights)},
      {-5028, CKvWEdgeNURBS().CreateEntity(plane, 2, 3, kKnots, broken, 4, poles, {1, 4}, nullptr)},
      {-5028, CKvWEdgeNURBS().CreateEntity(plane, 2, 3, falling, kMultiplicities, 4, poles, {1, 4}, nullptr)},
      {-1, CKvWEdgeCurve().CreateEntity(0, lines, {}, {}, 0, 0)},
      {-5044, CKvWEdgeCurve().CreateEntity(2, nullptr, {}, {}, 0, 0)},
      {-5073, CKvWEdgeCurve().CreateEntity(3, lines, {0, 1}, {0, 1}, 0, 0)},
      {-5042, CKvWPOEC().CreateEntity(plane, KvWParamType(0))},
      {-1, CKvWPOEC().CreateEntity(9999, KvWParamType(0))},
      {-1, CKvWLoop().CreateEntity(3, lines, true, nullptr)},
      {-1, CKvWLoop().CreateEntity(1, &plane, true, forward)},
      {-5071, CKvWFace().CreateEntity(0, nullptr, true)},
      {-5046, CKvWFace().CreateEntity(1, nullptr, true)},
      {-5075, CKvWVertex().CreateEntity(1, lines)},
      {-5050, CKvWVertex().CreateEntity(2, nullptr)},
      {-5043, CKvWEdge().CreateEntity(edgeCurve, 0, 0)},
      {-5044, CKvWLoop().CreateEntity(3, lines, nullptr, plane, true, true, forward, forward)},
      {-5047, CKvWLoop().CreateEntity(3, lines, lines, plane, true, true, forward, forward)},
      {-5049, CKvWShell().CreateEntity(3, lines, nullptr)},
      {-5040, CKvWVolume().CreateEntity(5, nullptr)},
      {-5048, CKvWLump().CreateEntity(plane)},
      {-5076, CKvWSheetBody().CreateEntity(0, nullptr, nullptr, nullptr)},
      {-5040, CKvWSheetBody().CreateEntity(1, nullptr, nullptr, nullptr)},
      {-5077, CKvWSolidBody().CreateEntity(-1, nullptr, nullptr, nullptr, false)},
      {-5041, CKvWSolidBody().CreateEntity(1, &plane, nullptr, nullptr, false)},
      {-5049, CKvWShell().CreateEntity(3, nullptr, nullptr, true, false)}};
  // The global pointer becomes null before the file is closed, so that nothing later, such as Read
  // below, can write into a closed log.
  std::fclose(std::exchange(g_pSessionLog, nullptr));
  // Taken by reference, because the distance to the start of the array gives the row.
  for (const auto& result : results) EXPECT_EQ(result.second, result.first) << "row " << &result - results;
  EXPECT_EQ(part.inside->counters.nextRecordId, nextId);
  EXPECT_EQ(part.inside->specStreams.main.NextObjectNumber(), nextFeature);
  part.Read();
}

// All other lengths are taken, and skew axes.
TEST(GeometryRefusals, AxesOfZeros) {
  using Axes = std::array<KvWVector, 3>;
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR22, mode, true);
    // Each kind names its refusal and how many of the three axes it takes. With 2 the third is
    // ignored by create, so emptying it would change nothing and the call would be accepted.
    const struct {
      int refusal;
      std::size_t axisCount;
      std::function<int(const Axes&, bool standsAlone)> create;
    } kinds[] = {
        {-5022, 2,
         [&](const Axes& axes, bool) {
           return part.New<CKvWCircle3D>()->CreateEntity({}, {{}, axes[0], axes[1]}, 5, 0, 360, nullptr);
         }},
        {-5022, 2,
         [&](const Axes& axes, bool) {
           return part.New<CKvWCompositeCurve>()->AddCircleData({}, {{}, axes[0], axes[1]}, 5, 0, 90);
         }},
        {-5033, 2,
         [&](const Axes& axes, bool) {
           // From 45 to 405 is exactly one turn, so the angles are in order and only the axes can
           // be at fault.
           return part.New<CKvWEllipse3D>()->CreateEntity({}, axes[0], axes[1], 5, 4, 45, 405, nullptr);
         }},
        {-5033, 2,
         [&](const Axes& axes, bool) {
           return part.New<CKvWCompositeCurve>()->AddEllipseData({}, axes[0], axes[1], 5, 4, 45, 90);
         }},
        {-1, 2,
         [&](const Axes& axes, bool isDatum) {
           // Planes have no flag for standing alone; the same argument decides here whether the
           // plane is a datum.
           return part.New<CKvWPlanarSurface>()->CreateEntity({}, axes[0], axes[1], isDatum, nullptr);
         }},
        {-5024, 2,
         [&](const Axes& axes, bool standsAlone) {
           return part.New<CKvWCylindricalSurface>()->CreateEntity({{}, axes[0], axes[1]}, 5, 0, 1, 0, 9,
                                                                   standsAlone, nullptr);
         }},
        {-5025, 3,
         [&](const Axes& axes, bool standsAlone) {
           return part.New<CKvWConicalSurface>()->CreateEntity({}, axes[0], axes[1], axes[2], 0.5, 5, 0, 1, 0,
                                                               9, standsAlone, nullptr);
         }},
        {-5026, 3,
         [&](const Axes& axes, bool standsAlone) {
           return part.New<CKvWSphericalSurface>()->CreateEntity({}, axes[0], axes[1], axes[2], 5, 0, 1, 0, 1,
                                                                 standsAlone, nullptr);
         }},
        {-5027, 3, [&](const Axes& axes, bool standsAlone) {
           return part.New<CKvWToroidalSurface>()->CreateEntity({}, axes[0], axes[1], axes[2], 9, 5, 0, 1, 0,
                                                                1, standsAlone, nullptr, false);
         }}};
    for (const auto& [refusal, axisCount, create] : kinds) {
      for (const bool standsAlone : {false, true}) {
        // One axis at a time is emptied while the others stay sound, so each is shown to be
        // checked by itself.
        for (std::size_t i = 0; i < axisCount; ++i) {
          Axes axes{kX, kY, kZ};
          axes[i] = {};
          EXPECT_EQ(create(axes, standsAlone), refusal) << i;
        }
        // Lengths of 0.01, about 1.41 and 20 must do, and the first two axes stand at 45 degrees
        // instead of 90. Zero counts as success too, because some kinds only add a piece to a
        // composite curve instead of creating an entity.
        EXPECT_GE(create({KvWVector{0.01, 0, 0}, {1, 1, 0}, {0, 0, 20}}, standsAlone), 0) << refusal;
      }
    }
    part.allowsSpareRecords = true;
    part.Read();
  }
}

// The least number is refused, the one before it taken; unbounded kernels have the greatest that there is.
TEST(GeometryRefusals, SurfacesThatStandAloneEndSomewhere) {
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR22, mode, true);
    // The length counts to both sides, so 9e14 gives a cylinder 1.8e15 long that is still taken.
    const auto cylinder = [&](double length, bool standsAlone) {
      return part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 5, 0, 1, -length, length, standsAlone,
                                                              nullptr);
    };
    const auto cone = [&](double length, bool standsAlone) {
      return part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, 0.5, 5, 0, 1, -length, length,
                                                          standsAlone, nullptr);
    };
    // A sphere has no lengths, so its radius is what grows; for the torus below it is the large
    // radius, with a tube of 1.
    const auto sphere = [&](double radius, bool standsAlone) {
      return part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, radius, 0, 1, 0, 1, standsAlone,
                                                            nullptr);
    };
    const auto torus = [&](double radius, bool standsAlone) {
      return part.New<CKvWToroidalSurface>()->CreateEntity({}, kX, kY, kZ, radius, 1, 0, 1, 0, 1, standsAlone,
                                                           nullptr, false);
    };
    // With DBL_MAX the span from -length to length overflows to infinity, so a check by the
    // difference of the limits has to cope with that as well.
    for (const double extent : {2e15, 1e30, 1e300, DBL_MAX}) {
      EXPECT_EQ(cylinder(extent, true), -5024) << extent;
      EXPECT_EQ(cone(extent, true), -5025) << extent;
      EXPECT_EQ(sphere(extent, true), -5026) << extent;
      EXPECT_EQ(torus(extent, true), -5027) << extent;
      EXPECT_GT(cylinder(extent, false), 0) << extent;
      EXPECT_GT(cone(extent, false), 0) << extent;
    }
    for (const bool standsAlone : {true, false}) {
      EXPECT_GT(cylinder(9e14, standsAlone), 0);
      EXPECT_GT(cone(9e14, standsAlone), 0);
      EXPECT_GT(sphere(9e14, standsAlone), 0);
      EXPECT_GT(torus(9e14, standsAlone), 0);
    }
    part.allowsSpareRecords = true;
    part.Read();
  }
}

// Its record ends with the model, or at its apex. Lengths that end stay as they are.
TEST(GeometryRefusals, ABareConeMayBeEndless) {
  constexpr double kEndless = std::numeric_limits<double>::infinity();
  // How far an endless cone is cut depends on the release: 1e6 for kR13, 1e7 for kR32.
  for (const auto& [release, extent] : {std::pair{kR13, 1e6}, {kR32, 1e7}}) {
    HostPart part(release);
    const auto cone = [&](double radius, double slant, const KvWLimit& lengths) {
      return part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, slant, radius, 0, 1, lengths.first,
                                                          lengths.second, false, nullptr);
    };
    // Falling limits, two equal limits at either infinity, and a start that is no number: none of
    // them spans a stretch.
    for (const KvWLimit& lengths :
         {KvWLimit{kEndless, -kEndless}, {kEndless, kEndless}, {-kEndless, -kEndless}, {NAN, kEndless}})
      EXPECT_EQ(cone(5, 0.5, lengths), -5025) << lengths.first << lengths.second;
    // The radius at length v is 5 + v * sin(0.5), which gets to zero at v = -5 / 0.479, about
    // -10.43. A slant of pi - 0.5 has the same sine and so the same apex.
    const double apex = -5 / std::sin(0.5);
    // With a slant of 1e-7 the apex would lie at -5e7, beyond the extent, so the extent ends the
    // cone. An end at -99 lies past the apex at -10.43, which then can't be the start. In the last
    // row both limits are finite and stay, though 2e7 is more than either extent.
    const std::tuple<int, double, double> cones[] = {{cone(5, 0.5, {-kEndless, kEndless}), apex, extent},
                                                     {cone(5, pi - 0.5, {-DBL_MAX, DBL_MAX}), apex, extent},
                                                     {cone(0, 0.5, {-kEndless, 9}), 0, 9},
                                                     {cone(5, 0.5, {-1, kEndless}), -1, extent},
                                                     {cone(5, 1e-7, {-kEndless, 9}), -extent, 9},
                                                     {cone(5, 0.5, {-kEndless, -99}), -extent, -99},
                                                     {cone(5, 0.5, {-99, 2e7}), -99, 2e7}};
    part.allowsSpareRecords = true;
    part.Read();
    for (const auto& [id, start, end] : cones) {
      const auto& [first, last] = part.DataOf<ConeData>(id).vLimits;
      // The start may be a computed apex, so its last bits may differ; the end is either given or
      // the extent itself and has to match exactly.
      EXPECT_DOUBLE_EQ(first, start);
      EXPECT_EQ(last, end);
    }
  }
}

// In degrees a cylinder winds up many times. Hosts round pi, and kernels make bare ones wider than their
// faces.
TEST(GeometryRefusals, SurfacesThatStandAloneTurnOnce) {
  // Slightly more than pi, so that 2 * kPi is 6.284 where a turn is about 6.2832. Such limits must
  // pass, while a sweep of 7 must not.
  constexpr double kPi = 3.142;
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR22, mode, true);
    // The second limits are unused here and for the cone; they give all four functions the one
    // signature the table needs.
    const auto cylinder = [&](const KvWLimit& sweep, const KvWLimit&, bool standsAlone) {
      return part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 5, sweep.first, sweep.second, 0, 9,
                                                              standsAlone, nullptr);
    };
    const auto cone = [&](const KvWLimit& sweep, const KvWLimit&, bool standsAlone) {
      return part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, 0.5, 5, sweep.first, sweep.second,
                                                          0, 9, standsAlone, nullptr);
    };
    const auto sphere = [&](const KvWLimit& sweep, const KvWLimit& latitudes, bool standsAlone) {
      return part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, 5, sweep.first, sweep.second,
                                                            latitudes.first, latitudes.second, standsAlone,
                                                            nullptr);
    };
    const auto torus = [&](const KvWLimit& sweep, const KvWLimit& tube, bool standsAlone) {
      return part.New<CKvWToroidalSurface>()->CreateEntity({}, kX, kY, kZ, 9, 5, sweep.first, sweep.second,
                                                           tube.first, tube.second, standsAlone, nullptr,
                                                           false);
    };
    // The span counts, not where it starts: 5 to 5 + 2 * kPi is accepted. Falling limits of
    // latitude or tube are taken as well, but 360 to 0 is too wide in that direction too.
    const struct {
      std::function<int(const KvWLimit&, const KvWLimit&, bool)> create;
      KvWLimit sweep, other;
      int refusal;  // or 0
    } surfaces[] = {{cylinder, {0, 180}, {}, -5024},
                    {cylinder, {5, 5 + 2 * kPi}, {}, 0},
                    {cone, {0, 7}, {}, -5025},
                    {cone, {0, 2 * kPi}, {}, 0},
                    {sphere, {0, 360}, {-1, 1}, -5026},
                    {sphere, {0, 1}, {-90, 90}, -5026},
                    {sphere, {0, 1}, {0, pi}, -5026},  // counted from the pole
                    {sphere, {-kPi, kPi}, {-kPi / 2, kPi / 2}, 0},
                    {sphere, {0, 1}, {kPi / 2, 0}, 0},
                    {torus, {0, 360}, {0, 1}, -5027},
                    {torus, {0, 1}, {360, 0}, -5027},
                    {torus, {0, 2 * kPi}, {kPi, -kPi}, 0}};
    for (const auto& [create, sweep, other, refusal] : surfaces) {
      SCOPED_TRACE(std::to_string(sweep.second) + " " + std::to_string(other.second));
      const int alone = create(sweep, other, true);
      // An accepted surface returns its number, which min turns into the 0 of the table; a refusal
      // is negative and stays as it is.
      EXPECT_EQ(std::min(alone, 0), refusal);
      // Bare surfaces take the same limits in every row, even those just refused.
      EXPECT_GT(create(sweep, other, false), 0);
    }
    part.allowsSpareRecords = true;
    part.Read();
  }
}

TEST(GeometryRefusals, NothingLiesOutOfReach) {
  HostPart part(kR22, Mode::kSession, true);
  // The bound lies between 9e14 and 2e15; the check below separates them at 1e15, and no value is
  // right on it.
  for (const double far : {9e14, 2e15, 1e300}) {
    const KvWVector at{far, 0, 0};
    const double knots[] = {0, 1};
    const int multiplicities[] = {2, 2};
    const KvWVector points[] = {{}, at};
    // Each row has one far value: a position, an end point, a radius or the length of an axis.
    const int ids[] = {
        part.New<CKvWPoint3D>()->CreateEntity(at, nullptr),
        part.New<CKvWLine3D>()->CreateEntity({}, at, nullptr),
        part.New<CKvWLine3D>()->CreateEntity(at, kZ, KvW_INFINITELINE_BOTHDIRECTION, nullptr),
        part.New<CKvWCircle3D>()->CreateEntity(at, kXY, 1, 0, 90, nullptr),
        part.New<CKvWCircle3D>()->CreateEntity({}, kXY, far, 0, 90, nullptr),
        part.New<CKvWEllipse3D>()->CreateEntity({}, kX, kY, far, 1, 0, 90, nullptr),
        part.New<CKvWBSpline3D>()->CreateEntity(1, 2, knots, multiplicities, 2, points, nullptr, nullptr),
        part.New<CKvWPlanarSurface>()->CreateEntity(at, kX, kY, true, nullptr),
        part.New<CKvWAxisSystem>()->CreateEntity(at, kX, kY, kZ, nullptr, true),
        part.New<CKvWAxisSystem>()->CreateEntity({}, kX, {0, far, 0}, kZ, nullptr, true)};
    for (const int& id : ids) EXPECT_EQ(id > 0, far < 1e15) << far << ", row " << &id - ids;
  }
  part.Read();
}

// A pole may lie anywhere: what is seen of the surface is its faces. The box is that of those.
TEST(GeometryRefusals, ASurfaceMayHaveAFarPole) {
  HostPart part;
  // Degree 1 both ways over four poles, of which only the last, at parameters (1, 1), lies far off
  // in z.
  const auto surface = [&](double far) {
    const double knots[] = {0, 1};
    const int multiplicities[] = {2, 2};
    const KvWVector poles[] = {{0, 0, 0}, {0, 10, 0}, {10, 0, 0}, {10, 10, far}};
    return part.New<CKvWBSplineSurface>()->CreateEntity(1, 2, knots, multiplicities, 1, 2, knots,
                                                        multiplicities, 4, poles, nullptr);
  };
  for (const double far : {1e16, 1e300}) {
    const int net = surface(far);
    ASSERT_GT(net, 0) << far;
    // The triangle keeps clear of (1, 1), but the far pole still pulls by u * v: halfway along the
    // slanted side that is 0.25 * 0.25 = 1/16, so 1e300 lifts it to 6.25e298.
    const KvWLimit corners[] = {{0, 0}, {0.5, 0}, {0, 0.5}};
    std::vector<int> sides;
    for (int i = 0; i < 3; ++i) {
      sides.push_back(part.Line(net, corners[i], corners[(i + 1) % 3]));
      part.EdgeCurve({sides.back()});
    }
    const int sheet = part.Sheet(part.Shell({part.Face({part.Loop(sides)})}, false));
    ASSERT_GT(sheet, 0) << far;
    const auto& box = dynamic_cast<CSheetBody&>(*part.inside->GetEntity(sheet)).Box();
    ASSERT_TRUE(box);
    // Heights like that are far beyond the greatest float, about 3.4e38, and a plain conversion
    // would give infinity.
    for (const float bound : *box) EXPECT_TRUE(std::isfinite(bound)) << far;
  }
  // Poles may be far but must be finite.
  for (const double never : {INFINITY, NAN}) EXPECT_EQ(surface(never), -1);
  part.Read();
}

TEST(GeometryRefusals, HandlesOfAPartInterfaceServeOnceAndSuitTheirBody) {
  const HostPart part;
  const auto sphere = [&](CKvWSphericalSurface& handle, bool standsAlone) {
    return handle.CreateEntity({}, kX, kY, kZ, 1, 0, 1, 0, 1, standsAlone, nullptr);
  };
  for (const int body : {0, HostPart::kPartBody, 3}) {
    // Two handles for each body, because one is spent by its first call, even by a refused one:
    // alone fails with -12001 and then can't make the bare sphere either.
    const auto alone = part.New<CKvWSphericalSurface>(body), bare = part.New<CKvWSphericalSurface>(body);
    EXPECT_EQ(sphere(*alone, true), -12001);
    EXPECT_EQ(sphere(*alone, false), -1);
    EXPECT_GT(sphere(*bare, false), 0);
    // A handle that has made its entity answers a second call with -12003, and it refuses a colour
    // with -1.
    EXPECT_EQ(sphere(*bare, false), -12003);
    EXPECT_EQ(bare->SetColor({1, 2, 3}), -1);
  }
  const auto lump = part.New<CKvWLump>();
  EXPECT_EQ(lump->CreateEntity(0), -5048);
  // A refused lump spends its handle too, though the code is -12003 here and -1 for the sphere.
  EXPECT_EQ(lump->CreateEntity(0), -12003);
}

}  // namespace
}  // namespace norvlumo::testing
