// One boundary of a face. The outer one turns counter-clockwise about the normal of the surface, those of
// holes clockwise. Its segments stand in stored order; the boundary runs through them backwards when the loop
// is reversed, and through each in the direction that its GetOrientation tells.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/topology/kv_curve_segment.h"

class NORVLUMO_API CKvLoop final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kLoop; }
  // In the order of the boundary.
  std::int32_t Traverse() override;

  std::int32_t GetSegmentCount() const;
  // Null outside the count, and for a use without a curve.
  std::unique_ptr<CKvCurveSegment> GetSegment(std::int32_t index) const;
  Members<CKvCurveSegment> GetSegments() const;

  bool IsReversed() const;
  bool IsSecondSignNegative() const;  // it bounds a hole
  // The directions of the edge and of the curve along the boundary, 1 or -1; 0 for a use that is not found.
  // An index outside the count stands for the first use of the edge.
  std::int32_t GetEdgeUseSense(std::int32_t edge, std::int32_t index) const;
  std::int32_t GetEdgeUseCurveSense(std::int32_t edge, std::int32_t index) const;
  // The same for all uses.
  std::vector<std::int32_t> GetFirstSigns() const;
  std::vector<std::int32_t> GetThirdSigns() const;

  // Around all segments. 1, or 0 when one of them has no box.
  std::int32_t GetUVBox(UvBox& box) const;
  // The box that some records store, in natural parameters.
  std::optional<UvBox> GetExtensionBox() const;

  // The ends of all segments, found once and made to agree with the senses and with their neighbours: (u, v)
  // jumps at poles only. There the straight line between both ends belongs to the border of the face, though
  // no edge stands there. 1, or -1 when they cannot be.
  std::int32_t ComputeSegmentEndData() const;
  // It stays the loop's. Null outside the count, and after that failure.
  const SegmentEndStruct* GetSegmentEndData(std::int32_t index) const;

private:
  using SegmentEnds = std::optional<std::vector<SegmentEndStruct>>;  // nothing when they cannot be
  SegmentEnds FindEnds() const;

  norvlumo::SharedValue<const SegmentEnds> ends_;
};
