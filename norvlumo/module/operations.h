// The operations of the module interface and of the document interfaces, each written once. The module calls
// them for the session's work document, an interface object for the document that it holds; Call tells which.
// Results are those of the interfaces. What an operation throws, its caller turns into a code.
#pragma once

#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/values.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo {

// An operation of a document interface: on the document that it holds, without a trace.
template <int failureCode = codes::kFailed, typename Operation, typename... Arguments>
int OnHeldDocument(CCatiaV5File& document, Operation operation, Arguments&&... arguments) noexcept {
  return GuardedChange(document, failureCode, [&] {
    return operation(Call{document, false}, std::forward<Arguments>(arguments)...);
  });
}

// A module operation: on the work document, traced.
template <int failureCode = codes::kFailed, typename Operation, typename... Arguments>
int OnWorkDocument(Operation operation, Arguments&&... arguments) noexcept {
  return Guarded(failureCode, [&] {
    CCatiaV5File& document = WorkDocument();
    return GuardedChange(document, failureCode, [&] {
      return operation(Call{document, true}, std::forward<Arguments>(arguments)...);
    });
  });
}

// ---- Bodies, layers, layer filters of a part ----

// Brings the properties into range where they stand. Gives the new body's number.
int CreateCurrentBody(const Call& call, KvWBodyProp* properties, int parentBody);
int SetCurrentBody(const Call& call, int body);
int CreateLayers(const Call& call, int count, const int* numbers, const char* const* names);
int CreateFilter(const Call& call, int count, const int* layers, const char* name, KvWVisibility visibility);

// ---- What a part makes known by name ----

// Gives the new set's id.
int CreateSelectionSet(const Call& call, const char* name);
int PublishBody(const Call& call, int body, const char* name);
// The number of the datum element with that label.
int GetDatumElementID(const Call& call, const char* label);

// ---- Captures of a part ----

// Gives the new capture's id.
int CreateCapture(const Call& call, const KvWCapture* capture);
int UpdateCaptureWithBodies(const Call& call, int capture, int count, const int* bodies);
int UpdateCaptureWithAnnotations(const Call& call, int capture, int count, const int* annotations);

// ---- Views ----

// Gives the number of the view among those of the part.
int CreatePartNamedView(const Call& call, const KvWPartNamedView* view);
int CreateProductNamedView(const Call& call, const KvWProductNamedView* view);
// Gives the object number of the camera.
int SetDefaultCameraView(const Call& call, const KvWCamera* camera);
int CreateScene(const Call& call, const KvWScene* scene);
int CreateSection(const Call& call, const KvWSectionPlane* plane);

// ---- Components of a product, and the parts of existing components ----

int AddExistingComponent(const Call& call, const char* path, const KvWTransform* placement, int parent);
int SetComponentColor(const Call& call, int component, const KvWColor& color);
int SetComponentVisibility(const Call& call, int component, KvWVisibility visibility);
int SetComponentTransparency(const Call& call, int component, int transparency);
int SetComponentLineType(const Call& call, int component, int lineType);
int SetComponentLineThickness(const Call& call, int component, int thickness);
int SetComponentMaterial(const Call& call, int component, KvWMaterialGeneric* material);
int SetComponentProductProp(const Call& call, int component, const KvWFileProperties* properties);
int SetComponentInstanceName(const Call& call, int component, const char* name);

int GetSubCompData(const Call& call, int component, int& count, char**& names, int*& levels, int*& ids);
int FreeSubCompData(const Call& call, int count, char*** names, int** levels, int** ids);
int SetSubCompColor(const Call& call, int component, int subComponent, const KvWColor& color);
int SetSubCompTransparency(const Call& call, int component, int subComponent, int transparency);
int SetSubCompVisibility(const Call& call, int component, int subComponent, KvWVisibility visibility);
int SetSubCompLineType(const Call& call, int component, int subComponent, int lineType);
int SetSubCompLineThickness(const Call& call, int component, int subComponent, int thickness);
int SetSubCompTransformationMatrix(const Call& call, int component, int subComponent,
                                   const KvWTransform* matrix);

// ---- The document as a whole ----

int EnableVisualization(const Call& call);
int SetFileProperties(const Call& call, const KvWFileProperties& properties);
int SetPreview(const Call& call, const char* bytes, int count);
int SetBoundingSphere(const Call& call, const KvWBoundingSphere& sphere);
int SetDefaultPlanesOff(const Call& call);

// ---- The material document that a part or product links to ----

// Registers the material document in the session and gives its id.
int CreateLinkedMaterialDoc(const Call& call, const char* path);
// The same for a document interface, whose documents the session does not know: 0, and neither the release
// nor the file is tested first.
int CreateUnregisteredMaterialDoc(const Call& call, const char* path);
// Gives the material's id. -6108 when a material other than the first shall go to the first body of a part.
int AddMaterialToLinkedFile(const Call& call, const KvWMaterial* material, bool linkFirstBody);

// ---- Parameters ----

int SetParameterDetails(const Call& call, const KvWParameterSet& parameters);
int SetBodyLevelParameter(const Call& call, const KvWParameter& parameter, int body);

}  // namespace norvlumo
