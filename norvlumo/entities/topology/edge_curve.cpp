/*
 * Ties pcurves, with or without a leading curve in space, to one edge curve with points at its
 * ends. Create keeps the limits, has LinkPcurves find how two pcurves follow each other, and then
 * enters the curve on its pcurves. Points are made afterwards, but before the curve is written.
 * The records of a curve that a shell left out are held back until NoteNeed asks for them. Limits
 * stay as they were given, and are made to rise only in the record.
 */
#include "norvlumo/entities/topology/edge_curve.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "norvlumo/entities/topology/edge_in_space.h"
#include "norvlumo/entities/topology/paired_shares.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/vectors.h"

using norvlumo::CurveLink;
using norvlumo::EdgeInSpace;
using norvlumo::Find;
using norvlumo::PcurveEntity;

namespace {

struct MeasuredGap {
  double widest = 0;
  bool isKnown = true;  // all along
};
MeasuredGap MeasureGap(const EdgeInSpace& one, const EdgeInSpace& other) {
  constexpr int kSteps = 8;
  MeasuredGap gap;
  for (int step = 0; step <= kSteps; ++step) {
    const double share = static_cast<double>(step) / kSteps;
    const double distance = norvlumo::DistanceOf(one.At(share), other.At(share));
    // Nine places are compared, at shares 0, 1/8 and so on to 1. A distance that is not finite
    // makes the gap unknown, but the widest of the others is still kept.
    gap.isKnown = gap.isKnown && std::isfinite(distance);
    if (distance > gap.widest && std::isfinite(distance)) gap.widest = distance;
  }
  return gap;
}

}  // namespace

int CEdgeCurve::Create(std::span<const int> pcurves, const std::array<KvWLimit, 2>& limits, double gap,
                       int leadingCurve) {
  if (pcurves.empty()) return codes::kNoPcurves;
  for (const int pcurve : pcurves) {
    if (Find<PcurveEntity>(Part(), pcurve) == nullptr) return codes::kNotAPcurve;
  }
  if (pcurves.size() > 2) return codes::kTooManyPcurves;
  // One pcurve alone leaves the second limits unused, so they may hold anything. One pcurve with a
  // leading curve does use them.
  const bool usesSecond = pcurves.size() + (leadingCurve > 0) > 1;
  if (!norvlumo::AreFinite(limits[0]) || (usesSecond && !norvlumo::AreFinite(limits[1]))) return -1;
  curve_ = {.curves = {pcurves.begin(), pcurves.end()}, .limits = limits};
  // A gap that is zero, negative or not finite leaves toldGap_ at 0, which has LinkPcurves use its
  // own measure.
  if (gap > 0 && std::isfinite(gap)) curve_.gap = toldGap_ = gap;
  // Needs the pcurves and limits in curve_, as it measures this very curve.
  if (pcurves.size() > 1 && leadingCurve <= 0) LinkPcurves();
  if (leadingCurve > 0) {
    curve_.curves.insert(curve_.curves.begin(), static_cast<std::uint32_t>(leadingCurve));
    curve_.link = CurveLink::kShifted;
  } else {
    curve_.ends = Find<PcurveEntity>(Part(), pcurves.front())->Ends();
  }
  const int id = Queue();
  for (const int pcurve : pcurves) {
    PcurveEntity& entity = *Find<PcurveEntity>(Part(), pcurve);
    entity.NoteNeed();
    // The first edge curve on a pcurve keeps its place. The first one on another stretch goes to
    // otherStretch; one on the same stretch is entered in neither, by which NoteMadeAgain can tell
    // it.
    if (entity.edgeCurve == 0) {
      entity.edgeCurve = id;
    } else if (entity.otherStretch == 0 &&
               !SharesStretch(*Find<CEdgeCurve>(Part(), entity.edgeCurve), pcurve)) {
      entity.otherStretch = id;
    }
  }
  return id;
}

// Curves of translated solids that are meant to be one agree to rounding. However far two lines are apart,
// the parameter of one follows from the other's.
void CEdgeCurve::LinkPcurves() {
  constexpr double kExact = 1e-10, kLeastGap = 1e-12;
  const auto& [first, second] = curve_.limits;
  const bool haveLengths = first.first != first.second && second.first != second.second;
  const bool areLines = std::ranges::all_of(
      curve_.curves, [&](std::uint32_t pcurve) { return Find<PcurveEntity>(Part(), pcurve)->IsEvenLine(); });
  curve_.link = haveLengths && areLines ? CurveLink::kShifted : CurveLink::kByPairs;

  const EdgeInSpace one(Part(), *this, 0), other(Part(), *this, 1);
  const auto [widest, isKnown] = MeasureGap(one, other);
  widestGap_ = widest;
  if (const auto pairs = areLines || !isKnown ? std::nullopt : PairShares(one, other, widest)) {
    for (const auto [share, otherShare] : pairs->between) {
      // Shares become parameters: 0.25 of limits 2 to 6 is 3, and 0.5 of limits 10 to 0 is 5.
      curve_.between.push_back(
          {std::lerp(first.first, first.second, share), std::lerp(second.first, second.second, otherShare)});
    }
    if (toldGap_ == 0) curve_.gap = std::max(pairs->gap, kLeastGap);
    return;
  }
  if (toldGap_ > 0) return;
  // With limits 0 to 1 on both and a widest distance of 3e-11, the parameters are the same; with 0
  // to 1 and 5 to 6, they are shifted. At 0.002 the link chosen above stays. Only the first two
  // cases may keep a gap of 0.
  const bool isExact = isKnown && widest <= kExact;
  curve_.gap = widest;
  if (isExact && first.first == second.first && first.second == second.second) {
    curve_.link = CurveLink::kSameParameter;
  } else if (isExact && haveLengths) {
    curve_.link = CurveLink::kShifted;
  } else {
    curve_.gap = std::max(curve_.gap, kLeastGap);
  }
}

const KvWLimit& CEdgeCurve::GetPCurveLimits(int pcurve) const {
  // The id is not checked: whatever is not in front gets limits[1]. Of curves 5, 10 and 11, with 5
  // leading, that is right for both pcurves.
  return curve_.limits[static_cast<std::uint32_t>(pcurve) == curve_.curves.front() ? 0 : 1];
}

// A place that cannot be had tells nothing.
bool CEdgeCurve::SharesStretch(const CEdgeCurve& other, int pcurve) const {
  const norvlumo::CurveInSpace curve = Find<PcurveEntity>(Part(), pcurve)->InSpace();
  const auto at = [&](const CEdgeCurve& edge, double share) {
    const auto [start, end] = edge.GetPCurveLimits(pcurve);
    return curve.PointAt(std::lerp(start, end, share));
  };
  const auto areApart = [&](double share, double otherShare) {
    return norvlumo::DistanceOf(at(*this, share), at(other, otherShare)) > norvlumo::kUsualGap;
  };
  // The middles are needed for closed curves: the halves 0 to 0.5 and 0.5 to 1 have the same two
  // ends, but their middles at 0.25 and 0.75 are apart.
  return !areApart(0.5, 0.5) &&
         ((!areApart(0, 0) && !areApart(1, 1)) || (!areApart(0, 1) && !areApart(1, 0)));
}

std::vector<int> CEdgeCurve::TakeMadeAgain(std::span<const int> pcurves) {
  const auto waits = [&](int id) {
    const CEdgeCurve* again = Find<CEdgeCurve>(Part(), id);
    return again != nullptr && !again->isTakenAgain_ &&
           std::ranges::find_first_of(pcurves, again->curve_.curves) == pcurves.end();
  };
  const auto first = std::stable_partition(madeAgain.begin(), madeAgain.end(), waits);
  std::vector<int> taken(first, madeAgain.end());
  madeAgain.erase(first, madeAgain.end());
  // Two older curves may both have noted curve 30. The first to take it sets the flag and returns
  // it; the other drops it from its list and returns nothing. Ids that Find no longer knows stay
  // in the result, and GiveBackMadeAgain skips them.
  std::erase_if(taken, [&](int id) {
    CEdgeCurve* again = Find<CEdgeCurve>(Part(), id);
    return again != nullptr && std::exchange(again->isTakenAgain_, true);
  });
  return taken;
}

void CEdgeCurve::GiveBackMadeAgain(std::span<const int> taken) {
  for (const int id : taken) {
    CEdgeCurve* again = Find<CEdgeCurve>(Part(), id);
    // Goes to the end of the list, not to its old place.
    if (again != nullptr && std::exchange(again->isTakenAgain_, false)) madeAgain.push_back(id);
  }
}

void CEdgeCurve::NoteNeed() {
  // Must be read before isNeeded_ is set, which ends the dropping. The flag in turn must be set
  // before the writing, as AppendRecords gives nothing for a dropped curve.
  const bool wasDropped = IsDropped();
  isNeeded_ = true;
  if (!wasDropped) return;
  for (const std::uint32_t pcurve : curve_.curves) Find<PcurveEntity>(Part(), pcurve)->WriteIfPassedOver();
  WriteIfPassedOver();
  for (const int id : points) {
    if (auto* point = Find<CPOEC>(Part(), id)) point->WriteIfPassedOver();
  }
}

void CEdgeCurve::AppendRecords(norvlumo::GeometryRecords& records) const {
  if (IsDropped()) return;
  norvlumo::EdgeCurveRecord rising = curve_;
  // The first limits decide for both sides: 1 to 0 and 2 to 5 become 0 to 1 and 5 to 2. The pairs
  // between are turned round to match.
  if (IsReversed()) {
    for (auto& [start, end] : rising.limits) std::swap(start, end);
    std::ranges::reverse(rising.between);
  }
  AppendEdgeCurve(records, geometryId_, rising);
}

void CEdgeCurve::Discard() {
  attributes = nullptr;
  for (const std::uint32_t id : curve_.curves) {
    PcurveEntity* pcurve = Find<PcurveEntity>(Part(), id);
    if (pcurve == nullptr) continue;
    for (int* curve : {&pcurve->edgeCurve, &pcurve->otherStretch}) {
      // Otherwise the pcurve would go on naming a curve that was taken back, and loops would look
      // for it.
      if (*curve == static_cast<int>(geometryId_)) *curve = 0;
    }
  }
}

int CPOEC::Create(int edgeCurve, bool isEnd) {
  if (Part().GetEntity(edgeCurve) == nullptr) return -1;
  CEdgeCurve* curve = Find<CEdgeCurve>(Part(), edgeCurve);
  if (curve == nullptr) return codes::kNotAnEdgeCurve;
  if (curve->IsWritten()) return -1;

  edgeCurve_ = edgeCurve;
  isEnd_ = isEnd;
  const int id = Queue();
  // A later point at the same end is made as well, but edges take the first.
  if (curve->points[isEnd] == 0) curve->points[isEnd] = id;
  return id;
}

void CPOEC::NoteNeed() {
  // The curve comes first, since a point appends nothing while its curve is dropped.
  Find<CEdgeCurve>(Part(), edgeCurve_)->NoteNeed();
  WriteIfPassedOver();  // the curve takes care of two points alone
}

void CPOEC::AppendRecords(norvlumo::GeometryRecords& records) const {
  const CEdgeCurve& edgeCurve = *Find<CEdgeCurve>(Part(), edgeCurve_);
  if (edgeCurve.IsDropped()) return;
  const norvlumo::EdgeCurveRecord& curve = edgeCurve.Curve();
  const auto limitOn = [&](std::size_t side) {
    return isEnd_ ? curve.limits[side].second : curve.limits[side].first;
  };
  // Both pcurves are told where neither parameter follows from the other, else the first.
  const bool hasLeadingCurve = edgeCurve.HasLeadingCurve();
  // With a leading curve only the pcurve at index 1 is told, at limits[1], while the parameter
  // comes from limits[0]. Pcurves linked by pairs are both told, each at its own limit.
  const std::size_t from = hasLeadingCurve ? 1 : 0, to = curve.link == CurveLink::kByPairs ? 2 : from + 1;
  std::vector<norvlumo::PointOnCurve> points;
  for (std::size_t side = from; side < to; ++side)
    points.push_back(Find<PcurveEntity>(Part(), curve.curves[side])->PointAt(limitOn(side)));
  AppendPointOnEdgeCurve(records, geometryId_, static_cast<std::uint32_t>(edgeCurve_),
                         hasLeadingCurve ? norvlumo::CurveParameter{limitOn(0)} : points.front().parameter,
                         points);
}

void CPOEC::Discard() {
  CEdgeCurve* curve = Find<CEdgeCurve>(Part(), edgeCurve_);
  // Another point may hold this end, and must keep it.
  if (curve != nullptr && curve->points[isEnd_] == static_cast<int>(geometryId_)) curve->points[isEnd_] = 0;
}

int norvlumo::MakeBorderCurve(CCatV5Part& part, int pcurve, const KvWLimit& limits) {
  // The second limits stay at their defaults, which Create does not check for one pcurve.
  const int curve = Make<CEdgeCurve>(part, std::span(&pcurve, 1), std::array<KvWLimit, 2>{limits}, 0.0);
  for (const bool isEnd : {false, true}) Make<CPOEC>(part, curve, isEnd);
  return curve;
}
