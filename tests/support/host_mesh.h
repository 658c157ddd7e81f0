// A tessellation as a host holds it, with its arrays.
#pragma once

#include <cmath>
#include <deque>
#include <vector>

#include "norvlumo/api/values/tessellation.h"

namespace norvlumo::testing {

// The faces and edges point into arrays that this object owns, so it has to outlive them. A face
// or edge returned by an Add method may be changed until the next of its kind is added, which can
// move the list.
class HostMesh {
public:
  HostMesh() = default;
  // Points on a spiral, with normals in all directions.
  explicit HostMesh(int vertexCount) {
    for (int i = 0; i < vertexCount; ++i) {
      const auto turn = static_cast<float>(i) * 0.7F, tilt = static_cast<float>(i) * 1.3F;
      vertices.insert(vertices.end(), {std::cos(turn), std::sin(turn), 0.1F * turn});
      normals.insert(normals.end(),
                     {std::cos(turn) * std::cos(tilt), std::sin(turn) * std::cos(tilt), std::sin(tilt)});
    }
  }
  // Declaring this rules out copies, whose faces would point into the arrays of the original.
  HostMesh(HostMesh&&) = default;

  using Numbers = std::vector<int>;
  KvWFaceTess& AddFace(Numbers triangles, const std::vector<Numbers>& strips = {},
                       const std::vector<Numbers>& fans = {}) {
    KvWFaceTess& face = faces.emplace_back();
    face.IsPlanar = false;
    // Counted before the numbers are moved away; a remainder below three is dropped.
    face.nTriangles = Count(triangles) / 3;
    face.TriangleIndices = Keep(std::move(triangles));
    KeepRuns(strips, face.nStrips, face.nStripIndices, face.StripIndices);
    KeepRuns(fans, face.nFans, face.nFanIndices, face.FanIndices);
    return face;
  }
  KvWEdgeTess& AddIndexedEdge(Numbers indices) {
    const int count = Count(indices);
    return edges.emplace_back(
        KvWEdgeTess{.nPoints = count, .IsIndicesType = true, .PointIndices = Keep(std::move(indices))});
  }
  KvWEdgeTess& AddEdge(std::vector<float> coordinates) {
    std::vector<float>& kept = coordinates_.emplace_back(std::move(coordinates));
    return edges.emplace_back(KvWEdgeTess{.nPoints = Count(kept) / 3, .Coord = kept.data()});
  }

  // Valid until a list changes.
  KvWBodyTess* Body() {
    // Counts single floats, not points: 10 vertices give 30.
    body.nVertices = Count(vertices);
    body.Vertices = vertices.empty() ? nullptr : vertices.data();
    body.nNormals = Count(normals);
    body.Normals = normals.data();
    body.nFaces = Count(faces);
    body.FaceDetails = faces.data();
    body.nEdges = Count(edges);
    body.EdgeData = edges.data();
    return &body;
  }

  std::vector<float> vertices, normals;
  std::vector<KvWFaceTess> faces;
  std::vector<KvWEdgeTess> edges;
  KvWBodyTess body;

private:
  static int Count(const auto& items) { return static_cast<int>(items.size()); }
  int* Keep(Numbers numbers) { return numbers_.emplace_back(std::move(numbers)).data(); }

  // Lays the runs end to end: {0, 1, 2, 3} and {4, 5, 6} give the count 2, the sizes 4 and 3 and
  // seven indices in a row.
  void KeepRuns(const std::vector<Numbers>& runs, int& count, int*& sizes, int*& indices) {
    Numbers allSizes, allIndices;
    for (const Numbers& run : runs) {
      allSizes.push_back(Count(run));
      allIndices.insert(allIndices.end(), run.begin(), run.end());
    }
    count = Count(runs);
    sizes = Keep(std::move(allSizes));
    indices = Keep(std::move(allIndices));
  }

  // A deque, because adding at its end leaves the vectors before in place, and with them the
  // pointers handed out.
  std::deque<Numbers> numbers_;
  std::deque<std::vector<float>> coordinates_;
};

}  // namespace norvlumo::testing
