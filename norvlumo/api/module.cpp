#include "norvlumo/api/module.h"

int CCatV5Module::CreateV5File(const char*, const char*, int&, bool) { return 0; }
int CCatV5Module::CreateV5File(const char*, bool) { return 0; }
int CCatV5Module::CloseV5File(int) { return 0; }
int CCatV5Module::AddExistingComponent(const char*, const KvWTransform*, int) { return 0; }
int CCatV5Module::SetComponentColor(int, const KvWColor&) { return 0; }
int CCatV5Module::SetComponentVisibility(int, KvWVisibility) { return 0; }
int CCatV5Module::SetComponentTransparency(int, const int&) { return 0; }
int CCatV5Module::SetComponentLineType(int, const int&) { return 0; }
int CCatV5Module::SetComponentLineThickness(int, const int&) { return 0; }
int CCatV5Module::EnableVisualization() { return 0; }
int CCatV5Module::SetBoundingSphere(const KvWBoundingSphere&) { return 0; }
int CCatV5Module::CreateFilter(int, const int*, const char*, KvWVisibility) { return 0; }
int CCatV5Module::SetFileProperties(const KvWFileProperties&) { return 0; }
int CCatV5Module::SetDefaultPlanesOff() { return 0; }
int CCatV5Module::CreateV5LogFile(const char*) { return 0; }
int CCatV5Module::InitializeCATPart(KvWBodyProp*, KvWV5Rx, bool) { return 0; }
int CCatV5Module::InitializeCATProduct(KvWV5Rx) { return 0; }
int CCatV5Module::ProcessScenes() { return 0; }
int CCatV5Module::CreateCurrentBody(KvWBodyProp*, int) { return 0; }
int CCatV5Module::SetCurrentBody(int) { return 0; }
int CCatV5Module::InitializeCATCGR(KvWV5Rx, bool) { return 0; }
int CCatV5Module::CreateLayers(int, const int*, const char* const*) { return 0; }
int CCatV5Module::GetDatumElementID(const char*) { return 0; }
int CCatV5Module::CreateNamedView(KvWProductNamedView*) { return 0; }
int CCatV5Module::CreateNamedView(KvWPartNamedView*) { return 0; }
int CCatV5Module::SetComponentMaterial(int, KvWMaterialGeneric*) { return 0; }
int CCatV5Module::CreateSection(KvWSectionPlane*) { return 0; }
int CCatV5Module::GetSubCompData(int, int&, char**&, int*&, int*&) { return 0; }
int CCatV5Module::FreeSubCompData(int, char***, int**, int**) { return 0; }
int CCatV5Module::SetSubCompColor(int, int, const KvWColor&) { return 0; }
int CCatV5Module::SetSubCompTransparency(int, int, const int&) { return 0; }
int CCatV5Module::SetSubCompVisibility(int, int, KvWVisibility) { return 0; }
int CCatV5Module::SetSubCompLineType(int, int, const int&) { return 0; }
int CCatV5Module::SetSubCompLineThickness(int, int, const int&) { return 0; }
int CCatV5Module::SetPreview(const char*, int) { return 0; }
int CCatV5Module::ConvertUnicodeToUTF8String(const unsigned short*, unsigned char*&) { return 0; }
int CCatV5Module::KvWMemoryFree(void**) { return 0; }
int CCatV5Module::ValidateUTF8String(const unsigned char*) { return 0; }
int CCatV5Module::CreateScene(const KvWScene*) { return 0; }
int CCatV5Module::CreateSelectionSet(const char*) { return 0; }
int CCatV5Module::CreateCapture(const KvWCapture*) { return 0; }
int CCatV5Module::UpdateCaptureWithBodies(int, int, const int*) { return 0; }
int CCatV5Module::UpdateCaptureWithAnnotations(int, int, const int*) { return 0; }
int CCatV5Module::PublishBody(int, const char*) { return 0; }
int CCatV5Module::SetComponentProductProp(int, const KvWFileProperties*) { return 0; }
int CCatV5Module::SetComponentInstanceName(int, const char*) { return 0; }
int CCatV5Module::SetSubCompTransformationMatrix(int, int, const KvWTransform*) { return 0; }
int CCatV5Module::CreateV5CATPart(KvWPartOpt*, CKvWCATPart*&) { return 0; }
int CCatV5Module::CreateV5CATProduct(KvWProdOpt*, CKvWCATProduct*&) { return 0; }
int CCatV5Module::CreateV5Cgr(KvWCgrOpt*, CKvWCATCgr*&) { return 0; }
int CCatV5Module::CloseV5CATPart(CKvWCATPart*&) { return 0; }
int CCatV5Module::CloseV5CATProduct(CKvWCATProduct*&) { return 0; }
int CCatV5Module::CloseV5CATCgr(CKvWCATCgr*&) { return 0; }
int CCatV5Module::SetParameterDetails(const KvWParameterSet&) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwDatumTarget*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwDatumElement*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwRoughness*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwGeometricalTolerance*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwNoteObjectAttribute*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwFlagNote*) { return 0; }
int CCatV5Module::SetAnnotation(KvWDrwText*) { return 0; }
int CCatV5Module::SetDefaultCameraView(KvWCamera*) { return 0; }
int CCatV5Module::CreateLinkedMaterialDoc(const char*) { return 0; }
int CCatV5Module::AddMaterialToLinkedFile(KvWMaterial*, bool) { return 0; }
int CCatV5Module::SetBodyLevelParameter(const KvWParameter&, int) { return 0; }
