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

  // 0 to 23: 4 is an angle, 14 a chamfer. One that is not known gives 2.
  CKv_ERROR GetDimensionType(std::int32_t& type) const;
  CKv_ERROR GetMainValue(TPSDimensionValue& value) const;
  CKv_ERROR GetDualValue(TPSDimensionValue& value) const;
  CKv_ERROR GetMainTolerance(TPSDimensionTolerance& tolerance) const;
  CKv_ERROR GetDualTolerance(TPSDimensionTolerance& tolerance) const;
  CKv_ERROR GetValueDisplay(TPSValueDisplay& display) const;
  CKv_ERROR GetValueFrame(std::int32_t& code) const;  // 0 to 3, else -1

  // The second value of a chamfer; its representation, 1 to 4, tells what the two are.
  CKv_ERROR GetChamferRepresentation(std::int32_t& code) const;
  CKv_ERROR GetChamferMainValue(TPSDimensionValue& value) const;
  CKv_ERROR GetChamferDualValue(TPSDimensionValue& value) const;

  CKv_ERROR GetLines(TPSDimensionLines& lines) const;
  CKv_ERROR GetExtensionLines(TPSExtensionLines& lines) const;
  CKv_ERROR GetShortLine(bool& hasOne, TPSShortLine& line) const;
  CKv_ERROR GetLineMode(std::int32_t& code) const;
  // The flag says that only half of it is drawn.
  CKv_ERROR IsStyleFlagSet(bool& flag) const;
  CKv_ERROR GetStyleMode(std::int32_t& code) const;  // 0 to 7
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
