#include "norvlumo/reader/topology/segment_ends.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/curves/analytic_edges.h"
#include "norvlumo/reader/topology/kv_point.h"

namespace norvlumo {
namespace {

constexpr double kFarAway = std::numeric_limits<double>::infinity();
// Lengths, in millimetres.
constexpr double kSameLength = 1e-6;
constexpr double kVertexLength = 0.001;                  // from a vertex to what is still at it
constexpr double kWideVertexLength = 0.1;                // the same, for the least exact vertices
constexpr double kRoughLength = 0.5, kWorstLength = 10;  // the distances that the last resorts accept
// Parameters of curves.
constexpr double kRoundedParameter = 1e-11;
constexpr double kSameParameter = 1e-6;
constexpr double kNearParameter = 0.001;  // those that differ by more are two places on the curve

double DistanceToCurveAt(const Coordinates& point, const CKvCurve& curve, double parameter) {
  const auto on = PointOnCurve(curve, parameter);
  return on ? std::hypot((*on)[0] - point[0], (*on)[1] - point[1], (*on)[2] - point[2]) : kFarAway;
}

// Nothing unless the point lies within the tolerance.
std::optional<double> ProjectInRange(const CKvCurve& curve, const Coordinates& point, double from, double to,
                                     double tolerance) {
  double parameter = kMissingReal;
  return curve.ProjectPointInRange(point.data(), from, to, parameter, tolerance) ? std::optional(parameter)
                                                                                 : std::nullopt;
}

SegmentEnd EndAt(SegmentEnd::Status status, double parameter, double alternative = 0) {
  return {.status = status, .parameter = parameter, .alternative = alternative};
}

// The parameter after which a line is back that runs around a closed surface, whatever its record covers.
std::optional<double> TurnOfLine(const CKvEdgeLine& line) {
  const CKvSurface* surface = line.GetSupportSurface();
  UvCoordinates from{}, way{};
  if (surface == nullptr || line.Eval2D(line.GetStartParameter(), from.data(), way.data()) != kEvalDone)
    return std::nullopt;
  const double turns[] = {
      surface->IsClosedU() ? surface->GetUMax() - surface->GetUMin() : numerics::kFullTurn,
      surface->IsClosedV() ? surface->GetVMax() - surface->GetVMin() : numerics::kFullTurn};
  for (const std::size_t direction : {0, 1}) {
    if (way[direction] == 0) continue;
    const double turn = turns[direction] / std::abs(way[direction]);
    if (std::isfinite(turn) && LeadsAround(*surface, from, {turn * way[0], turn * way[1]})) return turn;
  }
  return std::nullopt;
}

// Nothing for an open curve.
std::optional<double> TurnOf(const CKvCurve& curve) {
  if (dynamic_cast<const CKvEllipticEdge*>(&curve) != nullptr) return numerics::kFullTurn;
  const auto* line = dynamic_cast<const CKvEdgeLine*>(&curve);
  if (const auto turn = line != nullptr ? TurnOfLine(*line) : std::nullopt) return turn;
  const double length = curve.GetEndParameter() - curve.GetStartParameter();
  return length > kSameParameter && curve.IsClosed() ? std::optional(length) : std::nullopt;
}

class EndSearch {
public:
  using Found = std::optional<SegmentEnd>;

  EndSearch(const CKvCurveSegment& segment, const CKvCurve& curve, const CKvPointOnCurve& vertex,
            const Coordinates& point, EndUse use)
      : segment_(segment),
        curve_(curve),
        vertex_(vertex),
        point_(point),
        isForTable_(use == EndUse::kForTable),
        start_(curve.GetStartParameter()),
        end_(curve.GetEndParameter()),
        tolerance_(std::clamp(vertex.GetTolerance(), kVertexLength, kWideVertexLength)) {}

  SegmentEnd Run(bool isEnd) {
    guess_ = isEnd ? end_ : start_;
    const double atOwnEnd = DistanceAt(guess_);
    if (const double other = isEnd ? start_ : end_; atOwnEnd > tolerance_ && DistanceAt(other) < atOwnEnd) {
      guess_ = other;
    }
    Consider(guess_, atOwnEnd);
    const double linked = vertex_.GetLinkedParameter();
    isLinked_ = linked != kMissingReal;
    linked_ = isLinked_ ? curve_.FromNaturalParameter(linked) : guess_;

    if (atOwnEnd <= tolerance_ && IsOpen()) return AtEndOfCurve(atOwnEnd);
    for (const auto step : {&EndSearch::TryLinked, &EndSearch::TryOwnParameter, &EndSearch::TryProjections,
                            &EndSearch::TryLastResorts}) {
      if (const Found found = (this->*step)()) return *found;
    }
    return bestDistance_ < kWorstLength ? EndAt(SegmentEnd::kNearest, best_) : SegmentEnd{};
  }

private:
  double DistanceAt(double parameter) const { return DistanceToCurveAt(point_, curve_, parameter); }

  double Consider(double parameter, double distance) {
    if (distance < bestDistance_) best_ = parameter, bestDistance_ = distance;
    return distance;
  }
  double Consider(double parameter) { return Consider(parameter, DistanceAt(parameter)); }
  bool Fits(double parameter) { return Consider(parameter) <= tolerance_ + kSameLength; }

  bool IsOpen() const {
    const auto first = PointOnCurve(curve_, start_);
    return !first || DistanceToCurveAt(*first, curve_, end_) > kSameLength;
  }

  // The linked parameter may be another place of the curve at the same point.
  SegmentEnd AtEndOfCurve(double atOwnEnd) const {
    double low = 0;
    double high = 0;
    const bool isInRange = !curve_.GetParameterRange(low, high) || (low <= linked_ && linked_ <= high);
    const double distance = DistanceAt(linked_);
    const bool isElsewhere = std::abs(guess_ - linked_) > kNearParameter;
    const bool isRival = isForTable_ ? isElsewhere || distance < atOwnEnd
                                     : isElsewhere && std::abs(atOwnEnd - distance) < kSameLength;
    return isInRange && distance <= tolerance_ && isRival ? EndAt(SegmentEnd::kAmbiguous, linked_, guess_)
                                                          : EndAt(SegmentEnd::kEndOfCurve, guess_);
  }

  Found TryLinked() {
    double parameter = linked_;
    double projected = kMissingReal;
    const bool isOutside = parameter < start_ - kSameParameter || parameter > end_ + kSameParameter;
    // Outside a loop, the sense would ask for these very ends.
    if (isOutside && (isForTable_ || (segment_.GetOrientation() != 0 && segment_.IsReversed())) &&
        curve_.ProjectPoint(point_.data(), projected, tolerance_)) {
      if (DistanceAt(parameter) > tolerance_ || std::abs(parameter - projected) <= kNearParameter) {
        parameter = projected;
      } else if (isForTable_ && DistanceAt(projected) <= tolerance_) {
        return EndAt(SegmentEnd::kAmbiguous, parameter, projected);
      }
    }
    return Fits(parameter) ? Found(EndAt(SegmentEnd::kFitting, parameter)) : std::nullopt;
  }

  // That on the edge's own curve.
  Found TryOwnParameter() {
    const double parameter = vertex_.GetParameter();
    const bool fits =
        parameter >= start_ - kRoundedParameter && parameter <= end_ + kRoundedParameter && Fits(parameter);
    return fits ? Found(EndAt(SegmentEnd::kFitting, parameter)) : std::nullopt;
  }

  Found TryProjections() {
    double from = start_;
    double to = end_;
    if (vertex_.GetLinkedRange(from, to) == 1) {
      from = curve_.FromNaturalParameter(from);
      to = curve_.FromNaturalParameter(to);
    }
    double projected = kMissingReal;  // a projection that fails may leave its nearest point
    if ((curve_.ProjectPointInRange(point_.data(), from, to, projected, tolerance_) && Fits(projected)) ||
        curve_.ProjectPoint(point_.data(), projected, tolerance_)) {
      return EndAt(SegmentEnd::kFitting, projected);
    }
    return Consider(projected) < kRoughLength ? Found(EndAt(SegmentEnd::kLastProjection, projected))
                                              : std::nullopt;
  }

  Found TryLastResorts() {
    const double lastEnd = end_ + TurnOf(curve_).value_or(end_ - start_);
    const auto wrapped = ProjectInRange(curve_, point_, start_, lastEnd, tolerance_);
    if (wrapped && Consider(*wrapped) <= tolerance_) return EndAt(SegmentEnd::kNextPeriod, *wrapped);
    if (isLinked_ && Consider(-linked_) < kRoughLength) return EndAt(SegmentEnd::kNegated, -linked_);
    double inverted = kMissingReal;
    if (curve_.InvertPoint(point_.data(), guess_, inverted, tolerance_) && Consider(inverted) <= tolerance_) {
      return EndAt(SegmentEnd::kInverted, inverted);
    }
    return std::nullopt;
  }

  const CKvCurveSegment& segment_;
  const CKvCurve& curve_;
  const CKvPointOnCurve& vertex_;
  const Coordinates point_;
  const bool isForTable_;
  const double start_;
  const double end_;
  const double tolerance_;
  double guess_ = 0;   // the nearer end of the curve
  double linked_ = 0;  // the guess, where the vertex has no link that maps
  bool isLinked_ = false;
  double best_ = 0;
  double bestDistance_ = kFarAway;
};

// A parameter a little outside the curve, for a vertex at that end.
void SnapToCurve(const CKvCurve& curve, const Coordinates& vertex, double& parameter) {
  const double start = curve.GetStartParameter();
  const double end = curve.GetEndParameter();
  if (parameter < start && DistanceToCurveAt(vertex, curve, start) <= kVertexLength) {
    parameter = start;
  } else if (parameter > end && DistanceToCurveAt(vertex, curve, end) <= kVertexLength) {
    parameter = end;
  }
}

bool AreInOrder(double start, double end, bool isReversed) { return isReversed ? start > end : start < end; }

// On an open curve. The vertices of a very short edge lie within their tolerance of one place, which both
// have taken.
void SearchAnew(const CKvCurve& curve, const std::array<Coordinates, 2>& vertices, bool isReversed,
                double& t0, double& t1) {
  if (AreInOrder(t0, t1, isReversed)) return;
  const auto project = [&](const Coordinates& vertex) {
    return ProjectInRange(curve, vertex, curve.GetStartParameter(), curve.GetEndParameter(), kSameLength);
  };
  const auto start = project(vertices[0]), end = project(vertices[1]);
  if (start && end && AreInOrder(*start, *end, isReversed)) t0 = *start, t1 = *end;
}

// On a closed curve, moves one end by whole turns until the order is the segment's sense and the piece spans
// one turn at most: the end that lies farther outside the record, unless it loses its vertex there.
void MoveByTurns(const CKvCurve& curve, double turn, const std::array<Coordinates, 2>& vertices,
                 bool isReversed, double& t0, double& t1) {
  const double length = isReversed ? t0 - t1 : t1 - t0;
  double excess = std::ceil((length - kSameParameter) / turn) - 1;
  if (CKvCurveSegment::IsDescending(t0, t1) == isReversed) excess = std::max(excess, 0.0);
  if (excess == 0) return;
  const double step = (isReversed ? excess : -excess) * turn;
  const auto outside = [&](double t) {
    return std::max({0.0, curve.GetStartParameter() - t, t - curve.GetEndParameter()});
  };
  const bool startsWithEnd = outside(t0) <= outside(t1);
  for (const bool isEnd : {startsWithEnd, !startsWithEnd}) {
    double& moved = isEnd ? t1 : t0;
    const double target = isEnd ? t1 + step : t0 - step;
    const auto distanceAt = [&](double t) { return DistanceToCurveAt(vertices[isEnd], curve, t); };
    if (distanceAt(target) > distanceAt(moved) + kVertexLength) continue;
    moved = target;
    return;
  }
}

void LocateOnSurface(const CKvCurve* curve, SegmentEndStruct& ends) {
  const auto* edge = dynamic_cast<const CKvEdge*>(curve);
  if (edge == nullptr) return;
  for (SegmentEnd* end : {&ends.start, &ends.end}) {
    if (end->status != SegmentEnd::kUnknown) edge->Eval2D(end->parameter, end->uv.data());
    if (end->status == SegmentEnd::kAmbiguous) edge->Eval2D(end->alternative, end->alternativeUv.data());
  }
}

}  // namespace

bool LeadsAround(const CKvSurface& surface, const UvCoordinates& from, const UvCoordinates& step) {
  const auto at = [&](double share) {
    return SurfacePoint(surface, from[0] + share * step[0], from[1] + share * step[1]);
  };
  // Half-way of two turns is the start, too.
  const auto start = at(0), between = at(0.38), end = at(1);
  return start && between && end && numerics::PointDistance(*start, *end) <= kVertexLength &&
         numerics::PointDistance(*start, *between) > 2 * kVertexLength;
}

double ParameterOfStored(const SpanParameter& stored, const CKvCurve& curve) {
  return curve.FromNaturalParameter(
      curve.SpanToGlobalParameter(stored.local, curve.SpanToKnotIndex(stored.span)));
}

std::optional<Coordinates> PointOnCurve(const CKvCurve& curve, double parameter) {
  return parameter == kMissingReal ? std::nullopt : curve.PointAt(parameter);
}

SegmentEnd FindSegmentEnd(const CKvCurveSegment& segment, const CKvCurve* curve, bool isEnd, EndUse use) {
  const auto stored = [](double parameter) {
    return parameter == kMissingReal ? SegmentEnd{} : EndAt(SegmentEnd::kStored, parameter);
  };
  const V5ContainerStruct& table = segment.Table();
  const CKvPointOnCurve vertex(GetEntityChildId(segment.GetId(), isEnd ? kEndPoint : kStartPoint, table),
                               &segment);
  if (!segment.HasEdgeCurve()) return stored(vertex.GetParameter());
  if (curve == nullptr) return {};
  if (const auto item = FindVertexCurveParameter(vertex.GetId(), segment.GetCurveId(), table)) {
    return stored(ParameterOfStored(*item, *curve));
  }
  Coordinates point;
  return vertex.GetCoordinates(point) == 1 ? EndSearch(segment, *curve, vertex, point, use).Run(isEnd)
                                           : SegmentEnd{};
}

std::int32_t FindSegmentEnds(const CKvCurveSegment& segment, const CKvCurve* curve, SegmentEndStruct& ends) {
  for (const bool isEnd : {false, true}) {
    SegmentEnd& end = isEnd ? ends.end : ends.start;
    end = FindSegmentEnd(segment, curve, isEnd, EndUse::kForTable);
    end.vertex = isEnd ? segment.GetEndVertexId() : segment.GetStartVertexId();
    if (end.status == SegmentEnd::kUnknown && !segment.HasEdgeCurve()) return -1;
  }
  LocateOnSurface(curve, ends);
  return ends.start.status != SegmentEnd::kUnknown && ends.end.status != SegmentEnd::kUnknown;
}

std::int32_t AdjustParameters(const CKvCurveSegment& segment, const CKvCurve* curve, double& start,
                              double& end) {
  if (curve == nullptr || !segment.IsOnSurface()) return 1;
  const double first = curve->GetStartParameter();
  const double last = curve->GetEndParameter();
  if (segment.GetType() - entity_type::kCell == record_type::kEdgeBSplineCurve) {
    for (double* parameter : {&start, &end}) *parameter = std::max(std::min(*parameter, last), first);
  }
  if (!IsOfType(segment.GetParent(), entity_type::kLoop) || segment.UsesOwnCurve()) return 1;
  const bool isReversed = segment.IsReversed();
  const auto isOnCurve = [&](double parameter) { return parameter >= first && parameter <= last; };
  if (AreInOrder(start, end, isReversed) && isOnCurve(start) && isOnCurve(end)) return 1;

  std::array<Coordinates, 2> vertices;
  if (segment.GetStartPoint(vertices[0]) != 1 || segment.GetEndPoint(vertices[1]) != 1) return 0;
  SnapToCurve(*curve, vertices[0], start);
  SnapToCurve(*curve, vertices[1], end);
  if (const auto turn = TurnOf(*curve)) {
    MoveByTurns(*curve, *turn, vertices, isReversed, start, end);
  } else {
    SearchAnew(*curve, vertices, isReversed, start, end);
  }
  return 1;
}

void AdjustSegmentEnds(const CKvCurveSegment& segment, const CKvCurve* curve, SegmentEndStruct& ends) {
  if (ends.start.status == SegmentEnd::kUnknown || ends.end.status == SegmentEnd::kUnknown) return;
  double start = ends.start.parameter;
  double end = ends.end.parameter;
  AdjustParameters(segment, curve, start, end);
  if (start == ends.start.parameter && end == ends.end.parameter) return;
  ends.start.parameter = start;
  ends.end.parameter = end;
  LocateOnSurface(curve, ends);
}

}  // namespace norvlumo

std::int32_t CKvCurveSegment::ComputeEndData(SegmentEndStruct& ends) const {
  return norvlumo::FindSegmentEnds(*this, CreateCurve().get(), ends);
}

std::int32_t CKvCurveSegment::AdjustParameters(double& start, double& end) const {
  return norvlumo::AdjustParameters(*this, CreateCurve().get(), start, end);
}
