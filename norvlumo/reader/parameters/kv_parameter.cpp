/*
 * Reads types, values, names and marks out of the stored literal behind a parameter. The value
 * queries first ask BasicTypeOf which type the literal has, and ElementsOfType then copies the
 * elements into the matching alternative of KvParameterValues. Names take another path, from the
 * stored name, the magnitude or the type through CKvFeatureNameTable. The queries change nothing
 * in the parameter, so they can come in any order. Several of them call the helpers before they
 * test object_ for null, so the helpers have to bear a null literal.
 */
#include "norvlumo/reader/parameters/kv_parameter.h"

#include <algorithm>

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/parameters/feature_name_table.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;
namespace literal_type = norvlumo::literal_type;

// Type and value must agree. Every magnitude is kReal.
std::int32_t BasicTypeOf(const Object* literal) {
  const Value* value = Object::GetLiteralValue(literal);
  const std::int32_t type = Object::GetTypeIndex(literal);
  // Reals count whatever the type says, since a magnitude has a type of its own. Integers and
  // texts count only under their own types: a literal of type kString that holds just an integer
  // gives kNone.
  if (Value::CountOfKind(value, SpecValueKind::kDouble) > 0) return KvParameterType::kReal;
  if (Value::CountOfKind(value, SpecValueKind::kInt) > 0) {
    if (type == literal_type::kBoolean.index) return KvParameterType::kBoolean;
    if (type == literal_type::kInteger.index) return KvParameterType::kInteger;
  }
  const bool isString = Value::CountOfKind(value, SpecValueKind::kString) > 0;
  return isString && type == literal_type::kString.index ? KvParameterType::kString : KvParameterType::kNone;
}

bool HasValue(const Object* literal) { return Value::GetValueCount(Object::GetLiteralValue(literal)) > 0; }
bool IsMagnitude(const Object* literal) {
  return Object::GetTypeIndex(literal) == spec_type::kMagnitude.index;
}
// Documents call the type "INERTIA_PRODUCT" by the name of its magnitude.
const char* StoredTypeNameOf(const Object* literal) {
  // A stored name in the catalog goes before the name of the type. GetType looks up the result
  // among the magnitudes.
  const auto types = norvlumo::CatalogTypes(Object::GetCatalogIndex(literal));
  const auto type = std::ranges::find(types, Object::GetTypeIndex(literal), &norvlumo::CatalogType::index);
  return type != types.end() && type->storedName != nullptr ? type->storedName
                                                            : Object::GetLateTypeName(literal);
}
const char* MagnitudeNameOf(const Object* literal) {
  return CKvSpecProperty::GetText(Object::FindProperty(literal, "CkeType"));
}

CKv_ERROR ReadBoolean(const Object* literal, KvParameterValues& value) {
  const std::int32_t stored = Value::GetInt(Object::GetLiteralValue(literal), 0);
  // Each negative number becomes -1: a stored -5 gives {-1} along with CKV_NOTHING.
  value = std::vector<std::int32_t>{stored < 0 ? -1 : norvlumo::IsTrueLiteral(stored)};
  return stored < 0 ? CKV_NOTHING : CKV_DONE;
}

template <typename T>
std::vector<T> Elements(const Value* first, const Value* list, T (*read)(const Value*, std::int32_t)) {
  std::vector<T> elements;
  // Element 0 is read without a look at the count, so first must be null or hold a value. Callers
  // know that it does once BasicTypeOf has given a type.
  if (first != nullptr) elements.push_back(read(first, 0));
  for (std::int32_t i = 0; i < Value::GetValueCount(list); ++i) elements.push_back(read(list, i));
  return elements;
}

// The first element of one value and all of another, either of which may be null.
KvParameterValues ElementsOfType(std::int32_t type, const Value* first, const Value* list) {
  if (type == KvParameterType::kString) return Elements(first, list, &Value::GetText);
  if (type == KvParameterType::kInteger) return Elements(first, list, &Value::GetInt);
  // A list passes only when all its elements are reals. With two reals among three elements, 2
  // against 3, the result is empty and first is dropped as well. A null list has to count 0 on
  // both sides, because GetValue passes one and still expects its single real.
  const bool holdsReals = Value::GetValueCount(list) == Value::CountOfKind(list, SpecValueKind::kDouble);
  if (type == KvParameterType::kReal && holdsReals) return Elements(first, list, &Value::GetDouble);
  return {};
}

CKv_ERROR ReadStateFlag(const Object* literal, Object::StateFlag mark, bool& flag) {
  if (literal == nullptr) return CKV_NOTHING;
  // An object of kind kFeature gives false even with the mark set.
  flag = Object::GetKind(literal) != Object::kFeature && (literal->GetStateFlags() & mark) != 0;
  return flag ? CKV_DONE : CKV_NOTHING;
}

}  // namespace

bool CKvParameter::IsNamedByResource() const {
  return norvlumo::TextOrEmpty(Object::GetName(object_)).starts_with("nls://");
}

// Without the name that is asked for, that of its type has to do.
std::string CKvParameter::GetDisplayName(bool byMagnitude) const {
  const char* name = Object::GetName(object_);
  if (byMagnitude) name = IsMagnitude(object_) ? MagnitudeNameOf(object_) : nullptr;
  if (!norvlumo::HasText(name)) name = Object::GetLateTypeName(object_);
  return CKvFeatureNameTable(owner_.release)
      .GetDisplayName(Object::GetCatalogIndex(object_), norvlumo::TextOrEmpty(name));
}

CKv_ERROR CKvParameter::GetName(std::string& name) const {
  name.clear();
  if (object_ == nullptr) return CKV_NOTHING;
  name = GetDisplayName(IsNamedByResource());
  // Number 3 turns "Length" into "Length.3"; number 0 adds nothing.
  if (const std::int32_t number = object_->GetInstanceNumber()) name += '.' + std::to_string(number);
  return CKV_DONE;
}

CKv_ERROR CKvParameter::HasName(bool& hasName) const {
  hasName = Object::FindString(object_, "name").has_value();
  return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvParameter::GetType(std::int32_t& type) const {
  type = BasicTypeOf(object_);
  if (type != KvParameterType::kReal) return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
  const char* magnitude = IsMagnitude(object_) ? MagnitudeNameOf(object_) : StoredTypeNameOf(object_);
  if (magnitude == nullptr) {
    type = KvParameterType::kNone;
    return CKV_NOTHING;
  }
  // A name that is no magnitude has code 0, which would read as kInteger. The maximum makes it 1,
  // kReal, and leaves "LENGTH" at 4.
  type = std::max(CKvFeatureNameTable::GetMagnitudeCode(magnitude), KvParameterType::kReal);
  return CKV_DONE;
}

CKv_ERROR CKvParameter::GetValue(KvParameterValues& value) const {
  // Having no value is an answer, hence CKV_DONE; a value at odds with its type is none, hence
  // CKV_NOTHING below. The output stays in both cases.
  if (!HasValue(object_)) return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
  const std::int32_t type = BasicTypeOf(object_);
  if (type == KvParameterType::kNone) return CKV_NOTHING;
  if (type == KvParameterType::kBoolean) return ReadBoolean(object_, value);
  value = ElementsOfType(type, Object::GetLiteralValue(object_), nullptr);
  return type == KvParameterType::kString ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvParameter::GetListOfValues(std::int32_t& count, KvParameterValues& values) const {
  // The list is looked up only for a parameter that has a value itself. Without one the count is
  // 0, even if a list is stored.
  const Value* list = HasValue(object_) ? Object::FindValue(object_, "ListOfValues") : nullptr;
  count = Value::GetValueCount(list);
  values = {};
  if (count == 0) return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
  const std::int32_t type = BasicTypeOf(object_);
  values = ElementsOfType(type, nullptr, list);
  return type == KvParameterType::kNone ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvUserParameter::GetValueAndListOfValues(std::int32_t& count, KvParameterValues& values) const {
  const std::int32_t type = BasicTypeOf(object_);
  if (type == KvParameterType::kNone) return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
  if (type == KvParameterType::kBoolean) {
    // The list of a boolean is not read, and the count is 1 even when ReadBoolean gives
    // CKV_NOTHING.
    count = 1;
    return ReadBoolean(object_, values);
  }
  const Value* list = Object::FindValue(object_, "ListOfValues");
  values = ElementsOfType(type, Object::GetLiteralValue(object_), list);
  // The comparison adds 1 for the parameter's own value: 5.0 with a list of three reals gives four
  // values and a count of 4. If one of the three is no real, there are no values and the count is
  // 3.
  count = Value::GetValueCount(list) + !std::holds_alternative<std::monostate>(values);
  return CKV_DONE;
}

// Four reals. Behind each bound stands 0 where there is none, 1 where the value may reach it, else 2.
CKv_ERROR CKvParameter::GetRange(KvParameterRange& range) const {
  range = {};
  const Value* stored = Object::FindValue(object_, "Range");
  if (Value::CountOfKind(stored, SpecValueKind::kDouble) >= 2) {
    range.bounds = {Value::GetDouble(stored, 0), Value::GetDouble(stored, 2)};
    // Stored 1, 1, 10, 0 gives bounds 1 and 10 with flags true and false, so the 10 is no limit
    // and the flags must be read first. Both 1 and 2 become true, so the result does not tell
    // whether the value may reach the bound.
    range.flags = {Value::GetDouble(stored, 1) > 0, Value::GetDouble(stored, 3) > 0};
    range.hasRange = range.flags[0] || range.flags[1];
  }
  return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvParameter::GetUserInfo(KvParameterInfo& info) const {
  info = {};
  if (object_ == nullptr) return CKV_NOTHING;
  info.comment = Object::FindString(object_, "Comment").value_or("");
  const Value* links = Object::FindValue(object_, "UserInfoURL");
  const std::int32_t count = Value::GetValueCount(links);
  for (std::int32_t i = 0; i < count; ++i) {
    const char* path = CKvDocProp::FindLinkPath(owner_.links, Value::GetInt(links, i));
    // The comment and the paths found so far stay in info, so after CKV_NOTHING it may be filled
    // in part.
    if (path == nullptr) return CKV_NOTHING;
    info.linkPaths.emplace_back(path);
  }
  const Value* names = Object::FindValue(object_, "UserInfoNameOfURL");
  if (Value::CountOfKind(names, SpecValueKind::kString) == 0) return CKV_DONE;
  // Runs over the links, not the names, so that name i belongs to path i and further names are
  // left out.
  for (std::int32_t i = 0; i < count; ++i) {
    const char* name = Value::GetText(names, i);
    if (name == nullptr) return CKV_NOTHING;
    info.linkNames.emplace_back(name);
  }
  return CKV_DONE;
}

CKv_ERROR CKvParameter::HasFlag4(bool& flag) const {
  // Without an object the caller's flag keeps its old value, so set it beforehand or read it only
  // after CKV_DONE.
  return ReadStateFlag(object_, Object::kStateFlag4, flag);
}

CKv_ERROR CKvParameter::HasFlag8(bool& flag) const {
  return ReadStateFlag(object_, Object::kStateFlag8, flag);
}
