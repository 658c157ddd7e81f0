// A scene as its host made it, with the instances as they were then. It is written when the product is
// closed, since it names them by their object numbers.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/api/values/views.h"
#include "norvlumo/records/graphic_properties.h"

namespace norvlumo {

// The product, a component or a sub-component.
struct SceneInstance {
  static constexpr int kWhole = -1;  // in place of a sub-component

  int component;
  int place;  // among the instances of the component's file
  int parent;
  std::vector<int> children = {};
  GraphicStyle style = {};
  bool isShown = true;
  std::optional<KvWTransform> position = {};
  bool isActive = false;
};

struct Scene {
  KvWScene said;
  std::vector<SceneInstance> instances = {};
  std::vector<int> firsts = {};  // of each component, where it stands among them; its sub-components follow
};

}  // namespace norvlumo
