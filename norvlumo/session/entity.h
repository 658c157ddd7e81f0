// CCatV5Entity, the base of the objects behind the host's entity handles: points, curves, surfaces, topology,
// bodies, clouds. An entity builds its spec records and geometry records when it is created, registers itself
// with its document and carries its attributes from then on.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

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
  CCatV5Entity(CCatiaV5File& document, norvlumo::EntityType type) : document_(&document), type_(type) {}
  virtual ~CCatV5Entity() = default;
  CCatV5Entity(const CCatV5Entity&) = delete;
  CCatV5Entity& operator=(const CCatV5Entity&) = delete;

  // Builds the entity's spec and geometry records and gives its id.
  virtual std::uint32_t CreateRecords() { return 0; }
  // Writes the geometry records into the document's geometry stream.
  virtual int WriteGeometry() { return 0; }
  // Writes colour, line style, layer and visibility into the part's attribute streams.
  virtual int WriteGraphicAttributes() { return 0; }
  // The ids as eight hex digits, least significant byte first; empty for an entity without.
  virtual std::string GetGeometryIdText() const { return {}; }
  virtual std::string GetSpecIdText() const { return {}; }

  // One byte below 128, with its high bit set; else a byte that tells which bytes of the value are not zero,
  // and those.
  static std::vector<std::uint8_t> EncodeVarInt(std::uint32_t value);
  // 10 and the four bytes of the value.
  static std::array<std::uint8_t, 5> EncodeTaggedInt32(std::uint32_t value);

  // The document that the entity belongs to; null once it is closed. Handles outlive their document.
  CCatiaV5File* Document() const { return document_; }
  virtual void Detach() { document_ = nullptr; }

  norvlumo::EntityType Type() const { return type_; }
  bool IsShown() const { return shown_; }
  std::uint32_t SpecId() const { return specId_; }
  std::uint32_t GeometryId() const { return geometryId_; }
  std::uint32_t GeometrySize() const { return geometrySize_; }
  // What 3D annotations attach to: a point and a direction.
  const std::vector<double>& SupportGeometry() const { return supportGeometry_; }

protected:
  CCatiaV5File* document_;
  norvlumo::EntityType type_;
  std::uint32_t specId_ = 0;      // the entity's feature in the main spec stream
  std::uint32_t geometryId_ = 0;  // the entity's geometry record; the id that the host knows
  std::uint32_t geometrySize_ = 0;
  std::vector<double> supportGeometry_;
  bool shown_ = true;
  // Each can be set once.
  bool layerSet_ = false;
  bool colorSet_ = false;
  bool visibilitySet_ = false;
};
