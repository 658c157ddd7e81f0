// The two layouts of a face. Before V5R14 it has its id, bounds and counts at the head, and the sizes of
// strips and of fans stand before their own indices. From V5R14 flags tell what follows, sizes first.
#include <numeric>

#include "norvlumo/reader/cgr/grammar/scene_parser.h"

namespace norvlumo {
namespace {

enum FaceFlag : std::uint8_t {
  kHasTriangles = 1,
  kHasStrips = 2,
  kHasFans = 4,
  kIsPlanar = 8,
  kHasContent = 64
};

// Bytes of one normal in the full form. A planar face with 4 normals keeps the first and skips 6 *
// 3 = 18 bytes.
constexpr std::int64_t kFullNormalSize = 6;

// The sizes add up to the number of indices of all runs: 4, 3 and 5 mean 12. The 64-bit start
// value makes the whole sum 64 bits wide, so large sizes do not wrap.
std::uint64_t IndexCountOf(const CKvFaceGPInside::Runs& runs) {
  return std::accumulate(runs.sizes.begin(), runs.sizes.end(), std::uint64_t{0});
}

}  // namespace

SceneParser::Face SceneParser::NewFace() const {
  Face face;
  face.owner = &owner_;
  return face;
}

// Indices point into the face's own vertices if it has them, else into the body's, so the body's
// must be in place before this call. The check comes before the move. With 12 local floats the
// limit is 4, and an index of 4 throws.
void SceneParser::AddFace(BodyContent& content, Face face) {
  const std::uint32_t limit = face.HasLocalVertices()
                                  ? static_cast<std::uint32_t>(face.localVertices.size() / 3)
                                  : content.VertexCount();
  for (const PackedIndices* indices : {&face.triangles, &face.strips.indices, &face.fans.indices}) {
    if (!indices->AreBelow(limit)) throw CKvException(kIndexOutside);
  }
  content.faces.push_back(std::move(face));
}

// The head is an argument of the tail, so it leaves the stream first. It fills the face as well as
// answering the counts that the tail needs.
SceneParser::Face SceneParser::ReadPartBodyFace(std::uint8_t faceType, std::uint32_t width) {
  Face face = NewFace();
  ReadLegacyFaceTail(face, ReadLegacyFaceHead(face, faceType, false), width, width);
  return face;
}

// Read as a general face, so no normal of a plane is expected. Triangles have the compact width
// here, strips and fans a width of 3.
SceneParser::Face SceneParser::ReadCustomFaceLegacy() {
  Face face = NewFace();
  ReadLegacyFaceTail(face, ReadLegacyFaceHead(face, kGeneralFace, true), CKvCgrStream::kCompact, 3);
  return face;
}

SceneParser::FaceCounts SceneParser::ReadLegacyFaceHead(Face& face, std::uint8_t faceType, bool isCustom) {
  face.id = static_cast<std::int32_t>(ReadCellId());
  face.bounds = stream_.ReadBoundingGeomPrim();
  // Both counts are of floats, three to a vertex or normal, so 12 stands for 4.
  const std::uint32_t vertexCount = stream_.ReadCount() / 3;
  const std::uint32_t normalCount = stream_.ReadCount() / 3;
  // Braces evaluate their entries from left to right, which the arguments of a plain call would
  // not promise. The counts depend on that order.
  const FaceCounts counts{stream_.ReadCount(), stream_.ReadCount(), stream_.ReadCount()};
  stream_.Skip(layout_.headerFlag8 ? 1 : 2);
  // Without local vertices a general face's normals are passed over. Those of a planar face must
  // stay in the stream at this point, as the block for planar faces takes them.
  if (vertexCount != 0) {
    face.localVertices = ReadVertices(1, vertexCount);
    if (stream_.ReadByte() != 0) stream_.Skip(std::int64_t{12} * vertexCount);
    stream_.Skip(1);
    face.localNormals = isCustom ? ReadFullNormals(normalCount) : ReadNormals(normalCount);
  } else if (faceType == kGeneralFace) {
    stream_.Skip(kFullNormalSize * normalCount);
  }
  // The first normal is that of the plane and is read whatever the count says. The test for more
  // than one keeps the unsigned subtraction from wrapping at 0.
  if (faceType == kPlanarFace) {
    const std::vector<float> normal = ReadFullNormals(1);
    face.normal = {normal[0], normal[1], normal[2]};
    if (normalCount > 1) stream_.Skip(kFullNormalSize * (normalCount - 1));
  }
  return counts;
}

// The order is fixed: the sizes of the strips must be known before their indices, since their sum
// is the number of indices to read, and the same goes for fans. The attribute is set last, so
// callers can record it only after this returns.
void SceneParser::ReadLegacyFaceTail(Face& face, const FaceCounts& counts, std::uint32_t triangleWidth,
                                     std::uint32_t runWidth) {
  // With headerFlag8 the indices are stored as floats, and are packed after reading. Run sizes are
  // plain numbers in both layouts.
  const auto readIndices = [&](std::uint64_t count, std::uint32_t width) {
    return layout_.headerFlag8 ? PackedIndices(stream_.ReadFloatIndices(count, width))
                               : stream_.ReadIndices(count, width);
  };
  face.triangles = readIndices(std::uint64_t{3} * counts.triangles, triangleWidth);
  face.strips.sizes = stream_.ReadNumbers(counts.strips, runWidth);
  face.strips.indices = readIndices(IndexCountOf(face.strips), runWidth);
  face.fans.sizes = stream_.ReadNumbers(counts.fans, runWidth);
  face.fans.indices = readIndices(IndexCountOf(face.fans), runWidth);
  stream_.Skip(1);
  face.attribute = stream_.ReadAttribute();
}

// Without the content flag the face stays empty, and nothing after the flags is read. The custom
// face and the faces of a body share this layout and differ in the index width.
void SceneParser::ReadFaceData(Face& face, std::uint32_t width) {
  stream_.SetContext("In Face Data::-");
  const std::uint8_t flags = stream_.ReadByte();
  if ((flags & kHasContent) == 0) return;
  // A count whose flag is off takes no bytes. Flags of 69 (64 + 4 + 1) have counts for triangles
  // and fans, and strips get 0.
  const auto readCount = [&](FaceFlag flag) { return (flags & flag) != 0 ? stream_.ReadCount() : 0; };
  const FaceCounts counts{readCount(kHasTriangles), readCount(kHasStrips), readCount(kHasFans)};
  const std::uint32_t total = stream_.ReadCount();
  if ((flags & kIsPlanar) != 0) face.normal = stream_.ReadFloats<3>();

  const std::uint32_t sizeWidth =
      ReleaseOfVersion(layout_.describeVersion) >= kR19 ? CKvCgrStream::kCompact : width;
  // Both lists of sizes stand before any indices, so they are read together, ahead of the
  // triangles.
  face.strips.sizes = stream_.ReadNumbers(counts.strips, sizeWidth);
  face.fans.sizes = stream_.ReadNumbers(counts.fans, sizeWidth);
  face.triangles = stream_.ReadIndices(std::uint64_t{3} * counts.triangles, width);
  face.strips.indices = stream_.ReadIndices(IndexCountOf(face.strips), width);
  face.fans.indices = stream_.ReadIndices(IndexCountOf(face.fans), width);
  // A wrong total is counted and does not stop the reading. Two triangles and a strip of 5 should
  // have a total of 6 + 5 = 11.
  scene_.consistency.wrongIndexTotals +=
      total != face.triangles.Size() + face.strips.indices.Size() + face.fans.indices.Size();
}

SceneParser::Face SceneParser::ReadCustomFace() {
  constexpr std::uint8_t kTextured = 2;  // in place of the vertex format
  Face face = NewFace();
  stream_.Skip(6);
  face.bounds = stream_.ReadBoundingGeomPrim();
  ReadFaceData(face, CKvCgrStream::kCompact);
  if (stream_.ReadByte() == 1) {
    const std::uint32_t vertexCount = stream_.ReadCount();
    const std::uint32_t normalCount = stream_.ReadCount();
    stream_.Skip(2);
    const bool hasTangents = stream_.ReadByte() == 1;
    // If the marker is there, texture coordinates of 8 bytes a vertex come next, and the real
    // vertex format only after them.
    const bool isTextured = stream_.SkipIf(kTextured);
    if (isTextured) stream_.Skip(std::int64_t{8} * vertexCount);
    const std::uint8_t format = stream_.ReadByte();
    if (vertexCount != 0) face.localVertices = ReadVertices(format, vertexCount);
    if (normalCount != 0) face.localNormals = ReadNormals(normalCount);
    if (isTextured && hasTangents) stream_.Skip(std::int64_t{24} * vertexCount);
  }
  stream_.Skip(1);
  face.attribute = stream_.ReadAttribute();
  return face;
}

}  // namespace norvlumo
