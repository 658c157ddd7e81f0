// The nodes of meshes: ids and colours around the bytes of mesh_encoder.h.
#include <algorithm>
#include <map>

#include "norvlumo/cgr/mesh_encoder.h"
#include "norvlumo/cgr/scene_nodes.h"

namespace norvlumo {
namespace {

// Bodies outside parts all have the same id.
constexpr ByRelease<std::uint32_t> kAnyBodyId{{kR10, 142}, {kFirstNewCgrLayout, 148}};
constexpr Release kFirstWithFacesOfEdges = kR16;
constexpr Release kFirstWithVertexIds = kR18;
constexpr std::string_view kPlainEdgeAttribute = "102404FF";
constexpr std::string_view kVertexAttribute = "102404FF";

// Hands the pieces of a body to the scene, one after the other.
class EncodedBody {
public:
  EncodedBody(SceneWriter& scene, const CBodyCGR& body) : scene_(scene), next_(body.encodedOffset) {}
  void Append(std::uint32_t size) { scene_.Encoded(std::exchange(next_, next_ + size), size); }

private:
  SceneWriter& scene_;
  std::uint32_t next_;
};

// Bits of the attribute mark a solid's face, a transparent one, and what its colour holds. In a part each
// face has a colour, be it that of its kind.
void AppendFaceColor(ByteBuffer& bytes, const SceneWriter& scene, const CBodyCGR& body,
                     const CBodyCGRFace& face) {
  constexpr std::uint8_t kTransparent = 0x80, kNoColor = 0xF8, kOpacityAlone = 0xFD, kWhole = 0xFF;
  const bool isOpaque = face.color[0] == 255, hasColor = face.hasColor || scene.isEmbedded;
  const std::uint8_t withoutColor = isOpaque ? kNoColor : kOpacityAlone;
  bytes.U8((body.isSolid ? 0x30 : 0x20) | (isOpaque ? 0 : kTransparent)).Hex("0404");
  bytes.U8(hasColor ? kWhole : withoutColor).Raw(face.color);
}

// ---- The old layout ----

// Lists of edges by kind and of points. Some are always empty.
class OldLists {
public:
  OldLists(ByteBuffer& bytes, Release release) : bytes_(bytes), release_(release) {
    constexpr std::string_view kEdgesWithOneAttribute = "03";
    bytes_.Hex(kEdgesWithOneAttribute);
  }

  // append() adds the items.
  void Edges(std::size_t count, auto append) {
    AppendCount(bytes_, count);
    append();
    Note(count);
  }
  void Vertices(std::span<const CBodyCGRVertex> vertices) {
    bytes_.U8(0);  // a fourth list of edges
    AppendLongCount(bytes_, 0);
    SkipLists(2);
    AppendLongCount(bytes_, vertices.size());
    for (const CBodyCGRVertex& vertex : vertices) AppendFloats(bytes_.U32(0).Hex("00000801"), vertex.point);
    AppendLongCount(bytes_, 0);
    if (release_ < kFirstCgrWithBlocks) SkipLists(1);
    list_ = kVertexList;
    Note(vertices.size());
  }
  // One for each list that is not empty.
  void Attributes(std::string_view edgeAttribute) {
    bytes_.U8(filled_);
    for (int list = 0; list <= kVertexList; ++list) {
      if ((filled_ >> list & 1) != 0)
        bytes_.Hex(list == kVertexList ? kVertexAttribute : edgeAttribute).Raw(kVisualBlack);
    }
  }

private:
  static constexpr int kVertexList = 6;

  void Note(std::size_t count) { filled_ |= static_cast<std::uint8_t>((count > 0 ? 1U : 0U) << list_++); }
  void SkipLists(int count) {
    for (; count > 0; --count) release_ < kFirstCgrWithBlocks ? AppendLongCount(bytes_, 0) : bytes_.U8(0);
  }

  ByteBuffer& bytes_;
  Release release_;
  int list_ = 0;
  std::uint8_t filled_ = 0;
};

void AppendOldBody(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body,
                   std::string_view edgeAttribute) {
  EncodedBody encoded(scene, body);
  encoded.Append(body.encodedVerticesSize);
  for (const CBodyCGRFace& face : body.faces) {
    AppendShape(bytes.U8(face.shape.kind == ExactShape::kPlane ? 'Q' : 'P').U32(face.id), face.shape,
                scene.release);
    AppendFloats(bytes, face.bounds);
    encoded.Append(face.encodedSize);
    AppendFaceColor(bytes.U8(0), scene, body, face);
  }
  // No faces in a second resolution, and no polylines.
  bytes.Hex("000404FDFF000000").Hex(body.hasVertices ? "000000" : "0000");

  OldLists lists(bytes, scene.release);
  auto next = body.edges.begin();
  for (const EdgeKind kind : {EdgeKind::kBorder, EdgeKind::kSharp, EdgeKind::kSmooth}) {
    // Free edges have no list of their own.
    const bool takesRest = kind == EdgeKind::kSmooth;
    const auto end = std::find_if(next, body.edges.end(),
                                  [&](const CBodyCGREdge& edge) { return !takesRest && edge.kind != kind; });
    lists.Edges(static_cast<std::size_t>(end - next), [&] {
      for (; next != end; ++next) {
        AppendShape(bytes.U8('R').U32(next->id), next->shape, scene.release);
        encoded.Append(next->encodedSize);
      }
    });
  }
  lists.Vertices(body.vertices);
  lists.Attributes(edgeAttribute);
}

// ---- The new layout: groups of faces, edges and vertices, and what they are in a stream of their own ----

ByteBuffer CellsOf(const CBodyCGR& body, bool withIds, Release release) {
  constexpr char kFreeEdge = 'R', kEdgeBetweenFaces = '`';
  ByteBuffer cells;
  for (const CBodyCGRFace& face : body.faces) {
    AppendShape(cells.U32(withIds ? face.id : 0), face.shape, release);
    AppendFloats(cells, face.bounds).U8(SideOf(face.isReversed));
  }
  for (const CBodyCGREdge& edge : body.edges) {
    const bool tellsFaces = edge.kind != EdgeKind::kFree && release >= kFirstWithFacesOfEdges;
    AppendShape(cells.U8(tellsFaces ? kEdgeBetweenFaces : kFreeEdge).U32(withIds ? edge.id : 0), edge.shape,
                release);
    if (!tellsFaces) continue;
    AppendCount(cells, edge.faces[0]);
    edge.kind == EdgeKind::kBorder ? AppendLongCount(cells, UINT32_MAX) : AppendCount(cells, edge.faces[1]);
  }
  for (const CBodyCGRVertex& vertex : body.vertices)
    cells.U8('T').U32(release < kFirstWithVertexIds ? 0 : vertex.id).U16(0);
  return cells;
}

void AppendGroupedBody(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body,
                       std::string_view edgeAttribute, bool withIds) {
  constexpr std::uint8_t kOneAttribute = 1, kAttributeEach = 2, kFaces = 10, kVertices = 6;
  std::map<EdgeKind, std::size_t> edgeCounts;
  for (const CBodyCGREdge& edge : body.edges) ++edgeCounts[edge.kind];

  EncodedBody encoded(scene, body);
  encoded.Append(body.encodedVerticesSize);
  bytes.Hex("CDCC4C3E00")
      .U8(static_cast<std::uint8_t>(1 + edgeCounts.size() + (body.vertices.empty() ? 0 : 1)));
  AppendCount(bytes.U8(kAttributeEach).U8(kFaces), body.faces.size());
  for (const CBodyCGRFace& face : body.faces) encoded.Append(face.encodedSize);
  for (const CBodyCGRFace& face : body.faces) AppendFaceColor(bytes, scene, body, face);

  auto edge = body.edges.begin();
  for (const auto& [kind, count] : edgeCounts) {
    AppendCount(bytes.U8(kOneAttribute).U8(static_cast<std::uint8_t>(kind)), count);
    for (std::size_t i = 0; i < count; ++i) encoded.Append(edge++->encodedSize);
    bytes.Hex(edgeAttribute).Raw(kVisualBlack);
  }
  if (!body.vertices.empty()) {
    AppendCount(bytes.U8(kOneAttribute).U8(kVertices), body.vertices.size());
    for (const CBodyCGRVertex& vertex : body.vertices) AppendFloats(bytes.Hex("050801"), vertex.point);
    bytes.Hex(kVertexAttribute).Raw(kVisualBlack);
  }
  scene.Identify(CellsOf(body, withIds, scene.release));
}

void AppendSingleFace(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body) {
  const CBodyCGRFace& face = body.faces.front();
  AppendFloats(bytes.U8(1).U8('P').Hex("000000000000"), face.bounds);
  scene.Encoded(body.encodedOffset + body.encodedVerticesSize, face.encodedSize);
  scene.Encoded(body.encodedOffset, body.encodedVerticesSize);
  AppendFaceColor(bytes.U8(1), scene, body, face);
}

NodeHeader HeaderOfBody(const SceneWriter& scene, const CBodyCGR& body) {
  return {.attribute = body.isSolid ? kWireAttribute : kSurfaceAttribute,
          .sphere = body.boundingSphere,
          .extent = body.extent,
          .id = scene.isEmbedded ? body.elementId : kAnyBodyId[scene.release],
          .material = body.material.get()};
}

void WriteOldBody(SceneWriter& scene, const NodeHeader& header, const CBodyCGR& body,
                  std::string_view edgeAttribute = kPlainEdgeAttribute) {
  scene.Leaf(NodeType::kOldBody, header,
             [&](ByteBuffer& bytes) { AppendOldBody(bytes, scene, body, edgeAttribute); });
}

}  // namespace

NodeHeader BeginEntityBody(SceneWriter& scene, const CBodyCGR& body) {
  constexpr std::uint32_t kOwnGroupId = 16;
  if (!scene.isEmbedded && !scene.IsOldLayout())
    scene.Collection(GroupHeader(kSurfaceAttribute, kOwnGroupId), 1);
  return HeaderOfBody(scene, body);
}

void WriteSurfacicRep(SceneWriter& scene, const CgrVisualRecord& record) {
  const CBodyCGR& body = record.body;
  NodeHeader header = BeginEntityBody(scene, body);
  switch (body.form) {
    case MeshForm::kOld:
      return WriteOldBody(scene, header, body, LineAttributeOf(record, kPlainEdgeAttribute));
    case MeshForm::kGrouped:
      return scene.Leaf(NodeType::kBody, header, [&](ByteBuffer& bytes) {
        AppendGroupedBody(bytes, scene, body, LineAttributeOf(record, kPlainEdgeAttribute), true);
      });
    case MeshForm::kSingleFace:
      header.id = 0;  // the collection around it names its feature
      header.role = NodeRole::kNone;
      return scene.Leaf(NodeType::kCustom, header,
                        [&](ByteBuffer& bytes) { AppendSingleFace(bytes, scene, body); });
  }
}

// In the new layout its cells have no ids.
void WriteBodyRepNode(SceneWriter& scene, const CBodyCGR& body) {
  const NodeHeader header = HeaderOfBody(scene, body);
  if (body.form == MeshForm::kOld) return WriteOldBody(scene, header, body);
  scene.Leaf(NodeType::kBody, header,
             [&](ByteBuffer& bytes) { AppendGroupedBody(bytes, scene, body, kPlainEdgeAttribute, false); });
}

}  // namespace norvlumo
