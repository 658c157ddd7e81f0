#include "norvlumo/reader/brep/entity_context.h"

EntityContext& EntityContext::None() {
  struct EmptyDocument : EntityContext {
    const V5ContainerStruct& GetRecord() const override { return record; }
    V5ContainerStruct record;
  };
  static EmptyDocument none;
  return none;
}

EntityFeatures& EntityContext::GetEntityFeatures() {
  static EntityFeatures none;
  return none;
}

CellNaming& EntityContext::GetCellNaming() {
  static CellNaming none;
  return none;
}
