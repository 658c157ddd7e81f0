// Whether an edge is straight or round. It has no curve of a kind of its own: a few of its points tell.
#pragma once

#include "norvlumo/entities/topology/edge_in_space.h"

namespace norvlumo {

struct EdgeForm {
  enum Kind { kOther, kLine, kCircle } kind = kOther;
  // Of a circle. The edge runs counter-clockwise around the axis, whose length is 1.
  KvWVector center = {}, axis = {};
  double radius = 0;
};

EdgeInSpace InSpace(const CCatV5Part& part, std::uint32_t edge);
EdgeForm FormOf(const EdgeInSpace& edge);

}  // namespace norvlumo
