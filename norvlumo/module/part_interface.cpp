// The operations of the part interface are those of the module, on the part that the interface holds. Where
// they differ, it shows here.
#include "norvlumo/module/part_interface.h"

#include "norvlumo/api/codes.h"
#include "norvlumo/module/operations.h"

using norvlumo::Call;
using norvlumo::OnHeldDocument;
using norvlumo::TraceReturn;

// Of a refused body only that two kinds of geometrical set do not nest is traced.
int CKvWCATPartInside::CreateBody(KvWBodyProp* properties, int parentBody) {
  // The Call made by OnHeldDocument has its trace switched off, so the one trace wanted here is
  // added by hand.
  return OnHeldDocument(*document_, [&](const Call& call) {
    const int result = norvlumo::CreateCurrentBody(call, properties, parentBody);
    // With parentBody 0 the same code is returned without a trace.
    return result == codes::kOrderedSetMisplaced && parentBody != 0 ? TraceReturn(result) : result;
  });
}

// The operation must be written with norvlumo:: in front, here and in the methods below, because
// inside the class the bare name finds the member itself. Results come through unchanged: with one
// bad number among three, the other two layers are added and the host gets kNoLayerNumber.
int CKvWCATPartInside::CreateLayers(int count, const int* numbers, const char* const* names) {
  return OnHeldDocument(*document_, norvlumo::CreateLayers, count, numbers, names);
}
// Traced like the module's.
int CKvWCATPartInside::CreateFilter(int count, const int* layers, const char* name,
                                    KvWVisibility visibility) {
  return OnHeldDocument(*document_, [&](const Call& call) {
    // Passes on a new Call for the same document with the trace switched on, in place of the
    // silent one.
    return norvlumo::CreateFilter({call.document, true}, count, layers, name, visibility);
  });
}

int CKvWCATPartInside::CreateSelectionSet(const char* name) {
  return OnHeldDocument(*document_, norvlumo::CreateSelectionSet, name);
}
// Body 0 is not replaced by the current one here, unlike in SetBodyLevelParameter; the number is
// looked up as it stands.
int CKvWCATPartInside::PublishBody(int body, const char* name) {
  return OnHeldDocument(*document_, norvlumo::PublishBody, body, name);
}
int CKvWCATPartInside::GetDatumElementID(const char* label) {
  return OnHeldDocument(*document_, norvlumo::GetDatumElementID, label);
}

int CKvWCATPartInside::CreateCapture(const KvWCapture* capture) {
  return OnHeldDocument(*document_, norvlumo::CreateCapture, capture);
}
int CKvWCATPartInside::UpdateCaptureWithBodies(int capture, int count, const int* bodies) {
  return OnHeldDocument(*document_, norvlumo::UpdateCaptureWithBodies, capture, count, bodies);
}
int CKvWCATPartInside::UpdateCaptureWithAnnotations(int capture, int count, const int* annotations) {
  return OnHeldDocument(*document_, norvlumo::UpdateCaptureWithAnnotations, capture, count, annotations);
}

// The operation takes the view as const, so the host's object is not written to although the
// pointer here would allow it.
int CKvWCATPartInside::CreateNamedView(KvWPartNamedView* view) {
  return OnHeldDocument(*document_, norvlumo::CreatePartNamedView, view);
}
int CKvWCATPartInside::SetDefaultCameraView(KvWCamera* camera) {
  return OnHeldDocument(*document_, norvlumo::SetDefaultCameraView, camera);
}

int CKvWCATPartInside::SetFileProperties(const KvWFileProperties& properties) {
  return OnHeldDocument(*document_, norvlumo::SetFileProperties, properties);
}
int CKvWCATPartInside::SetPreview(const char* bytes, int count) {
  return OnHeldDocument(*document_, norvlumo::SetPreview, bytes, count);
}
int CKvWCATPartInside::SetDefaultPlanesOff() {
  return OnHeldDocument(*document_, norvlumo::SetDefaultPlanesOff);
}

// Of the operations on parameters the result is traced, and nothing else.
int CKvWCATPartInside::SetParameterDetails(const KvWParameterSet& parameters) {
  return OnHeldDocument(*document_, [&](const Call& call) {
    return TraceReturn(norvlumo::SetParameterDetails(call, parameters));
  });
}
// Body 0 is the current one.
int CKvWCATPartInside::SetBodyLevelParameter(const KvWParameter& parameter, int body) {
  return OnHeldDocument(*document_, [&](const Call& call) {
    // The replacement must come before the call, since the operation would search for a body
    // numbered 0. With currentBody at 4, a body of 0 becomes 4, while 2 stays 2.
    return TraceReturn(
        norvlumo::SetBodyLevelParameter(call, parameter, body == 0 ? document_->currentBody : body));
  });
}

// The host gets 0 and not an id, as this variant makes no entry in g_mapDocuments. The part owns
// the material document through linkedMaterial.
int CKvWCATPartInside::CreateLinkedMaterialDoc(const char* path) {
  return OnHeldDocument(*document_, norvlumo::CreateUnregisteredMaterialDoc, path);
}
// A material that comes too late to be linked to the first body is no failure.
int CKvWCATPartInside::AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody) {
  // The code is changed only after OnHeldDocument has returned, so its guard still sees
  // kNotFirstMaterial. The 0 that the host then gets is no material id: the operation returned
  // before adding anything, and the material is not in the linked document. Other results, ids and
  // failures alike, pass unchanged.
  const int result = OnHeldDocument(*document_, norvlumo::AddMaterialToLinkedFile, material, linkFirstBody);
  return result == codes::kNotFirstMaterial ? 0 : result;
}

// This and the annotation methods below call the document directly, without OnHeldDocument and its
// Call. SetAnnotation is overloaded, and the pointer's type alone picks the version, so each kind
// of annotation needs a method of its own here.
int CKvWCATPartInside::SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationDatumElement(KvWDrwDatumElement* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationRoughness(KvWDrwRoughness* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationNoteObjectAttribute(KvWDrwNoteObjectAttribute* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationFlagNote(KvWDrwFlagNote* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATPartInside::SetAnnotationText(KvWDrwText* annotation) {
  return document_->SetAnnotation(annotation);
}
