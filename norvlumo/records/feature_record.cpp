#include "norvlumo/records/feature_record.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace norvlumo {

void AddAttributes(std::vector<SpecAttributeRecord>& records,
                   std::initializer_list<FeatureAttribute> attributes) {
  // Most records get all their attributes at once, and are held until the document is closed.
  if (records.empty()) records.reserve(attributes.size());
  for (const FeatureAttribute& attribute : attributes) {
    SpecAttributeRecord& record = records.emplace_back();
    record.name = attribute.name;
    record.head = attribute.head;
    record.value = attribute.value;
    record.valueClass = attribute.valueClass;
  }
}

FeatureRecord::FeatureRecord(const FeatureStream& target, const FeatureKind& kind,
                             std::string_view objectName)
    : number(static_cast<int>(target.stream.NextObjectNumber())), target_(target) {
  SpecObjectRecord& object = entry.object;
  object.kind = kind.kind;
  object.name = kind.name;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  if (kind.kind == ObjectKind::kLiteral) object.literal = std::make_unique<SpecLiteral>();
  if (target.release >= kR19) {
    object.className = kind.className;
    object.osmxKind = kind.classKind;
    object.osmxFlags = kind.classFlags;
  }
  if (!kind.type.name.empty()) {
    SetType(object, kind.type, target.stream.dictionary, target.release);
  }
  target.stream.dictionary.objects.Add(objectName);
  AddStandardValues(entry, target.release);
}

void FeatureRecord::Attributes(std::initializer_list<FeatureAttribute> attributes) {
  AddAttributes(entry.object.attributes, attributes);
}

void FeatureRecord::Alias(const AttributeHead& head, std::string_view displayName) {
  entry.object.AddAttribute("MMAlias", head, "FE").valueName = displayName;
}

void FeatureRecord::SetOwner(int owner, int typeCode, bool inTree) {
  BeginData(kTreeData, owner, typeCode);
  entry.data.firstHex += inTree ? RootReference(target_) : "FE";
}

void FeatureRecord::SetLiteralOwner(int owner, int typeCode) {
  BeginData(kOwnedData, owner, typeCode);
  if (target_.release < kR18) entry.data.firstHex += "FE";
}

void FeatureRecord::BeginData(std::uint32_t size, int owner, int typeCode) {
  if (target_.release < kR18) {
    entry.data.size = static_cast<std::uint32_t>(target_.typeIds.Register(typeCode));
    entry.data.firstHex = EncodeInteger(owner);
  } else {
    entry.data.size = size;
    entry.data.firstHex = TypeNumber() + EncodeInteger(owner);
  }
}

int FeatureRecord::Append() {
  if (static_cast<int>(target_.stream.NextObjectNumber()) != number) {
    throw std::logic_error("a feature was appended while another was built");
  }
  target_.stream.Append(std::move(entry));
  return number;
}

std::string RootReference(const FeatureStream& target) {
  return EncodeNameIndex(target.stream.dictionary.objects.Find(target.rootName));
}

}  // namespace norvlumo
