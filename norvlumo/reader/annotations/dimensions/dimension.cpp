/*
 * Answers questions about a 3D dimension from three sources: the late type and blocks of the
 * annotation itself, the drafting objects that draw it, and the user surfaces it applies to. A
 * linear dimension builds one DraftedDimension when it is constructed and passes its questions
 * about drawing on to it, with Settings added where lines are placed. The size and multiple flags
 * take kind and subtype from a temporary semantic and then look at the first surface. Several
 * outputs get a fallback even on failure, so only the status tells a stored value from a
 * substitute.
 */
#include "norvlumo/reader/annotations/dimensions/dimension.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/dimensions/drafted_dimension.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/drafting/datum_texts.h"
#include "norvlumo/reader/drafting/drafting_text.h"

using namespace norvlumo::tps;

namespace {

// Both questions are asked before FirstFailure sees either status, so a failure of the kind does
// not keep the subtype from being read.
CKv_ERROR ReadKindAndSubtype(const Object* dimension, const SharedContext& context, std::int32_t& kind,
                             std::int32_t& subtype) {
  const CKvTPSDimensionSemantic semantic(dimension, context);
  return FirstFailure({semantic.GetDimensionKind(kind), semantic.GetDimensionSubtype(subtype)});
}

// The status is dropped: the count starts at 0, so a call that writes nothing reads as no
// sub-surfaces.
std::int32_t SubSurfaceCountOf(const CKvUserSurface& surface) {
  std::int32_t count = 0;
  surface.GetSubSurfaceCount(count);
  return count;
}

// Several, of which the first is of the nature 1.
CKv_ERROR IsPattern(const CKvUserSurface& surface, bool& flag) {
  // Without a first sub-surface the flag stays as the caller set it, so the caller has to clear it
  // beforehand.
  Surface first;
  if (surface.GetSubSurface(0, first) != CKV_DONE) return CKV_NOTHING;
  std::array<std::int32_t, 2> nature{};
  first->GetNature(nature);
  flag = SubSurfaceCountOf(surface) >= 2 && nature[0] == 1;
  return CKV_DONE;
}

}  // namespace

CKv_ERROR CKvTPSDimension::GetDimensionKind(std::int32_t& kind) const {
  // The rows are tried to the end without a break, so where more than one late type fits, the last
  // such row decides. Where none fits, the kind stays 0 and the status is a failure.
  constexpr std::pair<std::string_view, Kind> kKinds[] = {{"CATTPSDimension", kSemantic},
                                                          {"CATTPSBasicDim", kBasic},
                                                          {"CATTPSCoordDim", kCoordinates},
                                                          {"CATTPSNonSemanticDimension", kOnlyDrawn}};
  kind = 0;
  for (const auto& [lateType, code] : kKinds) {
    if (IsA(object_, lateType)) kind = code;
  }
  return DoneIf(kind != 0);
}

CKv_ERROR CKvTPSDimension::HasToleranceKind5(bool& flag) const {
  flag = false;
  // Other late types have no such block to read. The flag stays false, and only a coordinate
  // dimension counts that as an answer.
  if (!IsA(object_, "CATTPSDimension")) return DoneIf(kind_ == KvTPSKind::kCoordDimension);
  const Data stored(object_, "DimensionBloc");
  // Four integers are required although only the one at place 2 is compared, so a block of three
  // gives false and a failure even if it holds the 5.
  flag = stored.Ints() >= 4 && stored.Int(2) == 5;
  return stored ? DoneIf(stored.Ints() >= 4) : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSDimension::GetSemantic(std::unique_ptr<CKvTPSDimensionSemantic>& semantic) const {
  // Where there is no semantic the pointer is cleared, and the status tells a coordinate dimension
  // from the other kinds.
  return MakeIf(IsA(object_, "CATTPSDimension"), object_, context_, semantic,
                kind_ == KvTPSKind::kCoordDimension ? CKV_NOTHING_TO_RESOLVE : CKV_NOTHING);
}

// The base is initialised first, so feature_ and context_ are ready for drafted_. The parameter
// context has been moved from by then and must not be used here.
CKvTPSLinearDimension::CKvTPSLinearDimension(const CKvSpecObject* object, SharedContext context)
    : CKvTPSDimension(object, std::move(context)),
      drafted_(std::make_unique<DraftedDimension>(feature_, context_->drafting)) {}

// Defined here because the header only declares DraftedDimension, and unique_ptr needs the
// complete type to delete it.
CKvTPSLinearDimension::~CKvTPSLinearDimension() = default;

// The three gaps come from values 20, 18 and 19 in that order, not in the order of their numbers.
// The display ratio is that of the view holding this feature.
DimensionSettings CKvTPSLinearDimension::Settings() const {
  const DataBlock* data = context_->StandardData();
  return {.standardName = context_->GetStandard().Name(),
          .displayRatio = DisplayRatioOf(context_->index->ViewHolding(feature_)),
          .gapA = DataBlock::GetValue20(data),
          .gapB = DataBlock::GetValue18(data),
          .gapC = DataBlock::GetValue19(data)};
}

CKv_ERROR CKvTPSLinearDimension::GetDimensionType(std::int32_t& type) const {
  constexpr std::int32_t kTypes = 24;
  // Types 0 to 23 pass through; 24, say, becomes a length, and the status is still CKV_DONE.
  type = IsInside(drafted_->Type(), kTypes) ? drafted_->Type() : KvDimensionType::kLength;
  return CKV_DONE;
}

// The reads whose records hold strings or vectors go through Guarded; those of the line records,
// which hold plain numbers, are called directly.
CKv_ERROR CKvTPSLinearDimension::GetMainValue(TPSDimensionValue& value) const {
  return Guarded([&] { return drafted_->ReadValue(DraftedDimension::kMain, value); });
}
CKv_ERROR CKvTPSLinearDimension::GetDualValue(TPSDimensionValue& value) const {
  return Guarded([&] { return drafted_->ReadValue(DraftedDimension::kDual, value); });
}
CKv_ERROR CKvTPSLinearDimension::GetChamferMainValue(TPSDimensionValue& value) const {
  return Guarded([&] { return drafted_->ReadChamferValue(DraftedDimension::kMain, value); });
}
CKv_ERROR CKvTPSLinearDimension::GetChamferDualValue(TPSDimensionValue& value) const {
  return Guarded([&] { return drafted_->ReadChamferValue(DraftedDimension::kDual, value); });
}
CKv_ERROR CKvTPSLinearDimension::GetMainTolerance(TPSDimensionTolerance& tolerance) const {
  return Guarded([&] { return drafted_->ReadTolerance(DraftedDimension::kMain, tolerance); });
}
CKv_ERROR CKvTPSLinearDimension::GetDualTolerance(TPSDimensionTolerance& tolerance) const {
  return Guarded([&] { return drafted_->ReadTolerance(DraftedDimension::kDual, tolerance); });
}
CKv_ERROR CKvTPSLinearDimension::GetValueDisplay(TPSValueDisplay& display) const {
  return Guarded([&] { return drafted_->ReadValueDisplay(display); });
}
CKv_ERROR CKvTPSLinearDimension::GetLines(TPSDimensionLines& lines) const {
  return drafted_->ReadLines(Settings(), lines);
}
CKv_ERROR CKvTPSLinearDimension::GetExtensionLines(TPSExtensionLines& lines) const {
  return drafted_->ReadExtensionLines(Settings(), lines);
}
CKv_ERROR CKvTPSLinearDimension::GetShortLine(bool& hasOne, TPSShortLine& line) const {
  return drafted_->ReadShortLine(hasOne, line);
}

CKv_ERROR CKvTPSLinearDimension::GetValueFrame(std::int32_t& code) const {
  const Data style = drafted_->Value("DimValStyle");
  const std::int32_t place = style.Int(value_style::kDualPlace);
  // Places 0 to 3 are accepted. The status depends on the value object alone, so -1 can come with
  // CKV_DONE when the style block is short or holds another number.
  code = style.Ints() >= value_style::kInts && IsInside(place, 4) ? place : -1;
  return DoneIf(drafted_->Objects().value != nullptr);
}

CKv_ERROR CKvTPSLinearDimension::GetChamferRepresentation(std::int32_t& code) const {
  code = drafted_->Style().Int(dim_style::kChamferValues);
  return DoneIf(drafted_->Style().Ints() > dim_style::kChamferValues);
}

CKv_ERROR CKvTPSLinearDimension::GetLineMode(std::int32_t& code) const {
  const Data stored = drafted_->Lines("DimLine");
  code = stored.Int(dim_line::kMode);
  // Three failures are kept apart: no lines object, no "DimLine" block, and a block too short to
  // hold the mode.
  if (drafted_->Objects().lines == nullptr) return CKV_OBJECT_MISSING;
  return stored ? DoneIf(stored.Ints() > dim_line::kMode) : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSLinearDimension::IsStyleFlagSet(bool& flag) const {
  flag = drafted_->IsHalf();
  return DoneIf(drafted_->Objects().dimension != nullptr, CKV_OBJECT_MISSING);
}

CKv_ERROR CKvTPSLinearDimension::GetStyleMode(std::int32_t& code) const {
  // The default of -1 lies outside 0 to 7, so a missing mode gives code 0 with a failure, as a
  // stored 9 does, while a stored 0 gives 0 with CKV_DONE.
  const std::int32_t stored = drafted_->Style().Int(dim_style::kDirection, -1);
  code = IsInside(stored, 8) ? stored : 0;
  return drafted_->Objects().dimension == nullptr ? CKV_OBJECT_MISSING : DoneIf(code == stored);
}

CKv_ERROR CKvTPSLinearDimension::GetStyleIndex(std::int32_t& code) const {
  code = drafted_->StyleIndex();
  // StyleIndex gives 0 for a missing number, too; the length of the style block tells the two
  // apart.
  return DoneIf(drafted_->Style().Ints() > dim_style::kNumber);
}

CKv_ERROR CKvTPSLinearDimension::GetStandardValueData(bool& flag, std::array<double, 2>& values) const {
  std::int32_t stored = 0;
  const bool isRead = DataBlock::GetPairValues(context_->StandardData(), stored, values[0], values[1]);
  flag = stored != 0;
  return DoneIf(isRead);
}

CKv_ERROR CKvTPSLinearDimension::GetSizeFlag(bool& flag) const {
  flag = false;
  std::int32_t kind = 0, subtype = 0;
  if (const CKv_ERROR status = ReadKindAndSubtype(object_, context_, kind, subtype); status != CKV_DONE)
    return status;
  Surface surface, first;
  // A dimension without geometry is no size, and that is a valid answer here; GetMultipleFlag
  // gives CKV_NOTHING in the same case.
  if (GetGeometry(0, surface) != CKV_DONE) return CKV_DONE;
  // The status is not needed: where there is no sub-surface, first stays null and the surface
  // itself is asked for its class.
  surface->GetSubSurface(0, first);
  std::int32_t surfaceClass = 0;
  const CKv_ERROR status = (first ? first : surface)->GetTTRSClass(surfaceClass);
  flag = status == CKV_DONE && kind == 1 && IsOneOf(subtype, 1, 2) && surfaceClass == 0;
  return status;
}

CKv_ERROR CKvTPSLinearDimension::GetMultipleFlag(bool& flag) const {
  // Tested against the first admissibility word: 0x40001 has this bit, so several sub-surfaces are
  // enough, while 0x3FFFF lacks it and the first one must also be of nature 1.
  constexpr std::int32_t kAdmitsPattern = 0x40000;
  flag = false;
  std::int32_t kind = 0, subtype = 0;
  if (const CKv_ERROR status = ReadKindAndSubtype(object_, context_, kind, subtype); status != CKV_DONE)
    return status;
  Surface surface;
  if (GetGeometry(0, surface) != CKV_DONE) return CKV_NOTHING;
  const bool hasSeveral = SubSurfaceCountOf(*surface) >= 2;
  switch (kind) {
    case 1:
      if (subtype == 0) return IsPattern(*surface, flag);
      flag = hasSeveral && IsOneOf(subtype, 1, 2, 3);
      return CKV_DONE;
    case 2: {
      std::array<std::int32_t, 2> admitted{};
      // The array starts at zero, so a call that writes nothing leads to the stricter test of
      // IsPattern.
      surface->GetAdmissibilityType(admitted);
      if ((admitted[0] & kAdmitsPattern) == 0) return IsPattern(*surface, flag);
      flag = hasSeveral;
      return CKV_DONE;
    }
    case 3:
      flag = hasSeveral && IsOneOf(subtype, 1, 2);
      return DoneIf(IsOneOf(subtype, 1, 2));
    // Kinds 4 and 5 are never multiple: the flag stays false, and the status only tells whether
    // the subtype is a known one.
    case 4:
      return DoneIf(IsOneOf(subtype, 0, 4, 5));
    case 5:
      return DoneIf(subtype == 0);
    default:
      return DoneIf(kind != 0);
  }
}

CKv_ERROR CKvTPSCoordDimension::GetTexts(std::array<std::string, 3>& texts) const {
  texts = {};
  return Guarded([&] {
    // The index runs along with the texts, so the subtext at place 0 fills texts[0], and so on up
    // to 2. The texts were emptied before, so none is left from an earlier call.
    for (std::int32_t i = 0; std::string & text : texts) text = TextOfLiteral(SubtextLiteral(feature_, i++));
    return IfDrawn();
  });
}

CKv_ERROR CKvTPSCoordDimension::GetTextStyle(TextStyleStruct& style) const {
  return ReadTextStyle(feature_, context_->GetRelease(), true, style);
}
