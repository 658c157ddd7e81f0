/*
 * Gives spec objects their type, either as a number that the stream's dictionary holds or as a
 * definition that enters it there. Both ways share this dictionary, so objects have to pass
 * through in the order in which the stream holds them.
 */
#include "norvlumo/records/feature_type.h"

#include <string_view>

#include "norvlumo/records/encoders.h"

namespace norvlumo {

void SetType(SpecObjectRecord& object, const CatalogObject& type, const FeatureStream& target) {
  const int known = target.stream.dictionary.types.Find(type.name);
  if (known < 0) return DefineType(object, type, target);
  object.typeTag = SpecObjectRecord::kTypeByNumber;
  object.typeHex = EncodeInteger(known);
  object.catalog = target.links.ByIdentifier(type.catalog);
  object.typeIndex = static_cast<std::uint32_t>(known);
}

void DefineType(SpecObjectRecord& object, const CatalogObject& type, const FeatureStream& target) {
  // From here on a type list at the head of the stream names the catalogs, and definitions don't.
  constexpr Release kFirstWithTypeList = kR21;
  NumberTable& types = target.stream.dictionary.types;
  // Added before the lookup below, which then finds a number for a new type too.
  types.Add(type.name);
  object.catalog = target.links.ByIdentifier(type.catalog);
  object.typeIndex = static_cast<std::uint32_t>(types.Find(type.name));
  object.typeTag = SpecObjectRecord::kDefinesType;
  object.typeHex = TypeDefinition(type.catalog, type.index, target.release);
  if (target.release < kFirstWithTypeList) object.typeHex += EncodeInteger(object.catalog);
}

void AddStandardValues(SpecEntry& entry, Release release) {
  // Later releases get none of these values.
  if (release > kR17) return;
  // V5R10 alone stores 81 here, the releases after it 8F.
  const std::string_view owner = release == kR10 ? "81" : "8F";
  if (release < kR14) entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
