// The model of documents below V5R9, which have lists in place of a tree.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "norvlumo/reader/cgr/model/body_rep.h"

// A representation node. Those of a body form a chain.
struct NORVLUMO_API CKvCgrRep : CKvObject {
  std::optional<CKvBoundingSphere> sphere;
  CKvGraphicAttributeSet attribute{0, 255};
  std::uint32_t id = kNoCgrIndex;
  std::uint16_t layer = 0xFFFF;
  std::uint32_t flags = 0;
  const CKvMaterialInheritance* material = nullptr;
  const CKvCgrRep* next = nullptr;

  const CKvBoundingSphere* GetBoundingSphere() const { return sphere ? &*sphere : nullptr; }
  std::uint32_t GetAttributeWord() const { return attribute.GetAttributeWord(); }
  std::uint32_t GetColorWord() const { return attribute.GetColorWord(); }
  std::uint32_t GetId() const { return id; }
  std::uint32_t GetFlags() const { return flags; }
  // Each is null where there is none.
  const CKvMaterialInheritance* GetMaterial() const { return material; }
  const CKvCgrRep* GetNext() const { return next; }
};

struct NORVLUMO_API CKvCgrPlaneRep : CKvObject {
  std::optional<CKvCgrRep> rep;
  CKvFixedPlaneGP plane;

  const CKvCgrRep* GetRep() const { return rep ? &*rep : nullptr; }
  CgrColor GetColor() const { return plane.attribute.GetColor(); }
};

namespace norvlumo {

using CKvCgrEdgeInside = CKvEdgeGPInside;
using CKvCgrPointInside = CKvPointGPInside;

struct CKvCgrFaceInside final : CKvFaceGPInside {
  CKvCgrFaceInside() { id = -1; }

  std::int32_t GetStripIndexCount() const override {
    return static_cast<std::int32_t>(strips.indices.Size());
  }
  std::int32_t GetFanIndexCount() const override { return static_cast<std::int32_t>(fans.indices.Size()); }
};

struct CKvCgrBodyInside final : BodyWithContent<CKvBodyTess> {
  std::deque<CKvCgrFaceInside> faces;  // in place of the content's
  std::optional<CKvCgrRep> repChain;
  std::int32_t bodyKind = -1;
  std::optional<CgrColor> color;
  CgrPlacement matrix = kCgrIdentity;

  std::int32_t GetFaceCount() const override { return CountOf(faces); }
  const CKvFaceTess* GetFace(std::int32_t index) const override { return ElementAt(faces, index); }
  std::uint32_t GetId() const override { return repChain ? repChain->id : kNoCgrIndex; }
  std::int32_t GetBodyKind() const override { return bodyKind; }
  const CKvBoundingSphere* GetBoundingSphere() const override {
    return repChain ? repChain->GetBoundingSphere() : nullptr;
  }
  void GetMatrix(CgrPlacement& placement) const override { placement = matrix; }
  bool HasColor() const override { return color.has_value(); }
  CgrColor GetColor() const override { return color.value_or(CKvBodyTess::GetColor()); }
  // The first of mode 2 along the chain, else the last of mode 1.
  const CKvMaterialInheritance* GetMaterial() const override;
  // That of the last node that gives one.
  bool GetTransparency(std::uint32_t& transparency) const override;
};

}  // namespace norvlumo
