// Which places belong together on two curves that are one in space, however unlike their parameters run.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/entities/topology/edge_in_space.h"

namespace norvlumo {

struct PairedShares {
  std::vector<KvWLimit> between = {};  // of the way along each curve, without its ends
  double gap = 0;                      // the greatest distance at a pair or an end
};

// The last value is the greatest distance that was measured at equal shares. Nothing for curves that lie
// apart, and for those that are as near to each other there.
std::optional<PairedShares> PairShares(const EdgeInSpace& one, const EdgeInSpace& other, double widest);

}  // namespace norvlumo
