#include "norvlumo/reader/topology/kv_loop.h"

#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/topology_queries.h"

using namespace norvlumo;

namespace {

std::int32_t USenseOf(const CKvLoop& loop) {
  return loop.GetParent() != nullptr ? GetUSense(loop.GetParent()->GetId(), loop.Table()) : 1;
}

std::vector<std::int32_t> SignsOfAllUses(const CKvLoop& loop,
                                         std::int32_t (CKvLoop::*sign)(std::int32_t, std::int32_t) const) {
  std::vector<std::int32_t> signs;
  for (std::int32_t i = 0; i < loop.GetSegmentCount(); ++i) signs.push_back((loop.*sign)(kNotFound, i));
  return signs;
}

}  // namespace

std::int32_t CKvLoop::Traverse() {
  const std::int32_t count = GetSegmentCount();
  const bool isReversed = IsReversed();
  return WalkMembers(*this, {.status = WalkRule::Status::kOfLastFailure}, count,
                     [&](std::int32_t step) { return GetSegment(isReversed ? count - 1 - step : step); });
}

std::int32_t CKvLoop::GetSegmentCount() const { return GetLoopEdgeUseCount(GetId(), Table()); }

std::unique_ptr<CKvCurveSegment> CKvLoop::GetSegment(std::int32_t index) const {
  auto segment = Adopt(NewCurveSegment(GetLoopEdgeId(GetId(), index, Table()),
                                       GetLoopCurveId(GetId(), index, Table()), nullptr, this));
  if (segment) segment->SetIndex(index);
  return segment;
}

Members<CKvCurveSegment> CKvLoop::GetSegments() const {
  return MakeAllMembers(*this, GetSegmentCount(), &CKvLoop::GetSegment);
}

bool CKvLoop::IsReversed() const {
  const auto* data = GetEntityData<LoopRecordStruct>(GetId(), Table());
  return data != nullptr && data->sign * USenseOf(*this) == -1;
}

bool CKvLoop::IsSecondSignNegative() const {
  const auto* data = GetEntityData<LoopRecordStruct>(GetId(), Table());
  return data != nullptr && data->secondSign == -1;
}

std::int32_t CKvLoop::GetEdgeUseSense(std::int32_t edge, std::int32_t index) const {
  const std::int32_t faceSense = GetParent() != nullptr ? GetFaceSense(GetParent()->GetId(), Table()) : 1;
  return GetEdgeUseSigns(GetId(), edge, index, Table()).first * faceSense * USenseOf(*this);
}

std::int32_t CKvLoop::GetEdgeUseCurveSense(std::int32_t edge, std::int32_t index) const {
  return GetEdgeUseSigns(GetId(), edge, index, Table()).third * USenseOf(*this);
}

std::vector<std::int32_t> CKvLoop::GetFirstSigns() const {
  return SignsOfAllUses(*this, &CKvLoop::GetEdgeUseSense);
}

std::vector<std::int32_t> CKvLoop::GetThirdSigns() const {
  return SignsOfAllUses(*this, &CKvLoop::GetEdgeUseCurveSense);
}

std::int32_t CKvLoop::GetUVBox(UvBox& box) const {
  box = {};
  std::int32_t status = 1;
  for (std::int32_t i = 0; i < GetSegmentCount(); ++i) {
    const auto segment = GetSegment(i);
    if (!segment) return 0;
    UvBox part;
    if (const std::int32_t answer = segment->GetUVBox(part); answer != 1) {
      status = answer;
      continue;
    }
    box = {std::min(box.uMin, part.uMin), std::max(box.uMax, part.uMax), std::min(box.vMin, part.vMin),
           std::max(box.vMax, part.vMax)};
  }
  return status;
}

std::optional<UvBox> CKvLoop::GetExtensionBox() const {
  const auto* data = GetEntityData<LoopRecordStruct>(GetId(), Table());
  if (data == nullptr || data->kind != LoopRecordStruct::kWithBox) return std::nullopt;
  const auto& [uMin, vMin, uMax, vMax] = data->extension->box;
  return UvBox{uMin, uMax, vMin, vMax};
}
