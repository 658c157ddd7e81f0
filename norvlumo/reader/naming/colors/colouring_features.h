// The features by which a user has coloured single faces. Each names its faces through labels: a support,
// which is the name of a face, a strategy, and as limits the names of the faces around it.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/reader/core/spec/spec_property.h"
#include "norvlumo/reader/naming/cell_finder.h"

namespace norvlumo {

// The face whose colour is asked for, with its scope and node there.
struct AskedCell {
  const CKvMfBrpScope* scope = nullptr;
  const CKvMfBrpNode* node = nullptr;
  std::int32_t tag = 0;
  std::int32_t body = -1;  // the entity index of the volume or group that holds its skin
};

class ColouringFeatures {
public:
  ColouringFeatures(CellNames& names, CellTopology& topology) : names_(names), topology_(topology) {}

  // Of the last one that a feature lists for a node in the history of the face.
  std::optional<KvRgb> FindColouringFeature(const CKvMfBrpNode& node, const CKvSpecObject* feature,
                                            const AskedCell& cell);
  // The same for a transparency.
  std::optional<std::int32_t> FindTransparency(const CKvMfBrpNode& node, const CKvSpecObject* feature,
                                               const AskedCell& cell);
  // Whether a list of faces that a feature works on holds the node, whatever the strategy.
  bool MatchSupportList(const CKvMfBrpNode& node, const CKvSpecObject* feature, std::string_view list);

private:
  struct Support {
    const CKvSpecObject* label;
    NameId name;
    std::optional<KvRgb> color;
    std::optional<std::int32_t> transparency;
    // The tags of the cells that it names, in ascending order. Found on first use.
    mutable std::map<const CKvMfBrpScope*, std::vector<std::int32_t>> cells = {};
  };
  struct Supports {
    std::vector<Support> all;  // those of the last feature in the list first
    NameIndex index;
  };

  std::vector<const Support*> FindSupports(const CKvMfBrpNode& node, const CKvSpecObject* feature,
                                           std::string_view list);
  Supports CollectSupports(const CKvSpecObject* feature, const std::string& list);
  bool CheckStrategy(const Support& support, const CKvMfBrpNode& node, const AskedCell& cell);
  // Those of the name of a face with the limits of its label; none without limits.
  std::vector<NameToken> BuildLimitTokens(const Support& support);
  bool ResolvesToCell(const Support& support, const CKvMfBrpScope& scope, std::int32_t tag);

  CellNames& names_;
  CellTopology& topology_;
  std::map<std::pair<const CKvSpecObject*, std::string_view>, Supports> supports_;
};

}  // namespace norvlumo
