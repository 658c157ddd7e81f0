// The nodes of meshes: ids and colours around the bytes of mesh_encoder.h.
#include "norvlumo/cgr/scene_nodes.h"

namespace norvlumo {
namespace {

// Bodies outside parts all have the same id.
constexpr ByRelease<std::uint32_t> kAnyBodyId{{kR10, 142}, {kFirstNewCgrLayout, 148}};
constexpr std::string_view kPlainEdgeAttribute = "102404FF";
constexpr std::string_view kOpaqueFaceAttribute = "200404FF";
// Behind the id of a face: a length, and so many bytes.
constexpr std::string_view kFaceCellData = "1A003334000000000000000000000000000000000000000000000000";
// Of the kinds of edge that a body of the old layout can have.
constexpr std::string_view kOldEdgeAttributes = "43102404FFFF000000102404FFFF000000102404FFFF000000";

using FaceBounds = std::array<float, 10>;

// Hands the pieces of a body to the scene, one after the other.
class EncodedBody {
public:
  EncodedBody(SceneWriter& scene, const CBodyCGR& body) : scene_(scene), next_(body.encodedOffset) {}
  void Append(std::uint32_t size) { scene_.Encoded(std::exchange(next_, next_ + size), size); }

private:
  SceneWriter& scene_;
  std::uint32_t next_;
};

void AppendFaceColor(ByteBuffer& bytes, const CBodyCGRFace& face) {
  bytes.Hex(face.color[0] < 255 ? "A00404FF" : kOpaqueFaceAttribute).Raw(face.color);
}

// No faces in a second resolution, no polylines, and a first list of edges that is empty.
void AppendOldEdgesHead(ByteBuffer& bytes, bool hasVertices) {
  bytes.Hex("000404FDFF000000").Hex(hasVertices ? "0000000100" : "00000100");
}

// The third list of edges; in parts more lists of edges and points.
ByteBuffer& AppendEmptyLists(ByteBuffer& bytes, const SceneWriter& scene) {
  const std::size_t ofPart = scene.release < kFirstCgrWithBlocks ? 7 : 6;
  return bytes.Zeros(1 + (scene.isEmbedded ? ofPart : 0));
}

void AppendOldBody(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body) {
  EncodedBody encoded(scene, body);
  encoded.Append(body.encodedVerticesSize);
  for (const CBodyCGRFace& face : body.faces) {
    bytes.U8(face.isPlanar ? 'Q' : 'P').U32(face.id).Hex(face.hasTriangles ? kFaceCellData : "02003332");
    AppendFloats(bytes, face.bounds.value_or(FaceBounds{}));
    encoded.Append(face.encodedSize);
    AppendFaceColor(bytes.U8(0), face);
  }
  if (body.edges.empty()) return AppendOldBodyEnd(bytes, scene, body.hasVertices);

  AppendOldEdgesHead(bytes, body.hasVertices);
  AppendLongCount(bytes, body.edges.size());
  for (const CBodyCGREdge& edge : body.edges) {
    bytes.U8('R').U32(edge.id).Hex(kEdgeCellData);
    encoded.Append(edge.encodedSize);
  }
  AppendEmptyLists(bytes, scene)
      .Hex(scene.release < kFirstCgrWithBlocks ? kOldEdgeAttributes : "02102404FFFF000000");
}

ByteBuffer CellsOf(const CBodyCGR& body, bool withIds) {
  constexpr float kFar = 500000;
  constexpr FaceBounds kUnbounded{0, 0, 0, kFar, kFar, kFar, 0, 0, 0, kFar};
  ByteBuffer cells;
  for (const CBodyCGRFace& face : body.faces) {
    cells.U32(withIds ? face.id : 0).Hex(kFaceCellData);
    AppendFloats(cells, face.bounds.value_or(kUnbounded)).U8(255);
  }
  for (const CBodyCGREdge& edge : body.edges) cells.U8('R').U32(withIds ? edge.id : 0).Hex(kEdgeCellData);
  return cells;
}

// A group of faces with a colour each, and one of edges with one for all.
void AppendGroupedBody(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body,
                       std::string_view edgeAttribute, bool withIds) {
  EncodedBody encoded(scene, body);
  encoded.Append(body.encodedVerticesSize);
  AppendCount(bytes.Hex(body.edges.empty() ? "CDCC4C3E0001020A" : "CDCC4C3E0002020A"), body.faces.size());
  for (const CBodyCGRFace& face : body.faces) encoded.Append(face.encodedSize);
  for (const CBodyCGRFace& face : body.faces) AppendFaceColor(bytes, face);
  if (!body.edges.empty()) {
    AppendLongCount(bytes.Hex("0101"), body.edges.size());
    for (const CBodyCGREdge& edge : body.edges) encoded.Append(edge.encodedSize);
    bytes.Hex(edgeAttribute).Hex("FF000000");
  }
  scene.Identify(CellsOf(body, withIds));
}

void AppendSingleFace(ByteBuffer& bytes, SceneWriter& scene, const CBodyCGR& body) {
  const CBodyCGRFace& face = body.faces.front();
  AppendFloats(bytes.U8(1).U8('P').Hex("000000000000"), face.bounds.value_or(FaceBounds{}));
  scene.Encoded(body.encodedOffset + body.encodedVerticesSize, face.encodedSize);
  scene.Encoded(body.encodedOffset, body.encodedVerticesSize);
  bytes.U8(1).Hex(kOpaqueFaceAttribute).Raw(face.color);
}

NodeHeader HeaderOfBody(const SceneWriter& scene, const CBodyCGR& body) {
  return {.attribute = kSurfaceAttribute,
          .sphere = body.boundingSphere,
          .id = scene.isEmbedded ? body.elementId : kAnyBodyId[scene.release],
          .material = body.material.get()};
}

void WriteOldBody(SceneWriter& scene, const NodeHeader& header, const CBodyCGR& body) {
  scene.Leaf(NodeType::kOldBody, SizeRule::kWithNext, header,
             [&](ByteBuffer& bytes) { AppendOldBody(bytes, scene, body); });
}

}  // namespace

void AppendOldBodyEnd(ByteBuffer& bytes, const SceneWriter& scene, bool hasVertices) {
  AppendOldEdgesHead(bytes, hasVertices);
  AppendEmptyLists(bytes.U8(0), scene).Hex(kOldEdgeAttributes);
}

NodeHeader BeginEntityBody(SceneWriter& scene, const CBodyCGR& body) {
  constexpr std::uint32_t kOwnGroupId = 16;
  if (!scene.isEmbedded && !scene.IsOldLayout())
    scene.Collection(GroupHeader(kSurfaceAttribute, body.boundingSphere, 0, kOwnGroupId), 1);
  return HeaderOfBody(scene, body);
}

void WriteSurfacicRep(SceneWriter& scene, const CgrVisualRecord& record) {
  const CBodyCGR& body = record.body;
  NodeHeader header = BeginEntityBody(scene, body);
  switch (body.form) {
    case MeshForm::kOld:
      return WriteOldBody(scene, header, body);
    case MeshForm::kGrouped:
      return scene.Leaf(NodeType::kBody, SizeRule::kComplement, header, [&](ByteBuffer& bytes) {
        AppendGroupedBody(bytes, scene, body, LineAttributeOf(record, kPlainEdgeAttribute), true);
      });
    case MeshForm::kSingleFace:
      header.role = NodeRole::kNone;
      return scene.Leaf(NodeType::kCustom, SizeRule::kComplement, header,
                        [&](ByteBuffer& bytes) { AppendSingleFace(bytes, scene, body); });
  }
}

// It is meant that its cells have no ids in the new layout.
void WriteBodyRepNode(SceneWriter& scene, const CBodyCGR& body) {
  const NodeHeader header = HeaderOfBody(scene, body);
  if (body.form == MeshForm::kOld) return WriteOldBody(scene, header, body);
  scene.Leaf(NodeType::kBody, SizeRule::kPlain, header,
             [&](ByteBuffer& bytes) { AppendGroupedBody(bytes, scene, body, kPlainEdgeAttribute, false); });
}

}  // namespace norvlumo
