// What is loaded of a document when it is opened.
#pragma once

#include <cstdint>

#include "norvlumo/api/export.h"

struct LoadOptionsStruct {
  std::int32_t loadAnnotations = 0;
  std::int32_t loadMaterials = 0;
  std::int32_t loadConnections = 0;  // of an assembly
  std::int32_t loadSelectionSets = 0;
  std::int32_t loadCgrAnnotations = 0;
  std::int32_t loadCgr = 0;
  std::int32_t cgrDirectoryMode = 1;  // how CGR data is located
  std::int32_t loadScenes = 0;        // of a product
  std::int32_t loadGeometry = 1;
  std::int32_t loadFeatures = 0;
  std::int32_t showFilter = -1;      // what a traversal visits: 0 hidden entities, 2 all, else those shown
  std::int32_t foldLatin1 = 0;       // texts give two-byte UTF-8 of the Latin-1 range as single bytes
  std::int32_t loadConstraints = 0;  // of a product

  void Reset() { *this = {}; }
  friend bool operator==(const LoadOptionsStruct&, const LoadOptionsStruct&) = default;
};

// The process-wide defaults, for documents that are opened without options.
NORVLUMO_API LoadOptionsStruct& DefaultLoadOptions();

inline std::int32_t GetDefaultLoadAnnotations() { return DefaultLoadOptions().loadAnnotations; }
inline std::int32_t GetDefaultLoadMaterials() { return DefaultLoadOptions().loadMaterials; }
inline std::int32_t GetDefaultLoadConnections() { return DefaultLoadOptions().loadConnections; }
inline std::int32_t GetDefaultLoadSelectionSets() { return DefaultLoadOptions().loadSelectionSets; }
inline std::int32_t GetDefaultLoadCgrAnnotations() { return DefaultLoadOptions().loadCgrAnnotations; }
inline std::int32_t GetDefaultLoadCgr() { return DefaultLoadOptions().loadCgr; }
inline std::int32_t GetDefaultCgrDirectoryMode() { return DefaultLoadOptions().cgrDirectoryMode; }
inline std::int32_t GetDefaultLoadScenes() { return DefaultLoadOptions().loadScenes; }
inline std::int32_t GetDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry != 0; }
inline std::int32_t GetDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures; }
inline std::int32_t GetDefaultShowFilter() { return DefaultLoadOptions().showFilter; }
inline std::int32_t GetDefaultFoldLatin1() { return DefaultLoadOptions().foldLatin1; }
inline std::int32_t GetDefaultLoadConstraints() { return DefaultLoadOptions().loadConstraints; }

inline void SetDefaultLoadAnnotations(std::int32_t value) { DefaultLoadOptions().loadAnnotations = value; }
inline void SetDefaultLoadMaterials(std::int32_t value) { DefaultLoadOptions().loadMaterials = value; }
inline void SetDefaultLoadConnections(std::int32_t value) { DefaultLoadOptions().loadConnections = value; }
inline void SetDefaultLoadSelectionSets(std::int32_t value) {
  DefaultLoadOptions().loadSelectionSets = value;
}
inline void SetDefaultLoadCgrAnnotations(std::int32_t value) {
  DefaultLoadOptions().loadCgrAnnotations = value;
}
inline void SetDefaultLoadCgr(std::int32_t value) { DefaultLoadOptions().loadCgr = value; }
inline void SetDefaultCgrDirectoryMode(std::int32_t value) { DefaultLoadOptions().cgrDirectoryMode = value; }
inline void SetDefaultLoadScenes(std::int32_t value) { DefaultLoadOptions().loadScenes = value; }
inline void SetDefaultShowFilter(std::int32_t value) { DefaultLoadOptions().showFilter = value; }
inline std::int32_t SetDefaultFoldLatin1(std::int32_t value) {
  return DefaultLoadOptions().foldLatin1 = value;
}
inline void SetDefaultLoadConstraints(std::int32_t value) { DefaultLoadOptions().loadConstraints = value; }

inline std::int32_t EnableDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry = 1; }
inline std::int32_t DisableDefaultLoadGeometry() { return DefaultLoadOptions().loadGeometry = 0; }
inline std::int32_t EnableDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures = 1; }
inline std::int32_t DisableDefaultLoadFeatures() { return DefaultLoadOptions().loadFeatures = 0; }
