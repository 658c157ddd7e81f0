#include "norvlumo/reader/topology/kv_composite_curve.h"

#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/topology_queries.h"

using namespace norvlumo;

std::int32_t CKvCompositeCurve::Traverse() {
  return WalkMembers(*this, {.status = WalkRule::Status::kZeroOnFailure}, GetSegmentCount(),
                     [&](std::int32_t index) { return GetSegment(index); });
}

std::int32_t CKvCompositeCurve::GetSegmentCount() const { return GetEntityChildCount(GetId(), Table()); }

std::unique_ptr<CKvCurveSegment> CKvCompositeCurve::GetSegment(std::int32_t index) const {
  auto segment = Adopt(NewCurveSegment(GetEntityChildId(GetId(), index, Table()), kNotFound, nullptr, this));
  if (segment) segment->SetIndex(index);
  return segment;
}

Members<CKvCurveSegment> CKvCompositeCurve::GetSegments() const {
  return MakeAllMembers(*this, GetSegmentCount(), &CKvCompositeCurve::GetSegment);
}

std::vector<UnsupportedMember> CKvCompositeCurve::GetUnsupportedSegments() const {
  return ListUnsupportedMembers(*this, [&](std::int32_t edge) {
    const std::int32_t type = GetEntityTypeCode(GetEdgeCurveId(edge, Table()), Table());
    return record_type::IsCurve(type) ? std::nullopt : std::optional(std::max(type, -1));
  });
}
