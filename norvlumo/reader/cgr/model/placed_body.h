// The bodies of a tree, each where it is shown: one for every path from the root to a body representation.
#pragma once

#include <cstddef>
#include <deque>
#include <vector>

#include "norvlumo/reader/cgr/model/body_rep.h"

class CKv3DCurvedPipeRep;

namespace norvlumo {

// What the collections along a path hand down. The colour and the transparency nearest to the root hold.
struct Placement {
  CgrPlacement matrix = kCgrIdentity;
  const CKvGraphicAttributeSet* color = nullptr;
  const CKvGraphicAttributeSet* transparency = nullptr;
  const CKvMaterialInheritance* material = nullptr;
};

class CKvBodyTessInside final : public CKvBodyTess {
public:
  CKvBodyTessInside(const CKvBodyRep& rep, const Placement& placement) : rep_(rep), placement_(placement) {}

  void GetMatrix(CgrPlacement& matrix) const override { matrix = placement_.matrix; }
  const CKvMaterialInheritance* GetMaterial() const override { return placement_.material; }
  bool HasColor() const override { return placement_.color != nullptr; }
  CgrColor GetColor() const override {
    return HasColor() ? placement_.color->GetColor() : CKvBodyTess::GetColor();
  }
  bool GetTransparency(std::uint32_t& transparency) const override {
    transparency = placement_.transparency == nullptr ? 0 : placement_.transparency->GetTransparency();
    return placement_.transparency != nullptr;
  }

  std::uint32_t GetId() const override { return rep_.GetId(); }
  std::int32_t GetBodyKind() const override { return rep_.GetBodyKind(); }
  std::int32_t GetVertexCount() const override { return rep_.GetVertexCount(); }
  bool GetVertexListSize(std::uint32_t& count) const override { return rep_.GetVertexListSize(count); }
  const float* GetVertex(std::int32_t index) const override { return rep_.GetVertex(index); }
  std::int32_t GetNormalCount() const override { return rep_.GetNormalCount(); }
  const float* GetNormal(std::int32_t index) const override { return rep_.GetNormal(index); }
  bool GetTextureCoordinates(std::uint8_t& dimension, const float*& coordinates) const override {
    return rep_.GetTextureCoordinates(dimension, coordinates);
  }
  std::int32_t GetFaceCount() const override { return rep_.GetFaceCount(); }
  std::int32_t GetEdgeCount() const override { return rep_.GetEdgeCount(); }
  std::int32_t GetPointCount() const override { return rep_.GetPointCount(); }
  const CKvFaceTess* GetFace(std::int32_t index) const override { return rep_.GetFace(index); }
  const CKvEdgeTess* GetEdge(std::int32_t index) const override { return rep_.GetEdge(index); }
  const CKvPointTess* GetPoint(std::int32_t index) const override { return rep_.GetPoint(index); }
  const CKvBoundingSphere* GetBoundingSphere() const override { return rep_.GetBoundingSphere(); }
  std::int32_t GetName(std::string& name) const override { return rep_.GetName(name); }
  std::int32_t GetFeatureId(std::int32_t& id) const override { return rep_.GetFeatureId(id); }
  std::int32_t GetLayers(std::vector<std::int32_t>& layers) const override { return rep_.GetLayers(layers); }

private:
  const CKvBodyRep& rep_;
  Placement placement_;
};

struct PlacedBodies {
  std::deque<CKvBodyTessInside> bodies;
  std::vector<const CKv3DCurvedPipeRep*> pipes;
};

// Depth first. Throws a CKvException where instances lead too deep or multiply beyond the bounds for a stream
// of that size; what was found until then stays.
void CollectBodies(const CKvRep& root, std::size_t streamSize, PlacedBodies& found);

}  // namespace norvlumo
