// The handles through which a host creates entities: points, curves, surfaces, topology, bodies, clouds.
//
//   CKvWPoint3D point;
//   const int id = point.CreateEntity({1, 2, 3}, "Corner");
//   point.SetColor({255, 0, 0});
//
// In session mode hosts make handles themselves, and CreateEntity adds an entity to the current body of the
// work document, each time it is called. What a part body cannot hold gets a new geometrical set, which is
// the current body from then on; the next solid still goes into the part body, if that is empty. A document
// interface hands out handles that create one entity in one of its bodies; a refusal uses them up, too.
//
// Lengths are millimetres, and no farther than 1e15 from the origin; nor are the axes of an axis system
// longer. Only B-spline surfaces may have farther poles. V5's model ends 1e7 mm from the origin, below V5R14
// 1e6, but nothing refuses what lies beyond. Arrays stay the host's, and are read during the call only.
//
// CreateEntity gives the entity's id, all other operations 0 or a positive number; negative results are codes
// of failures. A handle without an entity gives -1, and so does one whose document is closed. A name that
// another entity or body of the part has already gets a number: "Axis", "Axis_2". Only solids keep theirs.
#pragma once

#include <memory>

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CCatV5Entity;

namespace norvlumo {
struct HandleAccess;
}

class NORVLUMO_API CKvWEntity {
public:
  virtual ~CKvWEntity();

protected:
  CKvWEntity();

  // Attributes. Each class makes those public that its entities have. Colour, line style, layer, visibility
  // and material can be set once; so can a publication, under a name that nothing else in the part has. A
  // material hides the colours and transparencies of a solid and its faces: what shows is its diffuseColor,
  // which is white unless it is set.
  int SetColor(const KvWColor& color);
  // Line type 1 is solid, 2 dotted, 3 dashed, 4 dash-dotted, as axes are. A thickness is a place in a list,
  // no length.
  int SetCurveLineType(const int& lineType);        // 1 to 7
  int SetCurveLineThickness(const int& thickness);  // 1 to 55
  int SetEdgeLineType(const int& lineType);         // the same for the edges of sheets
  int SetEdgeLineThickness(const int& thickness);
  int SetTransparency(const int& transparency);  // 0, opaque, to 255
  int SetLayer(int layer, const char* name);     // 0 to 999
  int SetVisibility(KvWVisibility visibility);
  int AddToSelectionSet(const int& set);
  int SetPublication(const char* name);  // up to 255 bytes
  int SetParameter(const KvWParameter& parameter);
  int SetMaterial(KvWMaterialGeneric* material);
  // Each gives the number of 3D annotations in the part.
  int SetAnnotation(KvWDrwDatumElement* annotation);
  int SetAnnotation(KvWDrwDatumTarget* annotation);
  int SetAnnotation(KvWDrwFlagNote* annotation);
  int SetAnnotation(KvWDrwGeometricalTolerance* annotation);
  int SetAnnotation(KvWDrwNoteObjectAttribute* annotation);
  int SetAnnotation(KvWDrwRoughness* annotation);
  int SetAnnotation(KvWDrwText* annotation);

private:
  friend struct norvlumo::HandleAccess;
  std::shared_ptr<CCatV5Entity> entity_;  // shared with the document
};

class NORVLUMO_API CKvWGeom : public CKvWEntity {};

class NORVLUMO_API CKvWCurve : public CKvWGeom {
public:
  // The polyline of a curve in a CGR document, or of the newest point or curve of a part with visualisation:
  // B-splines and composite curves, with one a segment, show by it alone. -5006 for what lacks its points.
  int SetVisualData(KvWEdgeTess* tessellation);
  int SetVisualData(int count, KvWEdgeTess** tessellations);
};

class NORVLUMO_API CKvWPcurve : public CKvWCurve {};
class NORVLUMO_API CKvWSurface : public CKvWGeom {};

namespace norvlumo {

// The attributes of lines and of all other curves in space.
class NORVLUMO_API SpaceCurveHandle : public CKvWCurve {
public:
  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetAnnotation;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetCurveLineThickness;
  using CKvWEntity::SetCurveLineType;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetMaterial;
  using CKvWEntity::SetParameter;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};

}  // namespace norvlumo

class NORVLUMO_API CKvWTopol : public CKvWEntity {};

// Sheets and solids.
class NORVLUMO_API CKvWBody : public CKvWTopol {
public:
  virtual int SetColor(const KvWColor& color) = 0;
  virtual int SetVisibility(KvWVisibility visibility) = 0;
  virtual int SetVisualData(KvWBodyTess* tessellation) = 0;
  virtual int SetLayer(int layer, const char* name) = 0;
  virtual int AddToSelectionSet(const int& set) = 0;
};
