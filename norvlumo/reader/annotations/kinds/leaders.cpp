#include "norvlumo/reader/annotations/kinds/leaders.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

namespace {

std::array<double, 3> LeaderPoint(const Object* leader, std::int32_t index) {
  return {RealAt(leader, "XList", index), RealAt(leader, "YList", index), RealAt(leader, "ZList", index)};
}

double ListedDelta(const Object* owner, std::int64_t anchor, bool takesFirst) {
  double delta = 0;
  for (std::int32_t i = 0; i < CountIn(owner, "LeaderDeltaPos", SpecValueKind::kInt); ++i) {
    if (IntAt(owner, "LeaderDeltaPos", i) != anchor) continue;
    delta = RealAt(owner, "LeaderDelta", i, delta);
    if (takesFirst) break;
  }
  return delta;
}

}  // namespace

std::unique_ptr<CKvTPSLeaderGeneric> norvlumo::tps::CreateLeader(const Object* object,
                                                                 const SharedContext& context) {
  if (GetAnnotationKind(object) == KvTPSKind::kLeader) return std::make_unique<CKvTPSLeader>(object, context);
  return GetAnnotationKind(object) == KvTPSKind::k3DLeader ? std::make_unique<CKvTPS3DLeader>(object, context)
                                                           : nullptr;
}

CKv_ERROR CKvTPSLeaderGeneric::GetAssociatedPosition(Shape& shape) const {
  return context_->GetAssociatedGeometry(object_, "PointAssoc", shape);
}
CKv_ERROR CKvTPSLeaderGeneric::GetAssociatedOrientation(Shape& shape) const {
  return context_->GetAssociatedGeometry(object_, "OrientAssoc", shape);
}

CKv_ERROR CKvTPSLeaderGeneric::GetSymbolType(std::int32_t& code) const {
  ReadInt(object_, "SymbolType", code);
  if (Object::IsOfType(Object::GetFather(object_), kOldTargetType) && IsOneOf(code, 22, 23, 30, 31, 32))
    code = -1;
  return CKV_DONE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetAnchorPoint(std::int32_t& anchor) const {
  return anchor = IntAt(object_, "AnchorPoint", 0, -100),
         DoneIf(Has(object_, "AnchorPoint"), CKV_ATTRIBUTE_MISSING);
}

CKv_ERROR CKvTPSLeaderGeneric::HasTailSymbol(bool& flag) const {
  return flag = IsInside(std::int64_t{IntAt(object_, "SymbolTypeTail")} - 1, 79), CKV_DONE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetTailSymbolType(std::int32_t& code) const {
  const std::int32_t stored = IntAt(object_, "SymbolTypeTail");
  return code = stored == 18 ? 1 : IsInside(stored, 11) ? stored : 0, CKV_DONE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetAnchorDelta(std::int32_t anchor, double& delta) const {
  const Object* owner = Object::GetFather(object_);
  const std::int64_t number = std::abs(std::int64_t{anchor});
  if (anchor == 0) return delta = 0, CKV_NOTHING;
  delta = Has(owner, "AnchorLeaderDelta")
              ? RealAt(owner, "AnchorLeaderDelta", static_cast<std::int32_t>(number - 1))
              : ListedDelta(owner, number, false);
  return CKV_DONE;
}

CKv_ERROR CKvTPSLeaderGeneric::GetPointCount(std::int32_t& count) const {
  return count =
             Has(object_, "XList") ? CKvSpecVal::GetValueCount(Object::FindValue(object_, "XList")) - 1 : 0,
         CKV_DONE;
}

CKv_ERROR CKvTPSLeader::GetStartPoint(LeaderStartStruct& start) const {
  const Object* owner = Object::GetFather(object_);
  start = {RealAt(object_, "XList"), RealAt(object_, "YList")};
  start.wrappingWidth = RealAt(owner, "WrappingWidth", 0, start.wrappingWidth);
  if (!Has(owner, "AnchorLeaderDelta")) {
    start.anchorDelta = ListedDelta(owner, IntAt(object_, "AnchorPoint", 0, -100), true);
  } else if (IsOneOf(CountIn(owner, "AnchorLeaderDelta", SpecValueKind::kDouble), 1, 2, 3)) {
    start.anchorDelta = RealAt(owner, "AnchorLeaderDelta");
    start.secondAnchorValue = RealAt(owner, "AnchorLeaderDelta", 1, -1);
    start.thirdAnchorValue = RealAt(owner, "AnchorLeaderDelta", 2);
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSLeader::GetPoint(Pair& point, std::int32_t index) const {
  if (std::int32_t count = 0; GetPointCount(count), !IsInside(index, count)) return CKV_OUT_OF_RANGE;
  point = {RealAt(object_, "XList", index + 1), RealAt(object_, "YList", index + 1)};
  return DoneIf(Has(object_, "YList"), CKV_ATTRIBUTE_MISSING);
}

CKv_ERROR CKvTPSLeader::GetGapCount(std::int32_t& count) const {
  return count = CountIn(object_, "GapList", SpecValueKind::kDouble) / 2, CKV_DONE;
}

CKv_ERROR CKvTPSLeader::GetGap(Pair& gap, std::int32_t index) const {
  if (std::int32_t count = 0; GetGapCount(count), !IsInside(index, count))
    return gap = {-1, -1}, CKV_OUT_OF_RANGE;
  return gap = RealsFrom<2>(object_, "GapList", 2 * index), CKV_DONE;
}

CKv_ERROR CKvTPSLeader::GetChildLeaderCount(std::int32_t& count) const {
  return count = CountIn(object_, "LeaderList", SpecValueKind::kObject), CKV_DONE;
}

CKv_ERROR CKvTPSLeader::GetChildLeader(std::unique_ptr<CKvTPSLeaderGeneric>& child, Pair& start,
                                       std::int32_t index) const {
  child.reset();
  start = {};
  if (!IsInside(index, CountIn(object_, "LeaderList", SpecValueKind::kObject))) return CKV_OUT_OF_RANGE;
  const Object* object = Referenced(object_, "LeaderList", index);
  if (object == nullptr) return CKV_DONE;
  if (!Has(object, "AnchorPoint") || !Has(object_, "XList")) return CKV_ATTRIBUTE_MISSING;
  const auto point = LeaderPoint(object_, std::max(IntAt(object, "AnchorPoint"), 0) - 1);
  start = {point[0], point[1]};
  return child = CreateLeader(object, context_), DoneIf(child != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSLeader::GetOrientation(Shape& shape, std::array<double, 4>& values) const {
  return values = OrientationValues(object_, "OrientAssoc"), GetAssociatedOrientation(shape);
}

CKv_ERROR CKvTPS3DLeader::GetStartPoint3D(std::array<double, 3>& point) const {
  return point = LeaderPoint(object_, 0), CKV_DONE;
}

CKv_ERROR CKvTPS3DLeader::GetPoint3D(std::array<double, 3>& point, std::int32_t index) const {
  point = {};
  if (std::int32_t count = 0; GetPointCount(count), !IsInside(index, count)) return CKV_OUT_OF_RANGE;
  if (!Has(object_, "YList") || !Has(object_, "ZList")) return CKV_ATTRIBUTE_MISSING;
  return point = LeaderPoint(object_, index + 1), CKV_DONE;
}

CKv_ERROR CKvTPS3DLeader::GetOrientation3D(Shape& shape, std::array<double, 6>& values) const {
  const Object* orientation = Referenced(object_, "OrientAssoc");
  values = RealsFrom<6>(CountIn(orientation, "Point", SpecValueKind::kDouble) >= 12 ? orientation : nullptr,
                        "Point", 6);
  return GetAssociatedOrientation(shape);
}
