// The annotations of a drawing's view.
#include <set>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Calls each getter with outputs of its own.
template <typename Class, typename... Outputs>
void AskGetter(const std::type_identity_t<Class>& object, CKv_ERROR (Class::*getter)(Outputs&...) const) {
  // The tuple holds one object per reference parameter of the getter, value-initialised, so
  // numbers start at 0 and strings empty. It lasts for this one call, so nothing that a getter
  // writes reaches the next.
  std::tuple<Outputs...> outputs{};
  std::apply([&](Outputs&... each) { (object.*getter)(each...); }, outputs);
}
// A null object is asked nothing, so callers hand over the result of a dynamic_cast or an empty
// part without a test of their own. The fold calls the getters in the order given. Each getter
// names its own class, so one inherited from a base of Class works too.
template <typename Class, typename... Getters>
void AskGetters(const Class* object, Getters... getters) {
  if (object != nullptr) (AskGetter(*object, getters), ...);
}

// Owner and Class are deduced apart because a getter may be declared in a base of the owner. The
// status is dropped: a null owner gives a null part, and a part that stays unset is null as well,
// which AskGetters then skips. The caller owns the result; used as a temporary, it lives until the
// end of the full statement, long enough for the AskGetters call around it.
template <typename Owner, typename Class, typename Part>
std::unique_ptr<Part> DimensionPart(const Owner* owner,
                                    CKv_ERROR (Class::*getter)(std::unique_ptr<Part>&) const) {
  std::unique_ptr<Part> part;
  if (owner != nullptr) (owner->*getter)(part);
  return part;
}

// A null component is accepted, since both DimensionPart and AskGetters pass over null.
void AskDimensionComponent(const CKvDrwDimComponent* component) {
  using Component = CKvDrwDimComponent;
  using Format = CKvDrwDimFormat;
  using Tolerance = CKvDrwDimTolerance;
  AskGetters(component, &Component::GetTextMode, &Component::GetValueText, &Component::HasTolerance);
  AskGetters(DimensionPart(component, &Component::GetFormat).get(), &Format::GetFormatInt2,
             &Format::GetFormatInt3, &Format::GetFormatInt4, &Format::GetFormatDouble0);
  AskGetters(DimensionPart(component, &Component::GetText).get(), &CKvDrwDimText::GetTexts1To4,
             &CKvDrwDimText::GetTexts5And6, &CKvDrwDimText::GetTextStyle);
  AskGetters(DimensionPart(component, &Component::GetTolerance).get(), &Tolerance::GetToleranceMode,
             &Tolerance::GetFirstValue, &Tolerance::GetSecondValue, &Tolerance::GetToleranceTexts,
             &Tolerance::GetFormat);
}

// Asks the dimension and its parts, and returns the measured value. The result stays 0 where the
// dimension has no value part.
double AskDrawingDimension(const CKvDrwDimension* dimension) {
  using Dimension = CKvDrwDimension;
  using Line = CKvDrwDimensionLine;
  using Extension = CKvDrwDimExtLine;
  using Funnel = CKvDrwDimFunnel;
  using DressUp = CKvDrwDimDressUp;
  using Value = CKvDrwDimensionValue;
  AskGetters(dimension, &Dimension::GetStyleMode, &Dimension::GetInstanceCode, &Dimension::GetAngleSector);
  AskGetters(DimensionPart(dimension, &Dimension::GetDimensionLine).get(), &Line::GetEndPoints,
             &Line::GetCenter, &Line::GetLineColor, &Line::GetEndColors, &Line::GetEndInts,
             &Line::GetLineDouble6, &Line::GetLineInt9, &Line::GetLineInt10, &Line::GetLineInts11And12,
             &Line::GetLineInt13, &Line::GetLineInt15);
  // Kept in a variable, unlike the parts around it, because the funnel is fetched from it further
  // down.
  const auto extension = DimensionPart(dimension, &Dimension::GetExtensionLine);
  AskGetters(extension.get(), &Extension::GetLines, &Extension::GetLineColor, &Extension::GetInts6And7,
             &Extension::GetDoubles3And4, &Extension::GetDoubles5And6, &Extension::GetDouble7);
  AskGetters(DimensionPart(extension.get(), &Extension::GetFunnel).get(), &Funnel::GetFunnelFlag,
             &Funnel::GetFunnelInt1, &Funnel::GetFunnelDouble0, &Funnel::GetFunnelDouble1,
             &Funnel::GetFunnelDouble2);
  AskGetters(DimensionPart(dimension, &Dimension::GetDressUp).get(), &DressUp::GetStyleInt2,
             &DressUp::GetStyleInt3, &DressUp::GetStyleInt6, &DressUp::GetStyleInt7, &DressUp::GetStyleInt8,
             &DressUp::GetDisplayModeTextBox);

  const auto value = DimensionPart(dimension, &Dimension::GetDimensionValue);
  // The dual component belongs to the value, so a dimension without a value has no dual either,
  // and the calls below then do nothing for both.
  const auto dual = DimensionPart(value.get(), &Value::GetDualComponent);
  AskGetters(value.get(), &Value::HasDualValue, &Value::GetStyleInt4, &Value::GetStyleInt5,
             &Value::GetInstValues, &Value::GetAngle, &Value::GetPosition);
  AskGetters(dual.get(), &CKvDrwDimDualComponent::GetDualMode);
  // The value and its dual are both components, so the same questions about text, format and
  // tolerance go to each.
  AskDimensionComponent(value.get());
  AskDimensionComponent(dual.get());
  double measured = 0;
  if (value) value->GetValue(measured);
  return measured;
}

// Walks the leaders and their child leaders with a stack in place of recursion. Children go onto
// the same stack, and the set of spec objects already met ends the walk even where leaders refer
// back to each other.
void AskDrawingLeaders(const CKvDrwLeaderOwner& owner) {
  using Leader = CKvDrwLeader;
  std::vector<Leader::Annotation> pending;
  std::int32_t count = 0;
  owner.GetLeaderCount(count);
  // Each call fills a new empty slot. A slot that stays null is dropped by the cast in the loop
  // below.
  for (std::int32_t i = 0; i < count; ++i) owner.GetLeader(i, pending.emplace_back());
  for (std::set<const CKvSpecObject*> met; !pending.empty();) {
    // Moved out before the pop, because the leader must stay alive while its children are added to
    // the same vector, which may reallocate.
    const Leader::Annotation annotation = std::move(pending.back());
    pending.pop_back();
    const auto* leader = dynamic_cast<const Leader*>(annotation.get());
    // The spec object identifies a leader, not the address of the annotation, as the same leader
    // can arrive in more than one annotation.
    if (leader == nullptr || !met.insert(leader->GetSpecObject()).second) continue;
    AskDrawingEntity(*leader);
    AskGetters(leader, &Leader::GetName, &Leader::GetSymbolType, &Leader::HasTailSymbol,
               &Leader::GetTailSymbolType, &Leader::GetStartPoint, &Leader::GetOrientation,
               &Leader::GetBoundingBox);
    DrwPoint pair;
    leader->GetAnchorPoint(count);
    leader->GetAnchorDelta(count, pair[0]);
    leader->GetPointCount(count);
    // The bound is inclusive: a count of 2 asks 0, 1 and 2, and a count of 0 still asks once. The
    // getter therefore has to cope with an index equal to the count, as does GetGap below.
    for (std::int32_t i = 0; i <= count; ++i) leader->GetPoint(pair, i);
    leader->GetGapCount(count);
    for (std::int32_t i = 0; i <= count; ++i) leader->GetGap(pair, i);
    leader->GetChildLeaderCount(count);
    // The count is read anew just before, since the variable served for points and gaps. A child
    // met earlier is added here too and dropped when it is popped.
    for (std::int32_t i = 0; i < count; ++i) leader->GetChildLeader(pending.emplace_back(), pair, i);
  }
}

void AskDrawingTolerance(const CKvDrwGeometricTolerance& tolerance) {
  using Tolerance = CKvDrwGeometricTolerance;
  constexpr std::int32_t kMostBoxes = 100;  // of a row; its count is any number of the file
  AskGetters(&tolerance, &Tolerance::GetPosition, &Tolerance::GetFrame, &Tolerance::GetTextStyle);
  std::int32_t rows = 0, number = 0;
  std::string text, flags;
  tolerance.GetRowCount(rows);
  for (std::int32_t row = 0; row <= rows; ++row) {
    tolerance.GetToleranceType(row, number);
    tolerance.GetBoxCount(row, number);
    // A count of 3 asks boxes 0 to 3, and a count of a million asks 0 to 100. A negative count
    // asks none.
    for (std::int32_t box = 0; box <= std::min(number, kMostBoxes); ++box)
      tolerance.GetBoxText(row, box, text, flags);
  }
}

}  // namespace

// Asks each annotation of the view everything its type offers, but returns only the measured
// values of the dimensions, in the order of the view.
Json::Array AskViewAnnotations(const CKvDrwView& view) {
  Json::Array dimensions;
  std::int32_t count = 0;
  view.GetAnnotationCount(count);
  for (std::int32_t i = 0; i < count; ++i) {
    CKvDrwAnnotationEntity::Annotation annotation;
    // An annotation that fails is passed over, so the array can be shorter than the view's number
    // of dimensions.
    if (view.GetAnnotation(i, annotation) != CKV_DONE) continue;
    const CKvDrwAnnotationEntity* any = annotation.get();
    AskDrawingEntity(*any);
    AskGetters(any, &CKvDrwAnnotationEntity::GetAnnotationType, &CKvDrwAnnotationEntity::GetName);
    // The casts form no else-chain: one annotation can match several types, such as a tolerance
    // that also owns leaders, and is then asked as each of them.
    AskGetters(dynamic_cast<const CKvDrwText*>(any), &CKvDrwText::GetTextData, &CKvDrwText::GetFrame,
               &CKvDrwText::GetBoundingBox);
    AskGetters(dynamic_cast<const CKvDrwDatum*>(any), &CKvDrwDatum::GetTextStyle, &CKvDrwDatum::GetPosition,
               &CKvDrwDatum::GetAngle);
    AskGetters(dynamic_cast<const CKvDrwSimpleDatum*>(any), &CKvDrwSimpleDatum::GetLabel);
    AskGetters(dynamic_cast<const CKvDrwDatumTarget*>(any), &CKvDrwDatumTarget::GetUpperText,
               &CKvDrwDatumTarget::GetLowerText);
    if (const auto* owner = dynamic_cast<const CKvDrwLeaderOwner*>(any)) AskDrawingLeaders(*owner);
    if (const auto* tolerance = dynamic_cast<const CKvDrwGeometricTolerance*>(any))
      AskDrawingTolerance(*tolerance);
    if (const auto* dimension = dynamic_cast<const CKvDrwDimension*>(any))
      dimensions.push_back(AskDrawingDimension(dimension));
  }
  return dimensions;
}

}  // namespace norvlumo::testing
