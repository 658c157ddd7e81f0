// Every query of a spec block, of its objects and of what these hold. Lists are asked one element too far on
// either side.
#include <tuple>
#include <type_traits>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

using Attribute = CKvSpecAttribute;
using Block = CKvSpecBlock;
using Data = CKvSpecDataBlock;
using Entry = CKvSpecFtrList;
using Object = CKvSpecObject;
using Property = CKvSpecProperty;

// What an answer points to is read.
void Look(const auto&) {}
// These overloads are chosen by the exact pointer type. A pointer to a const Object, for instance,
// does not convert to the one below and goes to the catch-all above, which reads nothing.
void Look(const char* text) { Touch(text); }
// Asks for the last byte, index 4 of 5, as that is the one a wrong size would put out of reach. An
// empty buffer is asked for the index one below zero.
void Look(const CKvByteBuffer* bytes) { CKvByteBuffer::GetByte(bytes, CKvByteBuffer::GetSize(bytes) - 1); }
void Look(const CKvRawData* link) { CKvRawData::GetReferencedId(link); }
void Look(Object* object) { Touch(Object::GetName(object)); }

// Makes the starting value of one argument. Numbers take the variant itself, so a bool is false,
// true and true over the variants 0, 1 and 2. Anything else is value-initialized, which makes a
// pointer null.
template <typename Value>
Value Filler(int variant) {
  if constexpr (std::is_arithmetic_v<Value>) {
    return static_cast<Value>(variant);
  } else {
    return {};
  }
}

// Calls a query with variables for what it hands out. Flags and modes that it takes run through their values.
template <typename Subject, typename Result, typename First, typename... Rest>
void AskOne(Subject* subject, Result (*query)(First, Rest...)) {
  // Reference parameters are taken as outputs, for which one call will do. As soon as one
  // parameter is passed by value there are three calls. A query that takes only the subject has an
  // empty pack, for which the fold is true, and is called once.
  constexpr int kVariants = (std::is_reference_v<Rest> && ...) ? 1 : 3;
  for (int variant = 0; variant < kVariants; ++variant) {
    // Built anew for each variant, so that no call sees what an earlier one handed out.
    std::tuple<std::remove_cvref_t<Rest>...> arguments{Filler<std::remove_cvref_t<Rest>>(variant)...};
    // The arguments are passed on as lvalues of the tuple, so the query can bind its output
    // references to them.
    const auto call = [&](auto&... rest) { return query(subject, rest...); };
    // A void result cannot be passed to Look, so it needs a branch of its own.
    if constexpr (std::is_void_v<Result>) {
      std::apply(call, arguments);
    } else {
      Look(std::apply(call, arguments));
    }
  }
}

// The queries run from left to right. Each must be a plain or static function that takes the
// subject as its first parameter and is not overloaded, or its type could not be deduced.
void Ask(auto* subject, auto... queries) { (AskOne(subject, queries), ...); }

void AskList(auto* subject, auto count, auto... elements) {
  // At each index all the given queries are asked before the next index. A count of 0 still asks
  // at -1 and 0.
  for (std::int32_t i = -1; i <= count(subject); ++i) (Look(elements(subject, i)), ...);
}

void AskValue(const CKvSpecVal* value) {
  using Value = CKvSpecVal;
  AskList(value, Value::GetValueCount, Value::GetInt, Value::GetDouble, Value::GetObject, Value::GetString);
}

// Also called with what GetAttribute gives for the indexes just outside the list, so the queries
// have to cope with a missing attribute.
void AskAttribute(const Object* object, const Attribute* attribute) {
  AskValue(Attribute::GetValue(attribute));
  Ask(attribute, Attribute::GetName, Attribute::GetRawBytes, Attribute::FindObjectOfType);
  AskList(attribute, Attribute::GetRawDataCount, Attribute::GetRawData);
  AskList(attribute, Attribute::GetRawIntegerCount, Attribute::GetRawInteger);

  const char* name = Attribute::GetName(attribute);
  std::int32_t integer = 0;
  double real = 0;
  // The same attribute is now looked up through its object by name, and asked for as each kind of
  // value whatever it really holds.
  Object::GetIntAttribute(object, name, integer);
  Object::GetDoubleAttribute(object, name, real);
  Object::FindString(object, name);
  Look(Object::GetReferencedObject(object, name, 0));
}

void AskProperty(const Property* property) {
  Ask(property, Property::GetName, Property::GetText, Property::GetBytes, Property::HasColor,
      Property::HasLayer, Property::ReadColor, Property::ReadLayer, Property::IsValidAsmColor,
      Property::GetFlagByte, Property::GetExtendedFlags, Property::GetShowPickCode, Property::GetTransparency,
      Property::GetLineThickness, Property::GetLineType, Property::GetLineRecordThickness,
      Property::GetLineRecordType, Property::DecodeLineAttributes);
}

void AskDataBlock(const Data* data) {
  Ask(data, Data::GetName, Data::GetTypeName, Data::GetSetBuffer);
  // Tags are asked by the same index as the integers and so share their count. Link texts and link
  // ids do the same with the object ids below.
  AskList(data, Data::GetIntCount, Data::GetInt, Data::GetTag);
  AskList(data, Data::GetDoubleCount, Data::GetDouble);
  AskList(data, Data::GetStringCount, Data::GetString);
  AskList(data, Data::GetBufferCount, Data::GetBuffer);
  AskList(data, Data::GetObjectIdCount, Data::GetObjectId, Data::GetLinkText, Data::GetLinkId);
}

void AskGraphics(const Object* object) {
  Ask(object, Object::GetAsmColor, Object::GetAsmColorInherited, Object::HasValidAsmColor,
      Object::GetAsmLineThickness, Object::GetAsmLineType, Object::GetAsmTransparency, Object::IsAsmShown,
      Object::IsAsmPickable);
  Ask(object, Object::GetShowPickCode, Object::IsShown, Object::GetShowState, Object::IsVisuOn);
  Ask(object, Object::GetLineColor, Object::GetLineColorRecord, Object::GetMeshColorRecord,
      Object::GetMeshVisuColor, Object::FindMeshColor, Object::GetColor, Object::GetPointLineMeshColor,
      Object::GetBodyMeshColor, Object::GetInheritedMeshColor, Object::FindToolMeshColor);
  Ask(object, Object::GetTransparency, Object::FindMeshTransparency, Object::FindToolMeshTransparency,
      Object::GetFeatureTransparency, Object::FindTransparencyUpToOpenBody,
      Object::GetMeshOrGlobalTransparency, Object::GetBodyTransparency, Object::GetInheritedTransparency);
  Ask(object, Object::GetLayer, Object::GetLayerChecked, Object::GetFirstGlobalLayer, Object::FindLayer,
      Object::GetBodyLayer, Object::GetInheritedLayer);
  Ask(object, Object::GetLineThickness, Object::GetLineType, Object::GetInheritedLineThickness,
      Object::GetInheritedLineType, Object::ResolveLineThickness, Object::ResolveLineType);
  KvRgb color;
  // Called directly because AskOne would fill the two names with null and the id with a small
  // number, and the search would have nothing real to look for.
  Object::FindInheritedColor(object, Object::GetId(object), "VPMesh", color, "VPLine");
}

void AskObject(Object* object) {
  Ask(object, Object::GetName, Object::GetLateType, Object::GetTypeName, Object::GetSecondName,
      Object::GetLiteralName, Object::GetLateTypeName, Object::GetComponentTypeName, Object::GetDisplayName,
      Object::GetNumberedName, Object::GetExtraText, Object::GetExtraData);
  Ask(object, Object::GetFather, Object::GetStartup, Object::GetPrototype, Object::GetReferenceRecord,
      Object::GetExternalLink, Object::IsBooleanOperation, Object::GetOwningBodyId, Object::GetBodyId,
      Object::IsActive);
  AskList(object, Object::GetLocationIntCount, Object::GetLocationInt);
  AskList(object, Object::GetListedIdCount, Object::GetListedId);
  AskValue(Object::GetLiteralValue(object));
  for (std::int32_t i = -1; i <= Object::GetAttributeCount(object); ++i)
    AskAttribute(object, Object::GetAttribute(object, i));
  for (std::int32_t i = -1; i <= Object::GetPropertyCount(object); ++i)
    AskProperty(Object::GetProperty(object, i));
  for (std::int32_t i = -1; i <= Object::GetDataBlockCount(object); ++i)
    AskDataBlock(Object::GetDataBlock(object, i));
  std::int32_t parameters = 0;
  // Fills in the number that bounds the keys below, so it has to come before the values are asked
  // for.
  Object::BuildParameterMap(object, parameters);
  for (std::int32_t key = -1; key <= parameters; ++key) {
    Object::ParameterValues values;
    Object::GetParameterValues(object, key, values);
  }
  AskGraphics(object);
}

// Counts the components that an object holds in its attributes but that name another object as
// their father. Null components are passed over: of three, with one null and one that has another
// father, it counts 1.
std::size_t CountStrayComponents(const Object* object) {
  std::size_t strays = 0;
  for (std::int32_t i = 0; i < Object::GetAttributeCount(object); ++i) {
    const Attribute* attribute = Object::GetAttribute(object, i);
    if (Attribute::GetTypeCodeByte(attribute) != Attribute::kComponent) continue;
    for (const Object* component : CKvSpecVal::GetObjects(Attribute::GetValue(attribute)))
      strays += component != nullptr && Object::GetFather(component) != object;
  }
  return strays;
}

void AskPlace(Block* block, const Object* object) {
  const std::int32_t id = Object::GetSignedId(object);
  // Asks for the last step of the path, at index 2 for a length of 3 and at -1 for an empty path.
  Block::GetToolPathId(block, id, Block::GetToolPathLength(block, id) - 1);
  Block::FindVisibleTool(block, id);
  Block::FindTechnoResult(block, id);
  Block::FindMappedId(block, id);
  Block::FindParentToolBody(block, object);
  const Entry* entry = Block::FindFtrList(block, id);
  // The entry is asked even if none was found for the id, as these queries take it as an argument.
  Ask(entry, Entry::GetFeature, Entry::GetResultOut, Entry::GetResultIn, Entry::GetBodyId,
      Entry::GetSecondOperand);
  // These are member calls and need a tool, so a feature without one is passed over.
  if (const CKvSpecMechanicalTool* tool = Block::FindMechanicalToolOfFeature(block, id)) {
    tool->FindFtrList(id);
    tool->FindFtrListOfInput(entry);
    tool->GetFtrListAt(tool->GetFtrListCount() - 1);
  }
}

}  // namespace

void AskEverything(Block& block) {
  block.BuildRedirectionMap();
  Ask(&block, Block::GetRootObject, Block::GetMainTool, Block::GetProductRoot, Block::GetCurrentFeature);
  AskList(&block, Block::GetBodyListCount, Block::GetBodyListId);
  AskList(&block, Block::GetMechanicalToolCount, Block::GetMechanicalTool);
  // What GetObject gives for -1 and for the count itself goes through all the questions too.
  for (std::int32_t i = -1; i <= Block::GetObjectCount(&block); ++i) {
    Object* object = Block::GetObject(&block, i);
    AskObject(object);
    AskPlace(&block, object);
  }
}

// Each block is first asked everything, including indexes out of range, and then gone through
// again within its range for the figures. These are summed over all the containers of the
// document.
void AskSpecObjects(WholeDocument& document, Report& report) {
  std::size_t all = 0, ofCatalogs = 0, untyped = 0, strays = 0;
  for (std::size_t container = 0; container < document.GetRecord().containers.size(); ++container) {
    Block* block = document.GetBlock(container);
    // A container may have no spec block; it then adds nothing to the figures.
    if (block == nullptr) continue;
    AskEverything(*block);
    for (std::int32_t i = 0; i < Block::GetObjectCount(block); ++i) {
      const Object* object = Block::GetObject(block, i);
      const std::int32_t catalog = Object::GetCatalogIndex(object);
      ++all;
      strays += CountStrayComponents(object);
      // Total and strays are counted before this filter, the other two after it. With ten objects,
      // three of them in excluded catalogs and one of the rest without a type, the report says 10,
      // 7 and 1.
      if (catalog >= SpecType::kUnknownCatalog || catalog == norvlumo::catalogs::kStyling) continue;
      ++ofCatalogs;
      // A negative type index marks an object whose type is not known, and adds one.
      untyped += Object::GetTypeIndex(object) < 0;
    }
  }
  // A document without spec objects gets none of these keys. Once there is one object, the figures
  // are written even where they are 0.
  if (all == 0) return;
  report.Set("specObjects", all);
  report.Set("objects", ofCatalogs);
  report.Set("untyped", untyped);
  if (strays > 0)
    report.Problem(std::to_string(strays) + " components have another father than their holder");
}

}  // namespace norvlumo::testing
