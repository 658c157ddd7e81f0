/*
 * Reads the rows, boxes, texts and indicators of a drawn tolerance frame from its stored
 * attributes. Public rows count from 1 but ToleranceBoxes counts from 0, so a getter passes its
 * row through CheckRow and then takes 1 off. Texts go in two steps: a Find method fetches the raw
 * RTF, and a parser or the standard's formatter turns it into the answer. The getters keep nothing
 * between calls, so they may come in any order. GetAuxiliaryFeatureIndicator makes the object that
 * answers for the indicators of one row.
 */
#include "norvlumo/reader/annotations/kinds/geometric_tolerance.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/drafting/tolerance_boxes.h"

using namespace norvlumo::tps;

namespace {

// Tells a wrong index from a reference that leads nowhere: the first gives CKV_OUT_OF_RANGE, the
// second CKV_OBJECT_MISSING.
CKv_ERROR FindIndicator(const Object* row, std::int32_t index, const Object*& indicator) {
  indicator = Referenced(row, "Indicators", index);
  if (!IsInside(index, CountIn(row, "Indicators", SpecValueKind::kObject))) return CKV_OUT_OF_RANGE;
  return DoneIf(indicator != nullptr, CKV_OBJECT_MISSING);
}

// An absent attribute and one without strings get different codes, CKV_ATTRIBUTE_MISSING and
// CKV_NOTHING; only a stored string reaches the formatter.
CKv_ERROR ReadCaption(const Object* owner, const Context& context,
                      std::unique_ptr<CKvTPSFormattedText>& caption) {
  if (!Has(owner, "Caption")) return CKV_ATTRIBUTE_MISSING;
  if (CountIn(owner, "Caption", SpecValueKind::kString) == 0) return CKV_NOTHING;
  return context.GetStandard().Format(TextAt(owner, "Caption"), caption);
}

bool ListsObjects(const Object* owner, const char* name) {
  return CKvSpecVal::GetValueKind(Object::FindValue(owner, name)) == SpecValueKind::kObject;
}

}  // namespace

CKv_ERROR CKvTPSAuxiliaryFeatureIndicator::GetIndicatorCount(std::int32_t& count) const {
  count = CountIn(object_, "Indicators", SpecValueKind::kObject);
  return CKV_DONE;
}

CKv_ERROR CKvTPSAuxiliaryFeatureIndicator::GetIndicatorType(std::int32_t index, std::int32_t& code) const {
  // Indexed by the type index within the catalog: 5 gives 1 and 8 gives 4, while 0 to 4 give 0.
  constexpr std::array kByTypeIndex{0, 0, 0, 0, 0, 1, 2, 3, 4};
  code = 0;
  const Object* indicator = nullptr;
  if (const CKv_ERROR status = FindIndicator(object_, index, indicator); status != CKV_DONE) return status;
  if (Object::GetCatalogIndex(indicator) != norvlumo::catalogs::kIndicators) return CKV_NOTHING;
  code = ItemOr(kByTypeIndex, Object::GetTypeIndex(indicator));
  return CKV_DONE;
}

CKv_ERROR CKvTPSAuxiliaryFeatureIndicator::GetIndicatorSymbol(std::int32_t index, std::int32_t& code) const {
  constexpr std::int32_t kLastSymbol = 5;
  code = 0;
  const Object* indicator = nullptr;
  const CKv_ERROR status = FindIndicator(object_, index, indicator);
  // An indicator without a symbol is no failure: the status is then that of the lookup, so
  // CKV_DONE with code 0 if the indicator was found.
  if (!Has(indicator, "Symbol")) return status;
  const auto stored = Object::FindInt(indicator, "Symbol");
  if (!stored || *stored > kLastSymbol) return CKV_NOTHING;
  code = *stored;
  return CKV_DONE;
}

CKv_ERROR CKvTPSAuxiliaryFeatureIndicator::GetIndicatorCaption(
    std::int32_t index, std::unique_ptr<CKvTPSFormattedText>& caption) const {
  caption.reset();
  const Object* indicator = nullptr;
  const CKv_ERROR status = FindIndicator(object_, index, indicator);
  if (!Has(indicator, "HasCaption")) return status;
  const auto hasCaption = Object::FindInt(indicator, "HasCaption");
  if (!hasCaption) return CKV_NOTHING;
  // A stored 0 means that there is no caption: CKV_DONE with a null pointer.
  return *hasCaption == 0 ? CKV_DONE : ReadCaption(indicator, *context_, caption);
}

CKv_ERROR CKvTPSAuxiliaryFeatureIndicator::GetIndicationCaption(
    std::unique_ptr<CKvTPSFormattedText>& caption) const {
  caption.reset();
  const Object* indication = Referenced(object_, "Indication");
  return indication == nullptr ? CKV_DONE : ReadCaption(indication, *context_, caption);
}

CKv_ERROR CKvTPSGeometricTolerance::GetRowCount(std::int32_t& count) const {
  count = ToleranceBoxes(feature_).RowCount();
  return IfDrawn();
}

CKv_ERROR CKvTPSGeometricTolerance::CheckRow(std::int32_t row) const {
  // The row is widened before 1 is taken off, as the lowest 32-bit value would overflow. After
  // CKV_DONE the callers can compute row - 1 in 32 bits.
  return IfDrawn(DoneIf(ToleranceBoxes(feature_).HasRow(std::int64_t{row} - 1), CKV_OUT_OF_RANGE));
}

CKv_ERROR CKvTPSGeometricTolerance::GetBoxCount(std::int32_t row, std::int32_t& lastBox) const {
  const CKv_ERROR status = CheckRow(row);
  // The index of the last box, not a number of boxes: 3 boxes give 2, and an empty row gives -1.
  // On failure lastBox is left alone.
  if (status == CKV_DONE) lastBox = ToleranceBoxes(feature_).BoxCount(row - 1) - 1;
  return status;
}

CKv_ERROR CKvTPSGeometricTolerance::GetToleranceType(std::int32_t row, std::int32_t& code) const {
  const CKv_ERROR status = CheckRow(row);
  if (status == CKV_DONE && Has(feature_, "ToleranceType"))
    code = ToleranceBoxes(feature_).ToleranceType(row - 1).value_or(0);
  return status;
}

// An empty row answers for any box.
CKv_ERROR CKvTPSGeometricTolerance::FindBoxText(std::int32_t row, std::int32_t box, const char*& rtf) const {
  const ToleranceBoxes boxes(feature_);
  const CKv_ERROR status = CheckRow(row);
  // For an empty row rtf stays as the caller set it, null in both getters, and the status is
  // CKV_DONE. A negative box still goes on to the lookup.
  if (status != CKV_DONE || (boxes.BoxCount(row - 1) == 0 && box >= 0)) return status;
  return boxes.FindBoxText(row - 1, box, rtf);
}

CKv_ERROR CKvTPSGeometricTolerance::FindUpperText(const char*& rtf) const {
  rtf = TextAt(feature_, "UpperText");
  return IfDrawn(DoneIf(CountIn(feature_, "UpperText", SpecValueKind::kString) > 0));
}

CKv_ERROR CKvTPSGeometricTolerance::FindLowerText(const char*& rtf) const {
  rtf = TextAt(feature_, "LowerText");
  return IfDrawn(DoneIf(Has(feature_, "LowerText")));
}

CKv_ERROR CKvTPSGeometricTolerance::GetBoxText(std::int32_t row, std::int32_t box, std::string& text,
                                               std::string& symbolFlags) const {
  const char* rtf = nullptr;
  // Entries of a braced list are evaluated from left to right, so rtf is filled before it is
  // parsed. The second call is made even if the first fails. The other text getters and
  // GetTextStyle rely on the same order.
  return FirstFailure({FindBoxText(row, box, rtf), ParseText(rtf, text, symbolFlags)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetBoxFormattedText(std::int32_t row, std::int32_t box,
                                                        FormattedText& text) const {
  const char* rtf = nullptr;
  return FirstFailure({FindBoxText(row, box, rtf), context_->GetStandard().Format(rtf, text)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetTextStyle(TextStyleStruct& style) const {
  const char* rtf = nullptr;
  return FirstFailure({FindUpperText(rtf), ParseStyle(rtf, style)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetUpperText(std::string& text, std::string& symbolFlags) const {
  const char* rtf = nullptr;
  return FirstFailure({FindUpperText(rtf), ParseText(rtf, text, symbolFlags)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetUpperFormattedText(FormattedText& text) const {
  const char* rtf = nullptr;
  return FirstFailure({FindUpperText(rtf), context_->GetStandard().Format(rtf, text)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetLowerText(std::string& text, std::string& symbolFlags) const {
  const char* rtf = nullptr;
  return FirstFailure({FindLowerText(rtf), ParseText(rtf, text, symbolFlags)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetLowerFormattedText(FormattedText& text) const {
  const char* rtf = nullptr;
  return FirstFailure({FindLowerText(rtf), context_->GetStandard().Format(rtf, text)});
}

CKv_ERROR CKvTPSGeometricTolerance::GetAuxiliaryFeatureIndicator(
    std::int32_t row, std::unique_ptr<CKvTPSAuxiliaryFeatureIndicator>& indicator) const {
  indicator.reset();
  // A frame without IndicatorRows ends here with CKV_DONE and a null pointer.
  if (const CKv_ERROR status = CheckRow(row); status != CKV_DONE || !Has(feature_, "IndicatorRows"))
    return status;
  const auto rows = Object::GetReferencedObjects(feature_, "IndicatorRows");
  const Object* stored = ItemOr(rows, row - 1);
  // Entries belong to rows by place alone, so a list whose length differs from the number of rows
  // can't be matched, and none of it is used.
  if (CountOf(rows) != ToleranceBoxes(feature_).RowCount() || stored == nullptr) return CKV_NOTHING;
  return MakeIf(ListsObjects(stored, "Indicators") || ListsObjects(stored, "Indication"), stored, context_,
                indicator);
}

CKv_ERROR CKvTPSGeometricTolerance::IsSemantic(bool& flag) const {
  flag = IsSemanticTolerance(object_);
  return DoneIf(flag);
}

CKv_ERROR CKvTPSGeometricTolerance::GetSemantic(std::unique_ptr<CKvTPSGDTSemantic>& semantic) const {
  return MakeIf(IsSemanticTolerance(object_), object_, context_, semantic, CKV_NOTHING);
}
