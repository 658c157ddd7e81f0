#include "norvlumo/entities/surfaces/surface_mesh.h"

#include <algorithm>
#include <cmath>

#include "norvlumo/entities/bodies/body_visual.h"
#include "norvlumo/session/bounds.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr int kMeshSteps = 18;

double StepOf(const KvWLimit& range, int step) {
  return range.first + step * (range.second - range.first) / (kMeshSteps - 1);
}

// Beyond the axis the sweep runs the other way round, and the normal with it.
void TurnBeyondAxis(std::vector<ProfilePoint>& profile) {
  if (profile[(profile.size() - 1) / 2].radius + profile[profile.size() / 2].radius >= 0) return;
  for (ProfilePoint& point : profile)
    point = {point.radius, point.height, -point.normalRadius, -point.normalHeight};
}

std::vector<ProfilePoint> LineProfile(double radius, double slant, const KvWLimit& lengths) {
  std::vector<ProfilePoint> profile;
  for (const double length : {lengths.first, lengths.second})
    profile.push_back(
        {radius + length * std::sin(slant), length * std::cos(slant), std::cos(slant), -std::sin(slant)});
  TurnBeyondAxis(profile);
  return profile;
}

std::vector<ProfilePoint> ArcProfile(double distance, double radius, const KvWLimit& angles) {
  std::vector<ProfilePoint> profile;
  for (int step = 0; step < kMeshSteps; ++step) {
    const double cosine = std::cos(StepOf(angles, step)), sine = std::sin(StepOf(angles, step));
    profile.push_back({distance + radius * cosine, radius * sine, cosine, sine});
  }
  TurnBeyondAxis(profile);
  return profile;
}

KvWVector UnitOrZero(const KvWVector& vector) { return IsZero(vector) ? vector : DirectionOf(vector); }

class SurfaceGrid {
public:
  explicit SurfaceGrid(const RevolvedFace& shape) : rows_(static_cast<int>(shape.profile.size())) {
    const KvWVector x = UnitOrZero(shape.frame.x), y = UnitOrZero(shape.frame.y),
                    z = UnitOrZero(shape.frame.z);
    const double handedness = Dot(Cross(x, y), z) < 0 ? -1 : 1;
    for (int step = 0; step < kMeshSteps; ++step) {
      const double angle = StepOf(shape.sweep, step);
      const KvWVector outward = Sum(Scaled(x, std::cos(angle)), Scaled(y, std::sin(angle)));
      const auto inSpace = [&](double radius, double height) {
        return Sum(Scaled(outward, radius), Scaled(z, height));
      };
      for (const ProfilePoint& at : shape.profile) {
        points.push_back(ToFloats(Sum(shape.frame.origin, inSpace(at.radius, at.height))));
        normals.push_back(
            ToFloats(UnitOrZero(Scaled(inSpace(at.normalRadius, at.normalHeight), handedness))));
      }
    }
    AddStrips(RunsBackwards(shape.profile));
  }

  // The sides in the order of RevolvedFace.
  std::vector<int> Side(std::size_t side) const {
    std::vector<int> indices;
    for (int i = 0; i < (side < 2 ? kMeshSteps : rows_); ++i)
      indices.push_back(side < 2 ? At(i, side == 0 ? 0 : rows_ - 1) : At(side == 2 ? 0 : kMeshSteps - 1, i));
    return indices;
  }

  std::vector<VisualPoint> points, normals;
  std::vector<int> stripSizes, stripIndices;

private:
  // Against the parameter of the surface.
  static bool RunsBackwards(const std::vector<ProfilePoint>& profile) {
    const ProfilePoint &a = profile[(profile.size() - 1) / 2], &b = profile[profile.size() / 2];
    const double along = (b.height - a.height) * (a.normalRadius + b.normalRadius) -
                         (b.radius - a.radius) * (a.normalHeight + b.normalHeight);
    return along * (a.radius + b.radius) < 0;
  }

  int At(int step, int row) const { return step * rows_ + row; }

  // Counter-clockwise around the normals. Two rows make one strip around, more make one for each step.
  void AddStrips(bool isBackwards) {
    const bool isBand = rows_ == 2;
    const int turn = isBackwards ? 1 : 0;
    stripSizes.assign(isBand ? 1 : kMeshSteps - 1, 2 * kMeshSteps);
    for (int strip = 0; strip < std::ssize(stripSizes); ++strip) {
      for (int i = 0; i < kMeshSteps; ++i) {
        for (const int side : {turn, 1 - turn})
          stripIndices.push_back(isBand ? At(i, 1 - side) : At(strip + side, i));
      }
    }
  }

  int rows_;
};

std::vector<float> Flattened(const std::vector<VisualPoint>& points) {
  std::vector<float> coordinates;
  for (const VisualPoint& point : points) coordinates.insert(coordinates.end(), point.begin(), point.end());
  return coordinates;
}

}  // namespace

RevolvedFace RevolvedFaceOf(const CylinderShape& cylinder) {
  const auto& [origin, u, v] = cylinder.plane;
  return {{origin, u, v, Cross(u, v)},
          cylinder.sweep,
          LineProfile(cylinder.radius, 0, cylinder.lengths),
          {2, 0, 1, 3}};
}

// Its profile runs from the end to the start. At the apex there is no side; its edge goes by the name of the
// next.
RevolvedFace RevolvedFaceOf(const ConeShape& cone, bool startsAtApex) {
  RevolvedFace face{
      cone.frame,
      cone.sweep,
      LineProfile(cone.radius, cone.slantAngle, {cone.lengths.second, startsAtApex ? 0 : cone.lengths.first}),
      {2, 0, 3, 1}};
  if (startsAtApex) face.sides = {1, 0, 2, 0};
  return face;
}

RevolvedFace RevolvedFaceOf(const SphereShape& sphere) {
  return {sphere.frame, sphere.sweep, ArcProfile(0, sphere.radius, sphere.latitudes), {0, 2, 3, 1}};
}

RevolvedFace RevolvedFaceOf(const TorusShape& torus) {
  return {
      torus.frame, torus.sweep, ArcProfile(torus.radius, torus.tubeRadius, torus.tubeAngles), {0, 1, 2, 3}};
}

void BuildVisualTessellation(const RevolvedFace& shape, FeatureEntity& sheet, int faceNumber,
                             std::span<const int> edgeCurves) {
  constexpr float kMarginOfCurvedProfiles = 10;
  SurfaceGrid grid(shape);
  const PointBounds bounds = PointBounds().Add(grid.points);
  KvWBoundingSphere sphere = bounds.Sphere();
  sphere.radius *= 2;  // meant: the whole diagonal

  KvWFaceTess face{.FaceBoundingSphereData = sphere,
                   .IsPlanar = false,
                   .nStrips = static_cast<int>(grid.stripSizes.size()),
                   .nStripIndices = grid.stripSizes.data(),
                   .StripIndices = grid.stripIndices.data(),
                   .FaceID = faceNumber};
  std::ranges::copy(bounds.HalfSize(), face.BoxDimension);
  std::ranges::copy(sphere.center, face.BoxCenter);

  const bool isBand = shape.profile.size() == 2;
  const std::array<std::size_t, 4> order =
      isBand ? std::array<std::size_t, 4>{2, 0, 1, 3} : std::array<std::size_t, 4>{0, 1, 2, 3};
  std::vector<float> edgePoints[4];
  KvWEdgeTess edges[4];
  for (std::size_t i = 0; i < order.size(); ++i) {
    for (const int index : grid.Side(order[i])) {
      const VisualPoint& point = grid.points[static_cast<std::size_t>(index)];
      edgePoints[i].insert(edgePoints[i].end(), point.begin(), point.end());
    }
    edges[i] = {.nPoints = static_cast<int>(edgePoints[i].size() / 3),
                .Coord = edgePoints[i].data(),
                .edgeIdentifier = edgeCurves[shape.sides[order[i]]]};
  }

  std::vector<float> vertices = Flattened(grid.points), normals = Flattened(grid.normals);
  KvWBodyTess mesh;
  mesh.nVertices = mesh.nNormals = static_cast<int>(vertices.size());
  mesh.Vertices = vertices.data();
  mesh.Normals = normals.data();
  mesh.nFaces = 1;
  mesh.FaceDetails = &face;
  mesh.nEdges = static_cast<int>(order.size());
  mesh.EdgeData = edges;
  mesh.BodyBoundingSphereData = sphere;
  if (!isBand) mesh.BodyBoundingSphereData.radius += kMarginOfCurvedProfiles;
  SetBodyVisualData(*sheet.Document(), &sheet, TessellatedKind::kSheet, &mesh);
}

}  // namespace norvlumo
