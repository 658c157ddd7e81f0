// CKvWCATPartInside, the part interface that hosts receive. It owns its document, and every operation acts on
// that one.
#pragma once

#include <memory>
#include <utility>

#include "norvlumo/api/part_document.h"
#include "norvlumo/part/part_document.h"

// Implements the part interface on one document, which it owns from construction to destruction.
// Calls arrive through the virtual methods of CKvWCATPart and act on that document, not on the
// session's work document, so two interface objects do not share a part. Most methods hand over to
// the operations that the module uses too.
class CKvWCATPartInside : public CKvWCATPart {
public:
  // The document must not be null: Document() and the operations dereference it without a test.
  explicit CKvWCATPartInside(std::unique_ptr<CCatV5Part> document) : document_(std::move(document)) {}

  // Lends the document without giving it up; the reference is good only while this object lives.
  CCatV5Part& Document() { return *document_; }

  // The entity pointer comes by reference, so the call can set the caller's own pointer.
  int CreateKvWEntity(int kind, CKvWEntity*& entity, int body) override;
  int RemoveEntity(CKvWEntity*& entity) override;
  int SetDefaultPlanesOff() override;
  int CreateBody(KvWBodyProp* properties, int parentBody) override;
  int CreateLayers(int count, const int* numbers, const char* const* names) override;
  int GetDatumElementID(const char* label) override;
  int CreateNamedView(KvWPartNamedView* view) override;
  int SetPreview(const char* bytes, int count) override;
  int CreateSelectionSet(const char* name) override;
  int CreateCapture(const KvWCapture* capture) override;
  int UpdateCaptureWithBodies(int capture, int count, const int* bodies) override;
  int UpdateCaptureWithAnnotations(int capture, int count, const int* annotations) override;
  int PublishBody(int body, const char* name) override;
  int CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility) override;
  int SetFileProperties(const KvWFileProperties& properties) override;
  int SetParameterDetails(const KvWParameterSet& parameters) override;
  int SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) override;
  int SetAnnotationDatumElement(KvWDrwDatumElement* annotation) override;
  int SetAnnotationRoughness(KvWDrwRoughness* annotation) override;
  int SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) override;
  int SetAnnotationNoteObjectAttribute(KvWDrwNoteObjectAttribute* annotation) override;
  int SetAnnotationFlagNote(KvWDrwFlagNote* annotation) override;
  int SetAnnotationText(KvWDrwText* annotation) override;
  int SetDefaultCameraView(KvWCamera* camera) override;
  int CreateLinkedMaterialDoc(const char* path) override;
  int AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody) override;
  int SetBodyLevelParameter(const KvWParameter& parameter, int body) override;

private:
  // The sole owner: the part is destroyed together with the interface object.
  std::unique_ptr<CCatV5Part> document_;
};
