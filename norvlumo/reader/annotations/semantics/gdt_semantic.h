// What a semantic tolerance means, apart from how it is drawn. Codes are handed out as they are stored; no
// document has shown yet what those without words mean.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

// The further rows of a composite tolerance.
class NORVLUMO_API CKvGDTCompositeTolerance final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  CKv_ERROR GetSecondSegmentValue(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetSecondSegmentDatums(std::array<bool, 3>& flags) const;
  CKv_ERROR GetThirdSegmentValue(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetThirdSegmentDatums(std::array<bool, 2>& flags) const;
};

class NORVLUMO_API CKvTPSGDTSemantic final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  // They count otherwise than the types that the frame shows, KvToleranceType.
  enum Characteristic : std::int32_t {
    kStraightness = 1,
    kFlatness = 3,
    kCircularity,
    kCylindricity,
    kLineProfile,
    kSurfaceProfile,
    kParallelism,
    kPerpendicularity,
    kAngularity,
    kPosition,
    kConcentricity,
    kSymmetry,
    kPositionOfLineProfile,
    kPositionOfSurfaceProfile,
    kTotalRunout,
    kCircularRunout,
  };

  // A Characteristic.
  CKv_ERROR GetToleranceType(std::int32_t& characteristic) const;
  CKv_ERROR GetTolBlocCode(std::int32_t& code) const;
  // A zone of kind 0 or 1 has a value, one of kind 2 boundaries.
  CKv_ERROR GetZoneKind(std::int32_t& kind) const;
  CKv_ERROR GetToleranceValue(Parameter& value) const;
  CKv_ERROR GetZoneBoundaries(Surface& first, Surface& second) const;
  CKv_ERROR GetCompositeTolerance(std::unique_ptr<CKvGDTCompositeTolerance>& composite) const;
  // Ascending: 1 to 3 are of the material's condition, 4 to 6 of the zone's shape, 10 is for the median
  // feature, 11 a common zone, 13 a projected one, 14 a shifted profile; up to 14.
  CKv_ERROR GetModifiers(std::vector<std::int32_t>& codes) const;
  CKv_ERROR GetIntersectionPlane(std::int32_t& code, Shape& datum) const;
  // The angle is that of code 1.
  CKv_ERROR GetOrientationPlane(std::int32_t& code, Shape& datum, Parameter& angle) const;
  CKv_ERROR GetOrientationPlaneGeometry(Shape& first, Shape& second) const;
  // Which diameter is meant: 2 the major one, 3 the minor one, 1 where none is named.
  CKv_ERROR GetThreadSpecification(std::int32_t& code) const;
  CKv_ERROR GetControlledElement(std::int32_t& code, Surface& surface) const;
  CKv_ERROR IsUnitBasisSet(bool& flag) const;
  CKv_ERROR GetUnitBasis(std::int32_t& code, Parameter& first, Parameter& second, std::int32_t& kind,
                         Parameter& selected) const;
  CKv_ERROR GetProjectedZone(Surface& surface, Parameter& length, Parameter& second) const;
  CKv_ERROR GetProjectedZoneExtension(Collection& geometry, bool& flag) const;
  CKv_ERROR GetProjectedZoneDimensions(Shape& first, Shape& second) const;
  CKv_ERROR GetProfileShift(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetReferenceFrame(Shape& frame) const;
  CKv_ERROR GetBasicDimensions(Collection& dimensions) const;
};
