#include "norvlumo/records/feature_type.h"

#include "norvlumo/format/type_dates.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// From here on a type list at the head of the stream names the catalogs, and definitions don't.
constexpr Release kFirstWithTypeList = kR21;

}  // namespace

std::string DatedDefinition(std::string_view definition, Release release) {
  constexpr std::size_t kLength = 8, kDate = 8;  // digits
  std::string dated(definition);
  if (dated.size() < kLength + kDate) return dated;
  const std::size_t end = dated.size() - kDate;
  const std::string_view date = DateOfType(definition.substr(kLength, end - kLength), release);
  return date.empty() ? dated : dated.replace(end, kDate, date);
}

void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release) {
  dictionary.types.Add(type.name);
  object.dataBlock = DatedDefinition(type.definition[release], release);
  if (release < kFirstWithTypeList) object.dataBlock += EncodeInteger(type.catalog);
  object.typeDetail = static_cast<std::uint32_t>(type.catalog);
  object.catalog = type.catalog;
  object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(type.name));
}

void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release) {
  const int known = dictionary.types.Find(type.name);
  if (known < 0) return DefineType(object, type, dictionary, release);
  object.referenceFlag = SpecObjectRecord::kTypeByNumber;
  object.dataBlock = EncodeInteger(known);
  object.catalog = type.catalog;
  object.typeIndex = static_cast<std::uint32_t>(known);
}

void AddStandardValues(SpecEntry& entry, Release release) {
  if (release > kR16) return;
  const std::string_view owner = release == kR10 || release == kR13 ? "81" : "8F";
  if (release < kR14) entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
