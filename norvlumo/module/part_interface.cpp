#include "norvlumo/module/part_interface.h"

// Not written yet: each operation refuses.
int CKvWCATPartInside::CreateKvWEntity(int, CKvWEntity*&, int) { return -5603; }
int CKvWCATPartInside::RemoveEntity(CKvWEntity*&) { return -5603; }
int CKvWCATPartInside::SetDefaultPlanesOff() { return -5603; }
int CKvWCATPartInside::CreateBody(KvWBodyProp*, int) { return -5603; }
int CKvWCATPartInside::CreateLayers(int, const int*, const char* const*) { return -5603; }
int CKvWCATPartInside::GetDatumElementID(const char*) { return -5603; }
int CKvWCATPartInside::CreateNamedView(KvWPartNamedView*) { return -5603; }
int CKvWCATPartInside::SetPreview(const char*, int) { return -5603; }
int CKvWCATPartInside::CreateSelectionSet(const char*) { return -5603; }
int CKvWCATPartInside::CreateCapture(const KvWCapture*) { return -5603; }
int CKvWCATPartInside::UpdateCaptureWithBodies(int, int, const int*) { return -5603; }
int CKvWCATPartInside::UpdateCaptureWithAnnotations(int, int, const int*) { return -5603; }
int CKvWCATPartInside::PublishBody(int, const char*) { return -5603; }
int CKvWCATPartInside::CreateFilter(int, const int*, const char*, KvWVisibility) { return -5603; }
int CKvWCATPartInside::SetFileProperties(const KvWFileProperties&) { return -5603; }
int CKvWCATPartInside::SetParameterDetails(const KvWParameterSet&) { return -5603; }
int CKvWCATPartInside::SetAnnotationDatumTarget(KvWDrwDatumTarget*) { return -5603; }
int CKvWCATPartInside::SetAnnotationDatumElement(KvWDrwDatumElement*) { return -5603; }
int CKvWCATPartInside::SetAnnotationRoughness(KvWDrwRoughness*) { return -5603; }
int CKvWCATPartInside::SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance*) { return -5603; }
int CKvWCATPartInside::SetAnnotationNoteObjectAttribute(KvWDrwNoteObjectAttribute*) { return -5603; }
int CKvWCATPartInside::SetAnnotationFlagNote(KvWDrwFlagNote*) { return -5603; }
int CKvWCATPartInside::SetAnnotationText(KvWDrwText*) { return -5603; }
int CKvWCATPartInside::SetDefaultCameraView(KvWCamera*) { return -5603; }
int CKvWCATPartInside::CreateLinkedMaterialDoc(const char*) { return -5603; }
int CKvWCATPartInside::AddMaterialToLinkedFile(KvWMaterial*, bool) { return -5603; }
int CKvWCATPartInside::SetBodyLevelParameter(const KvWParameter&, int) { return -5603; }
