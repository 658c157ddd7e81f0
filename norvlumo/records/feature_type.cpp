#include "norvlumo/records/feature_type.h"

#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// From here on a type list at the head of the stream names the catalogs, and definitions don't.
constexpr int kFirstWithTypeList = 11;

}  // namespace

void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                int releaseIndex) {
  dictionary.types.Add(type.name);
  object.dataBlock = type.definition[releaseIndex];
  if (releaseIndex < kFirstWithTypeList) object.dataBlock += EncodeInteger(type.catalog);
  object.typeDetail = static_cast<std::uint32_t>(type.catalog);
  object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(type.name));
}

void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
             int releaseIndex) {
  const int known = dictionary.types.Find(type.name);
  if (known < 0) return DefineType(object, type, dictionary, releaseIndex);
  object.referenceFlag = SpecObjectRecord::kTypeByNumber;
  object.dataBlock = EncodeInteger(known);
  object.typeIndex = static_cast<std::uint32_t>(known);
}

void AddStandardValues(SpecEntry& entry, int releaseIndex) {
  if (releaseIndex > 6) return;
  const std::string_view owner = releaseIndex == 0 || releaseIndex == 3 ? "81" : "8F";
  entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
