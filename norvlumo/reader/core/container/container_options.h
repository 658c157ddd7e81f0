// The load options of one document, each by its name.
#pragma once

#include <cstdint>

#include "norvlumo/reader/core/container/container_record.h"

// Reads and writes the load options of a document record through small inline functions, one field
// each. Callers need not know whether an option lies in the options struct or directly in the
// record. Setters that take a value store it without a check, so a getter returns exactly what was
// last stored.
inline std::int32_t GetContainerLoadFeatures(const V5ContainerStruct& record) {
  return record.options.loadFeatures;
}
inline std::int32_t GetContainerLoadGeometry(const V5ContainerStruct& record) {
  return record.options.loadGeometry;
}
inline std::int32_t GetContainerLoadCgr(const V5ContainerStruct& record) { return record.options.loadCgr; }
inline std::int32_t GetContainerLoadAnnotations(const V5ContainerStruct& record) {
  return record.options.loadAnnotations;
}
inline std::int32_t GetContainerLoadMaterials(const V5ContainerStruct& record) {
  return record.options.loadMaterials;
}
inline std::int32_t GetContainerLoadCgrAnnotations(const V5ContainerStruct& record) {
  return record.options.loadCgrAnnotations;
}
// This flag lies in the record itself, not in its options struct, and is a bool where those are
// integers.
inline bool GetContainerDrawingFlag(const V5ContainerStruct& record) { return record.drawing; }
inline std::int32_t GetContainerLoadSelectionSets(const V5ContainerStruct& record) {
  return record.options.loadSelectionSets;
}
inline std::int32_t GetContainerLoadConnections(const V5ContainerStruct& record) {
  return record.options.loadConnections;
}
inline std::int32_t GetContainerLoadConstraints(const V5ContainerStruct& record) {
  return record.options.loadConstraints;
}
inline std::int32_t GetContainerLoadScenes(const V5ContainerStruct& record) {
  return record.options.loadScenes;
}
inline std::int32_t GetContainerCgrDirectoryMode(const V5ContainerStruct& record) {
  return record.options.cgrDirectoryMode;
}
// Kept beside the drawing flag in the record, so copying the options struct alone does not carry
// it over.
inline bool GetContainerSkipPreview(const V5ContainerStruct& record) { return record.skipPreview; }
inline std::int32_t GetContainerShowFilter(const V5ContainerStruct& record) {
  return record.options.showFilter;
}

// Features and geometry are switched by pairs of functions that store 1 or 0, so no other value
// gets in this way.
inline void EnableContainerLoadFeatures(V5ContainerStruct& record) { record.options.loadFeatures = 1; }
inline void DisableContainerLoadFeatures(V5ContainerStruct& record) { record.options.loadFeatures = 0; }
inline void EnableContainerLoadGeometry(V5ContainerStruct& record) { record.options.loadGeometry = 1; }
inline void DisableContainerLoadGeometry(V5ContainerStruct& record) { record.options.loadGeometry = 0; }
// The value comes before the record in the setters that take one. It is stored as given, and its
// meaning is left to the code that reads the option.
inline void SetContainerLoadCgr(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadCgr = value;
}
inline void SetContainerLoadAnnotations(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadAnnotations = value;
}
inline void SetContainerLoadMaterials(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadMaterials = value;
}
// Takes no value and can only switch the option on; unlike features and geometry, it has no
// counterpart here that stores 0.
inline void SetContainerLoadCgrAnnotations(V5ContainerStruct& record) {
  record.options.loadCgrAnnotations = 1;
}
// Also works in one direction: calling it again changes nothing, and no function here sets the
// flag back to false.
inline void SetContainerDrawingFlag(V5ContainerStruct& record) { record.drawing = true; }
inline void SetContainerLoadSelectionSets(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadSelectionSets = value;
}
inline void SetContainerLoadConnections(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadConnections = value;
}
inline void SetContainerLoadConstraints(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadConstraints = value;
}
inline void SetContainerLoadScenes(std::int32_t value, V5ContainerStruct& record) {
  record.options.loadScenes = value;
}
inline void SetContainerCgrDirectoryMode(std::int32_t value, V5ContainerStruct& record) {
  record.options.cgrDirectoryMode = value;
}
// Takes a bool, so unlike the drawing flag it can be switched off again.
inline void SetContainerSkipPreview(bool value, V5ContainerStruct& record) { record.skipPreview = value; }
inline void SetContainerShowFilter(std::int32_t value, V5ContainerStruct& record) {
  record.options.showFilter = value;
}
