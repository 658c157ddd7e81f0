// The kinds of annotations that are drawn. Codes are handed out as they are stored; paths stay the
// document's.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"
#include "norvlumo/reader/annotations/semantics/semantics.h"

class NORVLUMO_API CKvTPSText : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  using CKvTPSAnnotation::GetTextData;
};

class NORVLUMO_API CKvTPSFlagNote final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
  CKv_ERROR GetLinks(std::vector<const char*>& paths) const { return paths = LinkedPaths(), CKV_DONE; }
  CKv_ERROR GetTextBlocString(std::string& text) const;
};

class NORVLUMO_API CKvTPSNOA final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
  CKv_ERROR GetLinks(std::vector<const char*>& paths) const { return paths = LinkedPaths(), CKV_DONE; }
  CKv_ERROR GetNoaFirstString(std::string& text) const;
  CKv_ERROR GetNoaSecondString(std::string& text) const;
};

class NORVLUMO_API CKvTPSWeld final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
  CKv_ERROR GetFormattedText(std::int32_t index, CKvTPSFormattedText& text) const;  // 0 to 14
};

class NORVLUMO_API CKvTPSCapture final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
};

// Rows count from 1; the boxes of a row from 0 up to and including its "count".
class NORVLUMO_API CKvTPSGeometricTolerance final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  using CKvTPSAnnotation::GetPosition;
  using CKvTPSAnnotation::GetTextStyle;
  CKv_ERROR GetRowCount(std::int32_t& count) const;
  CKv_ERROR GetBoxCount(std::int32_t row, std::int32_t& lastBox) const;
  CKv_ERROR GetToleranceType(std::int32_t row, std::int32_t& code) const;
  CKv_ERROR GetBoxText(std::int32_t row, std::int32_t box, KvSimpleText& text) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSGDTSemantic>& semantic) const;
};

class NORVLUMO_API CKvTPSRoughness final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  using CKvTPSAnnotation::GetPosition;
  using CKvTPSAnnotation::GetTextStyle;
  CKv_ERROR GetFieldText(std::int32_t field, KvSimpleText& text) const;  // 1 to 8
};

class NORVLUMO_API CKvTPSDatum : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetAnchoredPosition;
  using CKvTPSAnnotation::GetAngle;
  using CKvTPSAnnotation::GetDisplayMode;
  using CKvTPSAnnotation::GetPosition;
  using CKvTPSAnnotation::GetRotation;
  using CKvTPSAnnotation::GetTextStyle;
};

class NORVLUMO_API CKvTPSSimpleDatum final : public CKvTPSDatum {
public:
  using CKvTPSDatum::CKvTPSDatum;
  CKv_ERROR GetLabel(std::string& label) const;
  CKv_ERROR GetTargetCount(std::int32_t& count) const;
  CKv_ERROR GetTarget(std::int32_t index, Shape& target) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSSimpleDatumSemantic>& semantic) const;  // null without
};

class NORVLUMO_API CKvTPSDatumTarget final : public CKvTPSDatum {
public:
  using CKvTPSDatum::CKvTPSDatum;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDatumTargetSemantic>& semantic) const;  // null without
};

// Of the kinds kDimension and kCoordDimension.
class NORVLUMO_API CKvTPSDimension final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetDisplayMode;
  using CKvTPSAnnotation::GetRotation;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDimensionSemantic>& semantic) const;
};
