#include "norvlumo/session/layers.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "norvlumo/session/host_text.h"

namespace norvlumo {

std::vector<Layer> StandardLayers() { return {{0, "General"}, {1, "Basic geometry"}}; }
std::vector<LayerFilter> StandardFilters(Release release) {
  std::vector<LayerFilter> filters{{"All", "*"}, {"Current", "$"}};
  if (release < kR14) filters.insert(filters.begin(), {"None", ""});
  return filters;
}

void AddLayer(std::vector<Layer>& layers, int number, const char* name) {
  const auto isUsed = [&](std::string_view text) {
    return std::ranges::any_of(layers, [&](const Layer& layer) { return layer.name == text; });
  };
  const std::string given = IsShortName(name) ? HostText(name) : "";
  if (number == 1 && !given.empty()) {
    layers.at(1).name = given;
  } else if (number > 1 && std::ranges::find(layers, number, &Layer::number) == layers.end()) {
    const std::string numbered = "Layer " + std::to_string(number);
    const std::string wanted = given.empty() || isUsed(given) ? numbered : given;
    std::string unique = wanted;
    for (int clash = 1; isUsed(unique); ++clash) unique = wanted + "_" + std::to_string(clash);
    layers.push_back({number, std::move(unique)});
  }
}

}  // namespace norvlumo
