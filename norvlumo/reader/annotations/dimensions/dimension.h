// The two kinds of 3D dimensions: those with lines and a value, and those that give the coordinates of a
// point.
#pragma once

#include "norvlumo/reader/annotations/dimensions/dimension_records.h"
#include "norvlumo/reader/annotations/kinds/annotation.h"
#include "norvlumo/reader/annotations/semantics/dimension_semantic.h"

namespace norvlumo::tps {
class DraftedDimension;
struct DimensionSettings;
}  // namespace norvlumo::tps

class NORVLUMO_API CKvTPSDimension : public CKvTPSAnnotation {
public:
  enum Kind : std::int32_t { kSemantic = 1, kBasic = 2, kCoordinates = 3, kOnlyDrawn = 4 };
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetDisplayMode;
  using CKvTPSAnnotation::GetRotation;

  CKv_ERROR GetDimensionKind(std::int32_t& kind) const;
  // These two are for a semantic one.
  CKv_ERROR HasToleranceKind5(bool& flag) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDimensionSemantic>& semantic) const;
};

// Lengths, angles, radii and chamfers. A dual value is the same in a second unit. Where the document lacks
// the lines or the value, the questions about them give CKV_NOTHING.
class NORVLUMO_API CKvTPSLinearDimension final : public CKvTPSDimension {
public:
  CKvTPSLinearDimension(const CKvSpecObject* object, norvlumo::tps::SharedContext context);
  ~CKvTPSLinearDimension() override;

  // One of KvDimensionType, up to 23; one that is not stored gives a length.
  CKv_ERROR GetDimensionType(std::int32_t& type) const;
  CKv_ERROR GetMainValue(TPSDimensionValue& value) const;
  CKv_ERROR GetDualValue(TPSDimensionValue& value) const;
  CKv_ERROR GetMainTolerance(TPSDimensionTolerance& tolerance) const;
  CKv_ERROR GetDualTolerance(TPSDimensionTolerance& tolerance) const;
  CKv_ERROR GetValueDisplay(TPSValueDisplay& display) const;
  // Where the dual value stands: 1 below the main one, 2 as in a fraction, 3 beside it; 0 there is none.
  CKv_ERROR GetValueFrame(std::int32_t& code) const;

  // What the two values of a chamfer are: 1 a length alone, 2 two lengths, 3 a length and an angle, 4 an
  // angle and a length.
  CKv_ERROR GetChamferRepresentation(std::int32_t& code) const;
  // The second one.
  CKv_ERROR GetChamferMainValue(TPSDimensionValue& value) const;
  CKv_ERROR GetChamferDualValue(TPSDimensionValue& value) const;

  CKv_ERROR GetLines(TPSDimensionLines& lines) const;
  CKv_ERROR GetExtensionLines(TPSExtensionLines& lines) const;
  CKv_ERROR GetShortLine(bool& hasOne, TPSShortLine& line) const;
  CKv_ERROR GetLineMode(std::int32_t& code) const;
  // The flag says that only half of it is drawn.
  CKv_ERROR IsStyleFlagSet(bool& flag) const;
  // What the dimension line follows: 1 the horizontal, 2 the vertical, 3 what is measured; 0 to 7.
  CKv_ERROR GetStyleMode(std::int32_t& code) const;
  CKv_ERROR GetStyleIndex(std::int32_t& code) const;
  CKv_ERROR GetStandardValueData(bool& flag, std::array<double, 2>& values) const;

  // Of a semantic one: whether it is a size of a surface of class 0, and whether it stands for several.
  CKv_ERROR GetSizeFlag(bool& flag) const;
  CKv_ERROR GetMultipleFlag(bool& flag) const;

private:
  norvlumo::tps::DimensionSettings Settings() const;

  std::unique_ptr<const norvlumo::tps::DraftedDimension> drafted_;
};

class NORVLUMO_API CKvTPSCoordDimension final : public CKvTPSDimension {
public:
  using CKvTPSAnnotation::GetAngle;
  using CKvTPSDimension::CKvTPSDimension;
  CKv_ERROR GetPosition(std::int32_t& anchor, Position& position) const {
    return CKvTPSAnnotation::GetPosition(anchor, position);
  }

  // One for each coordinate.
  CKv_ERROR GetTexts(std::array<std::string, 3>& texts) const;
  CKv_ERROR GetTextStyle(TextStyleStruct& style) const;
};
