/*
 * Answers questions about one part or product by reading named attributes of a single spec object.
 * Each query first resolves which object is meant and then looks the attribute up, so nothing is
 * cached between calls. The property list goes from that object to its literals and on to their
 * components, and Describe turns each component into a name, a type name and a value.
 */
#include "norvlumo/reader/core/spec/part_product_info.h"

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_block.h"

namespace {

using Object = CKvSpecObject;

CKvPartProductInfo::Property Describe(const Object* component) {
  CKvPartProductInfo::Property property;
  property.name = Object::GetName(component);
  const CKvSpecVal* value = Object::GetLiteralValue(component);
  // A component without a literal value keeps its name but has a null type name and an empty
  // variant.
  if (value == nullptr) return property;

  // The name given here decides the conversion below: "Boolean" makes the stored integer a truth
  // value, any other name leaves it as it is.
  const bool isInCapitals = EqualTexts(Object::GetLiteralName(component), "BOOLEAN") &&
                            Object::GetTypeIndex(component) != spec_type::kMagnitude.index;
  property.typeName = isInCapitals ? "Boolean" : Object::GetComponentTypeName(component);
  // The first kind present wins, in the order double, integer, string, and only its element 0 is
  // taken.
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) > 0) {
    property.value = CKvSpecVal::GetDouble(value, 0);
  } else if (CKvSpecVal::CountOfKind(value, SpecValueKind::kInt) > 0) {
    const std::int32_t stored = CKvSpecVal::GetInt(value, 0);
    property.value = EqualTexts(property.typeName, "Boolean") ? norvlumo::IsTrueLiteral(stored) : stored;
  } else if (CKvSpecVal::CountOfKind(value, SpecValueKind::kString) > 0) {
    property.value = CKvSpecVal::GetText(value, 0);
  }
  return property;
}

}  // namespace

const CKvSpecObject* CKvPartProductInfo::DescribedObject() const {
  // A given object goes before the block.
  return object_ != nullptr ? object_ : CKvSpecBlock::GetProductRoot(block_);
}

std::optional<std::string> CKvPartProductInfo::Text(const char* attribute) const {
  return Object::FindString(DescribedObject(), attribute);
}

std::optional<std::string> CKvPartProductInfo::GetPartNumber() const { return Text("_PartNumber"); }
std::optional<std::string> CKvPartProductInfo::GetRevision() const { return Text("_Revision"); }
std::optional<std::string> CKvPartProductInfo::GetDefinition() const { return Text("_Definition"); }
std::optional<std::string> CKvPartProductInfo::GetNomenclature() const { return Text("_Nomenclature"); }
std::optional<std::string> CKvPartProductInfo::GetDescriptionRef() const { return Text("_DescriptionRef"); }

std::optional<std::string> CKvPartProductInfo::GetSource() const {
  // Without an object there is no answer at all; the fallback text is for an object that lacks the
  // attribute.
  if (DescribedObject() == nullptr) return std::nullopt;
  return Text("_Source").value_or("UnKnown");
}

std::vector<CKvPartProductInfo::Property> CKvPartProductInfo::GetProperties() const {
  const Object* literals = Object::GetReferencedObject(DescribedObject(), "_BOMRefLiterals", 0);
  std::vector<Property> properties;
  for (const Object* component : Object::GetReferencedObjects(literals, "Components")) {
    properties.push_back(Describe(component));
  }
  return properties;
}
