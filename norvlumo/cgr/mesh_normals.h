// The normals of a mesh: a planar face has one, the others have those of their vertices. What the host leaves
// out is made from the triangles.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/session/bounds.h"

namespace norvlumo {

struct SolidCells;

struct MeshNormals {
  std::vector<std::optional<VisualPoint>> ofFaces = {};  // in the host's order; nothing for a curved one
  std::span<const float> given = {};
  std::vector<float> made = {};  // after the given ones, if those don't do

  std::span<const float> OfVertices() const { return made.empty() ? given : made; }
};

// The mesh has been checked. In sheets and solids of a part only the vertices of curved faces have normals,
// and no vertex after them. The part knows which faces are curved, also where their triangles are not.
MeshNormals FindNormals(const KvWBodyTess& mesh, const SolidCells* solid);

}  // namespace norvlumo
