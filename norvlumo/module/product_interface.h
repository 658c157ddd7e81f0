// CKvWCATProductInside, the product interface that hosts receive. It owns its document, and every operation
// acts on that one.
#pragma once

#include <memory>
#include <utility>

#include "norvlumo/api/product_document.h"
#include "norvlumo/product/product_document.h"

// The session's work document plays no part here: SetWorkPart changes where the methods of
// CCatiaV5File act, but not these. Holding a unique_ptr also makes the class impossible to copy,
// so two interfaces cannot share one document by accident.
class CKvWCATProductInside : public CKvWCATProduct {
public:
  // Takes over the document. It must not be null, since the methods dereference document_ without
  // a test.
  explicit CKvWCATProductInside(std::unique_ptr<CCatV5Product> document) : document_(std::move(document)) {}

  // Lends the document without giving it away. The reference is good as long as this object lives.
  CCatV5Product& Document() { return *document_; }

  // Each operation is marked override, so a signature that drifts from CKvWCATProduct stops the
  // build and does not quietly add a second method.
  int AddExistingComponent(const char* path, const KvWTransform* placement, int parentComponent) override;
  int SetComponentColor(int component, const KvWColor& color) override;
  int SetComponentVisibility(int component, KvWVisibility visibility) override;
  int SetComponentTransparency(int component, const int& transparency) override;
  int SetComponentLineType(int component, const int& lineType) override;
  int SetComponentLineThickness(int component, const int& thickness) override;
  int SetComponentMaterial(int component, KvWMaterialGeneric* material) override;
  int SetComponentProductProp(int component, const KvWFileProperties* properties) override;
  int SetComponentInstanceName(int component, const char* name) override;
  // The arrays received here are given back through FreeSubCompData of the same interface.
  int GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids) override;
  int SetSubCompColor(int component, int subComponent, const KvWColor& color) override;
  int SetSubCompTransparency(int component, int subComponent, const int& transparency) override;
  int SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility) override;
  int SetSubCompLineType(int component, int subComponent, const int& lineType) override;
  int SetSubCompLineThickness(int component, int subComponent, const int& thickness) override;
  int SetSubCompTransformationMatrix(int component, int subComponent, const KvWTransform* matrix) override;
  int FreeSubCompData(int count, char*** names, int** levels, int** ids) override;
  int SetFileProperties(const KvWFileProperties& properties) override;
  int CreateNamedView(KvWProductNamedView* view) override;
  int CreateSection(KvWSectionPlane* plane) override;
  int SetPreview(const char* bytes, int count) override;
  int CreateScene(const KvWScene* scene) override;
  int SetParameterDetails(const KvWParameterSet& parameters) override;
  // This and the five annotation setters after it share one path, SetAnnotation of the document.
  int SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) override;
  int SetAnnotationDatumElement(KvWDrwDatumElement* annotation) override;
  int SetAnnotationRoughness(KvWDrwRoughness* annotation) override;
  int SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) override;
  int SetAnnotationFlagNote(KvWDrwFlagNote* annotation) override;
  int SetAnnotationText(KvWDrwText* annotation) override;
  int SetDefaultCameraView(KvWCamera* camera) override;
  int CreateLinkedMaterialDoc(const char* path) override;
  int AddMaterialToLinkedFile(KvWMaterial* material) override;

  // Reached through NORVLUMOExtension; hosts do not see it.
  int AddInstanceSpecAttribute(int component, const NORVLUMOExtension::SPECAttributeType* attribute);

private:
  // The document is set in the constructor and destroyed with this object, which ends each
  // reference that Document() gave out.
  std::unique_ptr<CCatV5Product> document_;
};
