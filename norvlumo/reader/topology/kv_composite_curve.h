// A wire: a chain of edges. It runs from end to start through those whose IsReversed(kCurveInWire) is true.
#pragma once

#include "norvlumo/reader/topology/kv_curve_segment.h"

class NORVLUMO_API CKvCompositeCurve final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kCompositeCurve; }
  std::int32_t Traverse() override;

  std::int32_t GetSegmentCount() const;
  // Null outside the count, and for an edge that leads to no curve.
  std::unique_ptr<CKvCurveSegment> GetSegment(std::int32_t index) const;
  Members<CKvCurveSegment> GetSegments() const;
  std::vector<UnsupportedMember> GetUnsupportedSegments() const;
};
