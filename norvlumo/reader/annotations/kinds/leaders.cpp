/*
 * Makes leader objects and answers for their points, symbols and associated geometry. CreateLeader
 * picks the class by the annotation kind, and GetChildLeader uses it again for the child asked
 * for, one level at a time. The getters for symbols, anchors and points in the plane wrap object_
 * in a Leader for the call and pass its status on. Points in space are read here from the stored
 * lists, within the count that GetPointCount gives.
 */
#include "norvlumo/reader/annotations/kinds/leaders.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/drafting/drafting_leader.h"

using namespace norvlumo::tps;

namespace {

// The coordinates of a point are spread over three lists that share one index; place 0 is the
// start.
std::array<double, 3> PointInSpace(const Object* leader, std::int32_t index) {
  return {RealAt(leader, "XList", index), RealAt(leader, "YList", index), RealAt(leader, "ZList", index)};
}

}  // namespace

std::unique_ptr<CKvTPSLeaderGeneric> norvlumo::tps::CreateLeader(const Object* object,
                                                                 const SharedContext& context) {
  const std::int32_t kind = GetAnnotationKind(object);
  if (kind == KvTPSKind::kLeader) return New<CKvTPSLeader>(object, context);
  // Other kinds give null, which GetChildLeader turns into CKV_NOT_BUILT.
  return kind == KvTPSKind::k3DLeader ? New<CKvTPS3DLeader>(object, context) : nullptr;
}

CKv_ERROR CKvTPSLeaderGeneric::GetName(std::string& name) const {
  name.clear();
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetId(std::int32_t& id) const {
  id = -1;
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetAssociatedPosition(Shape& shape) const {
  return context_->GetAssociatedGeometry(object_, "PointAssoc", shape);
}
CKv_ERROR CKvTPSLeaderGeneric::GetAssociatedOrientation(Shape& shape) const {
  return context_->GetAssociatedGeometry(object_, "OrientAssoc", shape);
}
CKv_ERROR CKvTPSLeaderGeneric::GetSymbolType(std::int32_t& code) const {
  return Leader(object_).GetSymbolType(code);
}
CKv_ERROR CKvTPSLeaderGeneric::GetAnchorPoint(std::int32_t& anchor) const {
  return Leader(object_).GetAnchorPoint(anchor);
}
CKv_ERROR CKvTPSLeaderGeneric::HasTailSymbol(bool& flag) const { return Leader(object_).HasTailSymbol(flag); }
CKv_ERROR CKvTPSLeaderGeneric::GetTailSymbolType(std::int32_t& code) const {
  return Leader(object_).GetTailSymbolType(code);
}
CKv_ERROR CKvTPSLeaderGeneric::GetAnchorDelta(std::int32_t anchor, double& delta) const {
  return Leader(object_).GetAnchorDelta(anchor, delta);
}
CKv_ERROR CKvTPSLeaderGeneric::GetPointCount(std::int32_t& count) const {
  return Leader(object_).GetPointCount(count);
}

CKv_ERROR CKvTPSLeader::GetStartPoint(LeaderStartStruct& start) const {
  return Leader(object_).GetStartPoint(start);
}
CKv_ERROR CKvTPSLeader::GetPoint(Pair& point, std::int32_t index) const {
  return Leader(object_).GetPoint(point, index);
}
CKv_ERROR CKvTPSLeader::GetGapCount(std::int32_t& count) const { return Leader(object_).GetGapCount(count); }
CKv_ERROR CKvTPSLeader::GetGap(Pair& gap, std::int32_t index) const {
  return Leader(object_).GetGap(gap, index);
}
CKv_ERROR CKvTPSLeader::GetChildLeaderCount(std::int32_t& count) const {
  return Leader(object_).GetChildLeaderCount(count);
}

CKv_ERROR CKvTPSLeader::GetChildLeader(std::unique_ptr<CKvTPSLeaderGeneric>& child, Pair& start,
                                       std::int32_t index) const {
  const Object* object = nullptr;
  const CKv_ERROR status = Leader(object_).GetChild(object, start, index);
  child = CreateLeader(object, context_);
  // Without an object the lookup decides the status. An object that CreateLeader can't use is a
  // different failure, CKV_NOT_BUILT.
  return object == nullptr ? status : DoneIf(child != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSLeader::GetOrientation(Shape& shape, std::array<double, 4>& values) const {
  // Filled whatever the status, which speaks of the associated geometry only.
  values = OrientationValues(object_, "OrientAssoc");
  return GetAssociatedOrientation(shape);
}

CKv_ERROR CKvTPS3DLeader::GetStartPoint3D(std::array<double, 3>& point) const {
  point = PointInSpace(object_, 0);
  return CKV_DONE;
}

CKv_ERROR CKvTPS3DLeader::GetPoint3D(std::array<double, 3>& point, std::int32_t index) const {
  point = {};
  std::int32_t count = 0;
  GetPointCount(count);
  // The status of GetPointCount is dropped: a count that it leaves at 0 rejects any index here.
  if (!IsInside(index, count)) return CKV_OUT_OF_RANGE;
  if (!Has(object_, "YList") || !Has(object_, "ZList")) return CKV_ATTRIBUTE_MISSING;
  // Index 0 is the first point after the start, hence place 1; with a count of 2, places 1 and 2
  // can be read.
  point = PointInSpace(object_, index + 1);
  return CKV_DONE;
}

CKv_ERROR CKvTPS3DLeader::GetOrientation3D(Shape& shape, std::array<double, 6>& values) const {
  const Object* orientation = Referenced(object_, "OrientAssoc");
  // The six numbers wanted lie behind six others in Point, so at least 12 have to be stored:
  // places 6 to 11 are read. With only 9, a null object is passed on rather than reading part of
  // them.
  const bool isWhole = CountIn(orientation, "Point", SpecValueKind::kDouble) >= 2 * CountOf(values);
  values = RealsFrom<6>(isWhole ? orientation : nullptr, "Point", CountOf(values));
  return GetAssociatedOrientation(shape);
}
