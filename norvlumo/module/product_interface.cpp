#include "norvlumo/module/product_interface.h"

#include "norvlumo/api/result_codes.h"

// Not written yet: each operation refuses.
int CKvWCATProductInside::AddExistingComponent(const char*, const KvWTransform*, int) {
  return codes::kComponentFailed;
}
int CKvWCATProductInside::SetComponentColor(int, const KvWColor&) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentVisibility(int, KvWVisibility) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentTransparency(int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentLineType(int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentLineThickness(int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentMaterial(int, KvWMaterialGeneric*) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentProductProp(int, const KvWFileProperties*) { return codes::kFailed; }
int CKvWCATProductInside::SetComponentInstanceName(int, const char*) { return codes::kFailed; }
int CKvWCATProductInside::GetSubCompData(int, int&, char**&, int*&, int*&) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompColor(int, int, const KvWColor&) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompTransparency(int, int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompVisibility(int, int, KvWVisibility) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompLineType(int, int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompLineThickness(int, int, const int&) { return codes::kFailed; }
int CKvWCATProductInside::SetSubCompTransformationMatrix(int, int, const KvWTransform*) {
  return codes::kFailed;
}
int CKvWCATProductInside::FreeSubCompData(int, char***, int**, int**) { return codes::kFailed; }
int CKvWCATProductInside::SetFileProperties(const KvWFileProperties&) { return codes::kFailed; }
int CKvWCATProductInside::CreateNamedView(KvWProductNamedView*) { return codes::kFailed; }
int CKvWCATProductInside::CreateSection(KvWSectionPlane*) { return codes::kFailed; }
int CKvWCATProductInside::SetPreview(const char*, int) { return codes::kFailed; }
int CKvWCATProductInside::CreateScene(const KvWScene*) { return codes::kFailed; }
int CKvWCATProductInside::SetParameterDetails(const KvWParameterSet&) { return codes::kFailed; }
int CKvWCATProductInside::SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetAnnotationDatumElement(KvWDrwDatumElement* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetAnnotationRoughness(KvWDrwRoughness* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetAnnotationFlagNote(KvWDrwFlagNote* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetAnnotationText(KvWDrwText* annotation) {
  return document_->SetAnnotation(annotation);
}
int CKvWCATProductInside::SetDefaultCameraView(KvWCamera*) { return codes::kFailed; }
int CKvWCATProductInside::CreateLinkedMaterialDoc(const char*) { return codes::kFailed; }
int CKvWCATProductInside::AddMaterialToLinkedFile(KvWMaterial*) { return codes::kFailed; }
