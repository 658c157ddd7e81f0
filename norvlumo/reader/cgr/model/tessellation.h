// The tessellation as hosts meet it: placed bodies with their faces, edges and points.
//
//   for (std::int32_t i = 0; i < cgr.GetBodyCount(); ++i) {
//     const CKvBodyTess* body = cgr.GetBody(i);
//     for (std::int32_t j = 0; j < body->GetFaceCount(); ++j) {
//       const CKvFaceTess& face = *body->GetFace(j);
//       ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
//         Draw(VertexOf(*body, face, a), VertexOf(*body, face, b), VertexOf(*body, face, c));
//       });
//     }
//   }
//
// The body's matrix places its points: the example write_stl does so.
//
// All that is handed out by plain pointer stays with the document. An index outside a list gives null or
// kNoCgrIndex. Every vertex index of a face or an edge has been checked: its vertex exists.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader/cgr/model/cgr_geometry.h"
#include "norvlumo/reader/cgr/model/graphic_attribute.h"

class CKvMaterialInheritance;
class CKvPersistentID;

inline constexpr std::uint32_t kNoCgrIndex = 0xFFFFFFFF;

class NORVLUMO_API CKvPointTess : public CKvObject {
public:
  virtual const float* GetCoordinates() const = 0;
  virtual CgrColor GetColor() const = 0;
};

// A polyline through vertices of its body. The part's group with the tag of the body tells line type and
// thickness, of wires by GetLineType, beside faces by GetEdgeLineType: numbers as in DrwGraphicAttributes.
class NORVLUMO_API CKvEdgeTess : public CKvObject {
public:
  virtual std::int32_t GetPointCount() const = 0;
  // False for an edge without points.
  virtual bool GetPointIndices(const std::uint32_t*& indices) const = 0;
  // The tag of the edge in the part's B-rep.
  virtual std::uint32_t GetId() const = 0;
  virtual CgrColor GetColor() const = 0;
  virtual std::unique_ptr<CKvPointTess> GetPoint(std::int32_t index) const = 0;
};

// Triangles, strips and fans. Their indices name the face's own vertices where it has some, else those of its
// body. Triangles run counter-clockwise around the normals; every second one of a strip is stored turned.
class NORVLUMO_API CKvFaceTess : public CKvObject {
public:
  // Black where HasColor is false.
  virtual CgrColor GetColor() const = 0;
  // 0 is opaque, 255 invisible.
  virtual std::int32_t GetTransparency() const = 0;
  // The tag of the face in the part's B-rep.
  virtual std::int32_t GetId() const = 0;

  // Without those of the strips and fans.
  virtual std::int32_t GetTriangleCount() const = 0;
  virtual std::int32_t GetStripCount() const = 0;
  virtual std::int32_t GetFanCount() const = 0;
  // Three for each triangle.
  virtual std::uint32_t GetTriangleIndex(std::int32_t index) const = 0;
  // The number of indices of one strip. The indices are numbered through all strips; fans likewise.
  virtual std::uint32_t GetStripSize(std::int32_t strip) const = 0;
  virtual std::uint32_t GetStripIndex(std::int32_t index) const = 0;
  virtual std::uint32_t GetFanSize(std::int32_t fan) const = 0;
  virtual std::uint32_t GetFanIndex(std::int32_t index) const = 0;
  // Only in V5R7 do these count indices. Later faces answer the number of strips and of fans: add up the
  // sizes instead.
  virtual std::int32_t GetStripIndexCount() const = 0;
  virtual std::int32_t GetFanIndexCount() const = 0;

  // The centre of the box, half its extents, the centre of the sphere, its radius. Null and 0 without bounds.
  virtual const float* GetBoundingVector1() const = 0;
  virtual const float* GetBoundingVector2() const = 0;
  virtual const float* GetBoundingVector3() const = 0;
  virtual float GetBoundingValue() const = 0;

  // A planar face has one normal. Its vertices have none, or mostly that of a curved face beside it.
  virtual bool IsPlanar() const = 0;
  virtual bool HasNormal() const = 0;
  virtual const float* GetNormal() const = 0;

  virtual bool HasLocalVertices() const = 0;
  // 1 with count triples; 0 leaves the outputs.
  virtual std::int32_t GetLocalVertices(std::int32_t& count, const float*& coordinates) const = 0;
  virtual std::int32_t GetLocalNormals(std::int32_t& count, const float*& coordinates) const = 0;

  // 1 with the persistent name of the B-rep face; else 0 and null, as without loadGeometry and loadFeatures.
  virtual std::int32_t GetPersistentID(std::unique_ptr<CKvPersistentID>& id) const = 0;

  // False for a face without a colour, as in most CGR files. V5 draws it light grey, unless its body has
  // a colour.
  virtual bool HasColor() const = 0;
};

// What a body answers wherever it stands. The defaults are those of a body without content.
class NORVLUMO_API CKvCGRBodyData {
public:
  static constexpr std::int32_t kPartBody = 0;
  static constexpr std::int32_t kOpenBody = 1;
  static constexpr std::int32_t kNoLayers = 24;

  virtual ~CKvCGRBodyData() = default;

  // The tag of the body in the part's B-rep. 0 is none: clouds have it, and a sketch that was being edited.
  virtual std::uint32_t GetId() const { return 0; }
  // Solids, sheets and wires can all be a kPartBody: the part's group with this tag tells which it is. Of
  // kOpenBody only clouds have faces.
  virtual std::int32_t GetBodyKind() const { return kPartBody; }
  // Of a representation in the tree: 2 surfacic, 3 custom, 4 wire. All that CKvTesselation::GetBody gives
  // answer 2: there a wire is a body with edges, but no faces.
  virtual std::int32_t GetRepType() const { return 2; }

  // The vertices of the faces. After them stand those that only edges use; the list size counts both.
  virtual std::int32_t GetVertexCount() const { return 0; }
  virtual bool GetVertexListSize(std::uint32_t& /*count*/) const { return false; }
  // Three floats, without the body's matrix.
  virtual const float* GetVertex(std::int32_t /*index*/) const { return nullptr; }
  // Normal i belongs to vertex i; a planar face has its own instead. There may be fewer than vertices.
  virtual std::int32_t GetNormalCount() const { return 0; }
  virtual const float* GetNormal(std::int32_t /*index*/) const { return nullptr; }
  // One to three floats for each vertex of the faces, vertex after vertex.
  virtual bool GetTextureCoordinates(std::uint8_t& /*dimension*/, const float*& /*coordinates*/) const {
    return false;
  }

  // The points of a body with faces are the ends of its edges, and V5 doesn't draw them. It draws all others.
  virtual std::int32_t GetFaceCount() const { return 0; }
  virtual std::int32_t GetEdgeCount() const { return 0; }
  virtual std::int32_t GetPointCount() const { return 0; }
  virtual const CKvFaceTess* GetFace(std::int32_t /*index*/) const { return nullptr; }
  virtual const CKvEdgeTess* GetEdge(std::int32_t /*index*/) const { return nullptr; }
  virtual const CKvPointTess* GetPoint(std::int32_t /*index*/) const { return nullptr; }

  virtual const CKvBoundingSphere* GetBoundingSphere() const { return nullptr; }
  virtual const CKvMaterialInheritance* GetMaterial() const { return nullptr; }
  // Multiplies column vectors: elements 3, 7 and 11 are the translation.
  virtual void GetMatrix(CgrPlacement& matrix) const { matrix = kCgrIdentity; }
  // A colour given from above, which goes before those of the faces. Without one, three times -1.
  virtual bool HasColor() const { return false; }
  virtual CgrColor GetColor() const { return {-1, -1, -1}; }
  virtual bool GetTransparency(std::uint32_t& /*transparency*/) const { return false; }

  // Of the feature that made the body: 1 found, 0 not; 4 where the body or the features are missing. The name
  // answers 2 in a document that is no part.
  virtual std::int32_t GetName(std::string& /*name*/) const { return 0; }
  virtual std::int32_t GetFeatureId(std::int32_t& /*id*/) const { return 0; }
  // 1 with the body's layer and those of the collections above it, the nearest first; else kNoLayers or 0.
  virtual std::int32_t GetLayers(std::vector<std::int32_t>& layers) const {
    layers.clear();
    return 0;
  }
};

// One occurrence of a body, with the matrix, colour, transparency and material that its place gives it.
class NORVLUMO_API CKvBodyTess : public CKvObject, public CKvCGRBodyData {};

// Calls visit(a, b, c) with the indices of each triangle, counter-clockwise: those of the strips and fans,
// too.
template <typename Visit>
void ForEachTriangle(const CKvFaceTess& face, Visit visit) {
  for (std::int32_t i = 0; i < 3 * face.GetTriangleCount(); i += 3) {
    visit(face.GetTriangleIndex(i), face.GetTriangleIndex(i + 1), face.GetTriangleIndex(i + 2));
  }
  for (std::int32_t strip = 0, start = 0; strip < face.GetStripCount(); ++strip) {
    const auto size = static_cast<std::int32_t>(face.GetStripSize(strip));
    for (std::int32_t i = 0; i + 2 < size; ++i) {
      visit(face.GetStripIndex(start + i + i % 2), face.GetStripIndex(start + i + 1 - i % 2),
            face.GetStripIndex(start + i + 2));
    }
    start += size;
  }
  for (std::int32_t fan = 0, start = 0; fan < face.GetFanCount(); ++fan) {
    const auto size = static_cast<std::int32_t>(face.GetFanSize(fan));
    for (std::int32_t i = 1; i + 1 < size; ++i) {
      visit(face.GetFanIndex(start), face.GetFanIndex(start + i), face.GetFanIndex(start + i + 1));
    }
    start += size;
  }
}

// The vertex that an index of a face names: three floats, without the body's matrix.
inline const float* VertexOf(const CKvBodyTess& body, const CKvFaceTess& face, std::uint32_t index) {
  std::int32_t count = 0;
  const float* own = nullptr;
  return face.GetLocalVertices(count, own) != 0 ? own + 3 * index
                                                : body.GetVertex(static_cast<std::int32_t>(index));
}
