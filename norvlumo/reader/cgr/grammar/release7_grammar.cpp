// The scene graph of V5R7: records that spell their class names, and a flat list of bodies. Its counts
// of vertices and its indices are those of floats.
#include <numeric>

#include "norvlumo/reader/cgr/grammar/cgr_scene.h"

namespace norvlumo {
namespace {

constexpr std::string_view kBagName = "CAT3DBagRep";
constexpr std::string_view kSurfacicName = "CATSurfacicRep";

class Release7Parser {
public:
  Release7Parser(CKvCgrStream& stream, CgrScene& scene) : stream_(stream), scene_(scene) {}

  void Parse() {
    // The list comes first even when it holds no record, because its closing step back sets the
    // position from which the count of bodies is read.
    ReadBagRepList();
    stream_.Skip(1);
    const int count = stream_.Read<std::int16_t>();
    if (count < 1) return;
    stream_.Skip(2);
    for (int i = 0; i < count; ++i) {
      auto body = std::make_unique<CKvCgrBodyInside>();
      // A single body is stored as one bare part. Several bodies each wrap their parts in a list
      // of bag reps, a count of parts and an optional matrix, so the count decides the layout.
      if (count == 1) {
        ReadBodyR7(*body);
      } else {
        ReadListedBody(*body);
      }
      // Pushed only when read to its end: if a read throws, the body in hand is dropped and those
      // before it stay in the scene.
      scene_.cgrBodies.push_back(std::move(body));
    }
  }

private:
  std::uint32_t ReadCount(std::uint32_t bytesEach = 0) {
    return stream_.Checked(stream_.Read<std::int32_t>(), bytesEach);
  }

  CKvCgrRep ReadRep() {
    CKvCgrRep rep;
    stream_.Skip(4);
    rep.attribute = stream_.ReadAttribute();
    stream_.Skip(8);
    rep.sphere = stream_.ReadBoundingSphere();
    return rep;
  }

  // The next record is found by the length of its name. The list ends six bytes before that of a body.
  void ReadBagRepList() {
    while (stream_.ReadWord() == kBagName.size()) {
      if (stream_.TakeText(kBagName.size()) != kBagName) return;
      scene_.cgrReps.push_back(ReadRep());
      // The gap after a record is searched byte by byte for a word of 11 or 14, the lengths of the
      // two names. An 11 starts another round, a 14 ends the list.
      while (stream_.Peek<std::uint32_t>() != kBagName.size() &&
             stream_.Peek<std::uint32_t>() != kSurfacicName.size()) {
        stream_.Skip(1);
      }
    }
    // Ten bytes are the four of the word just read and the six before it.
    stream_.StepBack(10);
  }

  void ReadListedBody(CKvCgrBodyInside& body) {
    stream_.Skip(1);
    ReadBagRepList();
    stream_.Skip(1);
    for (auto parts = ReadCount(1); parts > 0; --parts) ReadBodyR7(body);
    stream_.Skip(1);
    if (stream_.ReadByte() == 1) body.matrix = stream_.ReadTransposedMatrix();
  }

  void ReadBodySurfacicRep(CKvCgrBodyInside& body) {
    if (stream_.TakeText(ReadCount()) != kSurfacicName) return;
    stream_.Skip(4);
    body.repChain = ReadRep();
  }

  // One part of a body. Its vertices and normals follow those of the parts before.
  void ReadBodyR7(CKvCgrBodyInside& body) {
    stream_.Skip(1);
    ReadBodySurfacicRep(body);
    stream_.Skip(1);
    BodyContent& content = body.Content();
    // Taken before this part's vertices are appended, since it is the shift for its indices. The
    // faces come before the vertices in the stream, so indices are checked against the stated
    // count: 36 floats make 12 vertices.
    firstVertex_ = content.VertexCount();
    vertexCount_ = ReadCount(sizeof(float)) / 3;
    std::uint32_t faceCount = ReadCount(1);
    stream_.Skip(8);  // with a count of edges, which are not stored
    for (; faceCount > 0; --faceCount) ReadFace(body.faces.emplace_back());

    stream_.SetContext("In Point Data:-");
    stream_.Skip(8);
    const std::uint64_t normalCount = ReadCount() / 3;
    // Brings the normals to the length of the vertices of the earlier parts, with zeros where
    // those had fewer, so that normal n still belongs to vertex n. It has to precede the append to
    // the vertices.
    content.normals.resize(content.vertices.size());
    stream_.AppendFloats(std::uint64_t{3} * vertexCount_, content.vertices);
    stream_.SetContext("In Normal Data::-");
    stream_.Skip(1);
    stream_.AppendFloats(3 * normalCount, content.normals);
  }

  void ReadFace(CKvCgrFaceInside& face) {
    constexpr std::uint8_t kPlanar = 4;
    stream_.SetContext("In Face Data::-");
    for (std::uint8_t start = 0; start != 'P' && start != 'Q';) start = stream_.ReadByte();
    face.bounds = stream_.ReadBoundingGeomPrim();
    stream_.Skip(8);
    const std::uint64_t triangles = ReadCount();
    const std::uint32_t strips = ReadCount();
    const std::uint32_t fans = ReadCount();
    if (stream_.ReadByte() == kPlanar) face.normal = stream_.ReadFloats<3>();
    face.triangles = ReadIndices(3 * triangles);
    // Fans are stored before strips, although the strips are counted first.
    face.fans = ReadRuns(fans);
    face.strips = ReadRuns(strips);
    stream_.Skip(1);
    face.attribute = stream_.ReadAttribute();
  }

  std::uint32_t Width() const { return std::max(IndexWidth(3 * vertexCount_), 2u); }

  // The sizes of all runs come first, then their indices in one row: sizes 4 and 6 are followed by
  // 10 indices.
  CKvFaceGPInside::Runs ReadRuns(std::uint32_t count) {
    CKvFaceGPInside::Runs runs;
    runs.sizes = stream_.ReadNumbers(count, Width());
    runs.indices = ReadIndices(std::accumulate(runs.sizes.begin(), runs.sizes.end(), std::uint64_t{0}));
    return runs;
  }

  PackedIndices ReadIndices(std::uint64_t count) {
    std::vector<std::uint32_t> indices = stream_.ReadFloatIndices(count, Width());
    for (std::uint32_t& index : indices) {
      // Checked before the shift, as stored indices start anew in each part. With 100 vertices
      // before and 20 here, 19 becomes 119 and 20 throws.
      if (index >= vertexCount_) throw CKvException(kIndexOutside);
      index += firstVertex_;
    }
    return PackedIndices(indices);
  }

  CKvCgrStream& stream_;
  CgrScene& scene_;
  // Of the part being read.
  std::uint32_t firstVertex_ = 0;
  std::uint32_t vertexCount_ = 0;
};

}  // namespace

void ParseRelease7Grammar(CKvCgrStream& stream, CgrScene& scene) { Release7Parser(stream, scene).Parse(); }

}  // namespace norvlumo
