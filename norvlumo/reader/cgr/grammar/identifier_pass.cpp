// "SurfacicReps" has a record for each body from V5R14 on: its size, then a section for each kind of
// primitive, with the ids and bounds that the scene graph leaves out.
#include "norvlumo/reader/cgr/grammar/cgr_scene.h"

namespace norvlumo {
namespace {

class IdentifierPass {
public:
  IdentifierPass(CKvCgrStream& stream, const CgrLayout& layout, CgrScene& scene)
      : stream_(stream), layout_(layout), scene_(scene) {}

  void Read(const IdentifierRecord& record) {
    stream_.Seek(static_cast<std::uint32_t>(record.offset));
    // Taken before the size is read, so the size is compared with a length that includes its own
    // bytes. A mismatch is only counted.
    const std::size_t start = stream_.Position();
    const std::uint32_t size = stream_.ReadCount();
    stream_.Skip(8);
    const std::uint32_t polylines = stream_.ReadCount();
    // The sections follow the order in which the kinds first came up in the body, which
    // ReadPrimitiveRepNode has noted in the record.
    for (const char kind : record.primitiveKinds) {
      if (kind == 'f') ReadFaces(record, polylines);
      if (kind == 'e') ReadEdges(*record.body);
      if (kind == 'p') stream_.Skip(std::int64_t{7} * record.body->GetPointCount());
    }
    scene_.consistency.wrongIdentifierSizes += stream_.Position() - start != size;
  }

private:
  std::uint32_t ReadId() {
    const std::uint32_t id = stream_.ReadWord();
    stream_.SkipCellData();
    return id;
  }

  void ReadFaces(const IdentifierRecord& record, std::uint32_t polylines) {
    // From R17 the byte is there for every version. Before that the tens digit decides: 523 / 10 %
    // 10 is 2, so it is left out.
    const bool hasClosingByte = layout_.release >= kR17 || layout_.describeVersion / 10 % 10 != 2;
    // Nothing in the section names a face, so the ids match by position. The list must still be in
    // the order in which it was read.
    for (CKvFaceGPInside& face : record.body->Content().faces) {
      const std::uint32_t id = ReadId();
      face.id = static_cast<std::int32_t>(id);
      scene_.RecordCell(id, record.body->GetId(), face.attribute);
      face.bounds = stream_.ReadBoundingGeomPrim();
      if (hasClosingByte) stream_.Skip(1);
    }
    // These faces were dropped from the body, but their entries still stand here and must be
    // walked to reach the polylines.
    for (std::uint32_t i = 0; i < record.extraFaces; ++i) {
      ReadId();
      stream_.Skip(41);
    }
    SkipPolylines(polylines);
  }

  // All else takes as long as the body is large; these could be walked again for every body.
  void SkipPolylines(std::uint32_t count) {
    const std::size_t start = stream_.Position();
    for (; count > 0; --count) {
      if (layout_.release >= kR17) {
        stream_.SkipPolyline();
      } else {
        stream_.Skip(6 * stream_.Read<std::int8_t>() + 8);
      }
    }
    // Summed over all records. Bodies with polylines of their own cannot exceed the stream, so a
    // larger sum means that bytes were walked twice: two records that share 600 bytes of a 1000
    // byte stream give 1200 and throw.
    polylineBytes_ += stream_.Position() - start;
    if (polylineBytes_ > stream_.Size()) throw CKvException("CGR data leads backwards");
  }

  void ReadEdges(CKvBodyRep& body) {
    constexpr std::uint8_t kAnonymousKind = 11;
    constexpr std::uint8_t kBetweenFaces = 96;
    for (CKvEdgeGPInside& edge : body.Content().edges) {
      const bool isAnonymous = edge.kind == kAnonymousKind;
      // An anonymous edge has no such byte. The order of the two tests matters, as the second one
      // reads from the stream.
      const bool namesFaces = isAnonymous || stream_.ReadByte() == kBetweenFaces;
      const std::uint32_t id = ReadId();
      // The id of an anonymous edge is read to get past it, but neither kept nor recorded.
      if (!isAnonymous) scene_.RecordCell(edge.id = id, body.GetId(), edge.attribute);
      if (!namesFaces) continue;
      stream_.ReadCompactInt();
      if (edge.kind == 0) {
        stream_.Skip(5);
      } else {
        stream_.ReadCompactInt();
      }
    }
  }

  CKvCgrStream& stream_;
  const CgrLayout& layout_;
  CgrScene& scene_;
  std::uint64_t polylineBytes_ = 0;
};

}  // namespace

// Has to run after the bodies are read, since it fills in their faces and edges and relies on
// their counts. One pass serves all records, so that the polyline bytes add up.
void ReadSurfacicIdentifiers(CKvCgrStream& stream, const CgrLayout& layout, CgrScene& scene) {
  IdentifierPass pass(stream, layout, scene);
  for (const IdentifierRecord& record : scene.identifiers) pass.Read(record);
}

}  // namespace norvlumo
