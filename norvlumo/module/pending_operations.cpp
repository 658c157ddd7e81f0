// Operations whose work does not exist yet: each refuses with its failure code.
#include "norvlumo/session/document.h"

// Answers each operation with a fixed negative code, without reading an argument or touching the
// document. Adding an existing component gives -5602, all the others give -5603. The parameters
// have no names because nothing uses them, but their types must stay, as they tie each definition
// to its declaration and keep the overloads apart.
int CCatiaV5File::AddExistingComponent(const char*, const KvWTransform*, int) { return -5602; }
// A component number is not looked at, so a good one and a bad one get the same answer.
int CCatiaV5File::SetComponentColor(int, const KvWColor&) { return -5603; }
int CCatiaV5File::SetComponentVisibility(int, KvWVisibility) { return -5603; }
int CCatiaV5File::SetComponentTransparency(int, const int&) { return -5603; }
int CCatiaV5File::SetComponentLineType(int, const int&) { return -5603; }
int CCatiaV5File::SetComponentLineThickness(int, const int&) { return -5603; }
int CCatiaV5File::SetBoundingSphere(const KvWBoundingSphere&) { return -5603; }
int CCatiaV5File::CreateFilter(int, const int*, const char*, KvWVisibility) { return -5603; }
int CCatiaV5File::SetFileProperties(const KvWFileProperties&) { return -5603; }
int CCatiaV5File::SetDefaultPlanesOff() { return -5603; }
// Takes no arguments and leaves the document's scenes as they are.
int CCatiaV5File::ProcessScenes() { return -5603; }
int CCatiaV5File::CreateCurrentBody(KvWBodyProp*, int) { return -5603; }
int CCatiaV5File::SetCurrentBody(int) { return -5603; }
int CCatiaV5File::CreateLayers(int, const int*, const char* const*) { return -5603; }
int CCatiaV5File::GetDatumElementID(const char*) { return -5603; }
// Two overloads differ only in the view's type, one for products and one for parts. A bare nullptr
// fits both and does not compile; the caller needs a typed pointer.
int CCatiaV5File::CreateNamedView(KvWProductNamedView*) { return -5603; }
int CCatiaV5File::CreateNamedView(KvWPartNamedView*) { return -5603; }
int CCatiaV5File::SetComponentMaterial(int, KvWMaterialGeneric*) { return -5603; }
int CCatiaV5File::CreateSection(KvWSectionPlane*) { return -5603; }
// The count and the three arrays are results by reference, and none of them is written. A caller
// must set them beforehand and test the code before reading them.
int CCatiaV5File::GetSubCompData(int, int&, char**&, int*&, int*&) { return -5603; }
// Frees nothing and does not reset the caller's pointers, which keep the values they had.
int CCatiaV5File::FreeSubCompData(int, char***, int**, int**) { return -5603; }
int CCatiaV5File::SetSubCompColor(int, int, const KvWColor&) { return -5603; }
int CCatiaV5File::SetSubCompTransparency(int, int, const int&) { return -5603; }
int CCatiaV5File::SetSubCompVisibility(int, int, KvWVisibility) { return -5603; }
int CCatiaV5File::SetSubCompLineType(int, int, const int&) { return -5603; }
int CCatiaV5File::SetSubCompLineThickness(int, int, const int&) { return -5603; }
int CCatiaV5File::SetPreview(const char*, int) { return -5603; }
int CCatiaV5File::CreateScene(const KvWScene*) { return -5603; }
int CCatiaV5File::CreateSelectionSet(const char*) { return -5603; }
int CCatiaV5File::CreateCapture(const KvWCapture*) { return -5603; }
int CCatiaV5File::UpdateCaptureWithBodies(int, int, const int*) { return -5603; }
int CCatiaV5File::UpdateCaptureWithAnnotations(int, int, const int*) { return -5603; }
int CCatiaV5File::PublishBody(int, const char*) { return -5603; }
int CCatiaV5File::SetComponentProductProp(int, const KvWFileProperties*) { return -5603; }
int CCatiaV5File::SetComponentInstanceName(int, const char*) { return -5603; }
int CCatiaV5File::SetSubCompTransformationMatrix(int, int, const KvWTransform*) { return -5603; }
int CCatiaV5File::SetParameterDetails(const KvWParameterSet&) { return -5603; }
// One overload for each of seven annotation types. They share the code, so the result does not
// tell which of them was called.
int CCatiaV5File::SetAnnotation(KvWDrwDatumTarget*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwDatumElement*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwRoughness*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwGeometricalTolerance*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwNoteObjectAttribute*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwFlagNote*) { return -5603; }
int CCatiaV5File::SetAnnotation(KvWDrwText*) { return -5603; }
int CCatiaV5File::SetDefaultCameraView(KvWCamera*) { return -5603; }
int CCatiaV5File::CreateLinkedMaterialDoc(const char*) { return -5603; }
int CCatiaV5File::AddMaterialToLinkedFile(KvWMaterial*, bool) { return -5603; }
int CCatiaV5File::SetBodyLevelParameter(const KvWParameter&, int) { return -5603; }
