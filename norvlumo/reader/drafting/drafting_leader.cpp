#include "norvlumo/reader/drafting/drafting_leader.h"

#include <cstdlib>

#include "norvlumo/reader/drafting/datum_texts.h"

namespace norvlumo::drafting {
namespace {

constexpr const char* kAnchorDeltas = "AnchorLeaderDelta";

// Owners without "AnchorLeaderDelta" list anchors and offsets side by side.
double ListedDelta(const Object* owner, std::int64_t anchor, bool takesFirst) {
  const CKvSpecVal* anchors = Object::FindValue(owner, "LeaderDeltaPos");
  const CKvSpecVal* deltas = Object::FindValue(owner, "LeaderDelta");
  const std::int32_t count = std::min(CKvSpecVal::CountOfKind(anchors, SpecValueKind::kInt),
                                      CKvSpecVal::CountOfKind(deltas, SpecValueKind::kDouble));
  for (std::int32_t i = 0; i < count; ++i) {
    const std::int32_t at = takesFirst ? i : count - 1 - i;
    if (CKvSpecVal::GetInt(anchors, at) == anchor) return CKvSpecVal::GetDouble(deltas, at);
  }
  return 0;
}

}  // namespace

CKv_ERROR Leader::GetSymbolType(std::int32_t& code) const {
  code = IntAt(leader_, "SymbolType", 0, code);
  if (Object::IsOfType(owner_, drafting_type::kOldDatumTarget) && IsOneOf(code, 22, 23, 30, 31, 32))
    code = -1;
  return CKV_DONE;
}

CKv_ERROR Leader::GetAnchorPoint(std::int32_t& anchor) const {
  constexpr std::int32_t kNoAnchor = -100;
  anchor = IntAt(leader_, "AnchorPoint", 0, kNoAnchor);
  return DoneIf(Has(leader_, "AnchorPoint"), CKV_ATTRIBUTE_MISSING);
}

CKv_ERROR Leader::HasTailSymbol(bool& flag) const {
  const std::int32_t stored = IntAt(leader_, "SymbolTypeTail");
  flag = stored >= 1 && stored <= 79;
  return CKV_DONE;
}

CKv_ERROR Leader::GetTailSymbolType(std::int32_t& code) const {
  const std::int32_t stored = IntAt(leader_, "SymbolTypeTail");
  code = stored == 18 ? 1 : IsInside(stored, 11) ? stored : 0;
  return CKV_DONE;
}

CKv_ERROR Leader::GetAnchorDelta(std::int32_t anchor, double& delta) const {
  const std::int64_t number = std::abs(std::int64_t{anchor});
  delta = 0;
  if (number == 0) return CKV_NOTHING;
  delta = Has(owner_, kAnchorDeltas) ? RealAt(owner_, kAnchorDeltas, static_cast<std::int32_t>(number - 1))
                                     : ListedDelta(owner_, number, false);
  return CKV_DONE;
}

CKv_ERROR Leader::GetStartPoint(LeaderStartStruct& start) const {
  start = {RealAt(leader_, "XList"), RealAt(leader_, "YList")};
  start.wrappingWidth = RealAt(owner_, "WrappingWidth", 0, start.wrappingWidth);
  if (!Has(owner_, kAnchorDeltas)) {
    const auto anchor = Object::FindInt(leader_, "AnchorPoint");
    start.anchorDelta = anchor ? ListedDelta(owner_, *anchor, true) : 0;
  } else if (IsOneOf(CountIn(owner_, kAnchorDeltas, SpecValueKind::kDouble), 1, 2, 3)) {
    start.anchorDelta = RealAt(owner_, kAnchorDeltas);
    start.secondAnchorValue = RealAt(owner_, kAnchorDeltas, 1, -1);
    start.thirdAnchorValue = RealAt(owner_, kAnchorDeltas, 2);
  }
  return CKV_DONE;
}

CKv_ERROR Leader::GetPointCount(std::int32_t& count) const {
  count = Has(leader_, "XList") ? CKvSpecVal::GetValueCount(Object::FindValue(leader_, "XList")) - 1 : 0;
  return CKV_DONE;
}

CKv_ERROR Leader::GetPoint(Pair& point, std::int32_t index) const {
  std::int32_t count = 0;
  GetPointCount(count);
  if (!IsInside(index, count)) return CKV_OUT_OF_RANGE;
  if (!Has(leader_, "YList")) return CKV_ATTRIBUTE_MISSING;
  point = {RealAt(leader_, "XList", index + 1, point[0]), RealAt(leader_, "YList", index + 1, point[1])};
  return CKV_DONE;
}

CKv_ERROR Leader::GetGapCount(std::int32_t& count) const {
  count = CountIn(leader_, "GapList", SpecValueKind::kDouble) / 2;
  return CKV_DONE;
}

CKv_ERROR Leader::GetGap(Pair& gap, std::int32_t index) const {
  std::int32_t count = 0;
  GetGapCount(count);
  gap = IsInside(index, count) ? RealsFrom<2>(leader_, "GapList", 2 * index) : Pair{-1, -1};
  return DoneIf(IsInside(index, count), CKV_OUT_OF_RANGE);
}

CKv_ERROR Leader::GetChildLeaderCount(std::int32_t& count) const {
  count = CountIn(leader_, "LeaderList", SpecValueKind::kObject);
  return CKV_DONE;
}

CKv_ERROR Leader::GetChild(const Object*& child, Pair& start, std::int32_t index) const {
  child = nullptr;
  start = {};
  if (!IsInside(index, CountIn(leader_, "LeaderList", SpecValueKind::kObject))) return CKV_OUT_OF_RANGE;
  const Object* listed = Referenced(leader_, "LeaderList", index);
  if (listed == nullptr) return CKV_DONE;
  const std::int32_t anchor = IntAt(listed, "AnchorPoint");
  if (!Has(listed, "AnchorPoint") || !Has(leader_, "XList") || (anchor != 0 && !Has(leader_, "YList")))
    return CKV_ATTRIBUTE_MISSING;
  if (anchor > 0) start = {RealAt(leader_, "XList", anchor - 1), RealAt(leader_, "YList", anchor - 1)};
  child = listed;
  return CKV_DONE;
}

}  // namespace norvlumo::drafting
