/*
 * Answers for datums and their targets from two objects. Label, texts, style and movability come
 * from the drafting feature, while the list of targets and the semantics come from the
 * specification object, so these do not depend on the drawing. IsSemantic and GetSemantic test for
 * the same type and must go on doing so, or the flag would promise an object that is not made.
 */
#include "norvlumo/reader/annotations/kinds/datums.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/drafting/datum_texts.h"
#include "norvlumo/reader/drafting/drafting_text.h"

using namespace norvlumo::tps;

CKv_ERROR CKvTPSDatum::GetTextStyle(TextStyleStruct& style) const {
  return ReadTextStyle(feature_, context_->GetRelease(), false, style);
}

CKv_ERROR CKvTPSSimpleDatum::GetLabel(std::string& label) const {
  return ReadDatumLabel(feature_, DatumPlace::kModel, label);
}

CKv_ERROR CKvTPSSimpleDatum::GetTargetCount(std::int32_t& count) const {
  const Data targets(object_, "TargetsBloc");
  count = targets.Ids();
  return targets ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSSimpleDatum::GetTarget(std::int32_t index, Shape& target) const {
  const Data targets(object_, "TargetsBloc");
  // With two targets, index 2 gives CKV_OUT_OF_RANGE. CKV_OBJECT_MISSING is for a datum without
  // the block, or an id within the list that leads to no object.
  return context_->Build(context_->Reference(targets.Id(index)), target,
                         targets && !IsInside(index, targets.Ids()) ? CKV_OUT_OF_RANGE : CKV_OBJECT_MISSING);
}

CKv_ERROR CKvTPSSimpleDatum::IsSemantic(bool& flag) const {
  flag = IsA(object_, "CATTPSDatum");
  return CKV_DONE;
}

CKv_ERROR CKvTPSSimpleDatum::GetSemantic(std::unique_ptr<CKvTPSSimpleDatumSemantic>& semantic) const {
  return MakeIf(IsA(object_, "CATTPSDatum"), object_, context_, semantic);
}

CKv_ERROR CKvTPSDatumTarget::GetTextStyle(TextStyleStruct& style) const {
  const CKv_ERROR status = CKvTPSDatum::GetTextStyle(style);
  const char* rtf = TextAt(feature_, "RTFString");
  // The target's own RTF is used only when the usual reading gives CKV_OBJECT_MISSING; another
  // status is passed on, whatever the RTF holds.
  return status == CKV_OBJECT_MISSING && rtf != nullptr ? ParseStyle(rtf, style) : status;
}

CKv_ERROR CKvTPSDatumTarget::GetUpperText(std::string& text, std::int32_t& symbol) const {
  return ReadUpperText(feature_, text, symbol);
}

CKv_ERROR CKvTPSDatumTarget::GetLowerText(std::string& text) const {
  return ReadLowerText(feature_, DatumPlace::kModel, text);
}

CKv_ERROR CKvTPSDatumTarget::GetMovable(bool& isMovable) const {
  const bool isOld = Object::IsOfType(feature_, drafting_type::kOldDatumTarget);
  // The old form gives false together with CKV_NOTHING_TO_RESOLVE, so false alone does not mean
  // that a target is fixed; the status has to be looked at too.
  isMovable = !isOld && IntAt(feature_, "Movable") != 0;
  return isOld ? CKV_NOTHING_TO_RESOLVE : DoneIf(feature_ != nullptr);
}

CKv_ERROR CKvTPSDatumTarget::IsSemantic(bool& flag) const {
  flag = IsA(object_, "CATTPSTarget");
  return CKV_DONE;
}

CKv_ERROR CKvTPSDatumTarget::GetSemantic(std::unique_ptr<CKvTPSDatumTargetSemantic>& semantic) const {
  return MakeIf(IsA(object_, "CATTPSTarget"), object_, context_, semantic);
}
