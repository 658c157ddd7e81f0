/*
 * Evaluates planes directly, and the four round surfaces as a meridian turned about an axis. Each
 * round evaluator builds a frame and a meridian, a radius and a height that depend on v, and
 * TurnMeridian combines them. The split gives the partials: u acts only on the turn and v only on
 * the meridian.
 */
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

struct MeridianPoint {
  double radius, height;
};

Frame FrameOfAxes(const SurfaceAxes& axes) {
  return ToFrame(axes.xAxis, axes.yAxis, axes.zAxis, axes.origin);
}

// meridian(j) is derived j times in v.
template <typename Meridian>
EvalStatus TurnMeridian(const Frame& frame, double angle, Meridian meridian, Derivatives<Vec3>& out) {
  const Turn turn(angle);
  out.GetOrders().ForEach([&](int i, int j) {
    const MeridianPoint point = meridian(j);
    out(i, j) = point.radius * turn.Along(frame.x, frame.y, i);
    // The height does not depend on u, so it enters only where i is 0.
    if (i == 0) out(i, j) += point.height * frame.z;
  });
  // The origin is constant, so it belongs to the point and to no derivative.
  out[0] += frame.origin;
  return kEvalDone;
}

// With radius 2, slope {0.6, 0.8} and v = 5, the point is {5, 4}, the first derivative is the
// slope and later ones are zero.
auto StraightMeridian(double radius, const MeridianPoint& slope, double v) {
  return [=](int j) {
    return j == 0   ? MeridianPoint{radius + v * slope.radius, v * slope.height}
           : j == 1 ? slope
                    : MeridianPoint{};
  };
}

// With distance 5, radius 2 and v = 0, the point is {7, 0} and the first derivative {0, 2}; the
// distance is constant and counts for j = 0 only.
auto RoundMeridian(double distanceFromAxis, double radius, double v) {
  return [=, turn = Turn(v)](int j) {
    return MeridianPoint{(j == 0 ? distanceFromAxis : 0) + radius * turn.Cos(j), radius * turn.Sin(j)};
  };
}

}  // namespace

bool CKvPlane::ParameterVectorToSpace(const double* uv, double* vector) const {
  if (data_) Store(uv[0] * ToVec3(data_->uDirection) + uv[1] * ToVec3(data_->vDirection), vector);
  return data_ != nullptr;
}

EvalStatus CKvPlane::Evaluate(const Vec2& at, Quadrant, EvalMode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const Vec3 alongU = ToVec3(data_->uDirection), alongV = ToVec3(data_->vDirection);
  out[0] = ToVec3(data_->origin) + at.u * alongU + at.v * alongV;
  // The orders are tested first, since out need not have room for a first partial.
  if (out.GetOrders().u > 0) out(1, 0) = alongU;
  if (out.GetOrders().v > 0) out(0, 1) = alongV;
  return kEvalDone;
}

EvalStatus CKvCylinder::Evaluate(const Vec2& at, Quadrant, EvalMode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const Vec3 x = ToVec3(data_->xAxis), y = ToVec3(data_->yAxis);
  return TurnMeridian({x, y, CrossProduct(x, y), ToVec3(data_->origin)}, at.u,
                      StraightMeridian(data_->radius, {0, 1}, at.v), out);
}

EvalStatus CKvCone::Evaluate(const Vec2& at, Quadrant, EvalMode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  // The stored angle is measured from the radial direction: its cosine widens the radius and its
  // sine climbs the axis.
  const Turn slope(data_->angle);
  return TurnMeridian(FrameOfAxes(*data_), at.u,
                      StraightMeridian(data_->radius, {slope.Cos(), slope.Sin()}, at.v), out);
}

CKvSphere::CKvSphere(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : RoundSurface(id, context, owner) {
  if (!data_) return;
  // Normalizing once here lets Evaluate and the axis getters share one unit frame.
  const Frame stored = FrameOfAxes(*data_);
  frame_ = {NormalizeVector(stored.x), NormalizeVector(stored.y), NormalizeVector(stored.z), stored.origin};
}

bool CKvSphere::CopyAxis(const Vec3& axis, double* out) const {
  if (data_) Store(axis, out);
  return data_ != nullptr;
}

EvalStatus CKvSphere::Evaluate(const Vec2& at, Quadrant, EvalMode, PointDerivatives& out) const {
  return data_ ? TurnMeridian(frame_, at.u, RoundMeridian(0, data_->radius, at.v), out) : kEvalFailed;
}

EvalStatus CKvTorus::Evaluate(const Vec2& at, Quadrant, EvalMode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  return TurnMeridian(FrameOfAxes(*data_), at.u, RoundMeridian(data_->majorRadius, data_->minorRadius, at.v),
                      out);
}
