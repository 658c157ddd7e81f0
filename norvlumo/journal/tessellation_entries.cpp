// Journal entries of tessellations, of the representations of CGR documents and of their materials.
#include <cstddef>
#include <cstdint>
#include <numeric>
#include <optional>
#include <string>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/shape_blocks.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::SixDecimals;
using norvlumo::Triples;
using norvlumo::YesOrNo;

namespace {

// Strips and fans: how many, the length of each, and the indices of all.
void AddIndexRuns(EntryText& text, const char* countTag, const char* lengthsTag, const char* indicesTag,
                  int count, const int* lengths, const int* indices) {
  // The count is written even when it is zero, so a reader of the entry can tell that there are no
  // runs; the two lists follow only when there is data for them.
  text.Element(countTag, count);
  // Without the lengths the number of indices can't be worked out, so the indices are left out as
  // well, even if they were given.
  if (count < 1 || lengths == nullptr) return;
  text.Element(lengthsTag, List(count, lengths));
  if (indices == nullptr) return;
  // The runs lie end to end in one array, so its size is the sum of the lengths: two strips of 5
  // and 4 indices make a list of 9. The ptrdiff_t start value makes the sum run in that type
  // rather than in int.
  text.Element(indicesTag, List(std::accumulate(lengths, lengths + count, std::ptrdiff_t{0}), indices));
}

// Optional parts depend on the face itself: the normal is written only for a planar face, and the
// triangle indices only for a positive count. Strips and fans go through the same helper with
// different tags, so a face may hold triangles, strips and fans side by side.
void AddFace(EntryText& text, const KvWFaceTess& face) {
  text.Open("FaceDetails")
      .Element("IsPlanar", YesOrNo(face.IsPlanar))
      .Element("BoxDimension", List(face.BoxDimension))
      .Element("BoxCenter", List(face.BoxCenter));
  AddSphere(text, "FaceBoundingSphereData", face.FaceBoundingSphereData);
  if (face.IsPlanar) text.Element("FaceNormal", List(face.FaceNormal));
  text.Element("Transparency", face.Transparency)
      .Element("Color", List(face.Color))
      .Element("FaceID", face.FaceID)
      .Element("nTriangles", face.nTriangles);
  if (face.nTriangles > 0) text.Element("TriangleIndices", Triples(face.nTriangles, face.TriangleIndices));
  AddIndexRuns(text, "nStrips", "nStripIndices", "StripIndices", face.nStrips, face.nStripIndices,
               face.StripIndices);
  AddIndexRuns(text, "nFans", "nFanIndices", "FanIndices", face.nFans, face.nFanIndices, face.FanIndices);
  text.Close("FaceDetails");
}

// An edge gives its points either as indices or as coordinates of its own, and IsIndicesType
// decides which of the two arrays is read. nPoints counts points in both cases. The colour isn't
// written here, unlike for edges outside a body.
void AddEdge(EntryText& text, const KvWEdgeTess& edge) {
  text.Open("EdgeData")
      .Element("nPoints", edge.nPoints)
      .Element("IsIndicesType", edge.IsIndicesType ? "true" : "false");
  if (edge.IsIndicesType) {
    text.Element("PointIndices", List(edge.nPoints, edge.PointIndices));
  } else {
    text.Element("Coord", Triples(edge.nPoints, edge.Coord));
  }
  text.Close("EdgeData");
}

// An edge that stands alone, or in a wire.
void AddColoredEdge(EntryText& text, const KvWEdgeTess& edge) {
  text.Element("nPoints", edge.nPoints)
      .Element("Coord", Triples(edge.nPoints, edge.Coord))
      .Element("Color", List(edge.Color));
}
// The EdgeTessData block keeps the elements of one edge together. Wires call AddColoredEdge
// without it.
void AddEdgeTess(EntryText& text, const KvWEdgeTess& edge) {
  text.Open("EdgeTessData");
  AddColoredEdge(text, edge);
  text.Close("EdgeTessData");
}

// What becomes of a texture's pixels is the caller's choice.
template <typename TakePixels>
void AddMaterial(EntryText& text, const char* tag, const KvWCGRMaterial& material, TakePixels takePixels) {
  text.Open(tag)
      .Element("AmbientCoef", material.AmbientCoef)
      .Element("SpecularExpt", material.SpecularExpt)
      .Element("SpecularCoef", material.SpecularCoef)
      .Element("DiffuseCoef", material.DiffuseCoef)
      .Element("TransparencyCoef", material.TransparencyCoef)
      .Element("ReflectivityCoef", material.ReflectivityCoef)
      .Element("IsTexture", YesOrNo(material.IsTexture))
      .Element("AmbientColor", List(material.AmbientColor))
      .Element("DiffuseColor", List(material.DiffuseColor))
      .Element("SpecularColor", List(material.SpecularColor))
      .Element("BlendColor", List(material.BlendColor))
      .Element("PlanarS", List(material.PlanarS))
      .Element("PlanarT", List(material.PlanarT))
      .Element("PlanarR", List(material.PlanarR))
      .Element("PlanarQ", List(material.PlanarQ));
  // The texture block exists only when IsTexture is set; otherwise TextureData isn't read at all.
  if (material.IsTexture) {
    const KvWCGRTexture& texture = material.TextureData;
    text.Open("TextureData")
        .Element("X-Size", texture.xSize)
        .Element("Y-Size", texture.ySize)
        .Element("X-PixelSize", texture.xPixelSize)
        .Element("Y-PixelSize", texture.yPixelSize)
        .Element("PixelLength", texture.PixelLength);
    // The callback runs while TextureData is still open, so one that appends to the same text
    // places its element between PixelLength and PathName. It is called only with a positive
    // length and a non-null pointer, which makes the later cast of the length to size_t harmless.
    if (texture.PixelLength > 0 && texture.pixels != nullptr) takePixels(texture.PixelLength, texture.pixels);
    if (texture.PathName != nullptr) text.Element("PathName", texture.PathName);
    text.Close("TextureData");
  }
  text.Close(tag);
}

// A body's texture goes into the entry itself, as hexadecimal text. The lambda captures the same
// text that AddMaterial is filling, so the pixels end up inside the open TextureData block.
void AddBodyMaterial(EntryText& text, const KvWCGRMaterial& material) {
  AddMaterial(text, "BodyMaterialData", material, [&](int count, const std::uint8_t* pixels) {
    text.Element("Pixels", norvlumo::BytesToHex({pixels, static_cast<std::size_t>(count)}));
  });
}

}  // namespace

// A null body counts as success and writes nothing. A body without vertices or faces returns -1,
// also before anything is written, so there is never a partial entry. Edges, normals and material
// are optional.
int CLogFile::BodyVisualData(const KvWBodyTess* body, int id, Document document) {
  if (body == nullptr) return 0;
  if (body->Vertices == nullptr || body->nVertices < 1 || body->nFaces < 1) return -1;

  EntryText text;
  text.Open("BodyTessData")
      .Element("nVertices", body->nVertices)
      .Element("Vertices", List(body->nVertices, body->Vertices))
      .Element("nNormals", body->nNormals);
  // nNormals counts single numbers in the array, as nVertices does, not whole vectors.
  if (body->nNormals > 0) text.Element("Normals", List(body->nNormals, body->Normals));
  text.Element("nFaces", body->nFaces);
  for (const KvWFaceTess& face : List(body->nFaces, body->FaceDetails)) AddFace(text, face);
  text.Element("nEdges", body->nEdges);
  for (const KvWEdgeTess& edge : List(body->nEdges, body->EdgeData)) AddEdge(text, edge);
  AddSphere(text, "BodyBoundingSphereData", body->BodyBoundingSphereData);
  text.Element("Dimension", body->Dimension);
  // Texture coordinates exist for one to three dimensions. For other values only the Dimension
  // element is written, and TextureCoord isn't read.
  if (body->Dimension >= 1 && body->Dimension <= 3) {
    // nVertices counts coordinates, three to a vertex, so it must be divided before the texture
    // list can be sized. With 24 coordinates there are 8 vertices, and Dimension 2 then gives 16
    // texture numbers.
    const std::ptrdiff_t vertices = body->nVertices / 3;
    text.Element("TextureCoord", List(vertices * body->Dimension, body->TextureCoord));
  }
  text.Element("IsMaterial", YesOrNo(body->IsMaterial));
  if (body->IsMaterial) AddBodyMaterial(text, body->material);
  text.Close("BodyTessData");
  document.WriteJournalEntity("KvWBodyTess", id, {}, text);
  return 0;
}

// Writes no journal entry. The material block is appended to the caller's text, and the result is
// a copy of that whole text, including what it held before.
std::string CLogFile::BodyMaterialData(const KvWBodyTess* body, std::string& text) {
  EntryText material;
  AddBodyMaterial(material, norvlumo::OrEmpty(body).material);
  return text += material;
}

// A null sphere still produces an entry, with an empty body, so the call itself remains visible in
// the journal.
void CLogFile::BoundingSphere(const KvWBoundingSphere* sphere, int id, Document document) {
  EntryText text;
  if (sphere != nullptr) AddSphere(text, "BoundingSphereData", *sphere);
  document.WriteJournalEntity("KvWBoundingSphere", id, {}, text);
}

// The number written is the count as passed, while null pointers in the array are skipped: a count
// of 3 with one null gives the number 3 and two EdgeTessData blocks.
void CLogFile::CGRVisualData(int count, const KvWEdgeTess* const* edges, int id, Document document) {
  EntryText text;
  text.Element("Number of EdgeTess:", count);
  for (const KvWEdgeTess* edge : List(count, edges)) {
    if (edge != nullptr) AddEdgeTess(text, *edge);
  }
  document.WriteJournalEntity("KvWEdgeTess", id, {}, text);
}

// The form for a single edge writes the same block under the same class name, but without the
// leading number.
void CLogFile::CGRVisualData(const KvWEdgeTess* edge, int id, Document document) {
  EntryText text;
  if (edge != nullptr) AddEdgeTess(text, *edge);
  document.WriteJournalEntity("KvWEdgeTess", id, {}, text);
}

void CLogFile::CGRVisualizationEnabled(bool enabled, int id, Document document) {
  document.WriteJournalEntity("EnableVisualization", id, {},
                              EntryText().Element("IsVisualEnabled", YesOrNo(enabled)));
}

void CLogFile::WireRepDetails(const KvWWireTess* wire, int id, Document document) {
  EntryText text;
  if (wire != nullptr) {
    text.Open("WireRepData");
    // The sphere of a wire is a pointer and may be missing, while a body holds its sphere by value
    // and writes it unconditionally.
    if (wire->BodyBoundingSphereData != nullptr) {
      AddSphere(text, "BodyBoundingSphereData", *wire->BodyBoundingSphereData);
    }
    text.Element("Color", List(wire->Color))
        .Element("Transparency", wire->Transparency)
        .Open("EdgeData")
        .Element("nEdges", wire->nEdges);
    // All edges of the wire share one EdgeData block and have no tags of their own, so their
    // elements follow one another and each nPoints marks the start of the next edge.
    for (const KvWEdgeTess& edge : List(wire->nEdges, wire->EdgeData)) AddColoredEdge(text, edge);
    text.Close("EdgeData")
        .Open("PointData")
        .Element("nPoints", wire->nPoints)
        .Element("Points", SixDecimals{List(wire->nPoints, wire->Points)})
        .Close("PointData")
        .Close("WireRepData");
  }
  document.WriteJournalEntity("KvWWireTess", id, {}, text);
}

// Only the presence of the collection is recorded, none of its contents.
void CLogFile::RepCollectionDetails(const KvWRepCollection* child, int id, Document document) {
  EntryText text;
  if (child != nullptr) text.Element("BagRepDetails", "Available");
  document.WriteJournalEntity("KvWRepCollection", id, {}, text);
}

void CLogFile::AddedRepInstance(int representation, int id, Document document) {
  document.WriteJournalEntity("AddRepInstance", id, {}, EntryText().Element("RepID", representation));
}

void CLogFile::CGRMaterialData(const KvWCGRMaterial* material, int id, Document document) {
  EntryText text;
  if (material != nullptr) {
    // The pixels go to a side file instead of the entry. Since the callback runs while the text is
    // still being built, the WRITEPIXELS entry reaches the journal before the KvWCGRMaterial entry
    // it belongs to.
    AddMaterial(text, "CGRMaterialData", *material,
                [&](int count, const std::uint8_t* pixels) { WritePixels(count, pixels, document); });
  }
  document.WriteJournalEntity("KvWCGRMaterial", id, {}, text);
}

// The file holds the pixels of the last texture only.
void CLogFile::WritePixels(int count, const unsigned char* pixels, Document document) {
  // The document's file is checked first because its journal is dereferenced just below.
  if (document.File() == nullptr || pixels == nullptr || count < 1) return;
  const std::optional<std::string> path =
      document.File()->journal->WriteSideFile(".CATCGRMatl", {pixels, static_cast<std::size_t>(count)});
  // The path is journaled only when the side file yielded one; otherwise the call ends without an
  // entry. The id -1 is used because the pixels aren't an entity with an id of their own.
  if (path) document.WriteJournalEntity("WRITEPIXELS", -1, {}, EntryText().Element("FilePath", *path));
}
