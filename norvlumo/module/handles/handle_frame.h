// How every handle creates its entity. A class gives what is its own: the trace of its arguments, the work,
// the journal entry.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "norvlumo/api/entities/entity.h"
#include "norvlumo/api/result_codes.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/entity.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo {

struct HandleAccess {
  static std::shared_ptr<CCatV5Entity>& Entity(CKvWEntity& handle) { return handle.entity_; }
};

inline constexpr int kNoEntity = -1;
inline constexpr int kCreatedBefore = -12003;

// The name of a new entity. Most journal entries have it as the host gave it, some as it was stored.
struct EntityName {
  const char* given;
  bool isJournalledAsStored = false;
};

inline void TraceVector(const char* label, const KvWVector& vector) {
  Trace("%s: %14.8f %14.8f %14.8f\n", label, vector.x, vector.y, vector.z);
}

//   trace()                         the call and its arguments, without the name
//   create(entity, name)            creates the entity, gives its id or a negative code
//   journal(name, result, document)
template <typename Entity, typename TraceCall, typename Create, typename Journal>
int CreateEntity(CKvWEntity& handle, const EntityName& name, const TraceCall& trace, const Create& create,
                 const Journal& journal) noexcept {
  return Guarded(codes::kFailed, [&] {
    std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(handle);
    const bool inSession = g_bEntityInterfaceMode == 0;
    if (inSession) {
      trace();
      Trace("EntityName: %s\n", OrNull(name.given));
      CCatiaV5File& document = WorkDocument();
      auto* part = dynamic_cast<CCatV5Part*>(&document);
      if (part == nullptr) {
        if (document.IsJournalOn()) journal(name.given, kNoEntity, document);
        return TraceReturn(kNoEntity);
      }
      entity = std::make_shared<Entity>(*part);
    } else {
      if (entity == nullptr || entity->Document() == nullptr) return kNoEntity;
      if (std::exchange(entity->isCreated, true)) return kCreatedBefore;
    }

    CCatiaV5File& document = *entity->Document();
    const std::string text = name.given == nullptr ? "" : DuplicateTextBlankControls(name.given);
    const char* stored = text.empty() ? nullptr : text.c_str();
    const int result = Guarded(codes::kFailed, [&] { return create(static_cast<Entity&>(*entity), stored); });
    if (document.IsJournalOn()) journal(name.isJournalledAsStored ? stored : name.given, result, document);
    if (inSession) TraceReturn(result);
    if (result < 0) entity = nullptr;
    return result;
  });
}

// A handle of a document interface, for one entity in one of the part's bodies.
template <typename Handle, typename Entity>
std::unique_ptr<CKvWEntity> MakeBoundHandle(CCatV5Part& part, int body) {
  auto handle = std::make_unique<Handle>();
  auto entity = std::make_shared<Entity>(part, body);
  entity->isBound = true;
  HandleAccess::Entity(*handle) = std::move(entity);
  return handle;
}

}  // namespace norvlumo
