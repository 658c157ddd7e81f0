// What a column of a design table drives. The attribute "paramout" lists an object for each column: a
// parameter, or a feature with the name of one of its attributes. An object of another container leaves a gap
// in the list, and a raw link beside it.
#include <algorithm>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/designtable/display_names.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace {

using Object = CKvSpecObject;
using ValueType = CKvDTValueType;
namespace literal_type = norvlumo::literal_type;

// Pairs a stored type code with the type that is reported. The two tables below use separate sets
// of codes, so a code must be looked up in the table of its own kind.
struct TypeRow {
  std::int32_t code;
  ValueType type;
};
constexpr TypeRow kTypesOfLiterals[] = {
    {literal_type::kReal.index, ValueType::kReal},     {literal_type::kInteger.index, ValueType::kInteger},
    {literal_type::kString.index, ValueType::kText},   {literal_type::kBoolean.index, ValueType::kBoolean},
    {literal_type::kLength.index, ValueType::kLength}, {literal_type::kAngle.index, ValueType::kAngle}};
constexpr TypeRow kTypesOfAttributes[] = {{CKvSpecAttribute::kReal, ValueType::kReal},
                                          {CKvSpecAttribute::kBoolean, ValueType::kBoolean},
                                          {CKvSpecAttribute::kString, ValueType::kText},
                                          {CKvSpecAttribute::kInteger, ValueType::kInteger}};

// A code without a row leaves the type as it was, so what the caller set before serves as the
// default.
void SetValueType(std::span<const TypeRow> rows, std::int32_t code, ValueType& type) {
  if (const auto row = std::ranges::find(rows, code, &TypeRow::code); row != rows.end()) type = row->type;
}

// Gives the name under which an attribute is looked up for translation. For the names treated here
// it also settles the type, so that GetAssociation does not take it from the stored attribute:
// "mode_integer" counts as text despite its name. For other names the type stays untouched.
std::string_view MapAttributeName(std::string_view name, ValueType& type) {
  if (name == "activity_boolean" || name == "Activity") return type = ValueType::kBoolean, "Activity";
  if (name == "mode_integer") return type = ValueType::kText, "mode";
  return name;
}

// The value  13 bytes  the name; of a dimension then a text, 7 bytes and the magnitude. Texts follow their
// length of 32 bits, which counts the zero at their end.
CKv_ERROR ReadProxyParameter(const Object* proxy, std::string& path, ValueType& type) {
  if (Object::GetExtraData(proxy) == nullptr) return CKV_NOTHING;
  norvlumo::CheckedCursor record(CKvByteBuffer::GetBytes(Object::GetExtraData(proxy)));
  // Takes the full stored length, so the cursor moves past the closing zero, but returns the text
  // up to the first zero. A text without a zero is returned whole.
  const auto takeText = [&] {
    const auto text = record.TakeText(record.Read<std::uint32_t>());
    return text.substr(0, text.find('\0'));
  };
  const auto is = [&](const char* name) { return EqualTexts(Object::GetName(proxy), name); };
  const bool isDimension = is("CATProxyDimensionParm");
  try {
    if (is("CATProxyStringParm")) {
      type = ValueType::kText;
      // The text's value is not needed, but its length varies, so it must be read to find the name
      // behind it.
      takeText();
    } else if (is("CATProxyIntegerParm")) {
      type = ValueType::kInteger;
      record.Skip(sizeof(std::int32_t));
    } else {
      // Every name not matched above and not that of a dimension is read as a Boolean with a value
      // of one byte. A dimension counts as an angle until its magnitude says otherwise.
      type = isDimension ? ValueType::kAngle : ValueType::kBoolean;
      record.Skip(isDimension ? sizeof(double) : 1);
    }
    // After the 13 bytes the length of the name stands at byte 21 for a dimension (8 + 13), at 17
    // for an integer and at 14 for a Boolean.
    record.Skip(13);
    path = takeText();
    if (isDimension) {
      // This text is dropped, but has to be taken to reach the magnitude.
      takeText();
      record.Skip(7);
      if (takeText() == "LENGTH") type = ValueType::kLength;
    }
    return CKV_DONE;
  } catch (const CKvException&) {
    // A record that ends too early may already have set the type and even the path, so both are
    // reset before the failure is reported.
    path.clear();
    type = ValueType::kUnknown;
    return CKV_NOTHING;
  }
}

// The steps from the root down to an object, each followed by a backslash.
class DrivenPath {
public:
  // For a product the block stays null, so the tools on a body's path are looked up in the block
  // of a part alone.
  DrivenPath(const ParameterOwner& owner, CKvDTLanguage language)
      : partBlock_(owner.isProduct ? nullptr : owner.block), language_(language) {}

  // Climbs from the object to the nearest body or set, or to where no type name is found, and then
  // writes the collected steps in reverse, outermost first. With P below F in body B the list
  // holds P, F and the text becomes "B\F\P\". The body goes first and is not in the list, because
  // AppendBody writes what stands above it as well.
  void AppendPathSegments(const Object* object) {
    std::vector<const Object*> below;
    SpecWalk at(object);
    for (; Object::GetLateTypeName(at) != nullptr && !IsBodyOrSet(at); at.Up()) below.push_back(at);
    if (IsBodyOrSet(at)) AppendBody(at);
    std::for_each(below.rbegin(), below.rend(), [&](const Object* step) { AppendFeature(step); });
  }

  // Ends in a backslash unless it is empty; GetAssociation removes that or puts an attribute name
  // behind it.
  std::string text;
  // Set by AppendFeature when a parameter set lies on the way, as the set itself leaves no step in
  // the text.
  bool isInParameterSet = false;

private:
  static bool IsBodyOrSet(const Object* object) {
    return Object::IsBody(object) || Object::IsOfType(object, spec_type::kOpenBody);
  }

  void Append(std::string_view step) { (text += step) += '\\'; }
  // Names may be null, and a null one adds no step, not even a backslash.
  void Append(const char* step) {
    if (step != nullptr) Append(std::string_view(step));
  }
  void AppendNumbered(std::string step, const Object* object) {
    // A number of 0 means no suffix: "Pad" with 2 becomes "Pad.2", with 0 it stays "Pad".
    if (const std::int32_t number = object->GetInstanceNumber()) step += '.' + std::to_string(number);
    Append(step);
  }
  void AppendAliasOr(const Object* object, const char* name) {
    const char* alias = CKvSpecVal::GetText(Object::FindValue(object, "MMAlias"), 0);
    Append(alias != nullptr ? alias : name);
  }

  // The set in which the document keeps all its relations. It alone has no number.
  static bool IsOwnRelations(const Object* object) {
    return Object::IsOfType(object, literal_type::kRelationSet) &&
           !Object::IsOfType(Object::GetFather(object), literal_type::kRelationSet);
  }

  // A body stands under those that use it up, not under its father.
  void AppendBody(const Object* body) {
    const CKvSpecBlock* block = Object::GetBlock(body);
    const std::int32_t id = Object::GetSignedId(body);
    // A negative length means that there is no tool path, and the father's name is written
    // instead. A length of 0 writes neither the father nor a tool.
    const std::int32_t length = CKvSpecBlock::GetToolPathLength(block, id);
    if (length < 0) Append(Object::GetName(Object::GetFather(body)));
    for (std::int32_t i = 0; i < length; ++i) {
      const auto toolId = static_cast<std::uint32_t>(CKvSpecBlock::GetToolPathId(block, id, i));
      const Object* tool = CKvSpecBlock::FindObject(partBlock_, toolId);
      const Object* father = Object::GetFather(tool);
      // The father is written before a tool only if it has no father itself, so it is a root; a
      // deeper father is left out.
      if (Object::GetFather(father) == nullptr) Append(Object::GetName(father));
      AppendAliasOr(tool, Object::GetName(tool));
    }
    // The optional is kept in a variable because the pointer taken from it must stay valid during
    // the next call. Without a display name or an alias the body adds no step.
    const auto shown = norvlumo::GetDefaultBodyDisplayName(body, language_);
    AppendAliasOr(body, shown ? shown->c_str() : nullptr);
  }

  void AppendFeature(const Object* object) {
    constexpr SpecType kLimit{norvlumo::catalogs::kPartDesign, "Limit"};
    constexpr SpecType kConstraintPrt{norvlumo::catalogs::kMechanicalModeler, "ConstraintPRT"};
    constexpr SpecType kConstraintDys{norvlumo::catalogs::kMechanicalModeler, "ConstraintDYS"};
    // The first branch that fits names the step, so their order matters: an alias wins over the
    // name of a constraint, and a literal's own "name" over the name of its object. If none fits,
    // the object adds no step.
    const bool isLiteral = Object::GetKind(object) == Object::kLiteral;
    if (Object::IsOfType(object, literal_type::kParameterSet)) {
      isInParameterSet = true;
    } else if (const auto alias = Object::FindString(object, "MMAlias")) {
      // An alias is written as it is stored, except that of a limit, which is translated for
      // languages other than English.
      const bool isTranslated = Object::IsOfType(object, kLimit) && language_ != CKvDTLanguage::kEnglish;
      Append(isTranslated ? norvlumo::TranslateDesignTableName(*alias, language_) : *alias);
    } else if (Object::IsOfType(object, kConstraintPrt) || Object::IsOfType(object, kConstraintDys)) {
      if (const auto name = GetConstraintTypeName(object)) AppendNumbered(*name, object);
    } else if (const auto given = isLiteral ? Object::FindString(object, "name") : std::nullopt) {
      Append(*given);
    } else if (const auto ofRelation = Object::FindString(object, "CkeAliasName")) {
      Append(*ofRelation);
    } else if (const char* name = Object::GetName(object)) {
      const std::string shown = norvlumo::TranslateDesignTableName(name, language_);
      if (IsOwnRelations(object)) return Append(shown);
      AppendNumbered(shown, object);
    }
  }

  // Its attribute "ftype" links to the type in the catalog, in the form that the constraint's stream has.
  std::optional<std::string> GetConstraintTypeName(const Object* constraint) const {
    constexpr std::int32_t kFirstConstraintType = 32;
    const CKvRawData* link = CKvSpecAttribute::GetRawData(Object::FindAttribute(constraint, "ftype"), 0);
    const CKvSpecBlock& block = *Object::GetBlock(constraint);
    // Before R23 the id in the link is itself the type. From R23 on the type is the index that
    // ClassifyStartup finds from the bytes of the link.
    const std::int32_t type = block.GetRelease() < norvlumo::kR23
                                  ? CKvRawData::GetReferencedId(link)
                                  : ClassifyStartup(CKvByteBuffer::GetBytes(CKvRawData::GetBuffer(link)), 0,
                                                    block.GetRelease(), block.GetDocument())
                                        .index;
    // Types of constraints start at 32, so 32 is kind 0 and 34 is kind 2. A type below that, or
    // past the known kinds, gets the general name.
    if (type < kFirstConstraintType || type - kFirstConstraintType >= norvlumo::kConstraintKinds) {
      return "ConstraintDYS";
    }
    return norvlumo::GetConstraintDisplayName(language_, type - kFirstConstraintType);
  }

  const CKvSpecBlock* partBlock_;
  CKvDTLanguage language_;
};

// Gives null when the list has no texts or ends before the index. The index must not be negative,
// which GetAssociation checks before it calls.
const char* ItemTextOf(const CKvSpecAttribute& list, std::int32_t index) {
  const CKvSpecAttribute::Details* details = list.GetDetails();
  if (details == nullptr || index >= std::ssize(details->itemTexts)) return nullptr;
  return details->itemTexts[static_cast<std::size_t>(index)];
}

}  // namespace

CKv_ERROR CKvDesignTable::GetAssociation(std::int32_t index, CKvDTLanguage language, std::string& path,
                                         CKvDTValueType& valueType, CKvDTOwnerKind& ownerKind) const {
  // The results are reset first, so that nothing of an earlier call remains when a column has no
  // association.
  path.clear();
  valueType = ValueType::kUnknown;
  ownerKind = CKvDTOwnerKind::kNone;
  const CKvSpecAttribute* list = Object::FindAttribute(object_, "paramout");
  const CKvSpecVal* objects = CKvSpecAttribute::GetValue(list);
  // This must stand before the list is dereferenced and before the index is used to look up its
  // text.
  if (CKvSpecVal::GetValueKind(objects) != SpecValueKind::kObject || index < 0) return CKV_NOTHING;

  const char* attribute = ItemTextOf(*list, index);
  const Object* driven = CKvSpecVal::GetObject(objects, index);
  if (driven == nullptr) {
    const CKvRawData* link = CKvSpecAttribute::GetRawData(list, index);
    const auto id = static_cast<std::uint32_t>(CKvRawData::GetReferencedId(link));
    // In a product each raw link leads to a proxy. In a part, one with an attribute name leads to
    // an object of the product instead, and one without leads to a proxy.
    const bool isProxy = owner_.isProduct || attribute == nullptr;
    driven = CKvSpecBlock::FindObject(isProxy ? owner_.proxyBlock : owner_.productBlock, id);
    if (link == nullptr || driven == nullptr) return CKV_NOTHING;
    ownerKind = isProxy ? CKvDTOwnerKind::kProxy : CKvDTOwnerKind::kProduct;
    // A proxy carries its path and type in its own record, so no tree is walked for it.
    if (isProxy) return ReadProxyParameter(driven, path, valueType);
    // A default for objects of the product. As it is not kUnknown, the stored attribute is not
    // asked for its type below; a literal or MapAttributeName can still replace it.
    valueType = ValueType::kText;
  }

  DrivenPath steps(owner_, language);
  steps.AppendPathSegments(driven);
  path = std::move(steps.text);
  // No kind yet means that the object came from the list itself. A parameter set on its way then
  // counts before the product or part.
  if (ownerKind == CKvDTOwnerKind::kNone) {
    ownerKind = steps.isInParameterSet ? CKvDTOwnerKind::kParameterSet
                : owner_.isProduct     ? CKvDTOwnerKind::kProduct
                                       : CKvDTOwnerKind::kPart;
  }

  const bool isFeature = Object::GetKind(driven) == Object::kFeature;
  if (!isFeature) SetValueType(kTypesOfLiterals, Object::GetTypeIndex(driven), valueType);
  // Here the path ends with the object, so the last backslash goes: "B\F\" becomes "B\F". For a
  // feature with an attribute it stays and parts the two, as in "B\F\Activity".
  if (!isFeature || attribute == nullptr) {
    if (!path.empty()) path.pop_back();
    return CKV_DONE;
  }
  path += norvlumo::TranslateDesignTableName(MapAttributeName(attribute, valueType), language);
  if (valueType == ValueType::kUnknown) {
    // The lookup uses the attribute's stored name, not the mapped or translated one that went into
    // the path.
    SetValueType(kTypesOfAttributes,
                 CKvSpecAttribute::GetTypeCodeByte(Object::FindAttribute(driven, attribute)), valueType);
  }
  return CKV_DONE;
}
