// A host that builds polyhedra, in either mode. It uses the exported interface only.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <tuple>
#include <type_traits>
#include <vector>

#include "norvlumo/norvlumo.h"

namespace norvlumo::testing {

// Plane faces by their corners, counter-clockwise from outside.
struct Polyhedron {
  std::vector<KvWVector> points;
  std::vector<std::vector<int>> faces;
  // Keys and values are positions in faces. The outer face has to come first, because Boundaries
  // looks up its plane when it reaches the hole.
  std::map<std::size_t, std::size_t> holes =
      {};                             // among them, clockwise, each with the face before that has it
  std::set<std::size_t> turned = {};  // the normals of their planes point into the matter
};

inline Polyhedron Box(double x = 0, double size = 10) {
  Polyhedron box{{}, {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {1, 3, 7, 5}, {3, 2, 6, 7}, {2, 0, 4, 6}}};
  // The bits of the number are the steps along x, y and z: corner 5 is 101 in binary and lies at
  // (x + size, 0, size).
  for (int i = 0; i < 8; ++i)
    box.points.push_back({x + size * (i & 1), size * (i >> 1 & 1), size * (i >> 2)});
  return box;
}

// The smallest mesh of a cloud.
inline KvWCloudPolygon Triangle() {
  KvWCloudPolygon mesh;
  mesh.points = new KvWCloudPoints;
  mesh.points->count = 3;
  mesh.points->coordinates = new float[9]{0, 0, 0, 1, 0, 0, 0, 1, 0};
  mesh.triangleCount = 1;
  // Corners are counted from 1 here, unlike those of a Polyhedron.
  mesh.triangleIndexes = new int[3]{1, 2, 3};
  return mesh;
}

// A closed ring of rows times columns quadrangles.
inline Polyhedron Ring(int rows, int columns) {
  Polyhedron ring;
  // Wraps round in both directions, so the last row and column join the first: with 4 rows of 3,
  // at(4, 1) is 1. Both numbers have to be 3 or more, or faces would meet in the same pair of
  // corners twice.
  const auto at = [&](int row, int column) { return row % rows * columns + column % columns; };
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const double u = 6.283185307179586 * row / rows, v = 6.283185307179586 * column / columns;
      const double radius = 3000 + 1000 * std::cos(v);
      // Two sides of a quadrangle are parallel chords, so its four corners do lie in the plane
      // that Boundaries takes from three of them.
      ring.points.push_back({radius * std::cos(u), radius * std::sin(u), 1000 * std::sin(v)});
      ring.faces.push_back(
          {at(row, column), at(row + 1, column), at(row + 1, column + 1), at(row, column + 1)});
    }
  }
  return ring;
}

// What a host does to each face and edge curve when it has made it, and how it makes its edges.
struct CellHooks {
  std::function<void(CKvWFace&, int position)> onFace = {};
  std::function<void(CKvWEdgeCurve&, int from, int to)> onEdge = {};
  // The line on the first or on the second face runs from the end of the edge to its start.
  std::array<bool, 2> falls = {};
  // Changes the limits on both.
  std::function<void(int from, int to, KvWLimit&, KvWLimit&)> onLimits = {};
};

class ShapeHost {
public:
  // Solid uses the first whatever body the host was given; the second is the default for the rest.
  static constexpr int kPartBody = 1, kSet = 2;

  // Without a part it works in session mode. Else the body takes all but solids.
  explicit ShapeHost(CKvWCATPart* part = nullptr, int body = kSet) : part_(part), body_(body) {}

  template <typename Handle>
  std::unique_ptr<Handle> New() const {
    return New<Handle>(body_);
  }
  template <typename Handle>
  std::unique_ptr<Handle> New(int body) const {
    if (part_ == nullptr) return std::make_unique<Handle>();
    CKvWEntity* handle = nullptr;
    // In a part the handle is asked for by the number of its class. A refusal throws, so a test
    // stops there and not at a null handle later.
    if (part_->CreateKvWEntity(KindOf<Handle>(Kinds()), handle, body) != 0)
      throw std::runtime_error("no handle");
    // The unique_ptr takes over the handle. If the number led to another class, the cast to a
    // reference throws.
    return std::unique_ptr<Handle>(&dynamic_cast<Handle&>(*handle));
  }

  int Plane(const KvWPlane& plane = {{}, {1, 0, 0}, {0, 1, 0}}) const {
    return New<CKvWPlanarSurface>()->CreateEntity(plane.origin, plane.uVector, plane.vVector, false, nullptr);
  }
  // Its parameter runs from 0 to 1.
  int Line(int surface, const KvWLimit& from, const KvWLimit& to) const {
    // The direction is the whole way between the ends, which is why the parameter ends at 1: from
    // (2, 1) to (5, 1) it is (3, 0).
    return New<CKvWEdgeLine>()->CreateEntity(surface, from, {to.first - from.first, to.second - from.second},
                                             {0, 1}, 1);
  }
  // With its two points.
  int EdgeCurve(const std::vector<int>& pcurves, const KvWLimit& first = {0, 1},
                const KvWLimit& second = {0, 1},
                const std::function<void(CKvWEdgeCurve&)>& onEdge = {}) const {
    const auto handle = New<CKvWEdgeCurve>();
    const int curve = handle->CreateEntity(Count(pcurves), pcurves.data(), first, second, 0, 0);
    // The hook runs while the handle still stands for the new curve and before its two end points
    // are made.
    if (onEdge) onEdge(*handle);
    for (const int end : {0, 1}) New<CKvWPOEC>()->CreateEntity(curve, KvWParamType(end));
    return curve;
  }
  // Pcurves that the loop runs against are negative.
  int Loop(std::vector<int> pcurves, bool isOuter = true) const {
    // A std::vector<bool> has no plain array to pass on, hence this one. The signs become flags:
    // {5, -7} is passed as 5 and 7 with true and false.
    const auto forward = std::make_unique<bool[]>(pcurves.size());
    for (std::size_t i = 0; i < pcurves.size(); ++i) {
      forward[i] = pcurves[i] > 0;
      pcurves[i] = std::abs(pcurves[i]);
    }
    return New<CKvWLoop>()->CreateEntity(Count(pcurves), pcurves.data(), isOuter, forward.get());
  }
  int Face(const std::vector<int>& loops, bool facesOutwards = true) const {
    return New<CKvWFace>()->CreateEntity(Count(loops), loops.data(), facesOutwards);
  }

  // The loops as Loop takes them. A third face at an edge borrows the pcurve of the first.
  std::vector<std::vector<int>> Boundaries(const Polyhedron& shape, const CellHooks& hooks = {}) const {
    // Collects the pcurves of an edge under its two corners, the lower number first, so that both
    // faces find the same entry.
    std::map<std::pair<int, int>, std::vector<int>> edges;
    std::vector<std::vector<int>> loops;
    std::vector<std::pair<KvWPlane, int>> planes;
    for (const std::vector<int>& corners : shape.faces) {
      // The size of loops is the position of the face at hand, as its own loop is added further
      // down. A hole takes over the surface itself, not an equal one, so both loops can bound one
      // face.
      if (const auto hole = shape.holes.find(loops.size()); hole != shape.holes.end()) {
        planes.push_back(planes[hole->second]);
      } else {
        // The first three corners must not lie on one line, or the plane has no second axis.
        KvWPlane own = PlaneOf(shape.points[corners[0]], shape.points[corners[1]], shape.points[corners[2]]);
        // Exchanged axes turn the normal round, while the corners keep their order.
        if (shape.turned.contains(loops.size())) std::swap(own.uVector, own.vVector);
        planes.emplace_back(own, Plane(own));
      }
      const auto& [plane, surface] = planes.back();
      std::vector<int>& loop = loops.emplace_back();
      for (std::size_t i = 0; i < corners.size(); ++i) {
        // An edge runs from its lower corner to its higher one, whichever way a face passes it.
        const auto [from, to] = std::minmax(corners[i], corners[(i + 1) % corners.size()]);
        std::vector<int>& pcurves = edges[{from, to}];
        const bool isThird = pcurves.size() == 2;
        const auto ends = std::array{In(plane, shape.points[from]), In(plane, shape.points[to])};
        if (!isThird) {
          // The size is still 0 for the first face at the edge and 1 for the second, and so picks
          // the side.
          const bool falls = hooks.falls[pcurves.size()];
          pcurves.push_back(Line(surface, ends[falls], ends[!falls]));
        }
        // The sign compares the loop with the edge, not with the line: a face that goes from
        // corner 3 to corner 1 gets a minus, even if its line falls.
        loop.push_back((isThird ? pcurves.front() : pcurves.back()) * (from == corners[i] ? 1 : -1));
      }
    }
    // Edge curves wait until the faces are through, since they need the pcurves of both sides.
    for (const auto& edge : edges) {
      const auto [from, to] = edge.first;
      std::array<KvWLimit, 2> limits{{{0, 1}, {0, 1}}};
      for (const std::size_t side : {0U, 1U}) {
        // A line that falls has its parameter 1 at the start of the edge, so its limits are
        // exchanged to match.
        if (hooks.falls[side]) limits[side] = {1, 0};
      }
      if (hooks.onLimits) hooks.onLimits(from, to, limits[0], limits[1]);
      EdgeCurve(edge.second, limits[0], limits[1], [&, start = from, end = to](CKvWEdgeCurve& curve) {
        if (hooks.onEdge) hooks.onEdge(curve, start, end);
      });
    }
    return loops;
  }

  // Turns each loop into a face of its own. For a shape with holes, call Boundaries and join the
  // loops with Loop and Face instead.
  std::vector<int> Faces(const std::vector<std::vector<int>>& loops, const CellHooks& hooks = {}) const {
    std::vector<int> faces;
    for (const std::vector<int>& pcurves : loops) {
      const int loop = Loop(pcurves);
      const auto face = New<CKvWFace>();
      faces.push_back(face->CreateEntity(1, &loop, true));
      if (hooks.onFace) hooks.onFace(*face, Count(faces) - 1);
    }
    return faces;
  }
  std::vector<int> Faces(const Polyhedron& shape, const CellHooks& hooks = {}) const {
    // Boundaries comes first, so the edge curves exist before a loop refers to their pcurves.
    return Faces(Boundaries(shape, hooks), hooks);
  }

  int Shell(const std::vector<int>& faces, bool isSolid = true, bool isCavity = false) const {
    const auto inwards = std::make_unique<bool[]>(faces.size());  // all false
    return New<CKvWShell>()->CreateEntity(Count(faces), faces.data(), inwards.get(), isSolid, isCavity);
  }
  int Lump(const std::vector<int>& shells) const {
    return New<CKvWLump>()->CreateEntity(New<CKvWVolume>()->CreateEntity(Count(shells), shells.data()));
  }
  int Solid(int shell, const char* name = nullptr, bool isVolume = false) const {
    const int lump = Lump({shell});
    return New<CKvWSolidBody>(kPartBody)->CreateEntity(1, &lump, nullptr, name, isVolume);
  }
  int Sheet(int shell, const char* name = nullptr) const {
    return New<CKvWSheetBody>()->CreateEntity(1, &shell, nullptr, name);
  }

private:
  // By their numbers. Of those for solids the second serves any body.
  using Kinds =
      std::tuple<CKvWPoint3D*, CKvWLine3D*, CKvWCircle3D*, CKvWEllipse3D*, CKvWBSpline3D*,
                 CKvWCompositeCurve*, CKvWPlanarSurface*, CKvWCylindricalSurface*, CKvWConicalSurface*,
                 CKvWSphericalSurface*, CKvWToroidalSurface*, CKvWBSplineSurface*, CKvWEdgeLine*,
                 CKvWEdgeArc*, CKvWEdgeSpline*, CKvWEdgeNURBS*, CKvWEdgeCurve*, CKvWPOEC*, CKvWLoop*,
                 CKvWFace*, CKvWShell*, CKvWVolume*, CKvWLump*, CKvWSheetBody*, void*, CKvWAxisSystem*,
                 CKvWCloudOfPoint*, CKvWCloudMesh*, CKvWSolidBody*, CKvWCloudPointSet*, CKvWCloudGeomEntity*,
                 CKvWCloudGeomBody*>;
  // The place of the class in the list, from 0, is its number: CKvWSolidBody has 28. The void*
  // holds a place that no handle asks for, so the classes after it keep theirs, and the order must
  // not change.
  template <typename Handle, typename... All>
  static int KindOf(std::tuple<All...>) {
    constexpr bool kIsIt[] = {std::is_same_v<Handle*, All>...};
    return static_cast<int>(std::ranges::find(kIsIt, true) - kIsIt);
  }

  static int Count(const std::vector<int>& ids) { return static_cast<int>(ids.size()); }
  static double Along(const KvWVector& a, const KvWVector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static KvWVector Less(const KvWVector& a, const KvWVector& b, double factor = 1) {
    return {a.x - factor * b.x, a.y - factor * b.y, a.z - factor * b.z};
  }
  // Subtracts a negative multiple from zero, which divides by the length: (0, 3, 4) becomes (0,
  // 0.6, 0.8). A vector of length 0 has no result.
  static KvWVector Unit(const KvWVector& a) { return Less({}, a, -1 / std::sqrt(Along(a, a))); }
  static KvWPlane PlaneOf(const KvWVector& a, const KvWVector& b, const KvWVector& c) {
    const KvWVector u = Unit(Less(b, a));
    // The second axis is what remains of c - a without its part along u. For a at the origin, b =
    // (2, 0, 0) and c = (3, 4, 0), that is (0, 4, 0), so v is (0, 1, 0). The normal u ^ v points
    // to where the corners run counter-clockwise.
    return {a, u, Unit(Less(Less(c, a), u, Along(Less(c, a), u)))};
  }
  static KvWLimit In(const KvWPlane& plane, const KvWVector& point) {
    // These are coordinates because the axes have length 1 and a right angle between them. A
    // distance of the point from the plane is dropped.
    return {Along(Less(point, plane.origin), plane.uVector), Along(Less(point, plane.origin), plane.vVector)};
  }

  // Null in session mode. The host does not own the part, which has to outlive it.
  CKvWCATPart* part_;
  int body_;
};

}  // namespace norvlumo::testing
