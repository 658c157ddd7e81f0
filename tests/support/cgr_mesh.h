// What the triangles of a tessellation come to.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "norvlumo/reader/cgr/model/tessellation.h"

namespace norvlumo::testing {

// Of the triangles as stored, without matrices.
struct MeshSummary {
  std::int64_t triangles = 0;
  // Starts inside out, so that the first vertex sets both ends; without triangles the infinities
  // remain.
  std::array<double, 6> box{INFINITY, INFINITY, INFINITY, -INFINITY, -INFINITY, -INFINITY};

  void Add(const CKvBodyTess& body, const CKvFaceTess& face) {
    ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
      ++triangles;
      // Goes by the corners of triangles, so a vertex that no triangle uses does not widen the
      // box.
      for (const std::uint32_t index : {a, b, c}) {
        const float* vertex = VertexOf(body, face, index);
        for (std::size_t axis = 0; axis < 3; ++axis) {
          box[axis] = std::min<double>(box[axis], vertex[axis]);
          box[axis + 3] = std::max<double>(box[axis + 3], vertex[axis]);
        }
      }
    });
  }
  void Add(const CKvBodyTess& body) {
    // Ends at the first index for which GetFace gives null.
    for (std::int32_t i = 0; const CKvFaceTess* face = body.GetFace(i); ++i) Add(body, *face);
  }
};

}  // namespace norvlumo::testing
