// Custom nodes, wires and pipes.
#include <numeric>

#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

enum CustomItem : std::uint8_t {
  kFaceItem = 'P',
  kEdgeItem = 'R',
  kPointsItem = 'T',
  kEndItem = 'U',
  kPlaneItem = 'V',
  kPipeItem = 'X',
  kPaddingItem = 255,
};

constexpr const char* kInOpenBodyEdge = "In Open Body Edge Data:-";

}  // namespace

SceneParser::Body SceneParser::ReadCustomRepNode(const CKvRepCollection* parent) {
  const Extent extent = ReadComplementExtent();
  SkipPropertyWord();
  Body body = NewBody(CKvRep::kCustom);
  // The count is a signed byte, so zero or a negative one reads no items. The end item leaves the
  // loop even if the count allows more.
  for (int items = stream_.Read<std::int8_t>(); items > 0; --items) {
    const std::uint8_t tag = stream_.ReadByte();
    if (tag != kEndItem) {
      ReadCustomItem(tag, *body, parent == nullptr ? 0 : parent->GetId());
      continue;
    }
    EndNode(extent);
    break;
  }
  return body;
}

// The tag is already taken when this is called. An unknown tag uses up one of the items but no
// further bytes.
void SceneParser::ReadCustomItem(std::uint8_t tag, CKvBodyRep& body, std::uint32_t parentId) {
  switch (tag) {
    case kFaceItem:
      return AddCustomFace(body);
    case kEdgeItem:
      // Three cases by release: from R14 the edge is read, in R12 and R13 it is passed over, and
      // before R12 the tag has nothing after it.
      if (layout_.release >= kR14) return ReadOpenBodyEdge(body);
      if (layout_.release < kR12) return;
      stream_.Skip(4);
      stream_.SkipCellData();
      // The count is read while the argument is worked out, before the skip itself. With 4 points
      // that skips 1 + 48 + 8 = 57 bytes.
      return stream_.Skip(1 + std::int64_t{12} * stream_.ReadCount() + 8);
    case kPointsItem:
      return ReadOpenBodyPoints(body, parentId);
    case kPlaneItem:
      return ReadFixedPlane(body.GetId(), parentId);
    case kPipeItem:
      // Read only to get past it; the section is dropped.
      ReadPipeSection();
      return stream_.Skip(12);
    case kPaddingItem:
      return stream_.Skip(8);
    default:
      return;
  }
}

void SceneParser::AddCustomFace(CKvBodyRep& body) {
  const bool isLegacy = layout_.release < kR14;
  Face face = isLegacy ? ReadCustomFaceLegacy() : ReadCustomFace();
  // A face in the old layout has an id of its own and is recorded as a cell. The newer one has
  // none, so its attribute goes to the body's id, or to the current entity where that is 0.
  if (isLegacy) {
    scene_.RecordCell(static_cast<std::uint32_t>(face.id), body.GetId(), face.attribute);
  } else {
    scene_.RecordEntity(body.GetId() != 0 ? body.GetId() : currentEntityId_, face.attribute);
  }
  BodyContent& content = body.Content();
  // Only the first face gives the body its vertices. They are copied and not moved, because
  // AddFace checks the indices against the face's own list.
  if (content.faces.empty()) {
    // Its vertices are the body's, and stand before those of the edges read so far.
    content.vertices = face.localVertices;
    content.normals = face.localNormals;
    // Edges read before any face were numbered from 0 on. Once a first face brings 4 vertices, an
    // edge with 0, 1, 2 must become 4, 5, 6.
    for (CKvEdgeGPInside& edge : content.edges) {
      for (std::uint32_t& index : edge.indices) index += content.VertexCount();
    }
  }
  AddFace(content, std::move(face));
}

// An edge with points of its own, which become extra vertices of the body.
CKvEdgeGPInside& SceneParser::ReadEdgePoints(CKvBodyRep& body) {
  // The edge answered lies in a vector, so the reference holds only until the next edge is added.
  BodyContent& content = body.Content();
  const std::uint32_t count = stream_.ReadCount(sizeof(CgrVector));
  stream_.Skip(1);
  CKvEdgeGPInside& edge = content.edges.emplace_back(&body);
  edge.indices.resize(count);
  // The numbers must be given before the floats are appended, as that makes the list longer. With
  // 10 vertices and 2 extra ones, 3 new points get 12, 13 and 14.
  std::iota(edge.indices.begin(), edge.indices.end(), content.VertexListSize());
  stream_.AppendFloats(std::uint64_t{3} * count, content.extraVertices);
  return edge;
}

void SceneParser::ReadOpenBodyEdge(CKvBodyRep& body) {
  stream_.SetContext(kInOpenBodyEdge);
  const std::uint32_t id = stream_.ReadWord();
  stream_.SkipCellData();
  CKvEdgeGPInside& edge = ReadEdgePoints(body);
  edge.id = id;
  edge.attribute = stream_.ReadAttribute();
  scene_.RecordCell(id, body.GetId(), edge.attribute);
}

void SceneParser::ReadOpenBodyPoints(CKvBodyRep& body, std::uint32_t parentId) {
  stream_.SetContext("In Open Body Point Data:-");
  stream_.Skip(7);
  std::vector<CKvPointGPInside>& points = body.Content().points;
  const std::size_t first = points.size();
  for (auto count = stream_.ReadCount(sizeof(CgrVector)); count > 0; --count)
    points.emplace_back(stream_.ReadFloats<3>());
  const CKvGraphicAttributeSet attribute = stream_.ReadAttribute();
  // The attribute stands after the points and goes only to those just added. Points of an earlier
  // item keep theirs.
  for (CKvPointGPInside& point : std::span(points).subspan(first)) point.attribute = attribute;
  // The same attribute is recorded under three keys: the body within its parent, the parent, and
  // the current entity.
  scene_.RecordCell(body.GetId(), parentId, attribute);
  scene_.RecordEntity(parentId, attribute);
  scene_.RecordEntity(currentEntityId_, attribute);
}

// Only its attribute is kept.
void SceneParser::ReadFixedPlane(std::uint32_t id, std::uint32_t parentId) {
  stream_.Skip(6 + 3 * sizeof(CgrVector) + sizeof(float) + 1);
  const CKvGraphicAttributeSet attribute = stream_.ReadAttribute();
  scene_.RecordCell(id, id, attribute);
  scene_.RecordCell(id, parentId, attribute);
  scene_.RecordEntity(currentEntityId_, attribute);
}

SceneParser::Body SceneParser::ReadWireRepNode() {
  stream_.Skip(4);
  SkipPropertyWord();
  Body wire = NewBody(CKvRep::kWire);
  stream_.SetContext(kInOpenBodyEdge);
  stream_.Skip(12);
  for (auto edges = stream_.ReadCount(1); edges > 0; --edges) ReadOpenBodyEdge(*wire);
  BodyContent& content = wire->Content();
  ReadPoints(content);
  // The attribute is there only if there are points. Reading it for an empty list would take bytes
  // of whatever comes next.
  if (content.points.empty()) return wire;
  const CKvGraphicAttributeSet attribute = stream_.ReadAttribute();
  for (CKvPointGPInside& point : content.points) point.attribute = attribute;
  return wire;
}

std::unique_ptr<CKv3DCurvedPipeRep> SceneParser::ReadCurvedPipeNode() {
  auto pipe = std::make_unique<CKv3DCurvedPipeRep>();
  stream_.SkipIf(kSizeMarker);
  stream_.Skip(9);
  // With the transparency in place of the opacity.
  StoreNumber(pipe->color_.data(), stream_.ReadWord() ^ 0xFFu, ByteOrder::kBig);
  stream_.Skip(2);
  pipe->sphere_ = stream_.ReadBoundingSphere();
  pipe->id_ = stream_.ReadWord();
  pipe->layer_ = stream_.Read<std::int16_t>();
  stream_.Skip(2);
  // The number of parameters sets the number of sections. With 4 parameters, 3 full sections are
  // read and the closing one makes 4. With none or one, only the closing section is left.
  pipe->parameters_ = stream_.ReadFloatArray(stream_.ReadCount());
  while (pipe->sections_.size() + 1 < pipe->parameters_.size()) pipe->sections_.push_back(ReadPipeSection());

  CKv3DCurvedPipeGeomPrim::Definition end;
  stream_.Skip(6);
  // Held in 64 bits so that three floats a point cannot wrap.
  const std::uint64_t count = stream_.ReadCount();
  stream_.Skip(1);
  end.pathPoints = stream_.ReadFloatArray(3 * count);
  // The closing section has path points only; its ring and vectors keep their defaults, and it is
  // given no bounds.
  pipe->sections_.emplace_back(std::move(end));
  return pipe;
}

CKv3DCurvedPipeGeomPrim SceneParser::ReadPipeSection() {
  stream_.Skip(6);
  const CKv3DBoundingGeomPrim bounds = stream_.ReadBoundingGeomPrim();
  CKv3DCurvedPipeGeomPrim::Definition section;
  section.pathPoints = stream_.ReadFloatArray(std::uint64_t{3} * stream_.ReadCount());
  section.ringSize = stream_.ReadCount();
  // The size of pathPoints is in floats, so the factor 3 is already in it. A path of 5 points is
  // 15 floats, and a ring of 8 gives 120 floats, or 8 points for each point of the path.
  section.ringPoints = stream_.ReadFloatArray(std::uint64_t{section.ringSize} * section.pathPoints.size());
  section.firstVector = stream_.ReadFloats<3>();
  section.secondVector = stream_.ReadFloats<3>();
  section.inverseRadius = stream_.ReadFloat();
  stream_.Skip(1);
  return CKv3DCurvedPipeGeomPrim(std::move(section), bounds);
}

}  // namespace norvlumo
