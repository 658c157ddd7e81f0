#include "norvlumo/module/cgr_interface.h"

#include "norvlumo/api/entities/bodies.h"
#include "norvlumo/api/rep_collection.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/module/operations.h"

using norvlumo::OnHeldDocument;

namespace {

// Its entity only tells the document.
template <typename Handle>
CKvWEntity* NewCgrHandle(CCatiaV5File& document) {
  auto handle = std::make_unique<Handle>();
  auto& entity = norvlumo::HandleAccess::Entity(*handle);
  entity = std::make_shared<CCatV5Entity>(document, norvlumo::EntityType::kNone);
  entity->isBound = true;
  return handle.release();
}

}  // namespace

int CKvWCATCgrInside::EnableVisualization() {
  return OnHeldDocument(*document_, norvlumo::EnableVisualization);
}

int CKvWCATCgrInside::SetBoundingSphere(const KvWBoundingSphere& sphere) {
  return OnHeldDocument(*document_, norvlumo::SetBoundingSphere, sphere);
}

// Meant: this one is traced.
int CKvWCATCgrInside::SetDefaultPlanesOff() {
  return norvlumo::Guarded(codes::kFailed, [&] { return norvlumo::SetDefaultPlanesOff({*document_, true}); });
}

int CKvWCATCgrInside::CreateKvWCGREntity(KvW_CGREntityType type, CKvWEntity*& entity) {
  constexpr CKvWEntity* (*kMakers[])(CCatiaV5File&) = {NewCgrHandle<CKvWCurve>, NewCgrHandle<CKvWSheetBody>,
                                                       NewCgrHandle<CKvWSolidBody>};
  return norvlumo::GuardedChange(*document_, codes::kFailed, [&] {
    if (type >= 0 && type < std::ssize(kMakers)) entity = kMakers[type](*document_);
    return 0;
  });
}

int CKvWCATCgrInside::RemoveEntity(CKvWEntity*& entity) {
  delete std::exchange(entity, nullptr);
  return 0;
}

int CKvWCATCgrInside::CreateKvWRepCollection(KvWRepCollection*& collection) {
  return norvlumo::GuardedChange(*document_, codes::kFailed, [&] {
    auto made = std::make_unique<KvWRepCollection>(nullptr);
    made->Begin(*document_);
    collection = made.release();
    return 0;
  });
}

int CKvWCATCgrInside::RemoveRepCollection(KvWRepCollection*& collection) {
  delete std::exchange(collection, nullptr);
  return 0;
}
