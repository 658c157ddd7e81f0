// Makes the ends of a loop's segments, which are found one by one, agree with each other.
#include <algorithm>
#include <cmath>
#include <functional>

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

// Goes around from the pairs that are stored, or else from the first one.
void JoinEnds(std::vector<SegmentEndStruct>& ends, const CKvEntity* face) {
  const std::size_t count = ends.size();
  const auto surface =
      face ? NewSurface(GetRecordFirstChild(face->GetId(), face->Table()), nullptr, face) : nullptr;
  std::vector<bool> isPlaced;
  for (const SegmentEndStruct& pair : ends) isPlaced.push_back(IsStored(pair));
  if (std::ranges::none_of(isPlaced, std::identity())) isPlaced[0] = true;
  for (std::size_t step = 0; step < 2 * count; ++step) {
    const std::size_t i = step % count;
    for (const std::size_t neighbour : {(i + count - 1) % count, (i + 1) % count}) {
      if (!isPlaced[i] && isPlaced[neighbour])
        isPlaced[i] = MeetNeighbour(ends[i], ends[neighbour], surface.get());
    }
  }
}

}  // namespace

std::int32_t CKvLoop::ComputeSegmentEndData() const {
  if (endStatus_ != 0) return endStatus_;
  const auto segments = GetSegments();
  std::vector<SegmentEndStruct> ends(segments.size());
  std::vector<std::unique_ptr<CKvCurve>> curves(ends.size());  // of the segments whose ends were searched
  for (std::size_t i = 0; i < ends.size(); ++i) {
    if (!segments[i]) continue;
    auto curve = segments[i]->CreateCurve();
    if (FindSegmentEnds(*segments[i], curve.get(), ends[i]) == -1) return endStatus_ = -1;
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
    JoinEnds(ends, GetParent());
  }
  ends_ = std::move(ends);
  return endStatus_ = 1;
}

const SegmentEndStruct* CKvLoop::GetSegmentEndData(std::int32_t index) const {
  ComputeSegmentEndData();
  return ElementAt(ends_, index);
}
