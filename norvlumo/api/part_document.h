// CKvWCATPart, a part that its host works on directly, beside other documents. CreateV5CATPart of the module
// makes it, CloseV5CATPart writes the part and ends both.
//
// An operation returns 0, a positive number or id, and a negative code when it fails. Hosts call operations
// by their position: their order never changes. module.h says more of those that the module has, too.
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CKvWEntity;

class NORVLUMO_API CKvWCATPart {
public:
  virtual ~CKvWCATPart() = default;

  // Handles of entities that can then be created in the part. The kind decides the handle's class and whether
  // the body must suit it. The host owns the handle until RemoveEntity. -12000 for an unknown kind, -12001
  // for a body that does not suit it.
  //
  //    0 CKvWPoint3D              11 CKvWBSplineSurface   22 CKvWLump
  //    1 CKvWLine3D               12 CKvWEdgeLine         23 CKvWSheetBody
  //    2 CKvWCircle3D             13 CKvWEdgeArc          24 CKvWSolidBody, one for each part or hybrid body
  //    3 CKvWEllipse3D            14 CKvWEdgeSpline       25 CKvWAxisSystem, also for body -1
  //    4 CKvWBSpline3D            15 CKvWEdgeNURBS        26 CKvWCloudOfPoint
  //    5 CKvWCompositeCurve       16 CKvWEdgeCurve        27 CKvWCloudMesh
  //    6 CKvWPlanarSurface        17 CKvWPOEC             28 CKvWSolidBody, in any body
  //    7 CKvWCylindricalSurface   18 CKvWLoop             29 CKvWCloudPointSet
  //    8 CKvWConicalSurface       19 CKvWFace             30 CKvWCloudGeomEntity
  //    9 CKvWSphericalSurface     20 CKvWShell            31 CKvWCloudGeomBody
  //   10 CKvWToroidalSurface      21 CKvWVolume
  //
  // Points, curves in space, sheets, axis systems and clouds take any body but a part body.
  virtual int CreateKvWEntity(int kind, CKvWEntity*& entity, int body) = 0;
  virtual int RemoveEntity(CKvWEntity*& entity) = 0;

  virtual int SetDefaultPlanesOff() = 0;
  // Gives the new body's number. CCatV5Module::CreateCurrentBody tells which kind takes which.
  virtual int CreateBody(KvWBodyProp* properties, int parentBody) = 0;
  virtual int CreateLayers(int count, const int* numbers, const char* const* names) = 0;
  virtual int GetDatumElementID(const char* label) = 0;
  virtual int CreateNamedView(KvWPartNamedView* view) = 0;
  virtual int SetPreview(const char* bytes, int count) = 0;
  virtual int CreateSelectionSet(const char* name) = 0;
  virtual int CreateCapture(const KvWCapture* capture) = 0;
  virtual int UpdateCaptureWithBodies(int capture, int count, const int* bodies) = 0;
  virtual int UpdateCaptureWithAnnotations(int capture, int count, const int* annotations) = 0;
  virtual int PublishBody(int body, const char* name) = 0;
  virtual int CreateFilter(int count, const int* layers, const char* name, KvWVisibility visibility) = 0;
  virtual int SetFileProperties(const KvWFileProperties& properties) = 0;
  virtual int SetParameterDetails(const KvWParameterSet& parameters) = 0;

  virtual int SetAnnotationDatumTarget(KvWDrwDatumTarget* annotation) = 0;
  virtual int SetAnnotationDatumElement(KvWDrwDatumElement* annotation) = 0;
  virtual int SetAnnotationRoughness(KvWDrwRoughness* annotation) = 0;
  virtual int SetAnnotationGeometricalTolerance(KvWDrwGeometricalTolerance* annotation) = 0;
  virtual int SetAnnotationNoteObjectAttribute(KvWDrwNoteObjectAttribute* annotation) = 0;
  virtual int SetAnnotationFlagNote(KvWDrwFlagNote* annotation) = 0;
  virtual int SetAnnotationText(KvWDrwText* annotation) = 0;

  virtual int SetDefaultCameraView(KvWCamera* camera) = 0;
  virtual int CreateLinkedMaterialDoc(const char* path) = 0;
  // As that of the module, but 0 in place of -6108.
  virtual int AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody) = 0;
  virtual int SetBodyLevelParameter(const KvWParameter& parameter, int body) = 0;
};
