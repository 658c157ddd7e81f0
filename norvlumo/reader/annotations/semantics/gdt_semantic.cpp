/*
 * Answers what a geometric tolerance means by reading one named data block for each question.
 * "TolBloc" holds the zone, its value and most modifiers, while composite rows, planes, unit
 * basis, projected zone and profile shift have blocks of their own. Values follow a shared scheme:
 * a kind of 0 or 1 picks one of two neighbouring ids, often the last two of the block, and a kind
 * of 2 has no literal. GetCompositeTolerance hands out a second object over the same stored
 * tolerance, which reads the further rows. Statuses separate a missing block from one without an
 * answer, so null outputs should be read together with them.
 */
#include "norvlumo/reader/annotations/semantics/gdt_semantic.h"

#include "norvlumo/reader/annotations/semantics/listed_objects.h"

using namespace norvlumo::tps;

namespace {

// Done without a value where the literal is no parameter.
CKv_ERROR ReadSegmentValue(const Context& context, const Data& data, std::int32_t kind, Parameter& value) {
  // The two literals close the list of ids. Of five ids, kind 0 reads the place 3 and kind 1 the
  // place 4; the check for two ids keeps the place from going negative.
  const Object* literal =
      IsInside(kind, 2) && data.Ids() >= 2 ? context.Literal(data.Id(data.Ids() - 2 + kind)) : nullptr;
  value = context.CreateParameter(literal);
  return DoneIf(value || (literal != nullptr && !IsParameter(literal)));
}

// Turns the stored number into a code through a table whose last entry the caller chooses: a
// stored 3 becomes 5 for an intersection plane and 1 for an orientation plane, while 2 becomes 3
// for both. An object that is no datum leaves the shape null but still counts as done.
CKv_ERROR ReadPlaneDatum(const Context& context, const Data& plane, std::int32_t thirdCode,
                         std::int32_t& code, Shape& datum) {
  code = ItemOr(std::array{0, 4, 3, thirdCode}, plane.Int(0));
  const Object* object = context.Any(plane.Id(0));
  datum = IsA(object, "CATTPSDatum") ? context.CreateAnnotation(object) : nullptr;
  return !plane ? CKV_OBJECT_MISSING : DoneIf(object != nullptr);
}

// Either block may carry the mark, but the block that the caller is about to read must have
// integers itself, or there would be nothing to take from it.
bool IsProjected(const Object* tolerance, const Data& asked) {
  return asked.Ints() > 0 &&
         (Data(tolerance, "ProjTolBloc").Int(0) == 1 || Data(tolerance, "TolWithDRFProjExtBloc").Int(0) == 1);
}

}  // namespace

CKv_ERROR CKvGDTCompositeTolerance::GetSecondSegmentValue(std::int32_t& kind, Parameter& value) const {
  const Data data(object_, "TolWiDRF");
  value.reset();
  // The integer at the place 4 switches the second row on, and without it the kind is -1. A row
  // that is on but has a kind outside 0 to 2 also gives -1, with CKV_DONE and no value.
  kind = data.Int(4) != 0 && IsInside(data.Int(0), 3) ? data.Int(0) : -1;
  if (data.Int(4) == 0) return data ? CKV_OBJECT_MISSING : CKV_NOTHING;
  return kind == -1 ? CKV_DONE : ReadSegmentValue(*context_, data, kind, value);
}

CKv_ERROR CKvGDTCompositeTolerance::GetSecondSegmentDatums(std::array<bool, 3>& flags) const {
  const Data data(object_, "TolWiDRF");
  const std::int32_t count = data.Int(1);
  // The count fills the flags from the front: 2 gives true, true, false.
  flags = {IsOneOf(count, 1, 2, 3), IsOneOf(count, 2, 3), count == 3};
  return !data ? CKV_ATTRIBUTE_MISSING : DoneIf(count >= 1);
}

CKv_ERROR CKvGDTCompositeTolerance::GetThirdSegmentValue(std::int32_t& kind, Parameter& value) const {
  const Data data(object_, "Segment3Bloc");
  value.reset();
  // The kind stands at the place 1 here, since the place 0 holds the number of datums that
  // GetThirdSegmentDatums reads.
  kind = data.Int(3) != 0 && IsInside(data.Int(0), 3) ? data.Int(1) : -1;
  if (data.Int(3) == 0) return CKV_OBJECT_MISSING;
  return kind == -1 ? CKV_DONE : ReadSegmentValue(*context_, data, kind, value);
}

CKv_ERROR CKvGDTCompositeTolerance::GetThirdSegmentDatums(std::array<bool, 2>& flags) const {
  const Data data(object_, "Segment3Bloc");
  // This row has two flags at most: 1 gives true, false and 2 gives both.
  flags = {IsOneOf(data.Int(0), 1, 2), data.Int(0) == 2};
  return !data ? CKV_OBJECT_MISSING : DoneIf(data.Int(0) >= 1);
}

CKv_ERROR CKvTPSGDTSemantic::GetToleranceType(std::int32_t& characteristic) const {
  // No Characteristic is 0, so 0 can stand for an unknown one.
  characteristic = CharacteristicOf(object_, *context_);
  return DoneIf(characteristic != 0);
}

CKv_ERROR CKvTPSGDTSemantic::GetTolBlocCode(std::int32_t& code) const {
  const Data data(object_, "TolBloc");
  // A stored 21 or more is handed out as -1. The status tells only whether the integer is there,
  // so the code has to be checked as well.
  code = data.Int(4) < 21 ? data.Int(4, -1) : -1;
  return !data ? CKV_OBJECT_MISSING : DoneIf(data.Ints() >= 5);
}

CKv_ERROR CKvTPSGDTSemantic::GetZoneKind(std::int32_t& kind) const {
  const Data data(object_, "TolBloc");
  kind = IsInside(data.Int(1, -1), 3) ? data.Int(1) : -1;
  return !data ? CKV_OBJECT_MISSING : DoneIf(kind != -1);
}

CKv_ERROR CKvTPSGDTSemantic::GetToleranceValue(Parameter& value) const {
  const Data data(object_, "TolBloc");
  // The value is counted from the end, because other ids may come first. With three ids, kind 1
  // reads the place 2. Fewer than two ids make the start negative, which ValueOfKind answers with
  // null.
  const CKv_ERROR status = ValueOfKind(*context_, data, data.Ids() - 2, data.Int(1, -1), value);
  return data ? status : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSGDTSemantic::GetZoneBoundaries(Surface& first, Surface& second) const {
  const Data data(object_, "TolBloc");
  // The surfaces are the first two ids, and they count as boundaries only for a zone of kind 2.
  const bool hasBoundaries = data.Int(1) == 2 && data.Ids() >= 3;
  first = hasBoundaries ? TtrsOf(*context_, data.Id(0)) : nullptr;
  second = hasBoundaries ? TtrsOf(*context_, data.Id(1)) : nullptr;
  return DoneIf(first && second);
}

CKv_ERROR CKvTPSGDTSemantic::GetCompositeTolerance(
    std::unique_ptr<CKvGDTCompositeTolerance>& composite) const {
  const Data data(object_, "TolWiDRF");
  // The composite tolerance shares this object and context; its second row comes from the same
  // "TolWiDRF" and its third from "Segment3Bloc".
  return MakeIf(data.Int(4) == 1, object_, context_, composite,
                data.Ints() < 5 ? CKV_OBJECT_MISSING : CKV_NOTHING);
}

// Tests the modifiers in a fixed table, which keeps the codes ascending. A missing block just sets
// none of its codes, so the result can be empty with CKV_DONE.
CKv_ERROR CKvTPSGDTSemantic::GetModifiers(std::vector<std::int32_t>& codes) const try {
  const Data data(object_, "TolBloc");
  // One integer packs two fields: bits 24 to 27 the material's condition, bits 4 to 7 the zone's
  // shape. 0x0A000040 gives 10 and 0x40, hence the codes 2 and 4. The mask after the shift also
  // drops the sign bits of a negative number.
  const std::int32_t material = data.Int(2) >> 24 & 0x0F;
  const std::int32_t zone = data.Int(2) & 0xF0;
  const auto isOne = [&](const char* name, std::int32_t index) {
    return Data(object_, name).Int(index) == 1;
  };
  // The extension block decides where it has an integer, and "ProjTolBloc" is only the fallback.
  // IsProjected differs: there a 1 in either block is enough.
  const bool isProjected =
      Data(object_, "TolWithDRFProjExtBloc").Int(0, Data(object_, "ProjTolBloc").Int(0)) == 1;
  // The zone's bits are compared as a whole, so 0xC0 sets 6 alone and not 4 and 5 too. Code 3 has
  // a second source and can therefore appear beside 1 or 2.
  const std::pair<std::int32_t, bool> modifiers[] = {
      {1, material == 9},
      {2, material == 10},
      {3, material == 11 || data.Int(6) == 1},
      {4, zone == 0x40},
      {5, zone == 0x80},
      {6, zone == 0xC0},
      {7, isOne("TolWiDRF", 3)},
      {8, data.Int(3, 1) == 0},
      {9, data.Int(7) == 1},
      {10, isOne("MedianFeatureBloc", 0)},
      {11, isOne("DisplayCZModifierBloc", 0)},
      {12, data.Int(8) == 1},
      {13, isProjected},
      {14, isOne("ShiftedProfBloc", 1)},
  };
  codes.clear();
  for (const auto& [code, isSet] : modifiers) {
    if (isSet) codes.push_back(code);
  }
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSGDTSemantic::GetIntersectionPlane(std::int32_t& code, Shape& datum) const {
  return ReadPlaneDatum(*context_, Data(object_, "IntersectionPlaneBloc"), 5, code, datum);
}

CKv_ERROR CKvTPSGDTSemantic::GetOrientationPlane(std::int32_t& code, Shape& datum, Parameter& angle) const {
  const Data data(object_, "OrientationPlaneBloc");
  angle.reset();
  const CKv_ERROR status = ReadPlaneDatum(*context_, data, 1, code, datum);
  // Without integers there is no plane, so a datum that the ids may have given is dropped again.
  if (data.Ints() == 0) {
    datum.reset();
    return CKV_OBJECT_MISSING;
  }
  if (status != CKV_DONE || code != 1) return status;
  // The angle belongs to the feature at the place 1, not to the block. Finding its literal is
  // enough for CKV_DONE, even if the literal is no parameter and the angle stays null.
  const Object* literal = Referenced(context_->Feature(data.Id(1)), "Angle");
  angle = context_->CreateParameter(literal);
  return DoneIf(literal != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::GetOrientationPlaneGeometry(Shape& first, Shape& second) const {
  const Data data(object_, "OrientationPlaneBloc");
  // A stored 3 is what GetOrientationPlane hands out as code 1. Any other stored number gives
  // CKV_DONE with both shapes null, since no geometry is expected then.
  const bool hasGeometry = data.Int(0) == 3 && data.Ids() >= 3;
  first = hasGeometry ? context_->CreateAnnotation(context_->Feature(data.Id(1))) : nullptr;
  second = hasGeometry ? context_->CreateAnnotation(context_->Any(data.Id(2))) : nullptr;
  return data.Ints() == 0 ? CKV_OBJECT_MISSING : DoneIf(!hasGeometry || (first && second));
}

CKv_ERROR CKvTPSGDTSemantic::GetThreadSpecification(std::int32_t& code) const {
  code = 0;
  // A tolerance whose first surface has another canonical form is turned away, while one that
  // lists no surface passes.
  if (const CKv_ERROR status = RequireSurface(*context_, object_, kThreadSurface); status != CKV_DONE)
    return status;
  const Data data(object_, "ThreadGeomSpecBloc");
  if (data.Texts() == 0) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // An empty text is a thread without a named diameter, code 1. "MD" gives 2, "LD" gives 3, and
  // other letters give 0, still with CKV_DONE.
  code = data.Text(0).empty() ? 1 : ThreadDiameterCode(data.Text(0), 0);
  return CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetControlledElement(std::int32_t& code, Surface& surface) const {
  const Data data(object_, "CtrlIndElemBloc");
  code = data.Int(0);
  surface = data.Ints() > 0 ? TtrsOf(*context_, data.Id(0)) : nullptr;
  if (data.Ints() == 0) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // Only the object has to be found. If it is not a surface, the status is CKV_DONE and the
  // surface null.
  return data.Ids() == 0 ? CKV_NOTHING_TO_RESOLVE : DoneIf(context_->Any(data.Id(0)) != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::IsUnitBasisSet(bool& flag) const {
  const Data data(object_, "UnitBasisBloc");
  flag = data.Int(3) == 1;
  return !data ? CKV_OBJECT_MISSING : DoneIf(data.Ints() >= 4);
}

// The ids come in two pairs: the places 0 and 1 hold the choices for the selected value, 2 and 3
// the first and second value. All outputs are reset up front because several checks leave early.
CKv_ERROR CKvTPSGDTSemantic::GetUnitBasis(std::int32_t& code, Parameter& first, Parameter& second,
                                          std::int32_t& kind, Parameter& selected) const {
  const Data data(object_, "UnitBasisBloc");
  code = 0;
  kind = -1;
  first.reset();
  second.reset();
  selected.reset();
  if (data.Ints() < 4 || data.Ids() < 4) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // The kind counts only while the place 2 holds 1. Otherwise it stays -1, the selected value
  // stays null and the reading goes on.
  if (data.Int(2) == 1 && IsInside(data.Int(0), 3)) kind = data.Int(0);
  if (kind != -1 && ValueOfKind(*context_, data, 0, kind, selected) != CKV_DONE) return CKV_NOTHING;
  if (context_->Literal(data.Id(2)) == nullptr || context_->Literal(data.Id(3)) == nullptr)
    return CKV_NOTHING;
  // The statuses are ignored on purpose of the checks above: both literals exist, and one that is
  // no parameter merely leaves its value null.
  ValueOfKind(*context_, data, 2, 0, first);
  ValueOfKind(*context_, data, 2, 1, second);
  code = data.Int(4);
  return CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZone(Surface& surface, Parameter& length, Parameter& second) const {
  const Data data(object_, "ProjTolBloc");
  surface.reset();
  length.reset();
  second.reset();
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  // The lengths are the last two ids and the surface is the first, so a surface is looked for only
  // where there are more than two. Of five ids, 3 and 4 are the lengths, 0 the surface, and 1 and
  // 2 are left for GetProjectedZoneDimensions.
  ValueOfKind(*context_, data, data.Ids() - 2, 0, length);
  ValueOfKind(*context_, data, data.Ids() - 2, 1, second);
  if (data.Ids() > 2) surface = TtrsOf(*context_, data.Id(0));
  return DoneIf(length && second && context_->Any(data.Id(0)) != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZoneExtension(Collection& geometry, bool& flag) const try {
  const Data data(object_, "TolWithDRFProjExtBloc");
  geometry.reset();
  flag = IsProjected(object_, data) && data.Int(1) == 1;
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  std::vector<std::unique_ptr<CKvObject>> entries;
  // Each id gets its entry, so the collection keeps the length and order of the stored list.
  for (std::int32_t i = 0; i < data.Ids(); ++i)
    entries.push_back(context_->CreateAnnotation(context_->Feature(data.Id(i))));
  geometry = Collect(std::move(entries));
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZoneDimensions(Shape& first, Shape& second) const {
  const Data data(object_, "ProjTolBloc");
  first.reset();
  second.reset();
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  // Only a length above 0 uses up a dimension, and next moves on only then. With four ids and the
  // lengths 0 and 10, the first is skipped, and the dimension at the place 1 becomes the second
  // output while the first stays null.
  for (std::int32_t i = 0, next = 1; data.Ids() >= 4 && i < 2; ++i) {
    const Object* length = context_->Literal(data.Id(data.Ids() - 2 + i));
    if (length == nullptr) return CKV_NOTHING;
    const Object* dimension = context_->Any(data.Id(next));
    if (!IsParameter(length) || RealOfLiteral(length) <= 0 ||
        GetAnnotationKind(dimension) != KvTPSKind::kDimension)
      continue;
    (i == 0 ? first : second) = context_->CreateAnnotation(dimension);
    ++next;
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetProfileShift(std::int32_t& kind, Parameter& value) const {
  const Data data(object_, "ShiftedProfBloc");
  kind = data.Int(1) != 0 && IsInside(data.Int(0), 3) ? data.Int(0) : -1;
  // A shift that is switched off has the kind -1, and ValueOfKind then empties the value; the
  // status below reports it as missing whatever was read.
  const CKv_ERROR status = ValueOfKind(*context_, data, 0, kind, value);
  return data.Int(1) == 0 ? CKV_OBJECT_MISSING : status;
}

CKv_ERROR CKvTPSGDTSemantic::GetReferenceFrame(Shape& frame) const {
  const Data data(object_, "TolWiDRF");
  frame.reset();
  // The frame has no fixed place among the ids, so all are searched; if several match, the last
  // one stays. CKV_DONE with a null frame means that the tolerance names none.
  for (std::int32_t i = 0; i < data.Ids(); ++i) {
    if (IsA(context_->Any(data.Id(i)), "CATTPSReferenceFrame"))
      frame = context_->CreateAnnotation(context_->Any(data.Id(i)));
  }
  return data ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSGDTSemantic::GetBasicDimensions(Collection& dimensions) const {
  return context_->GetBasicDimensions(object_, dimensions);
}
