/*
 * Answers questions about geometric tolerances and datums from the attributes of their features.
 * Rows and boxes of a tolerance are found by ToleranceBoxes, while styles and texts are mostly
 * parsed from stored strings. Positions are handed out as stored, without the transform that
 * leaders apply. Each call reads the feature anew, so no order of calls is needed.
 */
#include "norvlumo/reader/drawing/annotations/drw_symbols.h"

#include "norvlumo/reader/drafting/datum_texts.h"
#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/drafting/tolerance_boxes.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"

using namespace norvlumo::drawing;

CKv_ERROR CKvDrwGeometricTolerance::GetPosition(Position& position) const {
  // The third number is the first real of a data block, the others are attributes of their own.
  // The answer is done in any case, so it doesn't tell whether they are stored.
  position = {RealAt(object_, "AnnPositionX"), RealAt(object_, "AnnPositionY"),
              Data(object_, "AnnotBloc").Real(0), RealAt(object_, "AnnAngle")};
  return CKV_DONE;
}

CKv_ERROR CKvDrwGeometricTolerance::GetFrame(TextFrameStruct& frame) const {
  // The anchor passed on is that of a default TextFrameStruct, not one read from the feature.
  return ReadSymbolFrame(object_, TextFrameStruct{}.anchor, frame);
}

CKv_ERROR CKvDrwGeometricTolerance::GetRowCount(std::int32_t& count) const {
  count = ToleranceBoxes(object_).RowCount();
  return CKV_DONE;
}

CKv_ERROR CKvDrwGeometricTolerance::GetBoxCount(std::int32_t row, std::int32_t& count) const {
  const ToleranceBoxes boxes(object_);
  // Set before the row is checked, so only the status tells a row that doesn't exist.
  count = boxes.BoxCount(row);
  return DoneIf(boxes.HasRow(row), CKV_OUT_OF_RANGE);
}

CKv_ERROR CKvDrwGeometricTolerance::GetToleranceType(std::int32_t row, std::int32_t& type) const {
  const ToleranceBoxes boxes(object_);
  // A type of 0 has two meanings: with CKV_OUT_OF_RANGE there is no such row, with CKV_DONE the
  // row may just have no type.
  type = boxes.HasRow(row) ? boxes.ToleranceType(row).value_or(0) : 0;
  return DoneIf(boxes.HasRow(row), CKV_OUT_OF_RANGE);
}

CKv_ERROR CKvDrwGeometricTolerance::GetTextStyle(DrwTextStyle& style) const {
  // The style comes from the upper text alone; without one the caller's style stays as it is.
  if (CountIn(object_, "UpperText", SpecValueKind::kString) == 0) return CKV_NOTHING;
  return ParseStyle(TextAt(object_, "UpperText"), style);
}

CKv_ERROR CKvDrwGeometricTolerance::GetBoxText(std::int32_t row, std::int32_t box, std::string& text,
                                               std::string& symbolFlags) const {
  const char* rtf = nullptr;
  const CKv_ERROR found = ToleranceBoxes(object_).FindBoxText(row, box, rtf);
  // Parsed even if the box wasn't found, when rtf may still be null. The status of the search goes
  // first, and that of the parsing counts only for a box that was found.
  const CKv_ERROR parsed = ParseText(rtf, text, symbolFlags);
  return found != CKV_DONE ? found : parsed;
}

CKv_ERROR CKvDrwGeometricTolerance::GetLeader(std::int32_t index, Annotation& leader) const {
  const CKv_ERROR status = CKvDrwLeaderOwner::GetLeader(index, leader);
  // The base class answers CKV_NOT_BUILT for a listed feature that is no annotation; here that
  // counts as a missing leader, and other answers pass unchanged.
  return status == CKV_NOT_BUILT ? CKV_OBJECT_MISSING : status;
}

CKv_ERROR CKvDrwDatum::GetTextStyle(DrwTextStyle& style) const {
  // The two old kinds take their style through ReadTextStyle, which is given the document's
  // release; the others have it in their RTFString.
  if (IsOneOf(Object::GetTypeIndex(object_), drafting_type::kOldDatum.index,
              drafting_type::kOldDatumTarget.index))
    return ReadTextStyle(object_, document_.GetRecord().release, false, style);
  return ParseStyle(TextAt(object_, "RTFString"), style);
}

CKv_ERROR CKvDrwDatum::GetPosition(std::int32_t& anchor, DrwPoint& point, std::int32_t& anchorMode) const {
  const AnchoredPosition position = ReadAnchoredPosition(object_);
  anchor = position.anchor;
  point = {position.x, position.y};
  anchorMode = position.anchorKind;
  return CKV_DONE;
}

CKv_ERROR CKvDrwDatum::GetAngle(double& angle) const {
  angle = RealAt(object_, "AnnAngle");
  // The angle is set either way, so the status has to be checked to know whether it was stored.
  return DoneIf(Has(object_, "AnnAngle"), CKV_ATTRIBUTE_MISSING);
}

CKv_ERROR CKvDrwSimpleDatum::GetLabel(std::string& label) const {
  return ReadDatumLabel(object_, DatumPlace::kDrawing, label);
}

CKv_ERROR CKvDrwDatumTarget::GetUpperText(std::string& text, std::int32_t& symbol) const {
  return ReadUpperText(object_, text, symbol);
}

CKv_ERROR CKvDrwDatumTarget::GetLowerText(std::string& text) const {
  return ReadLowerText(object_, DatumPlace::kDrawing, text);
}

CKv_ERROR CKvDrwDatumTarget::GetLeaderCount(std::int32_t& count) const {
  // The count is filled before the checks, also where they fail. GetLeader of the base class uses
  // it without looking at the status.
  count = CountOf(Listed(object_, "LeaderList"));
  if (LacksValue(object_, "LeaderList")) return CKV_OBJECT_MISSING;
  // A target without the attribute is valid and done, but a list whose values are no objects is
  // not.
  return DoneIf(!Has(object_, "LeaderList") || KindOf(object_, "LeaderList") == SpecValueKind::kObject);
}
