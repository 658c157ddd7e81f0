// Curves as polylines. A piece is judged by five samples and the cubics that join them with their tangents.
// The tangents give away every turn that the points alone would miss: a whole number of turns of a helix
// has its samples on one line, but not the control points of these cubics.
#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "norvlumo/reader/geometry/curves/kv_curve.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

constexpr int kMostHalvings = 40;
constexpr std::size_t kMostPolylinePoints = 4'000'000;
// The rest of the sag is left for what the cubics miss of the curve.
constexpr double kShareOfSag = 0.95;

// Evenly spaced.
using CurvePiece = std::array<CKvCurve::Sample, 5>;

// Tells early that a span has no polyline within the limit. Each end of a damaged face's edges may ask for
// one.
class SpanAllowance {
public:
  explicit SpanAllowance(std::size_t mostPoints) : mostPoints_(mostPoints) {}

  std::size_t MostPoints() const { return mostPoints_; }

  // A chord that does not do after the last halving bridges a jump.
  bool Take(int halvings, bool isJump) {
    constexpr int kMostJumps = 64;
    constexpr double kChordsThatTellTheRate = 512;
    ++chords_;
    share_ += std::ldexp(1.0, -halvings);
    jumps_ += isJump;
    return jumps_ <= kMostJumps &&
           (chords_ < kChordsThatTellTheRate || chords_ <= 2 * share_ * static_cast<double>(mostPoints_));
  }

private:
  std::size_t mostPoints_;  // of the whole polyline
  double chords_ = 0;
  double share_ = 0;  // of the span that they cover
  int jumps_ = 0;
};

class Discretizer {
public:
  Discretizer(const CKvCurve& curve, double maxChordLength, double sag)
      : curve_(curve), maxChordLength_(maxChordLength), sag_(sag) {}

  bool HasSoundLimits() const { return maxChordLength_ > 0 && sag_ > 0; }

  // With the tangents of the piece itself at its ends.
  std::optional<CurvePiece> Between(double t0, double t1) const {
    const auto start = SampleOnSide(t0, t0 < t1 ? CurveSide::kRight : CurveSide::kLeft);
    const auto end = SampleOnSide(t1, t0 < t1 ? CurveSide::kLeft : CurveSide::kRight);
    const auto middle = curve_.SampleAt(std::midpoint(t0, t1));
    return start && middle && end ? Through(*start, *middle, *end) : std::nullopt;
  }

  std::optional<CurvePiece> Half(const CurvePiece& piece, std::size_t which) const {
    return Through(piece[2 * which], piece[2 * which + 1], piece[2 * which + 2]);
  }

  bool ChordWillDo(const CurvePiece& piece) const {
    const Vec3 &start = piece.front().point, &end = piece.back().point;
    if (PointDistance(start, end) > maxChordLength_) return false;
    const auto isNear = [&](const Vec3& point) {
      return PointSegmentDistance(point, start, end) <= kShareOfSag * sag_;
    };
    const double reach = (piece[1].t - piece[0].t) / 3;
    for (std::size_t i = 0; i < piece.size(); ++i) {
      // Where there is no tangent, the point must do.
      const Vec3 arm = IsFinite(piece[i].tangent) ? reach * piece[i].tangent : Vec3{};
      if (i > 0 && !isNear(piece[i].point - arm)) return false;
      if (i + 1 < piece.size() && !isNear(piece[i].point + arm)) return false;
    }
    return true;
  }

  // Appends all points of the piece but its first.
  bool Append(const std::optional<CurvePiece>& piece, int halvings, SpanAllowance& allowance,
              KvPolyline& polyline) const {
    if (!piece || polyline.points.size() >= allowance.MostPoints()) return false;
    const bool willDo = ChordWillDo(*piece);
    if (willDo || halvings == kMostHalvings) {
      AppendSample(piece->back(), polyline);
      return allowance.Take(halvings, !willDo);
    }
    const double leastChords = PointDistance(piece->front().point, piece->back().point) / maxChordLength_;
    return leastChords <= static_cast<double>(allowance.MostPoints()) &&
           Append(Half(*piece, 0), halvings + 1, allowance, polyline) &&
           Append(Half(*piece, 1), halvings + 1, allowance, polyline);
  }

  static void AppendSample(const CKvCurve::Sample& sample, KvPolyline& polyline) {
    polyline.parameters.push_back(sample.t);
    polyline.points.push_back({sample.point.x, sample.point.y, sample.point.z});
  }

private:
  // The point is the one without a side, which differs after the end of an edge polynomial.
  std::optional<CKvCurve::Sample> SampleOnSide(double t, CurveSide side) const {
    auto sample = curve_.SampleAt(t, side);
    const auto point = CurvePoint(curve_, t);
    if (!sample || !point) return std::nullopt;
    sample->point = *point;
    return sample;
  }

  std::optional<CurvePiece> Through(const CKvCurve::Sample& start, const CKvCurve::Sample& middle,
                                    const CKvCurve::Sample& end) const {
    const auto before = curve_.SampleAt(std::midpoint(start.t, middle.t));
    const auto after = curve_.SampleAt(std::midpoint(middle.t, end.t));
    if (!before || !after) return std::nullopt;
    return CurvePiece{start, *before, middle, *after, end};
  }

  const CKvCurve& curve_;
  double maxChordLength_;
  double sag_;
};

// The breakpoints on the way from t0 to t1, and t1.
std::vector<double> StopsOnTheWay(std::span<const double> breakpoints, double t0, double t1) {
  const Range range = Range::Between(t0, t1);
  std::vector<double> stops;
  if (!breakpoints.empty()) {
    for (const double t : breakpoints.subspan(
             static_cast<std::size_t>(LocateBreakpointSpan(breakpoints, range.low).span - 1))) {
      if (t >= range.high) break;
      if (t > (stops.empty() ? range.low : stops.back())) stops.push_back(t);
    }
  }
  if (t0 > t1) std::ranges::reverse(stops);
  stops.push_back(t1);
  return stops;
}

}  // namespace

bool norvlumo::DiscretizeCurve(const CKvCurve& curve, double t0, double t1, double maxChordLength, double sag,
                               std::size_t mostPoints, KvPolyline& polyline) {
  const Discretizer discretizer(curve, maxChordLength, sag);
  const auto start = curve.SampleAt(t0);
  if (!discretizer.HasSoundLimits() || !start) return false;
  KvPolyline made;
  Discretizer::AppendSample(*start, made);
  const std::vector<double> stops = StopsOnTheWay(curve.Spans().Breakpoints(), t0, t1);
  for (const double stop : stops) {
    const auto piece = discretizer.Between(made.parameters.back(), stop);
    SpanAllowance allowance(mostPoints + stops.size());
    if (!discretizer.Append(piece, 0, allowance, made)) return false;
  }
  polyline = std::move(made);
  return true;
}

std::int32_t CKvCurve::Discretize(double t0, double t1, KvPolyline& polyline, double maxChordLength,
                                  double sag) const {
  return DiscretizeCurve(*this, t0, t1, maxChordLength, sag, kMostPolylinePoints, polyline) ? 0 : kNotFound;
}

std::int32_t CKvCurve::RefineStep(double t, double& next, double* nextPoint, double maxChordLength,
                                  double sag) const {
  const Discretizer discretizer(*this, maxChordLength, sag);
  if (!discretizer.HasSoundLimits()) return kNotFound;
  auto piece = discretizer.Between(t, next);
  int halvings = 0;
  for (; piece && halvings < kMostHalvings && !discretizer.ChordWillDo(*piece); ++halvings) {
    piece = discretizer.Half(*piece, 0);
  }
  if (!piece) return kNotFound;
  next = piece->back().t;
  Store(piece->back().point, nextPoint);
  return halvings == 0 ? 1 : 0;
}
