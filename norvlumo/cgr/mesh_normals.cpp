#include "norvlumo/cgr/mesh_normals.h"

#include <algorithm>
#include <cmath>

#include "norvlumo/cgr/mesh_cells.h"
#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {
namespace {

// As long as twice the area of the triangle.
VisualPoint NormalOf(const float* vertices, int a, int b, int c) {
  const auto at = [&](int vertex) { return vertices + 3 * static_cast<std::size_t>(vertex); };
  const float *p = at(a), *q = at(b), *r = at(c);
  const float x = q[0] - p[0], y = q[1] - p[1], z = q[2] - p[2];
  const float u = r[0] - p[0], v = r[1] - p[1], w = r[2] - p[2];
  return {y * w - z * v, z * u - x * w, x * v - y * u};
}

template <typename Number>
Number LengthOfNormal(const Number* normal) {
  return std::sqrt(normal[0] * normal[0] + normal[1] * normal[1] + normal[2] * normal[2]);
}

VisualPoint GivenNormalOf(const KvWFaceTess& face) {
  return {face.FaceNormal[0], face.FaceNormal[1], face.FaceNormal[2]};
}

// Nothing for a face that is curved: hosts that leave out normals leave out the shape, too, and a new face
// calls itself planar. A given normal may point to either side.
std::optional<VisualPoint> NormalOfPlanar(const KvWFaceTess& face, const float* vertices,
                                          bool trianglesTellSide) {
  constexpr double kLeastArea = 0.000005, kStraightness = 0.9999;
  double sum[3] = {}, lengths = 0;
  ForEachTriangle(face, [&](int a, int b, int c) {
    const VisualPoint normal = NormalOf(vertices, a, b, c);
    for (std::size_t axis = 0; axis < 3; ++axis) sum[axis] += normal[axis];
    lengths += LengthOfNormal(normal.data());
  });
  const VisualPoint given = GivenNormalOf(face);
  if (lengths < 2 * kLeastArea || !std::isfinite(lengths)) return given;
  const double length = LengthOfNormal(sum);
  if (length < kStraightness * lengths) return std::nullopt;

  const auto onSide = [&](double side) {
    side /= length;
    return VisualPoint{static_cast<float>(side * sum[0]), static_cast<float>(side * sum[1]),
                       static_cast<float>(side * sum[2])};
  };
  const auto fits = [&](const VisualPoint& made) {
    return DistanceBetween(given.data(), made.data()) <= std::sqrt(2 * (1 - kStraightness));
  };
  if (fits(onSide(1)) || (fits(onSide(-1)) && !trianglesTellSide)) return given;
  // One of another length tells the side all the same.
  const double along = given[0] * sum[0] + given[1] * sum[1] + given[2] * sum[2];
  return onSide(along < 0 && !trianglesTellSide ? -1 : 1);
}

// Adds the normal of a triangle to that of its corner, unless it takes all of it away: the other side of a
// sheet would leave nothing to light.
void AddNormal(const VisualPoint& normal, float* ofVertex) {
  constexpr float kLeastRest = 1e-6F;
  const float x = ofVertex[0] + normal[0], y = ofVertex[1] + normal[1], z = ofVertex[2] + normal[2];
  const float own = normal[0] * normal[0] + normal[1] * normal[1] + normal[2] * normal[2];
  if (x * x + y * y + z * z <= kLeastRest * own) return;
  ofVertex[0] = x, ofVertex[1] = y, ofVertex[2] = z;
}

}  // namespace

MeshNormals FindNormals(const KvWBodyTess& mesh, const SolidCells* solid) {
  const bool isOfSolid = solid != nullptr;
  // More normals than vertices are those of the corners of triangles.
  const int vertexCount = mesh.nVertices / 3, normalCount = mesh.nNormals / 3;
  const int givenCount = normalCount <= vertexCount ? normalCount : 0;
  MeshNormals normals{.given = HostItems<const float>(mesh.Normals, givenCount, 3)};
  const std::span<const KvWFaceTess> faces = HostItems<const KvWFaceTess>(mesh.FaceDetails, mesh.nFaces);
  const VisualPoint ofNewFace = GivenNormalOf(KvWFaceTess());
  const bool areNew =
      std::ranges::all_of(faces, [&](const KvWFaceTess& face) { return GivenNormalOf(face) == ofNewFace; });
  // Of a face of which the host says no more than that the part knows better than triangles that lie in one
  // plane. Of surfaces without an exact shape some are flat.
  const bool areNamed = AreNamed(faces);
  const auto isCurved = [&](std::size_t i) {
    const bool isNew = GivenNormalOf(faces[i]) == ofNewFace;
    const auto* cell = isOfSolid && isNew ? solid->FindFace(solid->IdOfFace(faces, i, areNamed)) : nullptr;
    if (cell == nullptr || cell->shape.kind <= ExactShape::kPlane) return false;
    // Hosts that take it for planar may leave zeros there.
    int corners = 0, lit = 0;
    ForEachTriangle(faces[i], [&](int a, int b, int c) {
      for (const int vertex : {a, b, c}) {
        ++corners;
        lit += vertex < givenCount && LengthOfNormal(mesh.Normals + 3 * std::size_t(vertex)) > 0;
      }
    });
    return corners > 0 && lit == corners;
  };
  normals.ofFaces.reserve(faces.size());
  for (std::size_t i = 0; i < faces.size(); ++i) {
    const bool isPlanar = faces[i].IsPlanar && !isCurved(i);
    normals.ofFaces.push_back(isPlanar ? NormalOfPlanar(faces[i], mesh.Vertices, areNew) : std::nullopt);
  }
  if (!isOfSolid && givenCount == vertexCount) return normals;

  const auto forEachCurved = [&](auto use) {
    for (std::size_t i = 0; i < faces.size(); ++i) {
      if (!normals.ofFaces[i]) ForEachTriangle(faces[i], use);
    }
  };
  int last = -1;
  forEachCurved([&](int a, int b, int c) { last = std::max({last, a, b, c}); });
  const std::size_t needed = 3 * static_cast<std::size_t>(last + 1), firstMade = normals.given.size();
  if (firstMade >= needed) {
    if (isOfSolid) normals.given = normals.given.first(needed);
    return normals;
  }

  normals.made = platform::ZeroedArray<float>(needed);
  float* const made = normals.made.data();
  forEachCurved([&](int a, int b, int c) {
    const VisualPoint normal = NormalOf(mesh.Vertices, a, b, c);
    for (const int vertex : {a, b, c}) AddNormal(normal, made + 3 * static_cast<std::size_t>(vertex));
  });
  for (std::size_t i = firstMade; i < needed; i += 3) {
    const float length = LengthOfNormal(&made[i]), scale = length > 0 ? 1 / length : 0;
    for (std::size_t axis = 0; axis < 3; ++axis) made[i + axis] *= scale;
  }
  std::ranges::copy(normals.given, made);
  return normals;
}

}  // namespace norvlumo
