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

  // The limits are those on the first and on the second pcurve. With a leading curve, which lies in space,
  // they are those on that curve and on both pcurves.
  int Create(std::span<const int> pcurves, const std::array<KvWLimit, 2>& limits, double gap,
             int leadingCurve = 0);
  const norvlumo::MergedCurve& Curve() const { return curve_; }
  // Its limits on one of its two pcurves.
  const KvWLimit& GetPCurveLimits(int pcurve) const;

  // The points that were made first at its start and at its end; 0 for none.
  std::array<int, 2> points = {};
  std::shared_ptr<norvlumo::CellAttributes> attributes;  // null unless a host made it

private:
  void AppendRecords(norvlumo::GeometryRecords& records) const override;
  void Discard() override;

  norvlumo::MergedCurve curve_;
};

// A point on an edge curve.
class CPOEC : public norvlumo::BrepEntity {
public:
  explicit CPOEC(CCatV5Part& part) : BrepEntity(part, norvlumo::EntityType::kPointOnEdgeCurve) {}

  // -1 for an edge curve that does not exist or has been written.
  int Create(int edgeCurve, bool isEnd);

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
