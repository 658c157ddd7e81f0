#include "norvlumo/records/feature_type.h"

#include <string>
#include <utility>

#include "norvlumo/records/encoders.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {
namespace {

// From here on a type list at the head of the stream names the catalogs, and definitions don't.
constexpr Release kFirstWithTypeList = kR21;

bool TakeKnownType(SpecObjectRecord& object, std::string_view name, int link,
                   const SpecDictionary& dictionary) {
  const int known = dictionary.types.Find(name);
  if (known < 0) return false;
  object.referenceFlag = SpecObjectRecord::kTypeByNumber;
  object.dataBlock = EncodeInteger(known);
  object.catalog = link;
  object.typeIndex = static_cast<std::uint32_t>(known);
  return true;
}

void DefineNewType(SpecObjectRecord& object, std::string_view name, int link, std::string definition,
                   SpecDictionary& dictionary, Release release) {
  dictionary.types.Add(name);
  object.dataBlock = std::move(definition);
  if (release < kFirstWithTypeList) object.dataBlock += EncodeInteger(link);
  object.typeDetail = static_cast<std::uint32_t>(link);
  object.catalog = link;
  object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(name));
}

}  // namespace

void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release) {
  if (!TakeKnownType(object, type.name, type.link, dictionary)) DefineType(object, type, dictionary, release);
}

void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release) {
  DefineNewType(object, type.name, type.link, TypeDefinition(type.catalog, type.index, release), dictionary,
                release);
}

void SetLiteralType(SpecObjectRecord& object, const Magnitude& magnitude, int link,
                    SpecDictionary& dictionary, Release release) {
  if (TakeKnownType(object, magnitude.enumerator, link, dictionary)) return;
  DefineNewType(object, magnitude.enumerator, link, ParameterTypeDefinition(magnitude, release), dictionary,
                release);
}

void AddStandardValues(SpecEntry& entry, Release release) {
  if (release > kR16) return;
  const std::string_view owner = release == kR10 ? "81" : "8F";
  if (release < kR14) entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
