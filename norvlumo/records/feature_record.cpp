/*
 * Builds one entry of a spec stream in steps and appends it at the end. The constructor fills in
 * what the kind fixes and looks up the next object number, one of the Set methods then writes the
 * data part, and Append moves the entry into the stream. The number is only read at first, not
 * reserved, so a record must be appended before the next one is begun. Much of the layout depends
 * on the release.
 */
#include "norvlumo/records/feature_record.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/records/feature_type.h"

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

// The type is set here because the data part written later takes its size and type number from
// typeIndex. Only literals get a SpecLiteral; for other kinds the pointer is not set here.
FeatureRecord::FeatureRecord(const FeatureStream& target, const FeatureKind& kind)
    : number(static_cast<int>(target.stream.NextObjectNumber())), target_(target) {
  SpecObjectRecord& object = entry.object;
  object.kind = kind.kind;
  object.name = kind.name;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  if (kind.kind == ObjectKind::kLiteral) object.literal = std::make_unique<SpecLiteral>();
  if (target.release >= kR19) {
    object.className = kind.className;
    object.classKind = kind.classKind;
    object.classFlags = kind.classFlags;
  }
  if (!kind.type.name.empty()) SetType(object, kind.type, target);
  AddStandardValues(entry, target.release);
}

void FeatureRecord::Attributes(std::initializer_list<FeatureAttribute> attributes) {
  AddAttributes(entry.object.attributes, attributes);
}

void FeatureRecord::Alias(const AttributeHead& head, std::string_view displayName) {
  entry.object.AddAttribute("MMAlias", head, "FE").valueName = displayName;
}

// Outside the tree, FE stands in place of the root's number, and no instance number is given. Each
// call for a numbered object in the tree uses up another number under its name, so call it once.
void FeatureRecord::SetOwner(int owner, bool inTree) {
  BeginData(kWithOwner | kWithRoot, owner);
  entry.data.firstHex += inTree ? EncodeInteger(kRootNumber) : "FE";
  if (inTree && (entry.object.objectClass & kNumberedObject) != 0) {
    entry.object.instanceNumber = ++target_.stream.instances[entry.object.name];
  }
}

void FeatureRecord::SetLiteralOwner(int owner) {
  BeginData(kWithOwner, owner);
  if (target_.release < kR18) entry.data.firstHex += "FE";
}

void FeatureRecord::SetNoOwner() {
  entry.data.size = DataSize(target_.release, entry.object.typeIndex, kNoRelations);
  entry.data.firstHex = target_.release < kR18 ? "FE" : TypeNumber();
}

// The data part has three forms. Below V5R18 it has no type number and ends in FE. From V5R18 to
// V5R20 the type number comes first. From V5R21 it is left out again, hasPrototype is set, and the
// size no longer counts the prototype as a relation.
void FeatureRecord::SetPrototype(const CatalogObject& prototype, int owner) {
  const std::string definition = TypeDefinition(prototype.catalog, prototype.index, target_.release);
  entry.object.catalogUses = 1;
  entry.object.prototypeCatalog = target_.links.ByIdentifier(prototype.catalog);
  SpecDataRecord& data = entry.data;
  data.hasPrototype = target_.release >= kR21;
  data.size = DataSize(target_.release, entry.object.typeIndex,
                       kWithOwner | (data.hasPrototype ? kNoRelations : kWithPrototype));
  if (target_.release >= kR18 && !data.hasPrototype) data.firstHex = TypeNumber();
  data.firstHex += "E5" + definition + EncodeInteger(entry.object.prototypeCatalog) + EncodeInteger(owner);
  if (target_.release < kR18) data.firstHex += "FE";
}

void FeatureRecord::SetScope(std::string_view link) {
  entry.data.size = DataSize(target_.release, entry.object.typeIndex, kWithRoot);
  entry.data.firstHex = (target_.release < kR18 ? "" : TypeNumber()).append(link).append("81");
}

// Assigns firstHex instead of appending, so it must run before a caller adds its own part, and a
// second setter replaces the text of the first.
void FeatureRecord::BeginData(std::uint32_t relations, int owner) {
  entry.data.size = DataSize(target_.release, entry.object.typeIndex, relations);
  entry.data.firstHex = (target_.release < kR18 ? "" : TypeNumber()) + EncodeInteger(owner);
}

int FeatureRecord::Append() {
  // Other features may already refer to this number, so a record that lost its place must not go
  // in under another one.
  if (static_cast<int>(target_.stream.NextObjectNumber()) != number) {
    throw std::logic_error("a feature was appended while another was built");
  }
  // The entry is moved from, so the record is spent after this; number remains valid.
  target_.stream.Append(std::move(entry));
  return number;
}

}  // namespace norvlumo
