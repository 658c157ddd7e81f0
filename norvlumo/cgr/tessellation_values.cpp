#include "norvlumo/cgr/tessellation_values.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/cgr/cgr_format.h"
#include "norvlumo/cgr/mesh_encoder.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/temporary_directory.h"

namespace norvlumo {
namespace {

constexpr int kBodyWithoutFaces = -7001;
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

CBodyCGRFace KeptFaceOf(const KvWFaceTess& given, const KvWColor& noColor) {
  const KvWColor color = ColorOf(given.Color);
  CBodyCGRFace face{.id = CellIdOf(given.FaceID),
                    .color = {static_cast<std::uint8_t>(255 - given.Transparency)},
                    .hasColor = color.r != noColor.r || color.g != noColor.g || color.b != noColor.b,
                    .isPlanar = given.IsPlanar,
                    .hasTriangles = given.nTriangles > 0};
  Paint(face.color, color);
  if (const KvWBoundingSphere& sphere = given.FaceBoundingSphereData; sphere.radius > -1e-13F) {
    auto next = std::ranges::copy(given.BoxCenter, face.bounds.emplace().begin()).out;
    next = std::ranges::copy(given.BoxDimension, next).out;
    *std::ranges::copy(sphere.center, next).out = sphere.radius;
  }
  return face;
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

MeshForm FormOf(const CCatiaV5File& document, const KvWBodyTess& body) {
  if (document.cgrRelease < kFirstNewCgrLayout) return MeshForm::kOld;
  const bool isBareFace = body.nFaces == 1 && body.nEdges == 0 && TextureDimensionOf(body) == 0;
  return document.IsPart() && isBareFace ? MeshForm::kSingleFace : MeshForm::kGrouped;
}

}  // namespace

int CheckTessellation(const KvWBodyTess* body, bool needsFaces) {
  if (body == nullptr) return codes::kBadTessellation;
  const bool hasVertices = body->Vertices != nullptr && body->nVertices > 0;
  if (needsFaces) {
    if (!hasVertices && (body->Vertices != nullptr || body->nVertices != 0)) return codes::kBadTessellation;
    if (body->nFaces < 1) return kBodyWithoutFaces;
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

CBodyCGR TakeTessellation(CCatiaV5File& document, const KvWBodyTess& tessellation, const KvWColor& noColor) {
  CBodyCGR body;
  body.boundingSphere = tessellation.BodyBoundingSphereData;
  if (tessellation.IsMaterial) body.material = std::make_shared<KvWCGRMaterial>(tessellation.material);
  if (tessellation.nFaces == 0) {
    body.polylines = EdgesAsPolylines(tessellation);
    return body;
  }

  body.form = FormOf(document, tessellation);
  body.faces.reserve(static_cast<std::size_t>(tessellation.nFaces));
  for (const KvWFaceTess& face : HostItems(tessellation.FaceDetails, tessellation.nFaces))
    body.faces.push_back(KeptFaceOf(face, noColor));
  for (const KvWEdgeTess& edge : HostItems(tessellation.EdgeData, tessellation.nEdges))
    body.edges.push_back({.id = CellIdOf(edge.edgeIdentifier)});

  TemporaryStream& stream = document.meshStream;
  if (!stream.IsOpen() && !stream.IsLost()) stream.Open(FolderForTemporaryFiles(), kMeshStreamPrefix);
  EncodeMesh(tessellation, document.cgrRelease, stream, body);
  return body;
}

CgrPolyline PolylineOf(const KvWEdgeTess& edge) {
  CgrPolyline polyline;
  polyline.points.resize(static_cast<std::size_t>(edge.nPoints));
  for (std::size_t i = 0; i < polyline.points.size(); ++i)
    std::copy_n(edge.Coord + 3 * i, 3, polyline.points[i].begin());
  return polyline;
}

PointBounds& PointBounds::Add(std::span<const VisualPoint> points) {
  if (!points.empty() && std::exchange(isEmpty_, false)) min_ = max_ = points.front();
  for (const VisualPoint& point : points) {
    for (std::size_t axis = 0; axis < 3; ++axis) {
      min_[axis] = std::min(min_[axis], point[axis]);
      max_[axis] = std::max(max_[axis], point[axis]);
    }
  }
  return *this;
}

PointBounds& PointBounds::Add(std::span<const CgrPolyline> polylines) {
  for (const CgrPolyline& polyline : polylines) Add(polyline.points);
  return *this;
}

VisualPoint PointBounds::HalfSize() const {
  return {(max_[0] - min_[0]) / 2, (max_[1] - min_[1]) / 2, (max_[2] - min_[2]) / 2};
}

KvWBoundingSphere PointBounds::Sphere() const {
  const auto [x, y, z] = HalfSize();
  return {static_cast<float>(std::sqrt(double{x} * x + double{y} * y + double{z} * z)),
          {(min_[0] + max_[0]) / 2, (min_[1] + max_[1]) / 2, (min_[2] + max_[2]) / 2}};
}

}  // namespace norvlumo
