// CCatV5Module, the interface through which a host works on documents. CCatiaV5Session::GetSessionObject
// gives the session's module. Hosts call it by the position of its operations: their order never changes.
//
// An operation returns 0, a positive id or a count, and a negative code when it fails.
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CKvWCATCgr;
class CKvWCATPart;
class CKvWCATProduct;

// The operations of this class do nothing and return 0; the library's documents override them.
class NORVLUMO_API CCatV5Module {
public:
  CCatV5Module() = default;
  virtual ~CCatV5Module() = default;

  // Documents in session mode: announced by an initialisation call, created by file name, closed by id.
  virtual int CreateV5File(const char* fileName, const char* journalPath, int& journalResult, bool existing);
  virtual int CreateV5File(const char* fileName, bool existing);
  virtual int CloseV5File(int id);

  // Components of a product and their overrides.
  virtual int AddExistingComponent(const char* path, const KvWTransform* placement, int parentComponent);
  virtual int SetComponentColor(int component, const KvWColor& color);
  virtual int SetComponentVisibility(int component, KvWVisibility visibility);
  virtual int SetComponentTransparency(int component, const int& transparency);
  virtual int SetComponentLineType(int component, const int& lineType);
  virtual int SetComponentLineThickness(int component, const int& thickness);

  // The document as a whole.
  virtual int EnableVisualization();
  virtual int SetBoundingSphere(const KvWBoundingSphere& sphere);
  virtual int CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility);
  virtual int SetFileProperties(const KvWFileProperties& properties);
  virtual int SetDefaultPlanesOff();
  virtual int CreateV5LogFile(const char* journalPath);
  virtual int InitializeCATPart(KvWBodyProp* properties, KvWV5Rx release, bool visualization);
  virtual int InitializeCATProduct(KvWV5Rx release);
  virtual int ProcessScenes();
  virtual int CreateCurrentBody(KvWBodyProp* properties, int parentBody);
  virtual int SetCurrentBody(int body);
  virtual int InitializeCATCGR(KvWV5Rx release, bool option);
  virtual int CreateLayers(int count, const int* numbers, const char* const* names);
  virtual int GetDatumElementID(const char* label);
  virtual int CreateNamedView(KvWProductNamedView* view);
  virtual int CreateNamedView(KvWPartNamedView* view);
  virtual int SetComponentMaterial(int component, KvWMaterialGeneric* material);
  virtual int CreateSection(KvWSectionPlane* plane);

  // Sub-components: the parts of an existing component.
  virtual int GetSubCompData(int component, int& count, char**& names, int*& levels, int*& ids);
  virtual int FreeSubCompData(int count, char*** names, int** levels, int** ids);
  virtual int SetSubCompColor(int component, int subComponent, const KvWColor& color);
  virtual int SetSubCompTransparency(int component, int subComponent, const int& transparency);
  virtual int SetSubCompVisibility(int component, int subComponent, KvWVisibility visibility);
  virtual int SetSubCompLineType(int component, int subComponent, const int& lineType);
  virtual int SetSubCompLineThickness(int component, int subComponent, const int& thickness);

  // Preview, texts, memory.
  virtual int SetPreview(const char* bytes, int count);
  virtual int ConvertUnicodeToUTF8String(const unsigned short* text, unsigned char*& utf8);
  virtual int KvWMemoryFree(void** memory);
  virtual int ValidateUTF8String(const unsigned char* text);

  // Scenes, selection sets, captures, publications.
  virtual int CreateScene(const KvWScene* scene);
  virtual int CreateSelectionSet(const char* name);
  virtual int CreateCapture(const KvWCapture* capture);
  virtual int UpdateCaptureWithBodies(int capture, int count, const int* bodies);
  virtual int UpdateCaptureWithAnnotations(int capture, int count, const int* annotations);
  virtual int PublishBody(int body, const char* name);
  virtual int SetComponentProductProp(int component, const KvWFileProperties* properties);
  virtual int SetComponentInstanceName(int component, const char* name);
  virtual int SetSubCompTransformationMatrix(int component, int subComponent, const KvWTransform* matrix);

  // Documents in document-interface mode: the host works through the object it receives, which owns the
  // document.
  virtual int CreateV5CATPart(KvWPartOpt* options, CKvWCATPart*& part);
  virtual int CreateV5CATProduct(KvWProdOpt* options, CKvWCATProduct*& product);
  virtual int CreateV5Cgr(KvWCgrOpt* options, CKvWCATCgr*& cgr);
  virtual int CloseV5CATPart(CKvWCATPart*& part);
  virtual int CloseV5CATProduct(CKvWCATProduct*& product);
  virtual int CloseV5CATCgr(CKvWCATCgr*& cgr);

  // Parameters, annotations, materials.
  virtual int SetParameterDetails(const KvWParameterSet& parameters);
  virtual int SetAnnotation(KvWDrwDatumTarget* annotation);
  virtual int SetAnnotation(KvWDrwDatumElement* annotation);
  virtual int SetAnnotation(KvWDrwRoughness* annotation);
  virtual int SetAnnotation(KvWDrwGeometricalTolerance* annotation);
  virtual int SetAnnotation(KvWDrwNoteObjectAttribute* annotation);
  virtual int SetAnnotation(KvWDrwFlagNote* annotation);
  virtual int SetAnnotation(KvWDrwText* annotation);
  virtual int SetDefaultCameraView(KvWCamera* camera);
  virtual int CreateLinkedMaterialDoc(const char* path);
  virtual int AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody);
  virtual int SetBodyLevelParameter(const KvWParameter& parameter, int body);
};
