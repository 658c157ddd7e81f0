/*
 * Turns the parameters and added properties that a host gives into literals and attributes of
 * stream objects. HasSoundValues and IsSound test the host's data, and SetParameter and
 * SetProperty write it into an object; the setters do not repeat the tests, and a missing current
 * value becomes zero or an empty text. Both setters fill a Value and let MakeLiteral choose by its
 * type, on top of BeginLiteral, which LiteralRecord uses as well. The release decides details of
 * the bytes.
 */
#include "norvlumo/records/parameter_literal.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <vector>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/plain_text.h"

namespace norvlumo {
namespace {

// The highest type code that HasParameterType accepts; in kR10 the codes run from 0 to 137.
constexpr ByRelease<int> kLastType{{kR10, 137}, {kR11, 138}, {kR12, 162}, {kR13, 184}, {kR14, 187},
                                   {kR15, 208}, {kR16, 209}, {kR18, 210}, {kR19, 216}, {kR20, 228},
                                   {kR21, 239}, {kR22, 242}, {kR24, 244}, {kR25, 246}, {kR28, 406},
                                   {kR29, 417}, {kR30, 418}};

// Up to here a property's real has all its bytes, and an empty text stands for itself.
constexpr Release kLastOlderLiterals = kR16;

// The list of values that the parameter's type uses. Whatever a host counts, it can leave out the array.
template <typename T>
std::span<const T> List(const KvWParameter& parameter, const T* values) {
  // Five values announced with a null array give an empty list, and so does a negative count.
  const int count = values == nullptr ? 0 : parameter.values.valueCount;
  return {values, static_cast<std::size_t>(count < 0 ? 0 : count)};
}

std::size_t CountValues(const KvWParameter& parameter) {
  const KvWParamVal& values = parameter.values;
  // A boolean has no list to count. Types not named here are measures and plain reals, which share
  // the real list.
  switch (parameter.type) {
    case KvW_INTEGER:
      return List(parameter, values.integerValues).size();
    case KvW_BOOL:
      return 0;
    case KvW_STRING:
      return List(parameter, values.textValues).size();
    default:
      return List(parameter, values.realValues).size();
  }
}

// A host that gives one value need not point at it.
std::size_t CurrentPlace(const KvWParameter& parameter) {
  // Positions count from 1, and 0 is taken as the first. A negative one wraps to a place beyond
  // the end of a list, so Current gives T{} for it.
  return static_cast<std::size_t>(parameter.currentValue == 0 ? 1 : parameter.currentValue) - 1;
}

template <typename T>
T Current(const KvWParameter& parameter, const T* values) {
  const std::span<const T> list = List(parameter, values);
  const std::size_t place = CurrentPlace(parameter);
  return place < list.size() ? list[place] : T{};
}

// False for a host that has filled the list of another type, or gives the value for its position. One that
// has no values at all gets 0.
bool HasCurrentValue(const KvWParameter& parameter) {
  // An integer parameter whose three values stand in the real list has a count of 0, so place 0 is
  // outside it and the answer is false.
  const KvWParamVal& values = parameter.values;
  const bool hasValues = !List(parameter, values.integerValues).empty() ||
                         !List(parameter, values.realValues).empty() ||
                         !List(parameter, values.textValues).empty();
  return parameter.type == KvW_BOOL || !hasValues || CurrentPlace(parameter) < CountValues(parameter);
}

// The least integer stands for none.
std::int32_t IntegerOf(int value) { return value == std::numeric_limits<int>::min() ? 0 : value; }

// One value; the type tells which.
struct Value {
  int type;
  std::int32_t integer;
  double real;
  bool boolean;
  std::string_view text;
  int state = kGivenByUser;
  bool isProperty = false;  // added properties differ from parameters in details
};

// Needs a magnitude of 0 or more, since it becomes an index; HasParameterType turns negative types
// down.
std::string_view LiteralTypeName(int magnitude) {
  return magnitude >= kFirstGeneralMagnitude ? "Magnitude"
                                             : Magnitudes()[static_cast<std::size_t>(magnitude)].name;
}

std::unique_ptr<SpecLiteral> MakeLiteral(const Value& value, Release release) {
  auto literal = BeginLiteral(value.type, release, value.state);
  switch (value.type) {
    case KvW_INTEGER:
      literal->integer = value.integer;
      break;
    case KvW_BOOL:
      // Booleans are stored the other way round: true is 0, false is 1.
      literal->integer = value.boolean ? 0 : 1;
      break;
    case KvW_STRING:
      if (release <= kLastOlderLiterals && value.isProperty && value.text.empty()) {
        // Goes into the hex and not the text, which a writer might replace by a number. The place
        // is right because strings name no type before kR20, so nothing comes between the hex and
        // the text.
        literal->hex += SpellOut("");
      } else {
        literal->text = value.text;
      }
      break;
    default:
      literal->real = value.real;
      // Measures of parameters are the one case that is not marked to be written in full.
      literal->realInFull = value.isProperty || value.type == KvW_REAL;
  }
  return literal;
}

constexpr bool IsReal(int type) { return type != KvW_INTEGER && type != KvW_BOOL && type != KvW_STRING; }

// Integers can have a range as well; for booleans and strings the host's flag is ignored.
bool HasRange(const KvWParameter& parameter) {
  return parameter.hasRange && parameter.type != KvW_BOOL && parameter.type != KvW_STRING;
}

void AddListOfValues(SpecObjectRecord& object, const KvWParameter& parameter) {
  const KvWParamVal& values = parameter.values;
  SpecAttributeRecord& list =
      object.AddAttribute("ListOfValues", {1, kList | (parameter.type == KvW_STRING ? kString : kReal)});
  if (parameter.type == KvW_INTEGER) {
    const std::span<const int> integers = List(parameter, values.integerValues);
    // The attribute's form is a list of reals or of strings, so integers are converted.
    list.value = RealsValue(std::vector<double>(integers.begin(), integers.end()));
  } else if (parameter.type != KvW_STRING) {
    list.value = RealsValue(List(parameter, values.realValues));
  } else {
    for (const char* text : List(parameter, values.textValues)) list.texts.emplace_back(TextOrEmpty(text));
  }
}

}  // namespace

bool HasParameterType(int type, Release release) { return type >= 0 && type <= kLastType[release]; }

CatalogObject LiteralType(int magnitude) {
  const Magnitude measured = MagnitudeOfCode(magnitude);
  return {measured.enumerator, catalogs::kLiterals, measured.typeIndex};
}

// Each kind of value has a number. Plain ones name their magnitude from V5R20 on.
std::unique_ptr<SpecLiteral> BeginLiteral(int magnitude, Release release, int state, bool isChanged) {
  const AttributeForm type = magnitude == KvW_REAL      ? kReal
                             : magnitude == KvW_BOOL    ? kTruth
                             : magnitude == KvW_STRING  ? kString
                             : magnitude == KvW_INTEGER ? kInteger
                                                        : kMeasure;
  auto literal = std::make_unique<SpecLiteral>();
  // State, kind of value and the mark of a change, in this order; the writers put the type name
  // and the value after them.
  literal->hex = EncodeInteger(state) + EncodeInteger(type.Type()) + EncodeInteger(isChanged ? 1 : 0);
  // Before kR20 plain reals, integers and strings get FE in place of the name.
  if (release >= kR20 || magnitude == KvW_BOOL || type == kMeasure) {
    literal->typeName = LiteralTypeName(magnitude);
  } else {
    literal->hex += "FE";
  }
  return literal;
}

FeatureRecord LiteralRecord(const FeatureStream& target, int magnitude, FeatureKind kind, int state,
                            bool isChanged) {
  // The kind came by value, so overwriting these three fields leaves the caller's own unchanged.
  kind.kind = ObjectKind::kLiteral;
  kind.className = LiteralTypeName(magnitude);
  kind.type = LiteralType(magnitude);
  FeatureRecord record(target, kind);
  record.entry.object.literal = BeginLiteral(magnitude, target.release, state, isChanged);
  return record;
}

bool HasSoundValues(const KvWParameter& parameter) {
  return HasCurrentValue(parameter) &&
         (!IsReal(parameter.type) || AreFinite(List(parameter, parameter.values.realValues))) &&
         (!HasRange(parameter) || AreFinite(parameter.rangeLowerBound, parameter.rangeUpperBound));
}

bool IsSound(const KvWAddedProperty& property) {
  return HasText(property.name) && (!IsReal(property.valueType) || AreFinite(property.value.realValue));
}

void SetParameter(SpecObjectRecord& object, const KvWParameter& parameter, Release release) {
  const KvWParamVal& values = parameter.values;
  // The values are read here whatever the type, and MakeLiteral ignores those of other types. The
  // state grows by 40 and 80 for the two flags, so by 120 when both are set.
  object.literal = MakeLiteral(
      {.type = parameter.type,
       .integer = IntegerOf(Current(parameter, values.integerValues)),
       .real = Current(parameter, values.realValues),
       .boolean = values.booleanValue,
       .text = TextOrEmpty(Current(parameter, values.textValues)),
       .state = kGivenByUser + (parameter.firstState ? 40 : 0) + (parameter.secondState ? 80 : 0)},
      release);

  object.AddAttribute("name", {217, kWithoutC0 | kString}, "FE").valueName = HostText(parameter.name);
  if (HasRange(parameter)) {
    // Both bounds are followed by 1.0: bounds of 2 and 5 give 2, 1, 5, 1.
    object.AddAttribute(
        "Range", {8, kList | kReal},
        RealsValue(std::array{parameter.rangeLowerBound, 1.0, parameter.rangeUpperBound, 1.0}));
  }
  // One value is no list, and neither is a count without values.
  if (CountValues(parameter) > 1) AddListOfValues(object, parameter);
}

void SetProperty(SpecObjectRecord& object, const KvWAddedProperty& property, std::string_view text,
                 Release release) {
  const KvWAPVal& value = property.value;
  // Up to kR16 the least integer is written as 0, as for parameters; later releases keep it for
  // properties.
  const bool isOlder = release <= kLastOlderLiterals;
  object.kind = ObjectKind::kLiteral;
  object.literal = MakeLiteral({.type = property.valueType,
                                .integer = isOlder ? IntegerOf(value.integerValue) : value.integerValue,
                                .real = value.realValue,
                                .boolean = value.booleanValue,
                                .text = text,
                                .isProperty = true},
                               release);
}

}  // namespace norvlumo
