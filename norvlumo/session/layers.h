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
  bool hasNameOfHost = false;
};

struct LayerFilter {
  std::string name;
  std::string expression;  // such as (Layer=2 + Layer=4)
};

// Those that every document with layers starts with.
std::vector<Layer> StandardLayers();
std::vector<LayerFilter> StandardFilters(Release release);
// A number that no layer has yet gets one, with a name of its own. The first name that the host gives a layer
// takes its place; one that is empty, too long or that of another layer counts as none. Layer 0 keeps its
// own.
void AddLayer(std::vector<Layer>& layers, int number, const char* name);

}  // namespace norvlumo
