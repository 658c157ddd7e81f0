#include "norvlumo/reader/annotations/kinds/kinds.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

namespace {

template <typename Semantic>
bool MakeSemantic(bool isSemantic, const Object* object, const SharedContext& context,
                  std::unique_ptr<Semantic>& semantic) {
  return semantic = isSemantic ? std::make_unique<Semantic>(object, context) : nullptr, isSemantic;
}

bool HasRow(const Object* tolerance, std::int32_t row) {
  return row >= 1 && row <= CountIn(tolerance, "BoxNumber", SpecValueKind::kInt);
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
  constexpr std::array kPlaces{0, 7, 8, 5, 4, 1, 2, 6, 3};
  text = {};
  if (ItemOr(kPlaces, field) == 0) return Shown(CKV_OUT_OF_RANGE);
  if (const Object* literal = Subtext(field - 1)) {
    ReadLiteralText(literal, text.text);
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
