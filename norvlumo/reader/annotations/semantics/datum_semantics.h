// What semantic datums and their targets mean, apart from how they are drawn. Codes are handed out as they
// are stored; no document has shown yet what those without words mean.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSSimpleDatumSemantic final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  CKv_ERROR GetLabelParameter(Parameter& label) const;
  // Null for an ordinary datum, whose face CKvTPSAnnotation::GetGeometry has.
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

class NORVLUMO_API CKvTPSDatumTargetSemantic final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  CKv_ERROR GetLabel(bool& flag, std::string& label) const;
  CKv_ERROR GetTargetParameter(Parameter& parameter) const;
  // 1 a circle with its diameter, 2 a rectangle with two sides, 3 a point.
  CKv_ERROR GetTargetArea(std::int32_t& kind, Parameter& first, Parameter& second) const;
  CKv_ERROR GetSizeDisplay(std::int32_t& code) const;
  CKv_ERROR GetTextVisualization(Shape& text) const;
  CKv_ERROR GetMovableTarget(bool& isMovable, Surface& support) const;
  CKv_ERROR GetBasicDimensions(Collection& dimensions) const;
};
