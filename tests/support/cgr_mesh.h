// The triangles of a tessellation, by way of the exported interface.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "norvlumo/reader/cgr/model/tessellation.h"

namespace norvlumo::testing {

// Calls visit with three indices, counter-clockwise.
template <typename Visit>
void ForEachTriangle(const CKvFaceTess& face, Visit visit) {
  for (int i = 0; i < 3 * face.GetTriangleCount(); i += 3) {
    visit(face.GetTriangleIndex(i), face.GetTriangleIndex(i + 1), face.GetTriangleIndex(i + 2));
  }
  for (int strip = 0, start = 0; strip < face.GetStripCount(); ++strip) {
    const int size = static_cast<int>(face.GetStripSize(strip));
    for (int i = 0; i + 2 < size; ++i) {
      visit(face.GetStripIndex(start + i + i % 2), face.GetStripIndex(start + i + 1 - i % 2),
            face.GetStripIndex(start + i + 2));
    }
    start += size;
  }
  for (int fan = 0, start = 0; fan < face.GetFanCount(); ++fan) {
    const int size = static_cast<int>(face.GetFanSize(fan));
    for (int i = 1; i + 1 < size; ++i) {
      visit(face.GetFanIndex(start), face.GetFanIndex(start + i), face.GetFanIndex(start + i + 1));
    }
    start += size;
  }
}

inline const float* VertexOf(const CKvBodyTess& body, const CKvFaceTess& face, std::uint32_t index) {
  std::int32_t count = 0;
  const float* own = nullptr;
  return face.GetLocalVertices(count, own) ? own + 3 * index
                                           : body.GetVertex(static_cast<std::int32_t>(index));
}

// Of the triangles as stored, without matrices.
struct MeshSummary {
  std::int64_t triangles = 0;
  std::array<double, 6> box{INFINITY, INFINITY, INFINITY, -INFINITY, -INFINITY, -INFINITY};

  void Add(const CKvBodyTess& body, const CKvFaceTess& face) {
    ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
      ++triangles;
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
    for (std::int32_t i = 0; const CKvFaceTess* face = body.GetFace(i); ++i) Add(body, *face);
  }
};

}  // namespace norvlumo::testing
