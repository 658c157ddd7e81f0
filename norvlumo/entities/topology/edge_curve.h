// The curve of an edge, as the surfaces at its sides see it, and the points at its ends.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "norvlumo/entities/topology/brep_entity.h"

class CEdgeCurve : public norvlumo::BrepEntity {
public:
  explicit CEdgeCurve(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kEdgeCurve) {}
  const char* HandleClass() const override { return "CKvWEdgeCurve"; }

  // The limits are those on the first and on the second pcurve, from the start to the end. With a leading
  // curve, which lies in space, they are those on that curve and on both pcurves. Without a gap the distance
  // between two pcurves is measured.
  int Create(std::span<const int> pcurves, const std::array<KvWLimit, 2>& limits, double gap,
             int leadingCurve = 0);
  // Its limits may fall.
  const norvlumo::EdgeCurveRecord& Curve() const { return curve_; }
  // A curve in space in front of its two pcurves. Those of hosts have none.
  bool HasLeadingCurve() const { return curve_.curves.size() > 2; }
  // Its limits on one of its two pcurves.
  const KvWLimit& GetPCurveLimits(int pcurve) const;
  // Whether both have the same stretch of a pcurve, whichever way they run.
  bool SharesStretch(const CEdgeCurve& other, int pcurve) const;
  // What the host said of the distance between its pcurves.
  double ToldGap() const { return toldGap_; }
  // Between its two pcurves, at the same fractions of their limits: sound ones may run unlike each other.
  double WidestGap() const { return widestGap_; }
  // Whether its parameter, or that of the pcurve, falls from its start to its end.
  bool IsReversed() const { return Falls(curve_.limits[0]); }
  bool IsReversedOn(int pcurve) const { return Falls(GetPCurveLimits(pcurve)); }

  // The points that were made first at its start and at its end; 0 for none.
  std::array<int, 2> points = {};
  std::shared_ptr<norvlumo::CellAttributes> attributes;  // null unless a host made it
  // The edge curves of the same stretch that a host made later, of pcurves that all had one. Loops take the
  // older ones: what is said of the others goes to the edge of one of these, unless they have one of the old
  // method.
  std::vector<int> madeAgain;
  // Takes those of them that have one of the pcurves, by which a shell takes this one. The others wait on.
  std::vector<int> TakeMadeAgain(std::span<const int> pcurves);
  void GiveBackMadeAgain(std::span<const int> taken);
  bool hasEdge = false;
  // By a shell. Then neither it nor its points and pcurves are written, unless another body had them written
  // before, or something else needs them. What needs them later on has them written at once.
  bool isLeftOut = false;
  bool IsDropped() const { return isLeftOut && !isNeeded_; }
  void NoteNeed();

private:
  static bool Falls(const KvWLimit& limits) { return limits.second < limits.first; }
  void AppendRecords(norvlumo::GeometryRecords& records) const override;
  void Discard() override;
  void LinkPcurves();

  norvlumo::EdgeCurveRecord curve_;
  double toldGap_ = 0.0, widestGap_ = 0.0;
  bool isNeeded_ = false;
  bool isTakenAgain_ = false;  // as one that was made again
};

// A point on an edge curve.
class CPOEC : public norvlumo::BrepEntity {
public:
  explicit CPOEC(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kPointOnEdgeCurve) {}

  // -1 for an edge curve that does not exist or has been written.
  int Create(int edgeCurve, bool isEnd);
  void NoteNeed();

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;
  void Discard() override;

  int edgeCurve_ = 0;
  bool isEnd_ = false;
};

namespace norvlumo {

// Makes the edge curve of a pcurve at the border of a sheet, and both its points. Gives the edge curve.
int MakeBorderCurve(CCatV5Part& part, int pcurve, const KvWLimit& limits);

}  // namespace norvlumo
