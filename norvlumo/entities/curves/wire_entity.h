// What curves of all kinds share: their geometry is a wire.
#pragma once

#include <memory>
#include <utility>

#include "norvlumo/entities/curves/wire.h"
#include "norvlumo/entities/feature_entity.h"

namespace norvlumo {

// The feature of curves that are data only: ellipses, B-splines, composite curves.
inline constexpr FeatureKind kMonoDim{.name = "GSMMonoDim",
                                      .className = "GSMMonoDim",
                                      .classFlags = kNumbered,
                                      .objectClass = 0x01,
                                      .type = {catalogs::kHybridShape, "GSMMonoDim"}};
inline constexpr FeatureAttribute kDatumAttributes[] = {kVisuGraph, kActivity, kNewActivity, kAlgorithm};
inline constexpr FeatureValue kDatumValues[] = {kArtToShape, kShownOnNoLayer};

class WireEntity : public FeatureEntity {
public:
  using FeatureEntity::FeatureEntity;

protected:
  // Gives the id of the wire's body.
  std::uint32_t AddWire(GeometryRecords& records, const Wire& wire) {
    wire.AppendTo(records);
    cells_ = wire.cells;
    // A polyline by which a host shows the whole curve names its first edge, and the vertices at its ends.
    if (Part().embeddedVisualization && kind_->takesCurveData) {
      const bool isClosed = wire.vertices.size() == wire.edges.size();
      const std::uint32_t start = wire.vertices.front().id, end = isClosed ? start : wire.vertices.back().id;
      Part().curveCells.emplace(wire.body, CurveCells{wire.edges.front().id, {start, end}});
    }
    return wire.body;
  }

  void ApplyMaterial(std::unique_ptr<KvWMaterialGeneric> material) override;

  std::vector<AttributeCell> cells_;  // until they are taken

private:
  std::vector<AttributeCell> TakeCells() override { return std::exchange(cells_, {}); }
};

}  // namespace norvlumo
