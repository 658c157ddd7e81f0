#include "norvlumo/records/feature_type.h"

#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// From here on a type list at the head of the stream names the catalogs, and definitions don't.
constexpr Release kFirstWithTypeList = kR21;

}  // namespace

void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release) {
  dictionary.types.Add(type.name);
  object.dataBlock = type.definition[release];
  if (release < kFirstWithTypeList) object.dataBlock += EncodeInteger(type.catalog);
  object.typeDetail = static_cast<std::uint32_t>(type.catalog);
  object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(type.name));
}

void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release) {
  const int known = dictionary.types.Find(type.name);
  if (known < 0) return DefineType(object, type, dictionary, release);
  object.referenceFlag = SpecObjectRecord::kTypeByNumber;
  object.dataBlock = EncodeInteger(known);
  object.typeIndex = static_cast<std::uint32_t>(known);
}

void AddStandardValues(SpecEntry& entry, Release release) {
  if (release > kR16) return;
  const std::string_view owner = release == kR10 || release == kR13 ? "81" : "8F";
  entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
