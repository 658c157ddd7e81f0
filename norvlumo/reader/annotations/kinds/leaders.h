// The lines from an annotation to its geometry: in the plane of its view, or in space.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSLeaderGeneric : public CKvTPSShape {
public:
  using CKvTPSShape::CKvTPSShape;
  CKv_ERROR GetName(std::string& name) const override { return name.clear(), CKV_NOTHING_TO_RESOLVE; }
  CKv_ERROR GetId(std::int32_t& id) const override { return id = -1, CKV_NOTHING_TO_RESOLVE; }
  CKv_ERROR GetAssociatedPosition(Shape& shape) const override;
  CKv_ERROR GetAssociatedOrientation(Shape& shape) const override;
  CKv_ERROR GetSymbolType(std::int32_t& code) const;  // it stays where none is stored
  CKv_ERROR GetAnchorPoint(std::int32_t& anchor) const;
  CKv_ERROR HasTailSymbol(bool& flag) const;
  CKv_ERROR GetTailSymbolType(std::int32_t& code) const;
  CKv_ERROR GetAnchorDelta(std::int32_t anchor, double& delta) const;
  CKv_ERROR GetPointCount(std::int32_t& count) const;  // behind the start
};

struct LeaderStartStruct {
  double x = 0, y = 0, anchorDelta = -10000, wrappingWidth = -10000, secondAnchorValue = 0,
         thirdAnchorValue = 0;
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
  CKv_ERROR GetChildLeader(std::unique_ptr<CKvTPSLeaderGeneric>& child, Pair& start,
                           std::int32_t index) const;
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
std::unique_ptr<CKvTPSLeaderGeneric> CreateLeader(const CKvSpecObject* object, const SharedContext& context);
}
