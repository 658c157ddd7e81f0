// The lines between an annotation and its geometry: in the plane of its view, or in space. They start at the
// geometry, and V5 draws them on to the annotation as in drawings: drw_leader.h tells how. The plane is
// shifted with the annotation.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"
#include "norvlumo/reader/drafting/text_records.h"

// GetType tells which of the two below it is. It has neither name nor id.
class NORVLUMO_API CKvTPSLeaderGeneric : public CKvTPSShape {
public:
  using CKvTPSShape::CKvTPSShape;
  CKv_ERROR GetName(std::string& name) const override;
  CKv_ERROR GetId(std::int32_t& id) const override;
  CKv_ERROR GetAssociatedPosition(Shape& shape) const override;
  CKv_ERROR GetAssociatedOrientation(Shape& shape) const override;

  // Of its tip, at the start, of KvLineEnd. The code stays where none is stored.
  CKv_ERROR GetSymbolType(std::int32_t& code) const;
  // Where on its owner's frame it ends, counted from 1; 0 where V5 chooses, -100 without one.
  CKv_ERROR GetAnchorPoint(std::int32_t& anchor) const;
  CKv_ERROR HasTailSymbol(bool& flag) const;
  CKv_ERROR GetTailSymbolType(std::int32_t& code) const;
  // The offset of an anchor along the frame. Anchors count from 1, and their sign is ignored.
  CKv_ERROR GetAnchorDelta(std::int32_t anchor, double& delta) const;
  // Of those after the start.
  CKv_ERROR GetPointCount(std::int32_t& count) const;
};

class NORVLUMO_API CKvTPSLeader final : public CKvTPSLeaderGeneric {
public:
  using Pair = std::array<double, 2>;
  using CKvTPSLeaderGeneric::CKvTPSLeaderGeneric;

  CKv_ERROR GetStartPoint(LeaderStartStruct& start) const;
  CKv_ERROR GetPoint(Pair& point, std::int32_t index) const;
  CKv_ERROR GetGapCount(std::int32_t& count) const;
  CKv_ERROR GetGap(Pair& gap, std::int32_t index) const;
  // In a damaged document a leader can be its own descendant.
  CKv_ERROR GetChildLeaderCount(std::int32_t& count) const;
  // With the point of this one at which it starts; (0, 0) if there is no such point.
  CKv_ERROR GetChildLeader(std::unique_ptr<CKvTPSLeaderGeneric>& child, Pair& start,
                           std::int32_t index) const;
  // GetAssociatedOrientation, and the numbers that go with it.
  CKv_ERROR GetOrientation(Shape& shape, std::array<double, 4>& values) const;
};

class NORVLUMO_API CKvTPS3DLeader final : public CKvTPSLeaderGeneric {
public:
  using CKvTPSLeaderGeneric::CKvTPSLeaderGeneric;

  CKv_ERROR GetStartPoint3D(std::array<double, 3>& point) const;
  CKv_ERROR GetPoint3D(std::array<double, 3>& point, std::int32_t index) const;
  CKv_ERROR GetOrientation3D(Shape& shape, std::array<double, 6>& values) const;
};

namespace norvlumo::tps {
// Null for an object that is no leader.
std::unique_ptr<CKvTPSLeaderGeneric> CreateLeader(const CKvSpecObject* object, const SharedContext& context);
}  // namespace norvlumo::tps
