// Makes the ends of a loop's segments, which are found one by one, agree with each other.
#include <algorithm>
#include <cmath>
#include <numeric>

#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "norvlumo/reader/topology/segment_ends.h"

using namespace norvlumo;

namespace {

// Of two parameters that fit, as on a closed surface, an end takes the one beside its neighbour's sure end.
void ReconcileEnd(SegmentEnd& end, const SegmentEndStruct& neighbour) {
  if (end.status != SegmentEnd::kAmbiguous) return;
  for (const SegmentEnd* other : {&neighbour.end, &neighbour.start}) {
    if (other->vertex != end.vertex || other->status <= SegmentEnd::kAmbiguous) continue;
    const auto distance = [&](const UvCoordinates& uv) {
      return std::hypot(uv[0] - other->uv[0], uv[1] - other->uv[1]);
    };
    if (distance(end.alternativeUv) < distance(end.uv)) {
      std::swap(end.parameter, end.alternative);
      std::swap(end.uv, end.alternativeUv);
    }
    return;
  }
}

void ReconcileEnds(SegmentEndStruct& ends, const SegmentEndStruct& neighbour) {
  ReconcileEnd(ends.start, neighbour);
  ReconcileEnd(ends.end, neighbour);
}

bool IsStored(const SegmentEndStruct& ends) {
  return ends.start.status == SegmentEnd::kStored && ends.end.status == SegmentEnd::kStored;
}

constexpr double kSameUv = 0.001;

// How far a pair has to move to meet another one; nothing where it cannot.
using Step = std::optional<UvCoordinates>;

// The curve of a segment may lie in another turn of a closed surface than the neighbour's. At a pole they do
// not meet.
Step StepToNeighbour(const SegmentEndStruct& ends, const SegmentEndStruct& neighbour,
                     const CKvSurface* surface) {
  for (const bool mayMove : {false, true}) {
    for (const SegmentEnd* own : {&ends.start, &ends.end}) {
      for (const SegmentEnd* other : {&neighbour.end, &neighbour.start}) {
        const UvCoordinates step{other->uv[0] - own->uv[0], other->uv[1] - own->uv[1]};
        if (own->vertex != other->vertex || std::min(own->status, other->status) == SegmentEnd::kUnknown)
          continue;
        if (std::hypot(step[0], step[1]) <= kSameUv) return UvCoordinates{};
        if (mayMove && surface != nullptr && LeadsAround(*surface, own->uv, step)) return step;
      }
    }
  }
  return std::nullopt;
}

// At a pole the border runs straight from the end of one segment to the next one, for less than a turn. The
// face lies beside it, on the side from which the first one comes.
Step StepAcrossPole(const SegmentEnd& start, const SegmentEnd& end, const SegmentEnd& next, bool isFaceLeft,
                    const CKvSurface& surface) {
  if (end.vertex != next.vertex || std::min(end.status, next.status) == SegmentEnd::kUnknown)
    return std::nullopt;
  for (const std::size_t along : {0, 1}) {
    const std::size_t across = 1 - along;
    const ParameterRange bounds = along == 0 ? surface.GetUBounds() : surface.GetVBounds();
    for (const double turn : {bounds.end - bounds.start, numerics::kFullTurn}) {
      const auto isRound = [&](double share) {
        UvCoordinates from{}, step{};
        from[along] = bounds.start;
        from[across] = std::lerp(end.uv[across], start.uv[across], share);
        step[along] = turn;
        return LeadsAround(surface, from, step);
      };
      if (isRound(0) || !isRound(0.5)) continue;
      const bool rises = (start.uv[across] > end.uv[across]) == ((along == 0) == isFaceLeft);
      const double signedTurn = rises ? turn : -turn;
      UvCoordinates step{};
      step[along] = -signedTurn * std::floor((next.uv[along] - end.uv[along]) / signedTurn);
      return step;
    }
  }
  return std::nullopt;
}

// A curve that was folded into one turn lies outside its surface, or at the same side of the seam as that of
// the other face.
bool IsFolded(const CKvCurveSegment& segment, const SegmentEnd& end, const UvCoordinates& step,
              const CKvSurface& surface) {
  const std::size_t along = step[0] != 0 ? 0 : 1;
  const ParameterRange bounds = along == 0 ? surface.GetUBounds() : surface.GetVBounds();
  const bool isClosed = along == 0 ? surface.IsClosedU() : surface.IsClosedV();
  const double beyond = std::max(bounds.start - end.uv[along], end.uv[along] - bounds.end);
  if (!isClosed || std::abs(beyond) > kSameUv) return beyond > kSameUv;

  const V5ContainerStruct& table = segment.Table();
  const auto curves = GetEntityChildren(GetRecordFirstChild(segment.GetId(), table), table);
  if (curves.size() != 2) return false;
  const auto curve = NewCurve(curves[curves[0] == segment.GetCurveId()], nullptr, &segment);
  const auto* other = dynamic_cast<const CKvEdge*>(curve.get());
  const CKvSurface* support = other != nullptr ? other->GetSupportSurface() : nullptr;
  UvCoordinates uv{};
  return support != nullptr && support->GetType() == surface.GetType() &&
         other->Eval2D(other->GetStartParameter(), uv.data()) == kEvalDone &&
         std::abs(uv[along] - end.uv[along]) <= kSameUv;
}

void Move(SegmentEndStruct& ends, const UvCoordinates& step) {
  for (UvCoordinates* uv : {&ends.start.uv, &ends.end.uv, &ends.shift})
    *uv = {(*uv)[0] + step[0], (*uv)[1] + step[1]};
}

// Splines end at their seam: what is moved beyond it loses its points.
bool StaysOnSurface(const CKvCurveSegment& segment, const SegmentEndStruct& ends, const UvCoordinates& step,
                    const CKvSurface& surface) {
  constexpr double kSamePlace = 0.01;  // a step is as exact as the vertices
  const auto curve = segment.CreateCurve();
  const auto* edge = dynamic_cast<const CKvEdge*>(curve.get());
  UvCoordinates uv{};
  const double middle = std::midpoint(ends.start.parameter, ends.end.parameter);
  if (edge == nullptr || edge->Eval2D(middle, uv.data()) != kEvalDone) return true;
  const auto own = SurfacePoint(surface, uv[0], uv[1]),
             moved = SurfacePoint(surface, uv[0] + ends.shift[0] + step[0], uv[1] + ends.shift[1] + step[1]);
  return own && moved && numerics::PointDistance(*own, *moved) <= kSamePlace;
}

// Goes around from one pair, best from a stored one. What lies behind a gap begins anew.
void JoinEnds(const CKvLoop& loop, const Members<CKvCurveSegment>& segments,
              std::vector<SegmentEndStruct>& ends) {
  const std::size_t count = ends.size();
  const CKvEntity* face = loop.GetParent();
  const auto surface =
      face ? NewSurface(GetRecordFirstChild(face->GetId(), face->Table()), nullptr, face) : nullptr;
  std::vector<bool> isPlaced(count);
  bool mayAllMove = true;
  const auto place = [&](std::size_t i, const Step& step) {
    if (!step) return false;
    const bool isMoved = *step != UvCoordinates{};
    if (isMoved && mayAllMove && !StaysOnSurface(*segments[i], ends[i], *step, *surface)) {
      // Those before it lie along the seam.
      for (std::size_t k = 0; k < count; ++k) {
        if (isPlaced[k]) Move(ends[k], {-(*step)[0], -(*step)[1]});
      }
      mayAllMove = false;
    } else if (isMoved) {
      Move(ends[i], *step);
    }
    isPlaced[i] = true;
    return true;
  };
  // Gives the last one that could be placed.
  const auto placeNeighbours = [&](std::size_t from, std::size_t way) {
    for (std::size_t i = (from + way) % count; !isPlaced[i]; from = i, i = (i + way) % count) {
      if (!place(i, StepToNeighbour(ends[i], ends[from], surface.get()))) break;
    }
    return from;
  };
  // In the order of the segments, the border has the face to its left unless the loop is reversed.
  const bool isReversed = loop.IsReversed();
  const auto alongOrder = [&](std::size_t i) {
    const bool isForward = (segments[i]->GetOrientation() == 1) != isReversed;
    return isForward ? std::pair(ends[i].start, ends[i].end) : std::pair(ends[i].end, ends[i].start);
  };
  const auto placeBehindPole = [&](std::size_t i, std::size_t from) {
    if (isPlaced[i] || !surface || !segments[i] || !segments[from]) return false;
    const auto [start, end] = alongOrder(from);
    const SegmentEnd next = alongOrder(i).first;
    const Step step = StepAcrossPole(start, end, next, !isReversed, *surface);
    // The border of a solid that is inside out runs the other way, along sound curves.
    const bool isSound = step && !IsFolded(*segments[from], end, *step, *surface) &&
                         !IsFolded(*segments[i], next, *step, *surface);
    return place(i, isSound ? UvCoordinates{} : step);
  };
  for (const bool mustBeStored : {true, false}) {
    for (std::size_t i = 0; i < count; ++i) {
      if (isPlaced[i] || (mustBeStored && !IsStored(ends[i]))) continue;
      isPlaced[i] = true;
      std::size_t next = i, last = i;
      do {
        last = placeNeighbours(next, 1);
        placeNeighbours(next, count - 1);
        next = (last + 1) % count;
      } while (placeBehindPole(next, last));
    }
  }
}

bool AllMeet(const std::vector<SegmentEndStruct>& ends) {
  for (std::size_t i = 0; i < ends.size(); ++i) {
    if (!StepToNeighbour(ends[i], ends[(i + 1) % ends.size()], nullptr)) return false;
  }
  return true;
}

}  // namespace

CKvLoop::SegmentEnds CKvLoop::FindEnds() const {
  const auto segments = GetSegments();
  std::vector<SegmentEndStruct> ends(segments.size());
  std::vector<std::unique_ptr<CKvCurve>> curves(ends.size());  // of the segments whose ends were searched
  for (std::size_t i = 0; i < ends.size(); ++i) {
    if (!segments[i]) continue;
    auto curve = segments[i]->CreateCurve();
    if (FindSegmentEnds(*segments[i], curve.get(), ends[i]) == -1) return std::nullopt;
    if (!IsStored(ends[i])) curves[i] = std::move(curve);
    if (i == 0) continue;
    ReconcileEnds(ends[i], ends[i - 1]);
    ReconcileEnds(ends[i - 1], ends[i]);
  }
  if (ends.size() >= 2) ReconcileEnds(ends.front(), ends.back());
  if (!std::ranges::all_of(ends, IsStored)) {
    for (std::size_t i = 0; i < ends.size(); ++i) {
      if (segments[i] && !IsStored(ends[i])) AdjustSegmentEnds(*segments[i], curves[i].get(), ends[i]);
    }
  }
  if (!AllMeet(ends)) JoinEnds(*this, segments, ends);
  return ends;
}

std::int32_t CKvLoop::ComputeSegmentEndData() const {
  return MadeOnce(ends_, [this] { return FindEnds(); }) ? 1 : -1;
}

const SegmentEndStruct* CKvLoop::GetSegmentEndData(std::int32_t index) const {
  return ComputeSegmentEndData() == 1 ? ElementAt(**ends_, index) : nullptr;
}
