/*
 * Checks lines, conics and B-splines, brings them into one form and writes their geometry records.
 * WithWholeTurn makes a full turn exact, Rising turns falling angles around, and the SplineCurve
 * constructor copies the host's arrays, which have to pass HostSpline::Check first. EndsOf, AddTo
 * and AppendCurve then take the three kinds alike as a WireCurve. Conic angles are in degrees, but
 * records and limits take Parameters() instead.
 */
#include "norvlumo/entities/curves/curve_data.h"

#include <cmath>
#include <numbers>

#include "norvlumo/api/codes.h"
#include "norvlumo/entities/spline_shape.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/geometry_values.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {
namespace {

constexpr double kUnscaled = 1.0;  // the parameter
constexpr double kLeastRadius = 0.001;
// A circle of radius 1 needs at least 0.058 degrees, one of radius 0.001 at least 58.
constexpr double kLeastCircleArc = 0.058, kLeastEllipseArc = 0.05729;  // in radius times degrees

// The comparisons here and below let no NaN pass.
int CheckCircle(const ConicCurve& circle) {
  if (!HaveLengths(circle.u, circle.v)) return codes::kArcTooSmall;
  const double span = std::abs(circle.angles.first - circle.angles.second);
  return circle.radius >= kLeastRadius && span * circle.radius >= kLeastCircleArc ? 0 : codes::kArcTooSmall;
}

int CheckEllipse(const ConicCurve& ellipse) {
  const auto [start, end] = ellipse.angles;
  // Unlike a circle's, these angles have to rise and to start within the first turn: 350 to 370
  // passes, -10 to 10 does not.
  if (!(start >= 0 && start < 360)) return codes::kBadStartAngle;
  if (!(start < end && end <= start + 360)) return codes::kBadEndAngle;
  if (!(*ellipse.minorRadius >= kLeastRadius && *ellipse.minorRadius <= ellipse.radius))
    return codes::kBadRadii;
  if (!HaveLengths(ellipse.u, ellipse.v)) return codes::kEllipseArcTooShort;
  // The distance from the centre is taken at the start only: with radii 2 and 1 and a start of 90
  // degrees it is 1.
  const double distance = LengthOf(Sum(ellipse.PointAt(start), Scaled(ellipse.center, -1)));
  return distance * (end - start) >= kLeastEllipseArc ? 0 : codes::kEllipseArcTooShort;
}

void AppendCurveRecord(GeometryRecords& records, std::uint32_t id, const LineCurve& line) {
  ByteBuffer& data = records.Begin(record_type::kLine, id, {}, kFreeGeometryFlags[records.GetRelease()]);
  AppendVectors(data, {line.origin, line.direction});
  AppendReals(data, {kUnscaled, line.start, line.end});
}

// The last value, from R11 on, leaves equal room before and after the arc. With Scale() 10 and an
// arc from 0 to 10 pi it is -5 pi; the period then ends at 15 pi, so 5 pi lie free on each side.
void AppendCurveRecord(GeometryRecords& records, std::uint32_t id, const ConicCurve& conic) {
  const Release release = records.GetRelease();
  const auto [start, end] = conic.Parameters();
  ByteBuffer& data = records.Begin(conic.minorRadius ? record_type::kEllipse : record_type::kArc, id, {});
  AppendVectors(data, {conic.center, conic.u, conic.v});
  data.F64(conic.radius);
  if (conic.minorRadius) data.F64(*conic.minorRadius);
  AppendReals(data, {start, end, kUnscaled});
  // Where the period starts that has the arc in its middle.
  if (release >= kR11) data.F64((start + end - 2 * std::numbers::pi * conic.Scale()) / 2);
}

void AppendCurveRecord(GeometryRecords& records, std::uint32_t id, const SplineCurve& spline) {
  const Release release = records.GetRelease();
  const int isRational = spline.weights.empty() ? 0 : 1;
  ByteBuffer& data = records.Begin(record_type::kBSplineCurve, id, {});
  AppendKnots(data, release, spline.Knots());
  AppendShort(data, release, isRational);
  AppendVectors(data, spline.points);
  AppendReals(data, spline.weights);
  AppendSplineLimits(data, release, {}, spline.Knots().End());
  AppendSplineEnd(data.U8(0), release);
}

}  // namespace

// The parameter is the length from the first point: (0, 0, 0) to (3, 4, 0) gives the direction
// (0.6, 0.8, 0) and limits 0 and 5. Points that coincide give no line, as they tell no direction.
std::optional<LineCurve> LineCurve::Between(const KvWVector& from, const KvWVector& to) {
  const KvWVector way = Sum(to, Scaled(from, -1));
  if (IsZero(way) || !AreInReach(from, to)) return std::nullopt;
  return LineCurve{from, DirectionOf(way), 0.0, LengthOf(way)};
}

int ConicCurve::Check() const {
  if (const int refusal = minorRadius ? CheckEllipse(*this) : CheckCircle(*this)) return refusal;
  return AreInReach(center, u, v, radius) && AreFinite(angles) ? 0 : -1;
}

// Beside an exact turn, ends that nearly meet count as full: at radius 1, 359.99999 degrees leave
// a gap of about 0.0000002. The bounds of 180 and 540 keep out tiny arcs, whose ends are close
// too, and double turns.
bool ConicCurve::IsFull() const {
  constexpr double kSamePlace = 0.001;
  const double turn = std::abs(angles.first - angles.second);
  // Rounding moves the ends of large ones.
  return std::abs(turn - 360) < 1e-10 ||
         (turn > 180 && turn < 540 && DistanceOf(PointAt(angles.first), PointAt(angles.second)) < kSamePlace);
}

ConicCurve ConicCurve::WithWholeTurn() const {
  ConicCurve curve = *this;
  if (IsFull()) curve.angles.second = angles.first + std::copysign(360, angles.second - angles.first);
  return curve;
}

// Gives the same points in the same order with angles that rise. Turning v and both signs around
// cancels out in the sine, and the cosine does not change: 90 to 0 becomes -90 to 0 with v
// reversed. The normal u x v then points the other way.
ConicCurve ConicCurve::Rising() const {
  ConicCurve curve = *this;
  if (angles.second < angles.first) {
    curve.v = Scaled(v, -1);
    curve.angles = {0 - angles.first, 0 - angles.second};  // never -0, as V5's own
  }
  return curve;
}

// For an ellipse this is the angle of the parameter, not the one seen from the centre: radii 2 and
// 1 at 45 degrees give about 1.41 along u and 0.71 along v.
KvWVector ConicCurve::PointAt(double degrees) const {
  const double angle = ToRadians(degrees);
  return Sum(Sum(center, Scaled(u, radius * std::cos(angle))),
             Scaled(v, minorRadius.value_or(radius) * std::sin(angle)));
}

double ConicCurve::Scale() const {
  return minorRadius ? std::sqrt(radius * radius + *minorRadius * *minorRadius) : radius;
}

int HostSpline::Check() const {
  if (const int refusal = CheckKnots({knots})) return refusal;
  if (pointCount < 1) return codes::kNoControlPoints;
  // The order matters: the arrays are tested for presence before the tests that follow read them,
  // and the number of points has to match the knots before values are checked one by one.
  const bool fits = knots.HasArrays() && points != nullptr && knots.ControlPointCount() == pointCount &&
                    knots.HaveSoundMultiplicities() && knots.LeaveRoomForSpline() &&
                    !AreAllZero(HostItems(weights, pointCount));
  if (!fits) return codes::kKnotsDoNotFit;
  if (!AreFinite(knots.Values(), HostItems(weights, pointCount)) || !IsInReach(HostItems(points, pointCount)))
    return -1;
  return knots.NeverFall() ? 0 : codes::kKnotsDoNotFit;
}

SplineCurve::SplineCurve(const HostSpline& spline)
    : degree(spline.knots.degree),
      knots(spline.knots.values, spline.knots.values + spline.knots.count),
      multiplicities(spline.knots.multiplicities, spline.knots.multiplicities + spline.knots.count),
      points(spline.points, spline.points + spline.pointCount) {
  if (spline.weights != nullptr) weights.assign(spline.weights, spline.weights + spline.pointCount);
  const auto filled = FilledKnots::Of(spline.knots);
  if (!filled) return;
  PoleNet<KvWVector> poles(points, spline.weights, points.size());
  filled->Refit(poles);
  // The refit may change the number of poles, so knots, multiplicities, points and weights are
  // replaced together; a mix of old and new would no longer fit.
  const HostKnots full = filled->Knots();
  knots.assign(full.values, full.values + full.count);
  multiplicities.assign(full.multiplicities, full.multiplicities + full.count);
  points = std::move(poles.points);
  weights = std::move(poles.weights);
}

CurveEnds EndsOf(const WireCurve& curve) {
  if (const auto* spline = std::get_if<SplineCurve>(&curve)) {
    return {{spline->knots.front(), spline->knots.back()}, {}, spline->Knots().End()};
  }
  const auto* line = std::get_if<LineCurve>(&curve);
  const KvWLimit limits =
      line != nullptr ? KvWLimit{line->start, line->end} : std::get<ConicCurve>(curve).Parameters();
  return {limits, {limits.first}, {limits.second}};
}

void AddTo(ExactExtent& extent, const WireCurve& curve) {
  if (const auto* line = std::get_if<LineCurve>(&curve)) {
    for (const double end : {line->start, line->end}) extent.Add(line->PointAt(end));
  } else if (const auto* conic = std::get_if<ConicCurve>(&curve)) {
    extent.AddCurve([conic](double degrees) { return conic->PointAt(degrees); }, conic->angles);
  } else {
    const SplineCurve& spline = std::get<SplineCurve>(curve);
    const double* weights = spline.weights.empty() ? nullptr : spline.weights.data();
    const auto pointAt = SplineInSpace(spline.Knots(), spline.points.data(), weights);
    // Each span between neighbouring knots is added by itself: knots 0, 1 and 3 give the spans 0
    // to 1 and 1 to 3.
    for (std::size_t i = 1; i < spline.knots.size(); ++i)
      extent.AddCurve(pointAt, {spline.knots[i - 1], spline.knots[i]});
  }
}

// The kind held by the variant picks the overload, so a new kind in WireCurve needs its own
// AppendCurveRecord to compile.
void AppendCurve(GeometryRecords& records, std::uint32_t id, const WireCurve& curve) {
  std::visit([&](const auto& held) { AppendCurveRecord(records, id, held); }, curve);
}

}  // namespace norvlumo
