// CCatV5Entity, the base of the objects behind the host's entity handles: points, curves, surfaces, topology,
// bodies, clouds. An entity builds its records when it is created, registers itself with its document and
// carries its attributes from then on.
#pragma once

#include <cstdint>
#include <memory>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/values.h"
#include "norvlumo/records/geometry_records.h"
#include "norvlumo/session/annotation_kinds.h"

class CCatiaV5File;

namespace norvlumo {

// What an entity is. The numbers are those that records and callers test.
enum class EntityType : std::uint32_t {
  kNone = 0,
  kPoint = 1,
  kLine = 2,
  kCircle = 3,
  kBSpline = 4,
  kSolidBody = 5,
  kSheetBody = 6,
  kLump = 7,
  kVolume = 8,
  kShell = 9,
  kFace = 10,
  kLoop = 11,
  kEdge = 12,
  kVertex = 13,
  kPlanarSurface = 14,
  kCylindricalSurface = 15,
  kConicalSurface = 16,
  kSphericalSurface = 17,
  kToroidalSurface = 18,
  kBSplineSurface = 19,
  kNamedPlane = 20,  // a planar surface that stands alone
  kEdgeLine = 21,
  kEdgeArc = 22,
  kEdgeSpline = 23,
  kEdgeNurbs = 24,
  kEdgeCurve = 25,
  kPointOnEdgeCurve = 26,
  kAxisSystem = 35,
  kAxisVector = 36,
  kCloud = 37,
  kCloudMesh = 38,
  kAxisLine = 44,
  kAxisDirection = 45,
  kCompositeCurve = 47,
  kEllipse = 48,
  kCloudPointSet = 269,
  kCloudEntities = 270,
  kCloudScan = 272,
  kCloudGrid = 273,
  kCloudSetOfScan = 274,
  kCloudSetOfGrid = 275,
};

}  // namespace norvlumo

class CCatV5Entity : public std::enable_shared_from_this<CCatV5Entity> {
public:
  CCatV5Entity(CCatiaV5File& document, norvlumo::EntityType type);
  // Bound to no document.
  CCatV5Entity() : isBound(true) {}
  virtual ~CCatV5Entity();
  CCatV5Entity(const CCatV5Entity&) = delete;
  CCatV5Entity& operator=(const CCatV5Entity&) = delete;

  // The document that the entity belongs to; null once it is closed. Handles outlive their document.
  CCatiaV5File* Document() const { return document_.lock().get(); }

  norvlumo::EntityType Type() const { return type_; }
  std::uint32_t SpecId() const { return specId_; }
  std::uint32_t GeometryId() const { return geometryId_; }
  bool IsShown() const { return shown_; }

  // ---- Records ----

  // Builds the entity's records and gives its geometry id.
  virtual std::uint32_t CreateRecords() { return 0; }
  // Writes the geometry records into the document's geometry stream. Points, curves and axis systems do so
  // when they are created, the others wait in the document's queue for the next body.
  virtual int WriteGeometry();
  // The part's tree has a feature for it, of that spec id.
  virtual bool HasFeature() const { return false; }

  // ---- Handles ----

  // The class of the entity's handle, by which journal and session log name it.
  virtual const char* HandleClass() const { return ""; }
  // Made by a document interface, for one creation. Such entities leave no trace in the session log.
  bool isBound = false;
  bool isCreated = false;

  // ---- Attributes; an entity refuses those that its kind does not have ----

  virtual int SetColor(const KvWColor&) { return -1; }
  virtual int SetCurveLineType(int) { return -1; }
  virtual int SetCurveLineThickness(int) { return -1; }
  virtual int SetEdgeLineType(int) { return -1; }
  virtual int SetEdgeLineThickness(int) { return -1; }
  virtual int SetTransparency(int) { return -1; }
  virtual int SetLayer(int, const char*) { return -1; }
  virtual int SetVisibility(KvWVisibility) { return -1; }
  virtual int AddToSelectionSet(int) { return -1; }
  virtual int SetPublication(const char*) { return -1; }
  virtual int SetParameter(const KvWParameter&) { return -1; }
  virtual int SetMaterial(const KvWMaterial&) { return -1; }
  virtual int SetMaterialLink(const KvWMaterialAsLink&) { return -1; }
  // Gives the annotation's number in the part.
  virtual int SetAnnotation(norvlumo::AnnotationPointer) { return -1; }

protected:
  norvlumo::EntityType type_ = norvlumo::EntityType::kNone;
  std::uint32_t specId_ = 0;      // object number of the entity's feature
  std::uint32_t geometryId_ = 0;  // of the record that stands for the entity; the id that the host knows
  bool shown_ = true;
  std::unique_ptr<norvlumo::GeometryRecords> geometry_;  // until it is written

private:
  std::weak_ptr<CCatiaV5File> document_;
};
