#include "norvlumo/reader/brep/entity_context.h"

#include "norvlumo/format/lasting.h"
#include "norvlumo/reader/core/spec/spec_object.h"

namespace {

CKvVisitorFactory* defaultVisitorFactory = nullptr;
CKvCallback* defaultCallback = nullptr;

}  // namespace

CKvVisitorFactory* GetDefaultVisitorFactory() { return defaultVisitorFactory; }
CKvVisitorFactory* SetDefaultVisitorFactory(CKvVisitorFactory* factory) {
  return std::exchange(defaultVisitorFactory, factory);
}
CKvCallback* GetDefaultCallback() { return defaultCallback; }
CKvCallback* SetDefaultCallback(CKvCallback* callback) { return std::exchange(defaultCallback, callback); }

EntityContext& EntityContext::None() {
  struct EmptyDocument : EntityContext {
    const V5ContainerStruct& GetRecord() const override { return record; }
    V5ContainerStruct record;
  };
  static norvlumo::Lasting<EmptyDocument> none;
  return *none;
}

std::int32_t EntityFeatures::IsFeatureVisible(CKvSpecObject* feature) {
  return CKvSpecObject::IsShown(feature);
}

EntityFeatures& EntityContext::GetEntityFeatures() {
  static norvlumo::Lasting<EntityFeatures> none;
  return *none;
}

CellNaming& EntityContext::GetCellNaming() {
  static norvlumo::Lasting<CellNaming> none;
  return *none;
}
