#include "norvlumo/entities/topology/edge_curve.h"

#include "norvlumo/entities/topology/pcurves.h"

using norvlumo::CurveLink;
using norvlumo::Find;
using norvlumo::PcurveEntity;

int CEdgeCurve::Create(std::span<const int> pcurves, const std::array<KvWLimit, 2>& limits, double gap,
                       int leadingCurve) {
  constexpr int kNoPcurves = -5070;
  if (pcurves.empty()) return kNoPcurves;
  for (const int pcurve : pcurves) {
    if (Find<PcurveEntity>(Part(), pcurve) == nullptr) return codes::kNotAPcurve;
  }
  curve_ = {.curves = {pcurves.begin(), pcurves.end()}, .limits = limits, .gap = gap};
  if (pcurves.size() > 1) curve_.link = CurveLink::kByLimits;
  if (leadingCurve > 0) {
    curve_.curves.insert(curve_.curves.begin(), static_cast<std::uint32_t>(leadingCurve));
    curve_.link = CurveLink::kShifted;
  }
  const int id = Queue();
  for (const int pcurve : pcurves) {
    int& edgeCurve = Find<PcurveEntity>(Part(), pcurve)->edgeCurve;
    if (edgeCurve == 0) edgeCurve = id;
  }
  return id;
}

const KvWLimit& CEdgeCurve::GetPCurveLimits(int pcurve) const {
  return curve_.limits[static_cast<std::uint32_t>(pcurve) == curve_.curves.front() ? 0 : 1];
}

void CEdgeCurve::AppendRecords(norvlumo::GeometryRecords& records) const {
  AppendMergedCurve(records, geometryId_, curve_);
}

void CEdgeCurve::Discard() {
  attributes = nullptr;
  for (const std::uint32_t id : curve_.curves) {
    PcurveEntity* pcurve = Find<PcurveEntity>(Part(), id);
    if (pcurve != nullptr && pcurve->edgeCurve == static_cast<int>(geometryId_)) pcurve->edgeCurve = 0;
  }
}

int CPOEC::Create(int edgeCurve, bool isEnd) {
  constexpr int kTooManyPcurves = -5073;
  if (Part().GetEntity(edgeCurve) == nullptr) return -1;
  CEdgeCurve* curve = Find<CEdgeCurve>(Part(), edgeCurve);
  if (curve == nullptr) return codes::kNotAnEdgeCurve;
  if (curve->IsWritten()) return -1;
  // There are limits for two pcurves.
  if (curve->Curve().link == CurveLink::kByLimits && curve->Curve().curves.size() > 2) return kTooManyPcurves;

  edgeCurve_ = edgeCurve;
  isEnd_ = isEnd;
  const int id = Queue();
  if (curve->points[isEnd] == 0) curve->points[isEnd] = id;
  return id;
}

void CPOEC::AppendRecords(norvlumo::GeometryRecords& records) const {
  const norvlumo::MergedCurve& curve = Find<CEdgeCurve>(Part(), edgeCurve_)->Curve();
  const auto limitOn = [&](std::size_t side) {
    return isEnd_ ? curve.limits[side].second : curve.limits[side].first;
  };
  // Behind a leading curve only the first pcurve is told.
  const bool hasLeadingCurve = curve.link == CurveLink::kShifted;
  std::vector<norvlumo::PointOnPcurve> points;
  for (std::size_t side = hasLeadingCurve ? 1 : 0; side < std::min<std::size_t>(curve.curves.size(), 2);
       ++side) {
    const std::uint32_t pcurve = curve.curves[side];
    points.push_back({pcurve, Find<PcurveEntity>(Part(), pcurve)->ParameterAt(limitOn(side))});
  }
  AppendPointOnMergedCurve(records, geometryId_, static_cast<std::uint32_t>(edgeCurve_),
                           hasLeadingCurve ? norvlumo::CurveParameter{limitOn(0)} : points.front().parameter,
                           points);
}

void CPOEC::Discard() {
  CEdgeCurve* curve = Find<CEdgeCurve>(Part(), edgeCurve_);
  if (curve != nullptr && curve->points[isEnd_] == static_cast<int>(geometryId_)) curve->points[isEnd_] = 0;
}

int norvlumo::MakeBorderCurve(CCatV5Part& part, int pcurve, const KvWLimit& limits) {
  const int curve = Make<CEdgeCurve>(part, std::span(&pcurve, 1), std::array<KvWLimit, 2>{limits}, 0.0);
  for (const bool isEnd : {false, true}) Make<CPOEC>(part, curve, isEnd);
  return curve;
}
