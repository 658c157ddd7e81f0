/*
 * Answers the name, text, frame and leader count of a text or balloon from its stored feature,
 * fresh at each call. Positions leave through the view's transform, so that they suit the leaders,
 * which are mapped likewise.
 */
#include "norvlumo/reader/drawing/annotations/drw_text.h"

#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"

using namespace norvlumo::drawing;

// Whatever feature is not of the text type counts as a balloon.
CKvDrwText::CKvDrwText(const Source& source)
    : CKvDrwLeaderOwner(
          source, Object::GetTypeIndex(&source.object) == drafting_type::kText.index ? kText : kBalloon) {}

CKv_ERROR CKvDrwText::GetName(std::string& name) const {
  // An alias attribute that is present wins; the number is the way out where there is none.
  if (Has(object_, "DrwAliasName")) return CopyText(TextOrEmpty(TextAt(object_, "DrwAliasName")), name);
  name.clear();
  return Guarded([&] {
    if (object_->GetInstanceNumber() > 0) name = "Text." + std::to_string(object_->GetInstanceNumber());
    return CKV_DONE;
  });
}

CKv_ERROR CKvDrwText::GetTextData(TPSTextData& data, DrwTextStyle& style) const {
  const CKv_ERROR status = ReadTextData(object_, document_.GetStandard(), data, style);
  // Mapped whatever the status is, so a caller may go on with a position that was read only in
  // part.
  const auto [x, y] = transform_.MapPoint({data.x, data.y});
  data.parallelToScreen = 1;
  data.x = x;
  data.y = y;
  return status;
}

CKv_ERROR CKvDrwText::GetFrame(TPSTextFrame& frame) const { return ReadTextFrame(object_, frame); }

CKv_ERROR CKvDrwText::GetLeaderCount(std::int32_t& count) const {
  count = CountOf(Listed(object_, "LeaderList"));
  return CKV_DONE;
}
