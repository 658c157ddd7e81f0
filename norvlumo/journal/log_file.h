// CLogFile, the writers of the call journal: one for each interface call that is journalled. A document's
// operations call them after their work, while the document's journal is on:
//
//   if (document.IsJournalOn()) CLogFile::Point3D(point, name, result, document);
//
// Arguments: those of the interface call in its order, the entity's name, the call's result, which becomes
// the id of the entry, and the document. Refused calls are journalled, too, with whatever they were given:
// what can be missing is a pointer and counts as empty when it is null, whatever its count says.
//
// A host may write entries of its own, into the journal of the session's work document:
//
//   CLogFile::Point3D({1, 2, 3}, "Probe", -1, CCatiaV5Session::GetSessionObject());
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CCatiaV5File;
class CCatV5Module;
class KvWRepCollection;

class NORVLUMO_API CLogFile {
public:
  CLogFile() = delete;

  // The document that gets an entry. Hosts know it by its module interface only: the session's module stands
  // for the work document. Nothing is written without a document, or while its journal is off.
  class NORVLUMO_API Document {
  public:
    Document(CCatV5Module* module);
    Document(CCatV5Module& module) : Document(&module) {}

    // Null when nothing is written.
    CCatiaV5File* File() const { return file_; }
    void WriteJournalEntity(std::string_view type, int id, std::string_view first,
                            std::string_view second) const;

  private:
    CCatiaV5File* file_;
  };

  // ---- Points, axis systems, curves ----

  static void Point3D(const KvWVector& point, const char* name, int id, Document document);
  static void AxisSystem(const KvWVector& origin, const KvWVector& xDirection, const KvWVector& yDirection,
                         const KvWVector& zDirection, const char* name, int id, Document document);
  // The second vector is the end point of a finite line and the direction of an infinite one.
  static void Line3D(const KvWVector& start, const KvWVector& endOrDirection, const char* name, int id,
                     Document document, bool infinite = false,
                     KvW_InfiniteLineType type = KvW_INFINITELINE_BOTHDIRECTION);
  static void Circle3D(const KvWVector& center, const KvWPlane& plane, double radius, double startAngle,
                       double endAngle, const char* name, int id, Document document);
  static void Ellipse3D(const KvWVector& center, const KvWVector& uVector, const KvWVector& vVector,
                        double majorRadius, double minorRadius, double startAngle, double endAngle,
                        const char* name, int id, Document document);
  static void BSpline(int degree, int knotCount, const double* knots, const int* multiplicities,
                      int controlPointCount, const KvWVector* controlPoints, const double* weights,
                      const char* name, int id, Document document);
  static void CompositeCurve3D(const char* name, bool closed, int id, Document document);

  // ---- Curves on surfaces, edge curves, points on them ----

  static void EdgeLine(int surface, const KvWLimit& origin, const KvWLimit& direction, const KvWLimit& limits,
                       double scale, int id, Document document);
  static void EdgeArc(int surface, const KvWLimit& center, const KvWLimit& patches, double radius,
                      const KvWLimit& angles, double scale, int id, Document document);
  static void EdgeSpline(int surface, int degree, int knotCount, const double* knots,
                         const int* multiplicities, int pointCount, const double* uValues,
                         const double* vValues, const double* uTangents, const double* vTangents, int id,
                         Document document);
  static void EdgeNURBS(int surface, int degree, int knotCount, const double* knots,
                        const int* multiplicities, int controlPointCount, const KvWLimit* controlPoints,
                        const double* weights, const KvWLimit& limits, int id, Document document);
  // A leading curve above 0 stands before the others.
  static void EdgeCurve(int curveCount, const int* curves, const KvWLimit& firstLimit,
                        const KvWLimit& secondLimit, double gap, double tolerance, int id, Document document,
                        int leadingCurve = -1);
  static void POEC(int edgeCurve, int id, Document document);
  // The knot span, from 1, in which a parameter falls, and its distance from the span's start. Beyond the
  // last knot it is the end of the last span; without two knots there is no span: 0, at 0.
  static int tmpGetSegmentAndParamFromGlobalParam(double parameter, double* localParameter, int knotCount,
                                                  const double* knots);

  // ---- Surfaces ----

  static void PlanarSurface(const KvWVector& origin, const KvWVector& uVector, const KvWVector& vVector,
                            double uValue, double vValue, const KvWLimit& uLimits, const KvWLimit& vLimits,
                            bool datumPlane, const char* name, int id, Document document);
  static void CylindricalSurface(const KvWPlane& plane, double radius, double startSweepAngle,
                                 double endSweepAngle, double startLength, double endLength, bool standAlone,
                                 const char* name, int id, Document document);
  static void ConicalSurface(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                             const KvWVector& zVector, double slantAngle, double radius,
                             double startSweepAngle, double endSweepAngle, double startLength,
                             double endLength, bool standAlone, const char* name, int id, Document document);
  static void SphericalSurface(const KvWVector& center, const KvWVector& xVector, const KvWVector& yVector,
                               const KvWVector& zVector, double radius, double startSweepAngle,
                               double endSweepAngle, double startGeneratingAngle, double endGeneratingAngle,
                               bool standAlone, const char* name, int id, Document document);
  static void ToroidalSurface(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                              const KvWVector& zVector, double radius, double generatingRadius,
                              double startSweepAngle, double endSweepAngle, double startGeneratingAngle,
                              double endGeneratingAngle, bool standAlone, const char* name, bool corePart,
                              int id, Document document);
  static void BSplineSurf(int uDegree, int uKnotCount, const double* uKnots, const int* uMultiplicities,
                          int vDegree, int vKnotCount, const double* vKnots, const int* vMultiplicities,
                          int controlPointCount, const KvWVector* controlPoints, const double* weights,
                          int id, Document document);

  // ---- Topology, bodies ----

  static void Loop(int curveCount, const int* curves, bool loopFlag, const bool* orientations, int id,
                   Document document);
  static void Face(int loopCount, const int* loops, bool orientation, int id, Document document);
  static void Shell(int faceCount, const int* faces, const bool* orientations, bool solid, int id,
                    Document document);
  static void Volume(int shellCount, const int* shells, int id, Document document);
  static void Lump(int volume, int id, Document document);
  // Both corners are zero for a body without a bounding box.
  static void Body(int lumpCount, const int* lumps, const KvWVector& minimum, const KvWVector& maximum,
                   const char* name, int id, Document document);

  // ---- Point clouds; their points go to the journal's cloud file ----

  static void CloudBody(int pointSet, int count, const int* entities, const KvWBoundingBox& box,
                        const char* name, int id, Document document);
  static void CloudMesh(const KvWCloudPolygon* mesh, const char* name, int id, Document document);
  static void CloudOfPoints(const KvWCloudBody* cloud, const char* name, int id, Document document);
  static void CloudPointSet(int count, const KvWVector* points, bool writeFloat, int id, Document document);
  static void CloudEntGrid(int pointSet, const KvWCloudGridData* grid, int id, Document document);
  static void CloudEntMesh(int pointSet, const KvWCloudMeshData* mesh, int id, Document document);
  static void CloudEntPoints(int pointSet, const KvWCloudOfPointsData* points, int id, Document document);
  static void CloudEntScan(int pointSet, const KvWCloudScanData* scan, int id, Document document);
  static void CloudEntSetOfGrids(int pointSet, int count, const int* grids, const KvWBoundingBox& box, int id,
                                 Document document);
  static void CloudEntSetOfScans(int pointSet, int count, const int* scans, const KvWBoundingBox& box, int id,
                                 Document document);

  // ---- Tessellations, CGR ----

  // 0; -1, and no entry, for a tessellation without vertices or faces.
  static int BodyVisualData(const KvWBodyTess* body, int id, Document document);
  // Appends the material of a body to a text and gives a copy of that text.
  static std::string BodyMaterialData(const KvWBodyTess* body, std::string& text);
  static void BoundingSphere(const KvWBoundingSphere* sphere, int id, Document document);
  static void BoundingSphere(const KvWBoundingSphere& sphere, int id, Document document) {
    BoundingSphere(&sphere, id, document);
  }
  static void CGRVisualData(int count, const KvWEdgeTess* const* edges, int id, Document document);
  static void CGRVisualData(const KvWEdgeTess* edge, int id, Document document);
  static void CGRVisualizationEnabled(bool enabled, int id, Document document);
  static void WireRepDetails(const KvWWireTess* wire, int id, Document document);
  static void RepCollectionDetails(const KvWRepCollection* child, int id, Document document);
  static void AddedRepInstance(int representation, int id, Document document);
  static void CGRAnnotViewPlane(const KvWCGRViewPlane* plane, int id, Document document);
  static void CGRAnnotation(const KvWCGRAnnotation* annotation, int id, Document document);
  // The pixels of a texture go to the journal's pixel file.
  static void CGRMaterialData(const KvWCGRMaterial* material, int id, Document document);
  static void WritePixels(int count, const unsigned char* pixels, Document document);

  // ---- Materials, properties of bodies and parts ----

  // This and BodyProp_LogFile append to a text and give a copy of it.
  static std::string MaterialPropAnalysRendering(const KvWMaterial* material, std::string& text);
  static void ComponentMatlProperties(int component, const KvWMaterialGeneric* material, int id,
                                      Document document, bool toLinkedFile = false);
  static void LogCreateLinkMaterialDoc(const std::string& path, Document document);
  // The text of a "CreateBody" entry: id -1, no first text.
  static std::string BodyProp_LogFile(const KvWBodyProp* properties, std::string& text, int parent);
  static void InitCatpart(KvWV5Rx release, const KvWBodyProp* properties, Document document);

  // ---- Components of products ----

  static void AddedExistingCompDetails(const char* fileName, const KvWTransform* transform, int parent,
                                       int id, Document document);
  static void TransformationMatrix(const KvWTransform* transform, int id, Document document);
  static void ComponentColor(int component, const KvWColor* color, int id, Document document);
  static void ComponentColor(int component, const KvWColor& color, int id, Document document) {
    ComponentColor(component, &color, id, document);
  }
  static void ComponentLineThickness(int component, int thickness, int id, Document document);
  static void ComponentLineType(int component, int lineType, int id, Document document);
  static void ComponentTransparency(int component, int transparency, int id, Document document);
  static void ComponentVisibility(int component, KvWVisibility visibility, int id, Document document);
  static void SubComponentColor(int component, int subComponent, const KvWColor* color, int id,
                                Document document);
  static void SubComponentColor(int component, int subComponent, const KvWColor& color, int id,
                                Document document) {
    SubComponentColor(component, subComponent, &color, id, document);
  }
  static void SubComponentLineThickness(int component, int subComponent, int thickness, int id,
                                        Document document);
  static void SubComponentLineType(int component, int subComponent, int lineType, int id, Document document);
  static void SubComponentTransparency(int component, int subComponent, int transparency, int id,
                                       Document document);
  static void SubComponentVisibility(int component, int subComponent, KvWVisibility visibility, int id,
                                     Document document);
  static void GetSubCompData(int component, int count, const char* const* names, const int* levels,
                             const int* ids, int id, Document document);

  // ---- Views, scenes, sections, file properties ----

  static void LogDefaultCameraView(const KvWCamera* camera, int id, Document document);
  static void ProductNamedViews(const KvWProductNamedView* view, int id, Document document);
  static void Scenes(const KvWScene* scene, int id, Document document);
  static void SectionPlane(const KvWSectionPlane* plane, int id, Document document);
  static int SetFilePropLogFile(const KvWFileProperties& properties, int id, Document document);

  // ---- 3D annotations of products; those of parts are journalled by the part, CCatiaV5File::Log... ----

  static int SetKvWDrwDatumElementLogFile(const KvWDrwDatumElement* element, Document document);
  static int SetKvWDrwDatumTargetLogFile(const KvWDrwDatumTarget* target, Document document);
  static int SetKvWDrwFlagNoteLogFile(const KvWDrwFlagNote* note, Document document);
  static int SetKvWDrwGDTLogFile(const KvWDrwGeometricalTolerance* tolerance, Document document);
  static int SetKvWDrwRoughnessLogFile(const KvWDrwRoughness* roughness, Document document);
  static int SetKvWDrwTextLogFile(const KvWDrwText* text, Document document);
};
