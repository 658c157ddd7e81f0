/*
 * Answers questions about ranges, spans and closure of a B-spline surface and evaluates it, all
 * from its record. The record keeps u and v apart in the same form, so one set of helpers serves
 * both. Evaluate first brings the parameters into the knots, then hands both bases, the poles and
 * any weights to EvalBSplineSurface. Closure is found by comparing evaluated points.
 */
#include "norvlumo/reader/geometry/surfaces/bspline_surface.h"

#include "norvlumo/numerics/bspline.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

ParameterRange BoundsOfKnots(const BSplineDirection& direction) {
  return {direction.knots.First(), direction.knots.Last()};
}

// The second value is the degree plus one, so 4 for a cubic.
BSplineBasis BasisOfDirection(const BSplineDirection& direction) {
  return {direction.fullKnots, std::min(direction.knots.degree, kMaxSplineOrder) + 1};
}

// Only a degree of at most 1 may leave the knots, and only if the mode extends. With knots from 0
// to 1, t = 1.5 then stays 1.5; a cubic is held at 1.
double KeepInKnots(const BSplineDirection& direction, double t, EvalMode mode) {
  if (mode.extends && direction.knots.degree <= 1) return t;
  return Range{direction.knots.First(), direction.knots.Last()}.Clamp(t);
}

// point(across, along)
template <typename Point>
bool BordersMeet(const ParameterRange& across, const ParameterRange& along, Point point) {
  // Samples three places only: for a range from 0 to 1 these are 0, 1 and 0.5. A missing point
  // counts as a gap.
  return std::ranges::all_of(std::array{along.start, along.end, (along.start + along.end) / 2},
                             [&](double t) {
                               const auto start = point(across.start, t), end = point(across.end, t);
                               return start && end && PointDistance(*start, *end) < 1e-4;
                             });
}

void WriteEnds(const ParameterRange& range, double& start, double& end) {
  start = range.start;
  end = range.end;
}

}  // namespace

bool CKvBSplineSurface::GetParameterBox(double& uStart, double& uEnd, double& vStart, double& vEnd) const {
  if (!data_) return false;
  WriteEnds(data_->u.Limits(), uStart, uEnd);
  WriteEnds(data_->v.Limits(), vStart, vEnd);
  return true;
}

bool CKvBSplineSurface::GetActiveRanges(std::int32_t& uMarker, std::int32_t& vMarker, double& uStart,
                                        double& uEnd, double& vStart, double& vEnd) const {
  if (!data_) return false;
  const auto u = data_->u.OwnRange(), v = data_->v.OwnRange();
  // Both ranges must exist before anything is written, so a false result leaves every output
  // untouched.
  if (!u || !v) return false;
  uMarker = data_->u.mark;
  vMarker = data_->v.mark;
  WriteEnds(*u, uStart, uEnd);
  WriteEnds(*v, vStart, vEnd);
  return true;
}

ParameterRange CKvBSplineSurface::GetUBounds() const {
  return data_ ? BoundsOfKnots(data_->u) : kMissingRange;
}

ParameterRange CKvBSplineSurface::GetVBounds() const {
  return data_ ? BoundsOfKnots(data_->v) : kMissingRange;
}

bool CKvBSplineSurface::GetURange(double& minimum, double& maximum) const {
  return WriteRange(GetUBounds(), 0, minimum, maximum);
}

bool CKvBSplineSurface::GetVRange(double& minimum, double& maximum) const {
  return WriteRange(GetVBounds(), 0, minimum, maximum);
}

bool CKvBSplineSurface::IsClosedU() const {
  return BordersMeet(GetUBounds(), GetVBounds(),
                     [this](double u, double v) { return SurfacePoint(*this, u, v); });
}

bool CKvBSplineSurface::IsClosedV() const {
  // The roles are swapped: v runs across, so the lambda takes v first and puts the pair back in
  // order for SurfacePoint.
  return BordersMeet(GetVBounds(), GetUBounds(),
                     [this](double v, double u) { return SurfacePoint(*this, u, v); });
}

std::int32_t CKvBSplineSurface::GetSpanCountU() const { return SpansU().Count(); }

std::int32_t CKvBSplineSurface::GetSpanCountV() const { return SpansV().Count(); }

// The table points into the record without owning it, so it must not outlive the record. Null
// makes it count 0 spans.
SpanTable CKvBSplineSurface::SpansU() const {
  return SpanTable(data_ ? &data_->u.knots : nullptr, Beyond::kClamp);
}

SpanTable CKvBSplineSurface::SpansV() const {
  return SpanTable(data_ ? &data_->v.knots : nullptr, Beyond::kClamp);
}

EvalStatus CKvBSplineSurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                       PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  // Weights go along only for a rational surface; otherwise an empty span takes their place.
  const BSplineSurface spline{BasisOfDirection(data_->u), BasisOfDirection(data_->v), data_->controlPoints,
                              data_->IsRational() ? data_->weights : Values()};
  const Vec2 inside{KeepInKnots(data_->u, at.u, mode), KeepInKnots(data_->v, at.v, mode)};
  return EvalBSplineSurface(spline, inside, SideInU(side), SideInV(side), out) ? kEvalDone : kEvalFailed;
}
