#include "norvlumo/module/product_interface.h"

// Not written yet: each operation refuses.
int CKvWCATProductInside::AddExistingComponent(const char*, const KvWTransform*, int) { return -5602; }
int CKvWCATProductInside::SetComponentColor(int, const KvWColor&) { return -5603; }
int CKvWCATProductInside::SetComponentVisibility(int, KvWVisibility) { return -5603; }
int CKvWCATProductInside::SetComponentTransparency(int, const int&) { return -5603; }
int CKvWCATProductInside::SetComponentLineType(int, const int&) { return -5603; }
int CKvWCATProductInside::SetComponentLineThickness(int, const int&) { return -5603; }
int CKvWCATProductInside::SetComponentMaterial(int, KvWMaterialGeneric*) { return -5603; }
int CKvWCATProductInside::SetComponentProductProp(int, const KvWFileProperties*) { return -5603; }
int CKvWCATProductInside::SetComponentInstanceName(int, const char*) { return -5603; }
int CKvWCATProductInside::GetSubCompData(int, int&, char**&, int*&, int*&) { return -5603; }
int CKvWCATProductInside::SetSubCompColor(int, int, const KvWColor&) { return -5603; }
int CKvWCATProductInside::SetSubCompTransparency(int, int, const int&) { return -5603; }
int CKvWCATProductInside::SetSubCompVisibility(int, int, KvWVisibility) { return -5603; }
int CKvWCATProductInside::SetSubCompLineType(int, int, const int&) { return -5603; }
int CKvWCATProductInside::SetSubCompLineThickness(int, int, const int&) { return -5603; }
int CKvWCATProductInside::SetSubCompTransformationMatrix(int, int, const KvWTransform*) { return -5603; }
int CKvWCATProductInside::FreeSubCompData(int, char***, int**, int**) { return -5603; }
int CKvWCATProductInside::SetFileProperties(const KvWFileProperties&) { return -5603; }
int CKvWCATProductInside::CreateNamedView(KvWProductNamedView*) { return -5603; }
int CKvWCATProductInside::CreateSection(KvWSectionPlane*) { return -5603; }
int CKvWCATProductInside::SetPreview(const char*, int) { return -5603; }
int CKvWCATProductInside::CreateScene(const KvWScene*) { return -5603; }
int CKvWCATProductInside::SetParameterDetails(const KvWParameterSet&) { return -5603; }
int CKvWCATProductInside::SetAnnotationDatumTarget(KvWDrwDatumTarget*) { return -5603; }
int CKvWCATProductInside::SetAnnotationDatumElement(KvWDrwDatumElement*) { return -5603; }
int CKvWCATProductInside::SetAnnotationRoughness(KvWDrwRoughness*) { return -5603; }
int CKvWCATProductInside::SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance*) { return -5603; }
int CKvWCATProductInside::SetAnnotationFlagNote(KvWDrwFlagNote*) { return -5603; }
int CKvWCATProductInside::SetAnnotationText(KvWDrwText*) { return -5603; }
int CKvWCATProductInside::SetDefaultCameraView(KvWCamera*) { return -5603; }
int CKvWCATProductInside::CreateLinkedMaterialDoc(const char*) { return -5603; }
int CKvWCATProductInside::AddMaterialToLinkedFile(KvWMaterial*) { return -5603; }
