// Layers and the filters that choose among them.
#pragma once

#include <string>

namespace norvlumo {

// Layers 0 and 1 exist in every part.
struct Layer {
  int number = 0;
  std::string name;
};

struct LayerFilter {
  std::string name;
  std::string expression;  // such as (Layer=2 + Layer=4)
};

}  // namespace norvlumo
