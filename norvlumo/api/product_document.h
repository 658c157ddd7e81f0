// CKvWCATProduct, a product that its host works on directly, beside other documents. CreateV5CATProduct of
// the module makes it, CloseV5CATProduct writes the product and ends both.
//
// An operation returns 0 or a positive id, and a negative code when it fails. Hosts call operations by their
// position: their order never changes. module.h says more of them.
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class NORVLUMO_API CKvWCATProduct {
public:
  virtual ~CKvWCATProduct() = default;

  // Components and their overrides.
  virtual int AddExistingComponent(const char* path, const KvWTransform* placement, int parentComponent) = 0;
  virtual int SetComponentColor(int component, const KvWColor& color) = 0;
  virtual int SetComponentVisibility(int component, KvWVisibility visibility) = 0;
  virtual int SetComponentTransparency(int component, const int& transparency) = 0;
  virtual int SetComponentLineType(int component, const int& lineType) = 0;
  virtual int SetComponentLineThickness(int component, const int& thickness) = 0;
  virtual int SetComponentMaterial(int component, KvWMaterialGeneric* material) = 0;
  virtual int SetComponentProductProp(int component, const KvWFileProperties* properties) = 0;
  virtual int SetComponentInstanceName(int component, const char* name) = 0;

  // Sub-components: the parts of an existing component. FreeSubCompData releases what GetSubCompData gives.
  virtual int GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids) = 0;
  virtual int SetSubCompColor(int component, int subComponent, const KvWColor& color) = 0;
  virtual int SetSubCompTransparency(int component, int subComponent, const int& transparency) = 0;
  virtual int SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility) = 0;
  virtual int SetSubCompLineType(int component, int subComponent, const int& lineType) = 0;
  virtual int SetSubCompLineThickness(int component, int subComponent, const int& thickness) = 0;
  virtual int SetSubCompTransformationMatrix(int component, int subComponent, const KvWTransform* matrix) = 0;
  virtual int FreeSubCompData(int count, char*** names, int** levels, int** ids) = 0;

  // The product as a whole.
  virtual int SetFileProperties(const KvWFileProperties& properties) = 0;
  virtual int CreateNamedView(KvWProductNamedView* view) = 0;
  virtual int CreateSection(KvWSectionPlane* plane) = 0;
  virtual int SetPreview(const char* bytes, int count) = 0;
  virtual int CreateScene(const KvWScene* scene) = 0;
  virtual int SetParameterDetails(const KvWParameterSet& parameters) = 0;

  virtual int SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) = 0;
  virtual int SetAnnotationDatumElement(KvWDrwDatumElement* annotation) = 0;
  virtual int SetAnnotationRoughness(KvWDrwRoughness* annotation) = 0;
  virtual int SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) = 0;
  virtual int SetAnnotationFlagNote(KvWDrwFlagNote* annotation) = 0;
  virtual int SetAnnotationText(KvWDrwText* annotation) = 0;

  virtual int SetDefaultCameraView(KvWCamera* camera) = 0;
  virtual int CreateLinkedMaterialDoc(const char* path) = 0;
  virtual int AddMaterialToLinkedFile(KvWMaterial* material) = 0;
};
