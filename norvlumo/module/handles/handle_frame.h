// How every handle creates its entity, and reaches it afterwards. A class gives what is its own: the trace of
// its arguments, the work, the journal entry.
#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/entities/entity.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/entity.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo {

struct HandleAccess {
  static std::shared_ptr<CCatV5Entity>& Entity(CKvWEntity& handle) { return handle.entity_; }
};

inline constexpr int kNoEntity = -1;

inline bool IsSessionMode() { return g_bEntityInterfaceMode == 0; }

// Whether a document interface gave the handle. Such a handle keeps its document, all others serve the work
// document.
inline bool IsBound(const std::shared_ptr<CCatV5Entity>& entity) {
  return entity != nullptr && entity->isBound;
}
inline bool IsOfSession(const std::shared_ptr<CCatV5Entity>& entity) {
  return IsSessionMode() && !IsBound(entity);
}

// ---- Arguments ----

// A host's ids. A missing array counts as ids that name nothing.
inline std::span<const int> HostIds(int count, const int* ids) {
  static constexpr int kNothing[2] = {};
  return ids == nullptr ? HostItems(kNothing, std::min(count, 2)) : HostItems(ids, count);
}

// A name as entities get it: null for none, and with blanks for its control bytes.
class BlankedName {
public:
  explicit BlankedName(const char* given) : text_(HostText(given)) {}
  operator const char*() const { return text_.empty() ? nullptr : text_.c_str(); }

private:
  std::string text_;
};

// ---- Creation ----

// In what the kinds differ.
struct CreationForm {
  bool hasName = true;
  bool journalsStoredName = false;  // else as the host gave it
  bool isTraced = true;             // in a handle of the session
  bool tracesFailure = true;        // the result of an entity that was refused
  bool keepsFailedEntity = false;   // a handle of a document interface then counts as used, not as empty
};

// What a refusal leaves in a handle. One that was bound stays so: an empty one would serve the work document.
inline std::shared_ptr<CCatV5Entity> AfterRefusal(const CCatV5Entity& refused) {
  static CCatV5Entity ofNoDocument;
  return refused.isBound ? std::shared_ptr<CCatV5Entity>(std::shared_ptr<void>(), &ofNoDocument) : nullptr;
}

//   trace()                         the call and its arguments, without the name
//   create(entity, name)            creates the entity, gives its id or a negative code
//   journal(name, result, document)
template <typename Entity, typename TraceCall, typename Create, typename Journal>
int CreateEntity(CKvWEntity& handle, const char* name, const CreationForm& form, const TraceCall& trace,
                 const Create& create, const Journal& journal) noexcept {
  return Guarded(codes::kFailed, [&] {
    std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(handle);
    const bool isOfSession = IsOfSession(entity);
    const bool isTraced = isOfSession && form.isTraced && GetSessionLogFile() != nullptr;
    if (isTraced) trace();
    if (isTraced && form.hasName) Trace("EntityName: %s\n", OrNull(name));
    if (!isOfSession && (entity == nullptr || entity->Document() == nullptr)) return kNoEntity;
    CCatiaV5File& document = isOfSession ? WorkDocument() : *entity->Document();
    return GuardedChange(document, codes::kFailed, [&] {
      if (isOfSession) {
        auto* part = dynamic_cast<CCatV5Part*>(&document);
        if (part == nullptr) {
          if (document.IsJournalOn()) journal(name, kNoEntity, document);
          return isTraced ? TraceReturn(kNoEntity) : kNoEntity;
        }
        entity = std::make_shared<Entity>(*part);
      } else {
        if (dynamic_cast<Entity*>(entity.get()) == nullptr) return kNoEntity;  // of a CGR document
        if (std::exchange(entity->isCreated, true)) return codes::kCreatedBefore;
      }

      const BlankedName stored(name);
      const int result = GuardedChange(document, codes::kFailed,
                                       [&] { return create(static_cast<Entity&>(*entity), stored); });
      // A handle that does not suit its body has made no call.
      if (document.IsJournalOn() && result != codes::kUnsuitableBody) {
        journal(form.journalsStoredName ? stored : name, result, document);
      }
      if (isTraced && (result >= 0 || form.tracesFailure)) TraceReturn(result);
      if (result < 0 && !form.keepsFailedEntity) entity = AfterRefusal(*entity);
      return result;
    });
  });
}

// The same for what has no name: create(entity) and journal(result, document).
template <typename Entity, typename TraceCall, typename Create, typename Journal>
int CreateUnnamed(CKvWEntity& handle, const TraceCall& trace, const Create& create, const Journal& journal,
                  bool keepsFailedEntity = true) noexcept {
  return CreateEntity<Entity>(
      handle, nullptr, {.hasName = false, .keepsFailedEntity = keepsFailedEntity}, trace,
      [&](Entity& entity, const char*) { return create(entity); },
      [&](const char*, int result, CCatiaV5File& document) { journal(result, document); });
}

// A handle of a document interface, for one entity; in one of the part's bodies, if it is of a kind that has
// one.
template <typename Handle, typename Entity>
std::unique_ptr<CKvWEntity> MakeBoundHandle(CCatV5Part& part, int body) {
  auto handle = std::make_unique<Handle>();
  std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(*handle);
  if constexpr (std::is_constructible_v<Entity, CCatV5Part&, int>) {
    entity = std::make_shared<Entity>(part, body);
  } else {
    entity = std::make_shared<Entity>(part);
  }
  entity->isBound = true;
  return handle;
}

// ---- Later operations ----

// Runs an operation on a handle's entity.
template <typename Work>
int OnEntity(const std::shared_ptr<CCatV5Entity>& entity, const Work& work) noexcept {
  if (entity == nullptr || entity->Document() == nullptr) return kNoEntity;
  return GuardedChange(*entity->Document(), codes::kFailed, [&] { return work(*entity); });
}

// And traces it when it is done, with the class of the handle. Entities of document interfaces leave no
// trace.
template <typename Work, typename TraceCall>
int OnEntity(const std::shared_ptr<CCatV5Entity>& entity, const Work& work, const TraceCall& trace) noexcept {
  const int result = OnEntity(entity, work);
  if (entity != nullptr && !entity->isBound) {
    trace(entity->HandleClass());
    TraceReturn(result);
  }
  return result;
}

// Runs an operation that needs no entity on the document of a handle's, or else on the work document.
template <typename Work>
int OnDocumentOf(const std::shared_ptr<CCatV5Entity>& entity, const Work& work) noexcept {
  if (entity != nullptr && entity->Document() == nullptr) return kNoEntity;
  return Guarded(codes::kFailed, [&] {
    CCatiaV5File& document = entity != nullptr ? *entity->Document() : WorkDocument();
    return GuardedChange(document, codes::kFailed, [&] { return work(document); });
  });
}

// Runs work on a document that may write to the temporary file of meshes.
template <typename Work>
int TakeVisualData(CCatiaV5File& document, const Work& work) noexcept {
  return GuardedChange(document, codes::kFailed, [&] {
    try {
      return work();
    } catch (const WriteError&) {
      document.isTorn = true;
      return codes::kMainStepFailed;
    }
  });
}

// 0 when a document takes the tessellations of entities, else the code of its refusal.
inline int CheckForVisualData(const CCatiaV5File& document) {
  if (document.cgrOption) return codes::kNotWithCollections;
  return document.IsCgr() || (document.IsPart() && document.IsVisualizationEnabled()) ? 0 : -1;
}

}  // namespace norvlumo
