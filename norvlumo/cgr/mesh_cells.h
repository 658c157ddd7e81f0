// The cells of a mesh: how its faces are ordered, where its edges run and between which faces, and the
// vertices at their ends. A host that gives faces alone gets the rest from the sheet or solid that they show.
#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/mesh_normals.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

// What a sheet or solid consists of. All lists are in the order of their ids.
struct SolidCells {
  struct Face {
    std::uint32_t id;
    bool isReversed;  // in its shell
    ExactShape shape;
    std::uint32_t listed;  // the id that its shell lists where this one would stand by its own
  };
  struct Edge {
    std::uint32_t id;
    std::vector<std::size_t> faces;     // their places; one at a border
    std::array<VisualPoint, 3> points;  // its start, its middle, its end
    ExactShape shape;
    bool isSmooth;  // its faces go on in each other
  };

  std::vector<Face> faces = {};
  std::vector<Edge> edges = {};
  std::vector<CBodyCGRVertex> vertices = {};
  // From the numbers by which hosts name faces.
  const std::map<int, int>& faceIds;
  // From the edge curves by which they name edges: those of this body, and the last that shells made.
  std::map<int, int> edgeIds = {};
  const std::map<int, int>& allEdgeIds;

  std::uint32_t IdOfEdge(int ofHost) const;
  // That of a host's face: by its number, or by its place where no face has one. 0 for none.
  std::uint32_t IdOfFace(std::span<const KvWFaceTess> ofHost, std::size_t place, bool areNamed) const;
  const Face* FindFace(std::uint32_t id) const;
  // Whether its shell left an edge out, so that no picture shows it.
  bool IsLeftOut(int edgeOfHost) const {
    const auto found = allEdgeIds.find(edgeOfHost);
    return found != allEdgeIds.end() && found->second == 0 && !edgeIds.contains(edgeOfHost);
  }
};

inline bool AreNamed(std::span<const KvWFaceTess> faces) {
  return std::ranges::any_of(faces, [](const KvWFaceTess& face) { return face.FaceID > 0; });
}

struct MeshFace {
  const KvWFaceTess* given;
  std::optional<VisualPoint> normal;  // of a planar one
  std::uint32_t id = 0;
  const SolidCells::Face* cell = nullptr;  // null where mesh and solid have other faces
};

struct MeshEdge {
  CBodyCGREdge cell;
  std::vector<int> vertices = {};      // of the first of its faces
  const KvWEdgeTess* given = nullptr;  // a free edge has its host's points
};

struct MeshCells {
  std::vector<MeshFace> faces;
  std::vector<MeshEdge> edges;
};

// The mesh has been checked. Outside parts there are no cells, and its faces keep their order.
MeshCells FindMeshCells(const KvWBodyTess& mesh, const MeshNormals& normals, const SolidCells* solid);

// Calls use(a, b, c) with the vertices of each triangle, counter-clockwise.
template <typename Use>
void ForEachTriangle(const KvWFaceTess& face, Use use) {
  for (const int* corner = face.TriangleIndices;
       corner != face.TriangleIndices + 3 * std::size_t(face.nTriangles); corner += 3)
    use(corner[0], corner[1], corner[2]);
  const int* run = face.StripIndices;
  for (int strip = 0; strip < face.nStrips; run += face.nStripIndices[strip++]) {
    for (int i = 2; i < face.nStripIndices[strip]; ++i)
      i % 2 == 0 ? use(run[i - 2], run[i - 1], run[i]) : use(run[i - 1], run[i - 2], run[i]);
  }
  run = face.FanIndices;
  for (int fan = 0; fan < face.nFans; run += face.nFanIndices[fan++]) {
    for (int i = 2; i < face.nFanIndices[fan]; ++i) use(run[0], run[i - 1], run[i]);
  }
}

}  // namespace norvlumo
