// A leader of a drafting feature. Its points are in the plane of its owner, which is its father. The statuses
// are those that hosts get.
#pragma once

#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drafting/text_records.h"

namespace norvlumo::drafting {

class Leader {
public:
  using Pair = std::array<double, 2>;
  explicit Leader(const Object* leader) : leader_(leader), owner_(Object::GetFather(leader)) {}

  // The code stays where none is stored.
  CKv_ERROR GetSymbolType(std::int32_t& code) const;
  CKv_ERROR GetAnchorPoint(std::int32_t& anchor) const;
  CKv_ERROR HasTailSymbol(bool& flag) const;
  CKv_ERROR GetTailSymbolType(std::int32_t& code) const;
  // The offset of an anchor along the owner's frame. Anchors count from 1, and their sign is ignored.
  CKv_ERROR GetAnchorDelta(std::int32_t anchor, double& delta) const;
  CKv_ERROR GetStartPoint(LeaderStartStruct& start) const;
  // Of those after the start; -1 for an empty list.
  CKv_ERROR GetPointCount(std::int32_t& count) const;
  CKv_ERROR GetPoint(Pair& point, std::int32_t index) const;
  CKv_ERROR GetGapCount(std::int32_t& count) const;
  CKv_ERROR GetGap(Pair& gap, std::int32_t index) const;
  CKv_ERROR GetChildLeaderCount(std::int32_t& count) const;
  // With the point of this one at which it starts; (0, 0) if there is no such point. Done with null for an
  // empty place of the list.
  CKv_ERROR GetChild(const Object*& child, Pair& start, std::int32_t index) const;

private:
  const Object* leader_;
  const Object* owner_;
};

}  // namespace norvlumo::drafting
