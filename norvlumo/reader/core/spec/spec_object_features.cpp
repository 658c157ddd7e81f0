// What an object is to the user: its body, whether it is active, its name in the tree, its parameters.
#include <string_view>

#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_details.h"
#include "norvlumo/reader/core/spec/spec_walk.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;

// A literal stores the activity plus one, and 0 when nobody has set it.
std::int32_t ActivityOfLiteral(const Object* literal) {
  const Value* value = Object::GetLiteralValue(literal);
  if (Value::CountOfKind(value, SpecValueKind::kInt) == 0) return 1;
  // Going through unsigned keeps the subtraction defined for every stored number. A stored 1 gives
  // 0, 2 gives 1, and 0 counts as active.
  const auto stored = static_cast<std::uint32_t>(Value::GetInt(value, 0));
  return stored == 0 ? 1 : static_cast<std::int32_t>(stored - 1);
}

// Without a number of its own it has none in its name.
std::string Numbered(std::string_view name, const Object& object) {
  const std::int32_t number = object.GetInstanceNumber();
  return std::string(name) + (number == 0 ? "" : '.' + std::to_string(number));
}

// The comparison is case-sensitive, and any type not listed here is taken for an integer.
SpecValueKind KindOfParameterType(std::string_view type) {
  if (type == "LENGTH" || type == "ANGLE" || type == "Real") return SpecValueKind::kDouble;
  return type == "String" ? SpecValueKind::kString : SpecValueKind::kInt;
}

// The choices of an integer may be stored as reals.
bool HoldsChoices(const Value* list, SpecValueKind kind) {
  return Value::CountOfKind(list, kind) > 0 ||
         (kind == SpecValueKind::kInt && Value::CountOfKind(list, SpecValueKind::kDouble) > 0);
}

template <typename T>
void CollectValues(const Value* present, const Value* choices, T (*read)(const Value*, std::int32_t),
                   Object::ParameterValues& parameter) {
  // The present value takes the first slot and the choices follow in list order, so a value that
  // is also among its choices appears twice.
  std::vector<T> values{read(present, 0)};
  for (std::int32_t i = 0; i < Value::GetValueCount(choices); ++i) values.push_back(read(choices, i));
  // A zero without choices is handed out, but not counted.
  const bool isCounted = values.size() > 1 || values.front() != T{};
  // With three choices the count is 4. A lone 5 counts as 1, while a lone 0 gives 0 although it
  // still sits in the values.
  parameter.count = isCounted ? static_cast<std::int32_t>(values.size()) : 0;
  parameter.values = std::move(values);
}

}  // namespace

bool CKvSpecObject::IsBody(const CKvSpecObject* object) {
  return IsOfType(object, spec_type::kMechanicalTool) || IsOfType(object, spec_type::kHybridBody);
}

bool CKvSpecObject::IsBooleanOperation(const CKvSpecObject* object) {
  using spec_type::kAdd, spec_type::kBooleanTrim;  // Remove, Intersect and Assemble stand between them
  const std::int32_t type = GetTypeIndex(object);
  // The range test works only while the operations keep neighbouring indices in the catalog of
  // kAdd.
  return GetCatalogIndex(object) == kAdd.catalog && type >= kAdd.index && type <= kBooleanTrim.index;
}

// An object without a literal name answers with its late type. A magnitude is named by its own
// property instead, which may be missing and then gives no name.
const char* CKvSpecObject::GetComponentTypeName(const CKvSpecObject* object) {
  if (GetLiteralName(object) == nullptr) return GetLateTypeName(object);
  if (GetTypeIndex(object) != spec_type::kMagnitude.index) return GetLiteralName(object);
  return CKvSpecProperty::GetText(FindProperty(object, "CkeType"));
}

// The search starts at the father, so a body is never its own owner. Open bodies count here
// although IsBody rejects them; 0 means no owner.
std::uint32_t CKvSpecObject::GetOwningBodyId(const CKvSpecObject* object) {
  const Object* owner = FindUpwards(
      GetFather(object), [](const Object* at) { return IsBody(at) || IsOfType(at, spec_type::kOpenBody); });
  return owner == nullptr ? 0 : GetId(owner);
}

std::int32_t CKvSpecObject::GetBodyId(const CKvSpecObject* object) {
  if (IsBody(object)) return GetSignedId(object);
  const std::uint32_t owner = GetOwningBodyId(object);
  return owner == 0 ? -1 : static_cast<std::int32_t>(owner);
}

// The sources are asked in a fixed order and the first that answers wins. The result need not be 0
// or 1, for stored integers are passed on as they are.
std::int32_t CKvSpecObject::IsActive(const CKvSpecObject* object) {
  if (FindAttribute(object, "UdfActivity") != nullptr) {
    return ActivityOfLiteral(GetReferencedObject(object, "UdfActivity", 0));
  }
  // The mere presence of this attribute makes the object inactive, whatever its value.
  if (FindAttribute(object, "_MechModInactiveResultOUT") != nullptr) return 0;
  if (const Object* literal = GetReferencedObject(object, "Activity", 0)) return ActivityOfLiteral(literal);
  for (const char* name : {"Activity", "NewActivity", "Activity2"}) {
    const Value* value = FindValue(object, name);
    // Exactly one integer is required, otherwise the next name is tried. Unlike a literal's, this
    // number is not shifted by one.
    if (Value::CountOfKind(value, SpecValueKind::kInt) == 1) return Value::GetInt(value, 0);
  }
  return 1;
}

// An alias comes first and gets no number, then the main tool, then the numbered name. Body number
// 2 reads "Body.2". An object without a name gets none, even if it has an alias.
std::optional<std::string> CKvSpecObject::GetDisplayName(const CKvSpecObject* object) {
  const char* name = GetName(object);
  if (name == nullptr) return std::nullopt;
  if (auto alias = FindString(object, "MMAlias")) return alias;
  // Not by id, for each container numbers its own objects.
  if (object == CKvSpecBlock::GetMainTool(CKvSpecBlock::GetPartBlock(GetBlock(object)))) return "PartBody";
  const bool isBody = EqualTexts(name, "MechanicalTool") || EqualTexts(name, "HybridBody");
  return Numbered(isBody ? "Body" : name, *object);
}

// Ignores aliases and keeps the stored type word, so number 2 reads "MechanicalTool.2" here.
std::optional<std::string> CKvSpecObject::GetNumberedName(const CKvSpecObject* object) {
  const char* name = GetName(object);
  if (name == nullptr) return std::nullopt;
  return Numbered(name, *object);
}

// Must run before GetParameterValues, which reads the list built here. A count of -1 means there
// is no list, 0 that it holds no literals.
bool CKvSpecObject::BuildParameterMap(CKvSpecObject* object, std::int32_t& count) {
  count = -1;
  if (FindAttribute(object, "_FtrList") == nullptr) return false;
  std::vector<Object*>& parameters = object->EnsureDetails().parameters;
  parameters.clear();
  for (Object* listed : GetReferencedObjects(object, "_FtrList")) {
    // Keys count the kept literals only: in a list of feature, literal, literal the last one has
    // key 1.
    if (GetCatalogIndex(listed) == norvlumo::catalogs::kLiterals) parameters.push_back(listed);
  }
  count = static_cast<std::int32_t>(parameters.size());
  return true;
}

bool CKvSpecObject::GetParameterValues(const CKvSpecObject* object, std::int32_t key,
                                       ParameterValues& parameter) {
  // Clears what an earlier call left, since several exits below fill only part of the parameter.
  parameter = {};
  Object* const* entry = DetailAt(object, &Details::parameters, key);
  if (entry == nullptr) return false;
  const Object* literal = *entry;
  if (Value::CountOfKind(FindValue(literal, "name"), SpecValueKind::kString) > 0) {
    parameter.name = FindString(literal, "name");
  } else if (const char* name = GetName(literal)) {
    parameter.name = name;
  }

  const Value* present = GetLiteralValue(literal);
  const char* type = GetLateTypeName(literal);
  // The name is already set when this fails.
  if (Value::GetValueCount(present) == 0 || type == nullptr) return false;
  // A value that doesn't fit its declared type, such as an integer under "LENGTH", still succeeds,
  // but with the name alone.
  if (Value::GetValueKind(present) != KindOfParameterType(type)) return true;
  parameter.kind = Value::GetValueKind(present);

  const CKvSpecAttribute* list = FindAttribute(literal, "ListOfValues");
  const Value* choices = CKvSpecAttribute::GetValue(list);
  // A missing list is fine, but one without usable choices ends here with name and kind and no
  // values.
  if (list != nullptr && !HoldsChoices(choices, parameter.kind)) return true;
  if (parameter.kind == SpecValueKind::kInt) {
    CollectValues(present, choices, &Value::GetInt, parameter);
  } else if (parameter.kind == SpecValueKind::kDouble) {
    CollectValues(present, choices, &Value::GetDouble, parameter);
  } else if (Value::GetText(present, 0) != nullptr) {
    CollectValues(present, choices, &Value::GetText, parameter);
  }
  return true;
}
