/*
 * Answers for the drawn annotations from two places: the data blocks of object_, such as NoaBloc,
 * and the attributes of feature_, such as BoxNumber. The getters read anew at each call, so they
 * need no order. Many fill their output before they work out the status, so a default can come
 * with a failure. BoxNumber serves as the table of rows for the tolerance getters,
 * HasStaggeredLayout decides how GetWeldingSymbol reads its integers, and both list getters of a
 * capture go through OwnEntry.
 */
#include "norvlumo/reader/annotations/kinds/kinds.h"

#include <unordered_set>

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/loader/document_contents.h"

using namespace norvlumo::tps;

namespace {

// The left side of the comma sets the pointer, to null where there are no semantics, and the right
// side hands the test back, so that a caller can turn it into a status.
template <typename Semantic>
bool MakeSemantic(bool isSemantic, const Object* object, const SharedContext& context,
                  std::unique_ptr<Semantic>& semantic) {
  return semantic = isSemantic ? std::make_unique<Semantic>(object, context) : nullptr, isSemantic;
}

// BoxNumber has one integer for each row, so with 3 of them rows 1 to 3 exist.
bool HasRow(const Object* tolerance, std::int32_t row) {
  return row >= 1 && row <= CountIn(tolerance, "BoxNumber", SpecValueKind::kInt);
}

// In a product, an entry with a link text lies in another document.
const Object* OwnEntry(const Data& listed, std::int32_t index, const Context& context) {
  const bool isLinked =
      context.part == nullptr && CKvSpecDataBlock::GetLinkText(listed.Get(), index) != nullptr;
  return isLinked ? nullptr : context.Reference(listed.Id(index));
}

}  // namespace

CKv_ERROR CKvTPSFlagNote::GetTextBlocString(std::string& text) const {
  return text = Data(object_, "TextBloc").Text(0), CKV_DONE;
}

CKv_ERROR CKvTPSNOA::GetNoaFirstString(std::string& text) const {
  return text = Data(object_, "NoaBloc").Text(0), Data(object_, "NoaBloc") ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSNOA::GetNoaSecondString(std::string& text) const {
  return text = Data(object_, "NoaBloc").Text(1), CKV_DONE;
}

CKv_ERROR CKvTPSWeld::GetFormattedText(std::int32_t index, CKvTPSFormattedText& text) const {
  text = Format(index < 15 ? TextAt(feature_, "EncodedStrings", index) : nullptr);
  return Shown(DoneIf(Has(feature_, "EncodedStrings"), CKV_ATTRIBUTE_MISSING));
}

CKv_ERROR CKvTPSGeometricTolerance::GetRowCount(std::int32_t& count) const {
  return count = CountIn(feature_, "BoxNumber", SpecValueKind::kInt), Shown();
}

CKv_ERROR CKvTPSGeometricTolerance::GetBoxCount(std::int32_t row, std::int32_t& lastBox) const {
  if (!HasRow(feature_, row)) return Shown(CKV_OUT_OF_RANGE);
  return lastBox = std::max(IntAt(feature_, "BoxNumber", row - 1), 0) - 1, CKV_DONE;
}

CKv_ERROR CKvTPSGeometricTolerance::GetToleranceType(std::int32_t row, std::int32_t& code) const {
  if (!HasRow(feature_, row)) return Shown(CKV_OUT_OF_RANGE);
  return code = IntAt(feature_, "ToleranceType", row - 1, -1), CKV_DONE;
}

CKv_ERROR CKvTPSGeometricTolerance::GetBoxText(std::int32_t row, std::int32_t box, KvSimpleText& text) const {
  text = {};
  if (!HasRow(feature_, row) || !IsInside(box, IntAt(feature_, "BoxNumber", row - 1)))
    return Shown(CKV_OUT_OF_RANGE);
  // StringList runs through the rows without a break, so the boxes of earlier rows are added: with
  // 3 and 2 in BoxNumber, box 1 of row 2 is string 1 + 3 = 4. The sum has 64 bits because the
  // stored numbers could take it past 32; one that is no valid index leaves the text empty.
  std::int64_t index = box;
  for (std::int32_t i = 0; i < row - 1; ++i) index += IntAt(feature_, "BoxNumber", i);
  if (IsInside(index, INT32_MAX))
    text = ParseRTF(ViewOf(TextAt(feature_, "StringList", static_cast<std::int32_t>(index))));
  return DoneIf(Has(feature_, "StringList"));
}

CKv_ERROR CKvTPSGeometricTolerance::GetSemantic(std::unique_ptr<CKvTPSGDTSemantic>& semantic) const {
  return DoneIf(MakeSemantic(CharacteristicOf(object_) != 0, object_, context_, semantic));
}

CKv_ERROR CKvTPSRoughness::GetFieldText(std::int32_t field, KvSimpleText& text) const {
  // The place in Texts by field: field 1 is at 7 and field 8 at 3. The 0 in front marks field 0 as
  // invalid.
  constexpr std::array kPlaces{0, 7, 8, 5, 4, 1, 2, 6, 3};
  text = {};
  if (ItemOr(kPlaces, field) == 0) return Shown(CKV_OUT_OF_RANGE);
  if (const Object* literal = Subtext(field - 1)) {
    ReadLiteralText(literal, text.text);
    // Literal text brings no flags, so each character gets a '0'. The text has to be read first,
    // as its length sets that of the flags.
    return text.symbolFlags.assign(text.text.size(), '0'), CKV_DONE;
  }
  const char* rtf = TextAt(feature_, "Texts", ItemOr(kPlaces, field));
  return text = ParseRTF(ViewOf(rtf)), Shown(DoneIf(rtf != nullptr));
}

CKv_ERROR CKvTPSSimpleDatum::GetLabel(std::string& label) const {
  label.clear();
  return Subtext(0) == nullptr ? CKV_OBJECT_MISSING : ReadLiteralText(Subtext(0), label);
}

CKv_ERROR CKvTPSSimpleDatum::GetTargetCount(std::int32_t& count) const {
  const Data targets(object_, "TargetsBloc");
  return count = targets.Ids(), targets ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSSimpleDatum::GetTarget(std::int32_t index, Shape& target) const {
  const Data targets(object_, "TargetsBloc");
  return context_->Build(context_->Reference(targets.Id(index)), target,
                         targets && !IsInside(index, targets.Ids()) ? CKV_OUT_OF_RANGE : CKV_OBJECT_MISSING);
}

CKv_ERROR CKvTPSSimpleDatum::GetSemantic(std::unique_ptr<CKvTPSSimpleDatumSemantic>& semantic) const {
  return MakeSemantic(IsA(object_, "CATTPSDatum"), object_, context_, semantic), CKV_DONE;
}

CKv_ERROR CKvTPSDatumTarget::GetSemantic(std::unique_ptr<CKvTPSDatumTargetSemantic>& semantic) const {
  return MakeSemantic(IsA(object_, "CATTPSTarget"), object_, context_, semantic), CKV_DONE;
}

CKv_ERROR CKvTPSDimension::GetSemantic(std::unique_ptr<CKvTPSDimensionSemantic>& semantic) const {
  return DoneIf(MakeSemantic(IsA(object_, "CATTPSDimension"), object_, context_, semantic),
                kind_ == KvTPSKind::kCoordDimension ? CKV_NOTHING_TO_RESOLVE : CKV_NOTHING);
}

CKv_ERROR CKvTPSNOA::GetNoaType(std::int32_t& type) const {
  const Data note(object_, "NoaBloc");
  // The first integer decides: 1 gives 0, 2 gives 1 or 2, and anything else -1. For 2 the answer
  // is 2 only if the second integer of NoaEnhancedBloc is 1.
  type = note.Int(0) == 1 ? 0 : note.Int(0) != 2 ? -1 : Data(object_, "NoaEnhancedBloc").Int(1) == 1 ? 2 : 1;
  return note ? CKV_DONE : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSWeld::GetEncodedText(std::int32_t index, KvSimpleText& text) const {
  text = ParseRTF(ViewOf(index < 5 ? TextAt(feature_, "EncodedStrings", index) : nullptr));
  if (text.symbolFlags.find('1') != std::string::npos) return CKV_HAS_SYMBOLS;
  return Shown(DoneIf(Has(feature_, "EncodedStrings"), CKV_ATTRIBUTE_MISSING));
}

CKv_ERROR CKvTPSWeld::HasStaggeredLayout(bool& flag) const {
  // The layout number is in the eight bits above the lowest two: 84 >> 2 is 21, and so is 87 >> 2.
  flag = CountIn(feature_, "GlobalParameter", SpecValueKind::kInt) == 1 &&
         IsOneOf(IntAt(feature_, "GlobalParameter") >> 2 & 0xFF, 21, 22);
  return Shown(DoneIf(Has(feature_, "GlobalParameter"), CKV_ATTRIBUTE_MISSING));
}

CKv_ERROR CKvTPSWeld::GetWeldingSymbol(std::int32_t side, Symbol& symbol) const {
  constexpr std::array kCodes{0, 7, 1, 8}, kFirstModifiers{3, 10, 4, 11}, kSecondModifiers{6, 13, -1, -1};
  const auto stored = [&](std::int32_t index) { return IntAt(feature_, "WeldingSymbols", index, -1); };
  bool isStaggered = false;
  // The status isn't needed: without GlobalParameter the flag is false, and the plain layout
  // applies.
  HasStaggeredLayout(isStaggered);
  symbol = {};
  if (!Has(feature_, "WeldingSymbols")) return Shown(CKV_ATTRIBUTE_MISSING);
  if (!IsInside(side, isStaggered ? 4 : 2)) return CKV_DONE;
  // In a staggered layout the tables give the places of a side: side 1 reads 7, 10 and 13, and
  // sides 2 and 3 have no second modifier. Otherwise one integer holds both modifiers: 515 in
  // place 2 gives side 0 the modifiers 3 and 2.
  symbol = isStaggered ? Symbol{stored(ItemOr(kCodes, side)), stored(ItemOr(kFirstModifiers, side)),
                                stored(ItemOr(kSecondModifiers, side))}
                       : Symbol{stored(side), stored(side + 2) % 256, stored(side + 2) / 256};
  if (!IsInside(symbol.code, 34)) symbol.code = -1;
  if (!IsInside(symbol.firstModifier, 6)) symbol.firstModifier = 0;
  if (!IsInside(symbol.secondModifier, 8)) symbol.secondModifier = 0;
  return CKV_DONE;
}

CKv_ERROR CKvTPSGeometricTolerance::GetText(const char* name, KvSimpleText& text) const {
  return text = ParseRTF(ViewOf(TextAt(feature_, name))), Shown(DoneIf(Has(feature_, name)));
}

CKv_ERROR CKvTPSRoughness::GetRoughTypes(std::int32_t& symbolType, std::int32_t& contactArea) const {
  // The two attributes count only together; if one is absent, both answers come from the packed
  // bits. There 6 gives symbol type (6 & 3) + 1 = 3 and contact area (6 >> 2 & 3) + 1 = 2.
  const bool hasOwn = Has(feature_, "RoughType") && Has(feature_, "RoughContactArea");
  const std::int32_t bits = IntAt(feature_, "GlobalParameter");
  symbolType = hasOwn ? IntAt(feature_, "RoughType", 0, 1) : (bits & 3) + 1;
  contactArea = hasOwn ? IntAt(feature_, "RoughContactArea", 0, 1) : (bits >> 2 & 3) + 1;
  return Shown(DoneIf(hasOwn || Has(feature_, "GlobalParameter")));
}

CKv_ERROR CKvTPSRoughness::IsInverted(bool& flag) const {
  // The bit of GlobalParameter is only the fallback for RoughInvert: 20 & 16 is 16, thus inverted.
  flag = IntAt(feature_, "RoughInvert", 0, IntAt(feature_, "GlobalParameter") & 16) != 0;
  return Shown(DoneIf(Has(feature_, "RoughInvert") || Has(feature_, "GlobalParameter")));
}

CKv_ERROR CKvTPSRoughness::GetRoughMode(std::int32_t& lay) const {
  constexpr std::string_view kLetters = "nMCRPX=Q";
  const char* rtf = TextAt(feature_, "Texts");
  const std::size_t place = kLetters.find(ParseRTF(ViewOf(rtf)).text[0]);
  // A stored RoughMode goes first. Otherwise it is the place of the letter plus 1: M gives 2 and Q
  // gives 8. An empty text reads as a null character, which isn't in the list, and gives 1 as n
  // does.
  lay = IntAt(feature_, "RoughMode", 0, place == kLetters.npos ? 1 : static_cast<std::int32_t>(place) + 1);
  return Shown(DoneIf(Has(feature_, "RoughMode") || rtf != nullptr));
}

// Old targets have both texts in one string, a line each.
CKv_ERROR CKvTPSDatumTarget::GetUpperText(std::string& text, std::int32_t& symbol) const {
  constexpr char kDiameter = 'D', kSquare = 25;
  text.clear();
  symbol = IntAt(feature_, "HasDiameter");
  if (Referenced(feature_, "SubtextList") != nullptr) return ReadLiteralText(Subtext(0), text), CKV_DONE;
  const KvSimpleText both = ParseRTF(ViewOf(TextAt(feature_, "RTFString")));
  std::size_t first = 0;
  // The flag tells a symbol from a plain letter D. If it is set on the D of "D12", followed by a
  // line break and "A1", symbol and first become 1, end is 3 and the text is "12".
  if (both.text[first] == kDiameter && both.symbolFlags[first] == '1') symbol = 1, ++first;
  if (both.text[first] == kSquare && both.symbolFlags[first] == '1') symbol = 2, ++first;
  const std::size_t end = both.text.rfind('\n');
  // Only markers were skipped, so the line break can't lie before first, and here it can't be at
  // first either. The length end - first is therefore above 0.
  if (end == std::string::npos || both.text[first] == '\n') return CKV_OBJECT_MISSING;
  return text = both.text.substr(first, end - first), CKV_DONE;
}

CKv_ERROR CKvTPSDatumTarget::GetLowerText(std::string& text) const {
  text.clear();
  if (Referenced(feature_, "SubtextList", 1) != nullptr) return ReadLiteralText(Subtext(1), text), CKV_DONE;
  const std::string both = ParseRTF(ViewOf(TextAt(feature_, "RTFString"))).text;
  if (both.find('\n') == std::string::npos) return CKV_OBJECT_MISSING;
  return text = both.substr(both.find('\n') + 1), CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetVisualizedDimension(Shape& dimension) const {
  const std::int32_t id = DisplayedDimensionOf(object_);
  return context_->Build(context_->Reference(id), dimension, id == 0 ? CKV_DONE : CKV_OBJECT_MISSING,
                         CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSCapture::GetText(std::string& text) const {
  return text = Data(object_, "TextBloc").Text(0), CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetCamera(Camera& camera) const {
  constexpr std::int32_t kCameraCatalog = 23;
  camera = {};
  const Data views(object_, "CaptureViewBloc");
  // A linked view rules out the cached numbers, even if the linked object turns out to be no
  // camera.
  if (views.Links() > 0) {
    const Object* named =
        ObjectIn(context_->document->GetContainers().Get(ContainerSlot::kCamera), views.Link(0));
    if (Object::GetCatalogIndex(named) == kCameraCatalog) camera.namedView.emplace(named);
    return CKV_DONE;
  }
  const Data cached(object_, "CacheCam");
  camera.flag = cached.Ints() >= 2 && cached.Int(0) == 1;
  // Copies all 14 numbers or none: the marker and the exact count are part of the loop condition.
  for (std::int32_t i = 0; cached.Int(1) == 1 && cached.Reals() == 14 && i < 14; ++i)
    camera.cached.push_back(cached.Real(i));
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetCapturedAnnotations(std::vector<Shape>& annotations) const {
  annotations.clear();
  const Data listed(object_, "CaptureBloc");
  // This needs a pass of its own, since a dimension can be listed before the annotation that shows
  // it. If 12 shows 10 and both are listed, only 12 is returned.
  std::unordered_set<std::int32_t> displayed;
  for (std::int32_t i = 0; i < listed.Ids(); ++i)
    displayed.insert(DisplayedDimensionOf(OwnEntry(listed, i, *context_)));
  for (std::int32_t i = 0; i < listed.Ids(); ++i) {
    const Object* object = OwnEntry(listed, i, *context_);
    if (object != nullptr && !IsA(object, "CATTPSCapture") && !displayed.contains(listed.Id(i)))
      annotations.push_back(context_->CreateAnnotation(object));
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSCapture::GetCapturedViews(std::vector<Shape>& views) const {
  views.clear();
  const Data listed(object_, "CaptureViewBloc");
  // With the flag set, entry 0 is passed over and the views start at 1.
  for (std::int32_t i = CKvSpecDataBlock::GetSecondLinkFlag(listed.Get()) ? 1 : 0; i < listed.Ids(); ++i) {
    if (const Object* view = OwnEntry(listed, i, *context_); IsA(view, "CATTPSView"))
      views.push_back(context_->CreateAnnotation(view));
  }
  return CKV_DONE;
}
