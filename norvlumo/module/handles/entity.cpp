#include "norvlumo/api/entities/entity.h"

#include "norvlumo/api/codes.h"
#include "norvlumo/entities/topology/drafts.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_text.h"

using norvlumo::EntityType;
using norvlumo::OnEntity;
using norvlumo::Trace;

namespace {

bool IsCloud(const CCatV5Entity& entity) {
  return entity.Type() == EntityType::kCloud || entity.Type() == EntityType::kCloudMesh;
}

// Axis systems and clouds leave no trace of how they are to look.
bool TracesLooks(const std::shared_ptr<CCatV5Entity>& entity) {
  return entity == nullptr || (entity->Type() != EntityType::kAxisSystem && !IsCloud(*entity));
}

template <typename Work, typename TraceCall>
int OnLooks(const std::shared_ptr<CCatV5Entity>& entity, const Work& work, const TraceCall& trace) noexcept {
  return TracesLooks(entity) ? OnEntity(entity, work, trace) : OnEntity(entity, work);
}

// Line type and thickness. Surfaces, the plane among them, trace both as those of edges.
void TraceLineStyle(const CCatV5Entity& entity, const char* style, int value) {
  const char* handle = entity.HandleClass();
  if (entity.Type() == EntityType::kSheetBody) {
    Trace("%s::SetEdge%s\nEdge%s: %d \n", handle, style, style, value);
  } else if (entity.Type() >= EntityType::kPlanarSurface && entity.Type() <= EntityType::kNamedPlane) {
    Trace("%s::SetEdge%s\nSetEdge%s: %d\n", handle, style, style, value);
  } else {
    Trace("%s::SetCurve%s\n%s: %d \n", handle, style, style, value);
  }
}

int SetLineStyle(const std::shared_ptr<CCatV5Entity>& entity, int (CCatV5Entity::*set)(int),
                 const char* style, int value) noexcept {
  return OnLooks(
      entity, [&](CCatV5Entity& styled) { return (styled.*set)(value); },
      [&](const char*) { TraceLineStyle(*entity, style, value); });
}

// The kinds as the log has always spelled them, in the order of AnnotationPointer.
constexpr const char* kKindsOnCurves[] = {"Text",      "FLagNote",     "NOA",        "GeometericalTolerance",
                                          "Roughness", "DatumElement", "DatumTarget"};
constexpr const char* kKindsOnCells[] = {"Text",      "FlagNote",     "NOA",        "GeometricalTolerance",
                                         "Roughness", "DatumElement", "DatumTarget"};

// That of a face or an edge curve goes to the one that the part made last. Faces trace 0 for its number.
int Annotate(const std::shared_ptr<CCatV5Entity>& entity, norvlumo::AnnotationPointer annotation) noexcept {
  const bool isFace = entity != nullptr && entity->Type() == norvlumo::EntityType::kFace;
  const bool isCell = isFace || (entity != nullptr && entity->Type() == norvlumo::EntityType::kEdgeCurve);
  int number = 0;
  const int result = OnEntity(
      entity,
      [&](CCatV5Entity& annotated) {
        number = isCell ? norvlumo::AddFaceEdgeAnnotation(
                              static_cast<norvlumo::BrepEntity&>(annotated).Part(), annotation)
                        : annotated.SetAnnotation(annotation);
        return isFace ? std::min(number, 0) : number;
      },
      [&](const char* handle) {
        Trace("%s::SetAnnotation - %s\n", handle,
              (isCell ? kKindsOnCells : kKindsOnCurves)[annotation.index()]);
      });
  return result < 0 ? result : number;
}

}  // namespace

CKvWEntity::CKvWEntity() = default;
CKvWEntity::~CKvWEntity() = default;

int CKvWEntity::SetColor(const KvWColor& color) {
  return OnLooks(
      entity_, [&](CCatV5Entity& entity) { return entity.SetColor(color); },
      [&](const char* handle) {
        Trace("%s::SetColor\nColor: %d %d %d\n", handle, color.r, color.g, color.b);
      });
}

int CKvWEntity::SetCurveLineType(const int& lineType) {
  return SetLineStyle(entity_, &CCatV5Entity::SetCurveLineType, "LineType", lineType);
}
int CKvWEntity::SetCurveLineThickness(const int& thickness) {
  return SetLineStyle(entity_, &CCatV5Entity::SetCurveLineThickness, "LineThickness", thickness);
}
int CKvWEntity::SetEdgeLineType(const int& lineType) {
  return SetLineStyle(entity_, &CCatV5Entity::SetEdgeLineType, "LineType", lineType);
}
int CKvWEntity::SetEdgeLineThickness(const int& thickness) {
  return SetLineStyle(entity_, &CCatV5Entity::SetEdgeLineThickness, "LineThickness", thickness);
}

// The value is labelled as it always was; clouds do not tell it.
int CKvWEntity::SetTransparency(const int& transparency) {
  const bool isValid = norvlumo::IsTransparency(transparency);
  const int result = OnEntity(
      entity_,
      [&](CCatV5Entity& entity) {
        return isValid ? entity.SetTransparency(transparency) : codes::kBadTransparency;
      },
      [&](const char* handle) {
        Trace("%s::SetTransparency\n", handle);
        if (!IsCloud(*entity_)) Trace("Visibility: %d\n", transparency);
      });
  return isValid ? result : codes::kBadTransparency;
}

int CKvWEntity::SetLayer(int layer, const char* name) {
  return OnLooks(
      entity_, [&](CCatV5Entity& entity) { return entity.SetLayer(layer, name); },
      [&](const char* handle) { Trace("%s::SetLayer\nLayer: %d\n", handle, layer); });
}

int CKvWEntity::SetVisibility(KvWVisibility visibility) {
  return OnLooks(
      entity_, [&](CCatV5Entity& entity) { return entity.SetVisibility(visibility); },
      [&](const char* handle) { Trace("%s::SetVisibility\nVisibility: %d\n", handle, visibility); });
}

int CKvWEntity::AddToSelectionSet(const int& set) {
  return OnEntity(
      entity_, [&](CCatV5Entity& entity) { return entity.AddToSelectionSet(set); },
      [&](const char* handle) { Trace("%s::AddToSelectionSet\n", handle); });
}

int CKvWEntity::SetPublication(const char* name) {
  const bool isName = norvlumo::IsShortName(name);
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
    if (type == norvlumo::kFullMaterial && full != nullptr) return entity.SetMaterial(*full);
    if (type == norvlumo::kMaterialLink && link != nullptr) return entity.SetMaterialLink(*link);
    return -1;
  });
}

int CKvWEntity::SetAnnotation(KvWDrwDatumElement* annotation) { return Annotate(entity_, annotation); }
int CKvWEntity::SetAnnotation(KvWDrwDatumTarget* annotation) { return Annotate(entity_, annotation); }
int CKvWEntity::SetAnnotation(KvWDrwFlagNote* annotation) { return Annotate(entity_, annotation); }
int CKvWEntity::SetAnnotation(KvWDrwGeometricalTolerance* annotation) {
  return Annotate(entity_, annotation);
}
int CKvWEntity::SetAnnotation(KvWDrwNoteObjectAttribute* annotation) { return Annotate(entity_, annotation); }
int CKvWEntity::SetAnnotation(KvWDrwRoughness* annotation) { return Annotate(entity_, annotation); }
int CKvWEntity::SetAnnotation(KvWDrwText* annotation) { return Annotate(entity_, annotation); }
