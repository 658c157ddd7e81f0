// The colour and the transparency that the feature of a scope has, and those that it lists for one of its
// cells under the flag bytes of the cell's node. Scopes and nodes go by their GUID tags; what is unset is -1.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/naming/mf_brp_block.h"

class CKvEntColor {
public:
  CKvEntColor(const CKvMfBrpBlock& block, EntityContext& part) : block_(block), part_(part) {}

  // A cell tag of 0 asks for nothing.
  KvRgb GetColor(std::int32_t scopeTag, std::int32_t cellTag);
  std::int32_t GetTransparency(std::int32_t scopeTag, std::int32_t cellTag);
  // Preset where the feature has none, but for points and meshes of a part that shows its tessellation.
  KvRgb GetFeatureColor(std::int32_t scopeTag, VisualKind kind) const;
  std::int32_t GetFeatureTransparency(std::int32_t scopeTag, VisualKind kind) const;
  // Without a preset.
  KvRgb GetMeshColor(std::int32_t scopeTag) const;

private:
  using ElementsByLocation = std::map<std::vector<std::int32_t>, const CKvSpecObject*>;

  const CKvSpecObject* FindFeature(std::int32_t scopeTag) const;
  const CKvSpecObject* FindLabelledElement(std::int32_t scopeTag, std::int32_t cellTag);
  static ElementsByLocation CollectLabels(const CKvSpecObject* feature);

  const CKvMfBrpBlock& block_;
  EntityContext& part_;
  std::map<const CKvSpecObject*, ElementsByLocation> labels_;  // by feature
};

namespace norvlumo {

// What the object's property of that name holds, else the value given.
KvRgb ReadPropertyColor(KvRgb color, const CKvSpecObject* object, const char* property);
std::int32_t ReadPropertyTransparency(std::int32_t transparency, const CKvSpecObject* object,
                                      const char* property);

}  // namespace norvlumo
