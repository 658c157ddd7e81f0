// The operations of the product interface are those of the module, on the product that the interface holds.
// Where they differ, it shows here.
#include "norvlumo/module/product_interface.h"

#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/session/accepted_material.h"

using norvlumo::Call;
using norvlumo::OnHeldDocument;

// This call names a code, kComponentFailed, as template argument of OnHeldDocument. The other
// methods here leave that argument out, so a change of its default reaches them but not this one.
int CKvWCATProductInside::AddExistingComponent(const char* path, const KvWTransform* placement,
                                               int parentComponent) {
  return OnHeldDocument<codes::kComponentFailed>(*document_, norvlumo::AddExistingComponent, path, placement,
                                                 parentComponent);
}

// The component number and the color go on as they came, and what is refused is decided by the
// operation. The setters below that are a single call work the same way, so a new rule for values
// belongs in the operation, where the module's own methods meet it too.
int CKvWCATProductInside::SetComponentColor(int component, const KvWColor& color) {
  return OnHeldDocument(*document_, norvlumo::SetComponentColor, component, color);
}

int CKvWCATProductInside::SetComponentVisibility(int component, KvWVisibility visibility) {
  return OnHeldDocument(*document_, norvlumo::SetComponentVisibility, component, visibility);
}

// The value comes as a const reference because the overridden method has it so. Taking it by value
// would make another signature, and the override in the header would no longer compile.
int CKvWCATProductInside::SetComponentTransparency(int component, const int& transparency) {
  return OnHeldDocument(*document_, norvlumo::SetComponentTransparency, component, transparency);
}

int CKvWCATProductInside::SetComponentLineType(int component, const int& lineType) {
  return OnHeldDocument(*document_, norvlumo::SetComponentLineType, component, lineType);
}

int CKvWCATProductInside::SetComponentLineThickness(int component, const int& thickness) {
  return OnHeldDocument(*document_, norvlumo::SetComponentLineThickness, component, thickness);
}

// The type of the material is looked at before the operation sees it. A full material, a material
// link and null go on to the operation; another type ends here with -1, and the component is not
// touched.
int CKvWCATProductInside::SetComponentMaterial(int component, KvWMaterialGeneric* material) {
  return OnHeldDocument(*document_, [&](const Call& call) {
    // Null has to be tested first, since GetType is called through the pointer. Null counts as
    // known here, so the operation decides what it means.
    const bool isOfKnownType = material == nullptr || material->GetType() == norvlumo::kFullMaterial ||
                               material->GetType() == norvlumo::kMaterialLink;
    if (isOfKnownType) return norvlumo::SetComponentMaterial(call, component, material);
    // The operation is not reached on this path, so the refusal is put in the journal here, with
    // the same -1 that is returned.
    if (call.document.IsJournalOn())
      CLogFile::ComponentMatlProperties(component, material, -1, call.document);
    return -1;
  });
}

int CKvWCATProductInside::SetComponentProductProp(int component, const KvWFileProperties* properties) {
  return OnHeldDocument(*document_, norvlumo::SetComponentProductProp, component, properties);
}

int CKvWCATProductInside::SetComponentInstanceName(int component, const char* name) {
  return OnHeldDocument(*document_, norvlumo::SetComponentInstanceName, component, name);
}

// The four references are outputs: the operation fills the host's own variables through them. The
// arrays go back through FreeSubCompData.
int CKvWCATProductInside::GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids) {
  return OnHeldDocument(*document_, norvlumo::GetSubCompData, component, count, names, levels, ids);
}

int CKvWCATProductInside::SetSubCompColor(int component, int subComponent, const KvWColor& color) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompColor, component, subComponent, color);
}

int CKvWCATProductInside::SetSubCompTransparency(int component, int subComponent, const int& transparency) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompTransparency, component, subComponent, transparency);
}

int CKvWCATProductInside::SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompVisibility, component, subComponent, visibility);
}

int CKvWCATProductInside::SetSubCompLineType(int component, int subComponent, const int& lineType) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompLineType, component, subComponent, lineType);
}

int CKvWCATProductInside::SetSubCompLineThickness(int component, int subComponent, const int& thickness) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompLineThickness, component, subComponent, thickness);
}

// The matrix is a pointer and is not tested here, so null reaches the operation as it is.
int CKvWCATProductInside::SetSubCompTransformationMatrix(int component, int subComponent,
                                                         const KvWTransform* matrix) {
  return OnHeldDocument(*document_, norvlumo::SetSubCompTransformationMatrix, component, subComponent,
                        matrix);
}

// Takes the addresses of the three arrays that GetSubCompData gave, one level of pointer more than
// there, so that the operation can reach the host's own pointers. The count has to be the one that
// came with them.
int CKvWCATProductInside::FreeSubCompData(int count, char*** names, int** levels, int** ids) {
  return OnHeldDocument(*document_, norvlumo::FreeSubCompData, count, names, levels, ids);
}

int CKvWCATProductInside::SetFileProperties(const KvWFileProperties& properties) {
  return OnHeldDocument(*document_, norvlumo::SetFileProperties, properties);
}

// Leads to the operation for products, not to the one for parts. A null view gives -1, and the
// camera of the view is checked before the view is made.
int CKvWCATProductInside::CreateNamedView(KvWProductNamedView* view) {
  return OnHeldDocument(*document_, norvlumo::CreateProductNamedView, view);
}

// The plane is not tested here. The operation refuses null, sizes that are not above 0 and
// directions that are not perpendicular, each with its own code.
int CKvWCATProductInside::CreateSection(KvWSectionPlane* plane) {
  return OnHeldDocument(*document_, norvlumo::CreateSection, plane);
}

// The length is told by count, not by a closing zero, so the bytes may contain zeros.
int CKvWCATProductInside::SetPreview(const char* bytes, int count) {
  return OnHeldDocument(*document_, norvlumo::SetPreview, bytes, count);
}

// The operation refuses the scene with kScenesNotAnnounced unless processesScenes is set on the
// held product, so the announcement has to come before.
int CKvWCATProductInside::CreateScene(const KvWScene* scene) {
  return OnHeldDocument(*document_, norvlumo::CreateScene, scene);
}

// A lambda stands here in place of the operation so that its result passes through TraceReturn on
// the way back.
int CKvWCATProductInside::SetParameterDetails(const KvWParameterSet& parameters) {
  return OnHeldDocument(*document_, [&](const Call& call) {
    return norvlumo::TraceReturn(norvlumo::SetParameterDetails(call, parameters));
  });
}

// The six annotation setters do not go through OnHeldDocument. They call SetAnnotation on the
// document directly, which accepts each of the six annotation types.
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

// The result is not cut to at most 0 here, as the method of the same name in CCatiaV5File does, so
// a positive number can reach the host.
int CKvWCATProductInside::SetDefaultCameraView(KvWCamera* camera) {
  return OnHeldDocument(*document_, norvlumo::SetDefaultCameraView, camera);
}

// The operation behind this has another name, CreateUnregisteredMaterialDoc.
int CKvWCATProductInside::CreateLinkedMaterialDoc(const char* path) {
  return OnHeldDocument(*document_, norvlumo::CreateUnregisteredMaterialDoc, path);
}

// The last argument is fixed to false, and hosts of this interface have no way to choose it.
int CKvWCATProductInside::AddMaterialToLinkedFile(KvWMaterial* material) {
  return OnHeldDocument(*document_, norvlumo::AddMaterialToLinkedFile, material, false);
}
