/*
 * Answers a body's name, feature id and layers. The first two come from the owner, looked up by
 * the id in the header; the layers come from a walk up the tree.
 */
#include "norvlumo/reader/cgr/model/body_rep.h"

#include "norvlumo/reader/cgr/cgr_owner.h"

std::int32_t CKvBodyRep::GetName(std::string& name) const {
  const std::int32_t mode = type_ == kWire ? 1 : type_ == kCustom ? 2 : 0;
  return owner_.GetBodyName(header_.id, mode, name);
}

std::int32_t CKvBodyRep::GetFeatureId(std::int32_t& id) const {
  return owner_.GetBodyFeatureId(header_.id, id);
}

std::int32_t CKvBodyRep::GetLayers(std::vector<std::int32_t>& layers) const {
  layers.clear();
  for (const CKvRep* rep = this; rep != nullptr; rep = rep->GetParent()) {
    // Preset to -1, so a node that sets no layer adds nothing. The body's own layer comes first,
    // the root's last.
    std::int32_t layer = -1;
    rep->GetLayer(layer);
    if (layer >= 0) layers.push_back(layer);
  }
  return layers.empty() ? kNoLayers : 1;
}
