/*
 * Recreates surfaces and the borders of faces with the writer's entities. CopySurface tries the
 * kinds that the writer has and lets SurfaceFollower fit a cubic B-spline to any other. CopyCurve
 * then writes an edge as a line, an arc or a spline on the copied surface. The two are tied by
 * SurfaceCopy, whose scales and shift turn the reader's surface parameters into the writer's, so a
 * surface has to be copied before its curves.
 */
#include "geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// Adapts the reader's getters, which fill an array of three numbers, to the vectors that the
// writer takes.
template <typename Surface>
KvWVector Get(const Surface& surface, bool (Surface::*get)(double*) const) {
  double values[3] = {};
  (surface.*get)(values);
  return ToVector(values);
}

// The writer's sweeps begin at 0 or later.
double TurnsToAdd(const CKvSurface& surface) {
  // Whole turns leave every point in its place. A uMin of -1 needs one turn and becomes 5.28, -7
  // needs two and becomes 5.57, and 0 or more needs none.
  return kTurn * std::ceil(std::max(0.0, -surface.GetUMin()) / kTurn);
}

// ---- Surfaces that the writer has ----

SurfaceCopy Copy(const CKvPlane& plane) {
  CKvWPlanarSurface copy;
  return {CopyPlane(plane, copy, false, nullptr)};
}

SurfaceCopy Copy(const CKvCylinder& cylinder) {
  const double shift = TurnsToAdd(cylinder), radius = cylinder.GetRadius();
  const KvWPlane base{Get(cylinder, &CKvCylinder::GetOrigin), Get(cylinder, &CKvCylinder::GetXAxis),
                      Get(cylinder, &CKvCylinder::GetYAxis)};
  const int id = CKvWCylindricalSurface().CreateEntity(base, radius, cylinder.GetUMin() + shift,
                                                       cylinder.GetUMax() + shift, cylinder.GetVMin(),
                                                       cylinder.GetVMax(), false, nullptr);
  // The sweep above is given in angles, but curves on the cylinder measure u as a length along the
  // circle. With radius 10 and a shift of one turn, u = 0 becomes 62.83.
  return {id, radius, 1, shift};
}

SurfaceCopy Copy(const CKvCone& cone) {
  const double shift = TurnsToAdd(cone);
  const int id = CKvWConicalSurface().CreateEntity(
      Get(cone, &CKvCone::GetOrigin), Get(cone, &CKvCone::GetXAxis), Get(cone, &CKvCone::GetYAxis),
      Get(cone, &CKvCone::GetZAxis), cone.GetHalfAngle(), cone.GetRadius(), cone.GetUMin() + shift,
      cone.GetUMax() + shift, cone.GetVMin(), cone.GetVMax(), false, nullptr);
  // Unlike on a cylinder, u stays an angle for the curves, but they need the same shift as the
  // sweep.
  return {id, 1, 1, shift};
}

SurfaceCopy Copy(const CKvSphere& sphere) {
  const double radius = sphere.GetRadius();
  const int id = CKvWSphericalSurface().CreateEntity(
      Get(sphere, &CKvSphere::GetCenter), Get(sphere, &CKvSphere::GetXAxis),
      Get(sphere, &CKvSphere::GetYAxis), Get(sphere, &CKvSphere::GetZAxis), radius, sphere.GetUMin(),
      sphere.GetUMax(), sphere.GetVMin(), sphere.GetVMax(), false, nullptr);
  // Both angles become lengths for the curves: with radius 10, u = 0.5 turns into 5.
  return {id, radius, radius};
}

SurfaceCopy Copy(const CKvTorus& torus) {
  const double major = torus.GetMajorRadius(), minor = torus.GetMinorRadius();
  // This is the signed distance from the axis in the middle of the v range. It can be negative
  // only where the tube reaches across the axis: with radii 5 and 8 and v around pi it is -3.
  const bool isCore = major + minor * std::cos((torus.GetVMin() + torus.GetVMax()) / 2) < 0;
  const int id = CKvWToroidalSurface().CreateEntity(
      Get(torus, &CKvTorus::GetCenter), Get(torus, &CKvTorus::GetXAxis), Get(torus, &CKvTorus::GetYAxis),
      Get(torus, &CKvTorus::GetZAxis), major, minor, torus.GetUMin(), torus.GetUMax(), torus.GetVMin(),
      torus.GetVMax(), false, nullptr, isCore);
  return {id, major, minor};
}

SurfaceCopy Copy(const CKvBSplineSurface& surface) {
  const auto poles = surface.GetPoles(), weights = surface.GetWeights();
  std::vector<KvWVector> points;
  for (std::size_t i = 0; i < poles.size(); i += 3) points.push_back(ToVector(&poles[i]));
  // The knots stand as often as they count.
  const auto u = surface.GetKnotsU(), v = surface.GetKnotsV();
  // A knot that counts four times is in the list four times, so each entry counts once. The longer
  // of the two directions sets the size, and one list serves both.
  const std::vector<int> once(std::max(u.size(), v.size()), 1);
  return {CKvWBSplineSurface().CreateEntity(
      surface.GetDegreeU(), int(u.size()), u.data(), once.data(), surface.GetDegreeV(), int(v.size()),
      v.data(), once.data(), int(points.size()), points.data(), weights.empty() ? nullptr : weights.data())};
}

// ---- All other surfaces ----

using Values = std::valarray<double>;

// Splines follow the surface along u, on several lines at once. Their poles move with v, and splines follow
// these, too: their poles are those of the surface.
class SurfaceFollower {
public:
  explicit SurfaceFollower(const CKvSurface& surface) : surface_(surface) {}

  SurfaceCopy Copy(const UvBox& box) const {
    std::vector<double> lines;
    // Nine lines of constant u, the borders included, stand for the whole surface in the search
    // for knots along v.
    for (int i = 0; i <= kLines; ++i) lines.push_back(std::lerp(box.uMin, box.uMax, double(i) / kLines));
    const std::vector<double> v =
        Follow({box.vMin, box.vMax}, [&](double t) { return Across(lines, t, false); }).knots;
    // The knots found along v are the lines for the search along u, so a surface that needs many
    // knots one way is also examined more closely the other way.
    const std::vector<double> u =
        Follow({box.uMin, box.uMax}, [&](double t) { return Across(v, t, true); }).knots;
    // The poles of the u splines are followed as one long point. This may add knots to v, so from
    // here on those of the net count.
    const CubicSpline net = Follow(v, [&](double t) { return PolesAt(u, t); });

    const std::vector<Values> columns = net.Poles();
    std::vector<KvWVector> points;
    // Each column holds all u poles for one pole along v, and the writer's list runs along v
    // first. Three knots in u and two in v give 6 rows of 4 points; the multiplicities 4, 2, 4 add
    // up to 10, which is 6 poles plus degree plus one.
    for (std::size_t row = 0; row < 2 * u.size(); ++row) {
      for (const Values& column : columns) points.push_back(ToVector(&column[3 * row]));
    }
    return {CKvWBSplineSurface().CreateEntity(
        3, int(u.size()), u.data(), Multiplicities(u).data(), 3, int(net.knots.size()), net.knots.data(),
        Multiplicities(net.knots).data(), int(points.size()), points.data(), nullptr)};
  }

private:
  static constexpr int kLines = 8;  // to begin with

  struct Point {
    // The others are copies of place, so it must be declared first. All need their three elements
    // before Eval writes through the pointers.
    Values place = Values(3), u = place, v = place, uv = place;
  };
  Point At(double u, double v) const {
    Point point;
    // Eval also gives the second derivative along u, which is not used. The mixed one after it is,
    // in PolesAt.
    double uu[3];
    if (surface_.Eval(u, v, &point.place[0], &point.u[0], &point.v[0], uu, &point.uv[0]) != kEvalDone)
      throw std::runtime_error("a surface that cannot be evaluated");
    return point;
  }

  // A point on each of the lines of constant v, moving along u; or the other way round.
  Motion Across(const std::vector<double>& lines, double t, bool isAlongU) const {
    std::vector<Values> places, speeds;
    for (const double line : lines) {
      const Point point = isAlongU ? At(t, line) : At(line, t);
      places.push_back(point.place);
      speeds.push_back(isAlongU ? point.u : point.v);
    }
    return {Join(places), Join(speeds)};
  }

  // Of the spline with these knots that follows the surface along u.
  Motion PolesAt(const std::vector<double>& uKnots, double v) const {
    // With fixed knots the poles depend linearly on places and speeds. Their change with v is
    // therefore found by the same formula from the derivatives along v, with the mixed derivative
    // in the place of the speed. Were the knots to differ from one v to the next, the poles could
    // not be followed as one motion.
    CubicSpline spline{uKnots, {}}, change{uKnots, {}};
    for (const double u : uKnots) {
      const Point point = At(u, v);
      spline.motions.push_back({point.place, point.u});
      change.motions.push_back({point.v, point.uv});
    }
    return {Join(spline.Poles()), Join(change.Poles())};
  }

  static Values Join(const std::vector<Values>& points) {
    Values all(3 * points.size());
    // Point i takes the elements 3i to 3i + 2, the order in which Copy takes the poles apart
    // again.
    for (std::size_t i = 0; i < points.size(); ++i) all[std::slice(3 * i, 3, 1)] = points[i];
    return all;
  }

  const CKvSurface& surface_;
};

template <typename Kind>
bool CopyIf(const Face& face, SurfaceCopy& copy) {
  // The type Kind also picks the overload of Copy. If the surface is of another kind, copy stays
  // as it was and the next kind can be tried.
  const auto* surface = dynamic_cast<const Kind*>(face.surface);
  if (surface != nullptr) copy = Copy(*surface);
  return surface != nullptr;
}

// ---- Curves on surfaces ----

Motion At(const EdgeUse& use, double t) {
  Motion motion{Values(2), Values(2)};
  if (use.curve->Eval2D(t, &motion.place[0], &motion.speed[0]) != kEvalDone)
    throw std::runtime_error("an edge that cannot be evaluated");
  // The turn is constant along the edge, so it moves the place and leaves the speed alone.
  motion.place += Values(use.turn.data(), 2);
  return motion;
}

Coordinates PointAt(const CKvSurface& surface, const Values& uv) {
  // With NaN every comparison of a distance fails, so Follow takes the place as too far off and
  // halves the step instead of accepting it.
  return surface.PointAt(uv[0], uv[1]).value_or(Coordinates{NAN, NAN, NAN});
}

double Distance(const Coordinates& a, const Coordinates& b) {
  return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

// The motion is in the reader's parameters of the surface.
int CopyAsSpline(const std::vector<double>& breaks, const Face& face, const SurfaceCopy& surface,
                 auto motionAt) {
  // The spline lives in surface parameters, where a difference says little about millimetres. Both
  // places are therefore put on the surface and compared in space.
  const CubicSpline spline = Follow(breaks, motionAt, [&](double t, const Values& uv, double tolerance) {
    return Distance(PointAt(*face.surface, uv), PointAt(*face.surface, motionAt(t).place)) <= tolerance;
  });
  std::vector<double> u, v, uSpeeds, vSpeeds;
  // The shift goes in before the scale, as it is in the reader's units. Speeds are only scaled.
  for (const auto& [place, speed] : spline.motions) {
    u.push_back(surface.uScale * (place[0] + surface.uShift));
    v.push_back(surface.vScale * place[1]);
    uSpeeds.push_back(surface.uScale * speed[0]);
    vSpeeds.push_back(surface.vScale * speed[1]);
  }
  const int count = int(spline.knots.size());
  return Check(CKvWEdgeSpline().CreateEntity(surface.id, 3, count, spline.knots.data(),
                                             Multiplicities(spline.knots).data(), count, u.data(), v.data(),
                                             uSpeeds.data(), vSpeeds.data()),
               "a curve on a surface");
}

}  // namespace

int CopyPlane(const CKvPlane& plane, CKvWPlanarSurface& copy, bool isDatum, const char* name) {
  return Check(copy.CreateEntity(Get(plane, &CKvPlane::GetOrigin), Get(plane, &CKvPlane::GetUDirection),
                                 Get(plane, &CKvPlane::GetVDirection), isDatum, name),
               "a plane");
}

SurfaceCopy CopySurface(const Face& face) {
  // The id becomes that of the first kind that fits, so one Check at the end serves all of them.
  SurfaceCopy copy{-1};
  if (!CopyIf<CKvPlane>(face, copy) && !CopyIf<CKvCylinder>(face, copy) && !CopyIf<CKvCone>(face, copy) &&
      !CopyIf<CKvSphere>(face, copy) && !CopyIf<CKvTorus>(face, copy) &&
      !CopyIf<CKvBSplineSurface>(face, copy)) {
    // The box of the face bounds the spline to the part that is needed, as the surface itself may
    // reach much further.
    UvBox box;
    face.entity->GetUVBox(box);
    copy = SurfaceFollower(*face.surface).Copy(box);
  }
  Check(copy.id, "a surface");
  return copy;
}

CurveCopy CopyCurve(const EdgeUse& use, const Face& face, const SurfaceCopy& surface) {
  constexpr double kShortestArc = 0.06;
  // The writer takes rising limits, while an edge may run against its curve. That direction
  // survives in ends.
  const auto [low, high] = std::minmax(use.start, use.end);
  const KvWLimit ends{use.start, use.end};
  if (use.curve->GetType() == norvlumo::record_type::kEdgeLine && face.surface->HasLinearConversion()) {
    // The place at parameter 0 and the speed define the line, so its parameter stays that of the
    // reader and the limits need no conversion. With a u scale of 10 and no shift, place (1, 2)
    // and speed (0.5, 0) give origin (10, 2) and direction (5, 0); at t = 2 both sides are at u =
    // 20.
    const Motion start = At(use, 0);
    const KvWLimit origin{surface.uScale * (start.place[0] + surface.uShift),
                          surface.vScale * start.place[1]};
    const KvWLimit direction{surface.uScale * start.speed[0], surface.vScale * start.speed[1]};
    return {Check(CKvWEdgeLine().CreateEntity(surface.id, origin, direction, {low, high}, 1), "a line"),
            ends};
  }
  const auto* arc = dynamic_cast<const CKvEdgeArc*>(use.curve);
  const bool isOnPlane = face.surface->GetType() == norvlumo::record_type::kPlane;
  // The product is the length of the arc. With radius 0.1 and an angle of 0.5 it is 0.05, too
  // short, so such an arc becomes a spline, as do arcs on surfaces other than planes.
  if (arc && isOnPlane && !arc->SupportNeedsParameterConversion() &&
      arc->GetRadius() * (high - low) > kShortestArc) {
    const double radius = arc->GetRadius();
    double center[2];
    arc->GetCenter(center);
    const int id =
        CKvWEdgeArc().CreateEntity(surface.id, {center[0], center[1]}, {1, 1}, radius, {low, high}, 1);
    // The arc is limited by angles, but its ends are returned as lengths: a quarter circle of
    // radius 10 ends at 15.71.
    return {Check(id, "an arc"), {radius * use.start, radius * use.end}};
  }
  // Follow needs breaks that rise, hence low and high instead of start and end.
  return {CopyAsSpline(Breaks(*use.curve, low, high), face, surface, [&](double t) { return At(use, t); }),
          ends};
}
