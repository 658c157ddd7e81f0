// The nodes of the tree that hold a tessellation. One class serves the three kinds: a surfacic body has
// vertices that its faces share; a custom body answers those of its first face; a wire has only edges and
// points.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/reader/cgr/model/primitives.h"
#include "norvlumo/reader/cgr/model/reps.h"

namespace norvlumo {

// What a body shows, as flat lists: vertices and normals take three floats each. One numbering
// runs through both vertex lists, first vertices and then extraVertices, so adding to the first
// after edges are numbered would shift the indices of the second.
struct BodyContent {
  std::vector<float> vertices;
  std::vector<float> extraVertices;  // of edges, numbered after the others
  std::vector<float> normals;
  std::uint8_t textureDimension = 0;
  std::vector<float> textureCoordinates;
  std::vector<CKvFaceGPInside> faces;
  std::vector<CKvEdgeGPInside> edges;
  std::vector<CKvPointGPInside> points;

  std::uint32_t VertexCount() const { return static_cast<std::uint32_t>(vertices.size() / 3); }
  // The bound for vertex indices. With 24 floats in vertices and 6 in extraVertices it is 8 + 2 =
  // 10, and index 9 is the second extra vertex.
  std::uint32_t VertexListSize() const {
    return VertexCount() + static_cast<std::uint32_t>(extraVertices.size() / 3);
  }
};

// The queries of a body that its content answers.
template <typename Interface>
class BodyWithContent : public Interface {
public:
  // Has to be spelled out, since declaring the copy constructor below, even as deleted, takes away
  // the implicit default one.
  BodyWithContent() = default;
  // Its edges point at it.
  BodyWithContent(const BodyWithContent&) = delete;

  // Leaves out the extra vertices of edges. A loop over all that GetVertex can answer needs
  // GetVertexListSize instead.
  std::int32_t GetVertexCount() const override { return static_cast<std::int32_t>(content_.VertexCount()); }
  bool GetVertexListSize(std::uint32_t& count) const override {
    count = content_.VertexListSize();
    return true;
  }
  const float* GetVertex(std::int32_t index) const override {
    if (const float* vertex = TripleAt(content_.vertices, index)) return vertex;
    // An index past the first list is tried in the second, less the first one's count. It is
    // widened to 64 bits because a 32-bit signed index less an unsigned count would wrap: a
    // negative index stays negative here and gives null.
    return TripleAt(content_.extraVertices, std::int64_t{index} - content_.VertexCount());
  }
  std::int32_t GetNormalCount() const override {
    return static_cast<std::int32_t>(content_.normals.size() / 3);
  }
  const float* GetNormal(std::int32_t index) const override { return TripleAt(content_.normals, index); }
  bool GetTextureCoordinates(std::uint8_t& dimension, const float*& coordinates) const override {
    dimension = content_.textureDimension;
    // The start of the list, or null when it is empty, which makes the answer false. The dimension
    // is set in either case.
    coordinates = ElementAt(content_.textureCoordinates, 0);
    return coordinates != nullptr;
  }
  std::int32_t GetFaceCount() const override { return CountOf(content_.faces); }
  std::int32_t GetEdgeCount() const override { return CountOf(content_.edges); }
  std::int32_t GetPointCount() const override { return CountOf(content_.points); }
  const CKvFaceTess* GetFace(std::int32_t index) const override { return ElementAt(content_.faces, index); }
  const CKvEdgeTess* GetEdge(std::int32_t index) const override { return ElementAt(content_.edges, index); }
  const CKvPointTess* GetPoint(std::int32_t index) const override {
    return ElementAt(content_.points, index);
  }

  // For the grammars.
  BodyContent& Content() { return content_; }

private:
  // The queries hand out pointers into these lists, so growing a list afterwards would leave such
  // pointers dangling.
  BodyContent content_;
};

}  // namespace norvlumo

// Joins a node of the tree to the queries of a body: the base CKvRep3D brings the header and the
// place in the tree, BodyWithContent the geometry. The type is given at construction and decides
// the answers in which the three kinds differ.
class NORVLUMO_API CKvBodyRep final : public CKvRep3D, public norvlumo::BodyWithContent<CKvCGRBodyData> {
public:
  CKvBodyRep(CgrOwner& owner, const norvlumo::RepHeader& header, Type type)
      : CKvRep3D(owner, header), type_(type) {}

  using CKvRep3D::GetBoundingSphere;
  using CKvRep3D::GetMaterial;

  Type GetType() const override { return type_; }
  std::int32_t GetRepType() const override { return static_cast<std::int32_t>(type_); }
  std::uint32_t GetId() const override { return header_.id; }
  std::int32_t GetBodyKind() const override { return type_ == kSurfacic ? kPartBody : kOpenBody; }
  const CKvBoundingSphere* GetBoundingSphere() const override { return &header_.sphere; }
  const CKvMaterialInheritance* GetMaterial() const override {
    // Wire and custom bodies answer null even where their header has a material.
    return type_ == kSurfacic ? header_.material : nullptr;
  }
  std::int32_t GetName(std::string& name) const override;
  std::int32_t GetFeatureId(std::int32_t& id) const override;
  std::int32_t GetLayers(std::vector<std::int32_t>& layers) const override;

private:
  Type type_;
};
using CKvSurfacicRep = CKvBodyRep;
using CKvCustomRep = CKvBodyRep;
using CKvWireRep = CKvBodyRep;
