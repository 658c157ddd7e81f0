// The layers and layer filters of a part.
#include <algorithm>

#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/standard_container.h"
#include "norvlumo/part/part_document.h"

using norvlumo::Layer;

int CCatV5Part::WriteLayerRecords() {
  layers.push_back({0, ""});
  layers.push_back({1, "Basic geometry"});
  return 0;
}

int CCatV5Part::WriteLayersFilterRecords() {
  filters.push_back({"None", ""});
  filters.push_back({"All", "*"});
  filters.push_back({"Current", "$"});
  return 0;
}

void CCatV5Part::CreateStandardLayersAndFilters() {
  WriteLayerRecords();
  WriteLayersFilterRecords();
}

int CCatV5Part::AddLayer(int number, const char* name) {
  const auto isUsed = [this](std::string_view text) {
    return std::ranges::any_of(layers, [&](const Layer& layer) { return layer.name == text; });
  };
  if (number == 1 && name != nullptr) {
    layers.at(1).name = name;
  } else if (number > 1 && std::ranges::find(layers, number, &Layer::number) == layers.end()) {
    const std::string numbered = "Layer " + std::to_string(number);
    const std::string wanted = name == nullptr || isUsed(name) ? numbered : name;
    std::string unique = wanted;
    for (int clash = 1; isUsed(unique); ++clash) unique = wanted + "_" + std::to_string(clash);
    layers.push_back({number, std::move(unique)});
  }
  return 0;
}

void CCatV5Part::WriteStandardStream() { norvlumo::WriteContainer<CStdCont>(*this, layers, filters); }
