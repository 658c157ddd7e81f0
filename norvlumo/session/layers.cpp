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
  if (number < 1) return;
  const auto isTaken = [&](std::string_view text) {
    return std::ranges::any_of(
        layers, [&](const Layer& layer) { return layer.number != number && layer.name == text; });
  };
  auto layer = std::ranges::find(layers, number, &Layer::number);
  if (layer == layers.end()) {
    const std::string numbered = "Layer " + std::to_string(number);
    std::string unique = numbered;
    for (int clash = 1; isTaken(unique); ++clash) unique = numbered + "_" + std::to_string(clash);
    layer = layers.insert(layer, {number, std::move(unique)});
  }
  const std::string given = IsShortName(name) ? HostText(name) : "";
  if (layer->hasNameOfHost || given.empty() || isTaken(given)) return;
  layer->name = given;
  layer->hasNameOfHost = true;
}

}  // namespace norvlumo
