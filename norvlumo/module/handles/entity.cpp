#include "norvlumo/api/entities/entity.h"

#include <string_view>

#include "norvlumo/api/result_codes.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/entity.h"

using norvlumo::Trace;

namespace {

// Runs an operation on a handle's entity.
template <typename Work>
int OnEntity(const std::shared_ptr<CCatV5Entity>& entity, const Work& work) noexcept {
  if (entity == nullptr || entity->Document() == nullptr) return -1;
  return norvlumo::Guarded(codes::kFailed, [&] { return work(*entity); });
}

// And traces it when it is done, with the class of the handle. Entities of document interfaces leave no
// trace.
template <typename Work, typename TraceCall>
int OnEntity(const std::shared_ptr<CCatV5Entity>& entity, const Work& work, const TraceCall& trace) noexcept {
  const int result = OnEntity(entity, work);
  if (entity != nullptr && !entity->isBound) {
    trace(entity->HandleClass());
    norvlumo::TraceReturn(result);
  }
  return result;
}

template <typename Annotation>
int Annotate(const std::shared_ptr<CCatV5Entity>& entity, Annotation* annotation, const char* kind) noexcept {
  return OnEntity(
      entity, [&](CCatV5Entity& annotated) { return annotated.SetAnnotation(annotation); },
      [&](const char* handle) { Trace("%s::SetAnnotation - %s\n", handle, kind); });
}

}  // namespace

CKvWEntity::CKvWEntity() = default;
CKvWEntity::~CKvWEntity() = default;

int CKvWEntity::SetColor(const KvWColor& color) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.SetColor(color); },
      [&](const char* handle) {
        Trace("%s::SetColor\nColor: %d %d %d\n", handle, color.r, color.g, color.b);
      });
}

int CKvWEntity::SetCurveLineType(const int& lineType) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.SetCurveLineType(lineType); },
      [&](const char* handle) { Trace("%s::SetCurveLineType\nLineType: %d \n", handle, lineType); });
}

int CKvWEntity::SetCurveLineThickness(const int& thickness) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.SetCurveLineThickness(thickness); },
      [&](const char* handle) {
        Trace("%s::SetCurveLineThickness\nLineThickness: %d \n", handle, thickness);
      });
}

int CKvWEntity::SetLayer(int layer, const char* name) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.SetLayer(layer, name); },
      [&](const char* handle) { Trace("%s::SetLayer\nLayer: %d\n", handle, layer); });
}

int CKvWEntity::SetVisibility(KvWVisibility visibility) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.SetVisibility(visibility); },
      [&](const char* handle) { Trace("%s::SetVisibility\nVisibility: %d\n", handle, visibility); });
}

int CKvWEntity::AddToSelectionSet(const int& set) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.AddToSelectionSet(set); },
      [&](const char* handle) { Trace("%s::AddToSelectionSet\n", handle); });
}

int CKvWEntity::SetPublication(const char* name) {
  const bool isName = name != nullptr && *name != '\0' && std::string_view(name).size() <= 255;
  const int result = OnEntity(
      entity_,
      [&](CCatV5Entity& entity) { return isName ? entity.SetPublication(name) : codes::kBadPublicationName; },
      [&](const char* handle) {
        Trace("%s::SetPublication - Pub Name : %s \n", handle, norvlumo::OrNull(name));
      });
  return isName ? result : codes::kBadPublicationName;
}

int CKvWEntity::SetParameter(const KvWParameter& parameter) {
  return OnEntity(entity_, [&](CCatV5Entity& entity) { return entity.SetParameter(parameter); });
}

int CKvWEntity::SetMaterial(KvWMaterialGeneric* material) {
  return OnEntity(entity_, [&](CCatV5Entity& entity) {
    const int type = material == nullptr ? 0 : material->GetType();
    const auto* full = dynamic_cast<const KvWMaterial*>(material);
    const auto* link = dynamic_cast<const KvWMaterialAsLink*>(material);
    if (type == 1 && full != nullptr) return entity.SetMaterial(*full);
    if (type == 2 && link != nullptr) return entity.SetMaterialLink(*link);
    return -1;
  });
}

// The kinds are spelled as they always were.
int CKvWEntity::SetAnnotation(KvWDrwDatumElement* annotation) {
  return Annotate(entity_, annotation, "DatumElement");
}
int CKvWEntity::SetAnnotation(KvWDrwDatumTarget* annotation) {
  return Annotate(entity_, annotation, "DatumTarget");
}
int CKvWEntity::SetAnnotation(KvWDrwFlagNote* annotation) {
  return Annotate(entity_, annotation, "FLagNote");
}
int CKvWEntity::SetAnnotation(KvWDrwGeometricalTolerance* annotation) {
  return Annotate(entity_, annotation, "GeometericalTolerance");
}
int CKvWEntity::SetAnnotation(KvWDrwNoteObjectAttribute* annotation) {
  return Annotate(entity_, annotation, "NOA");
}
int CKvWEntity::SetAnnotation(KvWDrwRoughness* annotation) {
  return Annotate(entity_, annotation, "Roughness");
}
int CKvWEntity::SetAnnotation(KvWDrwText* annotation) { return Annotate(entity_, annotation, "Text"); }
