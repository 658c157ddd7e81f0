// Makes the ends of a loop's segments, which are found one by one, agree with each other.
#include <algorithm>
#include <cmath>

#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/core/base/lists.h"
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

// The curve of a segment may lie in another turn of a closed surface than the neighbour's. False where the
// two do not meet, as at a pole.
bool MeetNeighbour(SegmentEndStruct& ends, const SegmentEndStruct& neighbour, const CKvSurface* surface) {
  constexpr double kSameUv = 0.001;
  for (const bool mayMove : {false, true}) {
    for (const SegmentEnd* own : {&ends.start, &ends.end}) {
      for (const SegmentEnd* other : {&neighbour.end, &neighbour.start}) {
        const UvCoordinates step{other->uv[0] - own->uv[0], other->uv[1] - own->uv[1]};
        if (own->vertex != other->vertex || std::min(own->status, other->status) == SegmentEnd::kUnknown)
          continue;
        if (std::hypot(step[0], step[1]) <= kSameUv) return true;
        if (!mayMove || surface == nullptr || !LeadsAround(*surface, own->uv, step)) continue;
        for (UvCoordinates* uv : {&ends.start.uv, &ends.end.uv, &ends.shift})
          *uv = {(*uv)[0] + step[0], (*uv)[1] + step[1]};
        return true;
      }
    }
  }
  return false;
}

// Goes around from one pair, best from a stored one. What lies behind a pole begins anew.
void JoinEnds(std::vector<SegmentEndStruct>& ends, const CKvEntity* face) {
  const std::size_t count = ends.size();
  const auto surface =
      face ? NewSurface(GetRecordFirstChild(face->GetId(), face->Table()), nullptr, face) : nullptr;
  std::vector<bool> isPlaced(count);
  const auto placeNeighbours = [&](std::size_t from, std::size_t step) {
    for (std::size_t i = (from + step) % count; !isPlaced[i]; from = i, i = (i + step) % count) {
      if (!MeetNeighbour(ends[i], ends[from], surface.get())) return;
      isPlaced[i] = true;
    }
  };
  for (const bool mustBeStored : {true, false}) {
    for (std::size_t i = 0; i < count; ++i) {
      if (isPlaced[i] || (mustBeStored && !IsStored(ends[i]))) continue;
      isPlaced[i] = true;
      placeNeighbours(i, 1);
      placeNeighbours(i, count - 1);
    }
  }
}

// Without moving any.
bool AllMeet(const std::vector<SegmentEndStruct>& ends) {
  for (std::size_t i = 0; i < ends.size(); ++i) {
    SegmentEndStruct pair = ends[i];
    if (!MeetNeighbour(pair, ends[(i + 1) % ends.size()], nullptr)) return false;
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
  if (!AllMeet(ends)) JoinEnds(ends, GetParent());
  return ends;
}

std::int32_t CKvLoop::ComputeSegmentEndData() const {
  return MadeOnce(ends_, [this] { return FindEnds(); }) ? 1 : -1;
}

const SegmentEndStruct* CKvLoop::GetSegmentEndData(std::int32_t index) const {
  return ComputeSegmentEndData() == 1 ? ElementAt(**ends_, index) : nullptr;
}
