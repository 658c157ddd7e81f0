// The kinds of annotations that are drawn. Codes are handed out as they are stored; paths stay the
// document's.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation.h"
#include "norvlumo/reader/annotations/semantics/semantics.h"
#include "norvlumo/reader/part/named_view.h"

// A text as it stands, and the base of the flag note, the NOA, the weld and the capture, which add
// what their own blocks or attributes hold.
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
  // Gives CKV_DONE even without the block, for which GetNoaFirstString gives CKV_OBJECT_MISSING.
  CKv_ERROR GetNoaSecondString(std::string& text) const;
  // 0, 1 or 2, or -1 where the stored number is neither 1 nor 2.
  CKv_ERROR GetNoaType(std::int32_t& type) const;
};

class NORVLUMO_API CKvTPSWeld final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
  CKv_ERROR GetFormattedText(std::int32_t index, CKvTPSFormattedText& text) const;  // 0 to 14
  // With CKV_HAS_SYMBOLS the text is filled all the same; the code says that some of its
  // characters are symbols rather than letters.
  CKv_ERROR GetEncodedText(std::int32_t index, KvSimpleText& text) const;           // 0 to 4
  CKv_ERROR HasStaggeredLayout(bool& flag) const;
  // Of side 0 or 1; up to 3 in a staggered layout.
  struct Symbol {
    // As GetWeldingSymbol fills them, the code is 0 to 33, or -1 for a stored value outside that;
    // the modifiers are 0 to 5 and 0 to 7, with 0 for a value outside.
    std::int32_t code = 0, firstModifier = 0, secondModifier = 0;
  };
  // A side that the layout doesn't have gives CKV_DONE and a symbol of zeros.
  CKv_ERROR GetWeldingSymbol(std::int32_t side, Symbol& symbol) const;
};

class NORVLUMO_API CKvTPSCapture final : public CKvTPSText {
public:
  using CKvTPSText::CKvTPSText;
  // One of the two, or neither.
  struct Camera {
    std::optional<CKvNamedView> namedView;
    std::vector<double> cached;  // 14, as stored
    // Stays false where a view is linked, as the cached block isn't read then.
    bool flag = false;
  };
  CKv_ERROR GetText(std::string& text) const;
  CKv_ERROR GetCamera(Camera& camera) const;
  // Those of its own document.
  CKv_ERROR GetCapturedAnnotations(std::vector<Shape>& annotations) const;
  CKv_ERROR GetCapturedViews(std::vector<Shape>& views) const;
};

// Rows count from 1; the boxes of a row from 0 up to and including its "count".
class NORVLUMO_API CKvTPSGeometricTolerance final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  using CKvTPSAnnotation::GetPosition;
  using CKvTPSAnnotation::GetTextStyle;
  CKv_ERROR GetRowCount(std::int32_t& count) const;
  // -1 for a row without boxes, also where the stored number is negative; a stored 4 gives 3.
  CKv_ERROR GetBoxCount(std::int32_t row, std::int32_t& lastBox) const;
  // -1 where nothing is stored for the row.
  CKv_ERROR GetToleranceType(std::int32_t row, std::int32_t& code) const;
  CKv_ERROR GetBoxText(std::int32_t row, std::int32_t box, KvSimpleText& text) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSGDTSemantic>& semantic) const;
  CKv_ERROR GetDimension(Shape& dimension) const { return GetVisualizedDimension(dimension); }
  CKv_ERROR GetUpperText(KvSimpleText& text) const { return GetText("UpperText", text); }
  CKv_ERROR GetLowerText(KvSimpleText& text) const { return GetText("LowerText", text); }

private:
  // Shared by the upper and the lower text, which differ in the attribute name only.
  CKv_ERROR GetText(const char* name, KvSimpleText& text) const;
};

class NORVLUMO_API CKvTPSRoughness final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetFrame;
  using CKvTPSAnnotation::GetPosition;
  using CKvTPSAnnotation::GetTextStyle;
  // A literal subtext goes before the RTF text of the same field.
  CKv_ERROR GetFieldText(std::int32_t field, KvSimpleText& text) const;  // 1 to 8
  // Each is 1 to 4 when unpacked from GlobalParameter; values from their own attributes are handed
  // out unchecked.
  CKv_ERROR GetRoughTypes(std::int32_t& symbolType, std::int32_t& contactArea) const;
  CKv_ERROR IsInverted(bool& flag) const;
  CKv_ERROR GetRoughMode(std::int32_t& lay) const;
};

// What the simple datum and the datum target have in common. It adds no data of its own, only a
// choice of the annotation's getters.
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
  // The index counts from 0. CKV_OUT_OF_RANGE needs a block to measure against; without one the
  // answer is CKV_OBJECT_MISSING.
  CKv_ERROR GetTarget(std::int32_t index, Shape& target) const;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSSimpleDatumSemantic>& semantic) const;  // null without
  using CKvTPSAnnotation::GetVisualizedDimension;
};

class NORVLUMO_API CKvTPSDatumTarget final : public CKvTPSDatum {
public:
  using CKvTPSDatum::CKvTPSDatum;
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDatumTargetSemantic>& semantic) const;  // null without
  CKv_ERROR GetUpperText(std::string& text, std::int32_t& symbol) const;  // 1 a diameter, 2 a square
  CKv_ERROR GetLowerText(std::string& text) const;
};

// Of the kinds kDimension and kCoordDimension.
class NORVLUMO_API CKvTPSDimension final : public CKvTPSAnnotation {
public:
  using CKvTPSAnnotation::CKvTPSAnnotation;
  using CKvTPSAnnotation::GetDisplayMode;
  using CKvTPSAnnotation::GetRotation;
  // Without semantics a coordinate dimension gives CKV_NOTHING_TO_RESOLVE, the other kind
  // CKV_NOTHING.
  CKv_ERROR GetSemantic(std::unique_ptr<CKvTPSDimensionSemantic>& semantic) const;
};
