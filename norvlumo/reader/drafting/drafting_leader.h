// The leaders of a drafting feature. Points are in the plane of the owner, which is the leader's father.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "norvlumo/reader/core/spec/spec_object.h"

namespace norvlumo::drafting {

struct LeaderStart {
  double x = 0, y = 0;
  double anchorDelta = -10000, wrappingWidth = -10000;
  double secondAnchorValue = 0, thirdAnchorValue = 0;
};

struct Leader {
  std::optional<int> symbolType;
  std::optional<int> anchorPoint;
  bool hasTailSymbol = false;
  int tailSymbolType = 0;
  LeaderStart start;
  std::vector<std::array<double, 2>> points;  // those behind the start
  std::vector<std::array<double, 2>> gaps;
};

// Those of "LeaderList", then those of "3DLeaderList"; of a leader, its children. An element can be null.
std::vector<const CKvSpecObject*> ListLeaders(const CKvSpecObject* feature);
Leader ReadLeader(const CKvSpecObject* leader);
// The offset of an anchor along the owner's frame. Anchors count from 1, and their sign is ignored.
double ReadAnchorDelta(const CKvSpecObject* leader, int anchor);
// The point of a leader at which its child starts; (0, 0) if it has no such point.
std::array<double, 2> ReadChildStart(const CKvSpecObject* leader, const CKvSpecObject* child);

}  // namespace norvlumo::drafting
