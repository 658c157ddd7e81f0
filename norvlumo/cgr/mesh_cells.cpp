#include "norvlumo/cgr/mesh_cells.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <numeric>
#include <optional>
#include <set>
#include <utility>

#include "norvlumo/cgr/numbered_places.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {
namespace {

constexpr int kNone = -1;

// What the host calls a cell, unless the part knows better; 0 for none.
std::uint32_t IdOfCell(const std::map<int, int>& ids, int ofHost) {
  const auto found = ids.find(ofHost);
  return static_cast<std::uint32_t>(found != ids.end() ? found->second : std::max(ofHost, 0));
}

// Vertices at one place are one point, whatever face they belong to.
class WeldedPoints {
public:
  explicit WeldedPoints(std::span<const float> vertices) : vertices_(vertices) {
    std::size_t slots = 16;
    while (slots < vertices.size()) slots *= 2;  // two thirds or more stay free
    slots_.assign(slots, kNone);
    ofVertex_.reserve(vertices.size() / 3);
    for (std::size_t i = 0; i < vertices.size() / 3; ++i) {
      const float* place = &vertices[3 * i];
      const auto number = static_cast<int>(i);
      // One without a place is a point of its own.
      if (std::any_of(place, place + 3, [](float coordinate) { return std::isnan(coordinate); })) {
        ofVertex_.push_back(number);
        continue;
      }
      int& slot = SlotOf(place);
      if (slot == kNone) slot = number;
      ofVertex_.push_back(slot);
    }
  }

  // The first vertex at its place.
  int Of(int vertex) const { return ofVertex_[static_cast<std::size_t>(vertex)]; }
  // Nothing where no vertex lies.
  int At(const float* place) { return SlotOf(place); }

private:
  // A zero has two signs.
  static std::uint64_t BitsOf(float value) {
    value += 0.0F;
    std::uint32_t bits;
    std::memcpy(&bits, &value, sizeof bits);
    return bits;
  }

  int& SlotOf(const float* place) {
    std::uint64_t hash = 0;
    for (int axis = 0; axis < 3; ++axis) {
      hash = (hash ^ BitsOf(place[axis])) * 0x9E3779B97F4A7C15U;
      hash ^= hash >> 32;
    }
    for (std::size_t i = hash;; ++i) {
      int& slot = slots_[i & (slots_.size() - 1)];
      if (slot == kNone || std::equal(place, place + 3, &vertices_[3 * static_cast<std::size_t>(slot)]))
        return slot;
    }
  }

  std::span<const float> vertices_;
  std::vector<int> slots_;
  std::vector<int> ofVertex_;
};

// Which faces use a point, each with a vertex of its own there.
class FacesAtPoints {
public:
  struct Use {
    int point;
    std::uint32_t face;  // its place
    int vertex;
  };

  FacesAtPoints(const std::vector<MeshFace>& faces, std::size_t vertexCount, const WeldedPoints& points) {
    std::vector<std::uint32_t> lastFace(vertexCount, UINT32_MAX);
    for (std::uint32_t place = 0; place < faces.size(); ++place) {
      ForEachTriangle(*faces[place].given, [&](int a, int b, int c) {
        for (const int vertex : {a, b, c}) {
          if (std::exchange(lastFace[static_cast<std::size_t>(vertex)], place) != place)
            uses_.push_back({points.Of(vertex), place, vertex});
        }
      });
    }
    const auto key = [](const Use& use) { return std::pair(use.point, use.face); };
    std::ranges::sort(uses_, {}, key);
    const auto same = [&](const Use& a, const Use& b) { return key(a) == key(b); };
    uses_.erase(std::unique(uses_.begin(), uses_.end(), same), uses_.end());
  }

  std::span<const Use> At(int point) const {
    return {std::ranges::lower_bound(uses_, point, {}, &Use::point),
            std::ranges::upper_bound(uses_, point, {}, &Use::point)};
  }
  // The vertex of a face at a point; nothing where the face doesn't reach it.
  int VertexOf(std::uint32_t face, int point) const {
    const auto uses = At(point);
    const auto use = std::ranges::lower_bound(uses, face, {}, &Use::face);
    return use != uses.end() && use->face == face ? use->vertex : kNone;
  }

private:
  std::vector<Use> uses_;  // by point and face
};

class CellFinder {
public:
  CellFinder(const KvWBodyTess& mesh, const MeshNormals& normals, const SolidCells* solid)
      : mesh_(mesh),
        normals_(normals),
        solid_(solid),
        vertices_(HostItems(mesh.Vertices, mesh.nVertices / 3, 3)) {}

  MeshCells Find() {
    TakeFaces();
    const std::span<const KvWEdgeTess> given = HostItems<const KvWEdgeTess>(mesh_.EdgeData, mesh_.nEdges);
    if (!given.empty() || HasFacesOfSolid()) {
      points_.emplace(vertices_);
      faces_.emplace(cells_.faces, vertices_.size() / 3, *points_);
      TakeEdges(given);
      if (HasFacesOfSolid()) AddMissingEdges();
    }
    return std::move(cells_);
  }

private:
  static constexpr float kFar = std::numeric_limits<float>::infinity();

  using Points = std::vector<int>;
  using Sides = std::vector<std::pair<int, int>>;
  struct Border {
    Sides sides = {};  // of the triangles that no other one has, by their starts
    NumberedPlaces starts = {};
    std::set<int> corners = {};  // the starts where edges end
  };

  bool HasFacesOfSolid() const { return solid_ != nullptr && cells_.faces.size() == solid_->faces.size(); }

  // ---- Faces ----

  void TakeFaces() {
    const std::span<const KvWFaceTess> given = HostItems<const KvWFaceTess>(mesh_.FaceDetails, mesh_.nFaces);
    cells_.faces.reserve(given.size());
    for (std::size_t i = 0; i < given.size(); ++i) {
      cells_.faces.push_back(
          {&given[i], normals_.ofFaces[i], static_cast<std::uint32_t>(std::max(given[i].FaceID, 0))});
    }
    if (solid_ == nullptr) return;

    const bool areNamed = AreNamed(given);
    for (std::size_t i = 0; i < given.size(); ++i) {
      MeshFace& face = cells_.faces[i];
      face.id = solid_->IdOfFace(given, i, areNamed);
      face.cell = solid_->FindFace(face.id);
    }
    std::ranges::stable_sort(cells_.faces, {}, &MeshFace::id);
  }

  // ---- Edges ----

  void TakeEdges(std::span<const KvWEdgeTess> given) {
    for (const KvWEdgeTess& edge : given) {
      if (solid_ != nullptr && solid_->IsLeftOut(edge.edgeIdentifier)) continue;
      MeshEdge taken{.cell = {.id = static_cast<std::uint32_t>(std::max(edge.edgeIdentifier, 0))},
                     .given = &edge};
      if (solid_ != nullptr) taken.cell.id = solid_->IdOfEdge(edge.edgeIdentifier);
      const Points points = PointsOf(edge);
      if (std::ranges::count(points, kNone) == 0 && !points.empty()) LayBetweenFaces(taken, points);
      if (solid_ != nullptr) TakeCell(taken, given.size());
      cells_.edges.push_back(std::move(taken));
    }
  }

  Points PointsOf(const KvWEdgeTess& edge) {
    Points points;
    for (int i = 0; i < edge.nPoints; ++i)
      points.push_back(edge.IsIndicesType ? points_->Of(edge.PointIndices[i])
                                          : points_->At(edge.Coord + 3 * static_cast<std::size_t>(i)));
    return points;
  }

  // The first two faces that reach all its points. A face that only touches them has no side there.
  void LayBetweenFaces(MeshEdge& edge, const Points& points) {
    std::vector<std::uint32_t> faces;
    for (const FacesAtPoints::Use& use : faces_->At(points.front())) {
      if (std::ranges::all_of(points, [&](int point) { return faces_->VertexOf(use.face, point) != kNone; }))
        faces.push_back(use.face);
    }
    if (faces.size() > 2 && points.size() > 1) {
      std::erase_if(faces, [&](std::uint32_t face) { return !HasSide(face, points[0], points[1]); });
    }
    if (!faces.empty()) Lay(edge, points, faces.front(), faces.size() > 1 ? faces[1] : faces.front());
  }

  bool HasSide(std::uint32_t face, int from, int to) const {
    bool isThere = false;
    ForEachTriangle(*cells_.faces[face].given, [&](int a, int b, int c) {
      const int corners[] = {points_->Of(a), points_->Of(b), points_->Of(c)};
      isThere |= std::ranges::count(corners, from) > 0 && std::ranges::count(corners, to) > 0;
    });
    return isThere;
  }

  // Between two faces; twice the same is its border.
  void Lay(MeshEdge& edge, const Points& points, std::uint32_t first, std::uint32_t second) {
    edge.given = nullptr;
    edge.vertices.clear();
    for (const int point : points) edge.vertices.push_back(faces_->VertexOf(first, point));
    edge.cell.faces = {first, second};
    const auto isSmoothAt = [&](int point) { return IsSmooth(point, {first, second}); };
    edge.cell.kind = first == second                           ? EdgeKind::kBorder
                     : std::ranges::all_of(points, isSmoothAt) ? EdgeKind::kSmooth
                                                               : EdgeKind::kSharp;
    if (points.size() == 2) edge.cell.shape = {ExactShape::kLine, {}};
  }

  bool IsSmooth(int point, const std::array<std::uint32_t, 2>& faces) const {
    constexpr float kLeastCosine = 0.99996F;  // half a degree
    const float *a = NormalAt(faces[0], point), *b = NormalAt(faces[1], point);
    return a != nullptr && b != nullptr && std::abs(a[0] * b[0] + a[1] * b[1] + a[2] * b[2]) >= kLeastCosine;
  }

  const float* NormalAt(std::uint32_t face, int point) const {
    if (const auto& ofFace = cells_.faces[face].normal) return ofFace->data();
    const int vertex = faces_->VertexOf(face, point);
    return vertex == kNone ? nullptr : &normals_.OfVertices()[3 * static_cast<std::size_t>(vertex)];
  }

  // ---- Edges of the solid ----

  // That of its id; else the nearest between the same faces.
  void TakeCell(MeshEdge& edge, std::size_t givenCount) {
    const std::vector<SolidCells::Edge>& all = solid_->edges;
    isShown_.resize(all.size());
    const auto named = std::ranges::lower_bound(all, edge.cell.id, {}, &SolidCells::Edge::id);
    auto found = static_cast<std::size_t>(named - all.begin());
    if (found == all.size() || named->id != edge.cell.id) found = NearestCell(edge);
    if (found == all.size() && edge.cell.id == 0 && givenCount == all.size()) found = cells_.edges.size();
    if (found >= all.size()) return;
    isShown_[found] = true;
    edge.cell.id = all[found].id;
    TakeForm(edge, all[found]);
    if (edge.given != nullptr && HasFacesOfSolid()) Trace(edge, all[found]);
  }

  // Normals that are made from triangles let smooth edges look sharp.
  static void TakeForm(MeshEdge& edge, const SolidCells::Edge& cell) {
    edge.cell.shape = cell.shape;
    if (edge.cell.kind == EdgeKind::kSharp && cell.isSmooth) edge.cell.kind = EdgeKind::kSmooth;
  }

  std::size_t NearestCell(const MeshEdge& edge) {
    const std::vector<SolidCells::Edge>& all = solid_->edges;
    if (edge.given != nullptr || !HasFacesOfSolid()) return all.size();
    const auto& [first, second] = edge.cell.faces;
    const bool isFirstSmaller = EdgesOf(first).All().size() <= EdgesOf(second).All().size();
    const std::size_t smaller = isFirstSmaller ? first : second, other = isFirstSmaller ? second : first;
    const auto isBetween = [&](std::size_t i) {
      return !isShown_[i] && std::ranges::count(all[i].faces, other) > 0;
    };
    const std::size_t last = edge.vertices.size() - 1;
    const float *a = PlaceOf(edge.vertices[last / 2]), *b = PlaceOf(edge.vertices[last - last / 2]);
    const VisualPoint middle{std::midpoint(a[0], b[0]), std::midpoint(a[1], b[1]), std::midpoint(a[2], b[2])};
    return EdgesOf(smaller).Nearest(middle.data(), kFar, isBetween).value_or(all.size());
  }

  // The solid's edges at a face, by their middles.
  const NumberedPlaces& EdgesOf(std::size_t face) {
    if (edgesOfFaces_.empty()) {
      edgesOfFaces_.resize(solid_->faces.size());
      for (std::size_t i = 0; i < solid_->edges.size(); ++i) {
        const SolidCells::Edge& edge = solid_->edges[i];
        for (const std::size_t place : edge.faces) edgesOfFaces_[place].Add(edge.points[1].data(), i);
      }
      for (NumberedPlaces& edges : edgesOfFaces_) edges.Sort();
    }
    return edgesOfFaces_[face];
  }

  void AddMissingEdges() {
    isShown_.resize(solid_->edges.size());
    for (std::size_t i = 0; i < isShown_.size(); ++i) {
      MeshEdge edge{.cell = {.id = solid_->edges[i].id, .shape = solid_->edges[i].shape}};
      if (!isShown_[i] && Trace(edge, solid_->edges[i])) cells_.edges.push_back(std::move(edge));
    }
  }

  // Along the border of one of its faces, from its start to its end. False where the mesh doesn't reach them.
  bool Trace(MeshEdge& edge, const SolidCells::Edge& cell) {
    for (std::size_t i = cell.faces.size(); i-- > 0;) {
      const std::size_t first = cell.faces[i], second = cell.faces[cell.faces.size() - 1 - i];
      const Points points = PathBetween(BorderOf(first), BorderOf(second), cell);
      if (points.size() < 2) continue;
      Lay(edge, points, static_cast<std::uint32_t>(first), static_cast<std::uint32_t>(second));
      TakeForm(edge, cell);
      return true;
    }
    return false;
  }

  // Along the border of a face. That of its neighbour is taken where it is shorter and has the same sides.
  Points PathBetween(const Border& border, const Border& neighbour, const SolidCells::Edge& cell) const {
    if (neighbour.sides.size() < border.sides.size()) {
      Points points = PathAlong(neighbour, cell);
      if (points.size() > 1 && LiesOn(border.sides, points)) return points;
    }
    return PathAlong(border, cell);
  }

  // In either direction.
  static bool LiesOn(const Sides& border, const Points& points) {
    for (std::size_t i = 1; i < points.size(); ++i) {
      const std::pair side(points[i - 1], points[i]), back(side.second, side.first);
      if (!std::ranges::binary_search(border, side) && !std::ranges::binary_search(border, back))
        return false;
    }
    return true;
  }

  const float* PlaceOf(int vertex) const { return &vertices_[3 * static_cast<std::size_t>(vertex)]; }

  const Border& BorderOf(std::size_t face) {
    borders_.resize(cells_.faces.size());
    if (borders_[face]) return *borders_[face];
    Sides all;
    ForEachTriangle(*cells_.faces[face].given, [&](int a, int b, int c) {
      const int corners[] = {points_->Of(a), points_->Of(b), points_->Of(c), points_->Of(a)};
      if (corners[0] == corners[1] || corners[1] == corners[2] || corners[2] == corners[0]) return;
      for (int i = 0; i < 3; ++i) all.emplace_back(corners[i], corners[i + 1]);
    });
    std::ranges::sort(all);
    Border& border = borders_[face].emplace();
    for (const auto& [from, to] : all) {
      if (!std::ranges::binary_search(all, std::pair(to, from))) border.sides.emplace_back(from, to);
    }
    for (const auto& [from, to] : border.sides) border.starts.Add(PlaceOf(from), std::size_t(from));
    border.starts.Sort();
    for (const NumberedPlaces::Place& edge : EdgesOf(face).All()) {
      const auto& [start, middle, end] = solid_->edges[edge.number].points;
      border.corners.insert({NearestStart(border, start), NearestStart(border, end)});
    }
    return border;
  }

  Points PathAlong(const Border& border, const SolidCells::Edge& cell) const {
    const int start = NearestStart(border, cell.points[0]), end = NearestStart(border, cell.points[2]);
    if (start == kNone || end == kNone || start == end) return {};
    Points there = Walk(border, start, end), back = Walk(border, end, start);
    std::ranges::reverse(back);
    return DistanceOf(there, cell.points[1]) <= DistanceOf(back, cell.points[1]) ? there : back;
  }

  static int NearestStart(const Border& border, const VisualPoint& place) {
    constexpr float kTolerance = 0.1F;
    const auto start = border.starts.Nearest(place.data(), kTolerance, [](std::size_t) { return true; });
    return start ? static_cast<int>(*start) : kNone;
  }

  // Nothing where another corner lies on the way.
  static Points Walk(const Border& border, int start, int end) {
    Points path{start};
    while (path.back() != end && path.size() <= border.sides.size()) {
      const auto side = std::ranges::lower_bound(border.sides, path.back(), {}, &std::pair<int, int>::first);
      if (side == border.sides.end() || side->first != path.back()) return {};
      if (side->second != end && border.corners.contains(side->second)) return {};
      path.push_back(side->second);
    }
    return path.back() == end ? path : Points();
  }

  // From the nearest stretch of a path.
  float DistanceOf(const Points& path, const VisualPoint& place) const {
    float least = kFar;
    for (std::size_t i = 1; i < path.size(); ++i) {
      const float *from = PlaceOf(path[i - 1]), *to = PlaceOf(path[i]);
      float along = 0, square = 0;
      for (std::size_t axis = 0; axis < 3; ++axis) {
        along += (place[axis] - from[axis]) * (to[axis] - from[axis]);
        square += (to[axis] - from[axis]) * (to[axis] - from[axis]);
      }
      const float part = std::clamp(along / square, 0.0F, 1.0F);
      VisualPoint nearest;
      for (std::size_t axis = 0; axis < 3; ++axis)
        nearest[axis] = from[axis] + part * (to[axis] - from[axis]);
      least = std::min(least, DistanceBetween(nearest.data(), place.data()));
    }
    return least;
  }

  const KvWBodyTess& mesh_;
  const MeshNormals& normals_;
  const SolidCells* solid_;
  const std::span<const float> vertices_;
  MeshCells cells_;
  std::optional<WeldedPoints> points_;
  std::optional<FacesAtPoints> faces_;
  std::vector<bool> isShown_;  // the edges of the solid
  std::vector<NumberedPlaces> edgesOfFaces_;
  std::vector<std::optional<Border>> borders_;  // by face
};

}  // namespace

std::uint32_t SolidCells::IdOfEdge(int ofHost) const {
  return IdOfCell(edgeIds.contains(ofHost) ? edgeIds : allEdgeIds, ofHost);
}

std::uint32_t SolidCells::IdOfFace(std::span<const KvWFaceTess> ofHost, std::size_t place,
                                   bool areNamed) const {
  if (areNamed) return IdOfCell(faceIds, ofHost[place].FaceID);
  return ofHost.size() == faces.size() ? faces[place].listed : 0;
}

const SolidCells::Face* SolidCells::FindFace(std::uint32_t id) const {
  const auto face = std::ranges::lower_bound(faces, id, {}, &Face::id);
  return face != faces.end() && face->id == id ? &*face : nullptr;
}

MeshCells FindMeshCells(const KvWBodyTess& mesh, const MeshNormals& normals, const SolidCells* solid) {
  return CellFinder(mesh, normals, solid).Find();
}

}  // namespace norvlumo
