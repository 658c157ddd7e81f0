// Clouds and meshes that stand alone, and bodies that gather what others pick from a set of points.
#include <algorithm>

#include "tests/memory/host_array.h"
#include "tests/memory/part/part_host.h"

namespace norvlumo::memory {
namespace {

// Made with new and not freed here; whoever takes the pointer takes the points along.
KvWCloudPoints* PointsForHost(Choices& choices, const SaidCloud& cloud) {
  auto* points = new KvWCloudPoints;
  points->count = static_cast<int>(cloud.points.size());
  std::vector<float> coordinates;
  for (const KvWVector& point : cloud.points) {
    // One flat list, x, y and z in turn, so two points give six floats.
    for (const double at : {point.x, point.y, point.z}) coordinates.push_back(static_cast<float>(at));
  }
  points->coordinates = CopyOf(coordinates);
  choices.Perhaps("box", 2, [&](Choices&) {
    const KvWBoundingBox box = cloud.Box();
    std::ranges::copy(box.min, points->min);
    std::ranges::copy(box.max, points->max);
  });
  return points;
}

KvWCloudBody ShowSome(Choices& choices, SaidCloud& cloud) {
  std::vector<int> shown;
  for (const KvWVector& point : cloud.points) {
    shown.push_back(choices.Number(0, 1));
    // The points that are switched on are also kept for the picture, in the order of the cloud.
    if (shown.back() == 1) cloud.shown.push_back(point);
  }
  KvWCloudBody body;
  body.points = PointsForHost(choices, cloud);
  body.activations = CopyOf(std::vector<unsigned char>(shown.begin(), shown.end()));
  // A cloud that stands alone is expected to read as one member, which names every point, hidden
  // ones too, and has the box of them all.
  cloud.members = {TextOfCloudEntries("points", cloud.Numbers(), shown, cloud.Box())};
  return body;
}

KvWCloudPolygon MeshOf(Choices& choices, SaidCloud& cloud) {
  KvWCloudPolygon mesh;
  mesh.points = PointsForHost(choices, cloud);
  mesh.triangleCount = static_cast<int>(cloud.corners.size()) / 3;
  // The corners already count from 1 and go to the host unchanged, into the text as well.
  mesh.triangleIndexes = CopyOf(cloud.corners);
  cloud.members = {TextOfCloudMesh(cloud.Numbers(), cloud.corners)};
  return mesh;
}

}  // namespace

void PartHost::DrawCloud(Feature& feature, Choices& choices) {
  static constexpr const char* kKinds[] = {"cloud", "mesh", "cloud-body"};
  // The last kind is left out below release 19, where the highest index is 1.
  feature.kind = kKinds[choices.Number(0, release_ < 19 ? 1 : 2)];
  feature.body = BodyFor(feature.kind, feature.body);
  if (feature.body == 0) return;
  SaidCloud& cloud = feature.cloud = AnyNet(choices, PlaceFor(feature, choices));
  // Works on a copy, so it does not depend on where the feature is kept. The copy is made before
  // members and shown points are filled in, but the distance needs only the points.
  feature.shape.distance = [points = cloud](const KvWVector& point) { return points.DistanceOf(point); };
  const testing::ShapeHost host(interface_, feature.body);
  const auto keep = [&](const auto& handle, int result) {
    feature.shape.result = story_.Call(
        Text("draw ", feature.Label(), " of ", cloud.points.size(), " points in body ", feature.body),
        result);
    feature.shape.attributes = Attributes(handle);
  };
  if (feature.kind == "cloud") {
    const std::shared_ptr handle = host.New<CKvWCloudOfPoint>();
    KvWCloudBody body = ShowSome(choices, cloud);
    // With every point hidden there is nothing to show, so the feature leaves the picture.
    feature.isInPicture &= !cloud.shown.empty();
    return keep(handle, handle->CreateEntity(&body, NameOf(feature)));
  }

  // The others show what their host gives: here a face for each square, with numbers or without.
  const auto show = [&](auto& handle) {
    if (!feature.isInPicture) return;
    testing::Polyhedron squares{cloud.points, {}};
    std::vector<int> numbers;
    // A start of 0 means no numbers, and each face then gets -1. A start of 7 numbers the faces 7,
    // 8, 9 and so on.
    int number = choices.Once(2) ? choices.Number(1, 99) : 0;
    for (std::size_t i = 0; i < cloud.corners.size(); i += 6) {
      std::vector<int>& square = squares.faces.emplace_back();
      // Joins two triangles to one outline. From the corners 1, 2, 4, 4, 2, 5 it takes 1, 2, 5, 4,
      // which goes round the square, and lowers each by one for the positions 0, 1, 4, 3.
      for (const std::size_t at : {0U, 1U, 5U, 2U}) square.push_back(cloud.corners[i + at] - 1);
      numbers.push_back(number == 0 ? -1 : number++);
    }
    feature.faces.resize(squares.faces.size());
    GivePicture(handle, feature, squares, numbers, choices);
  };
  if (feature.kind == "mesh") {
    const std::shared_ptr mesh = host.New<CKvWCloudMesh>();
    KvWCloudPolygon polygon = MeshOf(choices, cloud);
    keep(mesh, mesh->CreateEntity(&polygon, NameOf(feature)));
    return show(*mesh);
  }
  const auto count = static_cast<int>(cloud.points.size());
  // The order is fixed by the ids: the members need that of the set, and the body needs that of
  // the set and those of its members.
  const int set =
      story_.Call("points of " + feature.Label(),
                  host.New<CKvWCloudPointSet>()->CreateEntity(count, cloud.points.data(), choices.Once(2)));
  const std::vector<int> members =
      MakeCloudMembers(story_, choices, *host.New<CKvWCloudGeomEntity>(), set, cloud);
  // Without members no body is made, and the shape keeps neither a result nor attributes from
  // here.
  if (members.empty()) return;
  const std::shared_ptr body = host.New<CKvWCloudGeomBody>();
  keep(body, body->CreateEntity(set, static_cast<int>(members.size()), members.data(), cloud.Box(),
                                NameOf(feature)));
  show(*body);
}

}  // namespace norvlumo::memory
