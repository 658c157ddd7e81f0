/*
 * Flattens a tree of representations into lists of placed bodies and pipes by walking it depth
 * first. The placement goes down by value, so what a collection changes holds for its own subtree
 * and not for its siblings. A body reached by two paths is added twice, and one budget for the
 * whole walk bounds such repetition.
 */
#include "norvlumo/reader/cgr/model/placed_body.h"

#include "norvlumo/reader/cgr/cgr_limits.h"
#include "norvlumo/reader/cgr/model/curved_pipe.h"
#include "norvlumo/reader/cgr/model/material.h"

namespace norvlumo {
namespace {

// With nothing inherited, the node's own material holds whatever its mode. Otherwise an own mode
// above 1 wins, then an inherited nonzero mode, then an own mode 1. Inherited 1 over own 1 gives
// the inherited one; inherited 0 over own 0 gives null.
const CKvMaterialInheritance* MaterialBelow(const CKvRep3D& rep, const CKvMaterialInheritance* inherited) {
  const CKvMaterialInheritance* own = nullptr;
  std::uint32_t mode = 0;
  rep.GetMaterial(own, mode);
  if (mode > 1 || inherited == nullptr) return own;
  if (inherited->GetInheritanceMode() != 0) return inherited;
  return mode != 0 ? own : nullptr;
}

class BodyWalk {
public:
  BodyWalk(std::size_t streamSize, PlacedBodies& found) : visits_(streamSize), found_(found) {}

  void Visit(const CKvRep& rep, const Placement& placement, int depth) {
    visits_.Spend();
    switch (rep.GetType()) {
      case CKvRep::kCurvedPipe:
        // Pipes are listed without their placement.
        return found_.pipes.push_back(static_cast<const CKv3DCurvedPipeRep*>(&rep));
      case CKvRep::kCollection:
        return VisitCollection(static_cast<const CKvRepCollection&>(rep), placement, Deeper(depth));
      case CKvRep::kInstance:
        // An instance adds neither a matrix nor depth.
        return Visit(*static_cast<const CKvRepInstance&>(rep).GetReferencedRep(), placement, depth);
      default:
        return Place(static_cast<const CKvBodyRep&>(rep), placement);
    }
  }

private:
  void VisitCollection(const CKvRepCollection& collection, Placement placement, int depth) {
    CgrPlacement matrix;
    collection.GetMatrix(matrix);
    // The parent's matrix stands on the left because points are column vectors: the collection's
    // own matrix applies first.
    placement.matrix = MultiplyFlatMatrix(placement.matrix, matrix);
    const CKvGraphicAttributeSet* attribute = &collection.GetGraphicAttribute();
    if (placement.color == nullptr && collection.HasColor()) placement.color = attribute;
    if (placement.transparency == nullptr && collection.HasTransparency()) placement.transparency = attribute;
    placement.material = MaterialBelow(collection, placement.material);
    const CKvRep* child = nullptr;
    for (std::int32_t i = 0; collection.GetChild(i, child) != 0; ++i) Visit(*child, placement, depth);
  }

  void Place(const CKvBodyRep& body, Placement placement) {
    const bool isSurfacic = body.GetType() == CKvRep::kSurfacic;
    placement.material = isSurfacic ? MaterialBelow(body, placement.material) : nullptr;
    found_.bodies.emplace_back(body, placement);
  }

  VisitBudget visits_;
  PlacedBodies& found_;
};

}  // namespace

void CollectBodies(const CKvRep& root, std::size_t streamSize, PlacedBodies& found) {
  BodyWalk(streamSize, found).Visit(root, {}, 0);
}

}  // namespace norvlumo
