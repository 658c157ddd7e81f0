// The scene graph from V5R9 on: nested nodes, each a type byte and its content, most with a zero before
// it. One file for each family of nodes.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/reader/cgr/grammar/cgr_scene.h"

namespace norvlumo {

class SceneParser {
public:
  SceneParser(CKvCgrStream& stream, const CgrLayout& layout, CgrOwner& owner, CgrScene& scene)
      : stream_(stream), layout_(layout), owner_(owner), scene_(scene) {}

  // Where a node goes. Without a parent it becomes the root if it is the first, else it is dropped.
  struct Place {
    CKvRepCollection* parent = nullptr;
    int depth = 0;
    std::optional<std::int32_t> instanceId;
  };
  void ReadSceneNode(Place place);

private:
  using Face = CKvFaceGPInside;
  using Body = std::unique_ptr<CKvBodyRep>;

  // Many nodes begin with this byte and their size; without it they are empty.
  static constexpr std::uint8_t kSizeMarker = 255;
  static constexpr std::uint8_t kGeneralFace = 'P';
  static constexpr std::uint8_t kPlanarFace = 'Q';

  // From the size field.
  struct Extent {
    std::size_t start;
    std::int64_t length;
  };
  struct FaceCounts {
    std::uint32_t triangles = 0;
    std::uint32_t strips = 0;
    std::uint32_t fans = 0;
  };

  // scene_nodes.cpp
  void ReadNode(std::uint8_t type, const Place& place);
  void ReadNodeContent(std::uint8_t type, const Place& place);
  void ReadReference(const CKvRep* referenced, CKvRepCollection* parent);
  void ReadRepCollectionNode(std::uint8_t type, const Place& place);
  void ReadChildren(CKvRepCollection* parent, int depth, std::uint32_t count);
  void SkipMaterialNode();
  void SkipBagNode(const Place& place);
  void ReadCellAttributeNode();
  RepHeader ReadRepHeader();
  Body NewBody(CKvRep::Type type);
  // False for a node that joins nothing, which stays with the caller.
  template <typename Rep>
  bool Attach(std::unique_ptr<Rep>& rep, const Place& place);
  Extent ReadExtent();
  Extent ReadComplementExtent();
  void EndNode(const Extent& extent);
  void SkipPropertyWord() { stream_.Skip(layout_.release < kR14 ? 4 : 1); }

  // open_body_nodes.cpp
  Body ReadCustomRepNode(const CKvRepCollection* parent);
  void ReadCustomItem(std::uint8_t tag, CKvBodyRep& body, std::uint32_t parentId);
  void AddCustomFace(CKvBodyRep& body);
  void ReadOpenBodyEdge(CKvBodyRep& body);
  void ReadOpenBodyPoints(CKvBodyRep& body, std::uint32_t parentId);
  void ReadFixedPlane(std::uint32_t id, std::uint32_t parentId);
  Body ReadWireRepNode();
  std::unique_ptr<CKv3DCurvedPipeRep> ReadCurvedPipeNode();
  CKv3DCurvedPipeGeomPrim ReadPipeSection();
  CKvEdgeGPInside& ReadEdgePoints(CKvBodyRep& body);

  // part_body_node.cpp
  Body ReadPartBodyNode();
  void ReadPartBodyTopology(CKvBodyRep& body, std::uint32_t faceCount);
  void ReadEdgesAndPoints(CKvBodyRep& body);
  void ReadPartBodyEdges(CKvBodyRep& body, std::uint8_t attributeFlag);
  void ReadPoints(BodyContent& content, std::int64_t bytesAfterEach = 0);
  void SkipPartBodyFace(const CKvBodyRep& body);
  void SkipEmptyList();
  std::uint32_t ReadCellId();

  // primitive_node.cpp
  Body ReadPrimitiveRepNode(IdentifierRecord& record);
  void ReadGeometryBlock(BodyContent& content);
  std::uint32_t ReadExtraFaces(std::uint32_t vertexCount);
  void ReadFaceGroup(BodyContent& content);
  void ReadPointGroup(CKvBodyRep& body, std::uint8_t kindFlag, std::uint8_t primitiveType);
  void ReadEdgeGroup(CKvBodyRep& body, std::uint8_t kindFlag, std::uint8_t primitiveType);
  CKvEdgeGPInside& ReadEdgeData(CKvBodyRep& body);

  // face_records.cpp
  Face NewFace() const;
  Face ReadPartBodyFace(std::uint8_t faceType, std::uint32_t width);
  Face ReadCustomFaceLegacy();
  FaceCounts ReadLegacyFaceHead(Face& face, std::uint8_t faceType, bool isCustom);
  void ReadLegacyFaceTail(Face& face, const FaceCounts& counts, std::uint32_t triangleWidth,
                          std::uint32_t runWidth);
  void ReadFaceData(Face& face, std::uint32_t width);
  Face ReadCustomFace();
  static void AddFace(BodyContent& content, Face face);

  // vertex_coding.cpp
  std::vector<float> ReadVertices(std::uint8_t format, std::uint32_t count);
  void ReadTextureCoordinates(BodyContent& content, std::uint8_t dimension, std::uint32_t count);
  // In the form of the release.
  std::vector<float> ReadNormals(std::uint32_t count);
  // Nothing when the components are too few.
  std::optional<std::vector<float>> ReadPackedNormals(std::uint32_t count);
  std::vector<float> ReadLegacyNormals(std::uint32_t count);
  std::vector<float> ReadFullNormals(std::uint32_t count);

  CKvCgrStream& stream_;
  const CgrLayout& layout_;
  CgrOwner& owner_;
  CgrScene& scene_;
  std::uint32_t currentEntityId_ = 0;                // the last id of a collection
  std::map<std::int32_t, const CKvRep*> instances_;  // null for a node that joined nothing
};

}  // namespace norvlumo
