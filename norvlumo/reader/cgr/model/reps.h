// The tree of representations, from V5R9 on. GetType tells the class of a node:
//
//   if (rep->GetType() == CKvRep::kCollection) Visit(*static_cast<const CKvRepCollection*>(rep));
//
// The tree stays with the document. It has no cycle, also through instances.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader/cgr/model/cgr_geometry.h"
#include "norvlumo/reader/cgr/model/graphic_attribute.h"

class CgrOwner;
class CKvMaterialInheritance;
class CKvRepCollection;

namespace norvlumo {

class SceneParser;

// What collections and bodies begin with.
struct RepHeader {
  CKvGraphicAttributeSet attribute;
  CKvBoundingSphere sphere;
  std::uint32_t id = 0;
  std::int16_t layer = -1;
  const CKvMaterialInheritance* material = nullptr;
};

// The bits of a collection's property word that say what its attribute gives to the bodies below.
inline constexpr std::uint32_t kGivesColor = 0xFF;
inline constexpr std::uint32_t kGivesTransparency = 0x3000;

}  // namespace norvlumo

class NORVLUMO_API CKvRep : public CKvObject {
public:
  enum Type : std::uint32_t { kCurvedPipe, kCollection, kSurfacic, kCustom, kWire, kInstance };

  virtual Type GetType() const = 0;
  // -1 for none. Answers 1.
  virtual std::int32_t GetLayer(std::int32_t& layer) const = 0;
  // Null at the root.
  const CKvRepCollection* GetParent() const { return parent_; }

private:
  friend class norvlumo::SceneParser;

  const CKvRepCollection* parent_ = nullptr;
};

// A collection or a body.
class NORVLUMO_API CKvRep3D : public CKvRep {
public:
  std::int32_t GetLayer(std::int32_t& layer) const override;
  // Answers 1. That of a collection is in the coordinates of its parent.
  std::int32_t GetBoundingSphere(const CKvBoundingSphere*& sphere) const;
  // 1 with the node's own material and its inheritance mode; 0 leaves the outputs.
  std::int32_t GetMaterial(const CKvMaterialInheritance*& material, std::uint32_t& mode) const;
  const CKvGraphicAttributeSet& GetGraphicAttribute() const { return header_.attribute; }

protected:
  CKvRep3D(CgrOwner& owner, const norvlumo::RepHeader& header) : owner_(owner), header_(header) {}

  CgrOwner& owner_;
  norvlumo::RepHeader header_;
};

class NORVLUMO_API CKvRepCollection final : public CKvRep3D {
public:
  CKvRepCollection(CgrOwner& owner, const norvlumo::RepHeader& header, std::uint32_t properties,
                   const CgrPlacement& matrix)
      : CKvRep3D(owner, header), properties_(properties), matrix_(matrix) {}
  CKvRepCollection(const CKvRepCollection&) = delete;

  Type GetType() const override { return kCollection; }
  // Of the feature that it stands for, 0 for none.
  std::uint32_t GetId() const { return header_.id; }
  // Relative to the parent. Multiplies column vectors: elements 3, 7 and 11 are the translation.
  void GetMatrix(CgrPlacement& matrix) const { matrix = matrix_; }
  // Whether the colour and the transparency of its attribute pass to the bodies below.
  bool HasColor() const { return (properties_ & norvlumo::kGivesColor) != 0; }
  bool HasTransparency() const { return (properties_ & norvlumo::kGivesTransparency) != 0; }

  std::int32_t GetChildCount() const { return norvlumo::CountOf(children_); }
  // 1 with the child; 0 leaves the output.
  std::int32_t GetChild(std::int32_t index, const CKvRep*& child) const;
  // The qualified name of its feature: 1 found, 0 not, 2 in a document that is no part.
  std::int32_t GetName(std::string& name) const;

private:
  friend class norvlumo::SceneParser;

  std::uint32_t properties_;
  CgrPlacement matrix_;
  std::vector<std::unique_ptr<CKvRep>> children_;
};

// Shows a representation that stands elsewhere in the tree, and is no instance itself.
class NORVLUMO_API CKvRepInstance final : public CKvRep {
public:
  explicit CKvRepInstance(const CKvRep& referenced) : referenced_(referenced) {}

  Type GetType() const override { return kInstance; }
  std::int32_t GetLayer(std::int32_t& layer) const override { return referenced_.GetLayer(layer); }
  const CKvRep* GetReferencedRep() const { return &referenced_; }

private:
  const CKvRep& referenced_;
};
