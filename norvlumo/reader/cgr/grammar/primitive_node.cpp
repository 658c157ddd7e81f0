// The body from V5R14 on: vertices, then groups of faces, edges and points.
#include <algorithm>

#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

// By primitive type: a group of edges, points or faces.
constexpr std::string_view kGroupKinds = "eeepppppeffe";
// The kind flag of a group.
constexpr std::uint8_t kOneAttribute = 1;
constexpr std::uint8_t kAttributeEach = 2;

// An empty group may have any flag. One with entries must have a known flag, since
// ReadGroupAttributes would otherwise read no attribute and go on at the wrong place.
std::uint32_t ReadGroupCount(CKvCgrStream& stream, std::uint8_t kindFlag, const char* refusal) {
  const std::uint32_t count = stream.ReadCount(1);
  if (count != 0 && kindFlag != kOneAttribute && kindFlag != kAttributeEach) throw CKvException(refusal);
  return count;
}

// Of the last primitives of the list. Answers the last one read.
template <typename Primitive>
CKvGraphicAttributeSet ReadGroupAttributes(CKvCgrStream& stream, std::uint8_t kindFlag,
                                           std::vector<Primitive>& primitives, std::uint32_t count) {
  // The caller must have added the primitives already, at least as many as the count. If the list
  // has 5 and the count is 2, only the last two are set. A single attribute is read even for an
  // empty group.
  CKvGraphicAttributeSet attribute;
  if (kindFlag == kOneAttribute) attribute = stream.ReadAttribute();
  for (Primitive& primitive : std::span(primitives).last(count)) {
    if (kindFlag == kAttributeEach) attribute = stream.ReadAttribute();
    primitive.attribute = attribute;
  }
  return attribute;
}

}  // namespace

// Besides the body this fills the record, from which ReadSurfacicIdentifiers later adds ids and
// bounds: the kinds present, the number of dropped faces, and the offset.
SceneParser::Body SceneParser::ReadPrimitiveRepNode(IdentifierRecord& record) {
  stream_.Skip(4);  // a size that real files get wrong
  stream_.ReadCompactInt();
  Body body = NewBody(CKvRep::kSurfacic);
  BodyContent& content = body->Content();
  stream_.SetContext("In Part Body Data::-");
  if (stream_.ReadByte() == 1) ReadGeometryBlock(content);
  stream_.Skip(sizeof(float));
  record.extraFaces = ReadExtraFaces(content.VertexCount());

  for (int groups = stream_.Read<std::int8_t>(); groups > 0; --groups) {
    const std::uint8_t kindFlag = stream_.ReadByte();
    const std::uint8_t type = stream_.ReadByte();
    if (type >= kGroupKinds.size()) continue;
    // Type 8 is a group of edges, 9 one of faces and 11 one of edges again. A type past the end of
    // the text was passed over above, with no more than its two bytes read.
    const char kind = kGroupKinds[type];
    // Each kind is noted once, at its first group: types 0, 9 and 2 give "ef". The later pass
    // reads its sections in this order.
    if (record.primitiveKinds.find(kind) == std::string::npos) record.primitiveKinds += kind;
    if (kind == 'f') ReadFaceGroup(content);
    if (kind == 'e') ReadEdgeGroup(*body, kindFlag, type);
    if (kind == 'p') ReadPointGroup(*body, kindFlag, type);
  }
  record.offset = stream_.ReadCompactInt();
  // The record does not own the body. The pointer stays good when the body is handed on, but not
  // after it is destroyed.
  record.body = body.get();
  return body;
}

void SceneParser::ReadGeometryBlock(BodyContent& content) {
  const std::uint32_t vertexCount = stream_.ReadCount();
  const std::uint32_t normalCount = stream_.ReadCount();
  const bool hasTexture = stream_.ReadByte() == 1;
  // The flags stand here, but their data only after the normals, so the sizes are kept until then.
  // With both set, 100 vertices mean 32 * 100 = 3200 bytes to skip.
  const std::int64_t unusedBytes = (stream_.ReadByte() == 1 ? 8 : 0);
  const std::int64_t moreUnusedBytes = (stream_.ReadByte() == 1 ? 24 : 0);
  std::uint8_t format = vertexCount == 0 ? 0 : stream_.ReadByte();
  // The first format byte belongs to the texture coordinates if there are any, and the vertices
  // have another one after them.
  if (hasTexture) {
    ReadTextureCoordinates(content, format, vertexCount);
    format = stream_.ReadByte();
  }
  if (vertexCount != 0) content.vertices = ReadVertices(format, vertexCount);
  if (normalCount != 0) content.normals = ReadPackedNormals(normalCount).value_or(std::vector<float>{});
  stream_.Skip((unusedBytes + moreUnusedBytes) * vertexCount);
}

// Faces in a second resolution, which are dropped. Answers their number.
std::uint32_t SceneParser::ReadExtraFaces(std::uint32_t vertexCount) {
  const std::uint32_t count = stream_.ReadCount(1);
  const std::uint32_t rangeWidth = vertexCount < 0x100 ? CKvCgrStream::kCompact : IndexWidth(vertexCount);
  for (std::uint32_t i = 0; i < count; ++i) {
    // A face may state a smaller range than all the vertices, and its indices are then as wide as
    // that range needs.
    const std::uint32_t range = stream_.ReadByte() == 1 ? vertexCount : stream_.ReadUIntBE(rangeWidth);
    Face face;
    // Read only to move on. The face goes to no list, so it needs no owner and no check by
    // AddFace.
    ReadFaceData(face, IndexWidth(range));
    stream_.Skip(12);
  }
  return count;
}

void SceneParser::ReadFaceGroup(BodyContent& content) {
  constexpr std::uint32_t kSmallestFace = 10;  // with its attribute
  const std::uint32_t count = stream_.ReadCount(kSmallestFace);
  // Reserves room for the first group only. Assigning again for a later one would throw away the
  // faces already read.
  if (content.faces.empty()) content.faces = platform::ReservedArray<Face>(count);
  for (std::uint32_t i = 0; i < count; ++i) {
    stream_.Skip(1);
    Face face = NewFace();
    ReadFaceData(face, IndexWidth(content.VertexCount()));
    AddFace(content, std::move(face));
  }
  // The attributes stand together after the last face of the group, one for each, in the order of
  // the faces.
  ReadGroupAttributes(stream_, kAttributeEach, content.faces, count);
}

void SceneParser::ReadPointGroup(CKvBodyRep& body, std::uint8_t kindFlag, std::uint8_t primitiveType) {
  constexpr std::uint8_t kFreePoints = 7;
  std::vector<CKvPointGPInside>& points = body.Content().points;
  const std::uint32_t count = ReadGroupCount(stream_, kindFlag, "Invalid Point Attribute Flag");
  for (std::uint32_t i = 0; i < count; ++i) {
    stream_.SetContext("In Point Data:-");
    stream_.Skip(3);
    points.emplace_back(stream_.ReadFloats<3>());
  }
  const CKvGraphicAttributeSet last = ReadGroupAttributes(stream_, kindFlag, points, count);
  // Free points are recorded as a cell whose body is also its parent. Where each point has its own
  // attribute, the last one counts.
  if (primitiveType == kFreePoints) scene_.RecordCell(body.GetId(), body.GetId(), last);
}

void SceneParser::ReadEdgeGroup(CKvBodyRep& body, std::uint8_t kindFlag, std::uint8_t primitiveType) {
  const std::uint32_t count = ReadGroupCount(stream_, kindFlag, "Invalid Edge Attribute Flag");
  // The kind must be kept, since the pass over the identifiers uses it to tell how long an edge's
  // entry is.
  for (std::uint32_t i = 0; i < count; ++i) ReadEdgeData(body).kind = primitiveType;
  ReadGroupAttributes(stream_, kindFlag, body.Content().edges, count);
}

CKvEdgeGPInside& SceneParser::ReadEdgeData(CKvBodyRep& body) {
  constexpr std::uint8_t kIndexedPoints = 2;
  constexpr std::uint8_t kOwnPoints = 3;
  stream_.SetContext("In Edge Data::-");
  const std::uint8_t mode = stream_.ReadByte();
  if (mode == kOwnPoints) return ReadEdgePoints(body);
  BodyContent& content = body.Content();
  CKvEdgeGPInside& edge = content.edges.emplace_back(&body);
  // In any other mode the edge stays in the list without indices, so that the number of edges
  // still matches the group's count.
  if (mode != kIndexedPoints) return edge;
  // The width follows from the body's vertices alone, without the extra ones.
  edge.indices = stream_.ReadNumbers(stream_.ReadCount(), IndexWidth(content.VertexCount()));
  // The limit includes the extra vertices of edges with their own points. The test for an empty
  // list has to come first, as max needs at least one element.
  if (!edge.indices.empty() && std::ranges::max(edge.indices) >= content.VertexListSize()) {
    throw CKvException(kIndexOutside);
  }
  return edge;
}

}  // namespace norvlumo
