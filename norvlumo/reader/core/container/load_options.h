// What is loaded of a document when it is opened.
#pragma once

#include <cstdint>

#include "norvlumo/api/export.h"

struct LoadOptionsStruct {
  std::int32_t loadAnnotations = 0;
  std::int32_t loadMaterials = 0;
  std::int32_t loadConnections = 0;  // of an assembly
  std::int32_t loadSelectionSets = 0;
  std::int32_t option4 = 0;  // carried only
  std::int32_t loadCgr = 0;
  std::int32_t cgrDirectoryMode = 1;  // how CGR data is located
  std::int32_t option7 = 0;           // a product's scenes
  std::int32_t loadGeometry = 1;
  std::int32_t loadFeatures = 0;
  std::int32_t showFilter = -1;  // what a traversal visits: 0 hidden entities, 2 all, else those shown
  std::int32_t option11 = 0;     // folds two-byte UTF-8 of the Latin-1 range into single bytes
  std::int32_t option12 = 0;     // a product's constraints

  void Reset() { *this = {}; }
};

// The process-wide defaults, for documents that are opened without options.
NORVLUMO_API LoadOptionsStruct& DefaultLoadOptions();

inline std::int32_t GetDefaultLoadAnnotations() { return DefaultLoadOptions().loadAnnotations; }
inline std::int32_t GetDefaultLoadMaterials() { return DefaultLoadOptions().loadMaterials; }
inline std::int32_t GetDefaultLoadConnections() { return DefaultLoadOptions().loadConnections; }
inline std::int32_t GetDefaultLoadSelectionSets() { return DefaultLoadOptions().loadSelectionSets; }
inline std::int32_t GetDefaultOption4() { return DefaultLoadOptions().option4; }
inline std::int32_t GetDefaultLoadCgr() { return DefaultLoadOptions().loadCgr; }
inline std::int32_t GetDefaultCgrDirectoryMode() { return DefaultLoadOptions().cgrDirectoryMode; }
inline std::int32_t GetDefaultOption7() { return DefaultLoadOptions().option7; }
inline std::int32_t GetDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry != 0; }
inline std::int32_t GetDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures; }
inline std::int32_t GetDefaultShowFilter() { return DefaultLoadOptions().showFilter; }
inline std::int32_t GetDefaultOption11() { return DefaultLoadOptions().option11; }
inline std::int32_t GetDefaultOption12() { return DefaultLoadOptions().option12; }

inline void SetDefaultLoadAnnotations(std::int32_t value) { DefaultLoadOptions().loadAnnotations = value; }
inline void SetDefaultLoadMaterials(std::int32_t value) { DefaultLoadOptions().loadMaterials = value; }
inline void SetDefaultLoadConnections(std::int32_t value) { DefaultLoadOptions().loadConnections = value; }
inline void SetDefaultLoadSelectionSets(std::int32_t value) {
  DefaultLoadOptions().loadSelectionSets = value;
}
inline void SetDefaultOption4(std::int32_t value) { DefaultLoadOptions().option4 = value; }
inline void SetDefaultLoadCgr(std::int32_t value) { DefaultLoadOptions().loadCgr = value; }
inline void SetDefaultCgrDirectoryMode(std::int32_t value) { DefaultLoadOptions().cgrDirectoryMode = value; }
inline void SetDefaultOption7(std::int32_t value) { DefaultLoadOptions().option7 = value; }
inline void SetDefaultShowFilter(std::int32_t value) { DefaultLoadOptions().showFilter = value; }
inline std::int32_t SetDefaultOption11(std::int32_t value) { return DefaultLoadOptions().option11 = value; }
inline void SetDefaultOption12(std::int32_t value) { DefaultLoadOptions().option12 = value; }

inline std::int32_t EnableDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry = 1; }
inline std::int32_t DisableDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry = 0; }
inline std::int32_t EnableDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures = 1; }
inline std::int32_t DisableDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures = 0; }
