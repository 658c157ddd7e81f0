// From a point to its parameter: polylines of the curve give the starts for local searches.
#include "norvlumo/reader/geometry/curves/kv_curve.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// A point this near is accepted whatever the tolerance.
constexpr double kNearEnough = 0.1;

struct Foot {
  double t;
  double distance;
};

// On the unbounded line through a chord, whose parameter runs evenly.
Foot ProjectPointOnChord(const KvPolyline& polyline, std::size_t chord, const Vec3& point) {
  const double start = polyline.parameters[chord];
  const double length = polyline.parameters[chord + 1] - start;
  const Vec3 origin = ToVec3(polyline.points[chord]);
  const Vec3 slope = (ToVec3(polyline.points[chord + 1]) - origin) / length;
  const double square = DotProduct(slope, slope);
  if (std::abs(length) < 1e-12 || square < 1e-30) return {start, PointDistance(point, origin)};
  const double step = DotProduct(point - origin, slope) / square;
  return {start + step, PointDistance(point, origin + step * slope)};
}

// Steps to the foot on the tangent, again and again. Beside a tight bend that overshoots: a step that leads
// no nearer is halved.
Foot RefineProjection(const CKvCurve& curve, const Vec3& point, double start, const Range& range,
                      double tolerance) {
  constexpr int kMostSteps = 500;
  auto sample = curve.SampleAt(start);
  if (!sample) return {start, std::numeric_limits<double>::infinity()};
  double distance = PointDistance(sample->point, point);
  double share = 1;
  for (int step = 0; distance > tolerance && step < kMostSteps; ++step) {
    const double toFoot = DotProduct(point - sample->point, sample->tangent) /
                          (DotProduct(sample->tangent, sample->tangent) + 1e-30);
    const double t = std::lerp(sample->t, range.Clamp(sample->t + toFoot), share);
    if (!(std::abs(t - sample->t) >= 1e-8)) break;
    const auto next = curve.SampleAt(t);
    if (next && PointDistance(next->point, point) < distance) {
      sample = next;
      distance = PointDistance(next->point, point);
      share = 1;
    } else {
      share /= 2;
    }
  }
  return {sample->t, distance};
}

class FootSearch {
public:
  FootSearch(const CKvCurve& curve, const Vec3& point, double tolerance)
      : curve_(curve), point_(point), tolerance_(tolerance) {}

  // With finer polylines as long as they stay short.
  std::optional<Foot> Find(const Range& range) {
    constexpr double kLongestChord = 1e6;
    constexpr std::size_t kMostPoints = 1 << 13;
    constexpr std::size_t kShort = 50;
    KvPolyline polyline;
    for (const double sag : {0.1, 0.01, 0.001, 1e-4, 1e-5}) {
      if (!DiscretizeCurve(curve_, range.low, range.high, kLongestChord, sag, kMostPoints, polyline)) {
        return std::nullopt;
      }
      for (std::size_t chord = 0; chord + 1 < polyline.points.size(); ++chord) {
        if (SearchChord(polyline, chord, sag)) return best_;
      }
      if (polyline.points.size() >= kShort) break;
    }
    if (best_.distance < kNearEnough) return best_;
    const Foot onLine = ProjectPointOnChord(polyline, 0, point_);
    if (polyline.points.size() != 2 || !(onLine.distance <= tolerance_)) return std::nullopt;
    // The curve need not run as evenly as its chord.
    const auto there = CurvePoint(curve_, onLine.t);
    return there ? Foot{onLine.t, PointDistance(*there, point_)} : onLine;
  }

private:
  // These tell whether the tolerance is reached.
  bool Offer(const Foot& foot) {
    if (foot.distance < best_.distance) best_ = foot;
    return best_.distance <= tolerance_;
  }

  bool SearchChord(const KvPolyline& polyline, std::size_t chord, double sag) {
    const Foot foot = ProjectPointOnChord(polyline, chord, point_);
    if (!(foot.distance <= 10 * sag)) return false;
    const Range range{polyline.parameters[chord], polyline.parameters[chord + 1]};
    if (!range.Holds(foot.t)) {
      const std::size_t end = foot.t < range.low ? chord : chord + 1;
      const double distance = PointDistance(point_, ToVec3(polyline.points[end]));
      if (Offer({polyline.parameters[end], distance})) return true;
      // The curve may reach beyond the end of its chord, though not by more than the sag.
      if (distance > sag + kNearEnough) return false;
    }
    return Offer(RefineProjection(curve_, point_, range.Clamp(foot.t), range, tolerance_));
  }

  const CKvCurve& curve_;
  Vec3 point_;
  double tolerance_;
  Foot best_{kMissingReal, 1e40};
};

// Along the curve, by its speeds at both.
double LengthBetween(const CKvCurve& curve, double a, double b) {
  const auto from = curve.SampleAt(a), to = curve.SampleAt(b);
  if (!from || !to) return std::numeric_limits<double>::infinity();
  return std::abs(b - a) * (Length(from->tangent) + Length(to->tangent)) / 2;
}

}  // namespace

// Newton's method for a root of the squared distance.
bool CKvCurve::InvertPoint(const double* point, double start, double& t, double tolerance) const {
  constexpr int kMostSteps = 100;
  const Vec3 target = ToVec3(point);
  Range range{};
  const bool isBounded = GetParameterRange(range.low, range.high);
  Foot best{start, std::numeric_limits<double>::infinity()};
  bool isLast = false;
  t = start;
  for (int step = 0; step < kMostSteps; ++step) {
    const auto sample = SampleAt(t);
    if (!sample) break;
    const Vec3 gap = sample->point - target;
    const double distance = Length(gap);
    const double gradient = 2 * DotProduct(gap, sample->tangent);
    if (distance < best.distance) best = {t, distance};
    if (isLast || distance < 1e-6 || std::abs(gradient) < (distance <= tolerance ? 1e-14 : 1e-100)) break;
    const double wanted = t - distance * distance / gradient;
    const double next = isBounded ? range.Clamp(wanted) : wanted;
    isLast = std::abs(next - t) < 1e-6 && Length((next - t) * sample->tangent) < tolerance;
    t = next;
  }
  t = best.t;
  return best.distance < tolerance;
}

bool CKvCurve::ProjectPointInRange(const double* point, double t0, double t1, double& t,
                                   double tolerance) const {
  const auto foot = FootSearch(*this, ToVec3(point), tolerance).Find(Range::Between(t0, t1));
  if (!foot) return false;
  t = foot->t;
  // Beside a curve there is no root, and the search for it can leap away by any number of turns.
  double refined = t;
  if (foot->distance > 1e-6 && InvertPoint(point, foot->t, refined, tolerance) &&
      LengthBetween(*this, t, refined) <= 2 * (foot->distance + tolerance))
    t = refined;
  return true;
}

bool CKvCurve::ProjectPoint(const double* point, double& t, double tolerance) const {
  return ProjectPointInRange(point, GetStartParameter(), GetEndParameter(), t, tolerance);
}

bool CKvCurve::ProjectOnLine(const double* point, const Sample& atZero, double& t, double tolerance) {
  const double foot =
      DotProduct(ToVec3(point) - atZero.point, atZero.tangent) / DotProduct(atZero.tangent, atZero.tangent);
  if (!std::isfinite(foot)) return false;
  t = foot;
  return PointDistance(ToVec3(point), atZero.point + t * atZero.tangent) <= tolerance;
}
