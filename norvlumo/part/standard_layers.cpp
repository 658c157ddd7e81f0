// The layers and layer filters of a part.
#include "norvlumo/part/part_document.h"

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
