#include "norvlumo/reader/topology/kv_curve_segment.h"

#include <algorithm>
#include <map>

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/curves/helices.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/topology/kv_loop.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/segment_ends.h"

using namespace norvlumo;

namespace {

// Without that child it has no record, and its queries fail.
CKvPointOnCurve EndPointOf(const CKvCurveSegment& segment, EdgeChild which) {
  return CKvPointOnCurve(GetEntityChildId(segment.GetId(), which, segment.Table()), &segment);
}

const CKvLoop* LoopOf(const CKvCurveSegment& segment) {
  const CKvEntity* owner = segment.GetParent();
  return IsOfType(owner, entity_type::kLoop) ? static_cast<const CKvLoop*>(owner) : nullptr;
}

// Through loop, face and skin.
constexpr int kToHolderOfSkin = 4;

// The uses of an edge by the loops of the faces of a body's skins; it stops counting at 2. Each record is
// looked at once, however often it is listed.
int CountUsesInBody(std::int32_t edge, std::int32_t body, const V5ContainerStruct& table) {
  std::map<std::int32_t, int> ways{{edge, 1}};
  for (const std::int32_t type :
       {record_type::kLoop, record_type::kFace, record_type::kShell, record_type::kBody}) {
    for (const auto& [entity, count] : std::exchange(ways, {})) {
      for (const std::int32_t user : GetEntityReferences(entity, table)) {
        if (GetEntityTypeCode(user, table) == type) ways[user] = std::min(ways[user] + count, 2);
      }
    }
  }
  return ways[body];
}

}  // namespace

bool CKvCurveSegment::IsInLoop() const { return LoopOf(*this) != nullptr; }

std::int32_t CKvCurveSegment::GetStartVertexId() const {
  return GetEntityChildIdAt(Table(), GetId(), kStartVertex);
}
std::int32_t CKvCurveSegment::GetEndVertexId() const {
  return GetEntityChildIdAt(Table(), GetId(), kEndVertex);
}

std::int32_t CKvCurveSegment::GetStartPoint(Coordinates& point) const {
  return EndPointOf(*this, kStartPoint).GetCoordinates(point);
}

std::int32_t CKvCurveSegment::GetEndPoint(Coordinates& point) const {
  return EndPointOf(*this, kEndPoint).GetCoordinates(point);
}

std::int32_t CKvCurveSegment::GetMidPoint(Coordinates& point) const {
  const CKvPointOnCurve start = EndPointOf(*this, kStartPoint);
  const CKvPointOnCurve end = EndPointOf(*this, kEndPoint);
  const auto curve = start.CreateCurve();
  if (!curve || curve->GetId() != GetEdgeCurveId(end.GetId(), Table())) return 0;
  const double from = start.GetParameter();
  const double to = end.GetParameter();
  const auto middle =
      from == kMissingReal || to == kMissingReal ? std::nullopt : PointOnCurve(*curve, (from + to) / 2);
  if (middle) point = *middle;
  return middle.has_value();
}

double CKvCurveSegment::GetTolerance() const {
  if (GetEntityChildCount(GetId(), Table()) <= kEndPoint) return kMissingReal;
  return std::max(EndPointOf(*this, kStartPoint).GetTolerance(), EndPointOf(*this, kEndPoint).GetTolerance());
}

std::unique_ptr<CKvCurve> CKvCurveSegment::CreateCurve() const {
  return NewCurve(HasEdgeCurve() ? curve_ : GetEdgeCurveId(GetId(), Table()), nullptr, this);
}

std::unique_ptr<CKvCurve> CKvCurveSegment::CreateEdgeRecordCurve() const {
  return NewCurve(GetEdgeCurveId(GetId(), Table()), GetContext(), nullptr);
}

// Not where the edge has one curve alone, in space or at the end of a chain of single links.
bool CKvCurveSegment::HasEdgeCurve() const {
  const V5ContainerStruct& table = Table();
  const auto children = GetEntityChildren(GetRecordFirstChild(GetId(), table), table);
  if (curve_ == kNotFound || children.empty()) return false;
  return children.size() > 1 || !HasCurveLinkChild(children[0], table) ||
         GetEntityChildCount(children[0], table) > 1;
}

bool CKvCurveSegment::UsesOwnCurve() const {
  return curve_ != kNotFound && GetEdgeCurveId(GetId(), Table()) == curve_;
}

bool CKvCurveSegment::IsInBody() const {
  return IsOfType(GetOwnerAbove(kToHolderOfSkin), entity_type::kBody);
}

bool CKvCurveSegment::IsFreeEdge() const {
  if (IsOfType(GetParent(), entity_type::kCompositeCurve)) return true;
  const CKvEntity* group = GetOwnerAbove(kToHolderOfSkin);
  if (group == nullptr || IsInBody()) return false;
  return CountUsesInBody(GetId(), group->GetId(), Table()) == 1;
}

const SegmentEndStruct* CKvCurveSegment::EndsInLoop() const {
  const CKvLoop* loop = LoopOf(*this);
  return loop != nullptr && index_ >= 0 ? loop->GetSegmentEndData(index_) : nullptr;
}

double CKvCurveSegment::GetParameter(bool isEnd) const {
  const SegmentEndStruct* ends = EndsInLoop();
  SegmentEnd end = ends == nullptr ? SegmentEnd{} : isEnd ? ends->end : ends->start;
  if (end.status == SegmentEnd::kUnknown) {
    end = FindSegmentEnd(*this, HasEdgeCurve() ? CreateCurve().get() : nullptr, isEnd, EndUse::kAlone);
  }
  return end.status == SegmentEnd::kUnknown ? kMissingReal : end.parameter;
}

double CKvCurveSegment::GetStartParameter() const { return GetParameter(false); }
double CKvCurveSegment::GetEndParameter() const { return GetParameter(true); }

std::int32_t CKvCurveSegment::GetUVBox(UvBox& box) const {
  if (!IsOnSurface()) return 0;
  double start = GetStartParameter();
  double end = GetEndParameter();
  if (start == kMissingReal || end == kMissingReal) return 0;
  const auto curve = CreateCurve();
  norvlumo::AdjustParameters(*this, curve.get(), start, end);
  const auto* edge = dynamic_cast<const CKvEdge*>(curve.get());
  if (edge == nullptr || !edge->GetUVBox(start, end, box.uMin, box.uMax, box.vMin, box.vMax)) return 0;
  if (const SegmentEndStruct* ends = EndsInLoop()) {
    const auto [u, v] = ends->shift;
    box = {box.uMin + u, box.uMax + u, box.vMin + v, box.vMax + v};
  }
  return 1;
}

std::int32_t CKvCurveSegment::GetOrientation() const {
  const CKvLoop* loop = LoopOf(*this);
  return loop != nullptr ? loop->GetEdgeUseSense(GetId(), index_) : 0;
}

bool CKvCurveSegment::IsReversed(Mode mode) const {
  if (GetParent() == nullptr) return false;
  if (const CKvLoop* loop = LoopOf(*this)) {
    const std::int32_t edge = loop->GetEdgeUseSense(GetId(), index_);
    const std::int32_t curve = loop->GetEdgeUseCurveSense(GetId(), index_);
    return mode == kEdgeInFace ? edge == -1 : mode == kCurveInFace ? curve == -1 : edge != curve;
  }
  const bool isDescending = IsDescending(GetStartParameter(), GetEndParameter());
  if (mode != kCurveInWire || !IsOfType(GetParent(), entity_type::kCompositeCurve)) return isDescending;
  const auto* wire = GetEntityData<WireRecordStruct>(GetParent()->GetId(), Table());
  if (wire == nullptr || index_ < 0 || index_ >= std::ssize(wire->signs) / 2) return false;
  const auto first = 2 * static_cast<std::size_t>(index_);
  const std::int32_t direction = wire->signs[first] * wire->signs[first + 1];
  return direction == -1 ? !isDescending : direction != 1 || isDescending;
}

std::unique_ptr<CKvCurveSegment> NewCurveSegment(std::int32_t edge, std::int32_t curve,
                                                 EntityContext* context, const CKvEntity* owner) {
  const V5ContainerStruct& table = TableOf(context, owner);
  const std::int32_t own = GetEdgeCurveId(edge, table);
  std::int32_t type = GetEntityTypeCode(curve != kNotFound ? curve : own, table);
  if (!record_type::IsCurve(type)) return nullptr;
  if (type == record_type::kSpiral && !IsSpiralRecord(own, table)) type = record_type::kHelix;
  return CKvEntity::Held(std::make_unique<CKvCurveSegment>(type, edge, curve, context, owner));
}
