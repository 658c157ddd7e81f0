/*
 * Answers what a dimension means from the integers and ids of its "DimensionBloc", with a few
 * further blocks for thread, orientation, general tolerance and modifiers. The integers at the
 * places 0, 1 and 2 decide which questions apply, and the ids lead to the literals that hold the
 * values. Each tolerance getter passes through Require, which lets one stored code through and
 * turns the others away. Nothing is kept between calls, so the getters can be asked in any order
 * and every one reads its blocks anew.
 */
#include "norvlumo/reader/annotations/semantics/dimension_semantic.h"

#include "norvlumo/reader/annotations/geometry/construction_geometry.h"
#include "norvlumo/reader/annotations/semantics/listed_objects.h"

using namespace norvlumo::tps;

namespace {

// The first integers of "DimensionBloc".
constexpr std::int32_t kKindPlace = 0, kSubtypePlace = 1, kToleranceKindPlace = 2;
// These are counts and not highest codes: with 7, the kinds 0 to 6 pass GetCode.
constexpr std::int32_t kDimensionKinds = 7, kDimensionSubtypes = 6;
constexpr std::int32_t kThreadSubtype = 3;
// A stored 3 matches none of these, so all four tolerance getters then answer
// CKV_NOTHING_TO_RESOLVE.
constexpr std::int32_t kByLimits = 0, kByParameter = 1, kByFlaggedParameter = 2, kByGeneralClass = 4;

// The construction geometry of the thread is named by the dimension, or by the first of what it measures.
CKv_ERROR ReadPitch(const Object* dimension, SharedContext context, double& pitch, bool& isStandard,
                    bool isPitchWanted) try {
  // The dimension's own id is tried only where the context has a part; otherwise the search starts
  // from the measured surfaces.
  const Object* feature =
      context->part != nullptr ? context->Feature(Data(dimension, "MfParamBloc").Id(0)) : nullptr;
  if (feature == nullptr) {
    // With more than one component the first is itself a group, so its own components are taken,
    // one level deeper. A single component is used directly.
    Data components(context->Reference(Data(dimension, "TTRSBloc").Id(0)), "Components");
    if (components.Ids() > 1) components = Data(context->Reference(components.Id(0)), "Components");
    const Data geometry(context->Reference(components.Id(0)), "ReferencedGeom");
    feature = context->Feature(geometry.Id(0));
    if (const Object* connector =
            geometry.Ids() == 0 ? ObjectIn(context->drafting, geometry.Link(0)) : nullptr) {
      // Geometry that has a link instead of an id lies in another document, and the connector
      // names both that document and the id in it. The parameter is this function's own copy, so
      // the caller keeps its context, while the cylinder below reads its feature in the document
      // where it was found.
      context = context->OpenLinkedDocument(IntAt(connector, "_ConnectorToGeometry"));
      if (context) feature = context->Any(RawIdOf(connector, "_ConnectorToGeometry"));
    }
  }
  if (feature == nullptr) return CKV_NOTHING;
  return CKvTPSCGCylinder(feature, context).GetThreadPitch(pitch, isStandard, isPitchWanted);
} catch (...) {
  // GetThread stops on this status alone. After CKV_NOTHING it still goes on to the fit.
  return CKV_NOT_BUILT;
}

}  // namespace

// Place and count come from the caller; the count is exclusive. A missing integer reads as -1 and
// so falls outside. A rejected code is handed out as 0, which is also a valid code, so only the
// status tells them apart.
CKv_ERROR CKvTPSDimensionSemantic::GetCode(std::int32_t index, std::int32_t count, std::int32_t& code) const {
  const Data data(object_, "DimensionBloc");
  const bool isSound = IsInside(data.Int(index, -1), count);
  code = isSound ? data.Int(index) : 0;
  return !data ? CKV_ATTRIBUTE_MISSING : DoneIf(isSound);
}

// Compares only where the block has more than two integers. A shorter block passes with whatever
// code was asked for, so callers must still cope with missing ids.
CKv_ERROR CKvTPSDimensionSemantic::Require(std::int32_t index, std::int32_t code) const {
  const Data data(object_, "DimensionBloc");
  return !data ? CKV_ATTRIBUTE_MISSING
               : DoneIf(data.Ints() <= 2 || data.Int(index) == code, CKV_NOTHING_TO_RESOLVE);
}

// The index is the literal's own place among the ids, because ValueOfKind gets the kind 0 and adds
// nothing to it. Too few ids give CKV_NOTHING, and the value is null after any failure.
CKv_ERROR CKvTPSDimensionSemantic::GetTolerance(std::int32_t kind, std::int32_t leastIds, std::int32_t index,
                                                Parameter& value) const {
  const Data data(object_, "DimensionBloc");
  value.reset();
  if (const CKv_ERROR status = Require(kToleranceKindPlace, kind); status != CKV_DONE) return status;
  return data.Ids() < leastIds ? CKV_NOTHING : ValueOfKind(*context_, data, index, 0, value);
}

CKv_ERROR CKvTPSDimensionSemantic::GetDimensionKind(std::int32_t& kind) const {
  return GetCode(kKindPlace, kDimensionKinds, kind);
}

CKv_ERROR CKvTPSDimensionSemantic::GetDimensionSubtype(std::int32_t& subtype) const {
  return GetCode(kSubtypePlace, kDimensionSubtypes, subtype);
}

// Unlike the kind and the subtype, this code is not checked against a range; -1 stands for a
// missing one.
CKv_ERROR CKvTPSDimensionSemantic::GetToleranceKind(std::int32_t& kind) const {
  const Data data(object_, "DimensionBloc");
  kind = data.Int(kToleranceKindPlace, -1);
  return !data ? CKV_ATTRIBUTE_MISSING : DoneIf(data.Ints() >= 3);
}

// The upper limit is read only after the lower one succeeded, hence its reset up front. If the
// upper one fails, the lower one stays filled beside the failing status.
CKv_ERROR CKvTPSDimensionSemantic::GetLimits(Parameter& lower, Parameter& upper, bool& flag) const {
  upper.reset();
  CKv_ERROR status = GetTolerance(kByLimits, 3, 0, lower);
  if (status == CKV_DONE) status = GetTolerance(kByLimits, 3, 1, upper);
  flag = upper && Data(object_, "DimensionBloc").Int(4) == 1;
  return status;
}

CKv_ERROR CKvTPSDimensionSemantic::GetToleranceParameter(Parameter& value) const {
  return GetTolerance(kByParameter, 3, 2, value);
}

// The flag counts only together with a value, so it is false whenever the literal gave no
// parameter.
CKv_ERROR CKvTPSDimensionSemantic::GetToleranceWithFlag(Parameter& value, bool& flag) const {
  const CKv_ERROR status = GetTolerance(kByFlaggedParameter, 4, 3, value);
  flag = value && Data(object_, "DimensionBloc").Int(3) == 1;
  return status;
}

CKv_ERROR CKvTPSDimensionSemantic::GetGeneralTolerance(std::string& text) const {
  constexpr std::array<std::string_view, 7> kClasses{
      "ISO 2768 - f",     "ISO 2768 - m",     "ISO 2768 - c",    "ISO 2768 - v",
      "ANSI B4.3-1978-f", "ANSI B4.3-1978-m", "ANSI B4.3-1978-c"};
  text.clear();
  if (const CKv_ERROR status = Require(kToleranceKindPlace, kByGeneralClass); status != CKV_DONE)
    return status;
  // A stored text wins over the class number. Without it the number picks from the table, so 4
  // gives "ANSI B4.3-1978-f"; a missing number reads as -1, finds nothing and ends in
  // CKV_OUT_OF_RANGE.
  std::string_view found = Data(object_, "TolGeneralStringBloc").Text(0);
  if (found.empty()) found = ItemOr(kClasses, Data(object_, "TolGeneralBloc").Int(0, -1));
  return found.empty() ? CKV_OUT_OF_RANGE : CopyText(found, text);
}

CKv_ERROR CKvTPSDimensionSemantic::GetThread(bool& hasPitch, double& pitch, Parameter& fit,
                                             bool& isStandard) const {
  hasPitch = isStandard = false;
  pitch = -1;
  fit.reset();
  if (const CKv_ERROR status = Require(kSubtypePlace, kThreadSubtype); status != CKV_DONE) return status;
  // The flag is passed on as the wish for a pitch, so it has to be read before ReadPitch is
  // called.
  hasPitch = Data(object_, "PitchBloc").Int(0) == 1;
  if (ReadPitch(object_, context_, pitch, isStandard, hasPitch) == CKV_NOT_BUILT) return CKV_NOT_BUILT;
  // The fit stands in the same id that GetToleranceParameter reads as a tolerance.
  const Object* literal = context_->Literal(Data(object_, "DimensionBloc").Id(2));
  const std::string_view name = TextOfLiteral(literal);
  if (!name.empty() && name != "H7") fit = context_->CreateParameter(literal);
  return CKV_DONE;
}

CKv_ERROR CKvTPSDimensionSemantic::GetOrientation(Surface& surface) const {
  const Data data(object_, "DimensionBloc");
  const Data orientation(object_, "OrientBloc");
  surface.reset();
  // The kind is checked before the blocks, so a dimension of another kind gives
  // CKV_NOTHING_TO_RESOLVE even where it has no "OrientBloc".
  if (data.Ints() > 1 && !IsOneOf(data.Int(kKindPlace), 5, 6)) return CKV_NOTHING_TO_RESOLVE;
  if (!data || !orientation) return CKV_ATTRIBUTE_MISSING;
  return context_->Build(context_->Reference(orientation.Id(0)), surface);
}

// Collects the codes first and looks for a text only if one of them is shown as text. The codes
// stay filled when that text is missing, so a failing status here does not mean that there are
// none.
CKv_ERROR CKvTPSDimensionSemantic::GetModifiers(std::vector<std::int32_t>& codes, Shape& text) const try {
  const Data data(object_, "DimensionBloc");
  codes.clear();
  text.reset();
  if (data.Ints() < 3) return data ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
  const bool isAnsi = context_->GetStandard().ParentName() == "ANSI";
  const bool isRecent = context_->StandardVersion() >= 2;
  const bool isThread = data.Int(kSubtypePlace) == kThreadSubtype;
  // Threads get through only under ANSI from version 2 on, and the conditions below then leave
  // them no code but 29.
  if (IsOneOf(data.Int(kKindPlace), 4, 5, 6) || (isThread && !(isAnsi && isRecent)))
    return CKV_NOTHING_TO_RESOLVE;
  bool isShownAsText = false;
  const auto add = [&](std::int32_t code, bool isSet, bool hasText) {
    if (isSet) codes.push_back(code);
    isShownAsText = isShownAsText || (isSet && hasText);
  };
  // Codes come out in the order of these calls, not ascending. Under ANSI version 2, a dimension
  // of kind 1 and subtype 2 with 0 at the place 5 and 1 at the place 6 gives 32, then 29, and 29
  // asks for the text.
  add(32, isAnsi && data.Int(kSubtypePlace) == 2 && IsOneOf(data.Int(kKindPlace), 1, 3) && data.Int(6) >= 1,
      false);
  add(28, !isAnsi && data.Int(5) == 1, false);
  // Here 0 is the value that sets the code, so the fallback -1 keeps a missing integer from
  // setting it. The same holds for 31 below.
  add(29, isAnsi && data.Int(5, -1) == 0, isRecent);
  add(30, !isThread && isRecent && data.Int(7) == 1, true);
  add(31, !isThread && Data(object_, "DimFreeStateBloc").Int(0, -1) == 0, true);
  if (!isShownAsText) return CKV_DONE;
  const Data shown(object_, "TextVisuBloc");
  if (shown.Ids() == 0) return shown ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
  return context_->Build(context_->Reference(shown.Id(0)), text, CKV_OBJECT_MISSING, CKV_DONE);
} catch (...) {
  return CKV_NOT_BUILT;
}
