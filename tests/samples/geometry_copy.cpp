/*
 * Hands geometry from the reader to the writer in exact form, and keeps track of how the
 * parameters change between the two. CopySurface has to come first: its result holds the writer's
 * id with a scale and a shift, and CopyPcurve needs them to place a curve on that surface. Curves
 * are evaluated in the reader's parameters, moved into the writer's by SurfaceCopy, and then
 * written as a line, an arc, a spline or a NURBS curve. A negative id from the writer ends in a
 * Refusal.
 */
#include "tests/samples/geometry_copy.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace norvlumo::testing {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// The getters fill an array of three doubles. Taking the getter as a member pointer lets one
// function serve all the surface classes.
template <typename Surface>
KvWVector VectorOf(const Surface& surface, bool (Surface::*get)(double*) const) {
  double values[3] = {};
  (surface.*get)(values);
  return {values[0], values[1], values[2]};
}

// Each value once, with its multiplicity.
struct Knots {
  // Knots are compared with the last value only, and exactly, so they must arrive in ascending
  // order. The full list 0 0 0 1 2 2 2 becomes the values 0 1 2 with the multiplicities 3 1 3.
  Knots() = default;
  explicit Knots(std::span<const double> full) {
    for (const double knot : full) Add(knot, 1);
  }
  void Add(double knot, int times) {
    if (values.empty() || values.back() != knot) {
      values.push_back(knot);
      multiplicities.push_back(0);
    }
    multiplicities.back() += times;
  }
  int Count() const { return static_cast<int>(values.size()); }

  std::vector<double> values;
  std::vector<int> multiplicities;
};

// A null pointer stands for a spline without weights.
const double* WeightsOrNull(std::span<const double> weights) {
  return weights.empty() ? nullptr : weights.data();
}

// ---- Surfaces ----

// The writer's sweeps start at 0 or later.
double TurnsToAdd(const CKvSurface& surface) {
  // Whole turns leave the surface where it is. A range from -1 gives ceil(1 / 6.28) = 1 turn and
  // then starts at 5.28; one that starts at 0 or above gets no turn.
  return kTurn * std::ceil(std::max(0.0, -surface.GetUMin()) / kTurn);
}

SurfaceCopy Copy(const CKvPlane& plane) {
  return {CKvWPlanarSurface().CreateEntity(VectorOf(plane, &CKvPlane::GetOrigin),
                                           VectorOf(plane, &CKvPlane::GetUDirection),
                                           VectorOf(plane, &CKvPlane::GetVDirection), false, nullptr)};
}

SurfaceCopy Copy(const CKvCylinder& cylinder) {
  const double shift = TurnsToAdd(cylinder);
  const KvWPlane base{VectorOf(cylinder, &CKvCylinder::GetOrigin), VectorOf(cylinder, &CKvCylinder::GetXAxis),
                      VectorOf(cylinder, &CKvCylinder::GetYAxis)};
  const int id = CKvWCylindricalSurface().CreateEntity(base, cylinder.GetRadius(), cylinder.GetUMin() + shift,
                                                       cylinder.GetUMax() + shift, cylinder.GetVMin(),
                                                       cylinder.GetVMax(), false, nullptr);
  // The range above is given in angles, but curves on the cylinder use arc length for u. With
  // radius 5 and a shift of one turn, u = -1 becomes 5 * 5.28 = 26.4. The shift must be the one
  // added to the range, or curves would lie outside the surface.
  return {.id = id, .uScale = cylinder.GetRadius(), .uShift = shift};
}

SurfaceCopy Copy(const CKvCone& cone) {
  const double shift = TurnsToAdd(cone);
  const int id = CKvWConicalSurface().CreateEntity(
      VectorOf(cone, &CKvCone::GetOrigin), VectorOf(cone, &CKvCone::GetXAxis),
      VectorOf(cone, &CKvCone::GetYAxis), VectorOf(cone, &CKvCone::GetZAxis), cone.GetHalfAngle(),
      cone.GetRadius(), cone.GetUMin() + shift, cone.GetUMax() + shift, cone.GetVMin(), cone.GetVMax(), false,
      nullptr);
  // Unlike on the cylinder, u remains an angle here, so there is a shift but no scale.
  return {.id = id, .uShift = shift};
}

SurfaceCopy Copy(const CKvSphere& sphere) {
  const int id = CKvWSphericalSurface().CreateEntity(
      VectorOf(sphere, &CKvSphere::GetCenter), VectorOf(sphere, &CKvSphere::GetXAxis),
      VectorOf(sphere, &CKvSphere::GetYAxis), VectorOf(sphere, &CKvSphere::GetZAxis), sphere.GetRadius(),
      sphere.GetUMin(), sphere.GetUMax(), sphere.GetVMin(), sphere.GetVMax(), false, nullptr);
  // Both parameters are angles, and curves take both as lengths along the radius.
  return {id, sphere.GetRadius(), sphere.GetRadius()};
}

SurfaceCopy Copy(const CKvTorus& torus) {
  const double major = torus.GetMajorRadius(), minor = torus.GetMinorRadius();
  // The distance from the axis in the middle of the v range, with its sign. It can be negative
  // only if the tube is thicker than the ring: major 1 and minor 3 at v = pi give 1 - 3 = -2, the
  // inner part of a torus that cuts through itself.
  const bool isCore = major + minor * std::cos((torus.GetVMin() + torus.GetVMax()) / 2) < 0;
  const int id = CKvWToroidalSurface().CreateEntity(
      VectorOf(torus, &CKvTorus::GetCenter), VectorOf(torus, &CKvTorus::GetXAxis),
      VectorOf(torus, &CKvTorus::GetYAxis), VectorOf(torus, &CKvTorus::GetZAxis), major, minor,
      torus.GetUMin(), torus.GetUMax(), torus.GetVMin(), torus.GetVMax(), false, nullptr, isCore);
  return {id, major, minor};
}

SurfaceCopy Copy(const CKvBSplineSurface& surface) {
  const Knots u(surface.GetKnotsU()), v(surface.GetKnotsV());
  const auto poles = surface.GetPoles();
  std::vector<KvWVector> points;
  // The poles lie in one flat array, three numbers each, and keep their order.
  for (std::size_t i = 0; i < poles.size(); i += 3) points.push_back({poles[i], poles[i + 1], poles[i + 2]});
  return {CKvWBSplineSurface().CreateEntity(
      surface.GetDegreeU(), u.Count(), u.values.data(), u.multiplicities.data(), surface.GetDegreeV(),
      v.Count(), v.values.data(), v.multiplicities.data(), static_cast<int>(points.size()), points.data(),
      WeightsOrNull(surface.GetWeights()))};
}

// ---- Edge curves ----

KvWLimit Along(const KvWLimit& from, double factor, const KvWLimit& way) {
  return {from.first + factor * way.first, from.second + factor * way.second};
}

// A piece of a curve, seen in the parameters of the writer's surface.
class PcurveCopier {
public:
  // Holds references to the curve and the surface copy, so both must outlive it. The writer gets
  // its ranges as low and high, while ends_ keeps the order of the edge, which may run against the
  // curve.
  PcurveCopier(const CKvEdge& curve, double start, double end, const SurfaceCopy& surface)
      : curve_(curve),
        surface_(surface),
        ends_{start, end},
        low_(std::min(start, end)),
        high_(std::max(start, end)) {}

  PcurveCopy Line() const {
    // Point and derivative at 0 give origin + t * direction. The direction is not normalised, so t
    // means the same as in the reader and the limits need no change.
    const auto [origin, direction, unused] = At(0);
    return {CKvWEdgeLine().CreateEntity(surface_.id, origin, direction, {low_, high_}, 1), ends_};
  }

  // As an arc if it is still a circle, and long enough for one.
  PcurveCopy Conic() const {
    const auto [point, first, second] = At(0);
    // For a circle of radius r at parameter 0, the first derivative is (0, r) and the second (-r,
    // 0). Unequal scales of u and v break this: with uScale 5 and vScale 1 the second becomes
    // (-5r, 0), an ellipse. A circle that runs clockwise fails as well, since its first derivative
    // is (0, -r).
    const double radius = first.second;
    const bool isCircle =
        std::abs(first.first) + std::abs(second.second) + std::abs(second.first + radius) < 1e-12;
    const bool hasSpans = curve_.GetSupportSurface()->GetType() == record_type::kBSplineSurface;
    if (!isCircle || hasSpans || radius * (high_ - low_) < 0.06) return RationalConic();
    // The second derivative points from the curve to the centre, so point + second is the centre.
    // The limits turn from angles into arc lengths: radius 2 and ends 0 and pi give 0 and 6.28.
    return {
        CKvWEdgeArc().CreateEntity(surface_.id, Along(point, 1, second), {1, 1}, radius, {low_, high_}, 1),
        {radius * ends_.first, radius * ends_.second}};
  }

  PcurveCopy Polynomial(int degree) const {
    std::vector<double> breaks;
    // Local parameter 0 of one span past the last is the end of the curve, so n spans give n + 1
    // breaks.
    for (int span = 1; span <= curve_.GetSpanCount() + 1; ++span) {
      breaks.push_back(curve_.SpanToGlobalParameter(0, span));
    }
    return degree == 3 ? Cubic(breaks) : Quintic(breaks);
  }

  PcurveCopy BSpline(const CKvEdgeBSplineCurve& spline) const {
    const CKvSurface& support = *curve_.GetSupportSurface();
    const auto poles = spline.GetPoles();
    std::vector<KvWLimit> points;
    for (std::size_t i = 0; i < poles.size(); i += 2) {
      // Poles are first brought to the parameters that the reader evaluates, since SurfaceCopy
      // starts from those. Scale and shift are affine, so moving the poles moves the whole curve
      // exactly, with its weights as they are.
      const double uv[] = {support.FromNaturalU(poles[i]), support.FromNaturalV(poles[i + 1])};
      points.push_back(surface_.Point(uv));
    }
    return Nurbs(spline.GetDegree(), Knots(spline.GetKnots()), points, spline.GetWeights());
  }

private:
  // The point and two derivatives.
  std::array<KvWLimit, 3> At(double t, CurveSide side = CurveSide::kAny) const {
    double values[6] = {};
    curve_.EvalDerivatives2D(t, 2, values, side);
    // Only the point takes the shift; a constant drops out of the derivatives.
    return {surface_.Point(values), surface_.Vector(values + 2), surface_.Vector(values + 4)};
  }

  // In four pieces of equal angle.
  PcurveCopy RationalConic() const {
    // Half the angle of a piece. A full turn gives pi / 4, so the tangents at the two ends of a
    // piece still meet.
    const double half = (high_ - low_) / 8;
    Knots knots;
    std::vector<KvWLimit> points;
    std::vector<double> weights;
    for (int piece = 0; piece <= 4; ++piece) {
      // The last break is high_ itself, so that rounding cannot part the last knot from the range.
      const double t = piece == 4 ? high_ : low_ + 2 * half * piece;
      const auto [point, tangent, unused] = At(t);
      knots.Add(t, piece % 4 == 0 ? 3 : 2);
      // Each piece is a rational quadratic: its middle pole lies where the end tangents meet,
      // tan(half) along the tangent, with the weight cos(half). Affine maps keep this, so it
      // serves ellipses too.
      points.insert(points.end(), {point, Along(point, std::tan(half), tangent)});
      weights.insert(weights.end(), {1, std::cos(half)});
    }
    // The last round adds a middle pole for a fifth piece that does not exist. Without it 9 poles
    // remain, which fits the knots: 3 + 2 + 2 + 2 + 3 = 12 = 9 + 2 + 1.
    points.pop_back();
    weights.pop_back();
    return Nurbs(2, knots, points, weights);
  }

  PcurveCopy Cubic(const std::vector<double>& breaks) const {
    // Points and tangents at n breaks fix 2n poles, and a cubic needs 2n + 4 knots: 4 at each end
    // and 2 at each inner break. Three breaks give 4 + 2 + 4 = 10.
    std::vector<int> multiplicities(breaks.size(), 2);
    multiplicities.front() = multiplicities.back() = 4;
    std::vector<double> u, v, uTangents, vTangents;
    for (const double t : breaks) {
      const auto [point, tangent, unused] = At(t);
      u.push_back(point.first);
      v.push_back(point.second);
      uTangents.push_back(tangent.first);
      vTangents.push_back(tangent.second);
    }
    const int count = static_cast<int>(breaks.size());
    return {CKvWEdgeSpline().CreateEntity(surface_.id, 3, count, breaks.data(), multiplicities.data(), count,
                                          u.data(), v.data(), uTangents.data(), vTangents.data()),
            ends_};
  }

  // The writer's splines take no second derivatives, so each span becomes a Bézier piece.
  PcurveCopy Quintic(const std::vector<double>& breaks) const {
    Knots knots;
    knots.Add(breaks.front(), 6);
    std::vector<KvWLimit> points{At(breaks.front())[0]};
    for (std::size_t i = 1; i < breaks.size(); ++i) {
      // Point, tangent and second derivative at both ends fix the six poles of a quintic piece.
      // For a span of length h, step is h / 5 and bend is h * h / 20: a length of 10 gives 2 and
      // 5.
      const double step = (breaks[i] - breaks[i - 1]) / 5, bend = step * step * 5 / 4;
      const auto from = At(breaks[i - 1]), to = At(breaks[i]);
      points.insert(points.end(),
                    {Along(from[0], step, from[1]), Along(Along(from[0], 2 * step, from[1]), bend, from[2]),
                     Along(Along(to[0], -2 * step, to[1]), bend, to[2]), Along(to[0], -step, to[1]), to[0]});
      // Neighbouring pieces share a pole, so n pieces have 5n + 1 of them, and inner knots count 5
      // times where the ends count 6.
      knots.Add(breaks[i], i + 1 == breaks.size() ? 6 : 5);
    }
    return Nurbs(5, knots, points, {});
  }

  PcurveCopy Nurbs(int degree, const Knots& knots, const std::vector<KvWLimit>& points,
                   std::span<const double> weights) const {
    return {CKvWEdgeNURBS().CreateEntity(surface_.id, degree, knots.Count(), knots.values.data(),
                                         knots.multiplicities.data(), static_cast<int>(points.size()),
                                         points.data(), {low_, high_}, WeightsOrNull(weights)),
            ends_};
  }

  const CKvEdge& curve_;
  const SurfaceCopy& surface_;
  KvWLimit ends_;
  double low_, high_;
};

template <typename... Kinds>
SurfaceCopy CopyOneOf(const CKvSurface& surface) {
  // The id stays at -1 if no kind matches, which CopySurface turns into a Refusal. Otherwise the
  // cast picks the overload of Copy.
  SurfaceCopy copy{.id = -1};
  ((dynamic_cast<const Kinds*>(&surface) ? void(copy = Copy(static_cast<const Kinds&>(surface))) : void()),
   ...);
  return copy;
}

}  // namespace

// Zero and above pass through unchanged, so a call to the writer can be wrapped in place.
int Accepted(int result, const char* what) {
  if (result < 0) throw Refusal(std::string(what) + " gives " + std::to_string(result));
  return result;
}

bool WriterHasSurface(std::int32_t type) {
  return (type >= record_type::kPlane && type <= record_type::kTorus) || type == record_type::kBSplineSurface;
}

bool WriterHasEdgeCurve(std::int32_t type) {
  return (type >= record_type::kEdgeLine && type <= record_type::kEdgeEllipse) ||
         type == record_type::kEdgePolynomialCurve || type == record_type::kEdgeBSplineCurve;
}

SurfaceCopy CopySurface(const CKvSurface& surface) {
  const auto copy =
      CopyOneOf<CKvPlane, CKvCylinder, CKvCone, CKvSphere, CKvTorus, CKvBSplineSurface>(surface);
  Accepted(copy.id, "a surface");
  return copy;
}

// The surface must be the copy of the one that the curve lies on, as its id, scale and shift are
// used. Whatever is not a polynomial, a spline or a line is taken for a conic, so other types have
// to be kept out beforehand with WriterHasEdgeCurve.
PcurveCopy CopyPcurve(const CKvEdge& curve, double start, double end, const SurfaceCopy& surface) {
  const PcurveCopier copier(curve, start, end, surface);
  const auto* polynomial = dynamic_cast<const CKvEdgePolynomialCurve*>(&curve);
  const auto* spline = dynamic_cast<const CKvEdgeBSplineCurve*>(&curve);
  const PcurveCopy copy = polynomial ? copier.Polynomial(polynomial->GetDegree())
                          : spline   ? copier.BSpline(*spline)
                          : curve.GetType() == record_type::kEdgeLine ? copier.Line()
                                                                      : copier.Conic();
  Accepted(copy.id, "a pcurve");
  return copy;
}

}  // namespace norvlumo::testing
