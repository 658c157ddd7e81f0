// What is loaded of a document when it is opened.
#pragma once

#include <cstdint>

struct LoadOptionsStruct {
  std::int32_t loadAnnotations = 0;
  std::int32_t loadMaterials = 0;
  std::int32_t loadConnections = 0;  // of an assembly
  std::int32_t loadSelectionSets = 0;
  std::int32_t option4 = 0;  // carried only
  std::int32_t loadCgr = 0;
  std::int32_t cgrDirectoryMode = 1;  // how CGR data is located
  std::int32_t option7 = 0;           // carried only
  std::int32_t loadGeometry = 1;
  std::int32_t loadFeatures = 0;
  std::int32_t showFilter = -1;  // what a traversal visits: 0 hidden entities, 2 all, else those shown
  std::int32_t option11 = 0;     // folds two-byte UTF-8 of the Latin-1 range into single bytes
  std::int32_t option12 = 0;     // carried only

  void Reset() { *this = {}; }
};

// The process-wide defaults, for documents that are opened without options.
const LoadOptionsStruct& DefaultLoadOptions();

std::int32_t GetDefaultLoadAnnotations();
std::int32_t GetDefaultLoadMaterials();
std::int32_t GetDefaultLoadConnections();
std::int32_t GetDefaultLoadSelectionSets();
std::int32_t GetDefaultOption4();
std::int32_t GetDefaultLoadCgr();
std::int32_t GetDefaultCgrDirectoryMode();
std::int32_t GetDefaultOption7();
std::int32_t GetDefaultLoadGeometry();  // 0 or 1
std::int32_t GetDefaultLoadFeatures();
std::int32_t GetDefaultShowFilter();
std::int32_t GetDefaultOption11();
std::int32_t GetDefaultOption12();

void SetDefaultLoadAnnotations(std::int32_t value);
void SetDefaultLoadMaterials(std::int32_t value);
void SetDefaultLoadConnections(std::int32_t value);
void SetDefaultLoadSelectionSets(std::int32_t value);
void SetDefaultOption4(std::int32_t value);
void SetDefaultLoadCgr(std::int32_t value);
void SetDefaultCgrDirectoryMode(std::int32_t value);
void SetDefaultOption7(std::int32_t value);
void SetDefaultShowFilter(std::int32_t value);
std::int32_t SetDefaultOption11(std::int32_t value);
void SetDefaultOption12(std::int32_t value);

std::int32_t EnableDefaultLoadFeatures();
std::int32_t DisableDefaultLoadFeatures();
std::int32_t EnableDefaultLoadGeometry();
std::int32_t DisableDefaultLoadGeometry();
