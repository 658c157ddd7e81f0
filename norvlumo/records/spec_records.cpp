#include "norvlumo/records/spec_records.h"

#include <algorithm>
#include <utility>

SpecAttributeRecord& SpecObjectRecord::AddAttribute(std::string_view attributeName,
                                                    const norvlumo::AttributeHead& head,
                                                    std::string_view value) {
  SpecAttributeRecord& attribute = attributes.emplace_back();
  attribute.name = attributeName;
  attribute.head = head;
  attribute.value = value;
  return attribute;
}

SpecAttributeRecord* SpecObjectRecord::FindAttribute(std::string_view attributeName) {
  const auto found = std::ranges::find(attributes, attributeName, &SpecAttributeRecord::name);
  return found == attributes.end() ? nullptr : &*found;
}

SpecLinkRecord& SpecDataRecord::Link(std::string_view attribute, int object) {
  SpecLinkRecord& link = links.emplace_back();
  link.name = attribute;
  link.object = object;
  return link;
}

SpecLinkRecord& SpecDataRecord::Link(std::string_view attribute, std::vector<int> members) {
  SpecLinkRecord& link = links.emplace_back();
  link.name = attribute;
  link.members = std::move(members);
  link.isList = true;
  return link;
}

void SpecDataRecord::LinkAt(std::size_t place, std::string_view attribute, std::vector<int> members) {
  Link(attribute, std::move(members));
  const auto added = links.end() - 1;
  std::rotate(links.begin() + static_cast<std::ptrdiff_t>(place), added, links.end());
}

SpecLinkRecord& SpecDataRecord::AddHex(std::string_view attribute, std::string hex) {
  SpecLinkRecord& link = links.emplace_back();
  link.name = attribute;
  link.hex = std::move(hex);
  return link;
}

SpecLinkRecord* SpecDataRecord::FindLink(std::string_view attribute) {
  const auto found = std::ranges::find(links, attribute, &SpecLinkRecord::name);
  return found == links.end() ? nullptr : &*found;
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
