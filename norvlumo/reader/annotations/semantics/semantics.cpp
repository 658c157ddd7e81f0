/*
 * Reads the meaning of tolerances, dimensions, datums and datum targets from named blocks of ints,
 * ids and texts on the annotation object. A getter typically wraps a block in Data, picks entries
 * by fixed place or counted back from the end, and lets the shared context turn ids into
 * parameters, surfaces or annotations. Results go out through reference arguments, and the
 * returned CKv_ERROR separates a missing block from a case that does not apply or an id that does
 * not resolve. The semantic objects keep nothing between calls, so the getters can be called in
 * any order.
 */
#include "norvlumo/reader/annotations/semantics/semantics.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/construction_geometry.h"

using namespace norvlumo::tps;

namespace {

constexpr std::int32_t kThreadSurface = 12;
constexpr std::int32_t kThreadSubtype = 3;

// A value of kind 0 or 1 stands at that place from the first id given on; one of kind 2 has no literal.
CKv_ERROR ValueOfKind(const Context& context, const Data& data, std::int32_t first, std::int32_t kind,
                      Parameter& value) {
  // Several callers pass Ids() - 2 as first: with 5 ids, kind 0 then reads id 3 and kind 1 reads
  // id 4. Fewer than two ids make first negative, and the check gives null instead of reading
  // before the start.
  value = IsInside(kind, 2) && first >= 0 ? context.CreateParameter(context.Literal(data.Id(first + kind)))
                                          : nullptr;
  return DoneIf(value != nullptr);
}

// Checks the class first, so an id that resolves to something other than a TTRS gives null.
// Callers that must tell this from an unresolved id look the id up again for their status.
Surface TtrsOf(const Context& context, std::int32_t id) {
  return IsTtrs(context.Any(id)) ? context.CreateSurface(context.Any(id)) : nullptr;
}

// Done without the id.
CKv_ERROR BuildListed(const Context& context, const Data& data, std::int32_t index, Shape& shape) {
  // A list that is too short gives CKV_DONE with a null shape, so callers must test the shape and
  // not the status alone.
  shape.reset();
  return index >= data.Ids() ? CKV_DONE : context.Build(context.Any(data.Id(index)), shape);
}

CKv_ERROR RequireSurface(const Context& context, const Object* annotation, std::int32_t code) {
  const Data surfaces(annotation, "TTRSBloc");
  // An annotation that lists no surface passes, whatever code is asked for. A listed one fails
  // with CKV_NOTHING when its id does not resolve and with CKV_NOTHING_TO_RESOLVE when its SurfCan
  // code differs.
  if (surfaces.Ids() == 0) return CKV_DONE;
  const Object* surface = context.Any(surfaces.Id(0));
  return surface == nullptr ? CKV_NOTHING
                            : DoneIf(Data(surface, "SurfCan").Int(0) == code, CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR ReadPlaneDatum(const Context& context, const Data& plane, std::int32_t thirdCode,
                         std::int32_t& code, Shape& datum) {
  // Maps the stored value by position: 1 gives 4, 2 gives 3, and 3 gives thirdCode, which is 5 for
  // an intersection plane and 1 for an orientation plane.
  code = ItemOr(std::array{0, 4, 3, thirdCode}, plane.Int(0));
  const Object* object = context.Any(plane.Id(0));
  datum = IsA(object, "CATTPSDatum") ? context.CreateAnnotation(object) : nullptr;
  // The status asks only whether the id resolved. An object of another class leaves the datum null
  // and still gives CKV_DONE.
  return !plane ? CKV_OBJECT_MISSING : DoneIf(object != nullptr);
}

// Either block can mark the tolerance as projected, but the block the caller wants to read must
// hold ints as well. Otherwise a mark in one block would make the caller read from an empty other
// one.
bool IsProjected(const Object* tolerance, const Data& asked) {
  return asked.Ints() > 0 &&
         (Data(tolerance, "ProjTolBloc").Int(0) == 1 || Data(tolerance, "TolWithDRFProjExtBloc").Int(0) == 1);
}

bool HasIsoDatums(const Context& context) { return context.IsIsoFamily() && context.StandardVersion() >= 3; }

// Looks for the feature that carries the thread, first through MfParamBloc when there is a part,
// then through the dimension's TTRS. It writes neither pitch nor isStandard when no feature turns
// up, so the caller must set both beforehand. The context comes by value because a linked document
// may replace it.
void ReadPitch(const Object* dimension, SharedContext context, double& pitch, bool& isStandard) {
  const Object* feature =
      context->part != nullptr ? context->Feature(Data(dimension, "MfParamBloc").Id(0)) : nullptr;
  if (feature == nullptr) {
    Data components(context->Reference(Data(dimension, "TTRSBloc").Id(0)), "Components");
    // With more than one component the geometry lies one level deeper, under the first component
    // of the first component.
    if (components.Ids() > 1) components = Data(context->Reference(components.Id(0)), "Components");
    const Data geometry(context->Reference(components.Id(0)), "ReferencedGeom");
    feature = context->Feature(geometry.Id(0));
    // Only geometry without ids is followed through a drafting connector. The raw id belongs to
    // the linked document, so the context is switched before the lookup, and GetThreadPitch gets
    // the feature together with the context it came from.
    if (const Object* connector =
            geometry.Ids() == 0 ? ObjectIn(context->drafting, geometry.Link(0)) : nullptr) {
      context = context->OpenLinkedDocument(IntAt(connector, "_ConnectorToGeometry"));
      if (context) feature = context->Any(RawIdOf(connector, "_ConnectorToGeometry"));
    }
  }
  if (feature != nullptr) GetThreadPitch(feature, context, pitch, isStandard);
}

}  // namespace

CKv_ERROR CKvGDTCompositeTolerance::GetSecondSegmentValue(std::int32_t& kind, Parameter& value) const {
  const Data data(object_, "TolWiDRF");
  value.reset();
  // A fifth int of 0 means no second segment. A kind outside 0 to 2 becomes -1 and ends as
  // CKV_DONE with a null value, while kind 2 is handed out with a null value and without CKV_DONE.
  kind = data.Int(4) != 0 && IsInside(data.Int(0), 3) ? data.Int(0) : -1;
  if (data.Int(4) == 0) return data ? CKV_OBJECT_MISSING : CKV_NOTHING;
  return kind == -1 ? CKV_DONE : ValueOfKind(*context_, data, data.Ids() - 2, kind, value);
}

CKv_ERROR CKvGDTCompositeTolerance::GetSecondSegmentDatums(std::array<bool, 3>& flags) const {
  const Data data(object_, "TolWiDRF");
  const std::int32_t count = data.Int(1);
  // Spreads the stored count over cumulative flags: 2 gives true, true, false.
  flags = {IsOneOf(count, 1, 2, 3), IsOneOf(count, 2, 3), count == 3};
  return !data ? CKV_ATTRIBUTE_MISSING : DoneIf(count >= 1);
}

CKv_ERROR CKvGDTCompositeTolerance::GetThirdSegmentValue(std::int32_t& kind, Parameter& value) const {
  const Data data(object_, "Segment3Bloc");
  value.reset();
  kind = data.Int(3) != 0 && IsInside(data.Int(0), 3) ? data.Int(1) : -1;
  // A missing block and a zero flag end alike here, whereas the second segment gives them
  // different statuses.
  if (data.Int(3) == 0) return CKV_OBJECT_MISSING;
  return kind == -1 ? CKV_DONE : ValueOfKind(*context_, data, data.Ids() - 2, kind, value);
}

CKv_ERROR CKvGDTCompositeTolerance::GetThirdSegmentDatums(std::array<bool, 2>& flags) const {
  const Data data(object_, "Segment3Bloc");
  flags = {IsOneOf(data.Int(0), 1, 2), data.Int(0) == 2};
  return !data ? CKV_OBJECT_MISSING : DoneIf(data.Int(0) >= 1);
}

CKv_ERROR CKvTPSGDTSemantic::GetToleranceType(std::int32_t& characteristic) const {
  return characteristic = CharacteristicOf(object_), DoneIf(characteristic != 0);
}

CKv_ERROR CKvTPSGDTSemantic::GetTolBlocCode(std::int32_t& code) const {
  const Data data(object_, "TolBloc");
  // A missing fifth int and a value of 21 or more both give -1. The status depends on the number
  // of ints alone, so -1 can come with CKV_DONE.
  code = data.Int(4) < 21 ? data.Int(4, -1) : -1;
  return !data ? CKV_OBJECT_MISSING : DoneIf(data.Ints() >= 5);
}

CKv_ERROR CKvTPSGDTSemantic::GetZoneKind(std::int32_t& kind) const {
  const Data data(object_, "TolBloc");
  // The fallback -1 keeps a missing int from passing as kind 0.
  kind = IsInside(data.Int(1, -1), 3) ? data.Int(1) : -1;
  return !data ? CKV_OBJECT_MISSING : DoneIf(kind != -1);
}

CKv_ERROR CKvTPSGDTSemantic::GetToleranceValue(Parameter& value) const {
  const Data data(object_, "TolBloc");
  // Runs before the block is tested, so that value is cleared even when the block is missing.
  const CKv_ERROR status = ValueOfKind(*context_, data, data.Ids() - 2, data.Int(1, -1), value);
  return data ? status : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSGDTSemantic::GetZoneBoundaries(Surface& first, Surface& second) const {
  const Data data(object_, "TolBloc");
  // Kind 2 keeps its boundaries in the first two ids. One can be handed out without the other, but
  // the status is CKV_DONE only for both.
  const bool hasBoundaries = data.Int(1) == 2 && data.Ids() >= 3;
  first = hasBoundaries ? TtrsOf(*context_, data.Id(0)) : nullptr;
  second = hasBoundaries ? TtrsOf(*context_, data.Id(1)) : nullptr;
  return DoneIf(first && second);
}

CKv_ERROR CKvTPSGDTSemantic::GetCompositeTolerance(
    std::unique_ptr<CKvGDTCompositeTolerance>& composite) const {
  const Data data(object_, "TolWiDRF");
  // The new object reads the same annotation through the same context; nothing is handed over but
  // these two.
  composite = data.Int(4) == 1 ? std::make_unique<CKvGDTCompositeTolerance>(object_, context_) : nullptr;
  return data.Ints() < 5 ? CKV_OBJECT_MISSING : DoneIf(composite != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::GetModifiers(std::vector<std::int32_t>& codes) const {
  const Data data(object_, "TolBloc");
  // Bits 24 to 27 hold one field and bits 4 to 7 another, which is compared without a shift. A
  // value of 0x0A000040 gives material 10 and zone 64, which adds the codes 2 and 4.
  const std::int32_t material = data.Int(2) >> 24 & 15;
  const std::int32_t zone = data.Int(2) & 240;
  const auto isOne = [&](const char* name, std::int32_t index) {
    return Data(object_, name).Int(index) == 1;
  };
  // The first int of the extension block decides when it is there, and ProjTolBloc is only the
  // fallback. IsProjected differs: it accepts a 1 in either block.
  const bool isProjected =
      Data(object_, "TolWithDRFProjExtBloc").Int(0, Data(object_, "ProjTolBloc").Int(0)) == 1;
  codes.clear();
  // A code is the place of its entry in the list, counted from 1. An entry put in the middle would
  // renumber all codes after it. The eighth entry tests for a stored 0 and falls back to 1, so a
  // missing int does not set it.
  std::int32_t code = 1;
  for (const bool isSet : {material == 9, material == 10, material == 11 || data.Int(6) == 1, zone == 64,
                           zone == 128, zone == 192, isOne("TolWiDRF", 3), data.Int(3, 1) == 0,
                           data.Int(7) == 1, isOne("MedianFeatureBloc", 0), isOne("DisplayCZModifierBloc", 0),
                           data.Int(8) == 1, isProjected, isOne("ShiftedProfBloc", 1)}) {
    if (isSet) codes.push_back(code);
    ++code;
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetIntersectionPlane(std::int32_t& code, Shape& datum) const {
  return ReadPlaneDatum(*context_, Data(object_, "IntersectionPlaneBloc"), 5, code, datum);
}

CKv_ERROR CKvTPSGDTSemantic::GetOrientationPlane(std::int32_t& code, Shape& datum, Parameter& angle) const {
  const Data data(object_, "OrientationPlaneBloc");
  angle.reset();
  const CKv_ERROR status = ReadPlaneDatum(*context_, data, 1, code, datum);
  // A block without ints counts as missing even if its id led to a datum, so the datum is dropped
  // again.
  if (data.Ints() == 0) return datum.reset(), CKV_OBJECT_MISSING;
  // Only code 1, stored as 3, has an angle. A missing literal costs the CKV_DONE but leaves code
  // and datum in place.
  if (status != CKV_DONE || code != 1) return status;
  const Object* literal = Referenced(context_->Feature(data.Id(1)), "Angle");
  return angle = context_->CreateParameter(literal), DoneIf(literal != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::GetOrientationPlaneGeometry(Shape& first, Shape& second) const {
  const Data data(object_, "OrientationPlaneBloc");
  // Needs the stored 3 that GetOrientationPlane hands out as code 1, with the shapes in the second
  // and third ids. Otherwise both stay null, and a block with ints still gives CKV_DONE.
  const bool hasGeometry = data.Int(0) == 3 && data.Ids() >= 3;
  first = hasGeometry ? context_->CreateAnnotation(context_->Feature(data.Id(1))) : nullptr;
  second = hasGeometry ? context_->CreateAnnotation(context_->Any(data.Id(2))) : nullptr;
  return data.Ints() == 0 ? CKV_OBJECT_MISSING : DoneIf(!hasGeometry || (first && second));
}

CKv_ERROR CKvTPSGDTSemantic::GetThreadSpecification(std::int32_t& code) const {
  code = 0;
  if (const CKv_ERROR status = RequireSurface(*context_, object_, kThreadSurface); status != CKV_DONE)
    return status;
  const Data data(object_, "ThreadGeomSpecBloc");
  if (data.Texts() == 0) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // An empty text has a code of its own, 1, unlike a block without texts, which ended above. Texts
  // other than MD and LD give 0, also with CKV_DONE.
  return code = data.Text(0).empty() ? 1 : data.Text(0) == "MD" ? 2 : data.Text(0) == "LD" ? 3 : 0, CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetControlledElement(std::int32_t& code, Surface& surface) const {
  const Data data(object_, "CtrlIndElemBloc");
  code = data.Int(0);
  surface = data.Ints() > 0 ? TtrsOf(*context_, data.Id(0)) : nullptr;
  if (data.Ints() == 0) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // Asks whether the id resolves, not whether it is a TTRS, so surface can be null with CKV_DONE.
  return data.Ids() == 0 ? CKV_NOTHING_TO_RESOLVE : DoneIf(context_->Any(data.Id(0)) != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::IsUnitBasisSet(bool& flag) const {
  const Data data(object_, "UnitBasisBloc");
  return flag = data.Int(3) == 1, !data ? CKV_OBJECT_MISSING : DoneIf(data.Ints() >= 4);
}

CKv_ERROR CKvTPSGDTSemantic::GetUnitBasis(std::int32_t& code, Parameter& first, Parameter& second,
                                          std::int32_t& kind, Parameter& selected) const {
  const Data data(object_, "UnitBasisBloc");
  code = 0, kind = -1;
  first.reset(), second.reset(), selected.reset();
  if (data.Ints() < 4 || data.Ids() < 4) return data ? CKV_NOTHING : CKV_OBJECT_MISSING;
  // Ids 0 and 1 belong to the selected value, ids 2 and 3 to first and second. With kind -1 the
  // selected value is skipped without an error; kind 2 has no literal, so the next line ends with
  // CKV_NOTHING.
  if (data.Int(2) == 1 && IsInside(data.Int(0), 3)) kind = data.Int(0);
  if (kind != -1 && ValueOfKind(*context_, data, 0, kind, selected) != CKV_DONE) return CKV_NOTHING;
  // Both literals are checked before either parameter is created, so a failure leaves first and
  // second null and code at 0.
  if (context_->Literal(data.Id(2)) == nullptr || context_->Literal(data.Id(3)) == nullptr)
    return CKV_NOTHING;
  ValueOfKind(*context_, data, 2, 0, first);
  ValueOfKind(*context_, data, 2, 1, second);
  return code = data.Int(4), CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZone(Surface& surface, Parameter& length, Parameter& second) const {
  const Data data(object_, "ProjTolBloc");
  surface.reset(), length.reset(), second.reset();
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  ValueOfKind(*context_, data, data.Ids() - 2, 0, length);
  ValueOfKind(*context_, data, data.Ids() - 2, 1, second);
  // With just two ids the first one is a length, not a surface. The status below then finds that
  // length under id 0, so CKV_DONE can come with a null surface.
  if (data.Ids() > 2) surface = TtrsOf(*context_, data.Id(0));
  return DoneIf(length && second && context_->Any(data.Id(0)) != nullptr);
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZoneExtension(Collection& geometry, bool& flag) const {
  const Data data(object_, "TolWithDRFProjExtBloc");
  geometry.reset();
  // A mark in ProjTolBloc counts as well, as long as this block has ints.
  flag = IsProjected(object_, data) && data.Int(1) == 1;
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  std::vector<std::unique_ptr<CKvObject>> entries;
  for (std::int32_t i = 0; i < data.Ids(); ++i)
    entries.push_back(context_->CreateAnnotation(context_->Feature(data.Id(i))));
  return geometry = Collect(std::move(entries)), CKV_DONE;
}

CKv_ERROR CKvTPSGDTSemantic::GetProjectedZoneDimensions(Shape& first, Shape& second) const {
  const Data data(object_, "ProjTolBloc");
  first.reset(), second.reset();
  if (!IsProjected(object_, data)) return CKV_OBJECT_MISSING;
  // The lengths are the last two ids and the dimensions start at id 1. Only a positive length has
  // a dimension, so next moves on only when one is used: with lengths 0 and 20, id 1 goes to
  // second and first stays null.
  for (std::int32_t i = 0, next = 1; data.Ids() >= 4 && i < 2; ++i) {
    const Object* length = context_->Literal(data.Id(data.Ids() - 2 + i));
    if (length == nullptr) return CKV_NOTHING;
    const Object* dimension = context_->Any(data.Id(next));
    // The kind test also keeps a length from being taken for a dimension: with four ids and two
    // positive lengths, the second pass looks at id 2, which is itself a length.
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
  // The values start at the first id here, not at the last two. Unlike in the composite segments,
  // a kind out of range does not end as CKV_DONE.
  kind = data.Int(1) != 0 && IsInside(data.Int(0), 3) ? data.Int(0) : -1;
  const CKv_ERROR status = ValueOfKind(*context_, data, 0, kind, value);
  return data.Int(1) == 0 ? CKV_OBJECT_MISSING : status;
}

CKv_ERROR CKvTPSGDTSemantic::GetReferenceFrame(Shape& frame) const {
  const Data data(object_, "TolWiDRF");
  frame.reset();
  // The frame has no fixed place among the ids and is found by its class; of several, the last
  // wins. Finding none is still CKV_DONE.
  for (std::int32_t i = 0; i < data.Ids(); ++i) {
    if (IsA(context_->Any(data.Id(i)), "CATTPSReferenceFrame"))
      frame = context_->CreateAnnotation(context_->Any(data.Id(i)));
  }
  return data ? CKV_DONE : CKV_OBJECT_MISSING;
}

CKv_ERROR CKvTPSGDTSemantic::GetBasicDimensions(Collection& dimensions) const {
  return context_->GetBasicDimensions(object_, dimensions);
}

CKv_ERROR CKvTPSDimensionSemantic::GetCode(std::int32_t index, std::int32_t count, std::int32_t& code) const {
  const Data data(object_, "DimensionBloc");
  const bool isSound = IsInside(data.Int(index, -1), count);
  return code = isSound ? data.Int(index) : 0, !data ? CKV_ATTRIBUTE_MISSING : DoneIf(isSound);
}

// A block of two ints or fewer passes for any code, so GetTolerance still has to check the number
// of ids.
CKv_ERROR CKvTPSDimensionSemantic::Require(std::int32_t index, std::int32_t code) const {
  const Data data(object_, "DimensionBloc");
  return !data ? CKV_ATTRIBUTE_MISSING
               : DoneIf(data.Ints() <= 2 || data.Int(index) == code, CKV_NOTHING_TO_RESOLVE);
}

// The parameters have fixed places in DimensionBloc: ids 0 and 1 are the limits of kind 0, id 2
// belongs to kind 1 and id 3 to kind 2. ValueOfKind gets kind 0 so that index is the exact place.
CKv_ERROR CKvTPSDimensionSemantic::GetTolerance(std::int32_t kind, std::int32_t leastIds, std::int32_t index,
                                                Parameter& value) const {
  const Data data(object_, "DimensionBloc");
  value.reset();
  if (Require(2, kind) != CKV_DONE) return Require(2, kind);
  return data.Ids() < leastIds ? CKV_NOTHING : ValueOfKind(*context_, data, index, 0, value);
}

CKv_ERROR CKvTPSDimensionSemantic::GetToleranceKind(std::int32_t& kind) const {
  const Data data(object_, "DimensionBloc");
  return kind = data.Int(2, -1), !data ? CKV_ATTRIBUTE_MISSING : DoneIf(data.Ints() >= 3);
}

CKv_ERROR CKvTPSDimensionSemantic::GetLimits(Parameter& lower, Parameter& upper, bool& flag) const {
  // Cleared here because the second call, which would do it, is skipped when the lower limit
  // fails.
  upper.reset();
  CKv_ERROR status = GetTolerance(0, 3, 0, lower);
  if (status == CKV_DONE) status = GetTolerance(0, 3, 1, upper);
  return flag = upper && Data(object_, "DimensionBloc").Int(4) == 1, status;
}

CKv_ERROR CKvTPSDimensionSemantic::GetToleranceWithFlag(Parameter& value, bool& flag) const {
  const CKv_ERROR status = GetTolerance(2, 4, 3, value);
  return flag = value && Data(object_, "DimensionBloc").Int(3) == 1, status;
}

CKv_ERROR CKvTPSDimensionSemantic::GetGeneralTolerance(std::string& text) const {
  // The order is that of the stored index, so 4 gives ANSI B4.3-1978-f. Moving an entry would
  // change what stored dimensions say.
  constexpr std::array<std::string_view, 7> kClasses{
      "ISO 2768 - f",     "ISO 2768 - m",     "ISO 2768 - c",    "ISO 2768 - v",
      "ANSI B4.3-1978-f", "ANSI B4.3-1978-m", "ANSI B4.3-1978-c"};
  text.clear();
  if (Require(2, 4) != CKV_DONE) return Require(2, 4);
  // A stored text wins over the table. The index falls back to -1, so a missing one ends as
  // CKV_OUT_OF_RANGE and not as the first class.
  text = Data(object_, "TolGeneralStringBloc").Text(0);
  if (text.empty()) text = ItemOr(kClasses, Data(object_, "TolGeneralBloc").Int(0, -1));
  return DoneIf(!text.empty(), CKV_OUT_OF_RANGE);
}

CKv_ERROR CKvTPSDimensionSemantic::GetThread(bool& hasPitch, double& pitch, Parameter& fit,
                                             bool& isStandard) const {
  hasPitch = isStandard = false;
  pitch = -1;
  fit.reset();
  if (Require(1, kThreadSubtype) != CKV_DONE) return Require(1, kThreadSubtype);
  hasPitch = Data(object_, "PitchBloc").Int(0) == 1;
  // Runs even without the pitch flag because isStandard comes from it too; the pitch is then
  // thrown away. With hasPitch true, pitch stays -1 when no feature is found.
  ReadPitch(object_, context_, pitch, isStandard);
  if (!hasPitch) pitch = -1;
  const Object* literal = context_->Literal(Data(object_, "DimensionBloc").Id(2));
  std::string name;
  ReadLiteralText(literal, name);
  // H7 is left out, so a null fit means either H7 or a text that could not be read.
  if (!name.empty() && name != "H7") fit = context_->CreateParameter(literal);
  return CKV_DONE;
}

CKv_ERROR CKvTPSDimensionSemantic::GetOrientation(Surface& surface) const {
  const Data data(object_, "DimensionBloc");
  const Data orientation(object_, "OrientBloc");
  surface.reset();
  if (data.Ints() > 1 && !IsOneOf(data.Int(0), 5, 6)) return CKV_NOTHING_TO_RESOLVE;
  if (!data || !orientation) return CKV_ATTRIBUTE_MISSING;
  return surface = context_->CreateSurface(context_->Reference(orientation.Id(0))),
         DoneIf(surface != nullptr);
}

CKv_ERROR CKvTPSDimensionSemantic::GetModifiers(std::vector<std::int32_t>& codes, Shape& text) const {
  const Data data(object_, "DimensionBloc");
  codes.clear();
  text.reset();
  if (data.Ints() < 3) return data ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
  const bool isAnsi = context_->StandardParentName() == "ANSI";
  const bool isRecent = context_->StandardVersion() >= 2;
  const bool isThread = data.Int(1) == kThreadSubtype;
  // A thread gets past this only under ANSI from version 2 on, and the codes 30 and 31 leave it
  // out even then.
  if (IsOneOf(data.Int(0), 4, 5, 6) || (isThread && !(isAnsi && isRecent))) return CKV_NOTHING_TO_RESOLVE;
  bool isShownAsText = false;
  // Remembers whether a set code is also shown as text, which decides below whether the text is
  // looked up at all.
  const auto add = [&](std::int32_t code, bool isSet, bool hasText) {
    if (isSet) codes.push_back(code);
    isShownAsText = isShownAsText || (isSet && hasText);
  };
  // Added first, so the codes are not in ascending order: 32 comes before the others.
  add(32, isAnsi && data.Int(1) == 2 && IsOneOf(data.Int(0), 1, 3) && data.Int(6) >= 1, false);
  add(28, !isAnsi && data.Int(5) == 1, false);
  // The same int is read both ways: 1 sets 28 outside ANSI, 0 sets 29 under ANSI. The fallback -1
  // keeps a missing int from setting 29.
  add(29, isAnsi && data.Int(5, -1) == 0, isRecent);
  add(30, !isThread && isRecent && data.Int(7) == 1, true);
  add(31, !isThread && Data(object_, "DimFreeStateBloc").Int(0, -1) == 0, true);
  if (!isShownAsText) return CKV_DONE;
  const Data shown(object_, "TextVisuBloc");
  // The codes stay filled when the text cannot be found.
  if (shown.Ids() == 0) return shown ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
  return context_->Build(context_->Reference(shown.Id(0)), text, CKV_OBJECT_MISSING, CKV_DONE);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetLabelParameter(Parameter& label) const {
  return ValueOfKind(*context_, Data(object_, "LabelBloc"), 0, 0, label);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetDatumFeature(Surface& surface) const {
  const Object* ttrs = context_->Reference(Data(object_, "TTRSBloc").Id(0));
  // A TTRS without RepresentedTTRS ids gives a null surface, and no status reports it.
  return surface = Data(ttrs, "RepresentedTTRS").Ids() > 0 ? context_->CreateSurface(ttrs) : nullptr,
         CKV_DONE;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetDatumType(std::int32_t& code) const {
  const std::int32_t stored = Data(object_, "DatumType").Int(0);
  return code = IsInside(stored, 4) ? stored : 0, CKV_DONE;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTargetText(Shape& text) const {
  return BuildListed(*context_, Data(object_, "TextVisuDatumTargetBloc"), 0, text);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTheoreticallyExactDimensions(bool& hasFirst, Shape& first,
                                                                     bool& hasSecond, Shape& second) const {
  hasFirst = hasSecond = false;
  first.reset(), second.reset();
  CKv_ERROR status = HasIsoDatums(*context_) ? RequireSurface(*context_, object_, 4) : CKV_NOTHING_TO_RESOLVE;
  if (status != CKV_DONE) return status;
  hasFirst = Data(object_, "DatumTheoExactBloc").Int(0) != 0;
  hasSecond = Data(object_, "DatumTheoExactBloc").Int(1) != 0;
  const Data dimensions(object_, "BasicDimBloc");
  if (hasFirst) status = BuildListed(*context_, dimensions, 0, first);
  // The list is read as holding an entry only for a set flag. With the flags 0 and 1 the second
  // dimension stands at place 0, with 1 and 1 at place 1. A failure of the first leaves the second
  // null.
  return hasSecond && status == CKV_DONE ? BuildListed(*context_, dimensions, hasFirst ? 1 : 0, second)
                                         : status;
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetBasicDimension(bool& flag, Shape& dimension) const {
  dimension.reset();
  // Reads the same first flag and dimension as GetTheoreticallyExactDimensions, but without its
  // test of the surface.
  flag = HasIsoDatums(*context_) && Data(object_, "DatumTheoExactBloc").Int(0) > 0;
  return flag ? BuildListed(*context_, Data(object_, "BasicDimBloc"), 0, dimension)
              : DoneIf(HasIsoDatums(*context_), CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetContactingFeature(Surface& surface) const {
  const Data data(object_, "DatumCFBloc");
  surface.reset();
  if (!HasIsoDatums(*context_)) return CKV_NOTHING_TO_RESOLVE;
  // The fallback 1 lets a block that lists an id but no int count as having a feature.
  if (data.Int(0, 1) == 0 || data.Ids() == 0) return CKV_DONE;
  return surface = context_->CreateSurface(context_->Any(data.Id(0))), DoneIf(surface != nullptr);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetProjectedExtension(bool& flag, bool& secondFlag,
                                                           Collection& annotations) const {
  const Data data(HasIsoDatums(*context_) ? object_ : nullptr, "DatumProjExtBloc");
  annotations.reset();
  flag = data.Int(0) != 0;
  secondFlag = data.Int(1) != 0;
  std::vector<std::unique_ptr<CKvObject>> entries;
  for (std::int32_t i = 0; flag && i < data.Ids(); ++i) {
    // One id without an annotation ends the call with annotations null, though both flags are
    // already set.
    if (!entries.emplace_back(context_->CreateAnnotation(context_->Any(data.Id(i))))) return CKV_NOTHING;
  }
  return annotations = Collect(std::move(entries)), DoneIf(HasIsoDatums(*context_), CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSSimpleDatumSemantic::GetTextVisualization(std::int32_t& code, Shape& text) const {
  code = 0;
  text.reset();
  const CKv_ERROR status =
      HasIsoDatums(*context_) ? RequireSurface(*context_, object_, kThreadSurface) : CKV_NOTHING_TO_RESOLVE;
  if (status != CKV_DONE) return status;
  const Data data(object_, "TextVisuBloc");
  // Texts other than MD and LD give 1 here, where GetThreadSpecification gives 0 unless they are
  // empty. Here 0 means that there is no text.
  if (data.Texts() > 0) code = data.Text(0) == "MD" ? 2 : data.Text(0) == "LD" ? 3 : 1;
  return BuildListed(*context_, data, 0, text);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetLabel(bool& flag, std::string& label) const {
  const Data data(object_, "TargetBloc");
  flag = data.Ints() >= 2 && data.Int(data.Ints() - 1) != 0;
  return label = Data(object_, "TargetLabelBloc").Text(0), CKV_DONE;
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTargetParameter(Parameter& parameter) const {
  const Data data(object_, "TargetBloc");
  // The parameter and the two sizes are the last three ids: with four ids they are ids 1, 2 and 3.
  return ValueOfKind(*context_, data, data.Ids() - 3, 0, parameter);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTargetArea(std::int32_t& kind, Parameter& first,
                                                   Parameter& second) const {
  const Data data(object_, "TargetBloc");
  // The kind is the last int but one, just before the flag that GetLabel reads. A size that cannot
  // be read stays null without an error.
  kind = IsInside(data.Int(data.Ints() - 2), 4) ? data.Int(data.Ints() - 2) : 0;
  first.reset(), second.reset();
  if (data.Ids() >= 4 && IsOneOf(kind, 1, 2)) ValueOfKind(*context_, data, data.Ids() - 2, 0, first);
  if (data.Ids() >= 4 && kind == 2) ValueOfKind(*context_, data, data.Ids() - 2, 1, second);
  return CKV_DONE;
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetSizeDisplay(std::int32_t& code) const {
  const std::int32_t stored = Data(object_, "TargetSizeDisplayBloc").Int(0);
  return code = IsOneOf(stored, 2, 3) ? stored : 1, CKV_DONE;
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetTextVisualization(Shape& text) const {
  return BuildListed(*context_, Data(object_, "TextVisuBloc"), 0, text);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetMovableTarget(bool& isMovable, Surface& support) const {
  const Object* feature = context_->DisplayOf(object_);
  const Data data(object_, "TargetBloc");
  isMovable = false;
  support.reset();
  if (feature == nullptr) return CKV_NOTHING;
  if (context_->StandardVersion() < 4) return CKV_NOTHING_TO_RESOLVE;
  isMovable = Object::IsOfType(feature, {15, 191}) && IntAt(feature, "Movable") != 0;
  support = TtrsOf(*context_, data.Id(1));
  // Fewer than two ids mean no support, which is no error. An id that resolves to something other
  // than a TTRS gives CKV_DONE with a null support.
  return DoneIf(data.Ids() < 2 || context_->Any(data.Id(1)) != nullptr);
}

CKv_ERROR CKvTPSDatumTargetSemantic::GetBasicDimensions(Collection& dimensions) const {
  return context_->GetBasicDimensions(object_, dimensions);
}
