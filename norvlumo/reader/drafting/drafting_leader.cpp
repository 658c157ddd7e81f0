#include "norvlumo/reader/drafting/drafting_leader.h"

#include <algorithm>
#include <cstdlib>

#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::drafting {
namespace {

constexpr SpecType kEarlyDatumTarget{15, 65};
constexpr int kSymbolsNotOfTargets[] = {22, 23, 30, 31, 32};
constexpr const char* kAnchorDeltas = "AnchorLeaderDelta";

// Owners without "AnchorLeaderDelta" list anchors and offsets side by side.
std::vector<double> ListedDeltas(const CKvSpecObject* owner, std::int64_t anchor) {
  const CKvSpecVal* anchors = CKvSpecObject::FindValue(owner, "LeaderDeltaPos");
  const int count =
      std::min(CKvSpecVal::CountOfKind(anchors, SpecValueKind::kInt), RealCount(owner, "LeaderDelta"));
  std::vector<double> deltas;
  for (int i = 0; i < count; ++i)
    if (CKvSpecVal::GetInt(anchors, i) == anchor) deltas.push_back(RealOr(owner, "LeaderDelta", 0, i));
  return deltas;
}

std::array<double, 2> LeaderPoint(const CKvSpecObject* leader, int index) {
  return {RealOr(leader, "XList", 0, index), RealOr(leader, "YList", 0, index)};
}

LeaderStart ReadLeaderStart(const CKvSpecObject* leader, std::optional<int> anchor) {
  const CKvSpecObject* owner = CKvSpecObject::GetFather(leader);
  LeaderStart start{RealOr(leader, "XList"), RealOr(leader, "YList")};
  start.wrappingWidth = RealOr(owner, "WrappingWidth", start.wrappingWidth);
  if (!HasAttribute(owner, kAnchorDeltas)) {
    const auto deltas = anchor ? ListedDeltas(owner, *anchor) : std::vector<double>();
    start.anchorDelta = deltas.empty() ? 0 : deltas.front();
  } else if (const int count = RealCount(owner, kAnchorDeltas); count >= 1 && count <= 3) {
    start.anchorDelta = RealOr(owner, kAnchorDeltas);
    start.secondAnchorValue = RealOr(owner, kAnchorDeltas, -1, 1);
    start.thirdAnchorValue = RealOr(owner, kAnchorDeltas, 0, 2);
  }
  return start;
}

}  // namespace

std::vector<const CKvSpecObject*> ListLeaders(const CKvSpecObject* feature) {
  std::vector<const CKvSpecObject*> leaders;
  for (const char* list : {"LeaderList", "3DLeaderList"})
    for (const CKvSpecObject* leader : CKvSpecObject::GetReferencedObjects(feature, list))
      leaders.push_back(leader);
  return leaders;
}

Leader ReadLeader(const CKvSpecObject* leader) {
  Leader read;
  read.symbolType = CKvSpecObject::FindInt(leader, "SymbolType");
  if (CKvSpecObject::IsOfType(CKvSpecObject::GetFather(leader), kEarlyDatumTarget) &&
      std::ranges::count(kSymbolsNotOfTargets, read.symbolType.value_or(0)) != 0)
    read.symbolType = -1;
  read.anchorPoint = CKvSpecObject::FindInt(leader, "AnchorPoint");
  const int tail = IntOr(leader, "SymbolTypeTail");
  read.hasTailSymbol = tail >= 1 && tail <= 79;
  read.tailSymbolType = tail >= 1 && tail <= 10 ? tail : tail == 18 ? 1 : 0;
  read.start = ReadLeaderStart(leader, read.anchorPoint);
  for (int i = 1; i < RealCount(leader, "XList"); ++i) read.points.push_back(LeaderPoint(leader, i));
  for (int i = 1; i < RealCount(leader, "GapList"); i += 2)
    read.gaps.push_back({RealOr(leader, "GapList", 0, i - 1), RealOr(leader, "GapList", 0, i)});
  return read;
}

double ReadAnchorDelta(const CKvSpecObject* leader, int anchor) {
  const CKvSpecObject* owner = CKvSpecObject::GetFather(leader);
  const std::int64_t number = std::abs(std::int64_t{anchor});
  if (number == 0) return 0;
  if (HasAttribute(owner, kAnchorDeltas))
    return RealOr(owner, kAnchorDeltas, 0, static_cast<int>(number - 1));
  const auto deltas = ListedDeltas(owner, number);
  return deltas.empty() ? 0 : deltas.back();
}

std::array<double, 2> ReadChildStart(const CKvSpecObject* leader, const CKvSpecObject* child) {
  return LeaderPoint(leader, std::max(IntOr(child, "AnchorPoint"), 0) - 1);
}

}  // namespace norvlumo::drafting
