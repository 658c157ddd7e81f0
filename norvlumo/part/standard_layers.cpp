// The layers and layer filters of a part.
#include "norvlumo/containers/standard_container.h"
#include "norvlumo/part/part_document.h"

int CCatV5Part::WriteLayerRecords() {
  layers = norvlumo::StandardLayers();
  return 0;
}

int CCatV5Part::WriteLayersFilterRecords() {
  filters = norvlumo::StandardFilters(release);
  return 0;
}

void CCatV5Part::CreateStandardLayersAndFilters() {
  WriteLayerRecords();
  WriteLayersFilterRecords();
}

int CCatV5Part::AddLayer(int number, const char* name) {
  norvlumo::AddLayer(layers, number, name);
  return 0;
}

void CCatV5Part::WriteStandardStream() { CStdCont(layers, filters).Write(*this); }
