#include "norvlumo/part/feature_record.h"

#include <algorithm>
#include <bit>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/part/part_document.h"

namespace norvlumo {
namespace {

constexpr int kMainStream = 1;

// What the data part of a feature is.
constexpr std::uint32_t kLiteralData = 18;
constexpr std::uint32_t kTreeData = 82;

void Add(std::vector<SpecAttributeRecord>& records, std::initializer_list<FeatureAttribute> attributes) {
  records.reserve(std::bit_ceil(records.size() + attributes.size()));
  for (const FeatureAttribute& attribute : attributes) {
    SpecAttributeRecord& record = records.emplace_back();
    record.name = attribute.name;
    record.typeCode = attribute.typeCode;
    record.value = attribute.value;
    record.valueClass = attribute.valueClass;
  }
}

}  // namespace

FeatureRecord::FeatureRecord(CCatV5Part& part, const FeatureKind& kind, std::string_view objectName)
    : number(static_cast<int>(part.specStreams.main.NextObjectNumber())), part_(part) {
  SpecObjectRecord& object = entry.object;
  object.kind = static_cast<std::uint8_t>(kind.kind);
  object.name = kind.name;
  object.typeCode = kind.typeCode;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  if (kind.kind == ObjectKind::kLiteral) object.literal = std::make_unique<SpecLiteral>();
  if (part.releaseIndex >= 9) {
    object.className = kind.className;
    object.osmxKind = kind.classKind;
    object.osmxFlags = kind.classFlags;
  }
  if (!kind.type.name.empty()) {
    SetType(object, kind.type, part.specStreams.main.dictionary, part.releaseIndex);
  }
  part.AddSpecObject(objectName);
  AddStandardValues(entry, part.releaseIndex);
}

void FeatureRecord::Identify() {
  const std::uint32_t now = part_.GetTimeStamp();
  entry.object.firstStamp = EncodeInteger(static_cast<std::int32_t>(now));
  entry.object.secondStamp = entry.object.firstStamp;
  part_.MakeObjectGuid(entry.object, kMainStream, now, 0x8E020000, "F04075B50000052C");
}

void FeatureRecord::Identify(std::string_view firstStamp, std::string_view secondStamp,
                             std::string_view objectId) {
  entry.object.firstStamp = firstStamp;
  entry.object.secondStamp = secondStamp;
  entry.object.objectId = objectId;
}

void FeatureRecord::Attributes(std::initializer_list<FeatureAttribute> attributes) {
  Add(entry.object.attributes, attributes);
}

void FeatureRecord::DataAttributes(std::initializer_list<FeatureAttribute> attributes) {
  Add(entry.data.attributes, attributes);
}

void FeatureRecord::Alias(std::string_view typeCode, std::string_view displayName, std::string_view value) {
  entry.object.AddAttribute("MMAlias", typeCode, value).valueName = displayName;
}

void FeatureRecord::SetOwner(int owner, int typeCode, bool inTree) {
  BeginData(kTreeData, owner, typeCode);
  entry.data.firstHex += inTree ? RootReference(part_) : "FE";
}

void FeatureRecord::SetLiteralOwner(int owner, int typeCode) {
  BeginData(kLiteralData, owner, typeCode);
  if (part_.releaseIndex < 7) {
    entry.data.firstHex += "FEFE";
  } else if (part_.releaseIndex == 7) {
    entry.data.firstHex += "FE";
  }
}

void FeatureRecord::BeginData(std::uint32_t size, int owner, int typeCode) {
  if (part_.releaseIndex < 8) {
    part_.RegisterPartSpecTypeId(typeCode);
    entry.data.size = static_cast<std::uint32_t>(part_.GetPartSpecTypeId(typeCode));
    entry.data.firstHex = EncodeInteger(owner);
  } else {
    entry.data.size = size;
    entry.data.firstHex = TypeNumber() + EncodeInteger(owner);
  }
}

int FeatureRecord::Append() {
  if (static_cast<int>(part_.specStreams.main.NextObjectNumber()) != number) {
    throw std::logic_error("a feature was appended while another was built");
  }
  part_.specStreams.main.Append(std::move(entry));
  return number;
}

std::string TakeDisplayName(CCatV5Part& part, const char* name, std::string_view defaultName) {
  std::string displayName(defaultName);
  if (name != nullptr && *name != '\0') {
    displayName = name;
    if (const int known = part.FindAliasName(name); known >= 0) {
      const int next = std::max(part.GetNameCounter(known), 2);
      part.SetNameCounter(known, next + 1);
      displayName += "_" + std::to_string(next);
    }
  }
  part.AddAliasName(displayName);
  return displayName;
}

void NameMaterialContainer(SpecObjectRecord& object) {
  object.referenceKind = 0x82;
  object.referencedName = "MaterialDataCont";
  object.osmxKind |= 8;  // a name follows, from release index 9
}

std::string RootReference(const CCatV5Part& part) { return EncodeNameIndex(part.FindSpecObject("CATPart1")); }

}  // namespace norvlumo
