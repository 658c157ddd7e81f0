// Datums: a label in a frame; and their targets: a circle with a size above its line and a label below.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"
#include "norvlumo/reader/annotations/semantics/datum_semantics.h"

class NORVLUMO_API CKvTPSDatum : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetAnchoredPosition;
  using CKvTPSAnnotation::GetAngle;
  using CKvTPSAnnotation::GetDisplayMode;
  using CKvTPSAnnotation::GetRotation;
  CKv_ERROR GetPosition(std::int32_t& anchor, Position& position) const {
    return CKvTPSAnnotation::GetPosition(anchor, position);
  }
  virtual CKv_ERROR GetTextStyle(TextStyleStruct& style) const;
};

class NORVLUMO_API CKvTPSSimpleDatum final : public CKvTPSDatum {
public:
  using CKvTPSAnnotation::GetVisualizedDimension;
  using CKvTPSDatum::CKvTPSDatum;

  CKv_ERROR GetLabel(std::string& label) const;
  // CKV_OBJECT_MISSING for a datum without a list of targets.
  CKv_ERROR GetTargetCount(std::int32_t& count) const;
  CKv_ERROR GetTarget(std::int32_t index, Shape& target) const;
  CKv_ERROR IsSemantic(bool& flag) const;
  // Null for one that is only drawn.
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSSimpleDatumSemantic>& semantic) const;
};

class NORVLUMO_API CKvTPSDatumTarget final : public CKvTPSDatum {
public:
  using CKvTPSDatum::CKvTPSDatum;

  CKv_ERROR GetTextStyle(TextStyleStruct& style) const override;
  // The symbol before the text: 1 a diameter, 2 a square, else 0.
  CKv_ERROR GetUpperText(std::string& text, std::int32_t& symbol) const;
  CKv_ERROR GetLowerText(std::string& text) const;
  // CKV_NOTHING_TO_RESOLVE for a target of the old form.
  CKv_ERROR GetMovable(bool& isMovable) const;
  CKv_ERROR IsSemantic(bool& flag) const;
  // Null for one that is only drawn.
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDatumTargetSemantic>& semantic) const;
};
