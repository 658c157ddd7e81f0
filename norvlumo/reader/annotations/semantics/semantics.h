// What semantic tolerances, dimensions, datums and targets mean, apart from how they are drawn. Codes are
// handed out as they are stored.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

// Gives the semantic classes a common constructor, from an object and its context, and the types
// of their results. Parameter, Surface and Collection are unique_ptr, so what a getter hands out
// belongs to the caller.
class NORVLUMO_API CKvTPSSemantic : public CKvTPSObject {
public:
  using Shape = CKvTPSShape::Shape;
  using Parameter = std::unique_ptr<CKvUserParameter>;
  using Surface = std::unique_ptr<CKvUserSurface>;
  using Collection = std::unique_ptr<CKvObjectCollection>;
  using CKvTPSObject::CKvTPSObject;
};

// The further rows of a composite tolerance.
class NORVLUMO_API CKvGDTCompositeTolerance final : public CKvTPSSemantic {
public:
  using CKvTPSSemantic::CKvTPSSemantic;
  // A kind of -1 means no segment or a stored kind out of range; the status tells the two apart.
  CKv_ERROR GetSecondSegmentValue(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetSecondSegmentDatums(std::array<bool, 3>& flags) const;
  CKv_ERROR GetThirdSegmentValue(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetThirdSegmentDatums(std::array<bool, 2>& flags) const;
};

// Reads one geometric tolerance. TolBloc supplies the zone, its value and several modifiers, while
// planes, projection, unit basis and shift have blocks of their own, so one getter can fail where
// the others succeed.
class NORVLUMO_API CKvTPSGDTSemantic final : public CKvTPSSemantic {
public:
  using CKvTPSSemantic::CKvTPSSemantic;
  CKv_ERROR GetToleranceType(std::int32_t& characteristic) const;  // 1 to 17
  CKv_ERROR GetTolBlocCode(std::int32_t& code) const;
  // A zone of kind 0 or 1 has a value, one of kind 2 boundaries.
  CKv_ERROR GetZoneKind(std::int32_t& kind) const;
  CKv_ERROR GetToleranceValue(Parameter& value) const;
  // Both stay null unless GetZoneKind gives 2.
  CKv_ERROR GetZoneBoundaries(Surface& first, Surface& second) const;
  CKv_ERROR GetCompositeTolerance(std::unique_ptr<CKvGDTCompositeTolerance>& composite) const;
  CKv_ERROR GetModifiers(std::vector<std::int32_t>& codes) const;  // 1 to 14, ascending
  CKv_ERROR GetIntersectionPlane(std::int32_t& code, Shape& datum) const;
  // The angle is set only for code 1, the case in which GetOrientationPlaneGeometry can have
  // shapes.
  CKv_ERROR GetOrientationPlane(std::int32_t& code, Shape& datum, Parameter& angle) const;
  CKv_ERROR GetOrientationPlaneGeometry(Shape& first, Shape& second) const;
  CKv_ERROR GetThreadSpecification(std::int32_t& code) const;
  CKv_ERROR GetControlledElement(std::int32_t& code, Surface& surface) const;
  CKv_ERROR IsUnitBasisSet(bool& flag) const;
  // With kind -1 there is no selected value, and the call can still succeed.
  CKv_ERROR GetUnitBasis(std::int32_t& code, Parameter& first, Parameter& second, std::int32_t& kind,
                         Parameter& selected) const;
  CKv_ERROR GetProjectedZone(Surface& surface, Parameter& length, Parameter& second) const;
  CKv_ERROR GetProjectedZoneExtension(Collection& geometry, bool& flag) const;
  // A null first beside a set second is a regular result, as a length that is not positive has no
  // dimension.
  CKv_ERROR GetProjectedZoneDimensions(Shape& first, Shape& second) const;
  CKv_ERROR GetProfileShift(std::int32_t& kind, Parameter& value) const;
  CKv_ERROR GetReferenceFrame(Shape& frame) const;
  CKv_ERROR GetBasicDimensions(Collection& dimensions) const;
};

// Reads one dimension, mainly from DimensionBloc. GetToleranceKind should come first: 0 leads to
// GetLimits, 1 to GetToleranceParameter, 2 to GetToleranceWithFlag and 4 to GetGeneralTolerance.
// In a block of three or more ints the getters that do not match answer CKV_NOTHING_TO_RESOLVE.
class NORVLUMO_API CKvTPSDimensionSemantic final : public CKvTPSSemantic {
public:
  using CKvTPSSemantic::CKvTPSSemantic;
  CKv_ERROR GetDimensionKind(std::int32_t& kind) const { return GetCode(0, 7, kind); }
  CKv_ERROR GetDimensionSubtype(std::int32_t& subtype) const { return GetCode(1, 6, subtype); }  // 3 a thread
  // It tells which of the next four answers: 0, 1, 2 or 4.
  CKv_ERROR GetToleranceKind(std::int32_t& kind) const;
  CKv_ERROR GetLimits(Parameter& lower, Parameter& upper, bool& flag) const;
  CKv_ERROR GetToleranceParameter(Parameter& value) const { return GetTolerance(1, 3, 2, value); }
  CKv_ERROR GetToleranceWithFlag(Parameter& value, bool& flag) const;
  CKv_ERROR GetGeneralTolerance(std::string& text) const;
  // The pitch is -1 unless hasPitch is true and a thread feature was found.
  CKv_ERROR GetThread(bool& hasPitch, double& pitch, Parameter& fit, bool& isStandard) const;
  CKv_ERROR GetOrientation(Surface& surface) const;
  // The text is null when no set code is shown as text.
  CKv_ERROR GetModifiers(std::vector<std::int32_t>& codes, Shape& text) const;  // 28 to 32

private:
  // Accepts 0 to count - 1. Other values come out as 0, so only the status tells them from a
  // stored 0.
  CKv_ERROR GetCode(std::int32_t index, std::int32_t count, std::int32_t& code) const;
  CKv_ERROR Require(std::int32_t index, std::int32_t code) const;
  CKv_ERROR GetTolerance(std::int32_t kind, std::int32_t leastIds, std::int32_t index,
                         Parameter& value) const;
};

// Reads one datum. The first four getters work without a test of the standard; the later ones
// answer CKV_NOTHING_TO_RESOLVE where the standard does not fit, whatever their blocks hold.
class NORVLUMO_API CKvTPSSimpleDatumSemantic final : public CKvTPSSemantic {
public:
  using CKvTPSSemantic::CKvTPSSemantic;
  CKv_ERROR GetLabelParameter(Parameter& label) const;
  CKv_ERROR GetDatumFeature(Surface& surface) const;
  CKv_ERROR GetDatumType(std::int32_t& code) const;
  CKv_ERROR GetTargetText(Shape& text) const;
  // Under ISO and JIS, from the standard's version 3 on.
  CKv_ERROR GetTheoreticallyExactDimensions(bool& hasFirst, Shape& first, bool& hasSecond,
                                            Shape& second) const;
  CKv_ERROR GetBasicDimension(bool& flag, Shape& dimension) const;
  CKv_ERROR GetContactingFeature(Surface& surface) const;
  CKv_ERROR GetProjectedExtension(bool& flag, bool& secondFlag, Collection& annotations) const;
  CKv_ERROR GetTextVisualization(std::int32_t& code, Shape& text) const;
};

// Reads one datum target. Most of it lies in TargetBloc, where the kind, the flag and the sizes
// are counted from the end, so entries added at the front do not move them.
class NORVLUMO_API CKvTPSDatumTargetSemantic final : public CKvTPSSemantic {
public:
  using CKvTPSSemantic::CKvTPSSemantic;
  CKv_ERROR GetLabel(bool& flag, std::string& label) const;
  CKv_ERROR GetTargetParameter(Parameter& parameter) const;
  // Kind 1 has one size, kind 2 two, kind 3 none.
  CKv_ERROR GetTargetArea(std::int32_t& kind, Parameter& first, Parameter& second) const;
  CKv_ERROR GetSizeDisplay(std::int32_t& code) const;
  CKv_ERROR GetTextVisualization(Shape& text) const;
  // Needs a display of the target and version 4 or later of the standard; before that isMovable is
  // false and support null.
  CKv_ERROR GetMovableTarget(bool& isMovable, Surface& support) const;
  CKv_ERROR GetBasicDimensions(Collection& dimensions) const;
};
