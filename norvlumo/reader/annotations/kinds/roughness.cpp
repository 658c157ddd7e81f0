/*
 * Reads a roughness symbol from the attributes of its feature, which come in an older and a newer
 * layout. The getters for codes and texts try the plain form first and fall back to the packed
 * number or the RTF strings. Both text getters go through one lookup that tells them which form a
 * field has, and then convert it. The last two methods ask the drafting standard instead of the
 * feature. Outputs are often filled even where the status is a failure, so callers must check the
 * status.
 */
#include "norvlumo/reader/annotations/kinds/roughness.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/drafting/datum_texts.h"
#include "norvlumo/reader/drafting/drafting_text.h"

using namespace norvlumo::tps;

namespace {

// Old symbols have a plain literal for a field, newer ones a string of RTF in "Texts".
struct RoughnessField {
  CKv_ERROR status;
  // Empty for an RTF field, for a failed lookup and for a literal without text, so the readers
  // take the RTF path in all three cases, in the last two with a null rtf.
  std::string_view plain = {};
  const char* rtf = nullptr;
};

// Looks for the literal first, then for the RTF. Field 3, for instance, is entry 2 of
// "SubtextList" or string 5 of "Texts".
RoughnessField FindField(const Object* feature, std::int32_t field) {
  constexpr std::array kPlaces{0, 7, 8, 5, 4, 1, 2, 6, 3};  // by field; the first string is the lay
  if (feature == nullptr) return {CKV_OBJECT_MISSING};
  // Place 0 belongs to the lay, so it can double as the mark of a field number that is not valid;
  // field 0 is refused the same way.
  if (ItemOr(kPlaces, field) == 0) return {CKV_OUT_OF_RANGE};
  // An entry that is there but yields no literal ends the search with CKV_OBJECT_MISSING; "Texts"
  // is not tried then.
  if (Referenced(feature, "SubtextList", field - 1) != nullptr) {
    const Object* literal = SubtextLiteral(feature, field - 1);
    return {DoneIf(literal != nullptr, CKV_OBJECT_MISSING), TextOfLiteral(literal)};
  }
  // The lay and eight fields make nine strings. A shorter list is refused as a whole, even if the
  // wanted place is within it.
  if (CountIn(feature, "Texts", SpecValueKind::kString) < CountOf(kPlaces)) return {CKV_NOTHING};
  const char* rtf = TextAt(feature, "Texts", ItemOr(kPlaces, field));
  return {DoneIf(rtf != nullptr), {}, rtf};
}

}  // namespace

CKv_ERROR CKvTPSRoughness::GetOrientation(Shape& shape, std::array<double, 4>& values) const {
  // Filled before the shape is asked for, so the numbers are set whatever status comes back.
  values = OrientationValues(feature_, "AssocOri");
  return GetAssociatedOrientation(shape);
}

CKv_ERROR CKvTPSRoughness::GetTextStyle(TextStyleStruct& style) const {
  const CKv_ERROR status = ReadTextStyle(feature_, context_->GetRelease(), false, style);
  style.scale = TextStyleStruct{}.scale;  // in every release
  // Only a missing style object leads on to the RTF; other failures are returned as they are.
  if (status != CKV_OBJECT_MISSING || feature_ == nullptr) return status;
  if (CountIn(feature_, "Texts", SpecValueKind::kString) == 0) return CKV_NOTHING;
  return ParseStyle(TextAt(feature_, "Texts"), style);
}

// Newer symbols pack these into "GlobalParameter": two bits each, then one for the inversion.
CKv_ERROR CKvTPSRoughness::GetRoughTypes(std::int32_t& symbolType, std::int32_t& contactArea) const {
  // Both attributes must be there, or both values come from the packed number. With 22 (binary
  // 10110) the type is 2 + 1 = 3, the contact area 1 + 1 = 2, and bit 16 says inverted.
  const bool hasOwn = Has(feature_, "RoughType") && Has(feature_, "RoughContactArea");
  const std::int32_t bits = IntAt(feature_, "GlobalParameter");
  symbolType = hasOwn ? IntAt(feature_, "RoughType", 0, 1) : (bits & 3) + 1;
  contactArea = hasOwn ? IntAt(feature_, "RoughContactArea", 0, 1) : (bits >> 2 & 3) + 1;
  return IfDrawn(DoneIf(hasOwn || Has(feature_, "GlobalParameter")));
}

CKv_ERROR CKvTPSRoughness::IsInverted(bool& flag) const {
  const bool hasOwn = Has(feature_, "RoughInvert");
  // The mask applies to the packed number alone; a stored "RoughInvert" counts as true for
  // anything but 0.
  flag = (hasOwn ? IntAt(feature_, "RoughInvert") : IntAt(feature_, "GlobalParameter") & 16) != 0;
  return IfDrawn(DoneIf(hasOwn || Has(feature_, "GlobalParameter")));
}

CKv_ERROR CKvTPSRoughness::GetRoughMode(std::int32_t& lay) const {
  constexpr std::string_view kLetters = "nMCRPX=Q";
  lay = IntAt(feature_, "RoughMode", 0, 1);
  if (Has(feature_, "RoughMode")) return CKV_DONE;
  const char* rtf = TextAt(feature_, "Texts");
  if (rtf == nullptr) return IfDrawn(CKV_NOTHING);
  KvSimpleText simple;
  const CKv_ERROR status = ParseText(rtf, simple);
  // The letter's position plus one is the code: "R" is at 3 and gives 4. An empty text yields a
  // null character, which is not found, so lay keeps its 1.
  const std::size_t place = kLetters.find(simple.text[0]);
  if (place != kLetters.npos) lay = static_cast<std::int32_t>(place) + 1;
  return status;
}

CKv_ERROR CKvTPSRoughness::GetFieldText(std::int32_t field, std::string& text,
                                        std::string& symbolFlags) const {
  const RoughnessField found = FindField(feature_, field);
  // ParseText runs even after a failed lookup, but the lookup's status is listed first and so
  // wins.
  if (found.plain.empty()) return FirstFailure({found.status, ParseText(found.rtf, text, symbolFlags)});
  return Guarded([&] {
    text = found.plain;
    // One flag per byte keeps both strings equally long; a text of four bytes gets "0000".
    symbolFlags.assign(text.size(), '0');
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSRoughness::GetFieldFormattedText(std::int32_t field, FormattedText& text) const {
  const RoughnessField found = FindField(feature_, field);
  // For a plain field this status is dropped and the text is replaced below.
  const CKv_ERROR status = FirstFailure({found.status, context_->GetStandard().Format(found.rtf, text)});
  if (found.plain.empty()) return status;
  return Guarded([&] {
    text = std::make_unique<CKvTPSFormattedText>(CKvTPSFormattedText::Source{std::string(found.plain), true});
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSRoughness::GetExtensionLineSettings(double& overrun, double& gap,
                                                    bool& hasSymbolLength) const {
  const Standard& standard = context_->GetStandard();
  // A missing number becomes 1 and the status is still CKV_DONE, so callers can't tell a default
  // from a stored value.
  overrun = standard.RealSetting("Annotation.Roughness.ExtensionLine.Overrun").value_or(1);
  gap = standard.RealSetting("Annotation.Roughness.ExtensionLine.GapToSurf").value_or(1);
  hasSymbolLength = standard.ChoiceSetting("Annotation.Roughness.ExtensionLine.LengthSymbol") == "Yes";
  return CKV_DONE;
}

CKv_ERROR CKvTPSRoughness::GetLeaderAnchorSettings(bool& hasOwnGap, double& gap) const {
  constexpr std::string_view kGap = "Annotation.Roughness.LeaderGap";
  const Standard& standard = context_->GetStandard();
  hasOwnGap = false;
  gap = 0;
  if (standard.ParentName().empty()) return CKV_NOTHING;
  if (standard.ParentName() != "ANSI" && standard.ParentName() != "ASME") return CKV_NOTHING_TO_RESOLVE;
  if (!standard.HasSettings()) return CKV_NOTHING;
  // Done with hasOwnGap false means that the standard itself decides the gap.
  if (standard.ChoiceSetting("Annotation.Roughness.LeaderAnchorAccordingToStandard") == "Yes")
    return CKV_DONE;
  hasOwnGap = true;
  // A setting that is stored without a usable number gives 0; the standard's data block is asked
  // only if the setting is absent.
  gap = standard.HasSetting(kGap) ? standard.RealSetting(kGap).value_or(0)
                                  : DataBlock::GetValue21(context_->StandardData());
  return CKV_DONE;
}
