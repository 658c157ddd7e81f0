#include "norvlumo/reader/drafting/datum_texts.h"

#include "norvlumo/reader/drafting/drafting_text.h"

namespace norvlumo::drafting {
namespace {

CKv_ERROR ReadLowerLine(const char* rtf, DatumPlace place, std::string& text) {
  KvSimpleText both;
  if (const CKv_ERROR status = ParseText(rtf, both); status != CKV_DONE) return status;
  const bool isModel = place == DatumPlace::kModel;
  const std::size_t end = isModel ? both.text.find('\n') : both.text.rfind('\n');
  if (end == std::string::npos) return isModel ? CKV_OBJECT_MISSING : CKV_DONE;
  return CopyText(std::string_view(both.text).substr(end + 1), text);
}

}  // namespace

CKv_ERROR ReadDatumLabel(const Object* feature, DatumPlace place, std::string& label) {
  label.clear();
  if (place == DatumPlace::kDrawing && feature != nullptr &&
      !Object::IsOfType(feature, drafting_type::kOldDatum)) {
    std::string symbolFlags;
    return ParseText(TextAt(feature, "RTFString"), label, symbolFlags);
  }
  const Object* literal = SubtextLiteral(feature, 0);
  if (literal == nullptr) return CKV_OBJECT_MISSING;
  return place == DatumPlace::kModel ? ReadLiteralText(literal, label)
                                     : CopyText(TextOfLiteral(literal), label);
}

CKv_ERROR ReadUpperText(const Object* feature, std::string& text, std::int32_t& symbol) {
  constexpr char kSymbols[] = {'D', 25};  // diameter and square, in the symbol font
  text.clear();
  symbol = 0;
  if (Referenced(feature, "SubtextList") != nullptr) {
    if (SubtextLiteral(feature, 0) != nullptr) symbol = IntAt(feature, "HasDiameter");
    return CopyText(TextOfLiteral(SubtextLiteral(feature, 0)), text);
  }
  KvSimpleText both;
  if (const CKv_ERROR status = ParseText(TextAt(feature, "RTFString"), both); status != CKV_DONE)
    return status;
  std::size_t first = 0;
  for (std::int32_t i = 0; i < CountOf(kSymbols); ++i) {
    if (both.text[first] != kSymbols[i] || both.symbolFlags[first] != '1') continue;
    symbol = i + 1;
    ++first;
  }
  const std::size_t end = both.text.rfind('\n');
  if (end == std::string::npos || both.text[first] == '\n') return CKV_OBJECT_MISSING;
  return CopyText(std::string_view(both.text).substr(first, end - first), text);
}

CKv_ERROR ReadLowerText(const Object* feature, DatumPlace place, std::string& text) {
  text.clear();
  if (feature == nullptr) return CKV_OBJECT_MISSING;
  const bool hasSubtext = Referenced(feature, "SubtextList", 1) != nullptr;
  const Object* literal = SubtextLiteral(feature, 1);
  if (place == DatumPlace::kModel) {
    if (hasSubtext) return CopyText(TextOfLiteral(literal), text);
    if (!Has(feature, "RTFString")) return CKV_OBJECT_MISSING;
  } else if (Object::IsOfType(feature, drafting_type::kOldDatumTarget)) {
    if (literal == nullptr) return DoneIf(hasSubtext, CKV_OBJECT_MISSING);
    const bool isText = CKvSpecVal::CountOfKind(Object::GetLiteralValue(literal), SpecValueKind::kString) > 0;
    return isText ? CopyText(TextOfLiteral(literal), text) : CKV_NOTHING;
  }
  const char* rtf = TextAt(feature, "RTFString");
  return rtf == nullptr ? CKV_NOTHING : ReadLowerLine(rtf, place, text);
}

}  // namespace norvlumo::drafting
