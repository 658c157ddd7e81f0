// The body of a part before V5R14: vertices, faces, several lists of edges and of points. Its size tells
// where it ends, so the attributes after the last list stay unread.
#include <numeric>

#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

constexpr const char* kInvalidFace = "Invalid Start @ CGR Face";
constexpr std::int64_t kAttributeSize = 8;

}  // namespace

// The extent is taken before anything else and closed by EndNode at the end, so the branches
// between need not use up all the data of the node.
SceneParser::Body SceneParser::ReadPartBodyNode() {
  const Extent extent = ReadComplementExtent();
  stream_.Skip(4);
  Body body = NewBody(CKvRep::kSurfacic);
  BodyContent& content = body->Content();
  stream_.SetContext("In Part Body Data::-");
  // The counts of vertices and normals are those of their floats.
  const std::uint32_t vertexCount = stream_.ReadCount() / 3;
  const std::uint32_t faceCount = stream_.ReadCount(1);
  stream_.Skip(layout_.headerFlag8 ? 5 : 13);
  if (vertexCount == 0) {
    stream_.Skip(1);
  } else {
    // With headerFlag8 there is no format byte, and format 1 is taken for granted. Reading a byte
    // there would shift all that follows.
    content.vertices = ReadVertices(layout_.headerFlag8 ? 1 : stream_.ReadByte(), vertexCount);
    ReadTextureCoordinates(content, stream_.ReadByte(), vertexCount);
    content.normals = ReadNormals(stream_.ReadCount() / 3);
  }
  // Edges and points come with the faces, or alone in a body that has neither vertices nor faces.
  if (faceCount != 0) {
    ReadPartBodyTopology(*body, faceCount);
  } else if (vertexCount == 0 && !layout_.headerFlag8) {
    ReadEdgesAndPoints(*body);
  }
  EndNode(extent);
  return body;
}

void SceneParser::ReadPartBodyTopology(CKvBodyRep& body, std::uint32_t faceCount) {
  BodyContent& content = body.Content();
  const std::uint32_t vertexCount = content.VertexCount();
  // With headerFlag8 the width follows the number of floats: 100 vertices count as 300.
  const std::uint32_t width = IndexWidth(layout_.headerFlag8 ? 3 * vertexCount : vertexCount);
  for (; faceCount > 0; --faceCount) {
    std::uint8_t type = stream_.ReadByte();
    // From V5R12 a byte may stand before the type, and may be a 'Q'. One that is the type has the id
    // after it, a length, and cell data, which begin with a '3'.
    const bool isPlanar = type == kPlanarFace && stream_.Peek<std::uint8_t>(6) == '3';
    // A general type is taken at once, a planar one only if the '3' stands where it should.
    // Otherwise bytes are dropped until a type turns up. The limit to R12 matters, since before it
    // the first byte has to be the type.
    if (layout_.release >= kR12 && type != kGeneralFace && !isPlanar) {
      do type = stream_.ReadByte();
      while (type != kGeneralFace && type != kPlanarFace);
    }
    // Can only throw before R12, as the search above ends with one of the two types.
    if (type != kGeneralFace && type != kPlanarFace) throw CKvException(kInvalidFace);
    Face face = ReadPartBodyFace(type, width);
    scene_.RecordCell(static_cast<std::uint32_t>(face.id), body.GetId(), face.attribute);
    AddFace(content, std::move(face));
  }
  stream_.Skip(8);
  if (stream_.ReadByte() != 0) stream_.Skip(std::int64_t{8} * vertexCount);
  if (layout_.release >= kR10 && !layout_.headerFlag8 && vertexCount != 0) {
    for (auto count = stream_.ReadCount(1); count > 0; --count) SkipPartBodyFace(body);
  }
  for (auto count = stream_.ReadCount(1); count > 0; --count) stream_.SkipPolyline();

  // Read once and used for the first three lists of edges, so it cannot be read inside
  // ReadPartBodyEdges.
  const std::uint8_t attributeFlag = stream_.ReadByte();
  ReadPartBodyEdges(body, attributeFlag);
  // The number of edge lists depends on the layout: one here unless the scene is of a part, two
  // with headerFlag8, else three or more.
  if (layout_.headerFlagZero && !scene_.isOfPart) return;
  ReadPartBodyEdges(body, attributeFlag);
  if (layout_.headerFlag8) return;
  ReadPartBodyEdges(body, attributeFlag);
  // Only parts are sure to have the rest.
  if (!scene_.isOfPart) return;
  // This list has no flag in the stream. The 0 makes each edge take an attribute.
  if (layout_.release >= kR10) ReadPartBodyEdges(body, 0);
  ReadPoints(content);
  // R9 has one list more than the other releases.
  for (int lists = layout_.release == kR9 ? 3 : 2; lists > 0; --lists) SkipEmptyList();
  ReadPoints(content);
  ReadPoints(content, kAttributeSize);
}

// A body without vertices and faces.
void SceneParser::ReadEdgesAndPoints(CKvBodyRep& body) {
  stream_.Skip(layout_.headerFlagX ? 9 : 10);
  ReadPartBodyEdges(body, stream_.ReadByte());
  if (!scene_.isOfPart) return;
  BodyContent& content = body.Content();
  ReadPoints(content);
  ReadPoints(content);
  ReadPoints(content, kAttributeSize);
  SkipEmptyList();
  ReadPoints(content, kAttributeSize);
}

// Reads the count and nothing else, so it fits only where the list has no entries. The count has
// the compact width before R12 and one byte from then on.
void SceneParser::SkipEmptyList() { stream_.ReadUIntBE(layout_.release < kR12 ? CKvCgrStream::kCompact : 1); }

// With headerFlag8 there is no id, only one byte, and the answer is 0. Otherwise cell data follow
// the id.
std::uint32_t SceneParser::ReadCellId() {
  if (layout_.headerFlag8) {
    stream_.Skip(1);
    return 0;
  }
  const std::uint32_t id = stream_.ReadWord();
  // The length is signed. A negative one counts as 0, so that the stream does not go back.
  stream_.Skip(std::max<int>(stream_.Read<std::int16_t>(), 0));
  return id;
}

void SceneParser::ReadPartBodyEdges(CKvBodyRep& body, std::uint8_t attributeFlag) {
  for (auto count = stream_.ReadCount(1); count > 0; --count) {
    stream_.SetContext("In Edge Data::-");
    if (stream_.ReadByte() != 'R') throw CKvException("Invalid Start @ CGR Edge");
    const std::uint32_t id = ReadCellId();
    CKvEdgeGPInside& edge = ReadEdgePoints(body);
    // Without a real id the edge keeps its default one, and the 0 from ReadCellId is not stored.
    if (!layout_.headerFlag8) edge.id = id;
    // Only flags 0 and 2 have an attribute after each edge. With others the edge keeps its default
    // attribute and no cell is recorded.
    if (attributeFlag != 0 && attributeFlag != 2) continue;
    edge.attribute = stream_.ReadAttribute();
    scene_.RecordCell(edge.id, body.GetId(), edge.attribute);
  }
}

// Points are added to those already there, so several lists can be read into one body. Some lists
// have more bytes after each point, which the caller must name.
void SceneParser::ReadPoints(BodyContent& content, std::int64_t bytesAfterEach) {
  for (auto count = stream_.ReadCount(sizeof(CgrVector)); count > 0; --count) {
    stream_.SetContext("In Point Data:-");
    stream_.Skip(8);
    content.points.emplace_back(stream_.ReadFloats<3>());
    stream_.Skip(bytesAfterEach);
  }
}

// A face in a second resolution, of which only the attribute is of use.
void SceneParser::SkipPartBodyFace(const CKvBodyRep& body) {
  // Here the attribute stands before the type and the id, so it has to be held until the cell can
  // be recorded.
  stream_.Skip(4);
  const CKvGraphicAttributeSet attribute = stream_.ReadAttribute();
  const std::uint8_t type = stream_.ReadByte();
  // Before R12 an entry may have no face. The stream then goes back and the entry ends, with
  // nothing recorded.
  if (type != kGeneralFace && type != kPlanarFace) {
    if (layout_.release >= kR12) throw CKvException(kInvalidFace);
    return stream_.StepBack(12);
  }
  scene_.RecordCell(stream_.ReadWord(), body.GetId(), attribute);
  stream_.SkipCellData();
  stream_.ReadBoundingGeomPrim();
  stream_.ReadCompactInt();
  stream_.ReadCompactInt();
  const FaceCounts counts{stream_.ReadCount(), stream_.ReadCount(), stream_.ReadCount()};
  stream_.Skip(type == kPlanarFace ? 8 : 2);

  const std::uint32_t width = IndexWidth(static_cast<std::uint32_t>(body.GetVertexCount()));
  // The indices are dropped, but have to be read, as their length follows from the counts and the
  // width.
  stream_.ReadIndices(std::uint64_t{3} * counts.triangles, width);
  for (const std::uint32_t runs : {counts.strips, counts.fans}) {
    // The sizes share the width of the indices, except that a width of 3 makes them compact. Their
    // sum is the number of indices to pass.
    const auto sizes = stream_.ReadNumbers(runs, width == 3 ? CKvCgrStream::kCompact : width);
    stream_.ReadIndices(std::accumulate(sizes.begin(), sizes.end(), std::uint64_t{0}), width);
  }
  stream_.Skip(1);
}

}  // namespace norvlumo
