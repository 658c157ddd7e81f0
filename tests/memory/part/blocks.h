// Shells that a host draws, of solids, volumes and sheets.
#pragma once

#include <functional>
#include <vector>

#include "tests/memory/frame.h"
#include "tests/memory/part/shapes.h"
#include "tests/support/shape_host.h"

namespace norvlumo::memory {

// What a host says of an edge or a face when it has made it. The centre of an edge is the mean of its start,
// end and middle, that of a face the mean of those of its edges.
struct CellSayings {
  std::function<void(CKvWEdgeCurve&, const KvWVector& centre)> onEdge;
  std::function<void(CKvWFace&, const KvWVector& centre)> onFace;
};

struct Block {
  std::vector<int> faces;
  testing::Polyhedron outline;  // of the same faces, for a picture
  Distance distance;            // from its edges
  double volume = 0;            // less than 0 for a cavity
};

// Each reaches from the frame's origin as far along all axes. A box can lack its last faces, or be a cavity.
Block DrawBox(const testing::ShapeHost& host, const Frame& frame, double size, const CellSayings& sayings,
              int faceCount = 6, bool isCavity = false);
Block DrawCylinder(const testing::ShapeHost& host, const Frame& frame, double size,
                   const CellSayings& sayings);

}  // namespace norvlumo::memory
