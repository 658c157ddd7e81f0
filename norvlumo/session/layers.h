// Layers and the filters that choose among them.
#pragma once

#include <string>
#include <vector>

#include "norvlumo/format/release.h"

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

// Those that every document with layers starts with.
std::vector<Layer> StandardLayers();
std::vector<LayerFilter> StandardFilters(Release release);
// A number above 1 that no layer has yet gets one, with a name of its own; layer 1 can be renamed. The name
// is the host's: one that is empty or too long counts as none.
void AddLayer(std::vector<Layer>& layers, int number, const char* name);

}  // namespace norvlumo
