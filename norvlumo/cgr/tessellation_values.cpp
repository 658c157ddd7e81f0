#include "norvlumo/cgr/tessellation_values.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "norvlumo/api/codes.h"
#include "norvlumo/cgr/cgr_format.h"
#include "norvlumo/cgr/mesh_encoder.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/temporary_directory.h"

namespace norvlumo {
namespace {

constexpr int kMostVertices = 1 << 24;  // indices have three bytes
constexpr std::int64_t kMostIndices = std::numeric_limits<std::int32_t>::max();

bool NameVertices(const int* indices, std::int64_t count, int vertexCount) {
  if (count == 0) return true;
  if (count < 0 || indices == nullptr) return false;
  // No early exit: the loop is to be vectorised.
  unsigned outside = 0;
  for (std::int64_t i = 0; i < count; ++i)
    outside |= static_cast<unsigned>(indices[i]) >= static_cast<unsigned>(vertexCount) ? 1U : 0U;
  return outside == 0;
}

// Of strips or fans; -1 where the sizes are unsound.
std::int64_t IndexCountOf(const int* sizes, int count) {
  if (!HoldsItems(sizes, count)) return -1;
  std::int64_t sum = 0;
  for (const int size : HostItems(sizes, count)) {
    if (size < 0) return -1;
    sum += size;
  }
  return sum;
}

bool IsSoundFace(const KvWFaceTess& face, int vertexCount) {
  const std::int64_t ofTriangles = std::int64_t{3} * face.nTriangles;
  const std::int64_t ofStrips = IndexCountOf(face.nStripIndices, face.nStrips);
  const std::int64_t ofFans = IndexCountOf(face.nFanIndices, face.nFans);
  return std::min({ofTriangles, ofStrips, ofFans}) >= 0 && ofTriangles + ofStrips + ofFans <= kMostIndices &&
         NameVertices(face.TriangleIndices, ofTriangles, vertexCount) &&
         NameVertices(face.StripIndices, ofStrips, vertexCount) &&
         NameVertices(face.FanIndices, ofFans, vertexCount);
}

bool HasSoundCoordinates(const KvWEdgeTess& edge) {
  return HoldsItems(edge.Coord, edge.nPoints) && edge.nPoints <= kMostIndices / 3;
}

bool IsSoundEdge(const KvWEdgeTess& edge, int vertexCount) {
  return edge.IsIndicesType ? NameVertices(edge.PointIndices, edge.nPoints, vertexCount)
                            : HasSoundCoordinates(edge);
}

bool HasSoundArrays(const KvWBodyTess& body) {
  const int vertexCount = body.nVertices / 3;
  const bool hasTexture = !HostItems(body.FaceDetails, body.nFaces).empty() && TextureDimensionOf(body) != 0;
  return vertexCount <= kMostVertices && HoldsItems(body.Normals, body.nNormals) &&
         HoldsItems(body.FaceDetails, body.nFaces) && HoldsItems(body.EdgeData, body.nEdges) &&
         (!hasTexture || body.TextureCoord != nullptr) &&
         (!body.IsMaterial || CheckMaterial(body.material) == 0) &&
         std::ranges::all_of(HostItems(body.FaceDetails, body.nFaces),
                             [&](const KvWFaceTess& face) { return IsSoundFace(face, vertexCount); }) &&
         std::ranges::all_of(HostItems(body.EdgeData, body.nEdges),
                             [&](const KvWEdgeTess& edge) { return IsSoundEdge(edge, vertexCount); });
}

// The box around the vertices of a face, and its host's sphere. Where that can't hold them it is the one
// around the centre of the box that touches the farthest.
class FaceBounds {
public:
  explicit FaceBounds(const KvWBodyTess& mesh)
      : vertices_(mesh.Vertices), vertexCount_(static_cast<std::size_t>(std::max(mesh.nVertices / 3, 0))) {}

  std::array<float, 10> Of(const KvWFaceTess& face, const KvWBoundingSphere& ofHost) {
    indices_ = {HostItems<const int>(face.TriangleIndices, face.nTriangles, 3),
                RunsOf(face.nStripIndices, face.nStrips, face.StripIndices),
                RunsOf(face.nFanIndices, face.nFans, face.FanIndices)};
    // Of many indices each vertex counts once, in the order of memory.
    isMarked_ = indices_[0].size() + indices_[1].size() + indices_[2].size() > vertexCount_;
    if (isMarked_) {
      used_.assign(vertexCount_, 0);
      for (const std::span<const int> indices : indices_) {
        for (const int index : indices) used_[static_cast<std::size_t>(index)] = 1;
      }
    }

    constexpr float kFar = std::numeric_limits<float>::infinity();
    VisualPoint min{kFar, kFar, kFar}, max{-kFar, -kFar, -kFar};
    ForEachCorner([&](const float* corner) {
      for (std::size_t axis = 0; axis < 3; ++axis) {
        min[axis] = std::min(min[axis], corner[axis]);
        max[axis] = std::max(max[axis], corner[axis]);
      }
    });
    PointBounds box;
    if (min[0] <= max[0]) box.Add(min).Add(max);
    const VisualPoint center = box.Center(), half = box.HalfSize();
    if (box.IsReachedBy(ofHost)) {
      const auto [x, y, z] = ofHost.center;
      return {center[0], center[1], center[2], half[0], half[1], half[2], x, y, z, ofHost.radius};
    }
    float square = 0;
    ForEachCorner([&](const float* corner) {
      const float x = corner[0] - center[0], y = corner[1] - center[1], z = corner[2] - center[2];
      square = std::max(square, x * x + y * y + z * z);
    });
    return {center[0], center[1], center[2], half[0],   half[1],
            half[2],   center[0], center[1], center[2], std::sqrt(square)};
  }

private:
  static std::span<const int> RunsOf(const int* sizes, int count, const int* indices) {
    std::size_t sum = 0;
    for (const int size : HostItems(sizes, count)) sum += static_cast<std::size_t>(size);
    return {indices, sum};
  }

  template <typename Use>
  void ForEachCorner(Use use) const {
    if (isMarked_) {
      for (std::size_t i = 0; i < vertexCount_; ++i) {
        if (used_[i] != 0) use(vertices_ + 3 * i);
      }
      return;
    }
    for (const std::span<const int> indices : indices_) {
      for (const int index : indices) use(vertices_ + 3 * static_cast<std::size_t>(index));
    }
  }

  const float* vertices_;
  std::size_t vertexCount_;
  std::array<std::span<const int>, 3> indices_;
  bool isMarked_ = false;
  std::vector<std::uint8_t> used_;
};

CBodyCGRFace KeptFaceOf(const MeshFace& face, const FaceColors& colors) {
  const KvWFaceTess& given = *face.given;
  const KvWColor color = ColorOf(given.Color);
  const auto& [none, shown] = colors;
  CBodyCGRFace kept{.id = face.id,
                    .color = {static_cast<std::uint8_t>(255 - given.Transparency)},
                    .hasColor = color.r != none.r || color.g != none.g || color.b != none.b};
  Paint(kept.color, kept.hasColor ? color : shown);
  if (face.cell != nullptr) {
    kept.isReversed = face.cell->isReversed;
    kept.shape = face.cell->shape;
  }
  // Only a planar face has a normal of its own, and readers go by its shape.
  if (face.normal) {
    kept.shape = {ExactShape::kPlane, {}};
  } else if (kept.shape.kind == ExactShape::kPlane) {
    kept.shape = {};
  }
  return kept;
}

std::vector<CgrPolyline> EdgesAsPolylines(const KvWBodyTess& body) {
  std::vector<CgrPolyline> polylines;
  for (const KvWEdgeTess& edge : HostItems(body.EdgeData, body.nEdges)) {
    if (edge.nPoints == 0) continue;
    CgrPolyline& polyline = polylines.emplace_back(edge.IsIndicesType ? CgrPolyline() : PolylineOf(edge));
    polyline.elementId = CellIdOf(edge.edgeIdentifier);
    for (const int index : HostItems(edge.PointIndices, edge.IsIndicesType ? edge.nPoints : 0))
      std::copy_n(body.Vertices + 3 * index, 3, polyline.points.emplace_back().begin());
  }
  return polylines;
}

MeshForm FormOf(const CCatiaV5File& document, const KvWBodyTess& body, bool isCloud) {
  if (document.cgrRelease < kFirstNewCgrLayout) return MeshForm::kOld;
  const bool isBareFace = body.nFaces == 1 && body.nEdges == 0 && TextureDimensionOf(body) == 0;
  return document.IsPart() && isCloud && isBareFace ? MeshForm::kSingleFace : MeshForm::kGrouped;
}

// Without a solid its vertices are where edges end.
std::vector<CBodyCGRVertex> EndsOf(std::span<const MeshEdge> edges, const KvWBodyTess& mesh) {
  std::set<VisualPoint> ends;
  for (const MeshEdge& edge : edges) {
    const bool isIndexed = edge.given == nullptr || edge.given->IsIndicesType;
    const int* indices = edge.given == nullptr ? edge.vertices.data() : edge.given->PointIndices;
    const int count = edge.given == nullptr ? static_cast<int>(edge.vertices.size()) : edge.given->nPoints;
    for (const int end : {0, count - 1}) {
      if (count == 0) continue;
      const float* point = isIndexed ? mesh.Vertices + 3 * std::size_t{static_cast<unsigned>(indices[end])}
                                     : edge.given->Coord + 3 * std::size_t{static_cast<unsigned>(end)};
      ends.insert({point[0], point[1], point[2]});
    }
  }
  std::vector<CBodyCGRVertex> vertices;
  for (const VisualPoint& end : ends) vertices.push_back({.point = end});
  return vertices;
}

}  // namespace

int CheckTessellation(const KvWBodyTess* body, bool needsFaces) {
  if (body == nullptr) return codes::kBadTessellation;
  const bool hasVertices = body->Vertices != nullptr && body->nVertices > 0;
  if (needsFaces) {
    if (!hasVertices && (body->Vertices != nullptr || body->nVertices != 0)) return codes::kBadTessellation;
    if (body->nFaces < 1) return codes::kBodyWithoutFaces;
  } else if (body->nFaces > 0 ? !hasVertices : !HoldsItems(body->Vertices, body->nVertices)) {
    return codes::kBadTessellation;
  }
  if (!HasSoundArrays(*body)) return codes::kBadTessellation;
  const bool showsAnything =
      body->nFaces > 0 || std::ranges::any_of(HostItems(body->EdgeData, body->nEdges), &KvWEdgeTess::nPoints);
  return showsAnything ? 0 : codes::kBadTessellation;
}

int CheckTessellation(const KvWWireTess* wire) {
  const auto isPolyline = [](const KvWEdgeTess& edge) {
    return edge.nPoints > 0 && HasSoundCoordinates(edge);
  };
  const bool isSound = wire != nullptr && HoldsItems(wire->Points, wire->nPoints) &&
                       HoldsItems(wire->EdgeData, wire->nEdges) &&
                       std::ranges::all_of(HostItems(wire->EdgeData, wire->nEdges), isPolyline);
  return isSound ? 0 : codes::kBadTessellation;
}

int CheckMaterial(const KvWCGRMaterial& material) {
  const KvWCGRTexture& texture = material.TextureData;
  return !material.IsTexture || HoldsItems(texture.pixels, texture.PixelLength) ? 0 : codes::kBadTessellation;
}

CBodyCGR TakeTessellation(CCatiaV5File& document, const KvWBodyTess& tessellation, const FaceColors& colors,
                          const ShownBody& shown) {
  CBodyCGR body{
      .boundingSphere = document.IsPart() ? KvWBoundingSphere() : tessellation.BodyBoundingSphereData,
      .isSolid = shown.isSolid};
  if (tessellation.IsMaterial) body.material = std::make_shared<KvWCGRMaterial>(tessellation.material);
  if (tessellation.nFaces == 0) {
    body.polylines = EdgesAsPolylines(tessellation);
    if (shown.cells == nullptr) return body;
    std::erase_if(body.polylines, [&](const CgrPolyline& edge) {
      return shown.cells->IsLeftOut(static_cast<int>(edge.elementId));
    });
    for (CgrPolyline& edge : body.polylines)
      edge.elementId = shown.cells->IdOfEdge(static_cast<int>(edge.elementId));
    return body;
  }

  const std::span<const float> vertices =
      HostItems<const float>(tessellation.Vertices, tessellation.nVertices / 3, 3);
  body.extent.AddFloats(vertices);
  body.form = FormOf(document, tessellation, shown.isCloud);
  const MeshNormals normals = FindNormals(tessellation, shown.cells);
  MeshCells cells = FindMeshCells(tessellation, normals, shown.cells);
  for (const MeshEdge& edge : cells.edges) {
    if (edge.given != nullptr && !edge.given->IsIndicesType)
      body.extent.AddFloats(HostItems<const float>(edge.given->Coord, edge.given->nPoints, 3));
  }
  if (!body.extent.IsReachedBy(body.boundingSphere)) body.boundingSphere = body.extent.Sphere();
  const bool isOldLayout = document.cgrRelease < kFirstNewCgrLayout;
  std::ranges::stable_sort(cells.edges, {}, [&](const MeshEdge& edge) {
    const std::uint32_t id = shown.cells == nullptr ? 0 : edge.cell.id;
    return std::pair(edge.cell.kind, isOldLayout ? ~id : id);
  });

  body.faces.reserve(cells.faces.size());
  FaceBounds bounds(tessellation);
  for (const MeshFace& face : cells.faces) {
    CBodyCGRFace& kept = body.faces.emplace_back(KeptFaceOf(face, colors));
    kept.bounds =
        bounds.Of(*face.given, document.IsPart() ? KvWBoundingSphere() : face.given->FaceBoundingSphereData);
  }
  for (const MeshEdge& edge : cells.edges) body.edges.push_back(edge.cell);
  body.vertices = shown.cells != nullptr ? shown.cells->vertices : EndsOf(cells.edges, tessellation);

  TemporaryStream& stream = document.meshStream;
  if (!stream.IsOpen() && !stream.IsLost()) stream.Open(FolderForTemporaryFiles(), kMeshStreamPrefix);
  EncodeMesh(tessellation, normals.OfVertices(), cells, document.cgrRelease, stream, body);
  return body;
}

CgrPolyline PolylineOf(const KvWEdgeTess& edge) {
  CgrPolyline polyline;
  polyline.points.resize(static_cast<std::size_t>(edge.nPoints));
  for (std::size_t i = 0; i < polyline.points.size(); ++i)
    std::copy_n(edge.Coord + 3 * i, 3, polyline.points[i].begin());
  return polyline;
}

}  // namespace norvlumo
