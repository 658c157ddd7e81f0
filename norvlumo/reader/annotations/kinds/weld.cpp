/*
 * Reads a welding symbol from the lists and packed numbers of its feature. Whether the layout is
 * staggered, as told by "GlobalParameter", decides where in "WeldingSymbols" the codes and
 * modifiers of a side stand. Texts are taken from "EncodedStrings" by index and are either
 * formatted or parsed into plain text with flags. Many getters set their output first and then let
 * IfStored report whether the attribute was there at all. The staggered display comes from the
 * drafting standard.
 */
#include "norvlumo/reader/annotations/kinds/weld.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/drafting/drafting_text.h"

using namespace norvlumo::tps;

namespace {

// Where a code of each side stands in "WeldingSymbols", and how long the list must be at least.
struct WeldPlaces {
  std::array<std::int32_t, 4> places;
  std::int32_t sides;
  // 0 asks that the list reach the wanted place itself.
  std::int32_t leastCount = 0;
};
struct WeldLayouts {
  WeldPlaces simple, staggered;
};
// In the staggered layout the sides take turns between two runs that start 7 places apart: side 1
// is at 7, side 3 at 8.
constexpr WeldLayouts kWeldCodes{{{0, 1}, 2}, {{0, 7, 1, 8}, 4, 1}};
constexpr WeldLayouts kFirstWeldModifiers{{{2, 3}, 2}, {{3, 10, 4, 11}, 4, 4}};
// The simple places are those of the first modifier, since one number holds both.
constexpr WeldLayouts kSecondWeldModifiers{{{2, 3}, 2}, {{6, 13}, 2}};

// 0 for a side that the list does not cover; -1 for a place beyond a list that is long enough to count.
std::int32_t WeldElement(const Object* feature, const WeldLayouts& layouts, bool isStaggered,
                         std::int32_t side) {
  const WeldPlaces& layout = isStaggered ? layouts.staggered : layouts.simple;
  if (!IsInside(side, layout.sides)) return 0;
  const std::int32_t place = ItemOr(layout.places, side);
  // A list of two codes shows the difference. Staggered side 1 needs only one entry, so place 7 is
  // tried and gives -1; simple side 1 needs two and reads place 1.
  const std::int32_t needed = layout.leastCount != 0 ? layout.leastCount : place + 1;
  if (CountIn(feature, "WeldingSymbols", SpecValueKind::kInt) < needed) return 0;
  return IntAt(feature, "WeldingSymbols", place, -1);
}

std::int32_t OnlyInteger(const Object* feature, const char* name) {
  // A list of several integers counts as none and gives 0.
  return CountIn(feature, name, SpecValueKind::kInt) == 1 ? IntAt(feature, name) : 0;
}

// The flag stays where there is no number.
template <typename Test>
CKv_ERROR ReadWeldFlag(const Object* feature, const char* name, bool& flag, Test test) {
  // The caller sets the flag beforehand, and that value is the answer when the read fails.
  std::int32_t stored = 0;
  const CKv_ERROR status = ReadInt(feature, name, stored);
  if (status == CKV_DONE) flag = test(stored);
  return status;
}

}  // namespace

CKv_ERROR CKvTPSWeld::IfStored(const char* name) const {
  // The missing attribute's status still passes through IfDrawn, which has the last word.
  return IfDrawn(DoneIf(Has(feature_, name), CKV_ATTRIBUTE_MISSING));
}

// The three flags are the three low bytes of one number.
CKv_ERROR CKvTPSWeld::GetIdentificationLineFlag1(bool& flag) const {
  flag = false;
  return ReadWeldFlag(feature_, "IdentificationLine", flag, [](std::int32_t v) { return v % 2 != 0; });
}

CKv_ERROR CKvTPSWeld::GetIdentificationLineFlag2(bool& flag) const {
  // Starts as true, unlike the other two, so a weld without the number reports this flag as set.
  flag = true;
  return ReadWeldFlag(feature_, "IdentificationLine", flag,
                      [](std::int32_t v) { return !IsOneOf(v / 256, 0, 256); });
}

CKv_ERROR CKvTPSWeld::GetIdentificationLineFlag3(bool& flag) const {
  flag = false;
  return ReadWeldFlag(feature_, "IdentificationLine", flag, [](std::int32_t v) { return v / 256 >= 256; });
}

CKv_ERROR CKvTPSWeld::GetAnchorLeaderSymbolFlag1(bool& flag) const {
  flag = false;
  // 4 stands for both flags, 2 for this one alone and 3 for the other alone.
  return ReadWeldFlag(feature_, "AnchorLeaderSymbol", flag, [](std::int32_t v) { return IsOneOf(v, 2, 4); });
}

CKv_ERROR CKvTPSWeld::GetAnchorLeaderSymbolFlag2(bool& flag) const {
  flag = false;
  return ReadWeldFlag(feature_, "AnchorLeaderSymbol", flag, [](std::int32_t v) { return IsOneOf(v, 3, 4); });
}

CKv_ERROR CKvTPSWeld::GetFormattedText(std::int32_t index, FormattedText& text) const {
  constexpr std::int32_t kStrings = 15;
  // An index from 15 on is handed on as a null string, not refused here.
  const char* rtf = index < kStrings ? TextAt(feature_, "EncodedStrings", index) : nullptr;
  const CKv_ERROR status = context_->GetStandard().Format(rtf, text);
  return status == CKV_DONE ? IfStored("EncodedStrings") : status;
}

CKv_ERROR CKvTPSWeld::ReadString(std::int32_t index, KvSimpleText& text) const {
  constexpr std::int32_t kSimpleStrings = 5;
  const CKv_ERROR status =
      ParseText(index < kSimpleStrings ? TextAt(feature_, "EncodedStrings", index) : nullptr, text);
  return status == CKV_DONE ? IfStored("EncodedStrings") : status;
}

CKv_ERROR CKvTPSWeld::GetEncodedText(std::int32_t index, std::string& text) const {
  KvSimpleText simple;
  const CKv_ERROR status = ReadString(index, simple);
  // Moving the text out leaves the flags intact for the test below.
  text = std::move(simple.text);
  // A single flagged character replaces the status, whatever it was.
  return simple.symbolFlags.find('1') == std::string::npos ? status : CKV_HAS_SYMBOLS;
}

CKv_ERROR CKvTPSWeld::GetEncodedTextFlags(std::int32_t index, std::string& symbolFlags) const {
  KvSimpleText simple;
  const CKv_ERROR status = ReadString(index, simple);
  symbolFlags = std::move(simple.symbolFlags);
  return status;
}

CKv_ERROR CKvTPSWeld::GetWeldingSymbolCode(std::int32_t& code, std::int32_t side) const {
  const std::int32_t stored = WeldElement(feature_, kWeldCodes, IsStaggered(), side);
  // Codes 0 to 33 pass. A side that the list doesn't cover gives 0, not -1.
  code = IsInside(stored, 34) ? stored : -1;
  return IfStored("WeldingSymbols");
}

// In the simple layout one number holds both modifiers, a byte each.
CKv_ERROR CKvTPSWeld::GetWeldingSymbolFirstModifier(std::int32_t& code, std::int32_t side) const {
  code = WeldElement(feature_, kFirstWeldModifiers, IsStaggered(), side);
  // A stored 515 is 2 * 256 + 3, so the first modifier is 3 and the second 2. Staggered layouts
  // have a place for each and must not be split.
  if (!IsStaggered()) code %= 256;
  if (!IsInside(code, 6)) code = 0;
  return IfStored("WeldingSymbols");
}

CKv_ERROR CKvTPSWeld::GetWeldingSymbolSecondModifier(std::int32_t& code, std::int32_t side) const {
  code = WeldElement(feature_, kSecondWeldModifiers, IsStaggered(), side);
  if (!IsStaggered()) code /= 256;
  // The range is checked after the split, since the packed number itself may be far above 7.
  if (!IsInside(code, 8)) code = 0;
  return IfStored("WeldingSymbols");
}

CKv_ERROR CKvTPSWeld::GetStaggered(std::int32_t& value) const {
  // The stored number as it is; the layout used for the codes does not depend on it.
  value = OnlyInteger(feature_, "IsStaggered");
  return IfStored("IsStaggered");
}

bool CKvTPSWeld::IsStaggered() const {
  // Takes bits 2 to 9: 84 to 87 give 21, and 88 to 91 give 22.
  return IsOneOf(OnlyInteger(feature_, "GlobalParameter") >> 2 & 255, 21, 22);
}

CKv_ERROR CKvTPSWeld::HasStaggeredLayout(bool& flag) const {
  flag = IsStaggered();
  return IfStored("GlobalParameter");
}

CKv_ERROR CKvTPSWeld::GetStaggeredDisplay(std::int32_t& code) const {
  constexpr std::string_view kSetting = "Annotation.Welding.WeldingStaggeredDisplay";
  code = -1;
  if (!IsStaggered()) return CKV_NOTHING_TO_RESOLVE;
  const std::string_view choice = context_->GetStandard().ChoiceSetting(kSetting);
  if (choice == "Usual") code = 1;
  if (choice == "Alternative") code = 2;
  // Tells only whether the setting exists, so an unknown choice is done with a code of -1.
  return DoneIf(context_->GetStandard().HasSetting(kSetting));
}

CKv_ERROR CKvTPSWeld::GetStaggeredDisplayOffset(double& offset) const {
  constexpr std::string_view kSetting = "Annotation.Welding.WeldingStaggeredDisplayOffset";
  if (!IsStaggered()) return CKV_NOTHING_TO_RESOLVE;
  // The caller's own value is the fallback, so offset must be initialised before the call.
  offset = context_->GetStandard().RealSetting(kSetting).value_or(offset);
  return DoneIf(context_->GetStandard().HasSetting(kSetting));
}
