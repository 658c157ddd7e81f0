// The colour of a face by its history. The nodes that it was made from are asked, oldest first, for a colour
// attribute, for the colour of their feature and for a colouring feature; what is found later counts. A face
// that gets none has the colour of the body that made it.
#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/naming/colors/colouring_features.h"

class CKvEntSpecColor {
public:
  using CKvCellColorResult = CellNaming::ColorRecord;

  CKvEntSpecColor(const CKvMfBrpBlock& block, norvlumo::CellNames& names, norvlumo::CellTopology& topology)
      : block_(block), record_(topology.GetRecord()), colouring_(names, topology) {}

  // These two need the cell's scope and node. For a face of a solid, by its whole history.
  CKvCellColorResult GetCellColor(const norvlumo::AskedCell& cell);
  // For a face of a surface, by its last feature alone.
  CKvCellColorResult GetNodeColor(const norvlumo::AskedCell& cell);

  // That of the face itself.
  std::optional<std::int32_t> GetTransparency(const norvlumo::AskedCell& cell);

  // The history by one source alone: the mesh colours of its features, and its attributes.
  CKvCellColorResult WalkFeatureMeshColors(const CKvMfBrpNode& node) const;
  CKvCellColorResult GetAttributeColorTree(const CKvMfBrpNode& node) const;

private:
  class Effect;
  template <typename EffectOfNode>
  static Effect Walk(const CKvMfBrpNode& root, EffectOfNode effectOf);

  Effect GetBrepAttributeColor(const CKvMfBrpNode& node) const;
  std::optional<CKvCellColorResult> DecodeColorAttribute(std::uint32_t key) const;
  Effect ApplyFeatureRules(const CKvMfBrpNode& node);
  Effect FindColouringFeatureOfNode(const CKvMfBrpNode& node, const norvlumo::AskedCell& cell);
  Effect GetBodyDefaultColor(const CKvMfBrpNode& node);

  const CKvMfBrpBlock& block_;
  const V5ContainerStruct& record_;
  norvlumo::ColouringFeatures colouring_;
  std::map<const CKvSpecObject*, std::optional<CKvCellColorResult>> bodyColors_;  // by feature
};
