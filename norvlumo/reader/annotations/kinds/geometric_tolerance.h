// A frame of one or more rows: a characteristic, which is the tolerance type, and boxes with the value and
// the datums. Rows count from 1, the boxes of a row from 0 up to and including its "count". Texts and their
// symbol flags are as in KvSimpleText.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"
#include "norvlumo/reader/annotations/semantics/gdt_semantic.h"

// The indicators beside one row. A caption is null where there is none.
class NORVLUMO_API CKvTPSAuxiliaryFeatureIndicator final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;

  CKv_ERROR GetIndicatorCount(std::int32_t& count) const;
  CKv_ERROR GetIndicatorType(std::int32_t index, std::int32_t& code) const;    // 1 to 4, else 0
  CKv_ERROR GetIndicatorSymbol(std::int32_t index, std::int32_t& code) const;  // up to 5
  CKv_ERROR GetIndicatorCaption(std::int32_t index, std::unique_ptr<CKvTPSFormattedText>& caption) const;
  CKv_ERROR GetIndicationCaption(std::unique_ptr<CKvTPSFormattedText>& caption) const;
};

class NORVLUMO_API CKvTPSGeometricTolerance final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  CKv_ERROR GetPosition(Placement& placement) const { return CKvTPSAnnotation::GetPosition(placement); }

  CKv_ERROR GetRowCount(std::int32_t& count) const;
  CKv_ERROR GetBoxCount(std::int32_t row, std::int32_t& lastBox) const;
  // One of KvToleranceType. The code stays in a frame that stores none.
  CKv_ERROR GetToleranceType(std::int32_t row, std::int32_t& code) const;
  CKv_ERROR GetBoxText(std::int32_t row, std::int32_t box, std::string& text, std::string& symbolFlags) const;
  CKv_ERROR GetBoxFormattedText(std::int32_t row, std::int32_t box, FormattedText& text) const;
  // Null for a row without any.
  CKv_ERROR GetAuxiliaryFeatureIndicator(std::int32_t row,
                                         std::unique_ptr<CKvTPSAuxiliaryFeatureIndicator>& indicator) const;

  // Above and below the frame. The style is that of the upper text.
  CKv_ERROR GetTextStyle(TextStyleStruct& style) const;
  CKv_ERROR GetUpperText(std::string& text, std::string& symbolFlags) const;
  CKv_ERROR GetUpperFormattedText(FormattedText& text) const;
  CKv_ERROR GetLowerText(std::string& text, std::string& symbolFlags) const;
  CKv_ERROR GetLowerFormattedText(FormattedText& text) const;

  // The one that it is shown with; null without one.
  CKv_ERROR GetDimension(Shape& dimension) const { return GetVisualizedDimension(dimension); }
  // Both give CKV_NOTHING for a tolerance that is only drawn.
  CKv_ERROR IsSemantic(bool& flag) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSGDTSemantic>& semantic) const;

private:
  CKv_ERROR FindUpperText(const char*& rtf) const;
  CKv_ERROR FindLowerText(const char*& rtf) const;
  CKv_ERROR FindBoxText(std::int32_t row, std::int32_t box, const char*& rtf) const;
  CKv_ERROR CheckRow(std::int32_t row) const;
};
