#include "norvlumo/records/spec_records.h"

#include <algorithm>

namespace {

SpecAttributeRecord& Append(std::vector<SpecAttributeRecord>& attributes, std::string_view name,
                            std::string_view code, std::string_view value) {
  SpecAttributeRecord& attribute = attributes.emplace_back();
  attribute.name = name;
  attribute.typeCode = code;
  attribute.value = value;
  return attribute;
}

}  // namespace

void SpecObjectRecord::SetFullIdentifier(std::string_view hexDigits) {
  objectId = "FE";
  idFlag = kFullIdentifier;
  identifier = hexDigits;
}

SpecAttributeRecord& SpecObjectRecord::AddAttribute(std::string_view attributeName, std::string_view code,
                                                    std::string_view value) {
  return Append(attributes, attributeName, code, value);
}

SpecAttributeRecord& SpecDataRecord::AddAttribute(std::string_view attributeName, std::string_view code,
                                                  std::string_view value) {
  return Append(attributes, attributeName, code, value);
}

SpecAttrValueRecord& SpecEntry::AddValue(std::string_view name, std::string_view value) {
  SpecAttrValueRecord& record = attributeValues.emplace_back();
  record.name = name;
  record.value = value;
  return record;
}

SpecAttrValueRecord* SpecEntry::FindValue(std::string_view name) {
  const auto found = std::find_if(attributeValues.begin(), attributeValues.end(),
                                  [&](const SpecAttrValueRecord& value) { return value.name == name; });
  return found == attributeValues.end() ? nullptr : &*found;
}
