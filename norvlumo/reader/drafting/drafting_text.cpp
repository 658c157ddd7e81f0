#include "norvlumo/reader/drafting/drafting_text.h"

#include "norvlumo/reader/drafting/drafting_types.h"
#include "norvlumo/reader/drafting/rtf_text.h"

namespace norvlumo::drafting {
namespace {

constexpr std::int32_t kTypesWithAnchorPos[] = {drafting_type::kDatumTarget.index,
                                                drafting_type::kDatum.index, 238};  // a coordinate dimension

CKv_ERROR ReadCharacters(const Object* feature, const char* rtf, const Standard& standard,
                         TextDataStruct& data, TextStyleStruct& style) {
  KvSimpleText simple;
  if (const CKv_ERROR status = ParseText(rtf, simple); status != CKV_DONE) return status;
  data.text = std::move(simple.text);
  data.symbolFlags = std::move(simple.symbolFlags);
  style = std::move(simple.style);
  style.slant = RealAt(feature, "CharSlant");
  style.globalFlag = (IntAt(feature, "TextGlobalParameter") >> 16 & 255) == 1;
  return standard.Format(rtf, data.formatted, style);
}

}  // namespace

AnchoredPosition ReadAnchoredPosition(const Object* feature, bool isCoordinateDimension) {
  AnchoredPosition position;
  if (feature == nullptr) return position;
  position.x = RealAt(feature, "AnnPositionX");
  position.y = RealAt(feature, "AnnPositionY");
  if (!isCoordinateDimension && std::ranges::count(kTypesWithAnchorPos, Object::GetTypeIndex(feature)) == 0) {
    const std::int32_t column = IntAt(feature, "HorzAnchor");
    const std::int32_t row = IntAt(feature, "VertAnchor");
    if (IsInside(column, 3) && IsInside(row, 3)) position.anchor = 3 * column + 3 - row;
  } else if (const auto stored = Object::FindInt(feature, "AnchorPos")) {
    const bool namesAnchor = *stored >= 21 && *stored <= 29;
    position.anchorKind = namesAnchor ? 2 : 0;
    if (namesAnchor) position.anchor = *stored % 10;
  }
  return position;
}

std::int32_t DisplayModeOf(const Object* feature) {
  constexpr std::array kModes{0, 0, 0, 1, 2};
  return ItemOr(kModes, IntAt(feature, "DisplayModeTextBox"));
}

CKv_ERROR ParseText(const char* rtf, KvSimpleText& text) {
  text = {};
  return Guarded([&] {
    text = ParseRTF(TextOrEmpty(rtf));
    return CKV_DONE;
  });
}

CKv_ERROR ParseText(const char* rtf, std::string& text, std::string& symbolFlags) {
  KvSimpleText simple;
  const CKv_ERROR status = ParseText(rtf, simple);
  text = std::move(simple.text);
  symbolFlags = std::move(simple.symbolFlags);
  return status;
}

CKv_ERROR ParseStyle(const char* rtf, TextStyleStruct& style) {
  KvSimpleText simple;
  const CKv_ERROR status = ParseText(rtf, simple);
  style = std::move(simple.style);
  return status;
}

CKv_ERROR ReadTextStyle(const Object* feature, Release release, bool withScoring, TextStyleStruct& style) {
  constexpr Release kFirstWithScale = kR11;
  style = {};
  const Object* stored = Referenced(feature, "TextStyle");
  if (stored == nullptr) return CKV_OBJECT_MISSING;
  if (release < kFirstWithScale) style.scale = 0;
  style.height = RealAt(stored, "CharHeight", 0, -1);
  style.bold = IntAt(stored, "Bold", 0, -1);
  style.italic = IntAt(stored, "Italic", 0, -1);
  if (const auto color = Object::FindInt(stored, "Color")) style.color = ColorOfInteger(*color);
  const std::int32_t scoring = withScoring ? IntAt(feature, "GlobalTextScoring") : 0;
  style.underline = scoring == 1;
  style.strikeThrough = scoring == 2;
  style.overline = scoring == 3;
  return CopyText(TextOrEmpty(TextAt(stored, "PoliceName")), style.fontName);
}

CKv_ERROR ReadTextData(const Object* feature, const Standard& standard, TextDataStruct& data,
                       TextStyleStruct& style, TextForm form) {
  data = {};
  style = {};
  if (feature == nullptr) return CKV_OBJECT_MISSING;
  const bool isNote = form == TextForm::kNote;
  if (isNote && LacksValue(feature, "AnnPositionX")) return CKV_VALUE_MISSING;
  data.x = RealAt(feature, "AnnPositionX");
  if (isNote && LacksValue(feature, "AnnPositionY")) return CKV_VALUE_MISSING;
  data.y = RealAt(feature, "AnnPositionY");
  if (LacksValue(feature, "AnnAngle")) return CKV_VALUE_MISSING;
  data.angle = RealAt(feature, "AnnAngle");

  const char* name = form == TextForm::kWeld ? "EncodedStrings" : "RTFString";
  const CKvSpecVal* strings = Object::FindValue(feature, name);
  if (isNote && LacksValue(feature, name)) return CKV_VALUE_MISSING;
  if (isNote && CKvSpecVal::GetValueKind(strings) == SpecValueKind::kString &&
      CKvSpecVal::GetValueCount(strings) == 0)
    return CKV_WRONG_VALUE;
  data.wrappingWidth = RealAt(feature, "WrappingWidth");
  const char* rtf = TextAt(feature, name);
  const CKv_ERROR status = rtf == nullptr ? CKV_DONE : ReadCharacters(feature, rtf, standard, data, style);
  if (form == TextForm::kCapture) data.symbolFlags.clear();
  return status;
}

}  // namespace norvlumo::drafting
