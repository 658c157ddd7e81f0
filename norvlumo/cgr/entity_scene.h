// The scene graph that the visual records of entities make: of a CGR document, and of a part.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "norvlumo/cgr/scene_nodes.h"

class CCatiaV5File;

namespace norvlumo {

// The collection of a body or an entity of a part.
struct FeatureNode {
  int feature = 0;
  std::optional<int> layer = {};
  const MaterialLook* material = nullptr;
  bool isInner = false;  // the one inside that of a cloud, which stands for no feature
  std::size_t childCount = 0;
  std::vector<const CgrVisualRecord*> records = {};
};

// All records in one collection.
void WriteBodyListRecords(SceneWriter& scene, const CCatiaV5File& document);
// The nodes stand depth first, and begin with the root.
void WriteNodeTreeRecords(SceneWriter& scene, const CCatiaV5File& part, std::span<const FeatureNode> nodes,
                          const CurveCellsById& edges);

}  // namespace norvlumo
